/*
 * Collects what a mask draws and turns it into one group with the same effect. The drawing calls
 * fill the lists until something too hard comes along, which clears isUnderstood_ for good. When
 * the group is asked for, a picture becomes a stencil, areas of one level become a clip with an
 * opacity, and a gradient becomes a fading; other shapes are first painted into a picture of
 * levels. A transfer that makes black bright turns the mask inside out, so that the page around
 * the shapes is seen.
 */
#include "filters/foreign/Mask.h"

#include <algorithm>
#include <array>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/MaskPicture.h"
#include "geometry/Areas.h"
#include "geometry/Subpaths.h"
#include "raster/Builder.h"

namespace foreign {

namespace {

using geometry::Path;

/// Joining more areas would take long.
constexpr std::size_t mostShapes = 200;

/// From 0 to 255.
double lightOf(unsigned red, unsigned green, unsigned blue) {
  // The weights add up to 10000, so white stays 255; pure green gives about 182.4.
  return (2126 * red + 7152 * green + 722 * blue) / 10000.0;
}

raster::ImagePtr levelsOf(const raster::Image& image, bool isByLight, double opacity) {
  const auto picture = image.picture(0, *colour::Conversion::plain());
  auto levels = raster::Builder::make(raster::Kind::grey, image.size());
  if (!picture || !levels) return nullptr;
  for (int y = 0; y < picture->height; ++y) {
    std::transform(
        picture->row(y), picture->row(y) + picture->width, levels->row(y), [&](std::uint32_t c) {
          const double level = isByLight ? lightOf(c >> 16 & 255, c >> 8 & 255, c & 255) : c >> 24;
          return std::uint8_t(level * opacity + 0.5);
        });
  }
  return levels->finish();
}

raster::ImagePtr changed(const raster::Image& levels, const Mask::Transfer& transfer) {
  auto result = raster::Builder::make(raster::Kind::grey, levels.size());
  if (!result) return nullptr;
  std::array<std::uint8_t, 256> becomes;
  // There are only 256 levels, so the transfer runs once for each of them and not for each pixel.
  // With 1 - x, level 64 becomes 191.
  for (std::size_t i = 0; i < becomes.size(); ++i)
    becomes[i] = std::uint8_t(std::clamp(transfer(double(i) / 255), 0.0, 1.0) * 255 + 0.5);
  for (int y = 0; y < levels.height(); ++y) {
    std::transform(levels.row(y), levels.row(y) + levels.width(), result->row(y),
                   [&](std::uint8_t level) { return becomes[level]; });
  }
  return result->finish();
}

}  // namespace

double Mask::levelOf(const colour::Colour& colour) const {
  if (!isByLight_) return 1;
  const colour::Rgb c = colour::Conversion::plain()->rgb(colour);
  return lightOf(c.red, c.green, c.blue) / 255;
}

void Mask::beginGroup(const Group& group) {
  // Products are kept: 0.5 within 0.5 makes 0.25, and endGroup() returns to the value before.
  opacities_.push_back(opacities_.back() * group.opacity);
  if (group.fading || group.stencil.image) isUnderstood_ = false;
}

void Mask::shape(const Shape& shape) {
  const auto add = [this](Shape area) {
    area.fill.opacity *= opacities_.back();
    if (shapes_.size() == mostShapes) isUnderstood_ = false;
    if (isUnderstood_) shapes_.push_back(std::move(area));
  };
  if (!shape.fill.isNone()) add(shape);
  if (!shape.line.isNone() && isUnderstood_) {
    add(inkedWith({.colour = shape.line.colour, .opacity = shape.line.opacity}, *shape.path,
                  shape.line.pen));
  }
}

void Mask::picture(const Picture& picture) {
  if (picture_.image) isUnderstood_ = false;
  if (!isUnderstood_) return;
  picture_ = {levelsOf(*picture.image, isByLight_, opacities_.back()), picture.matrix};
}

std::optional<Group> Mask::group(const Transfer& transfer) const {
  if (!isUnderstood_) return std::nullopt;
  if (picture_.image) return groupOf(picture_, transfer);
  if (const std::optional<Group> plain = plainGroup(transfer)) return plain;
  geometry::Box area = page_;
  // Where black stays dark, the picture need only reach as far as the shapes do on the page.
  // Otherwise bare places are seen too, and it takes the whole page.
  if (!transfer || transfer(0) <= 0) {
    area = {};
    for (const Shape& shape : shapes_)
      area.include(mapped(shape.path->pointBox(), shape.matrix));
    area = {std::max(area.left, page_.left), std::max(area.bottom, page_.bottom),
            std::min(area.right, page_.right), std::min(area.top, page_.top)};
  }
  const Picture levels =
      pictureOfLevels(shapes_, area, [this](const colour::Colour& c) { return levelOf(c); });
  return levels.image ? groupOf(levels, transfer) : std::nullopt;
}

std::optional<Group> Mask::groupOf(const Picture& levels, const Transfer& transfer) const {
  const bool isInverted = transfer && transfer(0) > 0;
  Group group;
  group.stencil = levels;
  if (transfer) group.stencil.image = changed(*levels.image, transfer);
  const Path area = pathOf({0, 0, 1, 1}, levels.matrix);
  if (!isInverted) group.clip = std::make_shared<Path>(area);
  // Beyond the picture nothing holds the level of black, so an inverted one must cover the page. A
  // turned picture has no upright box and is refused.
  return isInverted && !isInside(page_, uprightBox(area)) ? std::nullopt : std::optional(group);
}

std::optional<Group> Mask::plainGroup(const Transfer& transfer) const {
  const auto levelFor = [&](double drawn) { return transfer ? transfer(drawn) : drawn; };
  const double outside = levelFor(0);
  const bool isInverted = outside > 0;
  Group group;
  // The first bright shape tells how strong it is; the others add to its area, or take from it.
  const Paint* first = nullptr;
  Path area;
  for (const Shape& shape : shapes_) {
    const Paint& fill = shape.fill;
    const bool isDark = !fill.gradient && levelOf(fill.colour) < 0.02;
    // The mask starts black, so dark paint changes nothing until something bright is there.
    if (isDark && !first) continue;
    // Clear dark paint would leave a level in between, which one area cannot tell.
    if (isDark && fill.opacity < 1) return std::nullopt;
    Path own = geometry::allClosed(*shape.path);
    // A single shape keeps its outline and passes on its rule. Several are resolved by their own
    // rules first, since trim and weld are given none here.
    if (shapes_.size() > 1) own = geometry::cleaned(own, shape.rule);
    if (isDark) {
      area = geometry::trim(area, own);
    } else if (!first) {
      first = &fill;
      area = std::move(own);
      group.clipRule = shape.rule;
    } else if (!fill.gradient && !first->gradient && fill.colour == first->colour &&
               fill.opacity == first->opacity) {
      area = geometry::weld(std::array{area, own});
    } else {
      return std::nullopt;
    }
  }
  if (!first) {
    // Without a bright shape the level of black holds everywhere: 1 where the transfer is 1 - x.
    group.opacity = outside;
    return isInverted ? std::optional(group) : std::nullopt;
  }
  const geometry::Box box = uprightBox(area);
  const bool isWhole = !box.isEmpty() && isInside(page_, box);
  const double inside = first->gradient ? 0 : levelFor(levelOf(first->colour) * first->opacity);
  if (isInverted && !isWhole) {
    // What is seen around a shape leaves a hole there; a paler one would take two groups.
    constexpr double unseen = 0.02;
    if (first->gradient || inside > unseen) return std::nullopt;
    // With a white disc and 1 - x, outside is 1 and inside 0, so the page is seen in full except
    // for the disc.
    group.clip = std::make_shared<Path>(geometry::trim(pathOf(page_), area, group.clipRule));
    group.clipRule = geometry::FillRule::evenOdd;
    group.opacity = outside;
    return group;
  }
  if (!isWhole) group.clip = std::make_shared<Path>(std::move(area));
  if (!first->gradient) {
    group.opacity = inside;
    return group;
  }
  // The paint shares its gradient, so a copy is changed. Levels move into the opacities: a white
  // stop of 0.5 in a paint of 0.5 gives 0.25 without a transfer.
  auto fading = std::make_shared<Gradient>(*first->gradient);
  for (Stop& stop : fading->stops) {
    stop = {stop.place, colour::Colour::black(),
            levelFor(stop.opacity * first->opacity * levelOf(stop.colour))};
  }
  group.fading = std::move(fading);
  return group;
}

}  // namespace foreign
