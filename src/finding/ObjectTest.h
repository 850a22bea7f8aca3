// Whether an object is what a search looks for: a plain question to a version of the drawing, which
// neither selects nor changes anything.
#pragma once

#include <functional>

#include "document/Version.h"
#include "module/finding/CFindInfo.h"

namespace finding {

/// Good as long as its version; for one thread at a time.
using ObjectTest = std::function<bool(const document::Node&)>;

ObjectTest MatchesFindCriteria(const CFindInfo& info, const document::Version& version);

/// What shows the look of an object: of a frozen lens its shape, which is the frontmost of what it
/// keeps.
const document::Node& ResolveLensObject(const document::Version& version,
                                        const document::Node& node);

template <class Value>
bool compares(double present, const Compared<Value>& wanted, double tolerance = 0) {
  const double difference = present - double(wanted.value);
  const bool isEqual = std::abs(difference) <= tolerance;
  switch (wanted.comparison) {
    case Comparison::more:
      return !isEqual && difference > 0;
    case Comparison::less:
      return !isEqual && difference < 0;
    default:
      return isEqual;
  }
}
/// True also for a condition that is off.
template <class Value>
bool holds(const Condition<Value>& condition, const Value& present) {
  return !condition.isOn || condition.value == present;
}

// The groups of conditions, each for itself.

/// Nothing for groups, and for what no search can name.
std::optional<Kind> kindOf(const document::Node& node);
bool matchesKind(const CFindInfo& info, const document::Version& version,
                 const document::Node& node);
bool matchesEffects(const CFindInfo& info, const document::Version& version,
                    const document::Node& node);
/// Lets a search ask for all effects that an object has, as they are.
void takeEffects(const document::Version& version, const document::Node& node, CFindInfo& info);

/// On the plane on which it was drawn.
RealPoint sizeOf(const document::Version& version, const document::Node& node);
std::uint32_t CountCurveNodes(const document::Node& curve);

/// "ODT": what the files of other programs are told apart by.
std::string typeOfEmbedded(const document::Node& node);
BitmapMode modeOf(const raster::Image& image);
std::optional<TransparencyType> typeOf(const fills::Transparency& transparency);

}  // namespace finding
