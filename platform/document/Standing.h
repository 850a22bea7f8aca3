// How high everything lies. The page doesn't tell, but who draws a part over another one means that
// it lies before that: it comes down to the ground, or to where it touches what was drawn before.
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>

#include "document/BuiltBody.h"
#include "document/CDrawingProfile.h"
#include "document/Version.h"

namespace document {

/// The side of a disc tells its height less exactly than a corner.
constexpr double sameHeight = 5 * samePlace;

struct Height {
  double level = 0;
  /// What hangs there, or carries all this, if nobody knows how high that is: only what stands on
  /// the same is surely as much higher or lower.
  const Node* hanging = nullptr;
  /// The shape of the body on which it stands. None on the ground.
  const Node* carrier = nullptr;
  /// The lowest part that surely carries all this: each lies wholly on the next one, or over all of
  /// it. What only is seen above another part may hover there.
  const Node* base = nullptr;
};

/// Remembers what it was asked. Whoever needs one gets it from standingOn().
class Standing {
 public:
  Standing(const Version& version, const StandingGround& ground);
  bool isFor(const Version& version, const StandingGround& ground) const {
    return ground_ == ground && version_.showsSameAs(version);
  }

  /// Where something is seen that is so much higher.
  RealPoint way(double level) const { return ground_.out * level; }

  /// On what a part stands.
  Height below(const Node& part);
  /// That of what a body carries so high above its foot.
  Height on(const Node& body, double above);
  /// Whether one of two parts surely stands on the other one, or on what that carries, or right
  /// beside it.
  bool areStacked(const Node& part, const Node& other);
  /// Whether a part may have been lifted out of its place on another one, as in an exploded view:
  /// it is drawn over that, right above it, and isn't like it.
  bool mayHoverAbove(const Node& part, const Node& other) const;
  /// How much higher the second place lies than the first one. None where both parts aren't known
  /// to stand on one base.
  std::optional<double> rise(const Node& part, RealPoint place, const Node& other, RealPoint there);
  /// The same for who measures on this ground: what doesn't seem to hover above the other one
  /// stands on the floor.
  std::optional<double> riseOnGround(const Node& part, RealPoint place, const Node& other,
                                     RealPoint there);
  /// The same for what is seen so far away and lies so much higher above another plane.
  double rise(RealPoint seen, const Standing& other, double higher) const;
  /// Where the outline lies from which a part was made. That may be its top.
  Height of(const Node& part);
  /// Without a wall what was drawn by its front lies in that, however deep it is, and what stands
  /// on it goes along.
  double levelOf(const Height& height);
  /// That of a place on a part. One that `isSeen` lies on none that this hides.
  Height at(const Node& part, RealPoint place, bool isSeen = false);
  /// That of whatever is seen there.
  Height at(RealPoint place);
  /// The part of a body that is seen there, if any.
  const Node* seenAt(RealPoint place) const;
  struct SlopeOfBody {
    Slope slope;
    /// That of the body.
    Height foot;

    double levelAt(RealPoint place) const { return foot.level + slope.levelAt(place); }
    Height at(double level) const { return {level, foot.hanging, foot.carrier, foot.base}; }
  };
  /// On which a sheet of free lines lies or leans. None for all else.
  const std::optional<SlopeOfBody>& slopeUnder(const Node& sheet);

  const StandingGround& ground() const { return ground_; }
  const BuiltBody& built(const Node& shape);
  /// Whether somebody has asked for a body already, and it doesn't reach so high.
  bool isKnownToEndBelow(const Node& shape, double level);

 private:
  Height findBelow(const Node& part, const std::vector<const Node*>& whole);
  /// All that a part may touch, and what that touches: each is known before the next one asks for
  /// it.
  void lookAtRowBehind(const Node& last);
  /// Whether something that is known to stand so is carried by a part of a whole, be it by way of
  /// others.
  bool standsOn(const Height& foot, const std::vector<const Node*>& whole) const;
  /// The pieces of a shaft that lies on its side, the hindmost first.
  std::vector<const Node*> shaftOf(const Node& piece);
  /// A worktop stands on each of its cupboards.
  bool isOn(const Node& part, const Node& other);
  /// An apron ends at the leg that was drawn after it, too: so both stand on one ground.
  bool areBeside(const Node& part, const Node& other);
  /// On a wall that nobody drew: what surely stands on another part tells by its height above the
  /// floor how much deeper or nearer it lies, as a cupboard above its plinth.
  std::optional<Height> besideCarrier(const Node& part);
  /// That of a place on something flat that lies on a face of a body, as the rim of a bore. Nothing
  /// else that lies on another plane tells how high it is above this one.
  std::optional<Height> onFace(const Node& part, RealPoint place);
  std::optional<SlopeOfBody> findSlope(const Node& sheet);

  const Version version_;
  const StandingGround ground_;
  /// Where all stands whose place on a wall is asked for.
  std::shared_ptr<Standing> floor_;
  std::unordered_map<NodeId, Height> below_;
  /// What carries a part as surely as its carrier does.
  std::unordered_map<NodeId, std::vector<const Node*>> alsoBelow_;
  std::unordered_map<NodeId, BuiltBody> bodies_;
  std::unordered_map<NodeId, std::optional<SlopeOfBody>> slopes_;
  /// How many parts on each other are being looked at.
  int stacked_ = 0;
};

/// Things stand on `plane`. Of planes that aren't the drawing's nothing is known. On a front that
/// lies as the page does a sheet only `isWall` if somebody measures from it.
StandingGround standingGround(const Matrix& plane, const CDrawingProfile& profile,
                              bool isWall = false);
/// All who ask about one version and plane share what is known. The latest few are kept.
std::shared_ptr<Standing> standingOn(const Version& version, const Matrix& plane,
                                     bool isWall = false);
/// When a drawing is closed.
void forgetStandings();

/// What was copied, if the copy still lies on that: it stands where that does.
const Node* originalUnder(const Version& version, const Node& copy);
/// Out of a plane of the drawing, to the viewer. None for others.
RealPoint wayOutOf(const Matrix& plane, const CDrawingProfile& profile);
/// In which things are seen that lie on the page: as those that are drawn by their fronts in
/// cabinet projection.
CDrawingProfile projectionOfPage(const CDrawingProfile& profile);

}  // namespace document
