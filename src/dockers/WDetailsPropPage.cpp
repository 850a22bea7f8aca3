#include "module/dockers/WDetailsPropPage.h"

#include "application/Measures.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/SelectionDetails.h"

using enum dialogs::SelectionDetails::Control;

WDetailsPropPage::WDetailsPropPage() : WDrawDockPPage(dialogs::selectionDetails) {}

void WDetailsPropPage::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document || !document->GetSelectionInfo().HasSelection()) return;
  const WSelectionInfo& selection = document->GetSelectionInfo();
  const Measures measures(document->version().preferences());
  const Rect& box = selection.GetSelectionBBox();
  SetDlgItemText(width, measures.across(box.width()));
  SetDlgItemText(height, measures.across(box.height()));
  SetDlgItemText(centre, measures.place(box.centre()));
  SetDlgItemText(turningPoint, measures.place(selection.GetSelectionCentre()));
}
