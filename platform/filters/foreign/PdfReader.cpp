#include "filters/foreign/PdfReader.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <qpdf/Buffer.hh>
#include <qpdf/Pl_Buffer.hh>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFPageObjectHelper.hh>
#include <set>

#include "base/Strings.h"
#include "filters/foreign/pdf/ColourSpace.h"
#include "filters/foreign/pdf/Composer.h"
#include "filters/foreign/pdf/FontReader.h"
#include "filters/foreign/pdf/Lexer.h"
#include "filters/foreign/pdf/PictureReader.h"
#include "filters/foreign/pdf/Shadings.h"
#include "geometry/Subpaths.h"

namespace foreign {

namespace {

using Object = QPDFObjectHandle;
using geometry::Path;
using pdf::ColourSpace;
using pdf::ColourSpacePtr;
using pdf::Token;

constexpr double unitsPerPoint = unitsPerInch / 72.0;
/// Groups can draw each other, so that a small file draws without end.
constexpr long mostOperations = 30'000'000;
constexpr int deepest = 24;

/// Short operators as numbers, to tell them apart quickly.
constexpr std::uint32_t op(std::string_view name) {
  std::uint32_t code = 0;
  for (const char c : name) code = code << 8 | static_cast<unsigned char>(c);
  return code;
}

Matrix matrixOf(Object array) {
  const std::vector<double> v = pdf::numbersOf(array);
  return v.size() == 6 ? Matrix{v[0], v[2], v[4], v[1], v[3], v[5]} : Matrix{};
}

Object member(Object dictionary, const std::string& key) {
  return dictionary.isDictionary() ? dictionary.getKey(key) : Object::newNull();
}

/// How areas or lines are painted.
struct Ink {
  ColourSpacePtr space;
  colour::Colour colour = colour::Colour::grey(0);
  std::shared_ptr<const Gradient> gradient;
  bool isPattern = false;
  double opacity = 1;
  bool overprints = false;
};

struct State {
  Matrix toPage;
  Ink fill;
  Ink line;
  geometry::Pen pen{.width = 1, .sharpestMitre = 11.5, .dashes = {}};
  pdf::Clip clip;
  pdf::Effect effect;

  std::shared_ptr<const pdf::ReadFont> font;
  double size = 0;
  double letterSpace = 0;
  double wordSpace = 0;
  double stretch = 1;
  double lineHeight = 0;
  double rise = 0;
  int textMode = 0;
  /// Letters that cut out what follows.
  std::vector<Text> clipTexts;
};

/// Finds out whether a mask is nothing but a gradient, or an even grey.
class MaskPort : public Port {
 public:
  void shape(const Shape& shape) override {
    fill = shape.fill;
    ++count;
  }
  void picture(const Picture&) override { count += 2; }
  void text(const Text&) override { count += 2; }

  Paint fill;
  int count = 0;
};

class Reader {
 public:
  Reader(QPDF& file, Port& port) : file_(file), port_(port), composer_(&pageComposer_) {
    Object usual = member(file.getRoot().getKey("/OCProperties"), "/D");
    if (Object hidden = member(usual, "/OFF"); hidden.isArray()) {
      for (Object layer : hidden.getArrayAsVector()) hiddenLayers_.insert(layer.getObjGen());
    }
  }

  Result read();

 private:
  void readPage(QPDFPageObjectHelper page);
  void run(std::string_view content, Object resources);
  bool apply(std::uint32_t operation, Object& resources, pdf::Lexer& lexer);
  bool applyToPath(std::uint32_t operation);
  bool applyToText(std::uint32_t operation, Object& resources);
  bool applyToInks(std::uint32_t operation, Object& resources);

  double number(std::size_t i) const { return i < count_ ? operands_[i].number : 0; }
  const std::string& word(std::size_t i) const {
    static const std::string none;
    return i < count_ ? operands_[i].text : none;
  }
  Point place(std::size_t i) const {
    return rounded(state_.toPage.map(RealPoint{number(i), number(i + 1)}));
  }

  void paintPath(bool fills, geometry::FillRule rule, bool draws);
  Paint paintOf(const Ink& ink) const;
  Line lineOf() const;
  void choose(Ink& ink, Object& resources);
  void chooseSpace(Ink& ink, ColourSpacePtr space);
  void setLook(Object look, Object& resources);
  void setMask(Object mask, Object& resources);
  void shade(Object& resources);

