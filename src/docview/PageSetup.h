// The set-up that all pages of a drawing share, to be read, changed and logged again.
#pragma once

#include "document/operations/Pages.h"

class WVGDoc;

/// Those that are chosen in the page sorter, or the active one.
document::Nodes pagesMeant(const WVGDoc& document);

/// As it is now. With the user's wish to change only the page he works on, that one's size. The
/// background is what he sees there.
IDrawPageSetupData pageSetupOf(const WVGDoc& document);

/// How many pages its layout puts beside and above each other on one sheet of paper.
std::pair<int, int> pagesOnSheet(const IDrawPageSetupData& setup);
/// The layout of paper that is one page, as envelopes always are.
constexpr int wholePaper = 1;
bool isEnvelope(std::int32_t width, std::int32_t height);

/// Logs it; a frame for the page as it is then belongs to the same step.
Result ApplyPageInfoToDocument(WVGDoc& document, const IDrawPageSetupData& setup,
                               bool addsFrame = false);

/// A rectangle as large as the page, behind everything on the active layer. Facing pages get one
/// each.
Result AddPageFrame(WVGDoc& document);
/// A rectangle in front of everything.
Result addFrameAround(WVGDoc& document, const Rect& box);
