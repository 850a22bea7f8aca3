#include "filters/foreign/svg/Values.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <numbers>
#include <unordered_map>

#include "base/Text.h"
#include "filters/foreign/PlainNumber.h"
#include "filters/foreign/svg/MixedColours.h"

namespace foreign::svg {

namespace {

constexpr bool isBlank(char c) {
  return c == ' ' || c == '\t' || c == '\n' || c == '\r' || c == ',' || c == '\f';
}

constexpr bool isLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

/// The colours that have names.
const std::unordered_map<std::string_view, std::uint32_t>& namedColours() {
  static const std::unordered_map<std::string_view, std::uint32_t> colours = {
      {"aliceblue", 0xF0F8FF},
      {"antiquewhite", 0xFAEBD7},
      {"aqua", 0x00FFFF},
      {"aquamarine", 0x7FFFD4},
      {"azure", 0xF0FFFF},
      {"beige", 0xF5F5DC},
      {"bisque", 0xFFE4C4},
      {"black", 0x000000},
      {"blanchedalmond", 0xFFEBCD},
      {"blue", 0x0000FF},
      {"blueviolet", 0x8A2BE2},
      {"brown", 0xA52A2A},
      {"burlywood", 0xDEB887},
      {"cadetblue", 0x5F9EA0},
      {"chartreuse", 0x7FFF00},
      {"chocolate", 0xD2691E},
      {"coral", 0xFF7F50},
      {"cornflowerblue", 0x6495ED},
      {"cornsilk", 0xFFF8DC},
      {"crimson", 0xDC143C},
      {"cyan", 0x00FFFF},
      {"darkblue", 0x00008B},
      {"darkcyan", 0x008B8B},
      {"darkgoldenrod", 0xB8860B},
      {"darkgray", 0xA9A9A9},
      {"darkgreen", 0x006400},
      {"darkgrey", 0xA9A9A9},
      {"darkkhaki", 0xBDB76B},
      {"darkmagenta", 0x8B008B},
      {"darkolivegreen", 0x556B2F},
      {"darkorange", 0xFF8C00},
      {"darkorchid", 0x9932CC},
      {"darkred", 0x8B0000},
      {"darksalmon", 0xE9967A},
      {"darkseagreen", 0x8FBC8F},
      {"darkslateblue", 0x483D8B},
      {"darkslategray", 0x2F4F4F},
      {"darkslategrey", 0x2F4F4F},
      {"darkturquoise", 0x00CED1},
      {"darkviolet", 0x9400D3},
      {"deeppink", 0xFF1493},
      {"deepskyblue", 0x00BFFF},
      {"dimgray", 0x696969},
      {"dimgrey", 0x696969},
      {"dodgerblue", 0x1E90FF},
      {"firebrick", 0xB22222},
      {"floralwhite", 0xFFFAF0},
      {"forestgreen", 0x228B22},
      {"fuchsia", 0xFF00FF},
      {"gainsboro", 0xDCDCDC},
      {"ghostwhite", 0xF8F8FF},
      {"gold", 0xFFD700},
      {"goldenrod", 0xDAA520},
      {"gray", 0x808080},
      {"green", 0x008000},
      {"greenyellow", 0xADFF2F},
      {"grey", 0x808080},
      {"honeydew", 0xF0FFF0},
      {"hotpink", 0xFF69B4},
      {"indianred", 0xCD5C5C},
      {"indigo", 0x4B0082},
      {"ivory", 0xFFFFF0},
      {"khaki", 0xF0E68C},
      {"lavender", 0xE6E6FA},
      {"lavenderblush", 0xFFF0F5},
      {"lawngreen", 0x7CFC00},
      {"lemonchiffon", 0xFFFACD},
      {"lightblue", 0xADD8E6},
      {"lightcoral", 0xF08080},
      {"lightcyan", 0xE0FFFF},
      {"lightgoldenrodyellow", 0xFAFAD2},
      {"lightgray", 0xD3D3D3},
      {"lightgreen", 0x90EE90},
      {"lightgrey", 0xD3D3D3},
      {"lightpink", 0xFFB6C1},
      {"lightsalmon", 0xFFA07A},
      {"lightseagreen", 0x20B2AA},
      {"lightskyblue", 0x87CEFA},
      {"lightslategray", 0x778899},
      {"lightslategrey", 0x778899},
      {"lightsteelblue", 0xB0C4DE},
      {"lightyellow", 0xFFFFE0},
      {"lime", 0x00FF00},
      {"limegreen", 0x32CD32},
      {"linen", 0xFAF0E6},
      {"magenta", 0xFF00FF},
      {"maroon", 0x800000},
      {"mediumaquamarine", 0x66CDAA},
      {"mediumblue", 0x0000CD},
      {"mediumorchid", 0xBA55D3},
      {"mediumpurple", 0x9370DB},
      {"mediumseagreen", 0x3CB371},
      {"mediumslateblue", 0x7B68EE},
      {"mediumspringgreen", 0x00FA9A},
      {"mediumturquoise", 0x48D1CC},
      {"mediumvioletred", 0xC71585},
      {"midnightblue", 0x191970},
      {"mintcream", 0xF5FFFA},
      {"mistyrose", 0xFFE4E1},
      {"moccasin", 0xFFE4B5},
      {"navajowhite", 0xFFDEAD},
      {"navy", 0x000080},
      {"oldlace", 0xFDF5E6},
      {"olive", 0x808000},
      {"olivedrab", 0x6B8E23},
      {"orange", 0xFFA500},
      {"orangered", 0xFF4500},
      {"orchid", 0xDA70D6},
      {"palegoldenrod", 0xEEE8AA},
      {"palegreen", 0x98FB98},
      {"paleturquoise", 0xAFEEEE},
      {"palevioletred", 0xDB7093},
      {"papayawhip", 0xFFEFD5},
      {"peachpuff", 0xFFDAB9},
      {"peru", 0xCD853F},
      {"pink", 0xFFC0CB},
      {"plum", 0xDDA0DD},
      {"powderblue", 0xB0E0E6},
      {"purple", 0x800080},
      {"rebeccapurple", 0x663399},
      {"red", 0xFF0000},
      {"rosybrown", 0xBC8F8F},
      {"royalblue", 0x4169E1},
      {"saddlebrown", 0x8B4513},
      {"salmon", 0xFA8072},
      {"sandybrown", 0xF4A460},
      {"seagreen", 0x2E8B57},
      {"seashell", 0xFFF5EE},
      {"sienna", 0xA0522D},
      {"silver", 0xC0C0C0},
      {"skyblue", 0x87CEEB},
      {"slateblue", 0x6A5ACD},
      {"slategray", 0x708090},
      {"slategrey", 0x708090},
      {"snow", 0xFFFAFA},
      {"springgreen", 0x00FF7F},
      {"steelblue", 0x4682B4},
      {"tan", 0xD2B48C},
      {"teal", 0x008080},
      {"thistle", 0xD8BFD8},
      {"tomato", 0xFF6347},
      {"turquoise", 0x40E0D0},
      {"violet", 0xEE82EE},
      {"wheat", 0xF5DEB3},
      {"white", 0xFFFFFF},
      {"whitesmoke", 0xF5F5F5},
      {"yellow", 0xFFFF00},
      {"yellowgreen", 0x9ACD32}};
  return colours;
}

colour::Colour ofHexadecimal(std::uint32_t value) {
  return colour::Colour::rgb(int(value >> 16 & 255), int(value >> 8 & 255), int(value & 255));
}

std::optional<colour::Colour> hexadecimalColour(std::string_view digits) {
  std::uint32_t value = 0;
  const auto [end, error] =
      std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (error != std::errc() || end != digits.data() + digits.size()) return {};
  switch (digits.size()) {
    case 8:
      return ofHexadecimal(value >> 8);
    case 6:
      return ofHexadecimal(value);
    case 4:
      value >>= 4;
      [[fallthrough]];
    case 3:
      return colour::Colour::rgb(int(value >> 8 & 15) * 17, int(value >> 4 & 15) * 17,
                                 int(value & 15) * 17);
    default:
      return {};
  }
}

/// rgb(), hsl() and the inks of device-cmyk().
std::optional<colour::Colour> colourFunction(std::string_view name, std::string_view arguments) {
  Scanner scanner(arguments);
  std::vector<double> values;
  std::vector<bool> arePercent;
  while (const auto value = scanner.number()) {
    values.push_back(*value);
    arePercent.push_back(scanner.peek() == '%');
    if (arePercent.back()) scanner.take();
    scanner.word();  // the unit of an angle
    if (scanner.peek() == '/') scanner.take();
  }
  if (values.size() < 3) return {};
  const auto part = [&](std::size_t i, double whole, int most) {
    const double value = arePercent[i] ? values[i] / 100 : values[i] / whole;
    return static_cast<int>(std::lround(std::clamp(value, 0.0, 1.0) * most));
  };
  if (name.starts_with("rgb")) {
    return colour::Colour::rgb(part(0, 255, 255), part(1, 255, 255), part(2, 255, 255));
  }
  if (name.starts_with("hsl")) {
    const int hue = static_cast<int>(std::lround(std::fmod(std::fmod(values[0], 360) + 360, 360)));
    return colour::Colour(colour::Model::hls, {hue, part(2, 100, 255), part(1, 100, 255), 0});
  }
  if (name == "device-cmyk" && values.size() >= 4) {
    return colour::Colour::cmyk(part(0, 1, 100), part(1, 1, 100), part(2, 1, 100), part(3, 1, 100));
  }
  return {};
}

}  // namespace

bool Scanner::atEnd() {
  while (!rest_.empty() && isBlank(rest_.front())) rest_.remove_prefix(1);
  return rest_.empty();
}

char Scanner::take() {
  if (atEnd()) return '\0';
  const char c = rest_.front();
  rest_.remove_prefix(1);
  return c;
}

std::optional<double> Scanner::number() {
  if (atEnd()) return {};
  std::string_view text = rest_;
  if (text.front() == '+') text.remove_prefix(1);
  double value = 0;
  if (const char* const end = readPlainNumber(text.data(), text.data() + text.size(), value)) {
    rest_.remove_prefix(static_cast<std::size_t>(end - rest_.data()));
    return value;
  }
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // "inf" and "nan" are read too, but are no numbers here.
  if (error != std::errc() || !std::isfinite(value)) return {};
  rest_.remove_prefix(static_cast<std::size_t>(end - rest_.data()));
  return value;
}

std::optional<bool> Scanner::flag() {
  const char c = peek();
  if (c != '0' && c != '1') return {};
  take();
  return c == '1';
}

std::string_view Scanner::word() {
  atEnd();
  std::size_t size = 0;
  while (size < rest_.size() && (isLetter(rest_[size]) || rest_[size] == '-')) ++size;
  const std::string_view word = rest_.substr(0, size);
  rest_.remove_prefix(size);
  return word;
}

std::string_view firstArgument(std::string_view arguments) {
  std::size_t end = 0;
  for (int depth = 0; end < arguments.size() && (arguments[end] != ',' || depth > 0); ++end)
    depth += arguments[end] == '(' ? 1 : arguments[end] == ')' ? -1 : 0;
  return arguments.substr(0, end);
}

std::vector<double> numbers(std::string_view text) {
  std::vector<double> values;
  Scanner scanner(text);
  while (const auto value = scanner.number()) values.push_back(*value);
  return values;
}

/// What stands in the brackets of "calc(100% - 2 * 5px)".
static std::optional<double> calculated(std::string_view text, const Measures& measures) {
  constexpr std::size_t longest = 1000;
  text = trimmed(text);
  if (text.size() > longest) return {};
  // Of the operators outside of brackets the last one is carried out last, sums behind products.
  std::size_t sum = 0, product = 0;
  int depth = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    depth += c == '(' ? 1 : c == ')' ? -1 : 0;
    if (depth > 0 || i == 0) continue;
    if ((c == '+' || c == '-') && text[i - 1] == ' ') sum = i;
    if (c == '*' || c == '/') product = i;
  }
  const std::size_t place = sum > 0 ? sum : product;
  if (place == 0) {
    if (!text.starts_with('(') || !text.ends_with(')')) return length(text, measures);
    return calculated(text.substr(1, text.size() - 2), measures);
  }
  const auto a = calculated(text.substr(0, place), measures);
  const auto b = calculated(text.substr(place + 1), measures);
  if (!a || !b || (text[place] == '/' && *b == 0)) return {};
  switch (text[place]) {
    case '+':
      return *a + *b;
    case '-':
      return *a - *b;
    case '*':
      return *a * *b;
    default:
      return *a / *b;
  }
}