  void show(const std::string& bytes);
  void drawLetter(unsigned code, const Matrix& toPage);
  void moveLine(double x, double y) {
    line_ = then(Matrix::translation(x, y), line_);
    text_ = line_;
  }

  void drawObject(Object object, Object& resources);
  void drawForm(Object form, Object& resources);
  void drawInline(Object& resources, pdf::Lexer& lexer);
  void drawPicture(Object stream, Object& resources);
  void beginContent(Object& resources);
  Layer layerOf(Object group) const;

  QPDF& file_;
  Port& port_;
  pdf::Composer pageComposer_{port_};
  pdf::Composer* composer_;
  std::set<QPDFObjGen> hiddenLayers_;
  std::map<QPDFObjGen, std::shared_ptr<const pdf::ReadFont>> fonts_;
  std::map<QPDFObjGen, raster::ImagePtr> pictures_;

  State state_;
  std::vector<State> states_;
  /// Of the page or group, to which patterns refer.
  Matrix base_;
  std::vector<Token> operands_ = std::vector<Token>(64);
  std::size_t count_ = 0;
  Path path_;
  RealPoint last_;
  RealPoint start_;
  int pendingClip_ = 0;
  Matrix text_;
  Matrix line_;
  /// For each marked piece of content, whether it is a layer or a group.
  std::vector<bool> marked_;
  /// The paper is no object.
  bool isPaper_ = false;
  long operations_ = 0;
  int depth_ = 0;
};

Result Reader::read() {
  const std::vector<QPDFPageObjectHelper> pages = QPDFPageDocumentHelper(file_).getAllPages();
  if (pages.empty()) return Result::failure(loadString("import.empty"));
  for (const QPDFPageObjectHelper& page : pages) readPage(page);
  if (operations_ > mostOperations) return Result::failure(loadString("import.too-many"));
  return {};
}

void Reader::readPage(QPDFPageObjectHelper page) {
  std::vector<double> box = pdf::numbersOf(page.getAttribute("/CropBox", false));
  if (box.size() != 4) box = pdf::numbersOf(page.getAttribute("/MediaBox", false));
  if (box.size() != 4 || box[0] == box[2] || box[1] == box[3]) box = {0, 0, 595, 842};
  Object unit = page.getObjectHandle().getKey("/UserUnit");
  const double scale =
      unitsPerPoint * (unit.isNumber() ? std::clamp(unit.getNumericValue(), 1., 1e4) : 1);
  Object turn = page.getAttribute("/Rotate", false);
  const double degrees = turn.isInteger() ? -90.0 * ((turn.getIntValueAsInt() / 90) % 4) : 0;

  // The middle of the page is its zero point.
  base_ = then(then(Matrix::translation(-(box[0] + box[2]) / 2, -(box[1] + box[3]) / 2),
                    Matrix::scaling(scale, scale)),
               Matrix::rotation(degrees));
  const Rect flat = Rect::between(rounded(RealPoint{-std::abs(box[2] - box[0]) * scale / 2,
                                                    -std::abs(box[3] - box[1]) * scale / 2}),
                                  rounded(RealPoint{std::abs(box[2] - box[0]) * scale / 2,
                                                    std::abs(box[3] - box[1]) * scale / 2}));
  port_.beginPage({Matrix::rotation(degrees).mapBox(flat), {}});
  state_ = {};
  state_.toPage = base_;
  states_.clear();
  marked_.clear();
  path_ = {};
  Pl_Buffer content("page");
  page.pipeContents(&content);
  const auto bytes = content.getBufferSharedPointer();
  run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()},
      page.getAttribute("/Resources", false));
  composer_->finish();
  port_.endPage();
}

