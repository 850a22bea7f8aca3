/*
 * Lists the styles of the active drawing in a table or in a grid of pictures, and lets the user
 * apply, rename, delete, create, find and drag them. Both controls draw on one list in Rows, which
 * Refresh renews: a grid item is known by its place in that list, a table row by an id tied to the
 * style's name. Commands read the choice through chosen or chosenOne, which ask whichever control
 * is showing. The kind of view and the sorting are shared by all panels of this class.
 */
#include "module/styles/ObjectStylesPanel.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/StyleUse.h"
#include "module/states/SelectionDrag.h"
#include "module/styles/AskForSheets.h"
#include "module/styles/FindStyle.h"
#include "module/styles/StyleListing.h"
#include "module/styles/StylePreview.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/texts/styles.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"

using styles::Kind;

namespace {

constexpr PixelSize smallPicture{44, 18};
constexpr PixelSize largePicture{64, 36};

// The values are column numbers, as cell receives them and as a click on a heading reports them.
enum Column { nameColumn, kindColumn };

/// How the lists of all such panels are sorted, for as long as the program runs.
struct {
  int by = kindColumn;
  bool isDescending = false;
} sorting;

// The kind is the index, so the names have to stand in the order of the enumeration.
std::string nameOf(Kind kind) {
  constexpr TextId names[] = {texts::styleForFreeText, texts::styleForFramedText,
                              texts::styleForObjects};
  return loadString(names[int(kind)]);
}

WPrefsView& viewPreferences() {
  return g_pVGApp->GetDefaultViewPrefs();
}

// The preferences hold the distance from the first view command, so stylesAsLargeIcons is 0. The
// commands for views have to keep consecutive numbers in this order.
int viewOf(UINT command) {
  return int(command - cmd::stylesAsLargeIcons);
}

}  // namespace

// The model of the table, which also keeps the list and the pictures for the grid.
class WObjectStylesPage::Rows : public RowModel {
 public:
  /// Answers whether anything is otherwise than before.
  bool show(std::vector<WStylePtr> styles) {
    // The order is compared too, so a change of sorting alone also answers true and has the
    // controls filled again.
    if (styles == styles_) return false;
    styles_ = std::move(styles);
    // Pictures are kept by style and height. Those of styles that are no longer listed go, or they
    // would pile up as styles come and go.
    std::erase_if(pictures_, [&](const auto& kept) {
      return std::ranges::count(styles_, kept.first.first) == 0;
    });
    return true;
  }
  const std::vector<WStylePtr>& styles() const { return styles_; }

  /// A style keeps its row as long as it has its name.
  RowId rowOf(const std::string& style) const {
    // The size is taken before the insertion, so new names get 0, 1, 2 and so on, while a known
    // name keeps its number. Names are not removed, so a number is not given to a second style. A
    // renamed style gets a new row.
    return ids_.try_emplace(style, RowId(ids_.size())).first->second;
  }
  WStylePtr styleIn(RowId row) const {
    // Null if the style of that row is no longer listed.
    const auto found = std::ranges::find_if(
        styles_, [&](const WStylePtr& style) { return rowOf(style->GetName()) == row; });
    return found == styles_.end() ? nullptr : *found;
  }
  const CBitmap& picture(const WStylePtr& style, PixelSize size) const {
    // An unknown key gives an empty bitmap, which is then drawn once and kept. Height alone is
    // enough to tell the two sizes apart, 18 and 36.
    CBitmap& picture = pictures_[{style, size.height}];
    if (!picture) picture = pictureOf(style, size);
    return picture;
  }

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows;
    for (const WStylePtr& style : styles_) rows.push_back(rowOf(style->GetName()));
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const WStylePtr style = styleIn(row);
    if (!style) return {};
    if (column == kindColumn) return {.text = nameOf(style->kind()), .isFaint = true};
    return {.text = nameForUser(*style),
            .picture = picture(style, smallPicture),
            .isEditable = !style->IsDefault()};
  }
  // The model changes nothing itself. It passes the old and the new name to the page, which sets
  // renamed before the table gets this model.
  void edit(RowId row, int, const std::string& text) override {
    if (const WStylePtr style = styleIn(row)) renamed(style->GetName(), text);
  }
  std::function<void(const std::string& style, const std::string& name)> renamed;

 private:
  std::vector<WStylePtr> styles_;
  mutable std::map<std::string, RowId> ids_;
  mutable std::map<std::pair<WStylePtr, int>, CBitmap> pictures_;
};

