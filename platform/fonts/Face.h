// A face: the letters of one font in one style, with their measures and outlines.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "base/Result.h"
#include "fonts/Style.h"
#include "geometry/Path.h"

struct hb_font_t;

namespace fonts {

/// All measures of all faces count in this unit, whatever grid the font's file has: so many to the
/// em. A letter is as large as its type size when it is scaled by size / em.
constexpr std::int32_t em = 1 << 20;

/// Number of a glyph in its face. 0 is the sign for what the face lacks.
using GlyphId = std::uint32_t;

/// Vertical measures, upwards from the baseline.
struct Metrics {
  std::int32_t ascent = 0;
  std::int32_t descent = 0;  ///< below the baseline, so 0 or less
  std::int32_t lineGap = 0;
  std::int32_t capitalHeight = 0;
  std::int32_t xHeight = 0;

  std::int32_t lineHeight() const { return ascent - descent + lineGap; }
};

/// What the maker of a font allows when a document carries the font with it.
enum class Embedding { free, editing, viewing, forbidden };

/// The curves of a glyph: filled where the winding number is not 0. Empty for spaces and for
/// glyphs that are pictures.
struct Outline {
  geometry::Path path;
  Rect box;
};

/// Immutable and shared by all threads.
class Face {
 public:
  /// Opens a face of a TrueType or OpenType file. A collection holds several, counted from 0; the
  /// upper 16 bits choose an instance of a variable font, as the font finder counts them.
  static Outcome<std::shared_ptr<const Face>> open(const std::string& file,
                                                   std::uint32_t index = 0);

  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;
  ~Face();

  const std::string& file() const;
  std::uint32_t index() const;
  /// The whole file as it stands on the disk.
  std::span<const char> data() const;

  const std::string& family() const;
  const std::string& postScriptName() const;
  Style style() const;
  Embedding embedding() const;
  const Metrics& metrics() const;

  std::uint32_t glyphCount() const;
  /// 0 when the face lacks the character.
  GlyphId glyph(char32_t character) const;
  bool has(char32_t character) const { return glyph(character) != 0; }
  /// A few that show what the face is for: letters if it has any, else its signs.
  std::u32string someCharacters(std::size_t most) const;
  std::int32_t advance(GlyphId glyph) const;
  /// Each letter has a cell of its own, so that none may join into one sign.
  bool hasFixedPitch() const { return advance(glyph(U'i')) == advance(glyph(U'W')); }
  /// Read from the font the first time, kept as long as the face.
  const Outline& outline(GlyphId glyph) const;

  /// False where the signs that a font has for vertical writing are those of other characters.
  bool hasSoundVerticalForms() const;

  /// For shaping; its scale is `em`.
  hb_font_t* shaper() const;

 private:
  struct Parts;
  explicit Face(std::unique_ptr<Parts> parts);

  std::unique_ptr<Parts> parts_;
};

}  // namespace fonts
