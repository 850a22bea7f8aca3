/*
 * Writes colours as short text and reads them back. toText picks the shape from the model;
 * takeColour reads the leading word and hands the Scanner to takeSpot, takeInk or takeProcess.
 * These use up text even when they fail, so takeColour passes the progress on to its caller just
 * when a colour was found. The forms table serves both directions, so a name changed there makes
 * text written earlier unreadable.
 */
#include "colour/ColourText.h"

#include <charconv>
#include <optional>

#include "base/Text.h"

namespace colour {

namespace {

struct Form {
  std::string_view name;
  Model model;
  std::size_t components;
};

// Names are compared whole, and word takes letters and digits together, so cmyk255 is not mistaken
// for cmyk.
constexpr Form forms[] = {
    {"cmyk", Model::cmyk, 4},
    {"cmyk255", Model::cmyk255, 4},
    {"cmy", Model::cmy, 3},
    {"rgb", Model::rgb, 3},
    {"hsb", Model::hsb, 3},
    {"hls", Model::hls, 3},
    {"bw", Model::blackWhite, 1},
    {"grey", Model::grey, 1},
    {"yiq", Model::yiq, 3},
    {"lab", Model::lab, 3},
    {"place", Model::paletteIndex, 1},
    {"cmykprint", Model::finePrint, 4},
    {"lab255", Model::lab255, 3},
    {"xyz", Model::xyz, 3},
    {"all", Model::registration, 4},
    {"rgb16", Model::rgb16, 3},
};

/// Takes pieces from the beginning of a text; blanks before them don't count.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : rest_(text) {}

  std::string_view rest() const { return rest_; }

  bool take(std::string_view piece) {
    skipBlanks();
    if (!rest_.starts_with(piece)) return false;
    rest_.remove_prefix(piece.size());
    return true;
  }

  std::string_view word() {
    skipBlanks();
    const auto isPart = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); };
    std::size_t length = 0;
    while (length < rest_.size() && isPart(rest_[length])) ++length;
    const std::string_view word = rest_.substr(0, length);
    rest_.remove_prefix(length);
    return word;
  }

  // from_chars accepts a minus but no plus, and a number beyond 32 bits is refused instead of
  // wrapping round.
  std::optional<std::int32_t> number() {
    skipBlanks();
    std::int32_t value = 0;
    const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), value);
    if (error != std::errc()) return std::nullopt;
    rest_.remove_prefix(static_cast<std::size_t>(end - rest_.data()));
    return value;
  }

  // A doubled quotation mark stands for one: what follows the opening mark in "a""b" is read as
  // a"b, and the scanner stops behind the last mark. Without a closing mark there is no result.
  std::optional<std::string> quoted() {
    if (!take("\"")) return std::nullopt;
    std::string text;
    for (std::size_t i = 0; i < rest_.size(); ++i) {
      if (rest_[i] == '"') {
        if (i + 1 == rest_.size() || rest_[i + 1] != '"') {
          rest_.remove_prefix(i + 1);
          return text;
        }
        ++i;
      }
      text += rest_[i];
    }
    return std::nullopt;
  }

 private:
  void skipBlanks() {
    while (!rest_.empty() && rest_.front() == ' ') rest_.remove_prefix(1);
  }

  std::string_view rest_;
};

std::string list(const Colour& colour, std::size_t count) {
  std::string text;
  for (std::size_t i = 0; i < count; ++i) {
    if (i > 0) text += ", ";
    text += std::to_string(colour[i]);
  }
  return text;
}

Colour takeSpot(Scanner& scanner) {
  const auto palette = scanner.number();
  const auto number = scanner.take(",") ? scanner.number() : std::nullopt;
  const auto tint = scanner.take(",") ? scanner.number() : std::nullopt;
  if (!palette || !number || !tint || !scanner.take(")")) return {};
  // The text does not name the model: ofPalette derives it from the palette number, and gives no
  // colour for a palette it does not keep by number.
  return Colour::ofPalette(*palette, *number, *tint);
}

Colour takeProcess(Scanner& scanner, std::string_view word) {
  for (const Form& form : forms) {
    if (word != form.name) continue;
    std::array<std::int32_t, 4> components{};
    for (std::size_t i = 0; i < form.components; ++i) {
      const auto value = i == 0 || scanner.take(",") ? scanner.number() : std::nullopt;
      if (!value) return {};
      components[i] = *value;
    }
    std::int32_t palette = noPalette;
    // A comma after the last component must be followed by "in" and a number. The ending of
    // rgb(255, 0, 0, in 25) gives 25; anything else gives -1, which the range check below refuses.
    if (scanner.take(",")) palette = scanner.take("in") ? scanner.number().value_or(-1) : -1;
    if (palette < 0 || palette > 0xFFFF || !scanner.take(")")) return {};
    return Colour(form.model, components, static_cast<std::uint16_t>(palette));
  }
  return {};
}

Colour takeInk(Scanner& scanner) {
  const auto name = scanner.quoted();
  if (!name || !scanner.take(",")) return {};
  const std::string_view word = scanner.word();
  // The look goes straight to takeProcess, so an ink described by a spot colour or by another ink
  // is refused.
  const Colour look = scanner.take("(") ? takeProcess(scanner, word) : Colour();
  const auto tint = scanner.take(",") ? scanner.number() : std::nullopt;
  if (look.isNone() || !tint || !scanner.take(")")) return {};
  return Colour::ofInk(*name, look, *tint);
}

}  // namespace

std::string toText(const Colour& colour) {
  if (colour.model() == Model::ink) {
    if (!colour.ink()) return {};
    std::string text = "ink(\"";
    for (const char c : colour.ink()->name) text.append(c == '"' ? 2 : 1, c);
    return text + "\", " + toText(colour.ink()->look) + ", " + std::to_string(colour.tint()) + ")";
  }
  if (colour.isSpot()) {
    return "spot(" + std::to_string(colour.palette()) + ", " + list(colour, 2) + ")";
  }
  for (const Form& form : forms) {
    if (form.model != colour.model()) continue;
    std::string text = std::string(form.name) + "(" + list(colour, form.components);
    // noPalette is left out here and is what takeProcess assumes when no palette is given, so it
    // survives the round trip.
    if (colour.palette() != noPalette) text += ", in " + std::to_string(colour.palette());
    return text + ")";
  }
  return {};
}

Colour takeColour(std::string_view& text) {
  Scanner scanner(text);
  const std::string_view word = scanner.word();
  if (!scanner.take("(")) return {};
  const Colour colour = word == "spot"  ? takeSpot(scanner)
                        : word == "ink" ? takeInk(scanner)
                                        : takeProcess(scanner, word);
  if (!colour.isNone()) text = scanner.rest();
  return colour;
}

Colour fromText(std::string_view text) {
  // The parameter is this function's own view, so shortening it does not touch the caller's.
  const Colour colour = takeColour(text);
  return trimmed(text).empty() ? colour : Colour();
}

}  // namespace colour