WObjectStylesPage::WObjectStylesPage()
    : WDrawDockPPage(dialogs::objectStyles), rows_(std::make_shared<Rows>()) {}

const MessageMap& WObjectStylesPage::GetMessageMap() const {
  using Page = WObjectStylesPage;
  // Built once, by the first page that asks, and shared by later ones. Handlers therefore get
  // their page as an argument; the captured one serves to reach the map of the base class.
  static const auto map = [this] {
    const auto withOne = [](Page& page, CCmdUI& ui) { ui.Enable(page.chosenOne() != nullptr); };
    const auto withDrawing = [](Page&, CCmdUI& ui) {
      ui.Enable(GetActiveVGDocIfIdle() != nullptr);
    };
    // Deleting is offered for several styles as long as one of them is not a default; renaming
    // needs exactly one. With a default and an own style chosen, only deleting is enabled.
    const auto withOwn = [](Page& page, CCmdUI& ui) {
      const auto chosen = page.chosen();
      const bool isOne = ui.m_nID != cmd::renameStyle || chosen.size() == 1;
      ui.Enable(isOne && std::ranges::any_of(
                             chosen, [](const WStylePtr& style) { return !style->IsDefault(); }));
    };
    MessageMapOf<Page> map(WDrawDockPPage::GetMessageMap());
    map.notify(RWN_ACTIVATED, list, [](Page& page, NMROWS&) { page.OnApply(); })
        .notify(RWN_DELETE, list, [](Page& page, NMROWS&) { page.OnDelete(); })
        .notify(RWN_COLUMNCLICK, list, &Page::OnSort)
        .notify(LVN_DBLCLK, icons, [](Page& page, NMLISTVIEW&) { page.OnApply(); })
        .notify(LVN_RETURN, icons,
                [](Page& page, NMLISTVIEW&) -> LRESULT { return page.OnApply(), 1; })
        .notify(LVN_DELETE, icons,
                [](Page& page, NMLISTVIEW&) -> LRESULT { return page.OnDelete(), 1; })
        .notify(LVN_ENDLABELEDIT, icons, &Page::OnRenamed)
        .notify(LVN_BEGINLABELEDIT, icons,
                [](Page& page, NMLISTVIEW&) -> LRESULT {
                  // Answering true to this notification keeps the label from being edited.
                  const WStylePtr style = page.chosenOne();
                  return !style || style->IsDefault();
                })
        .notify(RWN_BEGINDRAG, list, [](Page& page, NMROWS&) { page.OnDrag(); })
        .notify(LVN_BEGINDRAG, icons, [](Page& page, NMLISTVIEW&) { page.OnDrag(); })
        .message(WM_MOUSEMOVE, [](Page& page, WPARAM, LPARAM at) { page.drag_.move(at.point()); })
        .message(WM_LBUTTONUP, [](Page& page, WPARAM, LPARAM at) { page.drag_.letGo(at.point()); })
        .message(WM_CAPTURECHANGED, [](Page& page) { page.drag_.end(); })
        .message(WM_CONTEXTMENU, &Page::OnContextMenu)
        .command(dialogs::ObjectStyles::options, &Page::OnOptions)
        .command(cmd::applyStyle, &Page::OnApply)
        .update(
            cmd::applyStyle,
            [](Page& page, CCmdUI& ui) {
              const WVGDoc* const document = GetActiveVGDocIfIdle();
              const WStylePtr style = page.chosenOne();
              // An object style needs just a selection, a text style also needs text in it.
              ui.Enable(document && style && document->GetSelectionInfo().HasSelection() &&
                        (style->kind() == Kind::graphic ||
                         (GetSelectionTextKinds(*document) & std::bitset<styles::kinds>(3)).any()));
            })
        .command(cmd::deleteStyles, &Page::OnDelete)
        .update(cmd::deleteStyles, withOwn)
        .command(cmd::renameStyle, &Page::OnRename)
        .update(cmd::renameStyle, withOwn)
        .command(cmd::styleOptions, [](Page& page) { editStyle(page.chosenOne()->GetName()); })
        .update(cmd::styleOptions, withOne)
        .command(cmd::findObjectWithStyle, &Page::OnFind)
        .update(cmd::findObjectWithStyle, withOne)
        .command(cmd::changeStyleByClickedObject,
                 [](Page& page) {
                   updateStyleFromNextObject(*GetActiveVGDoc(), page.chosenOne()->GetName());
                 })
        .update(cmd::changeStyleByClickedObject, withOne)
        .commands(cmd::newGraphicStyle, cmd::newFramedTextStyle, &Page::OnNew)
        .updates(cmd::newGraphicStyle, cmd::newFramedTextStyle, withDrawing)
        .command(cmd::saveAsDefaultStyles, [](Page&) { saveAsDefaultStyles(*GetActiveVGDoc()); })
        .update(cmd::saveAsDefaultStyles, withDrawing)
        .command(cmd::saveStyleSheet, [](Page&) { askAndSaveStyleSheet(*GetActiveVGDoc()); })
        .update(cmd::saveStyleSheet, withDrawing)
        .command(cmd::loadStyleSheet, [](Page&) { askAndLoadStyleSheet(*GetActiveVGDoc()); })
        .update(cmd::loadStyleSheet, withDrawing)
        .commands(cmd::stylesAsLargeIcons, cmd::stylesWithDetails, &Page::OnView)
        .updates(cmd::stylesAsLargeIcons, cmd::stylesWithDetails,
                 [](Page&, CCmdUI& ui) {
                   ui.Enable();
                   ui.SetCheck(viewPreferences().GetStyleListView() == viewOf(ui.m_nID));
                 })
        .commands(cmd::listGraphicStyles, cmd::listSelectedStyleKindOnly,
                  [](Page& page, UINT command) {
                    chooseListedKind(command);
                    page.Refresh();
                  })
        .updates(cmd::listGraphicStyles, cmd::listSelectedStyleKindOnly,
                 [](Page&, CCmdUI& ui) { updateListedKind(ui); });
    return map;
  }();
  return map;
}

