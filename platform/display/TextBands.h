// Ordinary upright text is drawn line by line: a key then costs the lines that it
// changes, however much the frame holds.
#pragma once

#include <optional>

#include "document/Node.h"
#include "text/Story.h"

namespace display {

/// Whether all that a node paints lies in level bands around its lines.
bool isSetInBands(const document::Node& node);

/// The characters of such a text whose lines reach between the top and the bottom of an area of the
/// page; none when no line does.
std::optional<text::Range> rangeInBand(const document::Node& text, const Rect& area);

/// On the page: all that looks different where nothing but the story of a text was changed. Nothing
/// when that cannot be told.
std::optional<Rect> changedInk(const document::Node& before, const document::Node& after);

}  // namespace display