std::optional<double> length(std::string_view text, const Measures& measures) {
  constexpr std::string_view calculation = "calc";
  if (text.starts_with(calculation)) return calculated(text.substr(calculation.size()), measures);
  Scanner scanner(text);
  const auto value = scanner.number();
  if (!value) return {};
  if (scanner.peek() == '%') return *value / 100 * measures.whole;
  const std::string_view unit = scanner.word();
  constexpr std::pair<std::string_view, double> units[] = {
      {"", 1},           {"px", 1},  {"pt", 96 / 72.}, {"mm", 96 / 25.4},
      {"cm", 96 / 2.54}, {"in", 96}, {"pc", 16},       {"Q", 96 / 101.6}};
  for (const auto& [name, size] : units) {
    if (unit == name) return *value * size;
  }
  if (unit == "em" || unit == "rem") return *value * measures.fontSize;
  if (unit == "ex" || unit == "ch") return *value * measures.fontSize / 2;
  return value;
}

std::optional<colour::Colour> colour(std::string_view text) {
  text = trimmed(text);
  if (text.starts_with('#')) return hexadecimalColour(text.substr(1));
  if (text == "none" || text == "transparent") return colour::Colour();
  if (const std::size_t open = text.find('('); open != std::string_view::npos) {
    if (const auto mixed = mixedColour(text)) return mixed->colour;
    return colourFunction(toLower(trimmed(text.substr(0, open))), text.substr(open + 1));
  }
  const auto found = namedColours().find(toLower(text));
  if (found == namedColours().end()) return {};
  return ofHexadecimal(found->second);
}

