// The ends of lines that are tied to objects.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "document/Links.h"
#include "document/Version.h"
#include "tools/base/DragTool.h"

namespace tools {

/// A place in the drawing, and the object's point on which it lies; without a point any place on
/// it.
struct End {
  Point place;
  document::NodeId object = document::noNode;
  int point = -1;
  /// Where the hand was, if that was well beside the place.
  std::optional<Point> pointed{};
  /// Whether it was led from where the hand has clicked to a place below that, behind it or around
  /// the side of something round. What else is seen there has nothing to do with it.
  bool isFoot = false;
  /// The object's point from which it was led out of its plane, or -1 for any place on it. None for
  /// an end that wasn't.
  std::optional<int> pointApart{};
  /// How far it was led.
  Point away{};

  bool isTied() const { return object != document::noNode; }
  /// The object may have gone since it was pointed at.
  bool isTiedIn(const document::Version& version) const { return isTied() && version.find(object); }
  document::Link as(document::LinkRole role) const {
    return {role, object, pointApart.value_or(point), pointApart.has_value(), away};
  }

  friend bool operator==(const End&, const End&) = default;
};

/// What a line does with the objects at its ends.
enum class Purpose {
  /// Parts, and no other dimensions or callouts. They are hit on their lines and in their fills.
  measures,
  /// Parts rather than what tells about them. These, and connectors, can also end anywhere within
  /// an outline.
  explains,
  connects,
};

/// What the pointer has snapped to last.
End endAt(CZozivorView& view, const Pointer& at);
/// The same; where that is no point of an object, the object itself that lies there. `pulled` is
/// the line whose end it is: none ends on itself.
End endOnObjectAt(CZozivorView& view, const Pointer& at, Purpose purpose = Purpose::measures,
                  document::NodeId pulled = document::noNode);
/// Between two key frames nothing is seen but pictures of a part. Who ends on one means the part,
/// where the earlier key frame has it; any other end stays.
End onKeyFrame(const document::Version& version, End end);
/// The drawing in the frame that shows what the ends are tied to.
document::Version frameOf(const document::Version& version, std::span<const End> ends);

/// Whether it is made anew where objects come to lie that `isMoved` names: an effect, or a line
/// that is tied to them.
bool follows(const document::Version& version, const document::Node& node,
             const std::function<bool(const document::Node&)>& isMoved);
/// Whether an end of `follower` has an object to follow. One that was moved to another page leaves
/// it where it is.
bool isInReach(const document::Version& version, const document::Node& follower,
               const document::Link& tie);
/// The slanting plane on which all these parts were drawn, if it is one.
std::optional<Matrix> planeUnderAll(const document::Version& version,
                                    const std::vector<document::NodeId>& parts);
/// Whether some of them were drawn on slanting planes, such as the faces of a box, and none on the
/// page.
bool lieOnPlanes(const document::Version& version, const std::vector<document::NodeId>& parts);

}  // namespace tools
