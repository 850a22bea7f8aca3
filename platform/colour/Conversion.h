// Conversion of colours and of rows of pixels between models, with or without profiles.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

#include "base/Result.h"
#include "colour/Colour.h"
#include "colour/PixelConversion.h"
#include "colour/Profile.h"

namespace colour {

/// The numbers are those of profiles.
enum class Intent { perceptual = 0, relative = 1, saturation = 2, absolute = 3 };

struct Rgb {
  std::uint8_t red = 0;
  std::uint8_t green = 0;
  std::uint8_t blue = 0;

  friend constexpr bool operator==(const Rgb&, const Rgb&) = default;
};

/// What the numbers of the drawing's colours mean.
struct WorkingSpace {
  ProfilePtr rgb;   ///< sRGB where there is none
  ProfilePtr cmyk;  ///< plain formulas where there is none: black is 0, 0, 0 and cyan 0, 255, 255
  Intent intent = Intent::relative;
  bool matchesBlack = true;

  friend bool operator==(const WorkingSpace&, const WorkingSpace&) = default;
};

/// Whether two colours are one and the same, however it is written down: percent and the finer
/// steps of inks and of Lab are alike, and so is the palette that a colour was taken from.
bool isSame(const Colour& a, const Colour& b);

/// Never changes once made; any number of threads may use it.
class Conversion {
 public:
  /// Fails where a profile cannot be used in both directions.
  static Outcome<std::shared_ptr<const Conversion>> make(const WorkingSpace& space);
  /// sRGB and plain formulas.
  static const std::shared_ptr<const Conversion>& plain();

  ~Conversion();

  /// No colour where there is no way: into a spot model, or out of an unknown palette.
  Colour convert(const Colour& colour, Model model) const;

  /// How a colour looks, in the drawing's RGB; black for no colour.
  Rgb rgb(const Colour& colour) const;

  /// Whether two colours look alike, whatever they are made of.
  bool looksSame(const Colour& a, const Colour& b) const { return rgb(a) == rgb(b); }

  /// How far apart two colours look; 1 can just be seen.
  double distance(const Colour& a, const Colour& b) const;

  /// Between `a` (0) and `b` (100): in CMYK where both are, else in RGB.
  Colour mix(const Colour& a, const Colour& b, double percent) const;

  /// Rows of pixels. `embedded` is the profile of the picture that they come from; it is left out
  /// of account where it doesn't fit the pixels.
  std::shared_ptr<const PixelConversion> pixels(PixelFormat from, PixelFormat to,
                                                const ProfilePtr& embedded = {}) const;

  const WorkingSpace& space() const;

 private:
  struct Inside;
  explicit Conversion(std::unique_ptr<Inside> inside);
  std::unique_ptr<Inside> inside_;
};

}  // namespace colour