double opacityOf(std::string_view colour) {
  if (const auto mixed = mixedColour(colour)) return mixed->opacity;
  if (colour.starts_with('#') && (colour.size() == 5 || colour.size() == 9)) {
    const std::size_t digits = colour.size() / 4;
    unsigned value = 0;
    std::from_chars(colour.end() - digits, colour.end(), value, 16);
    return value / (digits == 1 ? 15.0 : 255.0);
  }
  const bool isFunction = colour.starts_with("rgb") || colour.starts_with("hsl");
  if (!isFunction || (std::ranges::count(colour, ',') < 3 && colour.find('/') == colour.npos))
    return 1;
  return std::clamp(length(colour.substr(colour.find_last_of(",/") + 1), {1}).value_or(1), 0.0,
                    1.0);
}

Matrix transformation(std::string_view text) {
  Matrix result;
  Scanner scanner(text);
  while (!scanner.atEnd()) {
    const std::string_view name = scanner.word();
    if (scanner.take() != '(') break;
    double v[6] = {};
    std::size_t count = 0;
    while (count < 6) {
      const auto value = scanner.number();
      if (!value) break;
      v[count++] = *value;
      // In style sheets pixels and degrees stand behind it, or other units of angles.
      if (!isLetter(scanner.peek())) continue;
      const std::string_view unit = scanner.word();
      v[count - 1] *= unit == "turn" ? 360 : unit == "rad" ? 180 / std::numbers::pi : 1;
    }
    if (scanner.take() != ')') break;
    Matrix m;
    if (name == "matrix") {
      m = {v[0], v[2], v[4], v[1], v[3], v[5]};
    } else if (name == "translate") {
      m = Matrix::translation(v[0], v[1]);
    } else if (name == "translateX") {
      m = Matrix::translation(v[0], 0);
    } else if (name == "translateY") {
      m = Matrix::translation(0, v[0]);
    } else if (name == "scaleX") {
      m = Matrix::scaling(v[0], 1);
    } else if (name == "scaleY") {
      m = Matrix::scaling(1, v[0]);
    } else if (name == "scale") {
      m = Matrix::scaling(v[0], count > 1 ? v[1] : v[0]);
    } else if (name == "rotate") {
      m = Matrix::rotation(v[0], {v[1], v[2]});
    } else if (name == "skewX") {
      m.b = std::tan(v[0] * std::numbers::pi / 180);
    } else if (name == "skewY") {
      m.d = std::tan(v[0] * std::numbers::pi / 180);
    }
    result = then(m, result);
  }
  return result;
}

