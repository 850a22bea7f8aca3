// Pushes and pulls the nodes of an outline, makes it a zigzag, or twists it.
#pragma once

#include "base/Each.h"
#include "document/Operation.h"
#include "document/operations/Bending.h"

namespace effects {

struct Distortion {
  /// The numbers stand in files and macros.
  enum class Kind : std::uint8_t { none, push, zigzag, twist };

  Kind kind = Kind::push;
  /// On the page.
  Point centre;
  /// How far the objects reach from it.
  std::int32_t radius = 0;
  /// Of a push from -200 to 200, the height of a zigzag from 0 to 100.
  std::int32_t amplitude = 0;
  /// Of a zigzag, from 0 to 100.
  std::int32_t frequency = 50;
  bool isRandom = false;
  bool isSmooth = false;
  /// The teeth shrink with the distance from the centre.
  bool isLocal = false;
  std::int32_t seed = 1;
  /// Of a twist, up to ten turns either way.
  std::int64_t angle = 0;

  /// What its kind goes by: degrees of a twist, else the amplitude.
  double strength() const;
  void setStrength(double value);

  friend bool operator==(const Distortion&, const Distortion&) = default;
  friend constexpr Kind lastValue(Kind) { return Kind::twist; }
};

template <class Record, class Visit>
requires std::is_same_v<std::remove_const_t<Record>, Distortion>
void visitFields(Record& r, Visit visit) {
  visit(1, r.kind);
  visit(2, r.centre.x);
  visit(3, r.centre.y);
  visit(4, r.radius);
  visit(5, r.amplitude);
  visit(6, r.frequency);
  visit(7, r.isRandom);
  visit(8, r.isSmooth);
  visit(9, r.isLocal);
  visit(10, r.seed);
  visit(11, r.angle);
}
Distortion bounded(Distortion distortion);
/// The radius of a distortion that is to reach the whole box.
std::int32_t reachFrom(Point centre, const Rect& box);

class DistortionEffect final
    : public document::EffectOf<Distortion, document::EffectKind::distortion,
                                document::BendEffect> {
 public:
  using EffectOf::EffectOf;
  geometry::Path bend(const geometry::Path& path, double tolerance) const override;
};

/// The last one of an object, or of the first one in a group.
std::optional<Distortion> distortionOf(const document::Version& version,
                                       const document::Node& node);

}  // namespace effects

/// As a radius: as far as the objects reach from the centre.
constexpr std::int32_t reachOfObjects = -1;

struct IDrawDistortionData {
  static constexpr IID iid = "{FB1BC672-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::distortion};
  Each<effects::Distortion> each = Each<effects::Distortion>();
  /// Another one on top of the last, alike for all. Without a radius, its centre is that of the
  /// objects, and it reaches as far as they do.
  bool isNew = false;
  double tolerance = 0;
  /// From the middle of what it was first laid on to its centre: it lies so in other objects, too,
  /// when it is repeated on these.
  RealPoint beside = {};
  /// Around what it was last laid on, once that was bent.
  Rect made = {};
};

Result LogDistortionAdd(const document::Subject& objects, const effects::Distortion& distortion,
                        double tolerance = 0);
Result LogDistortionEdit(const document::Subject& objects, const Each<effects::Distortion>& each,
                         double tolerance = 0);
Result LogDistortionClear(const document::Subject& objects);

/// Makes the effect known. Once, before any drawing is read.
void InitializeDistortionEffect();
