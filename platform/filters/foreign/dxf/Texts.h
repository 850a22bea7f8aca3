// The texts of DXF files.
#pragma once

#include "filters/foreign/Port.h"
#include "filters/foreign/dxf/Entities.h"

namespace foreign::dxf {

/// The height of capitals, which is what the file tells, in parts of the type size.
constexpr double capitalHeight = 0.715;
/// How a style says that its font is bold or italic.
constexpr int boldFont = 0x2000000, italicFont = 0x1000000;

/// Older files are written in the characters of Windows.
std::string utf8(std::string_view text);

/// Of a TEXT, an ATTRIB or an MTEXT: a text for each stretch that has a format of its own.
std::vector<Text> textsOf(const Entity& entity, const File& file, const colour::Colour& colour,
                          const Matrix& toPage);

}  // namespace foreign::dxf
