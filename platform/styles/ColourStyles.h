// Named colours that fills and outlines follow, and shades of them: a value that documents keep in
// their history.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "colour/Conversion.h"
#include "fills/Fill.h"

namespace styles {

using ColourStyleId = std::uint64_t;

struct ColourStyle {
  static constexpr std::size_t longestName = 31;

  /// Fills and outlines name it. It is never used again, in no other document either.
  ColourStyleId id = 0;
  std::string name;
  /// The name was made from the colour and changes with it.
  bool isNameGenerated = true;
  colour::Colour colour;
  /// Shades have none themselves.
  std::vector<ColourStyle> shades;

  friend bool operator==(const ColourStyle&, const ColourStyle&) = default;
};

class ColourStyles {
 public:
  std::span<const ColourStyle> all() const { return styles_; }
  /// A style or a shade; null when there is none.
  const ColourStyle* find(ColourStyleId id) const;
  /// Null for a style that is no shade.
  const ColourStyle* parentOf(ColourStyleId id) const;
  /// Of a style or a shade, but for this one.
  bool isNameTaken(const std::string& name, ColourStyleId but = 0) const;

  /// Another style in the same place of the tree with the same colour, the same name or both.
  const ColourStyle* twinOf(const ColourStyle& style, ColourStyleId parent, bool sameColour,
                            bool sameName) const;

  /// Puts a copy of a style, as a shade with a parent, before another one or at the end. The answer
  /// is its identifier, which is new where the style had none; 0 when parent or neighbour are not
  /// there, or when it would be a shade of a shade.
  ColourStyleId add(ColourStyle style, ColourStyleId parent = 0, ColourStyleId before = 0);
  /// With its shades.
  bool remove(ColourStyleId id);
  /// Fills and outlines go on following it. A style with shades stays one.
  bool move(ColourStyleId id, ColourStyleId parent, ColourStyleId before = 0);
  bool rename(ColourStyleId id, std::string name, bool isGenerated);
  /// Shades follow with their hue and keep how strong and how bright they are; those of a grey
  /// become greys, those of an ink keep their tint.
  bool recolour(ColourStyleId id, const colour::Colour& colour,
                const colour::Conversion& conversion);

  friend bool operator==(const ColourStyles&, const ColourStyles&) = default;

 private:
  std::vector<ColourStyle>* familyOf(ColourStyleId id);

  std::vector<ColourStyle> styles_;
};

/// As much of a name as fits, whatever its number of bytes, with the whole suffix behind it.
std::string styleName(const std::string& name, const std::string& suffix = {});

/// A shade as its parent's colour makes it.
colour::Colour shadeOf(const colour::Colour& parent, const colour::Colour& shade,
                       const colour::Conversion& conversion);

/// Gives a fill or an outline the colours of the styles that it follows; styles that are gone are
/// no longer followed. Answers whether anything changed.
bool follow(fills::Fill& fill, const ColourStyles& styles);
bool follow(fills::Outline& outline, const ColourStyles& styles);
/// After a change: a colour that is no longer that of its style stops following it.
void letGo(fills::Fill& fill, const ColourStyles& styles);
void letGo(fills::Outline& outline, const ColourStyles& styles);

std::string toBytes(const ColourStyles& styles);
Outcome<ColourStyles> colourStylesFrom(std::string_view bytes);

}  // namespace styles
