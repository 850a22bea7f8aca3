#include "raster/effects/Distortion.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "raster/effects/Filters.h"
#include "raster/effects/Sampling.h"

namespace raster::effects {

namespace {

using std::numbers::pi;

double radians(double degrees) {
  return degrees * pi / 180;
}

/// A place relative to a centre, in which the rim of an ellipse is 1 away.
struct Ellipse {
  RealPoint centre;
  RealPoint radius;

  Ellipse(const Image& image, int centreX, int centreY)
      : centre{image.width() * centreX / 100.0, image.height() * centreY / 100.0},
        radius{image.width() / 2.0, image.height() / 2.0} {}

  RealPoint inside(RealPoint place) const {
    return {(place.x - centre.x) / radius.x, (place.y - centre.y) / radius.y};
  }
  RealPoint outside(RealPoint place) const {
    return {place.x * radius.x + centre.x, place.y * radius.y + centre.y};
  }
};

}  // namespace

Outcome<ImagePtr> waved(const Image& image, const Wave& wave, const Run& run) {
  const auto part = [](int value) { return std::clamp(value, 1, 100); };
  const double size = (image.width() + image.height()) / 2.0;
  const double angle = radians(std::clamp(wave.angle, 0, 180));
  const double sine = std::sin(angle), cosine = std::cos(angle);
  const double frequency = 200 * pi / size / part(wave.wavelength);
  const double height = part(wave.amplitude) * size * 0.005;
  const double crossHeight = wave.hasCrossWave ? part(wave.crossAmplitude) * size * 0.005 : 0;
  const auto wavy = [&](double along, double phase) {
    const double turn = frequency * along;
    return wave.isComplex ? std::sin(3 * turn) / 3 + std::sin(turn + phase) : std::sin(turn);
  };
  return bent(image, run, [&](RealPoint place) -> RealPoint {
    const double along = place.y * cosine - place.x * sine;
    const double across = place.y * sine + place.x * cosine;
    const double u = along - wavy(across, -pi / 6) * crossHeight;
    const double v = across - wavy(along, pi / 6) * height;
    return {v * cosine - u * sine, u * cosine + v * sine};
  });
}

Outcome<ImagePtr> rippled(const Image& image, const Ripple& ripple, const Run& run) {
  const double smaller = std::min(image.width(), image.height());
  const RealPoint scale{smaller / image.width(), smaller / image.height()};
  const Ellipse ellipse(image, ripple.centreX, ripple.centreY);
  const double radius = smaller / 2;
  const double amplitude = std::clamp(ripple.amplitude, 0, 100) / 100.0;
  const double damping = std::clamp(ripple.damping, 0, 100) * 0.1;
  const int waves = std::clamp(ripple.waves, 1, 100);
  const auto displacement = [&](double distance) {
    const double part = distance / radius;
    const double height = std::exp(-part * damping) * amplitude;
    if (ripple.way == Ripple::around) {
      return -height * std::cos(2 * pi * part * waves) * pi / 2;
    }
    if (part >= 1) return 0.0;
    // They calm down towards the rim, and neighbouring rings don't overtake each other by much.
    const double calm = std::min(1.0, (1 - part) * waves);
    return -height * calm * std::sin(2 * pi * part * waves) * radius / (4 * waves);
  };
  return bent(image, run, [&](RealPoint place) -> RealPoint {
    const double x = (place.x - ellipse.centre.x) * scale.x;
    const double y = (place.y - ellipse.centre.y) * scale.y;
    const double distance = std::hypot(x, y);
    const double by = displacement(distance);
    if (ripple.way == Ripple::diagonal) return {place.x + by, place.y + by};
    if (ripple.way == Ripple::around) {
      const double sine = std::sin(by), cosine = std::cos(by);
      return {ellipse.centre.x + (x * cosine - y * sine) / scale.x,
              ellipse.centre.y + (x * sine + y * cosine) / scale.y};
    }
    const double nearer = distance > 0 ? 1 - by / distance : 1;
    return {ellipse.centre.x + (place.x - ellipse.centre.x) * nearer,
            ellipse.centre.y + (place.y - ellipse.centre.y) * nearer};
  });
}

Outcome<ImagePtr> swirled(const Image& image, const Swirl& swirl, const Run& run) {
  const Ellipse ellipse(image, swirl.centreX, swirl.centreY);
  const double most = radians(swirl.angle);
  return bent(image, run, [&](RealPoint place) {
    const RealPoint at = ellipse.inside(place);
    const double distance = length(at);
    if (distance >= 1) return place;
    const double angle = (1 - std::sin(distance * pi / 2)) * most;
    const double sine = std::sin(angle), cosine = std::cos(angle);
    return ellipse.outside({cosine * at.x - sine * at.y, cosine * at.y + sine * at.x});
  });
}

Outcome<ImagePtr> pinched(const Image& image, const Pinch& pinch, const Run& run) {
  const Ellipse ellipse(image, pinch.centreX, pinch.centreY);
  const double strength = std::clamp(pinch.strength, -100, 100) / 100.0;
  return bent(image, run, [&](RealPoint place) {
    const RealPoint at = ellipse.inside(place);
    const double distance = length(at);
    if (distance >= 1) return place;
    const double sine = std::sin(distance * pi / 2);
    return ellipse.outside(at * (1 - (1 - sine * sine) * strength));
  });
}

Outcome<ImagePtr> onSphere(const Image& image, const Sphere& sphere, const Run& run) {
  const Ellipse ellipse(image, 50, 50);
  const double strength = std::clamp(sphere.strength, -100, 100) / 100.0;
  // How far from the middle of the flat picture a point of the bent one comes from.
  const auto onCylinder = [&](double distance) {
    return distance - strength * (std::asin(distance) * 2 / pi - distance);
  };
  const auto onBall = [&](double distance) {
    return strength < 0 ? onCylinder(distance)
                        : distance + strength * (std::sin(distance * pi / 2) - distance);
  };
  return bent(image, run, [&](RealPoint place) {
    RealPoint at = ellipse.inside(place);
    const auto bend = [&](double& part) {
      if (std::abs(part) < 1) part = std::copysign(onCylinder(std::abs(part)), part);
    };
    if (sphere.shape == Sphere::lyingCylinder) {
      bend(at.y);
    } else if (sphere.shape == Sphere::standingCylinder) {
      bend(at.x);
    } else if (const double distance = length(at); distance > 0 && distance < 1) {
      at = at * (onBall(distance) / distance);
    }
    return ellipse.outside(at);
  });
}

}  // namespace raster::effects
