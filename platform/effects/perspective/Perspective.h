// Shows objects as if they lay on a plane that runs away from the eye.
#pragma once

#include <array>

#include "base/Each.h"
#include "document/Operation.h"
#include "document/operations/Bending.h"

namespace effects {

struct Perspective {
  /// A vanishing point beyond this distance counts as none: its sides run side by side.
  static constexpr double farthest = 254'000'000;

  /// Of the objects before.
  Rect box{0, 0, 0, 0};
  /// Where its corners lie, from the bottom left one clockwise.
  std::array<Point, 4> corners{};

  friend bool operator==(const Perspective&, const Perspective&) = default;

  static Perspective of(const Rect& box);
  /// Seen with these vanishing points: where its upright sides meet, and its level ones. The corner
  /// that is farthest from them stays. The box itself when no plane looks so.
  static Perspective towards(const Rect& box, std::optional<RealPoint> upright,
                             std::optional<RealPoint> level);
  /// Whether there is a plane that looks so.
  bool isPossible() const;
  /// Where the upright sides meet (0), and the level ones (1).
  std::optional<RealPoint> vanishingPoint(int direction) const;
  /// Moves a vanishing point: the corners of the side that lies nearer to it follow.
  Perspective withVanishingPoint(int direction, RealPoint point) const;
  /// The same form around another box.
  Perspective fitted(const Rect& other) const;
};

template <class Record, class Visit>
requires std::is_same_v<std::remove_const_t<Record>, Perspective>
void visitFields(Record& r, Visit visit) {
  visit(1, r.box.left);
  visit(2, r.box.top);
  visit(3, r.box.right);
  visit(4, r.box.bottom);
  std::uint32_t field = 5;
  for (auto& corner : r.corners) {
    visit(field++, corner.x);
    visit(field++, corner.y);
  }
}
Perspective bounded(Perspective perspective);
/// Another form comes around the perspective's own box.
void takeOver(Perspective& own, const Perspective& shown, const Perspective& wanted);

class PerspectiveEffect final
    : public document::EffectOf<Perspective, document::EffectKind::perspective,
                                document::BendEffect> {
 public:
  using EffectOf::EffectOf;
  geometry::Path bend(const geometry::Path& path, double tolerance) const override;
};

/// Of an object, or of the first one in a group.
std::optional<Perspective> perspectiveOf(const document::Version& version,
                                         const document::Node& node);

}  // namespace effects

struct IDrawPerspectiveData {
  static constexpr IID iid = "{FB1BC649-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::perspective};
  Each<effects::Perspective> each = Each<effects::Perspective>();
  /// Another one on top of the last, for all: a frame around them that changes nothing yet.
  bool isNew = false;
  double tolerance = 0;
};

Result LogPerspectiveAdd(const document::Subject& objects);
Result LogPerspectiveEdit(const document::Subject& objects, const Each<effects::Perspective>& each,
                          double tolerance = 0);
Result LogPerspectiveClear(const document::Subject& objects);

/// Makes the effect known. Once, before any drawing is read.
void InitializePerspectiveEffect();
