// The panel with the symbols of the drawing and of the libraries that are open.

#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/SymbolCopies.h"
#include "document/operations/Transforms.h"
#include "framework/WDrawDockPPage.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/FileKinds.h"
#include "module/filters/Placing.h"
#include "module/frame/PropertyFields.h"
#include "module/symbols/ISymbolManager.h"
#include "module/symbols/SymbolPicture.h"
#include "module/symbols/Symbols.h"
#include "names/commands.h"
#include "names/dialogs/Symbols.h"
#include "names/texts/symbols.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"

namespace {

using document::NodeId;
using document::Version;

constexpr GUID symbolsPanel = "49162cf5-ed18-4760-acb4-bae5b8eb29c6"_guid;
constexpr int pictureSide = 64;

// One list serves two sources: the drawing while `library_` is empty, otherwise that library.
// `library_` is what the user wants to see; `shownOf_`, `shown_` and `shownVersion_` describe what
// the list holds now. They change together in show(), and the row of an entry is its index in
// `shown_`.
class SymbolsPanel : public WDrawDockPPage {
 public:
  SymbolsPanel() : WDrawDockPPage(dialogs::symbols) {}

 protected:
  using enum dialogs::Symbols::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = SymbolsPanel;
    static const auto map = MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
                                .control(CBN_SELCHANGE, source, &Panel::chooseSource)
                                .notify(LVN_ITEMCHANGED, list, &Panel::enableButtons)
                                .notify(LVN_DBLCLK, list, &Panel::insertChosen)
                                .notify(LVN_ENDLABELEDIT, list, &Panel::OnRenamed)
                                .notify(LVN_BEGINDRAG, list, &Panel::beginDrag)
                                .message(WM_MOUSEMOVE, &Panel::OnMouseMove)
                                .message(WM_LBUTTONUP, &Panel::OnDrop)
                                .message(WM_CAPTURECHANGED, [](Panel& panel) { panel.endDrag(); })
                                .command(insert, &Panel::insertChosen)
                                .command(edit, &Panel::editChosen)
                                .command(dialogs::Symbols::rename, &Panel::beginRenaming)
                                .command(remove, &Panel::removeChosen)
                                .command(save, &Panel::saveLibrary)
                                .command(close, &Panel::closeLibrary);
    return map;
  }

  bool OnInitDialog() override {
    // Both controls are fetched before fillSources, which already uses the combo box.
    list_ = GetDlgItem<CListCtrl>(list);
    source_ = GetDlgItem<CComboBox>(source);
    fillSources();
    return WDrawDockPPage::OnInitDialog();
  }

  // Without a document, or when the library can't be read, the version stays empty and so the list
  // is emptied. The buttons come last because they depend on the rows.
  void Refresh() override {
    const WVGDoc* document = GetActiveVGDoc();
    Version version;
    if (!library_.empty()) {
      const auto read = manager().ReadLibrary(library_);
      if (read) version = *read;
    } else if (document) {
      version = document->latest();
    }
    show(version);
    enableButtons();
  }

 private:
  static ISymbolManager& manager() { return ISymbolManager::instance(); }

  // Entry 0 is the drawing, then come the libraries, and the last entry opens another one. With
  // two libraries the entries run from 0 to 3, and 3 opens the file dialog.
  void fillSources() {
    std::vector<std::string> entries{loadString(texts::symbolsThisDrawing)};
    const std::vector<std::string> libraries = manager().libraries();
    for (const std::string& path : libraries) {
      entries.push_back(std::filesystem::path(path).stem().string());
    }
    entries.push_back(loadString(texts::symbolsOpenLibrary));
    source_->SetStrings(entries);
    const auto place = std::ranges::find(libraries, library_);
    // A library that has left the list can't stay chosen; the panel falls back to the drawing.
    if (place == libraries.end()) library_.clear();
    source_->SetCurSel(library_.empty() ? 0 : int(place - libraries.begin()) + 1);
  }

  // Handles the last entry as a command and the others as sources.
  void chooseSource() {
    const int place = source_->GetCurSel();
    if (place == source_->GetCount() - 1) {
      std::string path;
      if (RunFileDialogByKind(FileKind::symbols, this, path, true) != FileChoice::cancelled) {
        const Result added = manager().AddLibrary(path);
        tools::report(added);
        // FindLibrary may rewrite `path` to the form in the list. fillSources looks for exactly
        // that form and would drop any other.
        if (added && manager().FindLibrary(path)) library_ = path;
      }
      // Also needed after a cancelled dialog: it moves the combo box from the entry for opening
      // back to the source that is still shown.
      fillSources();
    } else {
      // The places of the manager count from 1, and so do the libraries in the combo box, as entry
      // 0 is the drawing. No shift is needed.
      library_ = manager().GetLibraryPath(std::size_t(place));
      // Read here for the sake of the message, since Refresh says nothing when reading fails.
      if (!library_.empty()) tools::report(manager().ReadLibrary(library_).result());
    }
    Refresh();
  }

