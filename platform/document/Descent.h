// A part that is let down over all that was drawn before it, until something carries it.
#pragma once

#include "document/CoveredAreas.h"
#include "document/Standing.h"

namespace document {

class Descent {
 public:
  /// Nothing that belongs to the same whole carries it.
  Descent(Standing& standing, const Version& version, const Node& part,
          const std::vector<const Node*>& whole);

  const Height& end() const { return end_; }
  /// What carries the part as surely as its carrier does.
  const std::vector<const Node*>& alsoOn() const { return highestTops_.shapes; }

 private:
  /// What ends as high below the part, and so may carry it together.
  struct Tops {
    double level = -HUGE_VAL;
    geometry::Box around{};
    std::vector<const Node*> shapes{};
    /// From where on the part would reach into these.
    double least = HUGE_VAL;
    /// With which sides of the part posts are in line.
    unsigned sides = 0;

    bool areAt(double high) const { return std::abs(high - level) <= touching; }
  };

  static Tops& topsAt(std::vector<Tops>& all, double level);
  /// Whether all is known to stand or hang on it that lies before it.
  bool isGround(const Node& sheet) const;
  /// Each tells whether nothing else can carry the part any more.
  bool endsOnSheet(const Node& sheet);
  bool endsOnSlope(const Node& sheet);
  bool endsOnBody(const Node& shape);
  /// Holes lead into a body, and pistons into its bore.
  bool endsIn(const Node& shape);
  /// The near side of a housing doesn't stand on the shaft for which it has room, nor does a wheel
  /// or a clamp.
  bool liesAbout(const Node& shape);
  /// The tubes of a frame lie on the hubs where they end, and not on the wheel that is seen below
  /// their middle.
  bool endsOnHub(const Node& shape);
  void meet(const Node& shape);
  void meet(const BuiltBody::Block& under, const BuiltBody::Block& own, const Node& shape);
  /// Nothing stands on a hole, whichever side of its plate that is in, and no outline without a
  /// fill on a block beyond which it reaches.
  bool mayCarry(const Node& shape, const BuiltBody::Block& block);
  /// Takes what the part touches there for its carrier, unless another one reaches as high.
  void settle(const Node& shape, double level, bool isOnTop, bool isSure);
  /// Whether it surely stands on all that ends as high. It does so as if these were one: a machine
  /// on its feet, also where each of them juts out, and a brick on two others. So does what hangs
  /// beside them, as a tractor between its wheels.
  bool isHeldBy(const Tops& all, bool isBeside);
  /// Whether it lies between posts, or these lead through it, and not before them: both its ends
  /// are in line with them where it is as high. Of a leg one corner is enough, if it stands there
  /// on what carries its shelf.
  bool liesBetweenPosts();
  /// How high the part stands on what carries another one, be it by way of others, as a bolt on its
  /// washer. None where that is lower than `least`.
  std::optional<double> commonLevel(const Node& shape, double least);
  /// Whether the part lies as a lid on what carries another one: it covers the top of that, and
  /// isn't much larger.
  bool isLidBelow(const Node& shape);
  /// Whether the part stands behind another one, on what carries both, as a column does behind the
  /// bolts of its base plate. On these alone, and on others as high, it would tip over.
  bool standsBehind(const Node& shape, const geometry::Box& top, const BuiltBody::Touch& touch);
  /// What the part was taken to stand behind carries it after all where it would end in that.
  void lieOnWhatIsInTheWay();
  /// Whether the part lies wholly on a sheet without any thickness.
  bool isOn(const Node& sheet) const;
  /// Whether sides were drawn that lead down from its edges. Nobody knows how high such a box is.
  bool isTopOfBox() const;

  Standing& standing_;
  const Version& version_;
  const Node& part_;
  const BuiltBody& own_;
  bool isFloor_;
  /// Without a fill nobody sees whether it was drawn last: it lies on what was pulled up only if
  /// that holds all of it.
  bool isOutline_;
  bool isTube_;
  Height end_;
  /// The highest of all on which it can stand.
  Tops highestTops_;
  /// The same for what it touches beside it.
  Tops highestSides_;
  /// Those that carry it once its middle lies between them.
  std::vector<Tops> supports_;
  /// Those between which it would lie.
  std::vector<Tops> posts_;
  /// What the part only touches beside it has to reach higher.
  double highest_ = 0;
};

}  // namespace document
