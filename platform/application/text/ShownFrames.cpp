#include "application/text/ShownFrames.h"

#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"

bool isOnShownPage(WNodeHandle frame) {
  const ZAdadTransDoc* const document = frame.GetDocument();
  if (!document) return false;
  const document::Version& version = document->version();
  const document::Node* const node = version.find(frame.GetStaticID());
  const document::Node* const page = node ? version.pageOf(*node) : nullptr;
  return page && (page->id == version.data().activePage || page == &version.masterPage());
}

std::vector<WNodeHandle> shownFrames(WNodeHandle text) {
  const ZAdadTransDoc* const document = text.GetDocument();
  const document::Node* const node =
      document ? document->version().find(text.GetStaticID()) : nullptr;
  if (!node || !isText(*node)) return {};
  std::vector<WNodeHandle> frames = document->handles(framesOf(document->version(), *node));
  std::erase_if(frames, [](const WNodeHandle& frame) { return !isOnShownPage(frame); });
  return frames;
}

bool IsPointInTextFrame(const CZozivorView& view, WNodeHandle frame, Point place) {
  constexpr double nearness = 2;
  return isOnShownPage(frame) && textOf(frame) &&
         document::isInTextFrame(frame, place, view.zoom().pixelsInDrawing(nearness));
}

WNodeHandle FindTextFrameAtPoint(const CZozivorView& view, const TEXT& text, Point place) {
  for (const WNodeHandle& each : shownFrames(text.FirstFrame())) {
    if (IsPointInTextFrame(view, each, place)) return each;
  }
  return {};
}
