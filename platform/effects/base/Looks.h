// Colours and shapes of the objects that effects are made from.
#pragma once

#include "document/Effect.h"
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

/// Of a group the fill and the outline of the hindmost objects that have any. Lengths are those on
/// the page, whatever the size of the object's own coordinates.
Looks looksOf(const document::Version& version, const document::Node& node);

/// How an object is turned, mirrored and skewed, without its place and size; of a group, how that
/// is whose fill it shows. The identity for what stands upright.
Matrix attitudeOf(const document::Version& version, const document::Node& node);
/// A part with a shape on the page whose fill and outline lie as in an object of this attitude.
document::Node partLying(geometry::Path onPage, const Matrix& attitude);

/// How clear the parts of an effect are as a whole that is as clear as its control: levels lie
/// there where that has them.
std::shared_ptr<const fills::Transparency> laidOnParts(
    const document::Making& making, const std::shared_ptr<const fills::Transparency>& ofControl,
    const std::vector<document::Node>& parts);

/// 0 is the first, 1 the second. Fills of different kinds change half-way.
Looks between(const Looks& from, const Looks& to, double part, fills::FountainBlend way);

/// A part of a way, from 0 to 1, when the steps grow: an acceleration from -100 to 100.
double accelerated(double part, int acceleration);

/// All that an object covers on the page but for shadows, with outlines that don't cross. Lines
/// have the area of their ink.
geometry::Path areaOf(const document::Version& version, const document::Node& node);

/// Whether letters of a text have fills of their own.
bool hasColouredLetters(const document::Node& object);
/// What an object covers on the page with each of its fills.
struct FilledArea {
  fills::FillPtr fill;
  geometry::Path area;
};
std::vector<FilledArea> filledAreasOf(const document::Version& version,
                                      const document::Node& object);

}  // namespace effects