void Reader::run(std::string_view content, Object resources) {
  pdf::Lexer lexer(content);
  count_ = 0;
  while (lexer.next(operands_[count_])) {
    const Token& token = operands_[count_];
    if (token.kind == Token::Kind::operation) {
      if (++operations_ > mostOperations) return;
      if (token.text.size() <= 3) apply(op(token.text), resources, lexer);
      count_ = 0;
    } else if (token.kind != Token::Kind::open && token.kind != Token::Kind::close &&
               ++count_ == operands_.size()) {
      if (count_ > 100'000) return;
      operands_.resize(2 * count_);
    }
  }
}

bool Reader::apply(std::uint32_t operation, Object& resources, pdf::Lexer& lexer) {
  if (applyToPath(operation) || applyToText(operation, resources) ||
      applyToInks(operation, resources)) {
    return true;
  }
  switch (operation) {
    case op("q"):
      if (states_.size() < 5000) states_.push_back(state_);
      return true;
    case op("Q"):
      if (!states_.empty()) {
        state_ = std::move(states_.back());
        states_.pop_back();
      }
      return true;
    case op("cm"):
      state_.toPage =
          then({number(0), number(2), number(4), number(1), number(3), number(5)}, state_.toPage);
      return true;
    case op("gs"):
      setLook(member(member(resources, "/ExtGState"), '/' + word(0)), resources);
      return true;
    case op("sh"):
      shade(resources);
      return true;
    case op("Do"):
      drawObject(member(member(resources, "/XObject"), '/' + word(0)), resources);
      return true;
    case op("BI"):
      drawInline(resources, lexer);
      return true;
    case op("BMC"):
    case op("BDC"):
      beginContent(resources);
      return true;
    case op("EMC"):
      if (!marked_.empty()) {
        if (marked_.back()) composer_->end();
        marked_.pop_back();
        isPaper_ = false;
      }
      return true;
    default:
      return false;
  }
}

bool Reader::applyToPath(std::uint32_t operation) {
  using geometry::FillRule;
  const auto goTo = [&](std::size_t i) { last_ = {number(i), number(i + 1)}; };
  const auto mapped = [&](RealPoint p) { return rounded(state_.toPage.map(p)); };
  // Whatever follows a closed line begins where that began.
  const auto begin = [&] {
    if (path_.isEmpty() || path_.types.back().isClosed()) path_.moveTo(mapped(last_));
  };
  switch (operation) {
    case op("m"):
      goTo(0);
      start_ = last_;
      path_.moveTo(place(0));
      return true;
    case op("l"):
      begin();
      path_.lineTo(place(0));
      goTo(0);
      return true;
    case op("c"):
      begin();
      path_.curveTo(place(0), place(2), place(4));
      goTo(4);
      return true;
    case op("v"):
      begin();
      path_.curveTo(mapped(last_), place(0), place(2));
      goTo(2);
      return true;
    case op("y"):
      begin();
      path_.curveTo(place(0), place(2), place(2));
      goTo(2);
      return true;
    case op("h"):
      path_.close();
      last_ = start_;
      return true;
    case op("re"): {
      const double x = number(0), y = number(1), width = number(2), height = number(3);
      path_.moveTo(mapped({x, y}));
      path_.lineTo(mapped({x + width, y}));
      path_.lineTo(mapped({x + width, y + height}));
      path_.lineTo(mapped({x, y + height}));
      path_.close();
      last_ = start_ = {x, y};
      return true;
    }
    case op("W"):
      pendingClip_ = 1;
      return true;
    case op("W*"):
      pendingClip_ = 2;
      return true;
    case op("n"):
      paintPath(false, FillRule::nonZero, false);
      return true;
    case op("s"):
      path_.close();
      [[fallthrough]];
    case op("S"):
      paintPath(false, FillRule::nonZero, true);
      return true;
    case op("f"):
    case op("F"):
      paintPath(true, FillRule::nonZero, false);
      return true;
    case op("f*"):
      paintPath(true, FillRule::evenOdd, false);
      return true;
    case op("b"):
      path_.close();
      [[fallthrough]];
    case op("B"):
      paintPath(true, FillRule::nonZero, true);
      return true;
    case op("b*"):
      path_.close();
      [[fallthrough]];
    case op("B*"):
      paintPath(true, FillRule::evenOdd, true);
      return true;
    default:
      return false;
  }
}

bool Reader::applyToInks(std::uint32_t operation, Object& resources) {
  const auto space = [&](Object name) { return ColourSpace::read(name, resources); };
  const auto device = [&](Ink& ink, const char* name) {
    chooseSpace(ink, space(Object::newName(name)));
    choose(ink, resources);
  };
  switch (operation) {
    case op("g"):
      device(state_.fill, "/DeviceGray");
      return true;
    case op("G"):
      device(state_.line, "/DeviceGray");
      return true;
    case op("rg"):
      device(state_.fill, "/DeviceRGB");
      return true;
    case op("RG"):
      device(state_.line, "/DeviceRGB");
      return true;
    case op("k"):
      device(state_.fill, "/DeviceCMYK");
      return true;
    case op("K"):
      device(state_.line, "/DeviceCMYK");
      return true;
    case op("cs"):
      chooseSpace(state_.fill, space(Object::newName('/' + word(0))));
      return true;
    case op("CS"):
      chooseSpace(state_.line, space(Object::newName('/' + word(0))));
      return true;
    case op("sc"):
    case op("scn"):
      choose(state_.fill, resources);
      return true;
    case op("SC"):
    case op("SCN"):
      choose(state_.line, resources);
      return true;
    case op("w"):
      state_.pen.width = number(0);
      return true;
    case op("J"):
      state_.pen.cap = static_cast<geometry::Cap>(std::clamp(static_cast<int>(number(0)), 0, 2));
      return true;
    case op("j"):
      state_.pen.join = static_cast<geometry::Join>(std::clamp(static_cast<int>(number(0)), 0, 2));
      return true;
    case op("M"):
      state_.pen.sharpestMitre =
          2 * std::asin(1 / std::max(number(0), 1.0)) * 180 / std::numbers::pi;
      return true;
    case op("d"):
      state_.pen.dashes.clear();
      for (std::size_t i = 0; i + 1 < count_; ++i)
        state_.pen.dashes.push_back(std::max(number(i), 0.0));
      state_.pen.dashOffset = count_ > 0 ? number(count_ - 1) : 0;
      return true;
    default:
      return false;
  }
}

Paint Reader::paintOf(const Ink& ink) const {
  return {ink.isPattern && !ink.gradient ? colour::Colour() : ink.colour, ink.gradient, ink.opacity,
          ink.overprints};
}

Line Reader::lineOf() const {
  Line line;
  line.colour = state_.line.isPattern ? colour::Colour::grey(0) : state_.line.colour;
  line.opacity = state_.line.opacity;
  line.overprints = state_.line.overprints;
  line.pen = state_.pen;
  const double scale = state_.toPage.meanScale();
  // A line without width is as thin as it can be seen.
  line.pen.width = std::max(state_.pen.width * scale, 762.0);
  double sum = 0;
  for (double& dash : line.pen.dashes) sum += dash *= scale;
  if (sum <= 0) line.pen.dashes.clear();
  line.pen.dashOffset = line.pen.dashes.empty() ? 0 : line.pen.dashOffset * scale;
  return line;
}

void Reader::paintPath(bool fills, geometry::FillRule rule, bool draws) {
  if ((fills || draws) && path_.points.size() > 1 && !isPaper_) {
    Shape shape;
    shape.rule = rule;
    if (fills) shape.fill = paintOf(state_.fill);
    if (draws) shape.line = lineOf();
    if (!shape.fill.isNone() || !shape.line.isNone()) {
      // What is only filled is closed, whether it says so or not.
      const bool isOpen = !draws && geometry::hasOpenSubpath(path_);
      shape.path = std::make_shared<Path>(isOpen ? geometry::allClosed(path_) : path_);
      composer_->shape(shape, state_.clip, state_.effect);
    }
  }
  if (pendingClip_ != 0) {
    state_.clip.cut(path_,
                    pendingClip_ == 2 ? geometry::FillRule::evenOdd : geometry::FillRule::nonZero);
    pendingClip_ = 0;
  }
  path_.points.clear();
  path_.types.clear();
}

void Reader::chooseSpace(Ink& ink, ColourSpacePtr space) {
  ink.space = std::move(space);
  ink.gradient = nullptr;
  ink.isPattern = false;
  if (ink.space && ink.space->kind != ColourSpace::Kind::pattern) {
    ink.colour = ink.space->colour(ink.space->first());
  }
}

void Reader::choose(Ink& ink, Object& resources) {
  ink.gradient = nullptr;
  ink.isPattern = false;
  if (count_ > 0 && operands_[count_ - 1].kind == Token::Kind::name) {
    Object pattern = member(member(resources, "/Pattern"), '/' + word(count_ - 1));
    Object dictionary = pattern.isStream() ? pattern.getDict() : pattern;
    ink.isPattern = true;
    ink.gradient = pdf::readShading(member(dictionary, "/Shading"), resources,
                                    then(matrixOf(member(dictionary, "/Matrix")), base_));
    if (!ink.gradient) composer_->lost(pattern.isStream() ? Loss::pattern : Loss::mesh);
    return;
  }
  std::vector<double> values;
  for (std::size_t i = 0; i < count_; ++i) values.push_back(number(i));
  if (ink.space) ink.colour = ink.space->colour(values);
}

void Reader::setLook(Object look, Object& resources) {
  if (!look.isDictionary()) return;
  for (const std::string& key : look.getKeys()) {
    Object value = look.getKey(key);
    const double number = value.isNumber() ? value.getNumericValue() : 0;
    const bool is = value.isBool() && value.getBoolValue();
    if (key == "/ca") {
      state_.fill.opacity = std::clamp(number, 0.0, 1.0);
    } else if (key == "/CA") {
      state_.line.opacity = std::clamp(number, 0.0, 1.0);
    } else if (key == "/op") {
      state_.fill.overprints = is;
    } else if (key == "/OP") {
      state_.line.overprints = is;
      if (!look.hasKey("/op")) state_.fill.overprints = is;
    } else if (key == "/LW") {
      state_.pen.width = number;
    } else if (key == "/BM") {
      constexpr std::string_view names[] = {
          "/Normal",     "/Multiply",   "/Screen",    "/Overlay",   "/Darken",     "/Lighten",
          "/ColorDodge", "/ColorBurn",  "/HardLight", "/SoftLight", "/Difference", "/Exclusion",
          "/Hue",        "/Saturation", "/Color",     "/Luminosity"};
      Object first = value.isArray() && value.getArrayNItems() > 0 ? value.getArrayItem(0) : value;
      const auto mode = std::ranges::find(names, first.isName() ? first.getName() : "/Normal");
      state_.effect.mergeMode = mode == std::end(names)
                                    ? fills::MergeMode::normal
                                    : static_cast<fills::MergeMode>(mode - std::begin(names));
    } else if (key == "/SMask") {
      setMask(value, resources);
    }
  }
}

/// Masks are drawings themselves. One that is a gradient fades what is drawn.
void Reader::setMask(Object mask, Object& resources) {
  state_.effect.fading = nullptr;
  if (!mask.isDictionary() || !mask.getKey("/G").isStream() || depth_ >= deepest) return;
  MaskPort port;
  pdf::Composer composer(port);
  pdf::Composer* const before = std::exchange(composer_, &composer);
  const State state = state_;
  state_.effect = {};
  state_.clip = {};
  state_.fill.opacity = state_.line.opacity = 1;
  drawForm(mask.getKey("/G"), resources);
  composer.finish();
  composer_ = before;
  state_ = state;
  if (port.count != 1 || port.fill.isNone()) return composer_->lost(Loss::mask);

  Object kind = mask.getKey("/S");
  const bool isByLight = !kind.isName() || kind.getName() != "/Alpha";
  const auto opacity = [&](const colour::Colour& colour, double own) {
    const colour::Rgb c = colour::Conversion::plain()->rgb(colour);
    const double light = (2126 * c.red + 7152 * c.green + 722 * c.blue) / 2550000.0;
    return own * port.fill.opacity * (isByLight ? light : 1);
  };
  auto fading = std::make_shared<Gradient>();
  if (port.fill.gradient) {
    *fading = *port.fill.gradient;
  } else {
    fading->stops = {{0, port.fill.colour}, {1, port.fill.colour}};
    fading->toPage = base_;
  }
  for (Stop& stop : fading->stops) {
    stop.opacity = opacity(stop.colour, stop.opacity);
    stop.colour = colour::Colour::black();
  }
  state_.effect.fading = std::move(fading);
}

/// Fills all that is cut out.
void Reader::shade(Object& resources) {
  Shape shape;
  shape.fill.gradient = pdf::readShading(member(member(resources, "/Shading"), '/' + word(0)),
                                         resources, state_.toPage);
  shape.fill.opacity = state_.fill.opacity;
  if (!shape.fill.gradient) return composer_->lost(Loss::mesh);
  if (!state_.clipTexts.empty()) {
    for (Text text : state_.clipTexts) {
      text.fill = shape.fill;
      composer_->text(text, state_.clip, state_.effect);
    }
    return;
  }
  // The object is the shape that cuts it out, where there is one.
  pdf::Clip clip = state_.clip;
  if (!clip.parts.empty()) {
    shape.path = clip.parts.back().path;
    shape.rule = clip.parts.back().rule;
    clip.parts.pop_back();
  } else {
    auto path = std::make_shared<Path>();
    const auto side = [](double place) { return toUnit(std::clamp(place, -1e8, 1e8)); };
    path->moveTo({side(clip.box.left), side(clip.box.bottom)});
    path->lineTo({side(clip.box.right), side(clip.box.bottom)});
    path->lineTo({side(clip.box.right), side(clip.box.top)});
    path->lineTo({side(clip.box.left), side(clip.box.top)});
    path->close();
    shape.path = std::move(path);
  }
  composer_->shape(shape, clip, state_.effect);
}

bool Reader::applyToText(std::uint32_t operation, Object& resources) {
  switch (operation) {
    case op("BT"):
      text_ = line_ = {};
      return true;
    case op("ET"):
      return true;
    case op("Tc"):
      state_.letterSpace = number(0);
      return true;
    case op("Tw"):
      state_.wordSpace = number(0);
      return true;
    case op("Tz"):
      state_.stretch = number(0) / 100;
      return true;
    case op("TL"):
      state_.lineHeight = number(0);
      return true;
    case op("Ts"):
      state_.rise = number(0);
      return true;
    case op("Tr"):
      state_.textMode = static_cast<int>(number(0));
      return true;
    case op("Tf"): {
      Object font = member(member(resources, "/Font"), '/' + word(0));
      state_.size = number(1);
      state_.font = nullptr;
      if (font.isDictionary()) {
        auto& known = fonts_[font.getObjGen()];
        if (!known || !font.isIndirect()) known = pdf::ReadFont::read(font);
        state_.font = known;
      }
      return true;
    }
    case op("TD"):
      state_.lineHeight = -number(1);
      [[fallthrough]];
    case op("Td"):
      moveLine(number(0), number(1));
      return true;
    case op("T*"):
      moveLine(0, -state_.lineHeight);
      return true;
    case op("Tm"):
      text_ = line_ = {number(0), number(2), number(4), number(1), number(3), number(5)};
      return true;
    case op("Tj"):
      show(word(0));
      return true;
    case op("'"):
      moveLine(0, -state_.lineHeight);
      show(word(0));
      return true;
    case op("\""):
      state_.wordSpace = number(0);
      state_.letterSpace = number(1);
      moveLine(0, -state_.lineHeight);
      show(word(2));
      return true;
    case op("TJ"):
      for (std::size_t i = 0; i < count_; ++i) {
        if (operands_[i].kind == Token::Kind::text) {
          // Drawn letters run contents of their own, which take the operands' place.
          const std::string bytes = operands_[i].text;
          show(bytes);
        } else {
          const double shift = -number(i) / 1000 * state_.size * state_.stretch;
          text_ = then(Matrix::translation(shift, 0), text_);
        }
      }
      return true;
    default:
      return false;
  }
}

void Reader::show(const std::string& bytes) {
  if (!state_.font) return;
  const pdf::ReadFont& font = *state_.font;
  const Matrix toPage = then({1, 0, 0, 0, 1, state_.rise}, then(text_, state_.toPage));
  const double height = std::hypot(toPage.b, toPage.e);
  const double turned = state_.size < 0 ? -1 : 1;
  const double stretch = state_.stretch == 0 ? 1 : state_.stretch;

  Text text;
  text.family = font.family;
  text.style = font.style;
  text.size = std::abs(state_.size) * height;
  const int mode = state_.textMode % 4;
  if (mode == 0 || mode == 2) text.fill = paintOf(state_.fill);
  if (mode == 1 || mode == 2) text.line = lineOf();
  const bool isClip = state_.textMode >= 4;
  const bool isSeen = (!text.fill.isNone() || !text.line.isNone() || isClip) && text.size > 0;
  // Letters are as high as the size says; what stretches them stands in the matrix.
  const double toText = height / stretch * turned;

  double x = 0;
  double start = 0;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    unsigned code = static_cast<unsigned char>(bytes[i]);
    if (font.isWide && i + 1 < bytes.size()) {
      code = code << 8 | static_cast<unsigned char>(bytes[++i]);
    }
    const auto known = font.widths.find(code);
    const double width =
        (known == font.widths.end() ? font.usualWidth : known->second) * state_.size * stretch;
    const auto character = font.characters.find(code);
    const std::string_view letter =
        character == font.characters.end() ? "\uFFFD" : std::string_view(character->second);
    // Blanks are known by their room, for many programs write none.
    const bool isBlank = letter == " " || letter == "\t" || letter == "\u00A0";
    if (isSeen && font.isDrawn()) {
      drawLetter(code, then(Matrix{state_.size * stretch, 0, x, 0, state_.size, 0}, toPage));
    } else if (isSeen && !isBlank) {
      if (text.characters.empty()) {
        start = x;
        const RealPoint origin = toPage.map(RealPoint{x, 0});
        text.matrix = {toPage.a / toText, toPage.b / height * turned, origin.x,
                       toPage.d / toText, toPage.e / height * turned, origin.y};
      } else if ((x - start) * toText - text.width > 0.15 * text.size) {
        text.characters += ' ';
      }
      text.characters += letter;
      text.width = (x - start + width) * toText;
    }
    x += width +
         (state_.letterSpace + (code == 32 && !font.isWide ? state_.wordSpace : 0)) * stretch;
  }
  if (isClip && !text.characters.empty()) state_.clipTexts.push_back(text);
  if (!text.characters.empty() && (!text.fill.isNone() || !text.line.isNone())) {
    composer_->text(text, state_.clip, state_.effect);
  }
  text_ = then(Matrix::translation(x, 0), text_);
}

