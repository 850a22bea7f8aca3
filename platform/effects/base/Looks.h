// Colours and shapes of the objects that effects are made from.
#pragma once

#include "document/Version.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Path.h"

namespace effects {

/// How an object is filled and drawn.
struct Looks {
  fills::FillPtr fill;
  fills::OutlinePtr outline;

  /// The same with other colours; what has none gets none. A fountain takes both fill colours.
  Looks coloured(const colour::Colour& fill, const colour::Colour& fillTo,
                 const colour::Colour& outline) const;
  void giveTo(document::Node& part) const;
};

/// Of a group the fill and the outline of the hindmost objects that have any.
Looks looksOf(const document::Version& version, const document::Node& node);

/// 0 is the first, 1 the second. Fills of different kinds change half-way.
Looks between(const Looks& from, const Looks& to, double part, fills::FountainBlend way);

/// A part of a way, from 0 to 1, when the steps grow: an acceleration from -100 to 100.
double accelerated(double part, int acceleration);

/// All that an object covers on the page, with outlines that don't cross. Lines have the area of
/// their ink.
geometry::Path areaOf(const document::Version& version, const document::Node& node);

}  // namespace effects