std::optional<geometry::Box> viewBox(std::string_view text) {
  const std::vector<double> v = numbers(text);
  if (v.size() != 4 || v[2] <= 0 || v[3] <= 0) return {};
  return geometry::Box(v[0], v[1], v[0] + v[2], v[1] + v[3]);
}

Matrix fitted(const geometry::Box& viewBox, const geometry::Box& area,
              std::string_view aspectRatio) {
  const double width = viewBox.right - viewBox.left;
  const double height = viewBox.top - viewBox.bottom;
  double x = (area.right - area.left) / width;
  double y = (area.top - area.bottom) / height;
  // How much of the free room lies before the picture.
  double before[2] = {0.5, 0.5};
  if (!aspectRatio.starts_with("none")) {
    x = y = aspectRatio.find("slice") != std::string_view::npos ? std::max(x, y) : std::min(x, y);
    if (aspectRatio.find("xMin") != std::string_view::npos) before[0] = 0;
    if (aspectRatio.find("xMax") != std::string_view::npos) before[0] = 1;
    if (aspectRatio.find("YMin") != std::string_view::npos) before[1] = 0;
    if (aspectRatio.find("YMax") != std::string_view::npos) before[1] = 1;
  }
  const double left = area.left + (area.right - area.left - x * width) * before[0];
  const double top = area.bottom + (area.top - area.bottom - y * height) * before[1];
  return {x, 0, left - x * viewBox.left, 0, y, top - y * viewBox.bottom};
}

