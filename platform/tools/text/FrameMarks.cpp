/*
 * Draws marks over the frames of one text and finds the frame whose handle lies under a pixel.
 * Drawing and hit testing both start from framed() and place the handles with middleOf(), so a
 * handle can be hit where it is seen. The marks are registered with the view's transient objects
 * for as long as they live, and a change of the document makes them announce a change of their
 * own.
 */
#include "tools/text/FrameMarks.h"

#include <cmath>
#include <cstdlib>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/ShownFrames.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/TUSR.h"
#include "document/TextEdges.h"

namespace tools {

namespace {

constexpr int handleSize = 9;
constexpr display::Pixel linkColour = display::pixel(0x0B, 0x72, 0x85, 160);

/// In the middle of a frame's lower edge, or of its upper one.
Point middleOf(WNodeHandle frame, bool isLower) {
  // The frame's origin is at its upper edge and y falls towards the lower one, which slant shifts
  // sideways. Width 400, height 100 and slant 30 give (230, -100) below and (200, 0) above.
  const auto shape = TUSRGetFrameAttributes(frame);
  const Matrix toPage = TUSRGetTextMatrix(frame);
  return rounded(toPage.map(RealPoint{(isLower ? shape->slant : 0) + shape->width / 2.0,
                                      isLower ? -double(shape->height) : 0}));
}

}  // namespace

FrameMarks::FrameMarks(CZozivorView& view, WNodeHandle text)
    : view_(view),
      text_(text),
      changed_(view.GetDocument()->changed.listen([this](const auto&) { changed(); })) {
  view_.GetTransientObjectMgr().AddObject(*this);
}

FrameMarks::~FrameMarks() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

std::vector<WNodeHandle> FrameMarks::framed() const {
  std::vector<WNodeHandle> frames = shownFrames(text_);
  std::erase_if(frames,
                [](const WNodeHandle& frame) { return document::outlineOfFrame(frame).isEmpty(); });
  return frames;
}

WNodeHandle FrameMarks::handleAt(PixelPoint at) const {
  // Comes to 9 / 2 + 2 = 6 pixels to each side, a little more than the handle, and does not depend
  // on the zoom.
  constexpr int reach = handleSize / 2 + 2;
  for (const WNodeHandle& frame : framed()) {
    const PixelPoint handle = view_.zoom().ZMCgiLPtoDP(middleOf(frame, true));
    if (std::abs(handle.x - at.x) <= reach && std::abs(handle.y - at.y) <= reach) return frame;
  }
  return {};
}

void FrameMarks::Draw(Tarmis::IDrawingSurface& surface) {
  const auto frames = framed();
  surface.PushPenStyle({.dotted = true});
  for (const WNodeHandle& frame : frames) surface.DrawCurve(document::outlineOfFrame(frame));
  surface.PopPenStyle();

  surface.PushPenStyle({.colour = linkColour});
  for (std::size_t i = 1; i < frames.size(); ++i) {
    // Neighbours in this list need not be linked directly, as framed() drops frames without an
    // outline.
    if (TUSRGetNextTextFrame(frames[i - 1]) != frames[i]) continue;
    const RealPoint from = middleOf(frames[i - 1], true);
    const RealPoint to = middleOf(frames[i], false);
    const double way = length(to - from);
    // Too short for an arrow; this also keeps the division by way below from meeting zero.
    if (way < 30'000) continue;
    // The arrow's head reaches 8 pixels back along the line and 4 to either side, whatever the
    // zoom. The line passes its tip twice, so that one stroke draws both barbs.
    const RealPoint back = (from - to) * (view_.zoom().pixelsInDrawing(8) / way);
    const RealPoint aside{-back.y / 2, back.x / 2};
    const Point line[] = {rounded(from), rounded(to), rounded(to + back + aside), rounded(to),
                          rounded(to + back - aside)};
    surface.DrawPolyline(line);
  }
  surface.PopPenStyle();

  const TEXT* const text = TUSRGetTextStreamPtr(text_);
  // Combined below with the lack of a next frame, so only the end of the chain is marked as full.
  const bool overflows = text && text->layout()->overflows();
  for (const WNodeHandle& frame : frames) {
    // A full handle: there is more text than the frames have room for.
    const bool isFull = overflows && !TUSRGetNextTextFrame(frame);
    surface.PushBrushStyle({isFull ? Tarmis::accent : display::white});
    surface.DrawRectangleOnPoint(middleOf(frame, true), {handleSize, handleSize});
    surface.PopBrushStyle();
  }
}

}  // namespace tools
