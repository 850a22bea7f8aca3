/*
 * Stores a duotone, or a single ink of one, as bytes and reads it back. Parts walks through the
 * bytes and remembers the first shortage, so the readers can take everything in order and ask just
 * once at the end whether it was all there. Curves are written twice, first with their length and
 * ink in percent, then with exact amounts; the second pass has no lengths and relies on those of
 * the first. The order of writing in toBytes must therefore match that of reading.
 */
#include "raster/DuotoneFile.h"

#include <algorithm>
#include <optional>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "colour/Conversion.h"
#include "names/texts/bitmap-effects.h"

namespace raster {

namespace {

using colour::Colour;
using colour::Model;

// The number of handles is stored in a single byte.
constexpr std::size_t mostHandles = 255;

/// The others have more components than there is room for, or an ink that only this program knows.
bool hasRoomFor(Model model) {
  constexpr Model models[] = {
      Model::none,         Model::spot,        Model::cmyk, Model::cmyk255,    Model::cmy,
      Model::rgb,          Model::hsb,         Model::hls,  Model::grey,       Model::blackWhite,
      Model::yiq,          Model::lab255,      Model::xyz,  Model::tintedSpot, Model::finePrint,
      Model::fixedPalette, Model::registration};
  return std::ranges::find(models, model) != std::end(models);
}

/// How many bytes each component takes; red, green and blue stand the other way round.
std::array<int, 4> widthsOf(Model model) {
  switch (model) {
    case Model::hsb:
    case Model::hls:
      return {2, 1, 1, 0};
    case Model::spot:
    case Model::tintedSpot:
    case Model::fixedPalette:
      return {2, 2, 0, 0};
    default:
      return {1, 1, 1, 1};
  }
}

// Takes the colour by value, since it may be converted and its red and blue swapped before
// writing.
void append(std::string& bytes, Colour colour) {
  if (!hasRoomFor(colour.model())) {
    colour = colour::Conversion::plain()->convert(colour, Model::cmyk255);
  }
  appendNumber(bytes, static_cast<std::uint16_t>(colour.model()));
  appendNumber(bytes, colour.palette());
  appendNumber(bytes, std::uint32_t(0));
  if (colour.model() == Model::rgb) colour = {Model::rgb, {colour[2], colour[1], colour[0], 0}};
  const auto widths = widthsOf(colour.model());
  for (std::size_t i = 0; i < widths.size(); ++i) {
    if (widths[i] == 1) appendNumber(bytes, static_cast<std::uint8_t>(colour[i]));
    if (widths[i] == 2) appendNumber(bytes, static_cast<std::uint16_t>(colour[i]));
  }
}

/// Takes a file apart. Once something is missing, all that follows is too.
class Parts {
 public:
  explicit Parts(std::string_view bytes) : bytes_(bytes) {}

  bool isAtEnd() const { return at_ == bytes_.size(); }
  bool isBroken() const { return isBroken_; }

  template <class Number>
  Number next() {
    // The position moves only after this check, so the subtraction can't fall below zero. Once
    // broken, it stays put and every number is 0.
    if (bytes_.size() - at_ < sizeof(Number)) isBroken_ = true;
    if (isBroken_) return 0;
    at_ += sizeof(Number);
    return numberAt<Number>(bytes_, at_ - sizeof(Number));
  }

  // A colour takes 12 bytes: 2 for the model, 2 for the palette, 4 passed over and 4 for the
  // components.
  Colour colour() {
    const auto model = static_cast<Model>(next<std::uint16_t>());
    const auto palette = next<std::uint16_t>();
    next<std::uint32_t>();
    std::array<std::int32_t, 4> components{};
    const auto widths = widthsOf(model);
    for (std::size_t i = 0; i < widths.size(); ++i) {
      if (widths[i] == 1) components[i] = next<std::uint8_t>();
      if (widths[i] == 2) components[i] = next<std::uint16_t>();
    }
    if (model == Model::rgb) return Colour::rgb(components[2], components[1], components[0]);
    if (model == Model::fixedPalette || model == Model::spot || model == Model::tintedSpot) {
      return Colour::ofPalette(palette, components[0], components[1]);
    }
    return {model, components, palette};
  }

  /// The amount of ink stands there in percent, or from 0 to 255.
  void handles(std::vector<Duotone::Handle>& handles, bool isPercent) {
    // Overwrites the handles that are there; their number must be set before. In percent, 50
    // becomes (50 * 255 + 50) / 100 = 128.
    for (Duotone::Handle& handle : handles) {
      handle.darkness = next<std::int16_t>();
      const int ink = next<std::int16_t>();
      handle.ink = std::clamp(isPercent ? (ink * 255 + 50) / 100 : ink, 0, 255);
    }
  }

