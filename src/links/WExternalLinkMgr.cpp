/*
 * Runs the panel that lists the links of the active drawing with their states, and carries out
 * commands on the selected rows. The rows live in a list model shared with the control; the panel
 * follows the drawing, picks the rows to check and writes states back. Bookmarks and symbols are
 * answered at once, while files and web links go to a checker that reports back by a window
 * message. Commands then choose their objects by kind and by the state last written, so what can
 * be updated or fixed depends on a check having been made before.
 */
#include "module/links/WExternalLinkMgr.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/operations/BitmapPixels.h"
#include "filters/LinkedPictures.h"
#include "filters/WFilterManager.h"
#include "framework/Commands.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/DialogItems.h"
#include "module/frame/CMainFrame.h"
#include "module/links/LinkOpening.h"
#include "module/links/LinkedObjects.h"
#include "module/selection/ObjectKinds.h"
#include "module/symbols/ISymbolManager.h"
#include "names/commands.h"
#include "names/dialogs/ExternalLinks.h"
#include "names/dialogs/LinkProperties.h"
#include "names/texts/links.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"

namespace ui = dialogs::ExternalLinks;

namespace links {

namespace {

// Whatever the manager reports besides broken and outdated counts as valid.
LinkState stateOfSymbol(const WNodeHandle& definition) {
  switch (ISymbolManager::instance().CheckLink(definition)) {
    case ISymbolManager::Link::broken:
      return LinkState::broken;
    case ISymbolManager::Link::outdated:
      return LinkState::changed;
    default:
      return LinkState::valid;
  }
}

// The two kinds for which the drawing keeps a file link, and so the ones that can be updated,
// embedded or found again as files.
bool followsFile(const Link& link) {
  return link.kind == LinkKind::picture || link.kind == LinkKind::embeddedFile;
}

// The manager's method is passed in, so breaking, updating and fixing share this loop. Each result
// is reported on its own, and a failure does not keep the next symbol from being tried.
void forEachSymbol(const document::Nodes& symbols, Result (ISymbolManager::*change)(WNodeHandle)) {
  for (const WNodeHandle& symbol : symbols)
    tools::report((ISymbolManager::instance().*change)(symbol));
}

/// A drawing may come from anybody, and its servers learn that it was opened: they are asked when
/// the user has chosen it.
ServerQuestions wantedQuestions() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  return {preferences.GetELMEnableUrlChecking(),
          std::chrono::minutes(preferences.GetELMTimeInterval())};
}

// Reads only the header of the file, not its pixels. The dialog shows the size as the file has it
// now, and the resolution that follows from the picture's size on the page.
void showProperties(const document::PictureLink& link, const document::Node& picture) {
  namespace ui = dialogs::LinkProperties;
  // Tested before the file is opened, so the user gets the text about a missing file instead of an
  // error from reading.
  if (!filters::linkWithinReach(link)) return ShowWarningText(missingText(link.file));
  const auto file = InputFile::open(link.file);
  const filters::Filter* const filter = WFilterManager::instance().AutosenseFile(link.file);
  const auto header = file && filter ? filter->readHeader(*file) : file.result();
  if (!header) return tools::report(header.result());
  const bool hasPixels = !header->size.isEmpty();
  const auto show = [&](CDialog& dialog, const MSG& message) -> std::optional<LRESULT> {
    if (message.message != WM_INITDIALOG) return std::nullopt;
    const auto number = [](double value) { return std::to_string(std::lround(value)); };
    dialog.SetDlgItemText(ui::file, link.file);
    // A format without a size in pixels shows its path alone; the division below would have no
    // meaning for it.
    if (!hasPixels) return std::nullopt;
    // What counts is how large it is on the page, whatever the file says.
    const RealPoint onPage = document::sizeOfImage(picture);
    // Pixels divided by the width on the page in inches: 600 pixels across a picture two inches
    // wide give 300. The two directions are worked out apart, since a stretched picture has a
    // different value for each.
    const double across = header->size.width / onPage.x * unitsPerInch,
                 down = header->size.height / onPage.y * unitsPerInch;
    dialog.SetDlgItemText(ui::size,
                          filled(loadString(texts::linksSizeValue),
                                 {number(header->size.width), number(header->size.height)}));
    // Taken from the image that the drawing holds, unlike the size, which comes from the file.
    dialog.SetDlgItemText(ui::kind, FormatBitmapColorModeText(*picture.details->image));
    dialog.SetDlgItemText(ui::resolution, filled(loadString(texts::linksResolutionValue),
                                                 {number(across), number(down)}));
    return std::nullopt;
  };
  RunModalDialogBox(nullptr, show, dialogs::linkProperties);
}

}  // namespace

