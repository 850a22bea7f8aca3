// What an area is filled with: a value that objects, styles and presets share.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "fills/Fountain.h"
#include "fills/Hatch.h"
#include "fills/Mesh.h"
#include "fills/Pattern.h"
#include "fills/Texture.h"

namespace fills {

/// The numbers stand in files and macros.
enum class FillKind : std::uint8_t {
  none = 0,
  uniform = 1,
  fountain = 2,
  printerTexture = 6,
  dotPattern = 7,
  imagePattern = 9,
  drawingPattern = 10,
  texture = 11,
  hatch = 12,
  mesh = 13,
};

struct Uniform {
  colour::Colour colour;
  Screen screen;

  friend bool operator==(const Uniform&, const Uniform&) = default;
};

/// A colour that follows a colour style.
struct StyledColour {
  /// Place of the colour among the fill's colours.
  std::uint16_t slot = 0;
  std::uint64_t style = 0;

  friend bool operator==(const StyledColour&, const StyledColour&) = default;
};

class Fill {
 public:
  std::variant<std::monostate, Uniform, Fountain, PrinterTexture, DotPattern, ImagePattern,
               DrawingPattern, Texture, Hatch, Mesh>
      content;
  /// Where tiles and hatches lie; see Placement.h.
  Matrix placement;
  /// Printed on top of the inks below it, instead of in their place.
  bool overprints = false;
  std::vector<StyledColour> styledColours;
  /// What a newer version of the program has stored in it.
  std::string unknown;

  Fill() = default;
  /// Of one colour.
  explicit Fill(const colour::Colour& colour) : content(Uniform{colour, {}}) {}

  friend bool operator==(const Fill&, const Fill&) = default;

  FillKind kind() const;
  bool isNone() const { return std::holds_alternative<std::monostate>(content); }

  /// The content of one kind, null for a fill of another:  if (const auto* f = fill.as<Fountain>())
  template <class Content>
  const Content* as() const {
    return std::get_if<Content>(&content);
  }
  template <class Content>
  Content* as() {
    return std::get_if<Content>(&content);
  }

  /// Null for kinds that are not tiled.
  const Tiling* tiling() const;
  Tiling* tiling();
  const Screen* screen() const;
  Screen* screen();

  /// The colours in the order of their slots: of a fountain its stops, of a dot pattern foreground
  /// and background, of a hatch those of its lines and then the background, of a mesh its nodes.
  std::vector<const colour::Colour*> colours() const;
  /// Null when there is no such slot.
  colour::Colour* colour(std::size_t slot);
  /// The style that a colour follows; 0 for none.
  std::uint64_t styleOf(std::size_t slot) const;
  void setStyleOf(std::size_t slot, std::uint64_t style);
};

using FillPtr = std::shared_ptr<const Fill>;

/// A fill of the kind as dialogs and macros begin with it.
Fill defaultFill(FillKind kind);

}  // namespace fills
