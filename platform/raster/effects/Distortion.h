// Pictures bent as by water or a lens. Places stand for those of the picture, y downwards, and all
// effects reach as far as the ellipse that fits into it, unless told otherwise.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct Wave {
  int wavelength = 20;  ///< 1 to 100: both in parts of the picture's size
  int amplitude = 10;
  int angle = 0;            ///< of the waves, 0 to 180 degrees
  int crossAmplitude = 10;  ///< of waves at right angles to them
  int hasCrossWave = 0;
  int isComplex = 0;  ///< not as even as plain waves
};
Outcome<ImagePtr> waved(const Image& image, const Wave& wave, const Run& run);

struct Ripple {
  enum Way { diagonal = 0, outwards = 1, around = 2 };
  int waves = 4;       ///< from the centre to the rim
  int amplitude = 60;  ///< 0 to 100
  int damping = 0;     ///< how soon they get smaller: 0 to 100
  int way = outwards;
  int centreX = 50;  ///< in percent of the picture's width and height
  int centreY = 50;
};
Outcome<ImagePtr> rippled(const Image& image, const Ripple& ripple, const Run& run);

struct Swirl {
  int angle = 90;  ///< in degrees, of the centre
  int centreX = 50;
  int centreY = 50;
};
Outcome<ImagePtr> swirled(const Image& image, const Swirl& swirl, const Run& run);

struct Pinch {
  int strength = 50;  ///< -100 pulls in, 100 pushes out
  int centreX = 50;
  int centreY = 50;
};
Outcome<ImagePtr> pinched(const Image& image, const Pinch& pinch, const Run& run);

struct Sphere {
  enum Shape { lyingCylinder = 0, standingCylinder = 1, ball = 2 };
  int strength = -50;  ///< -100 bulges, 100 is hollow
  int shape = ball;
};
Outcome<ImagePtr> onSphere(const Image& image, const Sphere& sphere, const Run& run);

}  // namespace raster::effects
