/*
 * Reads an SVG drawing and sends it to a port as pages, layers, groups, shapes, pictures and
 * texts. readSvg builds the tree and hands it to a Reader, whose draw settles style, place and
 * group of an element before drawContent picks the method for its kind; groups and references lead
 * back to draw. Boxes, masks and tiles are found by drawing the same elements into another port
 * for a while. Counters of elements and depth run through all of this, because references can
 * repeat and nest content far beyond the size of the file. Layers can begin only while groups_ is
 * zero, so hidden ones found deeper wait in hidden_.
 */
#include "filters/foreign/SvgReader.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <utility>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Conversion.h"
#include "filters/foreign/FontNames.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/Mask.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/Tiles.h"
#include "filters/foreign/Unpack.h"
#include "filters/foreign/svg/Filters.h"
#include "filters/foreign/svg/Gradients.h"
#include "filters/foreign/svg/Shapes.h"
#include "filters/foreign/svg/TextLines.h"
#include "filters/foreign/svg/Values.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "names/texts/drawing.h"
#include "raster/Files.h"

namespace foreign {

namespace {

using geometry::Box;
using geometry::Path;
using svg::Element;
using svg::Style;

constexpr double pixelsPerInch = 96;
// For outlines that keep their width whatever the transformation; they are measured in pixels of
// the page.
constexpr double unitsPerPixel = unitsPerInch / pixelsPerInch;
/// References can make a small file draw more than any computer could.
constexpr int mostElements = 3'000'000;
// Elements, clips, patterns and markers share this limit, so that references in a circle end
// before the stack does.
constexpr int deepest = 450;

// Signs that are no digits, such as line breaks and the closing "=", are passed over. Bits left at
// the end that don't fill a byte are dropped.
std::string fromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() * 3 / 4);
  std::uint32_t bits = 0;
  int count = 0;
  for (const char c : text) {
    const int digit = c >= 'A' && c <= 'Z'   ? c - 'A'
                      : c >= 'a' && c <= 'z' ? c - 'a' + 26
                      : c >= '0' && c <= '9' ? c - '0' + 52
                      : c == '+'             ? 62
                      : c == '/'             ? 63
                                             : -1;
    if (digit < 0) continue;
    bits = bits << 6 | static_cast<std::uint32_t>(digit);
    count += 6;
    // Of "TW" the digits 19 and 22 make 12 bits with the value 1238; shifted by 4 they give 77,
    // which is "M", and 4 bits wait for the next digit.
    if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8));
  }
  return bytes;
}

/// Of a file that stands in an address: "data:image/png;base64,…".
std::string contentOf(std::string_view address) {
  // The caller makes sure that there is a comma; what stands before it tells how the rest is
  // written.
  const std::size_t comma = address.find(',');
  std::string_view rest = address.substr(comma + 1);
  std::string text;
  while (!rest.empty()) {
    const std::size_t plain = rest.find('%');
    text += rest.substr(0, plain);
    if (plain == rest.npos) break;
    const std::string_view code = rest.substr(plain + 1, 2);
    unsigned value = 0;
    // "%41" becomes "A". A per cent sign without two hexadecimal digits stays as it is, and
    // reading goes on right behind it.
    const bool isCode =
        code.size() == 2 && std::from_chars(code.begin(), code.end(), value, 16).ptr == code.end();
    text += isCode ? static_cast<char>(value) : '%';
    rest.remove_prefix(plain + (isCode ? 3 : 1));
  }
  return address.substr(0, comma).ends_with("base64") ? fromBase64(text) : text;
}

/// Finds the room that shapes and pictures take.
struct Measure : Port {
  void add(const Path& path) { box.include(geometry::bounds(path)); }
  void shape(const Shape& shape) override { add(*shape.path); }
  void picture(const Picture& picture) override {
    // A picture fills the unit square of its matrix.
    box.include(mapped({0, 0, 1, 1}, picture.matrix));
  }
  void text(const Text& text) override {
    // An estimate of 0.6 of the size for each byte, as the true widths of the letters aren't known
    // here.
    const double width = text.size * 0.6 * double(text.characters.size());
    box.include(mapped({0, 0, width, text.size}, text.matrix));
  }

  Box box;
};

/// Others only tell something, or are drawn where somebody refers to them.
bool isDrawn(const Element& element) {
  // Letters between the elements have no name, and so are not drawn by themselves. The ending
  // stands for linear and radial gradients alike.
  const std::string_view name = element.name;
  return !(name.empty() || name == "defs" || name == "symbol" || name == "clipPath" ||
           name == "mask" || name == "marker" || name == "pattern" || name == "style" ||
           name == "title" || name == "desc" || name == "metadata" || name == "pgf" ||
           name.ends_with("Gradient"));
}

/// Most programs write layers as the outermost groups, each with an id and nothing beside them.
bool hasGroupsForLayers(const Element& root) {
  // Maps have a group for each country.
  constexpr int most = 50;
  int count = 0;
  for (const Element* child : root.children) {
    if (!isDrawn(*child)) continue;
    // One drawn child that is no such group is enough to answer no. A group that tells its own
    // mode is left out, since draw recognizes it without this guess.
    const bool mayBeLayer =
        child->name == "g" && !child->attribute("id").empty() && !child->has("groupmode") &&
        // Layers have no data of their own.
        std::ranges::none_of(child->attributes, [](const auto& attribute) {
          return attribute.first != "data-name" && svg::isForOthers(attribute.first);
        });
    if (!mayBeLayer || ++count > most) return false;
  }
  // A single group around everything is no layer.
  return count > 1;
}

/// Lays each word where the file has its letters.
void keepPlaces(Text& text, const std::vector<double>& places, double scale) {
  // Places are counted by letters and not by bytes, so the text is taken apart first.
  const std::u32string letters = toUtf32(text.characters);
  const std::size_t count = std::min(places.size(), letters.size());
  if (count < 2) return;
  // The last place is where the last letter begins, not where it ends. For "a b" with places 0, 10
  // and 15 the width is 15, and the blank reaches from 10 to 15, all times the scale.
  text.width = text.lastLetter = places[count - 1] * scale;
  for (std::size_t i = 1; i + 1 < count; ++i) {
    if (letters[i] != U' ') continue;
    // Blanks in a row become one: a further blank only moves the end of the one before.
    if (letters[i - 1] != U' ' || text.blanks.empty())
      text.blanks.push_back({places[i] * scale, 0});
    text.blanks.back().to = places[i + 1] * scale;
  }
}

/// Signs that may not stand in an id have their number there: "Front_x0020_view".
std::string nameIn(std::string_view id) {
  std::string name;
  while (!id.empty()) {
    unsigned sign = 0;
    const char* end = id.begin();
    if (id.starts_with("_x")) end = std::from_chars(id.begin() + 2, id.end(), sign, 16).ptr;
    // At least two digits must stand between "_x" and "_". Letters and digits of ASCII would not
    // need such a number, so "_x41_" is taken literally, as are control characters and whatever
    // starts at the surrogates.
    const bool isSign = end != id.end() && *end == '_' && end >= id.begin() + 4 && sign >= ' ' &&
                        sign < 0xD800 && !(sign < 0x80 && std::isalnum(int(sign)));
    name += isSign ? toUtf8(std::u32string(1, sign)) : std::string(1, id.front());
    id.remove_prefix(isSign ? std::size_t(end - id.begin()) + 1 : 1);
  }
  return name;
}

std::string labelOf(const Element& element) {
  const std::string_view label = element.attribute("label");
  return std::string(label.empty() ? element.attribute("data-name") : label);
}

std::string titleOf(const Element& element) {
  const auto title = std::ranges::find(element.children, "title", &Element::name);
  return title == element.children.end() || (*title)->children.empty()
             ? std::string()
             : std::string(trimmed((*title)->children.front()->text));
}

/// Scripts find things by such an id; but many programs number whatever they write: "path12-3".
bool hasChosenId(const Element& element) {
  constexpr std::string_view numbered[] = {
      "",     "path",  "rect", "circle", "ellipse", "line",  "polyline", "polygon",
      "text", "image", "use",  "g",      "id",      "XMLID", "SVGID",    "flowRoot"};
  const std::string_view id = element.attribute("id");
  // The id without the digits, hyphens and underscores at its end: "path12-3" becomes "path" and
  // counts as numbered, while "wheel2" becomes "wheel" and counts as chosen. An id of digits alone
  // becomes empty, which is in the list too.
  const std::string_view kind = id.substr(0, id.find_last_not_of("0123456789-_") + 1);
  return element.parent && isDrawn(*element.parent) && std::ranges::count(numbered, kind) == 0;
}

/// What its author calls it; empty when he has no name for it.
std::string nameOf(const Element& element) {
  // A label comes first, then a title, and the id last, because the id may be made for programs
  // and not for people.
  std::string label = labelOf(element);
  if (label.empty()) label = titleOf(element);
  // Of groups that hold one thing the innermost says what it is.
  const bool holdsIds =
      std::ranges::any_of(element.children, [](const Element* child) { return child->has("id"); });
  if (label.empty() && !holdsIds && hasChosenId(element)) label = nameIn(element.attribute("id"));
  return label;
}

