#include "display/Merge.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace display {
namespace {

using fills::MergeMode;
using Rgb = std::array<double, 3>;

double blended(double front, double back, MergeMode mode) {
  switch (mode) {
    case MergeMode::multiply:
      return front * back;
    case MergeMode::screen:
      return front + back - front * back;
    case MergeMode::overlay:
      return blended(back, front, MergeMode::hardLight);
    case MergeMode::darken:
      return std::min(front, back);
    case MergeMode::lighten:
      return std::max(front, back);
    case MergeMode::dodge:
      if (back == 0) return 0;
      return front >= 1 ? 1 : std::min(1.0, back / (1 - front));
    case MergeMode::burn:
      if (back >= 1) return 1;
      return front <= 0 ? 0 : 1 - std::min(1.0, (1 - back) / front);
    case MergeMode::hardLight:
      return front <= 0.5 ? 2 * front * back : 1 - 2 * (1 - front) * (1 - back);
    case MergeMode::softLight: {
      if (front <= 0.5) return back - (1 - 2 * front) * back * (1 - back);
      const double bright = back <= 0.25 ? ((16 * back - 12) * back + 4) * back : std::sqrt(back);
      return back + (2 * front - 1) * (bright - back);
    }
    case MergeMode::difference:
      return std::abs(front - back);
    case MergeMode::exclusion:
      return front + back - 2 * front * back;
    default:
      return front;
  }
}

double luminosity(const Rgb& c) {
  return 0.3 * c[0] + 0.59 * c[1] + 0.11 * c[2];
}
double saturation(const Rgb& c) {
  return std::max({c[0], c[1], c[2]}) - std::min({c[0], c[1], c[2]});
}

/// The colour made lighter or darker, and brought back into range without a change of hue.
Rgb withLuminosity(Rgb c, double wanted) {
  const double lift = wanted - luminosity(c);
  for (double& v : c) v += lift;
  const double least = std::min({c[0], c[1], c[2]});
  const double most = std::max({c[0], c[1], c[2]});
  for (double& v : c) {
    if (least < 0) v = wanted + (v - wanted) * wanted / (wanted - least);
    if (most > 1) v = wanted + (v - wanted) * (1 - wanted) / (most - wanted);
  }
  return c;
}

Rgb withSaturation(Rgb c, double wanted) {
  const double least = std::min({c[0], c[1], c[2]});
  const double range = saturation(c);
  for (double& v : c) v = range > 0 ? (v - least) * wanted / range : 0;
  return c;
}

Rgb blended(const Rgb& front, const Rgb& back, MergeMode mode) {
  switch (mode) {
    case MergeMode::hue:
      return withLuminosity(withSaturation(front, saturation(back)), luminosity(back));
    case MergeMode::saturation:
      return withLuminosity(withSaturation(back, saturation(front)), luminosity(back));
    case MergeMode::colour:
      return withLuminosity(front, luminosity(back));
    case MergeMode::luminosity:
      return withLuminosity(back, luminosity(front));
    default:
      return {blended(front[0], back[0], mode), blended(front[1], back[1], mode),
              blended(front[2], back[2], mode)};
  }
}

/// The colour without its alpha.
Rgb colourOf(Pixel p) {
  const double alpha = std::max(alphaOf(p), 1u);
  return {(p >> 16 & 255) / alpha, (p >> 8 & 255) / alpha, (p & 255) / alpha};
}

}  // namespace

Pixel merged(Pixel front, Pixel back, MergeMode mode) {
  if (mode == MergeMode::normal || alphaOf(back) == 0 || alphaOf(front) == 0) return front;
  const double frontAlpha = alphaOf(front) / 255.0;
  const double backAlpha = alphaOf(back) / 255.0;
  const Rgb a = colourOf(front);
  const Rgb both = blended(a, colourOf(back), mode);
  const auto part = [&](int i) {
    const double v = frontAlpha * ((1 - backAlpha) * a[i] + backAlpha * both[i]);
    return std::min(static_cast<Pixel>(std::clamp(v, 0.0, 1.0) * 255 + 0.5), alphaOf(front));
  };
  return alphaOf(front) << 24 | part(0) << 16 | part(1) << 8 | part(2);
}

}  // namespace display
