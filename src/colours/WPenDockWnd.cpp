/*
 * Shows the outline of the selection in a panel and applies what the user changes in it. On idle
 * messages refresh loads the present outline, but keeps unapplied changes as long as the target is
 * the same. changed applies an edit at once, or tries it out while stepping goes on; with the
 * check off, edits wait for the button. An outline picked elsewhere comes in through WindowProc as
 * WM_SHOWOUTLINE.
 */
#include "module/colours/WPenDockWnd.h"

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/operations/Properties.h"
#include "fills/Relaying.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/TryOut.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "names/dialogs/OutlinePanel.h"
#include "names/texts/colours.h"
#include "names/texts/editing.h"

namespace {

using fills::Outline;

namespace ui = dialogs::OutlinePanel;

constexpr PixelSize previewSize{232, 48};

/// For as long as the program runs.
bool usesPenAtOnce = true;

Unit unitOfWidths() {
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? document->version().preferences().GetOutlineThicknessUnits() : Unit::millimetre;
}

Resolution resolutionOfWidths() {
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? rulerResolution(document->version().preferences()) : Resolution();
}

}  // namespace

WPenDockWnd::WPenDockWnd()
    : OutlinePage(dialogs::outlinePanel, Outline(), unitOfWidths(), previewSize) {
  onChange = [this] { changed(); };
}

LRESULT WPenDockWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  // There is no return here, so the base class gets the idle message as well.
  if (message == WM_IDLEUPDATECMDUI) refresh();
  if (message == WM_SHOWOUTLINE) {
    if (const auto* const taken = lParam.record<Outline>()) {
      take(*taken);
      show();
    }
    return 1;
  }
  return OutlinePage::WindowProc(message, wParam, lParam);
}

void WPenDockWnd::bind() {
  OutlinePage::bind();
  bindButton(ui::takeOver,
             [] { AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::takeOutlineIntoPanel); });
  bindCheck(
      ui::atOnce, [] { return usesPenAtOnce; }, [](bool on) { usesPenAtOnce = on; });
  bindButton(ui::apply, [this] {
    // What has been typed is taken over first; if that fails, nothing is applied.
    if (takeTyped()) apply();
  });
}

void WPenDockWnd::showRest() {
  OutlinePage::showRest();
  const WTBItemsMgr items;
  enableItem(ui::takeOver, GetActiveVGDocIfIdle() != nullptr);
  enableItem(ui::apply, items.isAvailable() && isChanged());
}

/// What the user has set for the selected objects does not go to others.
void WPenDockWnd::refresh() {
  const ChangeTarget now = ChangeTarget::now();
  const fills::OutlinePtr present = WTBItemsMgr().someOutline();
  const bool isOther = std::exchange(target_, now) != now;
  // For the same target, pending changes stay and an outline already shown is not loaded again.
  // Another target discards them.
  if (!isOther && (isChanged() || present == shown_)) return;
  shown_ = present;
  begin(present->isNone() ? Outline() : *present);
  // Stands outside the condition below, where || would skip the exchange whenever the unit differs
  // and leave the old resolution in place.
  const bool hasOtherPixels =
      std::exchange(resolution, resolutionOfWidths()) != resolutionOfWidths();
  if (unit != unitOfWidths() || hasOtherPixels) showIn(unitOfWidths());
  show();
}

/// With nothing selected the outline is for all that is drawn next: that is not done in passing.
void WPenDockWnd::changed() {
  const WTBItemsMgr items;
  if (!usesPenAtOnce || !isChanged() || items.target() != ItemGroupTarget_Selection) return;
  if (!isStepping()) return apply();
  tryWhileHeld([this] { (void)LogLook(*GetActiveVGDoc(), changes()); });
}

void WPenDockWnd::apply() {
  tryWhileHeld({});
  if (!checkDashes()) return;
  const WTBItemsMgr items;
  if (!items.isAvailable()) return MessageBeep();
  // Read before begin makes the present outline the new starting point, from which changes are
  // counted afresh.
  const Each<Outline> wanted = changes();
  begin(outline);
  items.apply(wanted);
  refresh();
}

void WPenDockWnd::OnOK() {
  if (isChanged()) apply();
}

Result SendOutlineToPenDocker(WVGDoc& document, const WNodeHandle& object) {
  const document::Node* const node = document.version().find(object.GetStaticID());
  if (!node) return Result::failure(texts::pickingNothingThere);
  if (!node->outline || node->outline->isNone()) return Result::failure(texts::coloursNoOutline);
  const Outline outline = fills::penOnPage(*node->outline, node->transformation);
  // The outline is a local variable that is only lent: the panel has to take what it needs before
  // this call returns.
  g_pVGApp->mainFrame()->SendMessageToDocker(dockerIds::pen, WM_SHOWOUTLINE, {},
                                             LPARAM::lent(outline));
  return {};
}
