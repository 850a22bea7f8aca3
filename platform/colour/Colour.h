// One colour in any colour model: the value that fills, outlines, text and palettes hold.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace colour {

/// The numbers stand in files and macros and never change.
///
/// Components, in this order:
///   cmyk          cyan, magenta, yellow, black in percent
///   cmyk255       the same from 0 to 255 (finePrint is a second number for it)
///   cmy, rgb      from 0 to 255
///   hsb           hue in degrees, saturation and brightness from 0 to 255
///   hls           hue in degrees, lightness and saturation from 0 to 255
///   blackWhite    0 is black, anything else white
///   grey          from 0 (black) to 255 (white)
///   yiq           luminance, I and Q from 0 to 255; I and Q are neutral at 128
///   lab           L from 0 to 100, a and b from -128 to 127
///   lab255        L, a and b from 0 to 255; a and b are neutral at 128
///   paletteIndex  place in the palette of an image
///   xyz           X, Y, Z from 0 to 255, where Y of white is 255
///   registration  all inks at 100
///   rgb16         from 0 to 65535
///   ink           (an ink that is known by its name), spot, tintedSpot and fixedPalette (colours
///   of
///                 delivered palettes): number of the colour in its palette, tint in percent
enum class Model : std::uint16_t {
  none = 0,
  spot = 1,
  cmyk = 2,
  cmyk255 = 3,
  cmy = 4,
  rgb = 5,
  hsb = 6,
  hls = 7,
  blackWhite = 8,
  grey = 9,
  yiq = 11,
  lab = 12,
  paletteIndex = 13,
  tintedSpot = 14,
  finePrint = 17,
  lab255 = 18,
  xyz = 19,
  registration = 20,
  ink = 22,
  rgb16 = 23,
  fixedPalette = 25,
};

/// The palette numbers that a colour may bear beside those of the delivered palettes.
constexpr std::uint16_t noPalette = 5;
constexpr std::uint16_t userPalette = 16;

struct Ink;

/// Small and copied freely. Whether two colours look alike is another question than whether they
/// are equal: see Conversion.
class Colour {
 public:
  /// No colour at all.
  constexpr Colour() = default;
  constexpr Colour(Model model, std::array<std::int32_t, 4> components,
                   std::uint16_t palette = noPalette)
      : model_(model), palette_(palette), components_(components) {}

  static constexpr Colour rgb(int red, int green, int blue) {
    return {Model::rgb, {red, green, blue, 0}};
  }
  static constexpr Colour cmyk(int cyan, int magenta, int yellow, int black) {
    return {Model::cmyk, {cyan, magenta, yellow, black}};
  }
  static constexpr Colour grey(int level) { return {Model::grey, {level, 0, 0, 0}}; }
  static constexpr Colour registration() { return {Model::registration, {100, 100, 100, 100}}; }
  static constexpr Colour black() { return cmyk(0, 0, 0, 100); }
  static constexpr Colour white() { return cmyk(0, 0, 0, 0); }

  /// A colour of a delivered palette whose colours are kept by number (see modelKeptByNumber).
  static Colour ofPalette(int palette, int number, int tint = 100);

  /// An ink known by its name; `look` says how it appears at full strength, in a process model.
  static Colour ofInk(std::string_view name, const Colour& look, int tint = 100);

  constexpr Model model() const { return model_; }
  constexpr std::uint16_t palette() const { return palette_; }
  constexpr int operator[](std::size_t i) const { return components_[i]; }
  constexpr bool isNone() const { return model_ == Model::none; }

  constexpr Colour with(std::size_t component, int value) const {
    Colour changed = *this;
    changed.components_[component] = value;
    return changed;
  }
  /// The same colour as a member of a palette.
  constexpr Colour inPalette(std::uint16_t palette) const {
    Colour changed = *this;
    changed.palette_ = palette;
    return changed;
  }

  /// Printed with an ink of its own instead of the process inks.
  constexpr bool isSpot() const {
    return model_ == Model::spot || model_ == Model::tintedSpot || model_ == Model::fixedPalette ||
           model_ == Model::ink;
  }
  constexpr bool isCmyk() const {
    return model_ == Model::cmyk || model_ == Model::cmyk255 || model_ == Model::finePrint;
  }

  /// Strength of a spot colour in percent; 100 for all others.
  constexpr int tint() const { return isSpot() ? components_[1] : 100; }
  constexpr Colour withTint(int tint) const { return isSpot() ? with(1, tint) : *this; }

  /// The ink of a spot colour: null for other models, and for numbers that no palette knows.
  const Ink* ink() const;

  friend constexpr bool operator==(const Colour&, const Colour&) = default;
  std::size_t hash() const;

 private:
  Model model_ = Model::none;
  std::uint16_t palette_ = noPalette;
  std::array<std::int32_t, 4> components_{};
  const Ink* ink_ = nullptr;
};

/// An ink lives as long as the program; two inks of the same name and look are one and the same.
struct Ink {
  std::string name;
  Colour look;
};

/// The model in which colours of a delivered palette are kept by number and tint; none for palettes
/// whose colours are copied by value.
Model modelKeptByNumber(int palette);

}  // namespace colour

template <>
struct std::hash<colour::Colour> {
  std::size_t operator()(const colour::Colour& colour) const noexcept { return colour.hash(); }
};