std::string attributesForOthers(const Element& element) {
  std::string lines;
  // One line for each attribute, as "name=value".
  for (const auto& [name, value] : element.attributes)
    if (svg::isForOthers(name)) lines.append(name).append("=").append(value) += '\n';
  return lines;
}

/// What scripts find it by, and what shows while the pointer rests on it.
std::string idAndTitleOf(const Element& element, const std::string& name) {
  std::string lines;
  const std::string_view id = element.attribute("id");
  // The id is told where the name says something else; otherwise the name already holds it.
  if (hasChosenId(element) && !name.empty() && nameIn(id) != name)
    lines.append("id=").append(id) += '\n';
  const std::string title = titleOf(element);
  // Each entry takes one line, so a title with a line break can't be told.
  if (!title.empty() && title.find('\n') == title.npos) lines += "title=" + title + '\n';
  return lines;
}

/// Of several ways to draw the same, the first that asks for nothing special is taken.
bool isUnderstood(const Element& element) {
  // Without the attribute an element is for all languages.
  const bool isInOurLanguage =
      !element.has("systemLanguage") || element.attribute("systemLanguage").starts_with("en");
  return !element.name.empty() && !element.has("requiredExtensions") && isInOurLanguage &&
         (element.name != "foreignObject" || svg::isWritten(element));
}

/// Some programs offer all that is drawn beside what they alone read.
const Element& holderOfAll(const Element& root) {
  const auto onlyDrawnIn = [](const Element& element) -> const Element* {
    const Element* only = nullptr;
    for (const Element* child : element.children) {
      if (!isDrawn(*child) || !isUnderstood(*child)) continue;
      // A second child that could be drawn means that there is no single one.
      if (std::exchange(only, child)) return nullptr;
    }
    return only;
  };
  // The root must hold nothing but a switch, and the switch a single group that is understood.
  // Then the layers are looked for in that group, otherwise in the root.
  const Element* const choice = onlyDrawnIn(root);
  const Element* const all = choice && choice->name == "switch" ? onlyDrawnIn(*choice) : nullptr;
  return all && all->name == "g" ? *all : root;
}

// One reader turns one tree into calls of one port. Whoever changes port_, view_, depth_ or
// groups_ puts the old value back before returning, while elements_ just grows. The tree and the
// port must outlive the reader.
class Reader {
 public:
  Reader(const svg::Tree& tree, Port& port, bool comesIntoDrawing);

  Result read();

 private:
  void readPage();
  /// For a writer that goes on with the file.
  std::string coordinates() const;
  /// Of several pages that lie side by side.
  void turnTo(std::size_t number, const Matrix& toFirst);
  /// An object lies on the page that has its middle, and on the first where none has.
  bool isOnOtherPage(const Element& element, const Style& style, const Matrix& toPage);
  void draw(const Element& element, const Style& parent, const Matrix& toPage);
  /// The hidden layers that lay within others.
  void drawHidden();
  void drawChildren(const Element& element, const Style& style, const Matrix& toPage);
  void drawGroup(const Element& element, const Style& style, const Matrix& toPage);
  /// Draws what the element holds on an area, outside of which nothing is seen.
  void drawWithin(const Box& area, const Element& element, const Style& style,
                  const Matrix& toPage);
  /// What an element holds, in its own coordinates.
  const Box& roomIn(const Element& element, const Style& style, double scale);
  /// How an element lies in the one around it.
  Matrix placeOf(const Element& element, const Style& style, const Matrix& toPage);
  void drawShape(const Element& element, const Style& style, const Matrix& toPage);
  void drawUse(const Element& element, const Style& style, const Matrix& toPage);
  void drawPicture(const Element& element, const Style& style, const Matrix& toPage);
  /// A picture that is a drawing of its own, as icons are.
  void drawOther(std::string_view file, const Element& element, const Style& style,
                 const Matrix& toPage);
  /// Where a picture lies that would be so large.
  Box areaOf(const Element& element, const Style& style, double width, double height) const;
  void drawText(const Element& element, const Style& style, const Matrix& toPage);
  void drawWebText(const Element& element, const Style& style, const Matrix& toPage);
  void drawMarkers(const Path& path, const Style& style, const Matrix& toPage);
  void drawPattern(const Shape& shape, const svg::PaintSource& source, double opacity,
                   const Matrix& toPage, const Box& box);

  Path pathOf(const Element& element, const Style& style, const Matrix& toPage) const {
    return svg::pathOf(element, style, {view_.right - view_.left, view_.top - view_.bottom},
                       toPage);
  }
  /// Adds what an element cuts out to the clip of the group, or to its letters.
  void addClip(const Element& element, const Style& parent, const Matrix& toPage, Path& clip,
               Group& group);
  /// Begins a group for each thing that the element as a whole is put through, and answers how
  /// many.
  int beginLooks(const Element& element, const Style& style, const Matrix& toPage, Group group,
                 bool isGroup);
  void endGroups(int count) {
    while (count-- > 0) port_->endGroup();
  }
  void drawContent(const Element& element, const Style& style, const Matrix& toPage);
  /// From the coordinates of a clip or a mask, which may be told in parts of the element's box.
  Matrix toPageFor(std::string_view units, const Element& element, const Style& style,
                   const Matrix& toPage);
  // Sends what `draw` produces to another port, and then goes back to the one before, so that such
  // calls can be nested.
  template <class Draw>
  void drawInto(Port& port, Draw&& draw) {
    Port* const before = std::exchange(port_, &port);
    draw();
    port_ = before;
  }
  /// What of them is drawn at once: fills and outlines may lie in either order.
  enum class Inks { all, line, fill };
  void drawLines(std::vector<svg::TextLine>& lines, const Box& region, const Matrix& toPage,
                 Inks inks, double lift = 0);
  Text textOf(const svg::TextLine& line, const svg::TextLine::Run& run, const Matrix& toPage);
  void layOnPath(Text& text, const svg::TextLine& line, const Matrix& toPage);

  Paint paint(const svg::PaintSource& source, double opacity, const Matrix& toPage, const Box& box);
  foreign::Line line(const Style& style, const Matrix& toPage) const;
  void dashBeforeSlant(Shape& shape, const Element& element, const Style& style,
                       const Matrix& toPage) const;
  double measure(const Element& element, std::string_view name, const Style& style,
                 double whole) const {
    return svg::length(element.attribute(name), {whole, style.fontSize}).value_or(0);
  }

  const svg::Tree& tree_;
  // The element whose children may be the layers: the root, or the group that a switch offers.
  const Element* const all_;
  const bool hasGroupsForLayers_;
  Port* port_;
  /// Of the innermost picture: lengths in it are told in parts of this.
  Box view_;
  Matrix toPage_;
  Rect page_;
  /// Where there are several pages, in pixels.
  std::vector<Box> pages_;
  // Which of pages_ is being read; isOnOtherPage compares with it.
  std::size_t pageNumber_ = 0;
  // Filled once for each element, so that later pages need not measure it again.
  std::map<const Element*, std::size_t> pageOf_;
  svg::StyleSheet sheet_;
  svg::Gradients gradients_;
  // All that draw needs to take up the layer again after the groups around it have ended. The
  // style is a copy, as the one it came from is gone by then.
  struct Hidden {
    const Element* element;
    Style parent;
    Matrix toPage;
  };
  std::vector<Hidden> hidden_;
  // What drawWithin needs to know about its content, kept because a symbol may be used many times.
  std::map<const Element*, Box> rooms_;
  // Counts work rather than elements alone: long paths, long texts and large pictures add to it as
  // well.
  int elements_ = 0;
  int depth_ = 0;
  /// Those in which something is being drawn. None is filled with itself.
  std::vector<const Element*> patterns_;
  double roomForTiles_ = TileParts::roomOfFile;
  // How many groups and layers are open around what is being drawn. Zero means that a layer may
  // begin.
  int groups_ = 0;
};

/// A length that an element tells, in pixels; `whole` is what its per cent are of.
double sideOf(const Element& element, std::string_view name, double whole, double usual,
              double fontSize = 16) {
  return svg::length(element.attribute(name), {whole, fontSize}).value_or(usual);
}

/// Drawings of Inkscape had smaller pixels before its version 0.92, which stands beside that of
/// SVG.
double pixelsPerInchIn(const Element& root) {
  // SVG's own version is 1.0 or later, so one that starts with "0." belongs to the program. Four
  // characters are compared as text: "0.91" is old, but "0.92.4" is cut to "0.92" and is not.
  const bool isOld = std::ranges::any_of(root.attributes, [](const auto& attribute) {
    const auto& [name, value] = attribute;
    return name == "version" && value.starts_with("0.") && value.substr(0, 4) < "0.92";
  });
  return isOld ? 90 : pixelsPerInch;
}

/// Of the whole picture, which can't be without any size, in its own pixels.
double sideOfRoot(const Element& root, std::string_view name, double usual) {
  std::string_view text = trimmed(root.attribute(name));
  // Pages of the web tell it as a style, which may also be a part of the window.
  if (const auto styled = svg::declared(root, name); text.empty() && styled.ends_with("px"))
    text = styled;
  // Per cent are parts of the usual size, so "100%" gives just that.
  const double side = svg::length(text, {usual}).value_or(usual);
  // Written this way round, it turns away what is not a number, along with zero and negative
  // sizes.
  if (!(side > 0)) return usual;
  const bool isTrueLength = !text.empty() &&
                            std::isalpha(static_cast<unsigned char>(text.back())) &&
                            !text.ends_with("px");
  // A length such as "1in" comes as 96 pixels. For an old drawing it becomes 90, and the
  // constructor later takes 90 of its pixels for an inch, so the inch stays an inch.
  return isTrueLength ? side * pixelsPerInchIn(root) / pixelsPerInch : side;
}

