// How an interpreter of pages paints: colours, pens, masks and gradients.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/Mask.h"
#include "filters/foreign/Tiles.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "filters/foreign/pdf/Meshes.h"
#include "filters/foreign/pdf/Shadings.h"

namespace foreign::pdf {

using geometry::Path;

namespace {

geometry::Cap capOf(double number) {
  return static_cast<geometry::Cap>(std::clamp(toUnit(number), 0, 2));
}

geometry::Join joinOf(double number) {
  return static_cast<geometry::Join>(std::clamp(toUnit(number), 0, 2));
}

/// Of the longest mitre in widths of the line.
double sharpestMitreOf(double longest) {
  // A mitre is 1 / sin(angle / 2) widths long, so this gives the angle in degrees: 10 widths give
  // about 11.5. Less than 1 is raised to 1, which gives 180 degrees and keeps 0 from dividing.
  return 2 * std::asin(1 / std::max(longest, 1.0)) * 180 / std::numbers::pi;
}

}  // namespace

bool Interpreter::applyToInks(std::uint32_t operation, Object& resources) {
  const auto space = [&](Object name) { return ColourSpace::read(name, resources); };
  const auto device = [&](Ink& ink, const char* name) {
    // The space comes first: it clears gradient and pattern, and choose then reads the operands as
    // a colour in it.
    chooseSpace(ink, ColourSpace::named(name));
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
      // Kept in the units of the content; lineOf maps it when a line is drawn, so a later cm
      // changes the pen too.
      state_.pen.width = number(0);
      return true;
    case op("J"):
      state_.pen.cap = capOf(number(0));
      return true;
    case op("j"):
      state_.pen.join = joinOf(number(0));
      return true;
    case op("M"):
      state_.pen.sharpestMitre = sharpestMitreOf(number(0));
      return true;
    case op("d"):
      state_.pen.dashes.clear();
      // The brackets are gone by now: [3 2] 1 d gives dashes 3 and 2 and the offset 1. The sum i +
      // 1 keeps an empty row from wrapping around.
      for (std::size_t i = 0; i + 1 < count_; ++i)
        state_.pen.dashes.push_back(std::max(number(i), 0.0));
      state_.pen.dashOffset = count_ > 0 ? number(count_ - 1) : 0;
      return true;
    default:
      return false;
  }
}

Paint Interpreter::paintOf(const Ink& ink) const {
  // A pattern without a gradient gives no colour here, so that paintPath makes no plain fill
  // beside what fillWithPattern draws.
  return {ink.isPattern && !ink.gradient ? colour::Colour() : ink.colour, ink.gradient, ink.opacity,
          ink.overprints};
}

Line Interpreter::lineOf() const {
  Line line;
  line.colour = state_.line.isPattern ? colour::Colour::grey(0) : state_.line.colour;
  line.opacity = state_.line.opacity;
  line.overprints = state_.line.overprints;
  line.pen = mapped(state_.pen, state_.toPage);
  // A line without width is as thin as it can be seen.
  if (!(state_.pen.width > 0)) line.pen.width = fills::Outline::hairline;
  return line;
}

void Interpreter::chooseSpace(Ink& ink, ColourSpacePtr space) {
  ink.space = std::move(space);
  ink.gradient = nullptr;
  ink.isPattern = false;
  ink.pattern.reset();
  // A space begins with its first colour. For pattern spaces the ink keeps its earlier colour
  // until one is chosen.
  if (ink.space && ink.space->kind != ColourSpace::Kind::pattern) {
    ink.colour = ink.space->colour(ink.space->first());
  }
}

void Interpreter::choose(Ink& ink, Object& resources) {
  ink.gradient = nullptr;
  ink.isPattern = false;
  ink.pattern.reset();
  if (count_ > 0 && operands_[count_ - 1].kind == Token::Kind::name) {
    Object pattern = member(member(resources, "/Pattern"), '/' + word(count_ - 1));
    Object dictionary = pattern.isStream() ? pattern.getDict() : pattern;
    ink.isPattern = true;
    ink.shading = member(dictionary, "/Shading");
    // A pattern is placed from the page or group, by base_, so a cm within the content does not
    // move it.
    ink.gradient =
        readShading(*ink.shading, resources, then(matrixOf(member(dictionary, "/Matrix")), base_));
    // No gradient was read: what is left is a tile or a mesh, for fillWithPattern. Without a
    // dictionary the ink has neither.
    if (!ink.gradient && dictionary.isDictionary()) ink.pattern = pattern;
    // Tiles without colours of their own are drawn in the one that is told beside their name.
    if (ink.space && ink.space->base && count_ > 1) {
      std::vector<double> values;
      // The name at the end is left out: 0.2 0.4 0.6 /P1 scn gives the three numbers to the space
      // beneath the pattern.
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
    // The group already has this opacity; taking it again would turn 0.5 into 0.25.
    if (state_.isOpaque && (key == "/ca" || key == "/CA")) continue;
    if (key == "/ca") {
      state_.fill.opacity = std::clamp(number, 0.0, 1.0);
    } else if (key == "/CA") {
      state_.line.opacity = std::clamp(number, 0.0, 1.0);
    } else if (key == "/op") {
      state_.fill.overprints = is;
    } else if (key == "/OP") {
      state_.line.overprints = is;
      // /OP alone speaks for areas as well as lines.
      if (!look.hasKey("/op")) state_.fill.overprints = is;
    } else if (key == "/LW") {
      state_.pen.width = number;
    } else if (key == "/LC") {
      state_.pen.cap = capOf(number);
    } else if (key == "/LJ") {
      state_.pen.join = joinOf(number);
    } else if (key == "/ML") {
      state_.pen.sharpestMitre = sharpestMitreOf(number);
    } else if (key == "/D" && value.isArray() && value.getArrayNItems() == 2) {
      state_.pen.dashes = numbersOf(value.getArrayItem(0));
      for (double& dash : state_.pen.dashes) dash = std::max(dash, 0.0);
      Object start = value.getArrayItem(1);
      state_.pen.dashOffset = start.isNumber() ? start.getNumericValue() : 0;
    } else if (key == "/BM") {
      // The place in this list is cast to fills::MergeMode, so both must keep the same order:
      // /Multiply is 1. An unknown name becomes normal.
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

void Interpreter::setMask(Object mask, Object& resources) {
  // Cleared at once, so that /None ends an earlier mask, and a mask that fails leaves none.
  state_.effect.mask = nullptr;
  if (!mask.isDictionary() || !mask.getKey("/G").isStream()) return;
  Mask port(page_, !mask.getKey("/S").isNameAndEquals("/Alpha"));
  Composer composer(port, LetterOrder::fromLeftToRight);
  // What the form draws goes to the mask until composer_ is set back, which must happen before the
  // local composer is gone.
  Composer* const before = std::exchange(composer_, &composer);
  State state = std::exchange(state_, {});
  // The mask keeps the place that the matrix gives it now, but takes no clip, colour or opacity
  // from the state outside.
  state_.toPage = state.toPage;
  drawForm(mask.getKey("/G"), resources);
  composer.finish();
  composer_ = before;
  state_ = std::move(state);
  // These go to the outer composer, so this must wait until it is back.
  for (const Loss loss : port.losses()) composer_->lost(loss);
  const auto transfer = Function::read(mask.getKey("/TR"));
  Mask::Transfer changed;
  if (transfer) {
    changed = [&](double level) {
      const std::vector<double> levels = transfer->at({level});
      return levels.empty() ? level : std::clamp(levels.front(), 0.0, 1.0);
    };
  }
  const std::optional<Group> group = port.group(changed);
  if (!group) return composer_->lost(Loss::mask);
  state_.effect.mask = std::make_shared<Group>(*group);
}

void Interpreter::drawMesh(Object shading, const Matrix& toPage, const Clip& clip, double opacity) {
  geometry::Box seen = clip.box;
  // Parts of a clip cut one after another, so nothing shows beyond the last one, and the picture
  // need not be larger.
  if (!clip.parts.empty()) seen = clip.parts.back().path->pointBox();
  const Picture picture = pictureOfMesh(shading, pageResources_, toPage, seen);
  if (!picture.image) return composer_->lost(Loss::mesh);
  // Twenty pixels cost as much as one operator: a picture of 1000 by 1000 counts 50,000.
  operations_ += long(picture.image->width()) * picture.image->height() / 20;
  showPicture(picture, clip, opacity);
}

/// Fills all that is cut out.
void Interpreter::shade(Object& resources) {
  Shape shape;
  Object shading = member(member(resources, "/Shading"), '/' + word(0));
  // Unlike a pattern, this follows the current matrix, so a cm does move it.
  shape.fill.gradient = readShading(shading, resources, state_.toPage);
  shape.fill.opacity = state_.fill.opacity;
  if (!shape.fill.gradient)
    return drawMesh(shading, state_.toPage, state_.clip, shape.fill.opacity);
  if (!state_.clipTexts.empty()) {
    // Letters that wait to become a clip are drawn in the gradient themselves, from copies, so
    // they can still cut later.
    for (Text text : state_.clipTexts) {
      text.fill = shape.fill;
      composer_->text(text, state_.clip, state_.effect, text.size / 4);
    }
    return;
  }
  // The object is the shape that cuts it out, where there is one.
  Clip clip = state_.clip;
  // The last cut becomes the shape and leaves the clip, where it would cut the same outline again.
  // A cut by letters stays.
  if (!clip.parts.empty()) {
    shape.path = clip.parts.back().path;
    shape.rule = clip.parts.back().rule;
    if (!clip.parts.back().letters) clip.parts.pop_back();
  } else {
    shape.path = std::make_shared<Path>(pathOf(clip.isBounded() ? clip.box : page_));
  }
  cutAtEnds(clip, shading, *shape.fill.gradient, shape.path->pointBox());
  composer_->shape(shape, clip, state_.effect);
}

// Tries one way after another to repeat a tile: running its content for each place, then a hatch
// of lines, then parts made from one look at it. When none works the pattern is noted as lost. A
// pattern that is no stream is taken for a mesh and goes to drawMesh at once.
void Interpreter::fillWithPattern(const Ink& ink, const Path& path, geometry::FillRule rule) {
  Object pattern = *ink.pattern;
  Object dictionary = pattern.isStream() ? pattern.getDict() : pattern;
  const Matrix toPage = then(matrixOf(dictionary.getKey("/Matrix")), base_);
  State inside;
  inside.fill.colour = inside.line.colour = ink.colour;
  inside.clip = clip();
  inside.clip.cut(path, rule);
  if (!pattern.isStream())
    return drawMesh(pattern.getKey("/Shading"), toPage, inside.clip, ink.opacity);

  const std::vector<double> box = numbersOf(dictionary.getKey("/BBox"));
  const auto step = [&](const char* key) {
    Object value = dictionary.getKey(key);
    return value.isNumber() ? std::abs(value.getNumericValue()) : 0.0;
  };
  if (box.size() != 4) return composer_->lost(Loss::pattern);
  const RealPoint corner{std::min(box[0], box[2]), std::min(box[1], box[3])};
  const std::string content = contentOf(pattern);
  const RealPoint across = toPage.mapVector({step("/XStep"), 0}),
                  up = toPage.mapVector({0, step("/YStep")});
  // Runs the tile once into a port that just studies it. It has no clip, so the whole tile is
  // seen, and composer_ is set back afterwards.
  const auto lookAtTile = [&](Port& port) {
    Composer tile(port);
    Composer* const page = std::exchange(composer_, &tile);
    State alone = inside;
    alone.toPage = toPage;
    alone.clip = {};
    runInside(content, dictionary.getKey("/Resources"), alone, toPage);
    tile.finish();
    composer_ = page;
  };
  TileGround ground(toPage.map(corner), across, up);
  lookAtTile(ground);
  Paint behind{.colour = ground.colour()};
  const auto area = std::make_shared<Path>(path);
  Group group = groupOf(state_.effect);
  // The opacity belongs to the group, so tiles that overlap do not grow denser.
  group.opacity *= ink.opacity;
  composer_->beginGroup(group);
  const bool isDrawn = forEachTile(
      path.pointBox(), {step("/XStep"), step("/YStep")},
      then(Matrix::translation(corner.x, corner.y), toPage), [&](const Matrix& tile) {
        // The exchange leaves no colour behind, so the ground is painted once, below the first
        // tile.
        if (!behind.isNone())
          composer_->shape({.path = area, .rule = rule, .fill = std::exchange(behind, {})}, clip(),
                           {});
        // The matrix of a tile begins at the corner of /BBox. With a corner of (10, 20) the
        // content is shifted by (-10, -20) first, so that its corner lands there.
        inside.toPage = then(Matrix::translation(-corner.x, -corner.y), tile);
        runInside(content, dictionary.getKey("/Resources"), inside, inside.toPage);
      });
  composer_->end();
  if (isDrawn) return;
  TileLines lines(across, up);
  lookAtTile(lines);
  const Shape hatched{.path = area, .rule = rule, .fill = lines.paint(ink.opacity)};
  if (!hatched.fill.isNone()) return composer_->shape(hatched, clip(), state_.effect);
  TileParts tiles(toPage.map(corner), across, up);
  lookAtTile(tiles);
  const auto parts = tiles.over(path.pointBox(), roomForTiles_);
  if (parts.empty()) return composer_->lost(Loss::pattern);
  composer_->beginGroup(group);
  for (const TileParts::Part& part : parts) {
    const auto* picture = std::get_if<Picture>(&part);
    // The group has the effect and the opacity, so the parts are drawn without them; inside.clip
    // keeps them within the path.
    picture ? composer_->picture(*picture, inside.clip, {})
            : composer_->shape(std::get<Shape>(part), inside.clip, {});
  }
  composer_->end();
}

}  // namespace foreign::pdf
