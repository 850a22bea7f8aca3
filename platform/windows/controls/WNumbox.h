// The numeric box: a field for a measured value, in any unit and as a simple sum, with arrows. What
// cannot be taken is explained, and the old value comes back.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Units.h"
#include "windows/CWnd.h"

/// The user has changed the value; after steps: has let the arrow go.
constexpr int NBN_CHANGE = 15;
/// One step by an arrow, a key or the wheel, to follow while it is held. Not for a drag.
constexpr int NBN_STEP = 16;
/// Steps or a drag have ended; after NBN_CHANGE.
constexpr int NBN_ENDSPIN = 17;
/// The user has chosen another unit in the box's menu.
constexpr int NBN_UNIT = 18;
/// The user typed something. The value is still the old one.
constexpr int NBN_TYPE = 19;
constexpr int NBN_KILLFOCUS = 20;

// How a box behaves; they can be combined.
/// Without a larger field for long sums in the menu.
constexpr unsigned NBS_NOFULLEDITOR = 0x1;
/// The label of the unit shows its full name.
constexpr unsigned NBS_LONGUNITNAME = 0x2;
constexpr unsigned NBS_NOKEYSTEPS = 0x4;
constexpr unsigned NBS_NOUNITMENU = 0x10;
/// What the scale of DlgNumboxSetRangeAndUnits means: the resolution of pixels, or the factor by
/// which the value is shown.
constexpr unsigned NBS_RESOLUTION = 0x20, NBS_SCALED = 0x40;
/// Smaller steps, where the box has no increment of its own.
constexpr unsigned NBS_FINE = 0x100, NBS_FINEST = 0x200;
/// What is being typed does not count until the user has entered it.
constexpr unsigned NBS_DEFERRED = 0x1000;
/// The menu offers a default unit, which the box follows until the user chooses another one.
constexpr unsigned NBS_DEFAULTUNIT = 0x2000;
constexpr unsigned NBS_NOMENU = 0x4000;
constexpr unsigned NBS_NOUNITNAME = 0x8000;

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
  /// False for one that does not exist.
  bool SetUnit(Unit unit);
  /// The box shows this one until the user chooses another. False as for SetUnit.
  bool SetDefaultUnit(Unit unit);
  void SetRange(units::Range range);
  void SetTextLimit(int characters);

  void SetStyle(unsigned style);
  unsigned style() const;
  /// Controls of the same dialog, by their ids; none for 0 and less. They are enabled and shown
  /// with the box.
  struct Companions {
    /// Names the box in messages.
    int caption = 0;
    int unitLabel = 0;
    /// A combo box that offers the units of the format.
    int unitChoice = 0;
  };
  void SetCompanions(Companions companions);
  /// Sees each value in the range that the user enters. It may change it, or refuse it.
  using Validator = std::function<bool(double& value, Unit unit)>;
  void SetValidator(Validator validator);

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
