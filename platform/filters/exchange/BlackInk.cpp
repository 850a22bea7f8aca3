#include "filters/exchange/BlackInk.h"

#include <algorithm>

#include "colour/Conversion.h"
#include "document/Symbols.h"
#include "filters/exchange/InkedPicture.h"
#include "raster/Bits.h"
#include "raster/Builder.h"

namespace filters {

bool isPaper(const colour::Colour& colour) {
  return !colour.isNone() && !colour.isSpot() &&
         colour::Conversion::plain()->rgb(colour) == colour::Rgb{255, 255, 255};
}

fills::FillPtr withPrintedDots(const fills::FillPtr& fill) {
  if (!fill->as<fills::DotPattern>() || kindOf(*fill, true) == raster::Kind::grey) return fill;
  auto inked = std::make_shared<fills::Fill>(*fill);
  for (std::size_t slot = 0; colour::Colour* const colour = inked->colour(slot); ++slot)
    *colour = printed(*colour);
  return inked;
}

raster::ImagePtr inInks(const display::DrawnImage& drawn, bool hasOnlyInks) {
  const auto isInk = [](const colour::Colour& colour) {
    return colour.isSpot() || (colour.isCmyk() && colour != colour::Colour::white());
  };
  if (!drawn.colours) return nullptr;
  auto colours = *drawn.colours;
  if (hasOnlyInks) std::ranges::transform(colours, colours.begin(), &colour::printed);
  if (std::ranges::none_of(colours, isInk)) return nullptr;
  const raster::Image& dots = *drawn.image;
  auto inked = raster::Builder::make(raster::Kind::deviceN, dots.size(), 2);
  if (!inked) return nullptr;
  for (int y = 0; y < dots.height(); ++y) {
    for (int x = 0; x < dots.width(); ++x) inked->row(y)[2 * x + raster::bit(dots.row(y), x)] = 255;
  }
  inked->properties = dots.properties();
  inked->properties.profile = nullptr;
  inked->properties.inks.assign(colours.begin(), colours.end());
  return inked->finish();
}

bool isShadow(const raster::Image& image) {
  using enum raster::Kind;
  const raster::Kind kind = image.kind();
  if (!image.alpha() || (kind != cmyk && kind != rgb && kind != grey)) return false;
  const int planes = image.planes();
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* pixel = image.row(y);
    for (int x = 0; x < image.width(); ++x, pixel += planes)
      if (kind == cmyk ? pixel[3] < 255 : std::any_of(pixel, pixel + planes, std::identity()))
        return false;
  }
  return true;
}

bool isBlack(const document::Version& version, const document::Node& object) {
  if (const document::Node* const symbol = version.find(definitionOf(object)))
    return isBlack(version, *symbol);
  const auto isInk = [](const colour::Colour& colour) {
    return printed(colour) == colour::Colour::black();
  };
  const auto hasNoOther = [&](const fills::FillPtr& fill, const fills::OutlinePtr& outline) {
    const auto* uniform = fill ? fill->as<fills::Uniform>() : nullptr;
    return (!fill || fill->isNone() || (uniform && isInk(uniform->colour))) &&
           (!outline || outline->isNone() || isInk(outline->colour));
  };
  const document::Details* const details = object.details.get();
  bool isBlack =
      !(details && (details->image || details->lens)) && hasNoOther(object.fill, object.outline);
  const text::Story* const story = details ? details->story.get() : nullptr;
  for (int i = 0; isBlack && story && i < story->paragraphCount(); ++i)
    isBlack = std::ranges::all_of(story->paragraph(i).runs, [&](const text::Run& run) {
      return hasNoOther(run.format->fill, run.format->outline);
    });
  version.forEachChild(object, [&](const document::Node& child) {
    isBlack = isBlack && filters::isBlack(version, child);
  });
  return isBlack;
}

}  // namespace filters
