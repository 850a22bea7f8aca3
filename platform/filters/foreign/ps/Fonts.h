// The fonts of a PostScript file: of each face those letters that the drawing uses.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "fonts/Face.h"

namespace foreign::ps {

/// A letter by its font and its code there: a font of PostScript has no more than 255.
struct Code {
  int part = 0;
  int code = 0;
};

class Font {
 public:
  Font(std::shared_ptr<const fonts::Face> face, std::string name)
      : face_(std::move(face)), name_(std::move(name)) {}

  Code code(fonts::GlyphId glyph, std::string_view characters);
  std::string name(int part) const {
    return '/' + name_ + (part > 0 ? '.' + std::to_string(part) : "");
  }
  /// What defines the fonts of all parts.
  std::string definition() const;

 private:
  std::shared_ptr<const fonts::Face> face_;
  std::string name_;
  std::map<fonts::GlyphId, std::size_t> places_;
  /// In the order of their codes, each with its name.
  std::vector<std::pair<fonts::GlyphId, std::string>> letters_;
};

class Fonts {
 public:
  /// Null for faces whose letters must be drawn as curves.
  Font* find(const std::shared_ptr<const fonts::Face>& face);
  std::string definitions() const;

 private:
  /// Where they lie in memory, faces have another order each time.
  std::map<const fonts::Face*, Font*> known_;
  std::vector<std::unique_ptr<Font>> fonts_;
};

}  // namespace foreign::ps