  /// Makes only the entries anew that have changed: their pictures take time.
  void show(const Version& version) {
    std::vector<const document::Node*> definitions;
    // A default version has no nodes at all, so there would be no symbol root to follow.
    if (version.nodeCount() > 0) {
      version.forEachChild(*version.find(document::symbolRoot),
                           [&](const document::Node& node) { definitions.push_back(&node); });
    }
    // Compares row by row: same source, same number, and at each position the same name and
    // members. The source counts too, because node ids of one file say nothing about those of
    // another.
    const bool isSame =
        shownOf_ == library_ && definitions.size() == shown_.size() &&
        std::ranges::equal(definitions, shown_, [&](const document::Node* now, NodeId id) {
          const document::Node* before = shownVersion_.find(id);
          return before && before->name() == now->name() &&
                 hasSameMembers(shownVersion_, *before, version, *now);
        });
    if (isSame) return;
    // Remembers the row and not the symbol. If row 2 was chosen and row 0 disappears, the choice
    // moves on to the symbol that followed. If the row no longer exists, nothing is selected
    // again.
    const int chosen = list_->GetSelectionMark();
    list_->DeleteAllItems();
    shown_.clear();
    for (const document::Node* node : definitions) {
      const int item = list_->InsertItem(-1, node->name());
      list_->SetItemBitmap(item, pictureOfSymbol(version, node->id, pictureSide));
      // Added in step with the rows, so that chosen() can use the row as an index.
      shown_.push_back(node->id);
    }
    // Kept for the next comparison and for insertAt, which looks up the name of the chosen entry
    // in it.
    shownVersion_ = version;
    shownOf_ = library_;
    if (chosen >= 0 && chosen < list_->GetItemCount()) list_->SelectItem(chosen);
  }

  // The node id behind the selected row, or noNode when no row is selected. The id belongs to
  // `shownVersion_`, which may be that of a library.
  NodeId chosen() const {
    const int item = list_->GetSelectionMark();
    return item >= 0 && item < int(shown_.size()) ? shown_[std::size_t(item)] : document::noNode;
  }
  /// Gone while a library is shown.
  WNodeHandle chosenHere() const {
    const WVGDoc* document = GetActiveVGDoc();
    return document && library_.empty() && chosen() != document::noNode ? document->handle(chosen())
                                                                        : WNodeHandle();
  }

  void enableButtons() {
    // Inserting needs a document as the target, even when the symbol comes from a library.
    const bool isAny = GetActiveVGDoc() && chosen() != document::noNode;
    enableItem(insert, isAny);
    enableItem(edit, isAny && library_.empty());
    enableItem(remove, isAny && library_.empty());
    enableItem(dialogs::Symbols::rename, isAny && library_.empty());
    // Saving belongs to the drawing and closing to a library, so just one of the two buttons is
    // visible.
    showItem(save, library_.empty());
    enableItem(save, !shown_.empty());
    showItem(close, !library_.empty());
  }

  void insertChosen() { insertAt({}); }

  /// Where the user says nothing of the place, they don't come to lie on each other.
  void insertAt(std::optional<Point> wanted) {
    WVGDoc* document = GetActiveVGDoc();
    if (!document || chosen() == document::noNode) return;
    const std::string name = shownVersion_.find(chosen())->name();
    // Settled before the placing starts, as an update is a step of its own. Cancel ends
    // everything; after Yes the symbol is placed even if the update failed, and after No it is
    // placed without one.
    if (const WNodeHandle older = manager().FindOutdated(*document, name, library_)) {
      const int answer = AfxMessageBox(filled(loadString(texts::symbolsOutdated), {name}),
                                       MB_YESNOCANCEL | MB_ICONQUESTION);
      if (answer == IDCANCEL) return;
      if (answer == IDYES) tools::report(manager().UpdateLink(older));
    }
    // Taken after a possible update but before the placing, so that the search for a free spot
    // doesn't meet the new symbol itself.
    const Version before = document->version();
    // Placing and moving aside share one unit: if the move fails, the symbol doesn't stay behind
    // at the first place.
    tools::report(document::allOrNothing(*document, [&]() -> Result {
      document->GetTransactionMgr()->NameStep(document::Operation::placeSymbol);
      const auto placed = manager().PlaceSymbol(*document, name, library_,
                                                wanted ? *wanted : usualPlace(*document));
      // A symbol dropped with the mouse stays where it was dropped, even on top of another.
      if (!placed || wanted) return placed.result();
      const Rect box = placed->GetObjectBBox();
      // Rounded to a whole point, so that the comparison with `free` below is exact. If they are
      // equal, there is nothing to move.
      const Point middle = rounded(box.centre());
      const Point free = besideSame(before, middle, double(box.width()), double(box.height()));
      return free == middle ? Result() : LogDistortMoveAbsolute({*document, {*placed}}, free);
    }));
  }

