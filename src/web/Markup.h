// Text as it may stand in web pages. Whatever comes from a drawing passes through here.
#pragma once

#include <string>
#include <string_view>

#include "base/Address.h"
#include "base/Markup.h"
#include "colour/Conversion.h"

namespace web {

/// The letters of a text object: runs of spaces and tabs keep their width.
std::string escapedLetters(std::u32string_view letters, int tabSpaces = 3);
/// With the blank before it. The name has to be one.
std::string attribute(const std::string& name, const std::string& value);
/// For a value within a style sheet, between single quotes.
std::string escapedInStyle(std::string_view text);
/// Quoted, unless it is a kind of font: "sans-serif" in quotes would be the name of one.
std::string familyInStyle(const std::string& family);
/// As in "#FF8000", for browsers, which don't know what red, green and blue mean in the drawing.
std::string colourText(colour::Rgb colour, const colour::Conversion& colours);
/// As pages say when they were made.
std::string today();

}  // namespace web
