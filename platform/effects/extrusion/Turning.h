// Bodies that are turned in space: their control is shown as it lies there, by a bend of its own.
#pragma once

#include <array>

#include "document/operations/Bending.h"
#include "document/operations/Effects.h"
#include "effects/base/Looks.h"
#include "geometry/Extrusion.h"

namespace effects {

/// A rotation: the vector part of a unit quaternion whose scalar part is not negative.
struct Turn {
  double x = 0, y = 0, z = 0;

  friend bool operator==(const Turn&, const Turn&) = default;

  /// In degrees, about the axes of the page one after the other.
  static Turn about(double x, double y, double z);
  std::array<double, 3> degrees() const;
  /// The least further turn after which the shape looks this way.
  Turn lookingTo(geometry::Vector3 way) const;
  std::array<geometry::Vector3, 3> rows() const;
  bool isNone() const { return x == 0 && y == 0 && z == 0; }
};
Turn bounded(Turn turn);

struct Turning {
  Turn turn;
  /// On the page.
  Point centre;
  /// Its height above the centre.
  double eye = 0;

  friend bool operator==(const Turning&, const Turning&) = default;
};

template <class Record, class Visit>
requires std::is_same_v<std::remove_const_t<Record>, Turning>
void visitFields(Record& r, Visit visit) {
  visit(1, r.turn.x);
  visit(2, r.turn.y);
  visit(3, r.turn.z);
  visit(4, r.centre.x);
  visit(5, r.centre.y);
  visit(6, r.eye);
}
Turning bounded(Turning turning);

class TurningEffect final
    : public document::EffectOf<Turning, document::turnedWithBody, document::BendEffect> {
 public:
  using EffectOf::EffectOf;
  geometry::Path bend(const geometry::Path& path, double tolerance) const override;
};

/// The shape of a control before it was turned, measured from the centre.
struct TurnedShape {
  geometry::Path outlines;
  /// What its fills cover of that.
  std::vector<FilledArea> fills;
  /// With the turn and the eye.
  geometry::Extrusion body;
  /// From the centre to where it is shown.
  Matrix toPage;
};

bool isTurned(const document::Version& version, const document::Node& control);
/// None for what lies flat, and for what was bent again since.
std::optional<TurnedShape> turnedShape(const document::Version& version,
                                       const document::Node& control);
/// Turns a control, or lays it flat. Seen from very far, its sides run side by side.
void turnControl(document::Draft& draft, document::NodeId control, const Turn& turn, bool isFar,
                 double tolerance);

}  // namespace effects