  // The capture brings mouse moves and the release to the panel even when the pointer is over the
  // drawing.
  void beginDrag() {
    isDragging_ = GetActiveVGDocIfIdle() && chosen() != document::noNode;
    if (isDragging_) SetCapture();
  }
  void OnMouseMove(WPARAM, LPARAM point) {
    if (!isDragging_) return;
    SetCursor(placeBelow(point.point()) ? Cursor::grabbing : Cursor::forbidden);
  }
  void OnDrop(WPARAM, LPARAM point) {
    if (!isDragging_) return;
    const std::optional<Point> place = placeBelow(point.point());
    // The drag ends before insertAt, which may open a message box and must not do so with the
    // mouse captured.
    endDrag();
    if (place) insertAt(*place);
  }
  void endDrag() {
    // ReleaseCapture leads to WM_CAPTURECHANGED, which calls this method again. The flag is
    // already cleared by then, so the second call returns at once.
    if (!std::exchange(isDragging_, false)) return;
    SetCursor(Cursor::arrow);
    // When another window has taken the capture, it is left there.
    if (GetCapture() == this) ReleaseCapture();
  }
  /// In the drawing, for a place in the panel. None beside it, also over panels that float above
  /// it.
  std::optional<Point> placeBelow(PixelPoint at) const {
    const WVGView* const view = GetActiveVGView();
    const PixelPoint onScreen = ClientToScreen(at);
    const CWnd* const there = CWnd::WindowFromPoint(onScreen);
    // A floating panel has a top-level window of its own and is ruled out here. Docked parts share
    // the frame with the view; the test of its client area below excludes places outside that
    // area.
    if (!view || (there && there->GetTopLevelParent() != view->GetTopLevelParent())) return {};
    const PixelPoint inView = view->ScreenToClient(onScreen);
    if (!view->GetClientRect().contains(inView)) return {};
    return rounded(view->zoom().toDrawing(inView));
  }

  void editChosen() {
    if (const WNodeHandle definition = chosenHere()) {
      tools::report(LogSymbolStartEdit(*GetActiveVGDoc(), definition));
    }
  }

  void beginRenaming() {
    // A list view edits a label only while it has the focus, and a click on the button has taken
    // that away.
    list_->SetFocus();
    list_->EditLabel(list_->GetSelectionMark());
  }

  void removeChosen() {
    const WNodeHandle definition = chosenHere();
    if (!definition) return;
    // Places inside other symbols count as well, so the question can come up for a symbol that no
    // page shows directly. An unused one is deleted without asking.
    const std::size_t places =
        manager().CountPlaces(GetActiveVGDoc()->version(), definition.GetStaticID());
    if (places > 0 && AfxMessageBox(filled(loadString(texts::symbolsStillUsed),
                                           {definition.GetName(), std::to_string(places)}),
                                    MB_OKCANCEL | MB_ICONQUESTION) != IDOK) {
      return;
    }
    tools::report(LogSymbolDelete({*GetActiveVGDoc(), {definition}}));
  }

  LRESULT OnRenamed(const NMLISTVIEW& entry) {
    SYMBOLDEFPROP properties;
    const WNodeHandle definition = chosenHere();
    // Loads all properties first, so that writing them back changes nothing but the name.
    if (!SymbolInfoHelper::GetDefinitionProp(definition, properties)) return 1;
    properties.name = entry.text;
    const Result renamed = SymbolInfoHelper::PutDefinitionProp(definition, properties);
    tools::report(renamed);
    return renamed ? 0 : 1;
  }

  void saveLibrary() {
    const WVGDoc* document = GetActiveVGDoc();
    std::string path;
    if (!document ||
        RunFileDialogByKind(FileKind::symbols, this, path, false) == FileChoice::cancelled) {
      return;
    }
    const Result saved = manager().SaveLibrary(*document, path);
    // Joins the list only once the file is written; otherwise the failure of the writing is
    // reported. The panel goes on showing the drawing.
    tools::report(saved ? manager().AddLibrary(path) : saved);
    fillSources();
  }

  void closeLibrary() {
    tools::report(manager().RemoveLibrary(library_));
    // Cleared before fillSources, which then selects entry 0, and before Refresh, which then reads
    // the drawing. This happens even if the removal was refused.
    library_.clear();
    fillSources();
    Refresh();
  }

  CListCtrl* list_ = nullptr;
  CComboBox* source_ = nullptr;
  /// Empty for the drawing itself.
  std::string library_;
  // The value of `library_` when the list was last filled.
  std::string shownOf_;
  std::vector<NodeId> shown_;
  bool isDragging_ = false;
  Version shownVersion_;
};

}  // namespace

void registerSymbolsPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker(
      {.id = symbolsPanel, .make = framework::panel<SymbolsPanel>(), .command = cmd::symbols});
}