/// Some programs write points and call them pixels. Sheets of paper tell that: A6 to A0, letter,
/// legal and ledger.
bool isPaperInPoints(double width, double height) {
  constexpr std::pair<double, double> sheets[] = {
      {297.6, 419.5},   {419.5, 595.3},   {595.3, 841.9}, {841.9, 1190.6}, {1190.6, 1683.8},
      {1683.8, 2383.9}, {2383.9, 3370.4}, {612, 792},     {612, 1008},     {792, 1224}};
  // The shorter side is compared with the shorter one, so sheets may lie or stand: 842 by 595 is
  // within half a point of 841.9 by 595.3.
  return std::ranges::any_of(sheets, [&](const auto& sheet) {
    constexpr double rounding = 0.5;
    return std::abs(sheet.first - std::min(width, height)) < rounding &&
           std::abs(sheet.second - std::max(width, height)) < rounding;
  });
}

Box viewOf(const Element& root) {
  // The view box gives the coordinates. Without one they are the pixels of the size, and without a
  // size 800 by 600.
  if (const auto box = svg::viewBox(root.attribute("viewBox"))) return *box;
  return {0, 0, sideOfRoot(root, "width", 800), sideOfRoot(root, "height", 600)};
}

// The members are set up in the order of their declaration, and later ones read earlier ones:
// hasGroupsForLayers_ needs all_, sheet_ needs view_, and gradients_ needs both sheet_ and view_.
Reader::Reader(const svg::Tree& tree, Port& port, bool comesIntoDrawing)
    : tree_(tree),
      all_(&holderOfAll(tree.root())),
      hasGroupsForLayers_(!comesIntoDrawing && hasGroupsForLayers(*all_)),
      port_(&port),
      view_(viewOf(tree.root())),
      sheet_(tree, std::hypot(view_.right - view_.left, view_.top - view_.bottom) / std::sqrt(2)),
      gradients_(tree, sheet_, view_) {
  const Element& root = tree.root();
  const RealPoint view{view_.right - view_.left, view_.top - view_.bottom};
  // One side alone tells the other.
  const double tall = sideOfRoot(root, "height", view.y);
  const double wide = sideOfRoot(root, "width", tall * view.x / view.y);
  // A drawing whose size is that of a sheet in points has 72 of its pixels to an inch.
  const double pixel = unitsPerInch / (isPaperInPoints(wide, tall) ? 72 : pixelsPerInchIn(root));
  const double given = tall * pixel, width = wide * pixel;
  // A view of 200 by 100 with a width of 400 alone gets a height of 400 * 100 / 200 = 200.
  const double height = root.has("height") ? given : width * view.y / view.x;
  // The middle of the page is the origin, so half of each side lies on either hand.
  page_ = Rect::between(rounded(RealPoint{-width / 2, -height / 2}),
                        rounded(RealPoint{width / 2, height / 2}));
  // Turns y round: the top edge, 0 in the file, comes to half the height above the middle, and the
  // left edge to half the width left of it.
  const Matrix upright{1, 0, -width / 2, 0, -1, height / 2};
  toPage_ = then(svg::fitted(view_, {0, 0, width, height}, root.attribute("preserveAspectRatio")),
                 upright);
}

/// Drawings of Inkscape may have several pages side by side.
std::vector<Box> pagesIn(const Element& root) {
  constexpr std::size_t most = 1000;
  std::vector<Box> pages;
  for (const Element* view : root.children) {
    for (const Element* page : view->children) {
      if (view->name != "namedview" || page->name != "page") continue;
      const double x = sideOf(*page, "x", 0, 0), y = sideOf(*page, "y", 0, 0);
      const double width = sideOf(*page, "width", 0, 0), height = sideOf(*page, "height", 0, 0);
      if (width > 0 && height > 0 && pages.size() < most)
        pages.emplace_back(x, y, x + width, y + height);
    }
  }
  // A single page is read like a drawing without pages, whose size comes from the root.
  return pages.size() > 1 ? pages : std::vector<Box>();
}

Result Reader::read() {
  if (tree_.root().name != "svg") return Result::failure(texts::importDamaged);
  pages_ = pagesIn(tree_.root());
  if (pages_.empty()) readPage();
  // A copy, because turnTo replaces toPage_ and has to count each page from the first matrix.
  const Matrix toFirst = toPage_;
  // Stops early when too much has been drawn, which then makes the whole reading fail.
  for (std::size_t i = 0; i < pages_.size() && elements_ <= mostElements; ++i) {
    turnTo(i, toFirst);
    readPage();
  }
  return elements_ > mostElements ? Result::failure(texts::importTooMany) : Result();
}

void Reader::turnTo(std::size_t number, const Matrix& toFirst) {
  pageNumber_ = number;
  const Box area = mapped(pages_[number], toFirst);
  // A page that reaches from 100 to 300 has a half of 100 and is moved by -200, so that its middle
  // comes to the origin.
  const RealPoint half{(area.right - area.left) / 2, (area.top - area.bottom) / 2};
  toPage_ = then(toFirst, Matrix::translation(-area.left - half.x, -area.bottom - half.y));
  page_ = Rect::between(rounded(half * -1), rounded(half));
}

bool Reader::isOnOtherPage(const Element& element, const Style& style, const Matrix& toPage) {
  // A new entry starts with the first page, which is also the answer where no page has the middle.
  const auto [known, isNew] = pageOf_.try_emplace(&element, 0);
  if (isNew) {
    Measure measure;
    // Measuring runs through the same methods as drawing and may collect or draw hidden layers.
    // Those it added are dropped again, or they would be drawn twice.
    const std::size_t hidden = hidden_.size();
    drawInto(measure, [&] { drawContent(element, style, toPage); });
    hidden_.resize(std::min(hidden, hidden_.size()));
    const Box& box = measure.box;
    // Back into the coordinates of the file, in which pages_ are told. The matrix of the current
    // page cancels out, so the answer holds for all pages.
    const RealPoint middle =
        toPage_.inverted().map(RealPoint{(box.left + box.right) / 2, (box.bottom + box.top) / 2});
    const auto around =
        std::ranges::find_if(pages_, [&](const Box& page) { return page.contains(middle); });
    if (around != pages_.end()) known->second = std::size_t(around - pages_.begin());
  }
  return known->second != pageNumber_;
}

std::string Reader::coordinates() const {
  const Matrix& m = toPage_;
  // With one millimetre to a unit and the corner at zero there is nothing to tell.
  const bool areOurs = std::abs(m.a / unitsPerMillimetre - 1) < 1e-4 && view_.left == 0 &&
                       std::min(view_.top, view_.bottom) == 0;
  // Three numbers can't tell more than a shift and one scale, so the scales across and upwards
  // must be the same but for their sign.
  if (areOurs || std::abs(m.a + m.e) > 1e-6 * m.a) return {};
  std::string numbers;
  for (const double value : {m.c, m.f, m.a}) {
    char digits[32];
    numbers.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr) += ' ';
  }
  return numbers;
}

void Reader::readPage() {
  const Element& root = tree_.root();
  port_->beginPage({.area = page_, .coordinates = coordinates()});
  const Style style = sheet_.styleOf(root, Style());
  // Paper is white by itself.
  const Paint paper = paint(style.background, 1, toPage_, view_);
  // White or invisible paper needs no area, which would only lie behind the drawing as one more
  // object.
  if (!paper.isNone() && paper.opacity > 0 &&
      !colour::Conversion::plain()->looksSame(paper.colour, colour::Colour::white())) {
    port_->shape({.path = std::make_shared<Path>(foreign::pathOf(Box(page_))), .fill = paper});
  }
  drawChildren(root, style, toPage_);
  // Layers that were hidden within others and not yet drawn come last, now that no group is open.
  drawHidden();
  port_->endPage();
}

void Reader::drawChildren(const Element& element, const Style& style, const Matrix& toPage) {
  for (const Element* child : element.children) {
    // In a switch the first child that is understood is drawn, and the loop ends with it.
    if (element.name == "switch" && !isUnderstood(*child)) continue;
    draw(*child, style, toPage);
    if (element.name == "switch") break;
  }
}

