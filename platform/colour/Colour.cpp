/*
 * Builds the colours that stand for an ink and finds that ink again. A named ink is entered once
 * in a table shared by the whole program, and its colours point at the entry; a colour of a
 * delivered palette holds its numbers instead and is looked up when asked.
 */
#include "colour/Colour.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <unordered_map>

#include "colour/DeliveredInks.h"

namespace colour {

namespace {

/// Inks are few and are never forgotten, so that a colour can point at one and stay a plain value.
const Ink* shared(std::string_view name, const Colour& look) {
  // Guards the table against threads that fill it together. The inks sit behind unique_ptr, so
  // their addresses survive a rehash.
  static std::mutex mutex;
  static std::unordered_multimap<std::string, std::unique_ptr<const Ink>> inks;
  const std::lock_guard lock(mutex);
  const auto [begin, end] = inks.equal_range(std::string(name));
  for (auto known = begin; known != end; ++known) {
    if (known->second->look == look) return known->second.get();
  }
  auto made = std::make_unique<const Ink>(Ink{std::string(name), look});
  return inks.emplace(name, std::move(made))->second.get();
}

}  // namespace

Model modelKeptByNumber(int palette) {
  constexpr int tinted[] = {12, 24, 33, 34};
  constexpr int fixed[] = {8,  9,  10, 11, 17, 18, 20, 21, 22, 23,
                           26, 27, 28, 29, 30, 31, 32, 35, 36, 37};
  if (palette == 3) return Model::spot;
  if (std::ranges::find(tinted, palette) != std::end(tinted)) return Model::tintedSpot;
  if (std::ranges::find(fixed, palette) != std::end(fixed)) return Model::fixedPalette;
  return Model::none;
}

Colour Colour::ofPalette(int palette, int number, int tint) {
  const Model model = modelKeptByNumber(palette);
  // Palettes that are not kept by number give no colour, which also keeps the cast below in range.
  if (model == Model::none) return {};
  return {model, {number, tint, 0, 0}, static_cast<std::uint16_t>(palette)};
}

Colour Colour::ofInk(std::string_view name, const Colour& look, int tint) {
  Colour colour(Model::ink, {0, tint, 0, 0});
  // An ink cannot look like another ink: what counts is how that one looks.
  const Ink* other = look.ink();
  colour.ink_ = shared(name, other ? other->look : look);
  return colour;
}

const Ink* Colour::ink() const {
  if (!isSpot() || ink_) return ink_;
  return deliveredInk(palette_, components_[0]);
}

std::size_t Colour::hash() const {
  std::uint64_t value = std::uint64_t(model_) << 16 | palette_;
  const auto mix = [&value](std::uint64_t part) {
    value = (value ^ part) * 0x9E3779B97F4A7C15u;
    value ^= value >> 32;
  };
  for (const auto component : components_) mix(static_cast<std::uint32_t>(component));
  // The address can stand for name and look, as equal inks are one object. It may differ from run
  // to run, so hashes must not be stored.
  mix(reinterpret_cast<std::uintptr_t>(ink_));
  return value;
}

}  // namespace colour
