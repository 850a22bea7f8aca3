// Fills and outlines that are handed from one object to another with other coordinates, and look
// the same on the page.
#pragma once

#include "fills/Placement.h"

namespace fills {

struct Transparency;

/// The fill of the object that lies in `own`, for one that lies in `other`: where one covers the
/// other, both show the same. `way` is what was done to the first one's picture in between.
/// Textures of printers begin anew in each object.
FillPtr laidOn(const Frame& other, const FillPtr& fill, const Frame& own, const Matrix& way = {});

/// The same for one object whose coordinates are told anew: what has followed it still does.
FillPtr laidAnew(const Frame& now, const FillPtr& fill, const Frame& before);

/// The same for an object with another transformation, where only their shape counts: patterns that
/// follow their objects keep size, turn and skew.
FillPtr laidAlike(const Matrix& other, const FillPtr& fill, const Matrix& own);

/// Tiles, hatches and the widths of their lines follow the object from now on. Nothing changes now.
FillPtr tiedTo(const Frame& frame, const FillPtr& fill);

/// How clear something is, that may have a transparency of its own, where the whole that it lies in
/// is evenly clear.
std::shared_ptr<const Transparency> clearWithin(const Transparency& whole,
                                                const std::shared_ptr<const Transparency>& own);

/// With the dashes and strands that belong to its width.
void enlarge(Outline& outline, double factor);

/// A pen as the page shows it: some grow and turn with their object. `toPage` leads there from the
/// object's coordinates.
Outline penOnPage(Outline pen, const Matrix& toPage);
/// The same one where it looks as it is kept.
OutlinePtr penOnPage(const OutlinePtr& pen, const Matrix& toPage);
/// How wide it is there; 0 where there is none.
double widthOnPage(const OutlinePtr& pen, const Matrix& toPage);
/// A pen that is told as the page shows it, for such an object.
Outline penInObject(Outline pen, const Matrix& toPage);
/// The same for what has become of the object's `own`. What was not changed is not rounded either.
Outline penInObject(const Outline& now, const Outline& own, const Matrix& toPage);

}  // namespace fills