void Reader::draw(const Element& element, const Style& parent, const Matrix& outer) {
  const std::string_view name = element.name;
  // The gate for whatever is drawn as an element. The count goes up only for elements that pass
  // the first two tests, and once it is over the limit nothing more is drawn, so the recursion
  // runs out quickly.
  if (!isDrawn(element) || depth_ >= deepest || ++elements_ > mostElements) return;
  const Style style = sheet_.styleOf(element, parent);
  const bool isOutermost = hasGroupsForLayers_ && element.parent == all_;
  const bool isOfLayer = isOutermost || element.attribute("groupmode") == "layer";
  // A layer can't begin inside a group. A hidden one is put aside with its outer matrix and the
  // style of its parent, and drawHidden draws it later.
  if (!style.isShown && groups_ > 0 && isOfLayer) hidden_.push_back({&element, parent, outer});
  // A hidden layer with nothing around it goes on, since it becomes a layer that isn't shown.
  // Other hidden things end here.
  if (!style.isShown && (groups_ > 0 || !isOfLayer)) return;
  const Element* const filter =
      style.filter.empty() ? nullptr : tree_.find(svg::referenceIn(style.filter));
  // Filters that do nothing but change colours can be carried out; others are reported as lost,
  // and the element is drawn without them.
  const svg::Recolouring recolouring =
      filter ? svg::recolouringOf(*filter) : svg::Recolouring::none;
  if (!style.filter.empty() && recolouring == svg::Recolouring::none)
    port_->lost(Loss::filterEffect);
  // The element's own transformation comes first, then that of everything around it.
  const Matrix toPage =
      style.transform.empty() ? outer : then(placeOf(element, style, outer), outer);
  // Things are sorted to pages where they lie directly in the root or in a layer. What is inside a
  // group goes with the group, and layers are begun on each page.
  const bool liesOnPage =
      !isOfLayer && element.parent &&
      (element.parent == &tree_.root() || element.parent->attribute("groupmode") == "layer");
  if (!pages_.empty() && liesOnPage && isOnOtherPage(element, style, toPage)) return;
  ++depth_;
  Group group;
  group.name = nameOf(element);
  if (!isOutermost) group.attributes = attributesForOthers(element);
  // Names within the file mean nothing in a drawing.
  if (name == "a" && element.has("href") && !element.attribute("href").starts_with('#')) {
    group.address = element.attribute("href");
    group.window = element.attribute("target");
    group.tip = element.has("title") ? element.attribute("title") : titleOf(element);
    group.name = labelOf(element);
  }
  // Taken before an id may become the name below: such an id alone is no reason to begin a group.
  const bool isNamed = !group.name.empty();
  // Layers lie side by side; those within others are groups, unless they are hidden.
  const bool isLayer = isOfLayer && groups_ == 0;
  // For groups that nameOf left without a name because something in them has an id of its own.
  if (name == "g" && !isNamed && (isOfLayer || hasChosenId(element)))
    group.name = nameIn(element.attribute("id"));
  if (!isLayer && group.address.empty()) group.attributes += idAndTitleOf(element, group.name);
  const bool isLocked = element.attribute("insensitive") == "true";
  if (isLayer) {
    // The name goes over to the layer, and the group is left without one.
    Layer layer{std::exchange(group.name, {}), style.isShown, style.isShown, isLocked};
    if (hasChosenId(element)) layer.id = element.attribute("id");
    port_->beginLayer(layer);
  }
  // A group around layers is not begun as a group, because its layers would then find groups_
  // above zero and turn into groups themselves.
  const bool holdsLayers = (hasGroupsForLayers_ && &element == all_) ||
                           std::ranges::any_of(element.children, [](const Element* child) {
                             return child->attribute("groupmode") == "layer";
                           });
  const bool isOfSeveral = name == "g" && std::ranges::count_if(element.children, [](auto* child) {
                                            return isDrawn(*child);
                                          }) > 1;
  // A link or attributes always need a group to carry them. Otherwise it takes several things or a
  // name, and neither a layer nor an outermost holder of layers becomes one.
  const bool isGroup = !group.address.empty() || !group.attributes.empty() ||
                       ((isOfSeveral || isNamed) && !isLayer && !(holdsLayers && groups_ == 0));
  group.isOneObject = !isOfSeveral;
  const int groups = beginLooks(element, style, toPage, std::move(group), isGroup);
  // The layer counts too, so that layers within it become groups.
  groups_ += groups + isLayer;
  if (recolouring != svg::Recolouring::none) {
    // Stands between the reader and its port while the content is drawn, so that the whole content
    // gets the changed colours.
    svg::Recolourer recolourer(*port_, recolouring);
    drawInto(recolourer, [&] { drawContent(element, style, toPage); });
  } else {
    drawContent(element, style, toPage);
  }
  groups_ -= groups + isLayer;
  // In the reverse order of the beginning: the groups lie within the layer and have to end before
  // it.
  endGroups(groups);
  if (isLayer) port_->endLayer();
  --depth_;
  // The hidden layers found inside can be drawn now, beside the layer that held them, as groups_
  // is zero again.
  if (isLayer) drawHidden();
}

void Reader::drawHidden() {
  // The list is emptied before the loop, because drawing a layer may put further hidden ones into
  // it.
  for (const Hidden& layer : std::exchange(hidden_, {}))
    draw(*layer.element, layer.parent, layer.toPage);
}

void Reader::drawContent(const Element& element, const Style& style, const Matrix& toPage) {
  const std::string_view name = element.name;
  // Containers are entered even when they are invisible, since a child may make itself visible
  // again. Pictures and shapes, which hold nothing, are asked here.
  if (name == "g" || name == "a" || name == "switch" || name == "svg") {
    drawGroup(element, style, toPage);
  } else if (name == "use") {
    drawUse(element, style, toPage);
  } else if (name == "image") {
    if (style.isVisible) drawPicture(element, style, toPage);
  } else if (name == "text" || name == "flowRoot") {
    drawText(element, style, toPage);
  } else if (name.starts_with("animate") || name == "set") {
    port_->lost(Loss::animation);
  } else if (name == "foreignObject") {
    drawWebText(element, style, toPage);
  } else if (style.isVisible) {
    // Names that no branch knows end up here as well; a path of fewer than two points draws
    // nothing.
    drawShape(element, style, toPage);
  }
}

void Reader::drawGroup(const Element& element, const Style& style, const Matrix& outer) {
  // Plain groups add no coordinates of their own. A picture within the picture has a place, a size
  // and a view.
  if (element.name != "svg") return drawChildren(element, style, outer);
  const double width = view_.right - view_.left;
  const double height = view_.top - view_.bottom;
  const Matrix toPage = then(Matrix::translation(measure(element, "x", style, width),
                                                 measure(element, "y", style, height)),
                             outer);
  const Box area(0, 0, sideOf(element, "width", width, width, style.fontSize),
                 sideOf(element, "height", height, height, style.fontSize));
  drawWithin(area, element, style, toPage);
}

void Reader::drawWithin(const Box& area, const Element& element, const Style& style,
                        const Matrix& outer) {
  const auto box = svg::viewBox(element.attribute("viewBox"));
  const Matrix fit =
      box ? svg::fitted(*box, area, element.attribute("preserveAspectRatio")) : Matrix();
  const Matrix toPage = then(fit, outer);
  // Lengths in per cent inside refer to the new view, so the old one has to come back at the end.
  const Box viewAround = std::exchange(view_, box.value_or(area));
  Group group;
  // A clip is begun only when something really reaches beyond the area, which spares most drawings
  // a needless group. Content and area are compared in the content's coordinates, enlarged to the
  // size that they have on the page.
  if (!style.overflows && toPage.isInvertible()) {
    const Matrix fine = Matrix::scaling(toPage.meanScale(), toPage.meanScale());
    const Box room = mapped(roomIn(element, style, toPage.meanScale()), fine);
    if (!room.isEmpty() && !isInside(room, mapped(area, then(fit.inverted(), fine))))
      group.clip = std::make_shared<Path>(foreign::pathOf(area, outer));
  }
  if (group.clip) port_->beginGroup(group);
  groups_ += group.clip != nullptr;
  drawChildren(element, style, toPage);
  groups_ -= group.clip != nullptr;
  endGroups(group.clip != nullptr);
  view_ = viewAround;
}

const Box& Reader::roomIn(const Element& element, const Style& style, double scale) {
  const auto [known, isNew] = rooms_.try_emplace(&element);
  // Measured at the scale of the page, so that rounding doesn't spoil small drawings, and then
  // divided by it. A later use at another scale can take the same box.
  if (isNew) {
    Measure measure;
    const std::size_t hidden = hidden_.size();
    drawInto(measure, [&] { drawChildren(element, style, Matrix::scaling(scale, scale)); });
    // As in isOnOtherPage, layers that were met while measuring must not stay behind.
    hidden_.resize(std::min(hidden, hidden_.size()));
    // An element that draws nothing keeps an empty box, and drawWithin then needs no clip.
    if (!measure.box.isEmpty())
      known->second = mapped(measure.box, Matrix::scaling(1 / scale, 1 / scale));
  }
  return known->second;
}

