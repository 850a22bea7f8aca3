// The letters of a text, for writers: where they stand, and their curves.
#pragma once

#include "filters/foreign/Port.h"
#include "fonts/Library.h"

namespace foreign {

/// The same text with its letters, which readers leave out: set in the font of its name, or the one
/// that comes closest, and as wide as it says.
Text withLetters(const Text& text, fonts::Library& library = fonts::Library::installed(),
                 bool hasLigatures = true);

/// What a letter's outline leaves free of its room on the right, in units of `fonts::em`. CAD
/// programs let a text end where its last letter does.
double roomBehind(const fonts::Face& face, fonts::GlyphId glyph);

/// The letters as shapes.
void drawLetters(const Text& text, Port& port);

/// The curves of texts without their letters, as readers tell them.
geometry::Path curvesOf(const std::vector<Text>& texts);

}  // namespace foreign
