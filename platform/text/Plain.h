// Text from outside, made fit for a story.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace text {

/// The paragraphs of a text that may be anything. Broken UTF-8 becomes U+FFFD, control characters
/// and other codes that stand for no character go. Any kind of line end begins a new paragraph, or
/// breaks the line when all is to be one paragraph. The result has at least one paragraph.
std::vector<std::u32string> cleaned(std::string_view text, bool oneParagraph = false);

/// UTF-8, with a line feed for each break of a line or column.
void appendPlain(std::string& text, std::u32string_view characters);

}  // namespace text
