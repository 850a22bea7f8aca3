// The numeric box: a field for a measured value, in any unit and as a simple sum, with arrows. What
// cannot be taken is explained, and the old value comes back.
#pragma once

#include <string>
#include <vector>

#include "base/Units.h"
#include "windows/CWnd.h"

/// The user has changed the value; after steps: has let the arrow go.
constexpr int NBN_CHANGE = 15;
/// One step by an arrow, a key or the wheel, to follow while it is held.
constexpr int NBN_STEP = 16;
/// The user has chosen another unit in the box's menu.
constexpr int NBN_UNIT = 18;
/// The user typed something. The value is still the old one.
constexpr int NBN_TYPE = 19;
constexpr int NBN_KILLFOCUS = 20;

/// What a numeric box takes and how it shows it. Lengths are in document units.
struct NumberFormat {
  units::Range range = {};
  Unit unit = Unit::plain;
  /// For pixels.
  Resolution resolution = {};
  /// 0: what fits the unit.
  double increment = 0;
  units::Format text = {};
  /// The box shows the value times this: 100 for per cent of 1.
  double scale = 1;
  /// Steps over one end come in at the other, as with angles.
  bool wraps = false;
  /// The units to choose from in the box's menu; none for no choice.
  std::vector<Unit> units = {};

  friend bool operator==(const NumberFormat&, const NumberFormat&) = default;
};

class WNumbox : public CWnd {
 public:
  void Initialize(NumberFormat format, double value);
  const NumberFormat& format() const;
  /// Changes how the value is shown and what is taken; a value out of the new range moves to its
  /// end.
  void SetFormat(NumberFormat format);
  void SetUnit(Unit unit);
  void SetRange(units::Range range);

  /// Moved into the range. The dialog hears nothing.
  void SetValue(double value);
  /// With what the user has typed, when it can be taken.
  double GetValue();

  /// Shows nothing, because the selected objects differ; until a value is set or entered.
  void SetAmbiguous();
  bool IsAmbiguous() const;

  /// Why the last text was not taken, as long as the user has done nothing else since.
  std::string refusal() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
