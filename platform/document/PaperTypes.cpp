#include "document/PaperTypes.h"

#include <algorithm>
#include <cstdlib>

#include "base/Geometry.h"
#include "document/WPaperTypeMgr.h"

namespace document {

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;

PaperType metric(int number, const char* name, int width, int height) {
  return {number, name, width * mm, height * mm};
}

PaperType inInches(int number, const char* name, double width, double height) {
  return {number, name, toUnit(width * unitsPerInch), toUnit(height * unitsPerInch), Unit::inch};
}

PaperType envelope(PaperType paper) {
  paper.isEnvelope = true;
  return paper;
}

// The numbers stand in files. 1 is for sheets of labels.
const PaperType papers[] = {
    metric(2, "A0", 841, 1189),
    metric(3, "A1", 594, 841),
    metric(4, "A2", 420, 594),
    metric(5, "A3", 297, 420),
    metric(6, "A4", 210, 297),
    metric(7, "A5", 148, 210),
    metric(8, "A6", 105, 148),
    metric(9, "B4 (ISO)", 250, 353),
    metric(10, "B5 (ISO)", 176, 250),
    inInches(11, "Letter", 8.5, 11),
    inInches(12, "Legal", 8.5, 14),
    inInches(13, "Tabloid", 11, 17),
    inInches(14, "ANSI C", 17, 22),
    inInches(15, "ANSI D", 22, 34),
    inInches(16, "ANSI E", 34, 44),
    metric(17, "B4 (JIS)", 257, 364),
    metric(18, "B5 (JIS)", 182, 257),
    inInches(19, "Executive", 7.25, 10.5),
    inInches(20, "Statement", 5.5, 8.5),
    inInches(21, "Arch A", 9, 12),
    inInches(22, "Arch B", 12, 18),
    inInches(23, "Arch C", 18, 24),
    inInches(24, "Arch D", 24, 36),
    inInches(25, "Arch E1", 30, 42),
    inInches(26, "Arch E", 36, 48),
    inInches(27, "Super B", 13, 19),
    metric(28, "2A0", 1189, 1682),
    metric(29, "A7", 74, 105),
    metric(30, "A8", 52, 74),
    metric(31, "B0 (ISO)", 1000, 1414),
    metric(32, "B1 (ISO)", 707, 1000),
    metric(33, "B2 (ISO)", 500, 707),
    metric(34, "B3 (ISO)", 353, 500),
    metric(35, "B6 (ISO)", 125, 176),
    metric(36, "B3 (JIS)", 364, 515),
    metric(37, "RA3", 305, 430),
    metric(38, "RA4", 215, 305),
    metric(39, "SRA3", 320, 450),
    metric(40, "SRA4", 225, 320),
    envelope(metric(41, "Envelope C4", 229, 324)),
    envelope(metric(42, "Envelope C5", 162, 229)),
    envelope(metric(43, "Envelope C6", 114, 162)),
    envelope(metric(44, "Envelope DL", 110, 220)),
    envelope(inInches(45, "Envelope 9", 3.875, 8.875)),
    envelope(inInches(46, "Envelope 10", 4.125, 9.5)),
    envelope(inInches(47, "Envelope Monarch", 3.875, 7.5)),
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
    return isNear(paper.shortSide(), narrow) && isNear(paper.longSide(), wide);
  });
  return found == all.end() ? nullptr : &*found;
}

}  // namespace document