Matrix Reader::placeOf(const Element& element, const Style& style, const Matrix& toPage) {
  const Matrix own = svg::transformation(style.transform);
  if (style.origin.empty() || !toPage.isInvertible()) return own;
  // Lays the unit square on the box that the origin is told in: that of the element itself, or the
  // view.
  const Matrix box =
      style.isOriginInBox
          ? then(toPageFor("objectBoundingBox", element, style, toPage), toPage.inverted())
          : Matrix::scaling(view_.right - view_.left, view_.top - view_.bottom);
  // Without further words the origin stays in the middle, so "top" alone moves it up but not
  // sideways.
  RealPoint origin = box.map(RealPoint{0.5, 0.5});
  const RealPoint start = box.map(RealPoint());
  bool isAcross = true;
  for (const std::string& word : split(style.origin, ' ')) {
    if (word.empty()) continue;
    const bool isUpright = word == "top" || word == "bottom";
    // The first word goes across unless it can only mean a height. In a box of 200 by 100 at zero,
    // "right 25%" gives the point 200, 25.
    double& place = isAcross && !isUpright ? origin.x : origin.y;
    const double from = &place == &origin.x ? start.x : start.y,
                 side = &place == &origin.x ? box.a : box.e;
    const std::string_view length = word == "left" || word == "top"       ? "0"
                                    : word == "right" || word == "bottom" ? "100%"
                                    : word == "center"                    ? "50%"
                                                                          : std::string_view(word);
    place = from + svg::length(length, {side, style.fontSize}).value_or(0);
    isAcross = false;
  }
  // The origin is moved to zero, the transformation is applied there, and then it is moved back.
  return then(then(Matrix::translation(-origin.x, -origin.y), own),
              Matrix::translation(origin.x, origin.y));
}

Matrix Reader::toPageFor(std::string_view units, const Element& element, const Style& style,
                         const Matrix& toPage) {
  // Other units are simply those of the element.
  if (units != "objectBoundingBox") return toPage;
  // In the element's own directions, and as fine as on the page.
  const double scale = std::max(toPage.meanScale(), 1e-9);
  Measure measure;
  // Draws the element a second time, just to learn its box. Its own transformation is left out,
  // because the box follows the element's directions.
  drawInto(measure, [&] { drawContent(element, style, Matrix::scaling(scale, scale)); });
  if (measure.box.isEmpty()) return toPage;
  // The unit square is laid on the measured box, the enlargement is taken back, and then all goes
  // to the page: 0.5 comes to the middle of the element. An element without any room keeps plain
  // coordinates.
  return then(then(onto(measure.box), Matrix::scaling(1 / scale, 1 / scale)), toPage);
}

// Clip, mask, opacity and merge mode each belong to a group. The result counts all that were
// begun, and the caller has to end just as many.
int Reader::beginLooks(const Element& element, const Style& style, const Matrix& toPage,
                       Group group, bool isGroup) {
  group.opacity = style.opacity;
  group.mergeMode = style.mergeMode;
  int around = 0;
  if (const Element* clip = style.clip.empty() ? nullptr : tree_.find(style.clip)) {
    // What cuts out may be cut out itself.
    Style ofClip;
    // Of the style of the clip nothing but its own clip is used here.
    ofClip.clip = sheet_.styleOf(*clip, Style()).clip;
    // That outer clip becomes a group around this one, so both cut. A clip that names itself is
    // not followed, and longer circles end at the depth limit.
    if (!ofClip.clip.empty() && ofClip.clip != style.clip && depth_ < deepest) {
      ++depth_;
      around = beginLooks(element, ofClip, toPage, {}, false);
      --depth_;
    }
    auto path = std::make_shared<Path>();
    addClip(*clip, Style(), toPageFor(clip->attribute("clipPathUnits"), element, style, toPage),
            *path, group);
    // There is room for one kind.
    if (path->points.size() > 1 && !group.letters.empty()) {
      group.letters.clear();
      port_->lost(Loss::mask);
    }
    // The path becomes an area large enough for the letters. Nobody knows here on which side of
    // their place they lie, so the full size for each byte is allowed both to the left and to the
    // right.
    if (!group.letters.empty()) {
      Box room;
      for (const Text& text : group.letters) {
        const double width = text.size * double(text.characters.size());
        room.include(mapped({-width, -text.size, width, text.size}, text.matrix));
      }
      *path = foreign::pathOf(room);
    }
    // What covers nothing leaves nothing to be seen. It lies in the middle of the page.
    if (path->points.size() < 2 && clip->name == "clipPath")
      *path = foreign::pathOf(Box{0, 0, 0, 0});
    if (path->points.size() > 1) group.clip = std::move(path);
  }
  std::optional<Group> masking;
  if (const Element* mask = style.mask.empty() ? nullptr : tree_.find(style.mask)) {
    const Matrix laid = toPageFor(mask->attribute("maskContentUnits"), element, style, toPage);
    const bool isByAlpha = mask->attribute("mask-type") == "alpha" ||
                           mask->attribute("style").find("alpha") != std::string_view::npos;
    // Unless alpha is asked for, the mask works by how light its content is.
    Mask drawn(page_, !isByAlpha);
    drawInto(drawn, [&] { drawChildren(*mask, sheet_.styleOf(*mask, Style()), laid); });
    masking = drawn.group();
    for (const Loss loss : drawn.losses()) port_->lost(loss);
    if (!masking) port_->lost(Loss::mask);
  }
  // Without a clip one group can do both, so the mask takes over name, opacity and merge mode. An
  // opacity of 0.5 in each leaves 0.25.
  if (masking && !group.clip) {
    masking->name = group.name;
    masking->isOneObject = group.isOneObject;
    masking->opacity *= group.opacity;
    masking->mergeMode = group.mergeMode;
    port_->beginGroup(*masking);
    return around + 1;
  }
  // Nothing to put it through and no group wanted: the element is drawn directly, and only an
  // outer clip may have been begun.
  if (!isGroup && !group.clip && !group.isTransparent()) return around;
  port_->beginGroup(group);
  // The clip lies outside and the mask within. With a clip that is itself cut out, this makes
  // three groups.
  if (masking) port_->beginGroup(*masking);
  return around + (masking ? 2 : 1);
}

void Reader::addClip(const Element& element, const Style& parent, const Matrix& outer, Path& clip,
                     Group& group) {
  // Clips can refer to each other like drawn elements, and count against the same limits.
  if (depth_ >= deepest || ++elements_ > mostElements) return;
  ++depth_;
  const Style style = sheet_.styleOf(element, parent);
  const Matrix toPage = then(svg::transformation(style.transform), outer);
  if (element.name == "use") {
    const Element* target = tree_.find(element.attribute("href"));
    const Matrix moved =
        then(Matrix::translation(measure(element, "x", style, 0), measure(element, "y", style, 0)),
             toPage);
    if (target) addClip(*target, style, moved, clip, group);
  } else if (element.name == "clipPath") {
    for (const Element* child : element.children) addClip(*child, style, toPage, clip, group);
  } else if (element.name == "text" && toPage.meanScale() > 0) {
    const RealPoint view{view_.right - view_.left, view_.top - view_.bottom};
    for (const svg::TextLine& line : svg::linesOf(element, style, view, sheet_)) {
      for (const svg::TextLine::Run& run : line.runs) {
        group.letters.push_back(textOf(line, run, toPage));
        // The first piece begins its line, and those after it follow on.
        group.letters.back().continuesLine = &run != &line.runs.front();
      }
    }
  } else {
    // Where several shapes overlap there is no hole, whichever way they run.
    constexpr std::size_t mostPointsWelded = 2000;
    const Path own = geometry::allClosed(pathOf(element, style, toPage));
    // Welding looks at how both paths cross, which takes time with many points, so it is done only
    // for shapes whose boxes touch and that are not too long together. Others are just put side by
    // side.
    if (!own.isEmpty() && !clip.isEmpty() &&
        clip.points.size() + own.points.size() < mostPointsWelded &&
        clip.pointBox().touches(own.pointBox())) {
      clip = geometry::weld(std::array{clip, own}, style.clipRule);
    } else {
      clip.append(own);
    }
    // The group has room for one rule, so that of the last shape with an area counts.
    if (!own.isEmpty()) group.clipRule = style.clipRule;
  }
  --depth_;
}

Paint Reader::paint(const svg::PaintSource& source, double opacity, const Matrix& toPage,
                    const Box& box) {
  Paint paint;
  paint.colour = source.colour;
  paint.opacity = opacity * source.opacity;
  if (source.reference.empty()) return paint;
  // Stays null where the reference leads to a pattern or to nothing; the colour told beside the
  // reference is then left, and drawShape tries the pattern.
  paint.gradient = gradients_.find(source.reference, toPage, box);
  const Element* const server = tree_.find(source.reference);
  if (server && server->name.starts_with("mesh")) port_->lost(Loss::mesh);
  // One stop is the same colour everywhere, so a plain fill does.
  if (paint.gradient && paint.gradient->stops.size() == 1) {
    const Stop stop = paint.gradient->stops.front();
    paint = {.colour = stop.colour, .opacity = opacity * stop.opacity};
  }
  return paint;
}

/// Dashes are slanted and stretched with their line, which a pen on the page could not do.
void Reader::dashBeforeSlant(Shape& shape, const Element& element, const Style& style,
                             const Matrix& toPage) const {
  const Axes axes = Axes::of(toPage);
  // When both axes are equally long and not slanted, a pen on the page gives the same dashes, and
  // nothing has to change.
  if (shape.line.isNone() || style.dashes.empty() || !style.scalesStroke || axes.areEven()) return;
  // The path is made as large as the longer axis makes it, so rounding its points costs little.
  // The matrix of the shape takes this size back and then slants path and line together.
  const Matrix ownSize = Matrix::scaling(axes.longer, axes.longer);
  shape.path = std::make_shared<Path>(pathOf(element, style, ownSize));
  shape.matrix = then(ownSize.inverted(), toPage);
  shape.line = line(style, ownSize);
  shape.line.isDrawnWithPath = true;
}

