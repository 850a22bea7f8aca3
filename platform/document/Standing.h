// How high everything lies. The page doesn't tell, but who draws a part over another one means that
// it lies before that: it comes down to the ground, or to where it touches what was drawn before.
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "document/Version.h"
#include "document/snapping/Rims.h"
#include "geometry/Path.h"
#include "geometry/Segment.h"

namespace document {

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

/// Remembers what it was asked: one is enough for a whole change.
class Standing {
 public:
  /// Things stand on `plane`. Of planes that aren't the drawing's nothing is known.
  Standing(const Version& version, const Matrix& plane);

  /// Where something is seen that is so much higher.
  RealPoint way(double level) const { return out_ * level; }

  /// On what a part stands.
  Height below(const Node& part);
  /// Where the outline lies from which a part was made. That may be its top.
  Height of(const Node& part);
  /// That of a place on a part.
  Height at(const Node& part, RealPoint place);
  /// That of whatever is seen there.
  Height at(RealPoint place);
  /// The part of a body that is seen there, if any.
  const Node* seenAt(RealPoint place) const;

 private:
  /// Part of a body: a staircase has one for each step, and a portal one between its legs.
  struct Block {
    /// What it covers of the face on which that stands.
    geometry::Path foot;
    /// From where to where it reaches above that.
    double low = 0, high = 0;
  };
  /// However it was drawn: by its foot, by its top or by its front.
  struct Body {
    /// That of its ends which is nearer to the viewer.
    const Node* end = nullptr;
    /// From there to the other one.
    RealPoint depth;
    /// If that end is its front: shows how high each place of it lies.
    std::optional<Matrix> front;
    /// The straight sides of that front which are neither level nor upright, as those of a roof.
    std::vector<geometry::Segment> slopes;
    /// The largest arc of one that stands upright.
    std::optional<Rim> rim;
    geometry::Path foot;
    double height = 0;
    /// None for flat parts, and where nobody knows how a body lies.
    std::vector<Block> blocks;
  };
  const Body& built(const Node& shape);
  void buildFromFront(Body& body) const;
  /// How high a place on a body lies above its foot.
  double levelAt(const Body& body, const Node& part, RealPoint place) const;
  /// How high above the foot of one body another one comes to lie that is let down over it: on top,
  /// or where it touches a side.
  struct Touch {
    double above;
    bool isOnTop;
  };
  std::optional<Touch> touchOf(const Block& block, const Block& under) const;
  /// The same where the lower side of one lies on a slope of the other one, as that of a chimney on
  /// its roof.
  std::optional<double> levelOnSlope(const Body& body, const Body& under) const;
  /// Whether a body that touches another one so high above the foot of that surely does so, as a
  /// cupboard on its plinth, over which it juts out in front, and the door before it: along two of
  /// the axes one reaches as far as the other. What only hovers there is seen shifted along all.
  bool isCarried(const Body& body, const Block& by, double level) const;
  /// Whether something lies wholly on a sheet without any thickness.
  bool isOnSheet(const Node& sheet, const geometry::Path& foot) const;
  /// Whether sides were drawn that lead down from its edges. Nobody knows how high such a box is.
  bool isTopOfBox(const Node& sheet) const;
  Height findBelow(const Node& part);
  /// On a wall that nobody drew: what surely stands on another part tells by its height above the
  /// floor how much deeper or nearer it lies, as a cupboard above its plinth.
  std::optional<Height> besideCarrier(const Node& part);
  /// The face on which others stand, where it is seen.
  geometry::Path topOf(const Block& block) const;
  /// How high a place lies on a side of a body that holds a whole area and runs so across.
  std::optional<double> levelOnSide(const Body& body, const geometry::Path& area, RealPoint across,
                                    RealPoint place) const;
  /// That of a place on something flat that lies on the side of a body, as the rim of a bore.
  /// Nothing else that lies on another plane tells how high it is above this one.
  Height onSide(const Node& part, RealPoint place);
  /// Holes lie in a face and lead into the plate from there, however deep. This is how high their
  /// far end lies in it. None for others: what has a fill covers the face, and so lies before it.
  std::optional<double> levelIn(const Node& plate, const Node& hole);
  /// How high a bush or a piston lies in the bore that it fits exactly, and not on top of that.
  std::optional<double> levelInBore(const Node& bored, const Node& part);

  const Version& version_;
  Matrix plane_;
  /// Out of the plane, to the viewer.
  RealPoint out_;
  /// Where all stands whose place on a wall is asked for.
  std::unique_ptr<Standing> floor_;
  std::unordered_map<NodeId, Height> below_;
  std::unordered_map<NodeId, Body> bodies_;
  /// How many parts on each other are being looked at.
  int stacked_ = 0;
};

}  // namespace document