void appendArc(geometry::Path& path, const Matrix& matrix, RealPoint from, RealPoint radii,
               double rotationDegrees, bool isLarge, bool isClockwise, RealPoint to) {
  radii = {std::abs(radii.x), std::abs(radii.y)};
  if (from.x == to.x && from.y == to.y) return;
  if (radii.x == 0 || radii.y == 0) {
    path.lineTo(rounded(matrix.map(to)));
    return;
  }
  // Turned and squeezed, the ellipse is a circle of radius 1.
  const Matrix toEllipse =
      then(Matrix::scaling(radii.x, radii.y), Matrix::rotation(rotationDegrees));
  const Matrix toCircle = toEllipse.inverted();
  const RealPoint a = toCircle.map(from);
  const RealPoint b = toCircle.map(to);
  const RealPoint chord = b - a;
  const double half = std::hypot(chord.x, chord.y) / 2;
  // Radii that are too short grow until the ellipse reaches both ends.
  const double radius = std::max(1.0, half);
  const double height =
      std::sqrt(std::max(0.0, radius * radius - half * half)) * (isLarge == isClockwise ? -1 : 1);
  const RealPoint centre = (a + b) * 0.5 + RealPoint{-chord.y, chord.x} * (height / (2 * half));
  const double start = std::atan2(a.y - centre.y, a.x - centre.x);
  double sweep = std::atan2(b.y - centre.y, b.x - centre.x) - start;
  if (isClockwise && sweep < 0) sweep += 2 * std::numbers::pi;
  if (!isClockwise && sweep > 0) sweep -= 2 * std::numbers::pi;

  const int pieces = std::max(1, toUnit(std::ceil(std::abs(sweep) / 1.5708)));
  const double step = sweep / pieces;
  const double arm = 4 / 3. * std::tan(step / 4) * radius;
  const Matrix toPage = then(toEllipse, matrix);
  for (int i = 0; i < pieces; ++i) {
    const double t = start + step * i;
    const RealPoint p0 = centre + RealPoint{std::cos(t), std::sin(t)} * radius;
    const RealPoint p3 = centre + RealPoint{std::cos(t + step), std::sin(t + step)} * radius;
    const RealPoint p1 = p0 + RealPoint{-std::sin(t), std::cos(t)} * arm;
    const RealPoint p2 = p3 - RealPoint{-std::sin(t + step), std::cos(t + step)} * arm;
    path.curveTo(rounded(toPage.map(p1)), rounded(toPage.map(p2)),
                 rounded(i + 1 == pieces ? matrix.map(to) : toPage.map(p3)));
  }
}