bool WObjectStylesPage::OnInitDialog() {
  rows_->renamed = [this](const std::string& style, const std::string& name) {
    rename(style, name);
  };
  table().SetModel(rows_);
  table().SetDraggable();
  // The ids of these buttons are command numbers as well, so icon and hint come from the command.
  // Each has to be a registered command, as the result of find is used unchecked.
  for (const int button : {int(save), int(apply), int(find), int(remove)}) {
    const framework::Command& command = *framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command.icon);
    GetDlgItem(button)->SetToolTip(command.caption);
  }
  GetDlgItem<CButton>(dialogs::ObjectStyles::options)->SetIcon("overflow-menu");
  drops_.Register(*this);
  showView();
  return WDrawDockPPage::OnInitDialog();
}

bool WObjectStylesPage::showsIcons() const {
  // Relies on the order of the view commands: those up to stylesAsSmallIcons use the grid, the
  // later ones the table.
  return viewPreferences().GetStyleListView() <= viewOf(cmd::stylesAsSmallIcons);
}

void WObjectStylesPage::showView() {
  // The simple list has one column without a heading. The column of kinds and the sort mark belong
  // to the detailed view, though the sorting applies to every view.
  const bool hasDetails = viewPreferences().GetStyleListView() == viewOf(cmd::stylesWithDetails);
  std::vector<RowColumn> columns{{hasDetails ? loadString(texts::styleColumnName) : "", 0}};
  if (hasDetails) columns.push_back({loadString(texts::styleColumnKind), 90});
  table().SetColumns(columns);
  if (hasDetails) table().SetSortMark(sorting.by, sorting.isDescending);
  showItem(list, !showsIcons());
  showItem(icons, showsIcons());
}

std::vector<WStylePtr> WObjectStylesPage::listed(const WVGDoc& document) const {
  std::vector<WStylePtr> styles = listedStyles(document);
  // Objects come first.
  const auto isBefore = [](const WStylePtr& a, const WStylePtr& b) {
    // Among styles of the same kind the names decide, so sorting by kind still gives each group an
    // alphabetical order.
    if (sorting.by == kindColumn && a->kind() != b->kind()) return a->kind() > b->kind();
    return compareForUser(nameForUser(*a), nameForUser(*b)) < 0;
  };
  // Descending swaps the arguments instead of negating the answer: a negated test would be true
  // for two equal styles, which breaks the strict order that sorting requires.
  std::ranges::stable_sort(styles, [&](const WStylePtr& a, const WStylePtr& b) {
    return sorting.isDescending ? isBefore(b, a) : isBefore(a, b);
  });
  return styles;
}