// Null when there is no main frame or no such panel in it, so callers must test the result.
WExternalLinkMgr* WExternalLinkMgr::present() {
  CMainFrame* const frame = g_pVGApp->mainFrame();
  return frame ? dynamic_cast<WExternalLinkMgr*>(frame->dockerWindow(id)) : nullptr;
}

WExternalLinkMgr::WExternalLinkMgr() : WDrawDockPPage(dialogs::externalLinks) {}

// The map is built once, at the first call, and serves all panels of this class. Handlers
// therefore take the panel as an argument; a captured one could be gone by the time they run.
const MessageMap& WExternalLinkMgr::GetMessageMap() const {
  using Panel = WExternalLinkMgr;
  using Test = bool (*)(const Panel&);
  static const auto map = [this] {
    MessageMapOf<Panel> map(WDrawDockPPage::GetMessageMap());
    // Adds a command with the test that enables it. The idle document is asked for first, so the
    // tests may use the active document without looking for null.
    const auto add = [&map](UINT command, void (Panel::*work)(), Test isPossible) {
      map.command(command, work).update(command, [isPossible](Panel& panel, CCmdUI& ui) {
        ui.Enable(GetActiveVGDocIfIdle() && isPossible(panel));
      });
    };
    // Symbols are left out because their entry stands for a definition, not for an object on a
    // page.
    add(cmd::selectLinkedObject, &Panel::OnSelect, [](const Panel& panel) {
      const auto* const entry = panel.chosen();
      return entry && entry->link.kind != LinkKind::symbol &&
             canShowObject(*GetActiveVGDoc(), entry->node);
    });
    add(cmd::openLink, &Panel::OnOpen, [](const Panel& panel) {
      const auto* const entry = panel.chosen();
      // A browser may know more of a page than a question to its server has told.
      return entry && entry->link.kind != LinkKind::symbol &&
             (entry->state != LinkState::broken || entry->link.kind == LinkKind::web);
    });
    add(cmd::embedLinkedFile, &Panel::OnEmbed,
        [](const Panel& panel) { return !panel.followers().empty() || !panel.symbols().empty(); });
    // One changed link among the selected is enough; OnUpdate picks out the changed ones by the
    // same filter.
    add(cmd::updateLink, &Panel::OnUpdate, [](const Panel& panel) {
      return !panel.followers(LinkState::changed).empty() ||
             !panel.symbols(LinkState::changed).empty();
    });
    // Needs exactly one selected row, since the file dialog asks about a single file.
    add(cmd::fixBrokenLink, &Panel::OnFix, [](const Panel& panel) {
      return panel.chosen() && (!panel.followers(LinkState::broken).empty() ||
                                !panel.symbols(LinkState::broken).empty());
    });
    // Off while a check is running; WM_LINKCHECKDONE refreshes the controls, so that it comes back
    // afterwards.
    add(cmd::refreshLinks, &Panel::OnRefreshList,
        [](const Panel& panel) { return !panel.rows_->rows().empty() && !panel.isChecking(); });
    add(cmd::checkLinksAgain, &Panel::OnCheckAgain, [](const Panel& panel) {
      return !panel.list().selectedRows().empty() && !panel.isChecking();
    });
    add(cmd::linkProperties, &Panel::OnProperties, [](const Panel& panel) {
      const auto* const entry = panel.chosen();
      return entry && entry->link.kind == LinkKind::picture && entry->state != LinkState::broken;
    });
    // Not added through the helper above: this is a preference, and it can be switched without a
    // document.
    map.command(cmd::largeLinkPictures,
                [](Panel& panel) {
                  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
                  preferences.SetELMEnableLargeBitmaps(!preferences.GetELMEnableLargeBitmaps());
                  panel.showPictureSize();
                })
        .update(cmd::largeLinkPictures, [](Panel&, CCmdUI& ui) {
          ui.Enable();
          ui.SetCheck(g_pVGApp->GetAppPrefs().GetELMEnableLargeBitmaps());
        });
    // Activating a row calls OnSelect without the enabling test, which is why OnSelect looks at
    // the entry and its kind itself.
    map.notify(RWN_ACTIVATED, ui::links, [](Panel& panel, NMROWS&) { panel.OnSelect(); })
        .notify(RWN_SELCHANGED, ui::links,
                [](Panel& panel, NMROWS&) { panel.UpdateDialogControls(); })
        .message(linksAnswered, &Panel::OnAnswers)
        .message(WM_LINKCHECKDONE, [](Panel& panel) { panel.UpdateDialogControls(); })
        .message(WM_CONTEXTMENU, [](Panel& panel, WPARAM, LPARAM place) {
          g_pVGApp->mainFrame()->showPanelMenu("External links", place.point(), &panel);
        });
    return map;
  }();
  return map;
}

CRowsCtrl& WExternalLinkMgr::list() const {
  return *GetDlgItem<CRowsCtrl>(ui::links);
}

