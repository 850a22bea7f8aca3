// Characters turned into glyphs, before anybody knows where the lines end.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "fonts/Library.h"
#include "text/Breaks.h"
#include "text/Story.h"

namespace text {

struct Glyph {
  fonts::GlyphId id = 0;
  int character = 0;  ///< the first that it stands for, from the start of its piece
  std::int32_t advance = 0;
  std::int32_t x = 0;
  std::int32_t y = 0;
};

/// Vertical measures of a type, in document units.
struct Height {
  double ascent = 0;
  double descent = 0;  ///< below the baseline, so 0 or less
  double line = 0;     ///< what the font recommends from line to line
  double size = 0;

  void include(const Height& other);
  friend bool operator==(const Height&, const Height&) = default;
};

/// Characters that one face shows in one direction.
struct GlyphRun {
  int begin = 0;  ///< from the start of the piece
  int end = 0;
  int firstGlyph = 0;  ///< glyphs stand from left to right
  int lastGlyph = 0;
  const fonts::Face* face = nullptr;
  double scale = 0;  ///< document units for each unit of the face
  double rise = 0;   ///< of superscript
  Height height;
  ScriptGroup group = ScriptGroup::latin;
  std::uint8_t level = 0;
  bool isUpright = false;  ///< in vertical writing
  bool isTab = false;
  bool leans = false;  ///< italic is wanted of a font that has none

  bool runsLeft() const { return level % 2 == 1; }
};

struct CharacterMeasure {
  float advance = 0;  ///< of the whole letter, at its first character, with the spacing behind it
  std::uint8_t flags = 0;  ///< CharacterFlags
};

/// A stretch of a paragraph, shaped by itself. Long paragraphs have many, so that a key shapes only
/// one of them again.
struct Piece {
  std::vector<CharacterMeasure> characters;
  std::vector<GlyphRun> runs;
  std::vector<Glyph> glyphs;
  std::vector<std::shared_ptr<const fonts::Face>> faces;

  int length() const { return int(characters.size()); }
};

/// The shaped part of a paragraph. It is complete only as far as it was needed.
class Shaped {
 public:
  struct Part {
    int begin = 0;
    std::shared_ptr<const Piece> piece;

    int end() const { return begin + piece->length(); }
  };

  /// The characters' offsets in the paragraph begin with `begin`.
  explicit Shaped(int begin = 0) : begin_(begin) {}

  int begin() const { return begin_; }
  int end() const { return parts_.empty() ? begin_ : parts_.back().end(); }
  const std::vector<Part>& parts() const { return parts_; }
  const Part& partAt(int offset) const;
  void add(std::shared_ptr<const Piece> piece) { parts_.push_back({end(), std::move(piece)}); }
  /// The same text at another place of its paragraph.
  Shaped moved(int by) const;

 private:
  int begin_;
  std::vector<Part> parts_;
};

/// The group whose type a character is set in, as far as the character itself decides.
ScriptGroup scriptGroup(char32_t character);

/// A change so near to a stretch of text may alter how it is shaped and set.
constexpr int reachOfChange = 64;

/// How many characters two versions of a paragraph have in common at their start and end.
struct Common {
  int atStart = 0;
  int atEnd = 0;
};
Common commonOf(const Paragraph& a, const Paragraph& b);

/// The faces of the formats that a layout meets, looked up once.
class Faces {
 public:
  struct Chosen {
    std::shared_ptr<const fonts::Face> face;  ///< null when no font is installed at all
    Height height;
  };

  explicit Faces(fonts::Library& library) : library_(library) {}

  const Chosen& of(const std::shared_ptr<const CharacterFormat>& format, ScriptGroup group);
  /// A face for a character that the chosen one lacks.
  const std::shared_ptr<const fonts::Face>& substitute(
      char32_t character, const std::shared_ptr<const CharacterFormat>& format, ScriptGroup group);

 private:
  struct Entry {
    std::shared_ptr<const CharacterFormat> format;  ///< kept, so that its address stays its own
    std::array<Chosen, scriptGroups> types;
    std::map<std::pair<ScriptGroup, char32_t>, std::shared_ptr<const fonts::Face>> substitutes;
  };

  fonts::Library& library_;
  std::unordered_map<const CharacterFormat*, Entry> entries_;
};

/// What all paragraphs of a story are shaped by.
struct ShapingRules {
  Faces& faces;
  const LineBreakRules* lineBreaks = nullptr;
  bool isVertical = false;
};

/// Shapes one paragraph, piece by piece as its lines need it.
class Shaping {
 public:
  Shaping(const ShapingRules& rules, const Paragraph& paragraph);
  /// Takes over what an edit left of an older version.
  Shaping(const ShapingRules& rules, const Paragraph& paragraph, const Paragraph& before,
          const Shaped& old);

  const Shaped& shaped() const { return shaped_; }
  /// Shapes at least up to and with the character at an offset, as far as there is text.
  void reach(int offset);
  /// A stretch as if nothing stood beside it.
  std::shared_ptr<const Shaped> alone(int begin, int end) const;

 private:
  std::shared_ptr<const Piece> shape(int begin, int end, bool isAlone) const;
  void addPiece(int limit);
  int cutBehind(int begin, int limit) const;
  const std::vector<std::uint8_t>& levels() const;

  const ShapingRules& rules_;
  const Paragraph& paragraph_;
  mutable std::optional<std::vector<std::uint8_t>>
      levels_;  ///< of directions, once they are asked for
  Shaped shaped_;
};

}  // namespace text
