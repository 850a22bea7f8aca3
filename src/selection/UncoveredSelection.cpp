#include "module/selection/UncoveredSelection.h"

#include <algorithm>

#include "module/docview/WVGView.h"
#include "module/selection/text/EditedText.h"
#include "windows/dialogs/Beside.h"

namespace {

Rect areaOf(const TEXT& text, const document::Version& version) {
  Rect area;
  if (const auto caret = text.GetCaretInfo())
    area = Rect::between(rounded(caret->foot), rounded(caret->head));
  const auto layout = text.layout();
  for (WNodeHandle frame = text.FirstFrame(); frame; frame = text.NextFrame(frame)) {
    const document::Node& node = *version.find(frame.GetStaticID());
    for (const text::Quad& quad : layout->selection(text.GetSelection(), node.details->frame)) {
      for (const RealPoint corner : quad) area.include(rounded(node.transformation.map(corner)));
    }
  }
  return area;
}

/// On the screen; empty when nothing of it is in sight.
PixelRect seenSelection(WVGView& view) {
  const WVGDoc& document = *view.GetDocument();
  const TEXT* const edited = GetTextStreamBeingEditedOnscreen(document);
  // The window for its words is what the user looks at.
  if (textInDialog() || (!edited && document.selection().isEmpty())) return {};
  const Rect area =
      edited ? areaOf(*edited, document.version()) : document.GetSelectionInfo().GetSelectionBBox();
  const PixelPoint a = view.zoom().ZMCgiLPtoDP({area.left, area.top});
  const PixelPoint b = view.zoom().ZMCgiLPtoDP({area.right, area.bottom});
  const PixelRect seen = PixelRect{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) + 1,
                                   std::max(a.y, b.y) + 1}
                             .intersected(view.GetClientRect());
  const PixelPoint origin = view.ClientToScreen({});
  return seen.moved(origin.x, origin.y);
}

}  // namespace

void uncoverSelection(CWnd& window) {
  WVGView* const view = GetActiveVGView();
  const PixelRect seen = view ? seenSelection(*view) : PixelRect();
  if (!window.GetWindowRect().intersected(seen).isEmpty()) placeBeside(window, seen);
}