bool WExternalLinkMgr::OnInitDialog() {
  constexpr int stateWidth = 96, pageWidth = 46;
  list().SetColumns({{loadString(texts::linksStateColumn), stateWidth},
                     {loadString(texts::linksNameColumn), 0},
                     {loadString(texts::linksPageColumn), pageWidth}});
  // The control reads from the model that the panel goes on changing, so each change there has to
  // be followed by Refresh or RefreshCells.
  list().SetModel(rows_);
  showPictureSize();
  for (const int button : {ui::embed, ui::update, ui::fix, ui::open, ui::refresh}) {
    // The buttons carry the numbers of their commands. A button added to this list must have a
    // registered command, because the result is used without a test.
    const framework::Command* const command = framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command->icon);
    GetDlgItem(button)->SetToolTip(command->caption);
  }
  return WDrawDockPPage::OnInitDialog();
}

void WExternalLinkMgr::showPictureSize() {
  constexpr int small = 16, large = 40, margin = 4;
  const bool isLarge = g_pVGApp->GetAppPrefs().GetELMEnableLargeBitmaps();
  rows_->setPictureSide(isLarge ? large : small);
  // Large pictures of 40 need rows of at least 44; for small ones the zero sets no least height.
  list().SetLeastRowHeight(isLarge ? large + margin : 0);
}

// Only rows that are new are checked, apart from bookmarks. The rest keep their state, so a change
// in the drawing does not send the same questions to servers again.
void WExternalLinkMgr::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  const std::vector<RowId> added = rows_->follow(document);
  list().Refresh();
  const bool hasLinks = !rows_->rows().empty();
  showItem(ui::links, hasLinks);
  showItem(ui::nothing, !hasLinks);
  std::vector<RowId> toCheck = added;
  // Where a bookmark leads may have come, gone or got another name.
  for (const RowId row : rows_->rows()) {
    // A new bookmark is already in the list and must not be added twice.
    const bool isNew = std::ranges::count(added, row) > 0;
    if (!isNew && rows_->find(row)->link.kind == LinkKind::bookmark) toCheck.push_back(row);
  }
  if (!toCheck.empty()) check(toCheck, wantedQuestions());
  UpdateDialogControls();
}

// Sorts the rows by how they can be answered. Rows whose entry or node is gone are skipped, and
// without an active document nothing is checked.
void WExternalLinkMgr::check(const std::vector<RowId>& rows, const ServerQuestions& servers) {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  std::vector<LinkQuestion> questions;
  std::optional<decltype(bookmarksOf(document->version()))> bookmarks;
  for (const RowId row : rows) {
    const LinkList::Entry* const entry = rows_->find(row);
    const document::Node* const node = entry ? document->version().find(entry->node) : nullptr;
    if (!node) continue;
    if (entry->link.kind == LinkKind::bookmark) {
      // Collected when the first bookmark link turns up and then used for the others of this call,
      // so a list without such links does not pay for it.
      if (!bookmarks) bookmarks = bookmarksOf(document->version());
      const bool isThere = bookmarks->contains(bookmarkIn(entry->link.target));
      rows_->setState(row, isThere ? LinkState::valid : LinkState::broken);
    } else if (entry->link.kind == LinkKind::symbol) {
      rows_->setState(row, stateOfSymbol(document->handle(*node)));
    } else {
      // The question takes the link along with the row, so that the answer can later be compared
      // with what the row holds by then.
      questions.push_back({row, entry->link, {}});
      // For files the checker also gets the link as the drawing has it.
      if (followsFile(entry->link)) questions.back().known = document::fileLinkOf(*node);
    }
  }
  // The states set above show at once, without waiting for the checker. The rows themselves are
  // the same, so redrawing the cells is enough.
  list().RefreshCells();
  if (!questions.empty()) check_.start(GetSafeHwnd(), std::move(questions), servers);
}

// Checks all files in the list, whether selected or not. Web links are filtered out before, so the
// question settings can stay at their defaults.
void WExternalLinkMgr::RefreshLinkedBitmaps() {
  std::vector<RowId> followers = rows_->rows();
  std::erase_if(followers, [this](RowId row) { return !followsFile(rows_->find(row)->link); });
  check(followers, {});
}

// The list may have changed while the checker was at work. An answer is dropped when its row is
// gone or now holds another link, or a new link would get the state of an old one.
void WExternalLinkMgr::OnAnswers(std::vector<LinkAnswer>& answers) {
  for (const auto& [question, state] : answers) {
    const LinkList::Entry* const entry = rows_->find(question.row);
    if (entry && entry->link == question.link) rows_->setState(question.row, state);
  }
  list().RefreshCells();
  // Updating and fixing depend on the states, so their buttons may change with the answers.
  UpdateDialogControls();
}

