#include "module/dockers/WDetailsPropPage.h"

#include <set>

#include "application/Measures.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/SelectionDetails.h"
#include "text/Survey.h"

namespace {

/// In the selected texts, or nothing without any. A text counts once, however many frames it has.
std::optional<int> wordsOf(const WVGDoc& document) {
  std::set<std::shared_ptr<const text::Layout>> texts;
  const document::Version& version = document.version();
  for (const document::NodeId id : objectsMeant(version, document.selection().ids(), {})) {
    const document::Node& node = *version.find(id);
    if (node.details && node.details->layout) texts.insert(node.details->layout);
  }
  if (texts.empty()) return std::nullopt;
  int words = 0;
  for (const auto& each : texts) words += text::statisticsOf(*each).words;
  return words;
}

}  // namespace

using enum dialogs::SelectionDetails::Control;

WDetailsPropPage::WDetailsPropPage() : WDrawDockPPage(dialogs::selectionDetails) {}

void WDetailsPropPage::Refresh() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || !document->GetSelectionInfo().HasSelection()) return;
  const WSelectionInfo& selection = document->GetSelectionInfo();
  const Measures measures(document->version());
  const Rect& box = selection.GetSelectionBBox();
  const RealPoint size =
      groundOfSelection(*document).sizeOf(document->version(), document::selectedNow(*document));
  SetDlgItemText(width, measures.across(size.x));
  SetDlgItemText(height, measures.across(size.y));
  SetDlgItemText(centre, measures.place(box.centre()));
  SetDlgItemText(turningPoint, measures.place(selection.GetSelectionCentre()));
  const std::optional<int> count = wordsOf(*document);
  showItem(wordsCaption, count.has_value());
  showItem(words, count.has_value());
  if (count) SetDlgItemText(words, std::to_string(*count));
}
