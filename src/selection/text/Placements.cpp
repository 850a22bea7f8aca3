#include "module/selection/text/Placements.h"

#include <algorithm>
#include <span>

#include "text/Curve.h"

using text::Alignment;

namespace {

/// In the order of the placements, which count from 1.
std::span<const Alignment> alignmentsOn(const text::Frame& frame) {
  static constexpr Alignment open[] = {Alignment::left, Alignment::right, Alignment::centre};
  static constexpr Alignment closed[] = {Alignment::centre, Alignment::left, Alignment::full,
                                         Alignment::right};
  return isOnClosedCurve(frame) ? std::span<const Alignment>(closed) : open;
}

}  // namespace

bool isOnClosedCurve(const text::Frame& frame) {
  return frame.path && text::Curve(*frame.path, frame.fit).isClosed();
}

Alignment MapFitTextPlacementToJustify(const text::Frame& frame) {
  const auto all = alignmentsOn(frame);
  const int place = frame.fit.placement - 1;
  return place >= 0 && place < int(all.size()) ? all[place] : Alignment::none;
}

void placeAsAligned(text::Frame& frame, Alignment alignment) {
  const auto all = alignmentsOn(frame);
  const auto found = std::ranges::find(all, alignment);
  const int otherwise = isOnClosedCurve(frame) ? int(FITTEXTDATA::ClosedPlacement::bottom)
                                               : int(FITTEXTDATA::OpenPlacement::start);
  frame.fit.placement = found == all.end() ? otherwise : int(found - all.begin()) + 1;
  frame.fit.offset = 0;
}
