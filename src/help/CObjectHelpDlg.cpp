/*
 * Shows a small popup of help topics for some objects and opens the manual at the one chosen.
 * ShowObjectHelp picks the objects, creates the dialog and tracks it until isDone(). A topic
 * button sets chosen_ as well, a cancel only isDone_, and the result is read while the dialog
 * still lives on the stack.
 */
#include "module/help/CObjectHelpDlg.h"

#include "base/Strings.h"
#include "module/app/HelpTopics.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/ObjectTopics.h"
#include "module/states/ContextMenus.h"
#include "names/commands.h"
#include "names/dialogs/ObjectHelp.h"
#include "names/texts/help.h"
#include "windows/dialogs/PopUp.h"

using enum dialogs::ObjectHelp::Control;

CObjectHelpDlg::CObjectHelpDlg(const document::Version& version,
                               const std::vector<document::NodeId>& objects)
    : CDialog(dialogs::objectHelp),
      topics_(topicsOf(version, objects)),
      isOne_(objects.size() == 1) {}

const MessageMap& CObjectHelpDlg::GetMessageMap() const {
  // The ids from object to effect must be consecutive and in the order of topics_, since a
  // button's distance from object is its index there.
  static const auto map = MessageMapOf<CObjectHelpDlg>(CDialog::GetMessageMap())
                              .commands(object, effect, &CObjectHelpDlg::OnTopic);
  return map;
}

bool CObjectHelpDlg::OnInitDialog() {
  SetDlgItemText(count, loadString(isOne_ ? texts::oneObjectSelected : texts::objectsSelected));
  std::vector<PlaceInManual> offered;
  for (std::size_t i = 0; i < topics_.size(); ++i) {
    // A topic without a place in the manual, or with one that is already offered, has its button
    // hidden. The first button of a shared place stays.
    const auto place = manualOn(topics_[i]);
    // Different topics may stand below one heading.
    const bool isNew = place && std::ranges::count(offered, *place) == 0;
    showItem(object + int(i), isNew);
    if (!isNew) continue;
    offered.push_back(*place);
    SetDlgItemText(object + int(i), place->heading);
  }
  return CDialog::OnInitDialog();
}

void CObjectHelpDlg::OnTopic(UINT button) {
  chosen_ = topics_[button - object];
  isDone_ = true;
}

void ShowObjectHelp(WVGView& view) {
  const WVGDoc& document = *view.GetDocument();
  std::vector<document::NodeId> objects = document.selection().ids();
  const document::NodeId clicked = GetContextMenuNode().GetStaticID();
  // The selection goes first; the clicked node counts only when nothing is selected and the
  // present version contains it.
  if (objects.empty() && document.version().find(clicked)) objects = {clicked};
  if (objects.empty()) return g_pVGApp->HtmlHelp(cmd::pageSetup);
  CObjectHelpDlg topics(document.version(), objects);
  if (!topics.Create(dialogs::objectHelp, g_pVGApp->mainFrame())) return;
  const PixelPoint at = CWnd::GetCursorPos();
  // The rectangle has no size: the popup is placed at the pointer alone.
  trackPopUp(topics, {at.x, at.y, at.x, at.y}, [&topics] { return topics.isDone(); });
  // Still 0 after a cancel, and then no help opens.
  if (topics.chosen() != 0) g_pVGApp->HtmlHelp(topics.chosen());
}
