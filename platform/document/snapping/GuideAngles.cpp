/*
 * Reads guide angles from text and writes them back so that a second reading gives equal ones, as
 * long as none exceeds 360 degrees either way.
 */
#include "document/snapping/GuideAngles.h"

#include <charconv>
#include <cmath>

#include "base/Text.h"

namespace document {

// Numbers parted by blanks, in parentheses those that are not shown.

std::vector<GuideAngle> guideAnglesIn(const std::string& text) {
  std::vector<GuideAngle> angles;
  for (const std::string& part : split(text, ' ')) {
    const bool isHidden = part.starts_with('(');
    GuideAngle angle{.isShown = !isHidden};
    // Adds one for a parenthesis; the closing one just ends the number.
    const char* const start = part.data() + isHidden;
    const auto read = std::from_chars(start, part.data() + part.size(), angle.degrees);
    // Unreadable parts are dropped silently, and so is "nan", which fails the comparison.
    if (read.ec == std::errc() && std::abs(angle.degrees) <= 360) angles.push_back(angle);
  }
  return angles;
}

std::string textOf(const std::vector<GuideAngle>& angles) {
  std::string text;
  for (const GuideAngle& angle : angles) {
    char digits[32];
    // Shortest digits that read back exactly; 32 hold any double.
    const std::string number(digits, std::to_chars(digits, std::end(digits), angle.degrees).ptr);
    text += (text.empty() ? "" : " ") + (angle.isShown ? number : "(" + number + ")");
  }
  return text;
}

}  // namespace document