// The controls are filled again only if the list differs, but the choice is compared with the
// selection each time, since that can change on its own. Without a drawing the list becomes empty.
void WObjectStylesPage::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (rows_->show(document ? listed(*document) : std::vector<WStylePtr>())) {
    table().Refresh();
    table().RefreshCells();
    fillIcons();
  }
  if (document) chooseStyleOfSelection(*document);
}

void WObjectStylesPage::fillIcons() {
  if (!showsIcons()) return;
  const bool isSmall = viewPreferences().GetStyleListView() == viewOf(cmd::stylesAsSmallIcons);
  const std::vector<WStylePtr> before = chosen();
  grid().DeleteAllItems();
  for (const WStylePtr& style : rows_->styles()) {
    // Items are added in the order of the list, so the number of an item is the place of its
    // style.
    const int item = grid().InsertItem(-1, nameForUser(*style));
    grid().SetItemBitmap(item, rows_->picture(style, isSmall ? smallPicture : largePicture));
    if (std::ranges::count(before, style) > 0) grid().SelectItem(item);
  }
}

void WObjectStylesPage::chooseStyleOfSelection(const WVGDoc& document) {
  const StyledObject source = GetStyleSourceObject(document);
  const std::string style = source ? source.style->GetName() : std::string();
  // Chooses only when the selection or its style has changed. Otherwise each refresh would undo
  // what the user has chosen in the panel since.
  const bool isNews = style != styleOfSelection_ || selection_ != document.selection();
  styleOfSelection_ = style;
  selection_ = document.selection();
  if (isNews && !style.empty()) choose(style);
}

void WObjectStylesPage::choose(const std::string& style) {
  if (showsIcons()) {
    for (int item = 0; item < grid().GetItemCount(); ++item) {
      const bool isMeant = rows_->styles()[std::size_t(item)]->GetName() == style;
      grid().SelectItem(item, isMeant);
      if (isMeant) grid().EnsureVisible(item);
    }
  } else {
    table().SelectRows({rows_->rowOf(style)});
    table().EnsureVisible(rows_->rowOf(style));
  }
}

std::vector<WStylePtr> WObjectStylesPage::chosen() const {
  std::vector<WStylePtr> styles;
  if (showsIcons()) {
    for (const int item : grid().selectedItems()) {
      if (std::size_t(item) < rows_->styles().size())
        styles.push_back(rows_->styles()[std::size_t(item)]);
    }
  } else {
    for (const RowId row : table().selectedRows()) {
      if (const WStylePtr style = rows_->styleIn(row)) styles.push_back(style);
    }
  }
  return styles;
}

// Null unless exactly one style is chosen and there is an idle drawing. A result that is not null
// therefore lets the callers use the active drawing directly.
WStylePtr WObjectStylesPage::chosenOne() const {
  const std::vector<WStylePtr> styles = chosen();
  return styles.size() == 1 && GetActiveVGDocIfIdle() ? styles.front() : nullptr;
}

void WObjectStylesPage::OnApply() {
  const WStylePtr style = chosenOne();
  if (style) tools::report(ApplyStyleToSelection(*GetActiveVGDoc(), style->GetName()));
}

void WObjectStylesPage::OnDelete() {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  // The chosen styles are collected once, before the first is deleted. After a failure the
  // remaining ones are skipped, and that failure is what the whole step returns.
  tools::report(document::allOrNothing(*document, [&] {
    Result result;
    for (const WStylePtr& style : chosen()) {
      if (result) result = DeleteStyle(*document, *style);
    }
    return result;
  }));
}

void WObjectStylesPage::OnRename() {
  if (showsIcons()) {
    grid().SetFocus();
    grid().EditLabel(grid().GetSelectionMark());
  } else {
    table().SetFocus();
    const auto rows = table().selectedRows();
    if (!rows.empty()) table().EditCell(rows.front());
  }
}

LRESULT WObjectStylesPage::OnRenamed(const NMLISTVIEW& entry) {
  rename(rows_->styles()[std::size_t(entry.item)]->GetName(), entry.text);
  return 1;  // the list shows what the drawing says
}

