// The way that the steps of a blend take from one object to the other.
#pragma once

#include <optional>
#include <utility>

#include "effects/blend/Blend.h"
#include "geometry/Ruler.h"

namespace effects {

struct Step {
  /// How far shapes, sizes and turns have come, and how far colours; from 0 to 1.
  double shape = 0;
  double colours = 0;
  /// Leads from the straight way between both objects to where the step lies.
  Matrix place;
  /// When it is seen between key frames; from 0 to 1.
  double time = 0;
};

/// Along the path of a blend: holes around a flange lie as far apart as they do on its plane.
geometry::Ruler rulerAlong(const document::Version& version, const document::Node& path);
/// Whether a path ends where it begins.
bool isRing(const geometry::Ruler& path);

/// How far a place on a path, or beside it, goes when that becomes another one. Ends stay ends, and
/// what the path still runs through stays where it is.
RealPoint wayAlong(const geometry::Ruler& before, const geometry::Ruler& now, RealPoint place);

/// From the start on; `count` of them, whatever the record says.
std::vector<Step> stepsOf(const document::Making& making, const Blend& blend,
                          std::optional<int> count = std::nullopt);

/// How far steps have come, from 0 to 1, when they are accelerated by so much.
double progress(const Blend& blend, double part, int acceleration);

/// What is left before and behind a step that becomes an object; so many others lie before it.
std::pair<Blend, Blend> halvesAt(const document::Making& making, const Blend& blend,
                                 const document::Node& step, int before, int after);

/// Turn the shapes at both ends back that were steps of a blend which has been split: those are
/// turned already.
std::pair<Matrix, Matrix> turnsBack(const document::Making& making, const Blend& blend);

}  // namespace effects