bool isForOthers(std::string_view attribute) {
  const bool isMeant = attribute.starts_with("data-") || attribute.starts_with("aria-") ||
                       attribute == "role" || attribute == "tabindex";
  return isMeant && std::ranges::all_of(attribute, [](char sign) {
           return std::isalnum(static_cast<unsigned char>(sign)) || sign == '-' || sign == '_' ||
                  sign == '.';
         });
}

geometry::Path pathData(std::string_view text, const Matrix& matrix) {
  geometry::Path path;
  Scanner scanner(text);
  const auto place = [&](RealPoint p) { return rounded(matrix.map(p)); };
  RealPoint now;
  RealPoint start;
  RealPoint control;  // of the last curve, for smooth ones
  char command = 0;
  char before = 0;
  bool isOpen = false;

  double v[7];
  const auto take = [&](int count) {
    for (int i = 0; i < count; ++i) {
      const auto value = scanner.number();
      if (!value) return false;
      v[i] = *value;
    }
    return true;
  };

  while (!scanner.atEnd()) {
    if (isLetter(scanner.peek())) {
      command = scanner.take();
    } else if (command == 0 || command == 'z' || command == 'Z') {
      break;
    }
    const bool isRelative = command >= 'a';
    const char kind = static_cast<char>(isRelative ? command : command + 32);
    const RealPoint base = isRelative ? now : RealPoint{};
    const auto point = [&](int i) { return base + RealPoint{v[i], v[i + 1]}; };
    if (kind == 'z') {
      if (isOpen) path.close();
      isOpen = false;
      now = start;
      before = kind;
      continue;
    }
    // Whatever follows a closed line begins where that began.
    if (kind != 'm' && !isOpen) {
      if (before == 0) break;
      path.moveTo(place(now));
      isOpen = true;
    }
    if (kind == 'm') {
      if (!take(2)) break;
      now = start = point(0);
      path.moveTo(place(now));
      isOpen = true;
      command = isRelative ? 'l' : 'L';
    } else if (kind == 'l' || kind == 'h' || kind == 'v') {
      if (!take(kind == 'l' ? 2 : 1)) break;
      now = kind == 'l'   ? point(0)
            : kind == 'h' ? RealPoint{base.x + v[0], now.y}
                          : RealPoint{now.x, base.y + v[0]};
      path.lineTo(place(now));
    } else if (kind == 'c' || kind == 's') {
      if (!take(kind == 'c' ? 6 : 4)) break;
      const bool goesOn = before == 'c' || before == 's';
      const RealPoint first = kind == 'c' ? point(0) : goesOn ? now * 2 - control : now;
      control = point(kind == 'c' ? 2 : 0);
      now = point(kind == 'c' ? 4 : 2);
      path.curveTo(place(first), place(control), place(now));
    } else if (kind == 'q' || kind == 't') {
      if (!take(kind == 'q' ? 4 : 2)) break;
      const bool goesOn = before == 'q' || before == 't';
      control = kind == 'q' ? point(0) : goesOn ? now * 2 - control : now;
      const RealPoint end = point(kind == 'q' ? 2 : 0);
      path.curveTo(place(now + (control - now) * (2 / 3.)), place(end + (control - end) * (2 / 3.)),
                   place(end));
      now = end;
    } else if (kind == 'a') {
      if (!take(3)) break;
      const auto isLarge = scanner.flag();
      const auto isClockwise = scanner.flag();
      const RealPoint radii{v[0], v[1]};
      const double rotation = v[2];
      if (!isLarge || !isClockwise || !take(2)) break;
      const RealPoint end = point(0);
      appendArc(path, matrix, now, radii, rotation, *isLarge, *isClockwise, end);
      now = end;
    } else {
      break;
    }
    before = kind;
  }
  return path;
}

}  // namespace foreign::svg
