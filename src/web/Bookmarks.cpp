// The panel with the bookmarks of the drawing: objects that have a name to which links can lead.

#include "names/dialogs/Bookmarks.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/WDrawDockPPage.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/links/LinkOpening.h"
#include "module/web/LinkProperties.h"
#include "module/web/Web.h"
#include "names/commands.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"

namespace web {

namespace {

constexpr GUID bookmarksPanel = "6c73b845-c5e6-4213-b827-2f87fbbde6d5"_guid;

/// A row is the number of its object.
class Rows : public RowModel {
 public:
  // In the order in which the panel sets up its columns.
  enum Column { nameColumn, pageColumn };

  // Reads the rows anew from the drawing. Without one the list ends up empty and the handle refers
  // to nothing, so a later edit() does nothing.
  void show(WVGDoc* document) {
    drawing_ = document ? document->handle(document::pagesRoot) : WNodeHandle();
    rows_.clear();
    if (!document) return;
    const document::Version& version = document->version();
    const auto pages = version.pages();
    for (const document::Node* object : document::anchorsOf(version)) {
      // Pages count from 1: an object on the third of them shows 3. One whose page is not in this
      // list is shown as being on every page.
      const auto page = std::ranges::find(pages, version.pageOf(*object));
      rows_.push_back({object->id, document::bookmarkOf(*object),
                       page == pages.end() ? loadString(texts::htmlEveryPage)
                                           : std::to_string(page - pages.begin() + 1)});
    }
  }
  bool isEmpty() const { return rows_.empty(); }

  // The table is flat, so the parent row that is asked about plays no part.
  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows;
    for (const Bookmark& each : rows_) rows.push_back(each.object);
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    // A row that is no longer in the list gets an empty cell that can't be edited.
    const auto found = std::ranges::find(rows_, row, &Bookmark::object);
    if (found == rows_.end()) return {};
    return column == nameColumn ? RowCell{.text = found->name, .isEditable = true}
                                : RowCell{.text = found->page};
  }
  void edit(RowId row, int, const std::string& typed) override {
    auto* const document = static_cast<WVGDoc*>(drawing_.GetDocument());
    const std::string name(trimmed(typed));
    // A name of blanks only, or the one it already has, changes nothing and runs no command.
    if (!document || name.empty() || name == cell(row, nameColumn).text) return;
    tools::report(LogAnchorNameUpdate({*document, {document->handle(row)}}, name));
    // Read back from the drawing instead of taking over what was typed, so the row shows the name
    // that the object really has, even if the change did not go through.
    show(document);
  }

 private:
  struct Bookmark {
    document::NodeId object;
    std::string name;
    std::string page;
  };

  /// A node that every drawing has: it tells whether that is still open.
  WNodeHandle drawing_;
  std::vector<Bookmark> rows_;
};

// Shows the bookmarks of the active drawing and acts on the chosen one. Keys and double clicks
// reach the same handlers as the buttons but don't depend on whether a button is enabled, so each
// handler asks chosen() again.
class WBookmarkMgr : public WDrawDockPPage {
 public:
  WBookmarkMgr() : WDrawDockPPage(dialogs::bookmarks) {}

 protected:
  using enum dialogs::Bookmarks::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = WBookmarkMgr;
    // Built once and shared by all panels of this class; what it doesn't name goes to the map of
    // the base class.
    static const auto map = MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
                                .notify(RWN_ACTIVATED, list, &Panel::OnGo)
                                .notify(RWN_SELCHANGED, list, &Panel::enableButtons)
                                .notify(RWN_DELETE, list, &Panel::OnRemove)
                                .command(go, &Panel::OnGo)
                                .command(link, &Panel::OnLink)
                                .command(remove, &Panel::OnRemove);
    return map;
  }

  bool OnInitDialog() override {
    table().SetColumns(
        {{loadString(texts::htmlBookmarkColumn), 0}, {loadString(texts::htmlNumberColumn), 64}});
    table().SetModel(rows_);
    return WDrawDockPPage::OnInitDialog();
  }

  void Refresh() override {
    // The model has to be filled first, since the table takes its rows and cells from it.
    rows_->show(GetActiveVGDoc());
    table().Refresh();
    // Either the list or the note that there is nothing is seen, never both.
    showItem(list, !rows_->isEmpty());
    showItem(nothing, rows_->isEmpty());
    enableButtons();
  }

 private:
  CRowsCtrl& table() const { return *GetDlgItem<CRowsCtrl>(list); }

  /// None when nothing is chosen.
  WNodeHandle chosen() const {
    // Several chosen rows count as none. The object is looked up as well, since a row can outlast
    // it until the next Refresh().
    const std::vector<RowId> rows = table().selectedRows();
    const WVGDoc* const document = GetActiveVGDocIfIdle();
    return document && rows.size() == 1 && document->version().find(rows.front())
               ? document->handle(rows.front())
               : WNodeHandle();
  }

  void enableButtons() {
    const WNodeHandle bookmark = chosen();
    // May be null. A bookmark that is set implies an active drawing, and it is tested first in
    // each condition below, so the pointer is not followed without one.
    WVGDoc* const document = GetActiveVGDoc();
    enableItem(go, bookmark && links::canShowObject(*document, bookmark.GetStaticID()));
    enableItem(remove, bool(bookmark));
    // An object that leads to itself leads nowhere.
    enableItem(link, bookmark && canLinkSelection(*document) &&
                         document->TreeMgr()->selectedNodes() != document::Nodes{bookmark});
  }

  void OnGo() {
    if (const WNodeHandle bookmark = chosen())
      links::showObject(*GetActiveVGDoc(), bookmark.GetStaticID());
  }

  void OnLink() {
    const WNodeHandle bookmark = chosen();
    if (!bookmark) return;
    WVGDoc& document = *GetActiveVGDoc();
    // It is there: chosen() has just found it in the same version.
    const document::Node& object = *document.version().find(bookmark.GetStaticID());
    // A link within the drawing is the name of the bookmark behind this sign.
    const std::string address = document::bookmarkSign + document::bookmarkOf(object);
    tools::report(linkSelection(document, address));
  }

  /// Links to it would lead nowhere: they go too.
  void OnRemove() {
    // The delete key comes here even with no row chosen.
    const WNodeHandle bookmark = chosen();
    if (!bookmark) return;
    tools::report(removeAnchor(*GetActiveVGDoc(), bookmark));
  }

  // Shared with the table, which keeps showing this one object while Refresh() fills it anew.
  const std::shared_ptr<Rows> rows_ = std::make_shared<Rows>();
};

}  // namespace

void registerBookmarksPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker(
      {.id = bookmarksPanel, .make = framework::panel<WBookmarkMgr>(), .command = cmd::bookmarks});
}

}  // namespace web