foreign::Line Reader::line(const Style& style, const Matrix& toPage) const {
  foreign::Line line;
  // A reference without a colour still gives a pen, because drawShape needs its width to turn the
  // outline into an area.
  if (style.stroke.colour.isNone() && style.stroke.reference.empty()) return line;
  if (style.strokeWidth <= 0) return line;
  line.colour = style.stroke.colour;
  line.opacity = style.strokeOpacity * style.stroke.opacity;
  // The limit of a mitre becomes the sharpest angle that still gets a point: a limit of 4 gives 2
  // * asin(1 / 4), about 29 degrees. Without scaling the width is taken in pixels of the page
  // instead of units of the element.
  line.pen = mapped({.width = style.strokeWidth,
                     .cap = style.cap,
                     .join = style.join,
                     .sharpestMitre = 2 * std::asin(1 / style.mitreLimit) * 180 / std::numbers::pi,
                     .dashes = style.dashes,
                     .dashOffset = style.dashOffset},
                    style.scalesStroke ? toPage : Matrix::scaling(unitsPerPixel, unitsPerPixel));
  // What nobody could see must not become the thinnest line that is seen.
  constexpr double thinnest = 2;
  return line.pen.width < thinnest ? foreign::Line() : line;
}

void Reader::drawShape(const Element& element, const Style& given, const Matrix& toPage) {
  auto path = std::make_shared<Path>(pathOf(element, given, toPage));
  std::optional<Style> own;
  // Dashes may be parts of a length that the file gives the whole path.
  const double whole = sideOf(element, "pathLength", 0, 0);
  // Needs a matrix that can be inverted, as the true length is divided by the scale.
  if (whole > 0 && !given.dashes.empty() && toPage.isInvertible()) {
    own = given;
    // A path of 200 units whose file calls it 100 long has the part 2, so a dash of 5 becomes 10.
    const double part = geometry::Ruler(*path).length() / toPage.meanScale() / whole;
    for (double& dash : own->dashes) dash *= part;
    own->dashOffset *= part;
  }
  const Style& style = own ? *own : given;
  dropLoneMoves(*path);
  // Long paths cost more: each 50 points count as a further element.
  elements_ += int(path->points.size() / 50);
  if (path->points.size() < 2) return;
  // Lines of a pattern, broad outlines and arrowheads reach beyond the box of their shape.
  if (auto* measure = dynamic_cast<Measure*>(port_)) return measure->add(*path);
  Box box;
  // Gradients and patterns may be told in parts of the box, so it is found only for them. The
  // segments are taken back one by one, since the box on the page would be too large for a shape
  // that is turned.
  if (!style.fill.reference.empty() || !style.stroke.reference.empty()) {
    const Matrix back = toPage.inverted();
    for (const geometry::SegmentPlace place : geometry::segmentsOf(*path)) {
      box.include(place.segment().mapped(back).box());
    }
  }
  Shape shape;
  shape.rule = style.fillRule;
  shape.fill = paint(style.fill, style.fillOpacity, toPage, box);
  shape.line = line(style, toPage);
  shape.path = path;
  // Outlines have one colour, but areas can have gradients and patterns.
  std::optional<Shape> ink;
  const Element* const server =
      style.stroke.reference.empty() ? nullptr : tree_.find(style.stroke.reference);
  const bool hasPattern = server && server->name == "pattern" && shape.line.pen.width > 0;
  // The outline as an area, which serves as the clip for the pattern that is drawn in it.
  const Shape patterned = hasPattern ? inkedWith({}, *path, shape.line.pen) : Shape();
  if (!style.stroke.reference.empty() && shape.line.pen.width > 0) {
    const Paint stroke = paint(style.stroke, style.strokeOpacity, toPage, box);
    // A gradient along the outline is drawn as an area of its own, and the shape then loses its
    // line.
    if (stroke.gradient) ink = inkedWith(stroke, *path, shape.line.pen);
    shape.line.colour = ink ? colour::Colour() : stroke.colour;
    shape.line.opacity = stroke.opacity;
  }
  if (style.isStrokeBehind) {
    // The line is taken out of the shape and drawn before it, so that the fill covers its inner
    // half.
    if (!ink) ink = Shape{.path = path, .line = std::exchange(shape.line, {})};
    if (!ink->fill.isNone() || !ink->line.isNone()) port_->shape(*ink);
  }
  if (!style.fill.reference.empty() && !shape.fill.gradient)
    drawPattern(shape, style.fill, style.fillOpacity, toPage, box);
  // Has to wait until the pattern is drawn, because it replaces the path on the page by one in
  // other coordinates, which would be wrong as a clip.
  dashBeforeSlant(shape, element, style, toPage);
  if (!shape.fill.isNone() || !shape.line.isNone()) port_->shape(shape);
  if (ink && !style.isStrokeBehind) port_->shape(*ink);
  if (hasPattern) drawPattern(patterned, style.stroke, style.strokeOpacity, toPage, box);
  if (!(style.startMarker.empty() && style.middleMarker.empty() && style.endMarker.empty()) &&
      element.name != "rect" && element.name != "circle" && element.name != "ellipse") {
    drawMarkers(*path, style, toPage);
  }
}

/// Fills the shape with a drawing that is repeated; its line is left for afterwards.
void Reader::drawPattern(const Shape& shape, const svg::PaintSource& paint, double opacity,
                         const Matrix& toPage, const Box& box) {
  const Element* pattern = tree_.find(paint.reference);
  // A pattern that is being drawn can't fill its own content, or it would never end.
  if (!pattern || pattern->name != "pattern" || depth_ >= deepest ||
      std::ranges::count(patterns_, pattern) > 0)
    return;
  // A pattern may take its content from another one that it refers to. Its measures are looked up
  // in the same way, starting from the pattern itself.
  const Element* source = tree_.withChild(*pattern, "");
  if (!source) return;
  const bool isInBox = tree_.inherited(*pattern, "patternUnits") != "userSpaceOnUse";
  const RealPoint whole =
      isInBox ? RealPoint{1, 1} : RealPoint{view_.right - view_.left, view_.top - view_.bottom};
  const auto measure = [&](std::string_view name, double whole) {
    return svg::length(tree_.inherited(*pattern, name), {whole}).value_or(0);
  };
  RealPoint place{measure("x", whole.x), measure("y", whole.y)};
  RealPoint size{measure("width", whole.x), measure("height", whole.y)};
  const RealPoint boxSize{box.right - box.left, box.top - box.bottom};
  // In a box that begins at 100 and is 200 wide, x = 0.1 becomes 120 and a width of 0.25 becomes
  // 50.
  if (isInBox) {
    place = {box.left + place.x * boxSize.x, box.bottom + place.y * boxSize.y};
    size = {size.x * boxSize.x, size.y * boxSize.y};
  }
  Matrix inTile;
  // A view box decides alone how the content lies in its tile; the units of the content are asked
  // only without one.
  if (const auto view = svg::viewBox(tree_.inherited(*pattern, "viewBox"))) {
    inTile = svg::fitted(*view, {0, 0, size.x, size.y},
                         tree_.inherited(*pattern, "preserveAspectRatio"));
  } else if (tree_.inherited(*pattern, "patternContentUnits") == "objectBoundingBox") {
    inTile = Matrix::scaling(boxSize.x, boxSize.y);
  }
  // The shift to the first tile comes before the pattern's own transformation, so that the shift
  // is turned and stretched with it.
  const Matrix laid = then(then(Matrix::translation(place.x, place.y),
                                svg::transformation(tree_.inherited(*pattern, "patternTransform"))),
                           toPage);
  Group group;
  group.clip = shape.path;
  group.clipRule = shape.rule;
  // The opacity belongs to the group, so that tiles which overlap don't darken each other.
  group.opacity = opacity;
  port_->beginGroup(group);
  ++depth_;
  ++groups_;
  patterns_.push_back(pattern);
  const Style own = sheet_.styleOf(*source, Style());
  const RealPoint across = laid.mapVector({size.x, 0}), up = laid.mapVector({0, size.y});
  const auto drawTile = [&](Port& port, const Matrix& tile) {
    EdgeLines within(port, tile.map(RealPoint()), across, up);
    drawInto(within, [&] { drawChildren(*source, own, then(inTile, tile)); });
  };
  // Draws one tile just to find out whether it has a ground of one colour.
  TileGround ground(laid.map(RealPoint()), across, up);
  drawTile(ground, laid);
  // That colour is laid under the whole shape together with the first tile, so no fine lines show
  // between the tiles. The exchange empties it, and later tiles don't repeat it.
  Paint behind{.colour = ground.colour()};
  const bool isDrawn =
      forEachTile(Box(shape.path->pointBox()), size, laid, [&](const Matrix& tile) {
        if (!behind.isNone())
          port_->shape({.path = shape.path, .rule = shape.rule, .fill = std::exchange(behind, {})});
        drawTile(*port_, tile);
      });
  --groups_;
  port_->endGroup();
  // When the tiles were not drawn one by one, simpler ways are tried in turn: a hatching of lines,
  // then a few parts spread over the whole area, and if both give nothing the pattern is reported
  // as lost.
  if (!isDrawn) {
    TileLines lines(across, up);
    drawTile(lines, laid);
    // The group has ended, so here the paint carries the opacity itself.
    const Shape hatched{.path = shape.path, .rule = shape.rule, .fill = lines.paint(opacity)};
    if (!hatched.fill.isNone()) {
      port_->shape(hatched);
    } else {
      TileParts tiles(laid.map(RealPoint()), across, up);
      drawTile(tiles, laid);
      const auto parts = tiles.over(Box(shape.path->pointBox()), roomForTiles_);
      if (parts.empty()) {
        port_->lost(Loss::pattern);
      } else {
        port_->beginGroup(group);
        for (const TileParts::Part& part : parts) {
          const auto* picture = std::get_if<Picture>(&part);
          picture ? port_->picture(*picture) : port_->shape(std::get<Shape>(part));
        }
        port_->endGroup();
      }
    }
  }
  // Not before the other ways have been tried, as they draw the content again.
  patterns_.pop_back();
  --depth_;
}