void WObjectStylesPage::rename(const std::string& style, const std::string& name) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  // The style is looked up in the drawing by its old name; if it is gone by now, nothing happens.
  const WStylePtr renamed = document ? document->version().data().styles->GetStyle(style) : nullptr;
  if (!renamed) return;
  const Result result = RenameStyle(*document, *renamed, name);
  tools::report(result);
  if (!result) return;
  // Has to come before choose: the renamed style needs its place in the list before it can be
  // found there under its new name.
  Refresh();
  choose(std::string(trimmed(name)));
}

void WObjectStylesPage::OnNew(UINT command) {
  // In the order of the three commands for new styles, whose numbers have to be consecutive:
  // newGraphicStyle gives index 0, newFramedTextStyle index 2.
  constexpr Kind kinds[] = {Kind::graphic, Kind::artisticText, Kind::paragraphText};
  const auto made =
      CreateStyleFromObject(*GetActiveVGDoc(), kinds[command - cmd::newGraphicStyle], {});
  tools::report(made.result());
  if (!made) return;
  // Done before the refresh, so that the kind of the new style is among those listed and choose
  // can find it. OnRename then opens its name for editing.
  listAlso(*GetActiveVGDoc(), (*made)->kind());
  Refresh();
  choose((*made)->GetName());
  OnRename();
}

void WObjectStylesPage::OnFind() {
  // Neither pointer is tested here: the command is enabled by withOne, which requires one chosen
  // style and an idle drawing.
  tools::report(selectNextWithStyle(*GetActiveVGDoc(), *chosenOne()));
}

void WObjectStylesPage::OnView(UINT command) {
  // Read before the preference changes, because chosen asks the control that the preference points
  // to. In the new view the first of these styles is chosen again.
  const std::vector<WStylePtr> before = chosen();
  viewPreferences().SetStyleListView(viewOf(command));
  showView();
  fillIcons();
  if (!before.empty()) choose(before.front()->GetName());
}

void WObjectStylesPage::OnSort(NMROWS& clicked) {
  // Compared with the old column before that is overwritten. A second click on a column turns the
  // order round, another column starts ascending: from kind ascending, a click on kind gives
  // descending, and one on name then gives name ascending.
  sorting.isDescending = sorting.by == clicked.column && !sorting.isDescending;
  sorting.by = clicked.column;
  table().SetSortMark(sorting.by, sorting.isDescending);
  Refresh();
}

void WObjectStylesPage::OnDrag() {
  const WStylePtr style = chosenOne();
  if (!style) return;
  // The drop keeps a copy of the name, not the style, and applies whatever has that name when the
  // mouse is let go.
  drag_.begin(
      [name = style->GetName()](WVGDoc& document, const WNodeHandle& object) {
        tools::report(LogStyleApply({document, {object}}, name));
      },
      style->kind() == styles::Kind::graphic);
}

unsigned WObjectStylesPage::NewStyle::OnDragOver(CWnd&, const COleDataObject&, UINT, PixelPoint) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || !isDraggedFrom(*document)) return DROPEFFECT_NONE;
  // Asks the update handler of the command that the drop will send, so a drop is accepted exactly
  // where that command is enabled. The drag has to come from the active drawing.
  CCmdUI save(cmd::saveStyle);
  save.DoUpdate(*document);
  return save.isEnabled() ? DROPEFFECT_COPY : DROPEFFECT_NONE;
}

bool WObjectStylesPage::NewStyle::OnDrop(CWnd&, const COleDataObject&, unsigned, PixelPoint) {
  // The drag has to be over before a dialog can open.
  AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::saveStyle);
  return true;
}

void WObjectStylesPage::OnContextMenu(WPARAM, LPARAM place) {
  g_pVGApp->mainFrame()->showPanelMenu("Object styles", place.point(), this);
}

void WObjectStylesPage::OnOptions() {
  // Window rectangles are in screen coordinates, so the menu opens at the lower left corner of the
  // button.
  const PixelRect button = GetDlgItem(dialogs::ObjectStyles::options)->GetWindowRect();
  g_pVGApp->mainFrame()->showPanelMenu("Object styles", {button.left, button.bottom}, this);
}

void registerObjectStylesPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::objectStyles,
                        .make = framework::panel<WObjectStylesPage>(),
                        .command = cmd::objectStyles});
}
