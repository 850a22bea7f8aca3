// A pen on a tablet: how hard it is pressed, how it leans, and which end is down. It moves the
// mouse pointer beside that, so that whoever does not ask for it need not know it.
#pragma once

#include <cstdint>

struct PenOrientation {
  /// In tenths of a degree: the way in which it leans, clockwise from the top of the tablet, and
  /// how steeply it stands.
  std::int32_t azimuth = 0;
  std::int32_t altitude = 900;
};

/// There is one pen, whatever the number of these.
class WPenTab {
 public:
  static constexpr std::uint32_t hardest = 10'000;

  /// Whether the pen is near the tablet, and is listened to.
  bool IsInUse() const;
  /// From 0 to `hardest`.
  std::uint32_t GetNormPressure() const;
  PenOrientation GetNormOrientation() const;
  /// The eraser points down.
  bool IsInverted() const;
  void Enable(bool on);
};

struct PenReport {
  bool isNear = false;
  double pressure = 0;
  /// How far the pen leans to the right and towards the user, in degrees.
  double tiltX = 0;
  double tiltY = 0;
  bool isInverted = false;
};

namespace native {
/// For the window system, and for tests.
void reportPen(const PenReport& report);
}  // namespace native