void Reader::drawLetter(unsigned code, const Matrix& toPage) {
  const std::shared_ptr<const pdf::ReadFont> font = state_.font;
  const auto drawing = font->drawings.find(code);
  if (drawing == font->drawings.end() || depth_ >= deepest) return;
  ++depth_;
  const State before = state_;
  const Matrix text = text_;
  const Matrix line = line_;
  state_.toPage = then(font->drawingMatrix, toPage);
  Object letter = drawing->second;
  const auto bytes = letter.getStreamData(qpdf_dl_all);
  const std::size_t count = count_;
  const std::vector<Token> operands = operands_;
  run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()}, font->resources);
  operands_ = operands;
  count_ = count;
  state_ = before;
  text_ = text;
  line_ = line;
  --depth_;
}

Layer Reader::layerOf(Object group) const {
  // A rule about several layers counts as the first of them.
  if (Object layers = member(group, "/OCGs"); layers.isArray() && layers.getArrayNItems() > 0) {
    group = layers.getArrayItem(0);
  } else if (layers.isDictionary()) {
    group = layers;
  }
  Layer layer;
  if (Object name = member(group, "/Name"); name.isString()) layer.name = name.getUTF8Value();
  layer.isVisible = !hiddenLayers_.contains(group.getObjGen());
  Object print = member(member(member(group, "/Usage"), "/Print"), "/PrintState");
  layer.isPrinted = !print.isName() || print.getName() != "/OFF";
  return layer;
}