/// Arrowheads and the like: drawings at the nodes of a path, turned along it.
void Reader::drawMarkers(const Path& path, const Style& style, const Matrix& toPage) {
  std::vector<geometry::Segment> segments;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(path)) {
    segments.push_back(place.segment());
  }
  if (segments.empty()) return;
  const double scale = toPage.meanScale();
  const auto put = [&](std::string_view name, RealPoint place, RealPoint direction, bool isStart) {
    const Element* marker = name.empty() ? nullptr : tree_.find(name);
    if (!marker || marker->name != "marker") return;
    Style around;
    // Content of a marker may ask for the colours of the line that carries it, so these go down
    // with the style.
    around.contextFill = style.fill;
    around.contextStroke = style.stroke;
    const Style own = sheet_.styleOf(*marker, around);
    const std::string_view orient = marker->attribute("orient");
    // A number is a fixed angle; text without one gives 0.
    double degrees = svg::Scanner(orient).number().value_or(0);
    if (orient.starts_with("auto")) {
      if (orient == "auto-start-reverse" && isStart) direction = direction * -1;
      // The page has y upwards, the marker downwards.
      degrees = -std::atan2(direction.y, direction.x) * 180 / std::numbers::pi;
    }
    const double size =
        marker->attribute("markerUnits") == "userSpaceOnUse" ? 1 : style.strokeWidth;
    Matrix laid;
    if (const auto box = svg::viewBox(marker->attribute("viewBox"))) {
      laid = svg::fitted(
          *box, {0, 0, sideOf(*marker, "markerWidth", 3, 3), sideOf(*marker, "markerHeight", 3, 3)},
          "");
    }
    // The point of the marker that has to lie on the node, after the view box has been fitted.
    const RealPoint origin =
        laid.map(RealPoint{measure(*marker, "refX", own, 0), measure(*marker, "refY", own, 0)});
    // The order counts: the reference point goes to zero first, so that scaling and turning leave
    // it there, and the last step turns y round and carries it to the node.
    laid = then(laid, Matrix::translation(-origin.x, -origin.y));
    laid = then(laid, Matrix::scaling(size * scale, size * scale));
    laid = then(laid, Matrix::rotation(degrees));
    laid = then(laid, {1, 0, place.x, 0, -1, place.y});
    ++depth_;
    if (depth_ < deepest) drawChildren(*marker, own, laid);
    --depth_;
  };
  put(style.startMarker, segments.front().start, segments.front().tangent(0), true);
  // In the middle the directions of arriving and leaving are added, which points between them at a
  // corner.
  for (std::size_t i = 1; i < segments.size() && !style.middleMarker.empty(); ++i) {
    put(style.middleMarker, segments[i].start, segments[i - 1].tangent(1) + segments[i].tangent(0),
        false);
  }
  put(style.endMarker, segments.back().end, segments.back().tangent(1), false);
}

void Reader::drawUse(const Element& element, const Style& style, const Matrix& outer) {
  const std::string_view address = element.attribute("href");
  // Only references within the file can be followed.
  if (!address.starts_with('#')) return port_->lost(Loss::linkedFile);
  const Element* target = tree_.find(address);
  if (!target) return;
  const double width = view_.right - view_.left;
  const double height = view_.top - view_.bottom;
  const Matrix toPage = then(Matrix::translation(measure(element, "x", style, width),
                                                 measure(element, "y", style, height)),
                             outer);
  // The style of the reference is handed on as that of the parent, so the target inherits colours
  // from the place where it is used. Symbols go another way, because draw passes them over.
  if (target->name != "symbol") return draw(*target, style, toPage);
  const Style own = sheet_.styleOf(*target, style);
  if (!svg::viewBox(target->attribute("viewBox"))) return drawChildren(*target, own, toPage);
  // The size comes from the reference, then from the symbol, and at last from the whole view.
  const auto side = [&](std::string_view name, double whole) {
    return sideOf(element, name, whole, sideOf(*target, name, whole, whole));
  };
  drawWithin({0, 0, side("width", width), side("height", height)}, *target, own, toPage);
}

void Reader::drawPicture(const Element& element, const Style& style, const Matrix& toPage) {
  const std::string_view address = element.attribute("href");
  if (!address.starts_with("data:") || address.find(',') == std::string_view::npos)
    return port_->lost(Loss::linkedFile);
  // A picture counts by its size, so 10,000 characters weigh as much as 100 elements.
  elements_ += int(address.size() / 100);
  const std::string content = contentOf(address);
  if (address.starts_with("data:image/svg")) return drawOther(content, element, style, toPage);
  const auto image = raster::read(content);
  if (!image) return port_->lost(Loss::damagedPicture);
  const double width = (*image)->width(), height = (*image)->height();
  const Box area = areaOf(element, style, width, height);
  // The picture keeps its proportions in the area as the attribute says; with "slice" it reaches
  // beyond, and a group cuts it off.
  const Matrix laid =
      svg::fitted({0, 0, width, height}, area, element.attribute("preserveAspectRatio"));
  const bool isSliced = element.attribute("preserveAspectRatio").ends_with("slice");
  Group slice;
  slice.clip = std::make_shared<Path>(foreign::pathOf(area, toPage));
  if (isSliced) port_->beginGroup(slice);
  // The unit square has y upwards and the pixels have it downwards: 0, 0 goes to the lower left
  // corner at 0, height.
  port_->picture({*image, then(then(Matrix{width, 0, 0, 0, -height, height}, laid), toPage),
                  !style.hasSharpPictures});
  endGroups(isSliced);
}

// A picture of 400 by 200 with a width of 100 alone gets a height of 100 * 200 / 400 = 50. With
// neither side told it has one unit for each pixel.
Box Reader::areaOf(const Element& element, const Style& style, double width, double height) const {
  const auto measure = [&](std::string_view name, double whole) {
    return svg::length(svg::told(element, style, name), {whole, style.fontSize});
  };
  const RealPoint view{view_.right - view_.left, view_.top - view_.bottom};
  const double x = measure("x", view.x).value_or(0), y = measure("y", view.y).value_or(0);
  // One side alone tells the other.
  const auto across = measure("width", view.x), down = measure("height", view.y);
  return {x, y, x + across.value_or(down ? *down * width / height : width),
          y + down.value_or(across ? *across * height / width : height)};
}

void Reader::drawOther(std::string_view file, const Element& element, const Style& style,
                       const Matrix& toPage) {
  const auto tree = svg::Tree::read(file);
  if (!tree || (*tree)->root().name != "svg") return port_->lost(Loss::damagedPicture);
  const Element& root = (*tree)->root();
  // Its names and styles are its own.
  Reader reader(**tree, *port_, true);
  // Goes on with the counts of this reader, so that drawings nested in drawings can't start afresh
  // with each level.
  reader.elements_ = elements_;
  reader.depth_ = depth_ + 1;
  // Never zero, so no layers begin within the picture.
  reader.groups_ = groups_ + 1;
  const Box& view = reader.view_;
  const Box whole(0, 0, sideOfRoot(root, "width", view.right - view.left),
                  sideOfRoot(root, "height", view.top - view.bottom));
  const Matrix laid = svg::fitted(whole, areaOf(element, style, whole.right, whole.top),
                                  element.attribute("preserveAspectRatio"));
  port_->beginGroup({});
  reader.drawWithin(whole, root, reader.sheet_.styleOf(root, Style()), then(laid, toPage));
  port_->endGroup();
  // Taken back, so that many small drawings add up.
  elements_ = reader.elements_;
}

