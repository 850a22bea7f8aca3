// How a body is built above a plane, however it was drawn: by its foot, by its top or by its front.
#pragma once

#include <optional>
#include <vector>

#include "document/Slopes.h"
#include "document/Version.h"
#include "document/snapping/Rims.h"
#include "geometry/Path.h"
#include "geometry/Segment.h"

namespace document {

/// What things stand on, and from there to the viewer.
struct StandingGround {
  Matrix plane;
  RealPoint out;
  /// Others are walls, before which things hang.
  bool isFloor;
  /// Whether a sheet without any thickness is one, too. On a front that lies as the page does it
  /// may be the frame around the drawing or its coloured ground.
  bool hasSheets;

  /// Around an area that is seen so much higher than it lies, along the axes of the plane.
  geometry::Box boxAround(const geometry::Path& area, double higher = 0) const;

  friend bool operator==(const StandingGround&, const StandingGround&) = default;
};

RealPoint middleOf(const geometry::Box& box);
/// Of its longer side.
double lengthOf(const geometry::Box& box);

class BuiltBody {
 public:
  /// Part of a body: a staircase has one for each step, and a portal one between its legs.
  struct Block {
    /// What it covers of the face on which that stands.
    geometry::Path foot;
    /// From where to where it reaches above that.
    double low = 0, high = 0;
  };

  /// Flat parts are bodies without any height.
  BuiltBody(const Version& version, const Node& shape, const StandingGround& ground);

  /// That of its ends which is nearer to the viewer.
  const Node& end() const { return *end_; }
  /// Whether that is the shape from which it was made.
  bool endsWithShape() const { return endsWithShape_; }
  /// Flat parts lie on theirs.
  bool wasDrawnByFoot() const { return blocks_.empty() || (!front_ && !endsWithShape()); }
  /// Whether that is its front, which shows how high each place of it lies.
  bool hasFront() const { return front_.has_value(); }
  const geometry::Path& foot() const { return foot_; }
  double height() const { return height_; }
  /// None for flat parts, and where nobody knows how a body lies.
  const std::vector<Block>& blocks() const { return blocks_; }

  /// How high a place on a part of it lies above its foot. Dimensions also hold places that others
  /// hide.
  double levelAt(const Node& part, RealPoint place, bool isSeen = false) const;
  /// How high a place lies on a side that holds a whole area and runs so across.
  std::optional<double> levelOnSide(const geometry::Path& area, RealPoint across,
                                    RealPoint place) const;
  /// On which a sheet lies that was drawn there with free lines: a slanting side along which its
  /// edges run, as under a solar panel, or the covering of a roof, which juts out. Or its own, if
  /// it leans on an upper edge, as a roof on the walls of a plain block.
  std::optional<Slope> slopeUnder(const Node& sheet) const;
  /// Holes lie in a face and lead into the plate from there, however deep. This is how high their
  /// far end lies in this one. None for others: what has a fill covers the face, and so lies before
  /// it.
  std::optional<double> levelOfHole(const BuiltBody& hole) const;
  /// How high a bush, a piston or a shaft lies in the bore about its axis, and not on top of that.
  std::optional<double> levelInBore(const BuiltBody& part) const;
  /// How high a part lies through whose middle this shaft or pole leads, as a wheel or a clamp.
  std::optional<double> levelOnShaft(const BuiltBody& part) const;
  /// Whether both are pieces of a shaft that lies on its side, of which one begins where the other
  /// ends: however thick each is, they have one axis.
  bool continuesShaft(const BuiltBody& other) const;
  /// How high the axis of what is round and lies on its side is above its foot. None for others.
  std::optional<double> levelOfAxis() const;
  /// That of a rim on its end, if it has a front.
  double levelOfAxis(const Rim& rim) const { return front_->inverted().map(rim.middle).y; }
  /// Its middle at both ends.
  std::vector<RealPoint> endsOfAxis() const;
  /// Whether two gears reach into each other with no more than their teeth. Simple drawings show
  /// the circles around these.
  bool meshesWith(const BuiltBody& other) const;
  /// Whether the face of one of its blocks on which others stand holds all of that.
  bool holdsOnTop(const Block& block, const geometry::Path& area) const;

  /// How high above the foot of this body another one comes to lie that is let down over it: on
  /// top, or where it touches a side.
  struct Touch {
    double above;
    bool isOnTop;
    /// Lower than that they don't touch: there the other one stands behind this.
    double least = -HUGE_VAL;
  };
  std::optional<Touch> touchOf(const BuiltBody& other, const Block& block, const Block& own) const;
  /// Of a slender post and its rail or shelf: how high above the foot of this the other one may
  /// lie, as that side of it is in line with one of this there.
  struct Post {
    enum Side : unsigned { left = 1, right = 2, front = 4, rear = 8 };
    double level;
    unsigned side;
  };
  std::vector<Post> asPostOf(const Block& other, const Block& own) const;
  /// Whether parts of both would be in one place if the other one lay so high above the foot of
  /// this. Those of which one leads through the other may be.
  bool clashesWith(const BuiltBody& other, double level) const;
  /// Whether this surely touches what lies below or beside it within a box: along two of the axes
  /// one reaches as far as the other, as a cupboard does on its plinth, over which it juts out in
  /// front. Along one is enough for what touches its side, as a sign on its post, and for what lies
  /// on top, as a lever on its hub. What only hovers there is seen shifted along all.
  bool isCarriedBy(const geometry::Box& other, bool isBeside) const;

 private:
  std::optional<Touch> touchOf(const Block& other, const Block& own) const;
  enum class Meeting { none, touch, clash };
  /// They touch each other also where one leads through the other.
  Meeting meetingAt(double level, const Block& other, const Block& own) const;
  std::optional<double> levelIn(const Rim& bore, const BuiltBody& part) const;
  /// Whether one would hide more than an end of another one that stood behind it on the same.
  bool hidesMuch(const Block& own, const Block& other) const;
  /// Whether most of it is seen beside a face, but would lie wholly on that if it were let down.
  bool mayBeLiftedOff(const geometry::Box& face) const;
  /// The middle of a wheel, also of one with teeth, and how far it reaches on its face.
  struct Wheel {
    RealPoint middle;
    double radius;
  };
  std::optional<Wheel> wheel() const;
  const Matrix& face() const { return front_ ? *front_ : ground_.plane; }
  /// How high above the foot of this another one stands whose lower side lies on a slope of it, as
  /// that of a chimney on its roof. Also on slopes that nobody sees.
  std::optional<double> levelOnSlope(const BuiltBody& other) const;
  std::vector<Slope> seenSlopes() const;
  void buildFromFoot();
  void buildFromFront(const Version& version);
  RealPoint way(double level) const { return ground_.out * level; }

  StandingGround ground_;
  const Node* shape_;
  const Node* end_;
  bool endsWithShape_ = true;
  /// From there to the other end.
  RealPoint depth_;
  std::optional<Matrix> front_;
  /// The straight sides of that front which are neither level nor upright, as those of a roof.
  std::vector<geometry::Segment> slopes_;
  /// Of what is round.
  std::optional<Rim> rim_;
  geometry::Path foot_;
  double height_ = 0;
  std::vector<Block> blocks_;
};

}  // namespace document
