#include "module/finding/CFRWFindPage.h"

#include <algorithm>

#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/finding/SelectingFound.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/TryOut.h"
#include "module/selection/NodeTests.h"
#include "module/selection/text/EditedText.h"
#include "names/dialogs/FoundObjects.h"
#include "names/texts/finding.h"
#include "tools/base/Creation.h"
#include "windows/dialogs/Beside.h"

using document::NodeId;
using namespace finding;
namespace control = dialogs::FoundObjects;

namespace {

CFRWFindPage& theWindow() {
  static CFRWFindPage one;
  return one;
}

/// Where the search goes on after the drawing has changed: at the object that was shown, or else
/// behind the last one before it that is still there.
std::pair<std::size_t, bool> placeAfter(const std::vector<NodeId>& before, std::size_t place,
                                        bool isShown, const std::vector<NodeId>& now) {
  for (std::size_t i = std::min(place + isShown, before.size()); i-- > 0;) {
    const auto same = std::ranges::find(now, before[i]);
    if (same == now.end()) continue;
    const auto found = std::size_t(same - now.begin());
    return i == place ? std::pair(found, true) : std::pair(found + 1, false);
  }
  return {0, false};
}

/// The members of groups that were taken apart stand for these.
std::vector<NodeId> leftOf(const document::Version& before, const document::Version& now,
                           const std::vector<NodeId>& nodes) {
  std::vector<NodeId> left;
  const auto add = [&](const auto& self, NodeId id) -> void {
    if (now.find(id)) return left.push_back(id);
    if (const document::Node* const node = before.find(id))
      before.forEachChild(*node, [&](const document::Node& member) { self(self, member.id); });
  };
  for (const NodeId id : nodes) add(add, id);
  return left;
}

}  // namespace

CFRWFindPage::CFRWFindPage() : WTrackingDlg(dialogs::foundObjects) {}

const MessageMap& CFRWFindPage::GetMessageMap() const {
  using Window = CFRWFindPage;
  static const auto map = MessageMapOf<Window>(WTrackingDlg::GetMessageMap())
                              .command(control::next, &Window::OnFindNext)
                              .command(control::previous, &Window::OnFindPrevious)
                              .command(control::selectAll, &Window::OnSelectAllFound)
                              .command(control::edit, &Window::OnEditSearch)
                              .command(control::replace, &Window::OnReplace)
                              .command(control::replaceAll, &Window::OnReplaceAll);
  return map;
}

void CFRWFindPage::OpenFindPage(const CFindInfo& info) {
  theWindow().info_ = info;
  theWindow().replacement_.reset();
  theWindow().isInSelection_ = false;
  theWindow().begin();
}

void CFRWFindPage::OpenFindPage(const Replacement& replacement, bool inSelection) {
  theWindow().replacement_ = replacement;
  theWindow().isInSelection_ = inSelection;
  theWindow().begin();
}

CFRWFindPage* CFRWFindPage::GetFindPage() {
  return theWindow().GetSafeHwnd() ? &theWindow() : nullptr;
}

const std::optional<Replacement>& CFRWFindPage::lastReplacement() {
  return theWindow().replacement_;
}

void CFRWFindPage::begin() {
  if (WVGDoc* const document = GetActiveVGDocIfIdle()) {
    restartBaseState();
    closeContainers(*document, countOfOwnContainers(*document));
  }
  forget();
  if (!GetSafeHwnd()) {
    Create(dialogs::foundObjects);
    return;
  }
  showMode();
  SetActiveWindow();
  OnFindNext();
}

bool CFRWFindPage::OnInitDialog() {
  showMode();
  closedHeard_ = news().documentClosed.listen([this](WVGDoc& document) {
    if (searched_.GetDocument() != &document) return;
    forget();
    tell(loadString(texts::searchClosed));
  });
  const bool focusToFirst = WTrackingDlg::OnInitDialog();
  CenterIfNotRestored(g_pVGApp->mainFrame());
  OnFindNext();
  return focusToFirst;
}

void CFRWFindPage::OnCancel() {
  forget();
  closedHeard_ = {};
  WTrackingDlg::OnCancel();
}

void CFRWFindPage::forget() {
  searched_ = {};
  version_.reset();
  found_ = {};
  scope_.clear();
  place_ = 0;
  isShown_ = false;
}

std::size_t CFRWFindPage::countOfOwnContainers(const WVGDoc& document) const {
  const std::vector<NodeId>& open = document.version().data().openContainers;
  const auto first = std::ranges::find_if(
      open, [&](NodeId id) { return std::ranges::count(opened_, document.handle(id)) > 0; });
  return std::size_t(first - open.begin());
}

void CFRWFindPage::showMode() {
  const bool replaces = replacement_.has_value();
  SetWindowText(loadString(replaces ? texts::searchReplaceTitle : texts::searchTitle));
  for (const int id : {control::replace, control::replaceAll}) showItem(id, replaces);
  showItem(control::edit, !replaces);
}

ObjectTest CFRWFindPage::test(const document::Version& version) const {
  return replacement_ ? changes(*replacement_, version) : MatchesFindCriteria(info_, version);
}

std::size_t CFRWFindPage::firstFromHere() const {
  const std::vector<const document::Node*> pages = version_->pages();
  const auto active = std::ranges::find(pages, page_, &document::Node::id);
  const auto isHere = [&](NodeId id) {
    const document::Node* const page =
        version_->pageOf(*selection::seenAs(*version_, *version_->find(id)));
    return std::find(active, pages.end(), page) != pages.end();
  };
  const auto first = std::ranges::find_if(found_.objects, isHere);
  return first == found_.objects.end() ? 0 : std::size_t(first - found_.objects.begin());
}

