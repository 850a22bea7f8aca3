// How the finished picture of a drawing reaches the screen: through its profile, and if wished as
// it would come out of a press or a printer.
#pragma once

#include <memory>

#include "colour/Conversion.h"

namespace colour {

struct ScreenSetup {
  ProfilePtr screen;  ///< sRGB where there is none
  /// The press or printer that is shown; null for the plain screen.
  ProfilePtr proof;
  /// Marks what cannot be printed; no colour for not at all.
  Colour warning;
  /// How much of the warning colour is seen, from 0 to 255.
  int warningStrength = 255;
};

/// For rows of painted pixels (0xAARRGGBB, opaque), in place. Null where they go to the screen as
/// they are.
std::shared_ptr<const PixelConversion> screenConversion(const WorkingSpace& space,
                                                        const ScreenSetup& setup);

}  // namespace colour
