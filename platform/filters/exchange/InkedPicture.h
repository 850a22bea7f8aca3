// Pages as pictures made of process inks, for presses. Each ink is painted by itself, as it comes
// on its plate: so black text stays black alone, which colours that were light in between forget.
#pragma once

#include <functional>
#include <optional>

#include "display/Painting.h"
#include "filters/PagePicture.h"
#include "filters/foreign/Recording.h"
#include "raster/Builder.h"

namespace filters {

/// What is told to a port, as a page that can be painted. It has no paper.
std::optional<display::Scene> sceneOf(const std::function<void(foreign::Port&)>& tell,
                                      const display::Look& look);

/// Whether most of what is coloured in a part of the page is mixed from inks, and not from light.
bool isOfInks(const foreign::Recording& page, const Rect& part);

/// Whether grey pictures take at least as much of a part of the page as what is mixed from inks.
bool isOnGreys(const foreign::Recording& page, const Rect& part);

/// A picture that needs the black ink alone as greys. Both print the same, but screens show them
/// differently.
raster::ImagePtr inGreys(const raster::ImagePtr& inks);

/// Greys told in red, green and blue, in the black ink alone. Null where there are colours.
raster::ImagePtr inBlackInk(const raster::Image& image);

/// What was told of a page, in process inks on white paper, and in those of its own if it keeps
/// them. `press` mixes what the drawing doesn't mix from inks; red, green and blue mean there what
/// `look` says.
Outcome<raster::Builder> paintInks(const foreign::Recording& page, const display::Look& look,
                                   const std::shared_ptr<const colour::Conversion>& press,
                                   const Matrix& toPixels, PixelSize size, bool keepsInks,
                                   const Progress* progress = nullptr);

/// What was told of an object without its transparency, in its inks. `seen` is a picture of it with
/// that.
Outcome<raster::ImagePtr> paintInks(const foreign::Recording& object, const display::Look& look,
                                    const std::shared_ptr<const colour::Conversion>& press,
                                    const Matrix& toPixels, const raster::Image& seen);

/// What paint() makes, in process inks. `press` mixes what the drawing doesn't mix from them.
Outcome<raster::ImagePtr> paintInks(const Seen& seen, const PagePicture& wanted,
                                    const std::shared_ptr<const colour::Conversion>& press);

/// Whether a fill is mixed from process inks, light or greys alone. Where all becomes inks, one
/// colour of them makes it theirs.
raster::Kind kindOf(const fills::Fill& fill, bool hasOnlyInks);

/// A picture of a fill in process inks. `paint` gets the fill as each ink has it, in greys.
Outcome<raster::ImagePtr> paintInks(
    const fills::Fill& fill, const colour::Conversion& press,
    const std::function<Outcome<raster::ImagePtr>(const fills::FillPtr&)>& paint);

}  // namespace filters