void Reader::beginContent(Object& resources) {
  const bool isLayer = word(0) == "OC" && count_ > 1;
  const bool isGroup = word(0) == "Group";
  if (isLayer) {
    composer_->beginLayer(layerOf(member(member(resources, "/Properties"), '/' + word(1))));
  } else if (isGroup) {
    Group group;
    if (count_ > 2 && word(1) == "Name") group.name = Object::newString(word(2)).getUTF8Value();
    composer_->beginGroup(group);
  }
  marked_.push_back(isLayer || isGroup);
  isPaper_ = word(0) == "Paper";
}

void Reader::drawObject(Object object, Object& resources) {
  if (!object.isStream()) return;
  Object kind = object.getDict().getKey("/Subtype");
  const std::string name = kind.isName() ? kind.getName() : "";
  if (name == "/Image") drawPicture(object, resources);
  if (name == "/Form" && depth_ < deepest) drawForm(object, resources);
}

void Reader::drawForm(Object form, Object& resources) {
  Object dictionary = form.getDict();
  Object layer = dictionary.getKey("/OC");
  const State before = state_;
  const Matrix base = base_;
  const std::vector<State> states = std::exchange(states_, {});
  const std::vector<bool> marked = std::exchange(marked_, {});

  Group group;
  const bool isWhole = dictionary.getKey("/Group").isDictionary();
  if (isWhole) {
    group.opacity = state_.fill.opacity;
    group.fading = state_.effect.fading;
    group.mergeMode = state_.effect.mergeMode;
    state_.fill.opacity = state_.line.opacity = 1;
    state_.effect = {};
  }
  if (layer.isDictionary()) composer_->beginLayer(layerOf(layer));
  composer_->beginGroup(group);
  ++depth_;
  state_.toPage = base_ = then(matrixOf(dictionary.getKey("/Matrix")), state_.toPage);
  const std::vector<double> box = pdf::numbersOf(dictionary.getKey("/BBox"));
  if (box.size() == 4) {
    Path path;
    for (const int corner : {0, 1, 2, 3}) {
      const RealPoint p{box[corner == 0 || corner == 3 ? 0 : 2], box[corner < 2 ? 1 : 3]};
      const Point mapped = rounded(state_.toPage.map(p));
      if (corner == 0) {
        path.moveTo(mapped);
      } else {
        path.lineTo(mapped);
      }
    }
    path.close();
    state_.clip.cut(path, geometry::FillRule::nonZero);
  }
  const auto bytes = form.getStreamData(qpdf_dl_all);
  Object own = dictionary.getKey("/Resources");
  run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()},
      own.isDictionary() ? own : resources);
  --depth_;
  for (const bool isGroup : marked_) {
    if (isGroup) composer_->end();
  }
  composer_->end();
  if (layer.isDictionary()) composer_->end();
  marked_ = marked;
  states_ = states;
  base_ = base;
  state_ = before;
}

