#include "module/selection/UncoveredSelection.h"

#include <algorithm>

#include "module/docview/WVGDoc.h"
#include "module/frame/TryOut.h"
#include "module/selection/text/EditedText.h"
#include "windows/dialogs/Beside.h"

namespace {

/// With the lines around it, which tell what the letters are about.
Rect areaOf(const TEXT& text, const document::Version& version) {
  Rect area;
  double line = 0;
  if (const auto caret = text.GetCaretInfo()) {
    area = Rect::between(rounded(caret->foot), rounded(caret->head));
    line = length(caret->head - caret->foot);
  }
  const auto layout = text.layout();
  for (WNodeHandle frame = text.FirstFrame(); frame; frame = text.NextFrame(frame)) {
    const document::Node& node = *version.find(frame.GetStaticID());
    for (const text::Quad& quad : layout->selection(text.GetSelection(), node.details->frame)) {
      for (const RealPoint corner : quad) area.include(rounded(node.transformation.map(corner)));
    }
  }
  return area.grown(toUnit(2 * line));
}

/// On the screen; empty when nothing of it is in sight.
PixelRect seenSelection(const WVGDoc& document) {
  const TEXT* const edited = GetTextStreamBeingEditedOnscreen(document);
  // The window for its words is what the user looks at.
  if (textInDialog() || (!edited && document.selection().isEmpty())) return {};
  return onScreen(edited ? areaOf(*edited, document.version())
                         : document.GetSelectionInfo().GetSelectionBBox());
}

}  // namespace

void uncoverSelection(CWnd& window) {
  const WVGDoc* const document = GetActiveVGDoc();
  const PixelRect seen = document ? seenSelection(*document) : PixelRect();
  if (!window.GetWindowRect().intersected(seen).isEmpty()) placeBeside(window, seen);
}
