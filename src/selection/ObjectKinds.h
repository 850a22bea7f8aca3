// Objects by what they are, in words that can stand inside a sentence.
#pragma once

#include <string>

#include "document/Version.h"
#include "fonts/Style.h"
#include "module/selection/SelectionFacts.h"

/// "rectangle", "group of 14 objects", "polygon with 6 corners", "RGB bitmap"
std::string kindText(const document::Version& version, const document::Node& node);
/// The same with its part among linked objects: "cloned rectangle".
std::string linkedKindText(const document::Version& version, const document::Node& node);
/// "with lens, with contents"; empty for an object that has nothing of the kind.
std::string remarksOn(const document::Version& version, const document::Node& node);

/// "Bold Italic"
std::string fontStyleName(fonts::Style style);
/// "RGB", "greyscale"
std::string FormatBitmapColorModeText(const raster::Image& image);
/// "300 dpi", as the bitmap lies on the page; empty for other objects.
std::string FormatBitmapResolutionText(const document::Node& node);

/// The icon of a kind, as bars and lists of objects show it.
const char* kindIcon(selection::Kind kind);
const char* kindIcon(const document::Node& node);

std::string withCapital(const std::string& text);
