#include "document/PaperTypes.h"

#include <algorithm>
#include <cstdlib>

#include "base/Geometry.h"
#include "document/WPaperTypeMgr.h"

namespace document {

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;

constexpr std::int32_t inches(double length) {
  return static_cast<std::int32_t>(length * unitsPerInch + 0.5);
}

// The numbers stand in files. 1 is for sheets of labels.
const PaperType papers[] = {
    {2, "A0", 841 * mm, 1189 * mm},         {3, "A1", 594 * mm, 841 * mm},
    {4, "A2", 420 * mm, 594 * mm},          {5, "A3", 297 * mm, 420 * mm},
    {6, "A4", 210 * mm, 297 * mm},          {7, "A5", 148 * mm, 210 * mm},
    {8, "A6", 105 * mm, 148 * mm},          {9, "B4 (ISO)", 250 * mm, 353 * mm},
    {10, "B5 (ISO)", 176 * mm, 250 * mm},   {11, "Letter", inches(8.5), inches(11)},
    {12, "Legal", inches(8.5), inches(14)}, {13, "Tabloid", inches(11), inches(17)},
    {14, "ANSI C", inches(17), inches(22)}, {15, "ANSI D", inches(22), inches(34)},
    {16, "ANSI E", inches(34), inches(44)}, {17, "B4 (JIS)", 257 * mm, 364 * mm},
    {18, "B5 (JIS)", 182 * mm, 257 * mm},
};

}  // namespace

std::span<const PaperType> builtInPaperTypes() {
  return papers;
}

std::span<const PaperType> paperTypes() {
  return WPaperTypeMgr::instance().types();
}

const PaperType* paperOfSize(std::int32_t width, std::int32_t height) {
  // Sizes that came through other units are a little off.
  constexpr int tolerance = mm / 10;
  const auto isNear = [](std::int32_t a, std::int32_t b) { return std::abs(a - b) <= tolerance; };
  const std::int32_t narrow = std::min(width, height);
  const std::int32_t wide = std::max(width, height);
  const std::span<const PaperType> all = paperTypes();
  const auto found = std::ranges::find_if(all, [&](const PaperType& paper) {
    return isNear(paper.width, narrow) && isNear(paper.height, wide);
  });
  return found == all.end() ? nullptr : &*found;
}

}  // namespace document
