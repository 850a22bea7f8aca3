// Texts that are cut off: framed ones whose end has no room in their frames, and those that other
// words have made so long that they leave the paper. What is missing is on no paper and in no
// picture.
#pragma once

#include <string>
#include <vector>

#include "filters/Outgoing.h"

namespace filters {

struct CutText {
  /// Of the last frame, counted from 0 in the whole drawing.
  std::size_t page = 0;
  /// For the user: the fields of a print merge that are cut off, or else the words with which the
  /// missing part begins.
  std::string missing;
};
/// Those that others would see, page by page.
std::vector<CutText> cutTextsOf(const Outgoing& drawing);

/// The same of a copy with other words. What lay on the paper in the drawing has to lie there, too.
std::vector<CutText> cutTextsOf(const Outgoing& copy, const Outgoing& drawing);

/// Whether there are texts, which may be cut off.
bool hasTexts(const Outgoing& drawing);

/// In one sentence; empty when all texts have their room.
std::string describe(const std::vector<CutText>& cut);

}  // namespace filters