void Reader::drawPicture(Object stream, Object& resources) {
  Object stencil = stream.getDict().getKey("/ImageMask");
  const bool isStencil = stencil.isBool() && stencil.getBoolValue();
  raster::ImagePtr image;
  const QPDFObjGen id = stream.getObjGen();
  if (!isStencil && pictures_.contains(id)) {
    image = pictures_[id];
  } else {
    const auto read = pdf::readPicture(stream, resources, state_.fill.colour);
    if (!read) return composer_->lost(Loss::damagedPicture);
    image = *read;
    if (!isStencil && stream.isIndirect()) pictures_[id] = image;
  }
  const double opacity = state_.fill.opacity;
  if (opacity < 1) {
    Group group;
    group.opacity = opacity;
    composer_->beginGroup(group);
  }
  composer_->picture({image, state_.toPage}, state_.clip, state_.effect);
  if (opacity < 1) composer_->end();
}

void Reader::drawInline(Object& resources, pdf::Lexer& lexer) {
  // The dictionary ends with the operator before the bytes.
  const std::string_view all = lexer.rest();
  Token token;
  while (lexer.next(token) && !(token.kind == Token::Kind::operation && token.text == "ID")) {
  }
  const std::size_t header = all.size() - lexer.rest().size();
  lexer.skip(1);
  const std::string_view bytes = lexer.rest();
  std::size_t end = 0;
  for (;; ++end) {
    end = bytes.find("EI", end);
    if (end == std::string_view::npos) {
      lexer.skip(bytes.size());
      return;
    }
    const bool isBefore = end == 0 || pdf::Lexer::isBlank(bytes[end - 1]);
    if (isBefore && (end + 2 == bytes.size() || pdf::Lexer::isBlank(bytes[end + 2]))) break;
  }
  lexer.skip(end + 2);
  Object dictionary =
      Object::parse("<<" + std::string(all.substr(0, header >= 2 ? header - 2 : 0)) + ">>");
  if (!dictionary.isDictionary()) return;
  // The library decodes only what has the full names.
  constexpr std::pair<const char*, const char*> names[] = {
      {"/F", "/Filter"}, {"/DP", "/DecodeParms"}, {"/IM", "/ImageMask"}};
  for (const auto& [name, full] : names) {
    if (dictionary.hasKey(name)) dictionary.replaceKey(full, dictionary.getKey(name));
    dictionary.removeKey(name);
  }
  constexpr std::pair<std::string_view, const char*> filters[] = {
      {"/AHx", "/ASCIIHexDecode"}, {"/A85", "/ASCII85Decode"},  {"/LZW", "/LZWDecode"},
      {"/Fl", "/FlateDecode"},     {"/RL", "/RunLengthDecode"}, {"/CCF", "/CCITTFaxDecode"},
      {"/DCT", "/DCTDecode"}};
  const auto full = [&](Object filter) {
    for (const auto& [name, full] : filters) {
      if (filter.isName() && filter.getName() == name) return Object::newName(full);
    }
    return filter;
  };
  Object filter = dictionary.getKey("/Filter");
  if (filter.isArray()) {
    for (int i = 0; i < filter.getArrayNItems(); ++i)
      filter.setArrayItem(i, full(filter.getArrayItem(i)));
  } else if (filter.isName()) {
    dictionary.replaceKey("/Filter", full(filter));
  }
  Object stream = Object::newStream(&file_, std::string(bytes.substr(0, end)));
  for (const std::string& key : dictionary.getKeys()) {
    stream.getDict().replaceKey(key, dictionary.getKey(key));
  }
  drawPicture(stream, resources);
}

}  // namespace

Result readPdf(std::string_view bytes, Port& port) {
  try {
    QPDF file;
    file.setSuppressWarnings(true);
    file.processMemoryFile("drawing", bytes.data(), bytes.size());
    return Reader(file, port).read();
  } catch (const QPDFExc& failure) {
    if (failure.getErrorCode() == qpdf_e_password) {
      return Result::failure(loadString("import.locked"));
    }
  } catch (const std::exception&) {
    // Whatever the library finds wrong is damage.
  }
  return Result::failure(loadString("import.damaged"));
}

}  // namespace foreign
