// How an interpreter of pages paints: colours, pens, masks and gradients.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <qpdf/Buffer.hh>

#include "filters/foreign/Tiles.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "filters/foreign/pdf/Shadings.h"

namespace foreign::pdf {

using geometry::Path;

namespace {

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

}  // namespace

bool Interpreter::applyToInks(std::uint32_t operation, Object& resources) {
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

Paint Interpreter::paintOf(const Ink& ink) const {
  return {ink.isPattern && !ink.gradient ? colour::Colour() : ink.colour, ink.gradient, ink.opacity,
          ink.overprints};
}

Line Interpreter::lineOf() const {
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

void Interpreter::chooseSpace(Ink& ink, ColourSpacePtr space) {
  ink.space = std::move(space);
  ink.gradient = nullptr;
  ink.isPattern = false;
  if (ink.space && ink.space->kind != ColourSpace::Kind::pattern) {
    ink.colour = ink.space->colour(ink.space->first());
  }
}

void Interpreter::choose(Ink& ink, Object& resources) {
  ink.gradient = nullptr;
  ink.isPattern = false;
  if (count_ > 0 && operands_[count_ - 1].kind == Token::Kind::name) {
    Object pattern = member(member(resources, "/Pattern"), '/' + word(count_ - 1));
    Object dictionary = pattern.isStream() ? pattern.getDict() : pattern;
    ink.isPattern = true;
    ink.gradient = readShading(member(dictionary, "/Shading"), resources,
                               then(matrixOf(member(dictionary, "/Matrix")), base_));
    ink.tile = pattern.isStream() && !ink.gradient ? pattern : Object::newNull();
    if (!ink.gradient && !pattern.isStream()) composer_->lost(Loss::mesh);
    // Tiles without colours of their own are drawn in the one that is told beside their name.
    if (ink.space && ink.space->base && count_ > 1) {
      std::vector<double> values;
      for (std::size_t i = 0; i + 1 < count_; ++i) values.push_back(number(i));
      ink.colour = ink.space->base->colour(values);
    }
    return;
  }
  std::vector<double> values;
  for (std::size_t i = 0; i < count_; ++i) values.push_back(number(i));
  if (ink.space) ink.colour = ink.space->colour(values);
}

void Interpreter::setLook(Object look, Object& resources) {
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
void Interpreter::setMask(Object mask, Object& resources) {
  state_.effect.fading = nullptr;
  if (!mask.isDictionary() || !mask.getKey("/G").isStream() || depth_ >= deepest) return;
  MaskPort port;
  Composer composer(port);
  Composer* const before = std::exchange(composer_, &composer);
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
void Interpreter::shade(Object& resources) {
  Shape shape;
  shape.fill.gradient =
      readShading(member(member(resources, "/Shading"), '/' + word(0)), resources, state_.toPage);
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
  Clip clip = state_.clip;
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

void Interpreter::fillWithTiles(std::shared_ptr<const Path> path, geometry::FillRule rule) {
  Object dictionary = state_.fill.tile.getDict();
  const std::vector<double> box = numbersOf(dictionary.getKey("/BBox"));
  const auto step = [&](const char* key) {
    Object value = dictionary.getKey(key);
    return value.isNumber() ? std::abs(value.getNumericValue()) : 0.0;
  };
  if (box.size() != 4 || depth_ >= deepest) return composer_->lost(Loss::pattern);
  const RealPoint corner{std::min(box[0], box[2]), std::min(box[1], box[3])};
  const Matrix laid = then(
      then(Matrix::translation(corner.x, corner.y), matrixOf(dictionary.getKey("/Matrix"))), base_);
  const State before = state_;
  const Matrix base = base_;
  const std::vector<State> states = std::exchange(states_, {});
  const std::vector<bool> marked = std::exchange(marked_, {});
  const Path drawn = std::exchange(path_, {});
  const int clip = std::exchange(pendingClip_, 0);
  const auto bytes = state_.fill.tile.getStreamData(qpdf_dl_all);

  Group group;
  group.opacity = state_.fill.opacity;
  composer_->beginGroup(group);
  ++depth_;
  State inside;
  inside.fill.colour = inside.line.colour = before.fill.colour;
  inside.clip = before.clip;
  inside.clip.cut(*path, rule);
  const geometry::Box area(path->pointBox());
  const bool isDrawn =
      forEachTile(area, {step("/XStep"), step("/YStep")}, laid, [&](const Matrix& tile) {
        state_ = inside;
        state_.toPage = base_ = then(Matrix::translation(-corner.x, -corner.y), tile);
        run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()},
            dictionary.getKey("/Resources"));
        for (const bool isGroup : marked_) {
          if (isGroup) composer_->end();
        }
        marked_.clear();
        states_.clear();
      });
  --depth_;
  composer_->end();
  if (!isDrawn) composer_->lost(Loss::pattern);
  state_ = before;
  base_ = base;
  states_ = states;
  marked_ = marked;
  path_ = drawn;
  pendingClip_ = clip;
}

}  // namespace foreign::pdf