  void ink(Duotone::Ink& ink) {
    ink.colour = colour();
    ink.curve.assign(next<std::uint8_t>(), {});
    // A curve needs both its ends, and isSound looks at the first and last handle without asking
    // whether there are any.
    if (ink.curve.size() < 2) isBroken_ = true;
    handles(ink.curve, true);
  }

 private:
  std::string_view bytes_;
  std::size_t at_ = 0;
  bool isBroken_ = false;
};

// Since darkness must rise from handle to handle, checking the two ends bounds all those between.
// Must not be called with an empty curve.
bool isSound(const Duotone::Ink& ink) {
  const auto& curve = ink.curve;
  return curve.front().darkness >= 0 && curve.back().darkness <= 255 &&
         std::ranges::adjacent_find(curve, std::greater_equal(), &Duotone::Handle::darkness) ==
             curve.end() &&
         hasRoomFor(ink.colour.model());
}

Result damaged() {
  return Result::failure(texts::bitmapNoDuotone);
}

// Both passes over a curve use this number, so that they agree on how many handles there are.
std::size_t handlesOf(const Duotone::Ink& ink) {
  return std::min(ink.curve.size(), mostHandles);
}

void appendCoarse(std::string& bytes, const Duotone::Ink& ink) {
  append(bytes, ink.colour);
  appendNumber(bytes, static_cast<std::uint8_t>(handlesOf(ink)));
  for (std::size_t i = 0; i < handlesOf(ink); ++i) {
    appendNumber(bytes, static_cast<std::int16_t>(ink.curve[i].darkness));
    // Percent are too coarse to restore each amount: 129 is written as 51, which reads back as
    // 130. The exact pass repairs that.
    appendNumber(bytes, static_cast<std::int16_t>((ink.curve[i].ink * 100 + 127) / 255));
  }
}

void appendExact(std::string& bytes, const Duotone::Ink& ink) {
  for (std::size_t i = 0; i < handlesOf(ink); ++i) {
    appendNumber(bytes, static_cast<std::int16_t>(ink.curve[i].darkness));
    appendNumber(bytes, static_cast<std::int16_t>(ink.curve[i].ink));
  }
}

}  // namespace

// The bytes don't say whether overprints are used, so that is taken over from `before`.
Outcome<Duotone> readDuotone(std::string_view bytes, const Duotone& before) {
  Parts parts(bytes);
  Duotone duotone;
  duotone.usesOverprints = before.usesOverprints;
  for (auto& inks : duotone.overprints) {
    // Capped while still unsigned, so a huge number can't turn negative as an int.
    for (int& ink : inks) ink = static_cast<int>(std::min(parts.next<std::uint32_t>(), 4u * 255));
  }
  duotone.inkCount = parts.next<std::uint8_t>();
  for (Duotone::Ink& ink : duotone.inks) parts.ink(ink);
  // Old files end here.
  if (!parts.isAtEnd()) {
    for (Duotone::Ink& ink : duotone.inks) parts.handles(ink.curve, false);
  }
  // The order matters: a broken file may leave empty curves, which isSound can't take. All four
  // inks must be sound, even those beyond the count.
  if (parts.isBroken() || duotone.inkCount < 1 || duotone.inkCount > 4 ||
      !std::ranges::all_of(duotone.inks, &isSound)) {
    return damaged();
  }
  return duotone;
}

std::string toBytes(const Duotone& duotone) {
  std::string bytes;
  for (const auto& inks : duotone.overprints) {
    for (const int ink : inks) appendNumber(bytes, static_cast<std::uint32_t>(ink));
  }
  appendNumber(bytes, static_cast<std::uint8_t>(duotone.inkCount));
  // All four inks are written whatever the count, as the reader expects four.
  for (const Duotone::Ink& ink : duotone.inks) appendCoarse(bytes, ink);
  for (const Duotone::Ink& ink : duotone.inks) appendExact(bytes, ink);
  return bytes;
}

// Like an ink within a duotone, but its exact handles follow at once; they may be absent, and then
// the percentages stand.
Outcome<Duotone::Ink> readInk(std::string_view bytes) {
  Parts parts(bytes);
  Duotone::Ink ink;
  parts.ink(ink);
  if (!parts.isAtEnd()) parts.handles(ink.curve, false);
  if (parts.isBroken() || !isSound(ink)) return damaged();
  return ink;
}

std::string toBytes(const Duotone::Ink& ink) {
  std::string bytes;
  appendCoarse(bytes, ink);
  appendExact(bytes, ink);
  return bytes;
}

}  // namespace raster