WVGDoc* CFRWFindPage::look() {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return nullptr;
  if (CurrentlyEditingTextOnscreen(*document)) restartBaseState();
  if (searched_.GetDocument() != document) {
    forget();
    searched_ = document->handle(document::pagesRoot);
    scope_ = document->selection().ids();
    openBefore_ = countOfOwnContainers(*document);
  }
  openBefore_ = std::min(openBefore_, document->version().data().openContainers.size());
  const NodeId page = document->version().data().activePage;
  const bool isElsewhere = std::exchange(page_, page) != page;
  if (!version_ || !document->version().isSameAs(*version_)) {
    const document::Version now = document->latest();
    if (version_) scope_ = leftOf(*version_, now, scope_);
    version_ = now;
    const document::Version whole = withOpenContainers(*version_, openBefore_);
    const FoundObjects before = std::exchange(
        found_, GatherFoundObjects(whole, test(whole), isInSelection_ ? &scope_ : nullptr));
    std::tie(place_, isShown_) = placeAfter(before.objects, place_, isShown_, found_.objects);
  }
  if (isElsewhere) {
    place_ = firstFromHere();
    isShown_ = false;
  }
  return document;
}

void CFRWFindPage::step(Way way) {
  WVGDoc* const document = look();
  if (!document) return;
  const std::size_t count = found_.objects.size();
  if (count == 0) return tellOfReach(loadString(texts::searchNone));
  if (way == Way::backwards && !hasPrevious()) return tellPlace();
  if (way == Way::forwards && isShown_) ++place_;
  if (way == Way::backwards) place_ = place_ == 0 ? count - 1 : place_ - 1;
  if (place_ >= count) {
    place_ = 0;
    isShown_ = false;
    document->TreeMgr()->ClearSel();
    return tellOfReach(loadString(texts::searchEnd));
  }
  show(*document, found_.objects[place_]);
  tellPlace();
}

void CFRWFindPage::show(WVGDoc& document, NodeId object) {
  const News::Pause pause;
  showFound(document, object, openBefore_);
  std::erase_if(opened_, [&](const WNodeHandle& each) { return each.GetDocument() == &document; });
  const std::vector<NodeId>& open = document.version().data().openContainers;
  for (std::size_t i = openBefore_; i < open.size(); ++i)
    opened_.push_back(document.handle(open[i]));
  page_ = document.version().data().activePage;
  isShown_ = true;
  // The window makes way for what it has found.
  const PixelRect place = TryOut(document).selectionOnScreen();
  if (!GetWindowRect().intersected(place).isEmpty()) placeBeside(*this, place);
}

void CFRWFindPage::tell(const std::string& answer) {
  SetDlgItemText(control::answer, answer);
  enableItem(control::previous, hasPrevious());
}

void CFRWFindPage::tellPlace() {
  tellOfReach(filled(loadString(texts::searchPlace), {withSeparators(int(place_) + 1),
                                                      withSeparators(int(found_.objects.size()))}));
}

void CFRWFindPage::tellOfReach(std::string answer) {
  const auto add = [&answer](std::size_t count, TextId one, TextId several) {
    if (count > 0) answer += ' ' + counted(count, one, several);
  };
  add(found_.onClosedLayers, texts::searchOneOutOfReach, texts::searchOutOfReach);
  add(found_.outsideContainer, texts::searchOneOutsideContainer, texts::searchOutsideContainer);
  add(found_.hidden, texts::searchOneHidden, texts::searchHidden);
  tell(answer);
}

void CFRWFindPage::OnSelectAllFound() {
  WVGDoc* const document = look();
  if (!document) return;
  const News::Pause pause;
  closeContainers(*document, openBefore_);
  look();
  if (found_.objects.empty()) return tellOfReach(loadString(texts::searchNone));
  const auto answer = SelectAllFound(*document, found_.objects);
  page_ = document->version().data().activePage;
  place_ = 0;
  isShown_ = false;
  if (answer) tell(*answer);
}

void CFRWFindPage::OnEditSearch() {
  CFindInfo info = info_;
  if (RunFindWizard(info, CFRWizardSheet::FirstPage::what)) OpenFindPage(info);
}

void CFRWFindPage::OnReplace() {
  WVGDoc* const document = look();
  if (!document || !replacement_) return;
  // The user may have looked at something else meanwhile: then he is shown first what is meant.
  const document::Version& version = document->version();
  const bool isMeant = isShown_ && place_ < found_.objects.size() &&
                       document->selection().contains(
                           selection::seenAs(version, *version.find(found_.objects[place_]))->id);
  if (!isMeant) return OnFindNext();
  // Who takes the change back doesn't want to go through the containers first that open for the
  // next object.
  Replaced replaced;
  const Result done = document::allOrNothing(*document, [&] {
    const auto changed = ApplyReplacement(*document, *replacement_, {found_.objects[place_]});
    if (!changed) return changed.result();
    replaced = *changed;
    OnFindNext();
    return Result();
  });
  tools::report(done);
  if (done && replaced.locked > 0) tell(loadString(texts::searchOneLocked));
}

void CFRWFindPage::OnReplaceAll() {
  WVGDoc* const document = look();
  if (!document || !replacement_) return;
  const auto replaced = ApplyReplacement(*document, *replacement_, found_.objects);
  tools::report(replaced.result());
  if (replaced) tellReplaced(*replaced);
}

void CFRWFindPage::tellReplaced(const Replaced& replaced) {
  std::string answer = replaced.count == 0 ? loadString(texts::searchNoneReplaced)
                                           : counted(replaced.count, texts::searchOneReplaced,
                                                     texts::searchReplaced);
  if (replaced.locked > 0)
    answer += ' ' + counted(replaced.locked, texts::searchOneLocked, texts::searchLocked);
  tellOfReach(answer);
}
