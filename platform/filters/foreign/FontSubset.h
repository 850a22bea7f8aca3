// The files of fonts, reduced to the letters that a drawing uses.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "base/Result.h"
#include "fonts/Face.h"

namespace foreign {

bool hasTable(const fonts::Face& face, const char* table);

/// Whether the font may and can be put into a file. Variable fonts cannot: their shapes stand in
/// tables that few programs know.
bool canEmbed(const fonts::Face& face);

/// The letters keep their numbers. `only` names the one table that is wanted, without a file around
/// it.
Outcome<std::string> fontSubset(const fonts::Face& face, const std::vector<fonts::GlyphId>& glyphs,
                                const char* only = nullptr);

}  // namespace foreign