// The caller must make sure that the scale is above zero, as the matrix divides by it.
Text Reader::textOf(const svg::TextLine& line, const svg::TextLine::Run& run,
                    const Matrix& toPage) {
  const Style& style = run.style;
  const double scale = toPage.meanScale();
  Text text;
  text.characters = run.characters;
  text.style = style.font;
  // The first family becomes that of the text, and the others are listed as substitutes, without
  // their quotation marks.
  for (const std::string& name : split(style.families, ',')) {
    std::string family(trimmed(name));
    std::erase_if(family, [](char c) { return c == '\'' || c == '"'; });
    const NamedFont named = isPrinterName(family) ? fontNamed(family) : NamedFont{family, {}};
    if (text.family.empty()) {
      text.family = named.family;
      // A name such as "Bold" within the font's name counts only where the file asks for no weight
      // other than the usual 400.
      if (text.style.weight == 400) text.style.weight = named.style.weight;
      text.style.italic = text.style.italic || named.style.italic;
    } else {
      text.likeness += (text.likeness.empty() ? "" : ",") + named.family;
    }
  }
  tellSigns(text.characters, text.family, "serif", Letters::areCharacters);
  text.size = style.fontSize * scale;
  text.width = run.width * scale;
  if (run.isStretched) text.fit = Text::Fit::stretched;
  keepPlaces(text, run.places, scale);
  text.turn = -run.turn;
  // A line has one anchor, that of its first piece, even if later pieces say something else.
  text.anchor = line.runs.front().style.anchor;
  text.isUnderlined = style.isUnderlined;
  text.address = style.address;
  text.isStruckOut = style.isStruckOut;
  text.letterSpace = style.letterSpace * scale;
  text.wordSpace = style.wordSpace * scale;
  // Shifts in the file go downwards and a rise goes upwards, so y is subtracted.
  text.gap = run.shift.x * scale;
  text.rise = (style.rise - run.shift.y) * scale;
  RealPoint place{line.place.x, line.place.y + style.drop * style.fontSize};
  // Lines that run down have their place in the middle of the letters.
  constexpr double middle = 0.35;
  if (style.isVertical) place = line.place - RealPoint{middle * style.fontSize, 0};
  // Letters stand upright, and are as large as the size says.
  text.matrix = then(Matrix{1 / scale, 0, place.x, 0, -1 / scale, place.y}, toPage);
  if (style.isVertical) text.matrix = then(Matrix::rotation(-90), text.matrix);
  // Nobody here knows how wide the letters are.
  const double width = style.fontSize * 0.6 * double(run.characters.size());
  // The anchors count 0, 1 and 2: ten letters of size 20 are taken to be 120 wide, and with anchor
  // 1 they begin 60 before their place. Gradients told in parts of the box need this.
  const double left = place.x - width * int(text.anchor) / 2;
  const Box box(left, place.y - style.fontSize, left + width, place.y);
  text.fill = paint(style.fill, style.fillOpacity, toPage, box);
  text.line = this->line(style, toPage);
  return text;
}

void Reader::layOnPath(Text& text, const svg::TextLine& line, const Matrix& toPage) {
  const Element* const target = tree_.find(line.path->attribute("href"));
  if (!target) return;
  const Matrix laid = then(svg::transformation(target->attribute("transform")), toPage);
  // The curve is laid on the page with its target's own transformation, and lengths along it are
  // therefore in units of the page.
  const Path path = pathOf(*target, Style(), laid);
  // Text is counted from the start of the path, even of a closed one.
  auto curve = std::make_shared<Path>();
  for (const geometry::SegmentPlace place : geometry::segmentsOf(path)) {
    if (curve->isEmpty()) curve->moveTo(path.points[place.first()]);
    geometry::appendSegment(*curve, place.segment());
  }
  // A target without segments leaves the text on its straight line.
  if (curve->isEmpty()) return;
  const double scale = toPage.meanScale();
  // Per cent are parts of the whole curve: of 300 units "50%" is 150, which the scale then brings
  // to the size of the page.
  const svg::Measures measures{geometry::Ruler(*curve).length() / scale};
  text.curveOffset = svg::length(line.path->attribute("startOffset"), measures).value_or(0) * scale;
  text.curve = std::move(curve);
}

/// Lines below each other become one text.
void Reader::drawText(const Element& element, const Style& style, const Matrix& toPage) {
  const double scale = toPage.meanScale();
  // Also turns away a scale that is not a number.
  if (!(scale > 0)) return;
  const RealPoint view{view_.right - view_.left, view_.top - view_.bottom};
  std::vector<svg::TextLine> lines = svg::linesOf(element, style, view, sheet_);
  // Text that flows has its place from the shape that it fills.
  Measure region;
  // Stays empty for text that doesn't flow, and drawLines takes that as its sign.
  for (const Element* child : element.children) {
    if (child->name != "flowRegion") continue;
    drawInto(region, [&] { drawChildren(*child, Style(), Matrix::scaling(scale, scale)); });
  }
  // Looks for turned letters through all that lies within. An element with nothing but letters is
  // not asked, since its turn is left to the pieces of its line; elsewhere a turn is reported as
  // lost.
  const auto isTurned = [](const auto& self, const Element& each) -> bool {
    const auto isTurn = [](double degrees) { return degrees != 0; };
    const bool hasOwnLetters = each.children.size() == 1 && each.children.front()->name.empty();
    return (!hasOwnLetters &&
            std::ranges::any_of(svg::numbers(each.attribute("rotate")), isTurn)) ||
           std::ranges::any_of(each.children, [&](auto* child) { return self(self, *child); });
  };
  if (isTurned(isTurned, element)) port_->lost(Loss::turnedLetters);
  // All outlines are drawn before all fills, so that the outline of one letter doesn't cover its
  // neighbour.
  if (style.isStrokeBehind && !(style.stroke.colour.isNone() && style.stroke.reference.empty())) {
    drawLines(lines, region.box, toPage, Inks::line);
    drawLines(lines, region.box, toPage, Inks::fill);
  } else {
    drawLines(lines, region.box, toPage, Inks::all);
  }
}

void Reader::drawWebText(const Element& element, const Style& style, const Matrix& toPage) {
  const double scale = toPage.meanScale();
  if (!(scale > 0)) return;
  const double width = view_.right - view_.left, height = view_.top - view_.bottom;
  const double x = measure(element, "x", style, width), y = measure(element, "y", style, height);
  svg::WebText text = svg::webTextOf(element, style,
                                     {x, y, x + measure(element, "width", style, width),
                                      y + measure(element, "height", style, height)},
                                     sheet_);
  // The text that could be read is drawn all the same.
  if (text.isIncomplete) port_->lost(Loss::unknownObject);
  if (text.lines.empty()) return;
  if (!text.background.colour.isNone()) {
    port_->shape({.path = std::make_shared<Path>(foreign::pathOf(text.behind, toPage)),
                  .fill = paint(text.background, 1, toPage, text.behind)});
  }
  // The room is brought to the scale that drawLines expects, which divides by it again.
  drawLines(text.lines, mapped(text.room, Matrix::scaling(scale, scale)), toPage, Inks::all,
            text.lift);
}

void Reader::drawLines(std::vector<svg::TextLine>& lines, const Box& region, const Matrix& toPage,
                       Inks inks, double lift) {
  const double scale = toPage.meanScale();
  // An empty region means that the lines keep the places from the file.
  const bool flows = !region.isEmpty();
  const svg::TextLine* before = nullptr;
  for (svg::TextLine& line : lines) {
    const Style& first = line.runs.front().style;
    if (flows) {
      // Small letters reach as far above the middle of their line as below it.
      const double down = 0.35 + first.lineHeight * (0.5 - lift);
      // With a lift of 0 and a line height of 1.2 the first line stands 0.35 + 0.6 = 0.95 of the
      // letter size below the upper edge of the region. The anchor picks left, middle or right in
      // the same way.
      line.place = {std::lerp(region.left, region.right, int(first.anchor) / 2.0) / scale,
                    std::lerp(region.bottom, region.top, lift) / scale + down * first.fontSize};
    }
    const double down = flows    ? first.lineHeight * first.fontSize
                        : before ? line.place.y - before->place.y
                                 : 0;
    // A line goes on with the text before it when it has the same start and anchor and lies less
    // than three letter sizes below. Lines on a curve stand alone.
    const bool isBelow = before && !before->path && !line.path && before->place.x == line.place.x &&
                         before->runs.front().style.anchor == first.anchor && down > 0 &&
                         down < 3 * first.fontSize;
    bool isBegun = false;
    for (const svg::TextLine::Run& run : line.runs) {
      elements_ += 1 + int(run.characters.size() / 10);
      Text text = textOf(line, run, toPage);
      if (inks == Inks::line) text.fill = {};
      if (inks == Inks::fill) text.line = {};
      // A piece with nothing to see is left out, and the next one may then begin the line.
      if (text.fill.isNone() && text.line.isNone()) continue;
      text.continuesLine = isBegun;
      // What holds for the line as a whole is told once, with its first visible piece.
      if (!std::exchange(isBegun, true)) {
        text.beginsNextLine = isBelow;
        text.lineDistance = isBelow || flows ? down * scale : 0;
        text.wrapWidth = flows && first.breaksLines ? region.right - region.left : 0;
        text.lift = lift;
        if (line.path) layOnPath(text, line, toPage);
      }
      port_->text(text);
    }
    // After a line that drew nothing the next one begins a text of its own, as there is none to go
    // on with.
    before = isBegun ? &line : nullptr;
  }
}

}  // namespace

Result readSvg(std::string_view file, Port& port, bool comesIntoDrawing) {
  // Holds the unpacked bytes until reading has ended, because the tree is read from a view of
  // them. A file that isn't packed is read where it lies.
  const std::string unpackedFile = isGzip(file) ? unpacked(file) : std::string();
  const auto tree = svg::Tree::read(isGzip(file) ? unpackedFile : file);
  if (!tree) return tree.result();
  return Reader(**tree, port, comesIntoDrawing).read();
}

}  // namespace foreign