// Null for no selection and for several rows alike; commands on a single link rely on this.
const LinkList::Entry* WExternalLinkMgr::chosen() const {
  const std::vector<RowId> rows = list().selectedRows();
  return rows.size() == 1 ? rows_->find(rows.front()) : nullptr;
}

// Looks at the selected rows only. Handles are given back, so the caller can keep them while the
// drawing changes.
document::Nodes WExternalLinkMgr::objectsOf(bool (*isWanted)(const Link& link),
                                            std::optional<LinkState> state) const {
  document::Nodes objects;
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return objects;
  for (const RowId row : list().selectedRows()) {
    const LinkList::Entry* const entry = rows_->find(row);
    // Without a wanted state the entry's state is compared with itself, so all states pass.
    if (entry && isWanted(entry->link) && state.value_or(entry->state) == entry->state)
      objects.push_back(document->handle(entry->node));
  }
  return objects;
}

// Takes files whatever their state when none is given, as embedding needs it; updating and fixing
// ask for one state.
document::Nodes WExternalLinkMgr::followers(std::optional<LinkState> state) const {
  document::Nodes objects = objectsOf(&followsFile, state);
  // One of them would keep all others back.
  std::erase_if(objects, [](const WNodeHandle& object) {
    return !canBeUpdated(object.GetDocument()->version(), *nodeOf(object));
  });
  return objects;
}

document::Nodes WExternalLinkMgr::symbols(std::optional<LinkState> state) const {
  return objectsOf([](const Link& link) { return link.kind == LinkKind::symbol; }, state);
}

void WExternalLinkMgr::OnSelect() {
  const LinkList::Entry* const entry = chosen();
  if (entry && entry->link.kind != LinkKind::symbol) showObject(*GetActiveVGDoc(), entry->node);
}

void WExternalLinkMgr::OnOpen() {
  if (const LinkList::Entry* const entry = chosen()) openLink(*GetActiveVGDoc(), entry->link);
}

// Files and symbols go separate ways. The files are embedded without a question here; the question
// is about the symbols alone, and cancelling it does not take the files back.
void WExternalLinkMgr::OnEmbed() {
  WVGDoc& document = *GetActiveVGDoc();
  // Taken before the files are embedded, so that a change of the list by that work cannot alter
  // which symbols are meant.
  const document::Nodes chosenSymbols = symbols();
  if (const document::Nodes files = followers(); !files.empty()) embedBesideWork(document, files);
  if (chosenSymbols.empty() || AppMessageBox({.text = loadString(texts::linksEmbedSymbols),
                                              .type = MB_OKCANCEL | MB_ICONQUESTION}) != IDOK) {
    return;
  }
  forEachSymbol(chosenSymbols, &ISymbolManager::BreakLink);
}

void WExternalLinkMgr::OnUpdate() {
  WVGDoc& document = *GetActiveVGDoc();
  // Also collected first, for the same reason as in OnEmbed.
  const document::Nodes changed = symbols(LinkState::changed);
  if (const document::Nodes files = followers(LinkState::changed); !files.empty())
    doBesideWork(document, updateLinks(document, files));
  forEachSymbol(changed, &ISymbolManager::UpdateLink);
}

void WExternalLinkMgr::OnFix() {
  WVGDoc& document = *GetActiveVGDoc();
  const document::Nodes lost = symbols(LinkState::broken);
  if (const document::Nodes files = followers(LinkState::broken); !files.empty()) {
    // Asks for the first lost file only. If nothing comes back, no work is started, but the
    // symbols below still get their turn.
    if (auto found = askForFile(document, files.front())) doBesideWork(document, *std::move(found));
  }
  forEachSymbol(lost, &ISymbolManager::FixLink);
}

// Builds the rows anew instead of following the changes, then checks all of them and not just new
// ones.
void WExternalLinkMgr::OnRefreshList() {
  rows_->rebuild(GetActiveVGDoc());
  // The rows must be in the control before the check, which redraws only cells.
  list().Refresh();
  // What servers have said before may be why the user wants to know.
  check(rows_->rows(), {.areAsked = wantedQuestions().areAsked});
}

// Servers are asked here even when the preference is off, because the user has picked these very
// rows.
void WExternalLinkMgr::OnCheckAgain() {
  check(list().selectedRows(), {.areAsked = true});
}

void WExternalLinkMgr::OnProperties() {
  const LinkList::Entry* const entry = chosen();
  const document::Node* const node =
      entry ? GetActiveVGDoc()->version().find(entry->node) : nullptr;
  // The link is read from the node and not from the list, so the dialog shows what the drawing
  // holds now. If the node is gone or is no linked picture, no dialog opens.
  if (const auto link = node ? document::pictureLinkOf(*node) : std::nullopt)
    showProperties(*link, *node);
}

}  // namespace links
