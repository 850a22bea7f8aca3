/*
 * Lays all pages of a drawing over the page view and puts things back when it ends. SM_START
 * creates the WPageImageMgr and SM_END destroys it; in between, pages_ being set is the sign that
 * the pages are shown, and keys, commands and chosenPages test it first. Page commands work on the
 * pages chosen there, and pages that they make become the new choice.
 */
#include "module/pagesorter/CStateViewPageSorter.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/TransactionTable.h"
#include "document/operations/Layers.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGView.h"
#include "module/pagesorter/SorterCommands.h"
#include "module/pagesorter/WPageImageMgr.h"
#include "names/commands.h"
#include "names/texts/pages.h"

namespace {

WVGView& viewOf(CZozivorView& view) {
  return static_cast<WVGView&>(view);
}

}  // namespace

bool isAboutPages(document::Operation operation, const std::string& name) {
  // The name is compared with the loaded text, so a renaming counts only if its step bears exactly
  // that text.
  return document::transactionType(operation).about == document::About::pages ||
         (operation == document::Operation::rename && name == loadString(texts::pagesRename));
}

// Defined here because the header merely declares WPageImageMgr, and the unique_ptr needs the
// complete type to destroy it.
CStateViewPageSorter::CStateViewPageSorter() = default;
CStateViewPageSorter::~CStateViewPageSorter() = default;

void CStateViewPageSorter::HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM) {
  switch (message) {
    case SM_START:
      return start(view);
    case SM_END:
      return end(view);
    case WM_CANCELMODE:
      if (!pages_) return;
      pages_->cancel();
      pages_->keepName();
      return;
    case WM_KEYDOWN:
      if (pages_) pages_->onKey(int(wParam.number()));
      return;
  }
}

void CStateViewPageSorter::start(CZozivorView& view) {
  WVGDoc& document = *viewOf(view).GetDocument();
  WDesktopPageView* const place = viewOf(view).pageView();
  if (!place || pages_) return;
  // Selection and page are noted before ClearSel empties the selection; end needs both.
  selection_ = document.selection();
  page_ = document.version().data().activePage;
  document.TreeMgr()->ClearSel();
  pages_ = std::make_unique<WPageImageMgr>(document);
  // If the window can't be made, pages_ is null again and the state acts as if never started.
  if (!pages_->create(*place)) return pages_.reset();
  place->cover(pages_.get());
  pages_->select({document.handle(page_)});
  pages_->SetFocus();
}

void CStateViewPageSorter::end(CZozivorView& view) {
  if (!pages_) return;
  WVGDoc& document = *viewOf(view).GetDocument();
  // The page view was given a bare pointer, so it has to let go before reset destroys the manager.
  if (WDesktopPageView* const place = viewOf(view).pageView()) place->cover(nullptr);
  pages_.reset();
  // The bars told of the chosen pages.
  document.GetSelectionInfo().Invalidate();
  // Taken out before the return below, so that no old selection stays behind in either case.
  const document::Selection selection = std::exchange(selection_, {});
  // Its window is closed from another one, where the user goes on with what he has selected there.
  if (GetActiveVGView() != &view) return;
  view.SetFocus();
  // On another page the user begins with nothing selected, as always.
  if (document.version().data().activePage == page_) document.TreeMgr()->restore(selection);
}

bool CStateViewPageSorter::TakesKey(CZozivorView&, int key) {
  return pages_ && pages_->takesKey(key);
}

document::Nodes CStateViewPageSorter::chosenPages() const {
  return pages_ ? pages_->GetSelectedPageNodes() : document::Nodes();
}

bool CStateViewPageSorter::OnCommand(CZozivorView& view, UINT command, CCmdUI* ui) {
  if (!pages_) return false;
  WVGDoc& document = *viewOf(view).GetDocument();
  switch (command) {
    case cmd::undo:
    case cmd::undoSteps:
    case cmd::redo:
    case cmd::redoSteps:
      // What is possible the drawing itself does.
      if (stepsWithinReach(document, command == cmd::undo || command == cmd::undoSteps) > 0) {
        return false;
      }
      // No step about pages is within reach. The command still counts as handled, or the drawing
      // would undo something that can't be seen here.
      if (ui) ui->Enable(false);
      return true;
    case cmd::renamePage:
      // With ui the call just asks how the command should look; without it the command is carried
      // out.
      if (ui) {
        ui->Enable(chosenPages().size() == 1);
      } else {
        pages_->RenameSelected();
      }
      return true;
  }
  const SorterCommand* const own = sorterCommand(command);
  if (!own) return false;
  const document::Nodes chosen = chosenPages();
  // Pages stay as they are while the user is inside a container.
  const bool isPossible = !document.IsEditingContainer() && own->isPossible(document, chosen);
  if (ui) {
    ui->Enable(isPossible);
  } else if (isPossible) {
    // An empty result leaves the choice of pages as it is.
    if (const document::Nodes made = own->run(document, chosen); !made.empty())
      pages_->select(made);
  }
  return true;
}
