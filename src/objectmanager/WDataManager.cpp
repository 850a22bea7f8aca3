/*
 * Joins a sheet control to a DataTable and turns what the user does there into operations on the
 * document. Typed values go through the table's edit(); pasting, clearing and changes of fields go
 * through the LogObjectData functions; refresh() then reads the table again and brings columns,
 * cells and the line above them up to date. The selection kept in objects_ decides which rows are
 * listed, while the drawing's own selection follows the cursor row until OnCancel() puts the old
 * one back. Steps of the history and changes of depth can alter the rows themselves and therefore
 * go through listAgain().
 */
#include "module/objectmanager/WDataManager.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/TransactionTable.h"
#include "document/operations/ObjectData.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/controls/SheetClipboard.h"
#include "module/frame/CMainFrame.h"
#include "module/objectmanager/FieldEditor.h"
#include "module/objectmanager/TablePrinting.h"
#include "module/selection/UncoveredSelection.h"
#include "names/commands.h"
#include "names/texts/commands.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"
#include "windows/menus/CMenu.h"

using document::DataField;
using objectmanager::DataTable;
namespace ui = dialogs::DataSheet;

namespace {

// A menu command that flips one flag of a field. Where needsSum is set, updateSwitch() offers it
// just for fields whose format can be summed.
struct Switch {
  UINT command;
  bool DataField::*part;
  bool needsSum;
};
constexpr Switch switches[] = {{cmd::sumGroupMembers, &DataField::sumsMembers, true},
                               {cmd::showColumnTotal, &DataField::hasTotal, true},
                               {cmd::indentGroupMembers, &DataField::isIndented, false}};

/// The parts of a millimetre in which columns are measured on paper: 1.27, at 96 pixels to the
/// inch.
constexpr double pixelsOfStep = 6;
// The widest a column can be dragged: 255 steps of 6 pixels are 1530 pixels.
constexpr int mostSteps = 255;

// The commands from listSelectedObjectsOnly to listAllLevels carry the depth as their offset: the
// first means 0, the last 99. No other command may have a number within this range.
constexpr int mostLevels = 99;
constexpr UINT listAllLevels = cmd::listSelectedObjectsOnly + mostLevels;

/// Of steps that change data or their fields. Others are not taken back from here, where nobody
/// would see it.
bool isAboutData(std::optional<document::Operation> operation) {
  // Without a next step in the history the optional is empty, and the answer is false.
  return operation && document::transactionType(*operation).about == document::About::data;
}

/// Those that this frame shows, as in the tree of objects: the frontmost first.
std::vector<document::NodeId> inOrder(const document::Version& version,
                                      const document::Selection& selection) {
  std::vector<document::NodeId> objects = selection.ids();
  // Objects may have been deleted since the selection was noted. They have to go before the sort,
  // which dereferences what find() gives for each id.
  std::erase_if(objects, [&](document::NodeId id) { return !version.find(id); });
  objects = document::seenNow(version, std::move(objects));
  // An object comes first when the other one is behind it. Objects on different pages are ordered
  // by their pages in the same way, so those of one page stay together. Each object must lie on a
  // page, as pageOf() is dereferenced.
  std::ranges::sort(objects, [&](document::NodeId a, document::NodeId b) {
    const document::Node &one = *version.find(a), &other = *version.find(b);
    const document::Node &page = *version.pageOf(one), &otherPage = *version.pageOf(other);
    return page.id == otherPage.id ? version.isBehind(other, one)
                                   : version.isBehind(otherPage, page);
  });
  return objects;
}

// Calls itself for an item without a command, which stands for a submenu; gaps are tested first,
// before the command is looked at.
CMenu menuOf(const std::vector<framework::Item>& items) {
  CMenu menu;
  for (const framework::Item& item : items) {
    if (item.isGap()) {
      menu.AppendSeparator();
    } else if (item.command == 0) {
      menu.AppendPopup(item.name, menuOf(item.items));
    } else {
      menu.AppendMenu(item.command);
    }
  }
  return menu;
}

}  // namespace

// The selection is copied now, before OnChoice() begins to replace the document's own with the
// object of the cursor row.
WDataManager::WDataManager(WVGDoc& document)
    : WTrackingDlg(dialogs::dataSheet),
      document_(document),
      table_(std::make_shared<DataTable>(document)),
      objects_(document.selection()) {}

const MessageMap& WDataManager::GetMessageMap() const {
  using Self = WDataManager;
  // Built at the first call and shared by all windows of this class. Handlers get their window as
  // an argument, and nothing of this particular instance may be kept in the map.
  static const auto map = [this] {
    MessageMapOf<Self> made(WTrackingDlg::GetMessageMap());
    made.notify(SHN_SELCHANGED, ui::sheet, &Self::OnChoice)
        .notify(SHN_COLUMNWIDTH, ui::sheet, &Self::OnColumnWidth)
        .notify(SHN_REQUEST, ui::sheet, &Self::OnRequest)
        .control(EN_KILLFOCUS, ui::cellText, &Self::OnLineLeft)
        .command(ui::undo, &Self::OnStep)
        .command(ui::redo, &Self::OnStep)
        .command(ui::cut, &Self::OnCut)
        .command(ui::copyCells, &Self::OnCopy)
        .command(ui::paste, &Self::OnPaste)
        .command(ui::clearCells, &Self::OnClear)
        .command(ui::print, &Self::OnPrint)
        .command(ui::editFields, &Self::OnFields)
        .command(ui::options, &Self::OnOptions)
        .command(cmd::dataFieldFormat, &Self::OnFormat)
        .update(cmd::dataFieldFormat,
                [](Self& self, CCmdUI& state) { state.Enable(self.chosenField() != nullptr); })
        .update(cmd::helpOnObjectData, [](Self&, CCmdUI& state) { state.Enable(); })
        .command(cmd::helpOnObjectData, [](Self& self) { self.OnHelp(0); })
        .commands(cmd::listSelectedObjectsOnly, listAllLevels, &Self::OnDepth)
        .updates(cmd::listSelectedObjectsOnly, listAllLevels, [](Self&, CCmdUI& state) {
          // The tick goes to the entry whose offset equals the stored depth: with a depth of 3
          // that is listSelectedObjectsOnly + 3.
          state.Enable();
          state.SetCheck(g_pVGApp->GetAppPrefs().GetDescendGrps() ==
                         int(state.m_nID - cmd::listSelectedObjectsOnly));
        });
    for (const Switch& each : switches) {
      made.command(each.command, &Self::OnSwitch).update(each.command, &Self::updateSwitch);
    }
    for (const UINT look : {cmd::boldSelectedObjects, cmd::italicFixedValues}) {
      made.command(look, &Self::OnLook).update(look, &Self::updateLook);
    }
    return made;
  }();
  return map;
}

bool WDataManager::OnInitDialog() {
  constexpr std::pair<int, const char*> icons[] = {
      {ui::undo, "edit-undo"},       {ui::redo, "edit-redo"},
      {ui::cut, "edit-cut"},         {ui::copyCells, "edit-copy"},
      {ui::paste, "edit-paste"},     {ui::clearCells, "edit-clear"},
      {ui::print, "document-print"}, {ui::editFields, "document-edit"},
      {ui::options, "overflow-menu"}};
  for (const auto& [button, icon] : icons) GetDlgItem<CButton>(button)->SetIcon(icon);
  SetWindowText(GetWindowText() + " – " + document_.GetTitle());
  // The table has to be filled before showColumns() reads its fields and before the sheet gets it
  // as a model.
  table_->list(inOrder(document_.latest(), objects_), g_pVGApp->GetAppPrefs().GetDescendGrps());
  showColumns();
  sheet().SetModel(table_);
  const bool focusToFirst = WTrackingDlg::OnInitDialog();
  CenterIfNotRestored(AfxGetMainWnd());
  // The drawing shows which object the chosen row is about.
  uncoverSelection(*this);
  const std::vector<RowId> rows = table_->rowsIn(topRow);
  // Puts the cursor into the first cell, so that showState() has one to describe. Without fields
  // there is no column to choose.
  if (!table_->fields().empty()) sheet().SelectCells({rows.front(), 0}, {rows.front(), 0});
  showState();
  return focusToFirst;
}

bool WDataManager::OnCommand(WPARAM wParam, LPARAM lParam) {
  // What is being typed into a cell comes before what a button does.
  const bool isControlsNews = wParam.high() != 0;
  // A menu or button click has a zero high word, a notification of a control such as EN_KILLFOCUS
  // does not. Moving the focus makes the line above the table lose it, so OnLineLeft() stores the
  // text before the command runs. Doing this for notifications too would pull the user out of the
  // line while he types.
  if (!isControlsNews) sheet().SetFocus();
  return WTrackingDlg::OnCommand(std::move(wParam), std::move(lParam));
}

// Ends typing in the line above the table: the listed keys give the focus back to the sheet, which
// leads to OnLineLeft(). They are used up here, so Escape does not close the window as well.
// Messages other than WM_KEYDOWN count as key 0, which is not in the list.
bool WDataManager::PreTranslateMessage(MSG& message) {
  constexpr int ends[] = {VK_RETURN, VK_TAB, VK_UP, VK_DOWN, VK_ESCAPE};
  const int key = message.message == WM_KEYDOWN ? int(message.wParam.number()) : 0;
  if (std::ranges::count(ends, key) == 0 || !GetDlgItem(ui::cellText)->HasFocus())
    return WTrackingDlg::PreTranslateMessage(message);
  // Puts the stored content back before the focus leaves, so that OnLineLeft() does not find the
  // abandoned text.
  if (key == VK_ESCAPE) showState();
  sheet().SetFocus();
  return true;
}

void WDataManager::OnLineLeft() {
  if (!GetDlgItem<CEdit>(ui::cellText)->GetModify()) return;
  // The cursor must still be in the cell that showState() wrote into the line, since the text goes
  // to wherever the cursor is now.
  const SheetCell cell = sheet().currentCell();
  table_->edit(cell.row, cell.column, GetDlgItemText(ui::cellText));
  refresh();
}

// OnOK() comes here too, so both ways of closing keep the edits. What is put back is the
// selection, not the data.
void WDataManager::OnCancel() {
  document_.TreeMgr()->restore(objects_);
  WTrackingDlg::OnCancel();
}

// Gives null for no cells, for cells in several columns and for a column beyond the fields. The
// pointer leads into the table's own list and holds until that changes; callers that alter a field
// therefore work on a copy.
const DataField* WDataManager::chosenField() const {
  const std::vector<SheetCell> cells = sheet().selectedCells();
  const auto isBeside = [&](const SheetCell& each) { return each.column != cells[0].column; };
  if (cells.empty() || std::ranges::any_of(cells, isBeside)) return nullptr;
  const auto column = std::size_t(cells[0].column);
  return column < table_->fields().size() ? &table_->fields()[column] : nullptr;
}

void WDataManager::showColumns() {
  std::vector<RowColumn> columns;
  for (const DataField& field : table_->fields()) {
    // Widths are kept in steps: 10 of them become 60 pixels.
    columns.push_back({field.name, int(std::lround(field.width * pixelsOfStep))});
  }
  sheet().SetColumns(columns);
}

void WDataManager::refresh() {
  // A copy, because the table replaces its fields in refresh(). The sheet gets its columns anew
  // just when they differ.
  const std::vector<DataField> before = table_->fields();
  table_->refresh();
  if (table_->fields() != before) showColumns();
  sheet().Refresh();
  showState();
}

void WDataManager::showState() {
  const SheetCell cell = sheet().currentCell();
  SetDlgItemText(ui::cellName, table_->captionOf(cell.row, cell.column));
  const RowCell content = table_->cell(cell.row, cell.column);
  // Some cells have a text for editing that differs from the one displayed; the line takes it
  // where there is one.
  SetDlgItemText(ui::cellText, content.edited.value_or(content.text));
  GetDlgItem<CEdit>(ui::cellText)->SetReadOnly(!content.isEditable);
  const CTransactionMgr& history = *document_.GetTransactionMgr();
  const auto show = [&](int button, std::optional<document::Operation> operation, TextId text,
                        const std::string& name) {
    // When the next step is not about data, the button is disabled and its tooltip gets an empty
    // name in place of the step's.
    const bool isPossible = isAboutData(operation);
    enableItem(button, isPossible);
    GetDlgItem(button)->SetToolTip(filled(loadString(text), {isPossible ? name : std::string()}));
  };
  show(ui::undo, history.CanUndoTransaction(), texts::historyUndo, history.GetUndoName());
  show(ui::redo, history.CanRedoTransaction(), texts::historyRedo, history.GetRedoName());
}

void WDataManager::listAgain() {
  // Starts from objects_ and not from the document's present selection, which by now holds the
  // object of the cursor row at most.
  table_->list(inOrder(document_.latest(), objects_), g_pVGApp->GetAppPrefs().GetDescendGrps());
  refresh();
}

// A row that stands for no object empties the drawing's selection. objects_ stays untouched, so
// the table keeps its rows.
void WDataManager::OnChoice(NMSHEET& change) {
  // The drawing shows which object the row is about.
  const WNodeHandle object = table_->objectAt(change.cell.row);
  document_.TreeMgr()->restore(object ? document::Selection({object.GetStaticID()})
                                      : document::Selection());
  showState();
}

void WDataManager::OnColumnWidth(NMSHEET& change) {
  DataField field = table_->fields()[std::size_t(change.cell.column)];
  // Rounds to whole steps and keeps at least one: 100 pixels become 17 steps, which showColumns()
  // later turns into 102 pixels.
  field.width = std::clamp(int(std::lround(change.width / pixelsOfStep)), 1, mostSteps);
  table_->setWidths({field});
}

// What the sheet asks for takes the same way as the buttons, through OnCommand(). Each kind of
// request needs an entry in this list, since the result of the search is used as it is.
void WDataManager::OnRequest(NMSHEET& request) {
  constexpr std::pair<NMSHEET::Request, int> buttons[] = {
      {NMSHEET::Request::cut, ui::cut},     {NMSHEET::Request::copy, ui::copyCells},
      {NMSHEET::Request::paste, ui::paste}, {NMSHEET::Request::clear, ui::clearCells},
      {NMSHEET::Request::undo, ui::undo},   {NMSHEET::Request::redo, ui::redo}};
  const auto button =
      std::ranges::find(buttons, request.request, &std::pair<NMSHEET::Request, int>::first);
  SendMessage(WM_COMMAND, button->second);
}

void WDataManager::OnOptions() {
  const auto& panels = g_pVGApp->mainFrame()->workspace().panels;
  const framework::Item* const items = framework::findItem(panels, "Table of object data");
  if (!items) return;
  const PixelRect button = GetDlgItem(ui::options)->GetWindowRect();
  CMenu menu = menuOf(items->items);
  // The submenu with the levels is known by its first entry, so listSelectedObjectsOnly has to
  // stay in front there.
  const auto levels = std::ranges::find_if(menu.items, [](const CMenu::Item& each) {
    return !each.items.empty() && each.items.front().command == cmd::listSelectedObjectsOnly;
  });
  if (levels != menu.items.end()) {
    // Hardly a drawing goes deeper than the menu does; these stand aside.
    constexpr std::pair<int, int> deeper[] = {{12, 25}, {26, 50}, {51, 75}, {76, mostLevels - 1}};
    // The added groups begin at 12, so the levels below that have to come from the workspace's own
    // menu. The last group ends at 98, because 99 is the entry for all levels.
    for (const auto& [first, last] : deeper) {
      CMenu::Item some{.text = std::to_string(first) + " – " + std::to_string(last)};
      for (int level = first; level <= last; ++level) {
        some.items.push_back(
            {.command = cmd::listSelectedObjectsOnly + level, .text = std::to_string(level)});
      }
      levels->items.push_back(std::move(some));
    }
    levels->items.push_back({.command = listAllLevels, .text = loadString(texts::dataAllLevels)});
  }
  menu.TrackPopupMenu(*this, {button.left, button.bottom});
}

void WDataManager::OnStep(UINT button) {
  CTransactionMgr& history = *document_.GetTransactionMgr();
  const bool isUndo = button == ui::undo;
  // Tested again here, because the sheet can send this command by OnRequest() while the button is
  // disabled.
  if (!isAboutData(isUndo ? history.CanUndoTransaction() : history.CanRedoTransaction())) return;
  // Copied beforehand, as the step may change the fields along with their widths.
  const std::vector<DataField> before = table_->fields();
  tools::report(isUndo ? history.Undo() : history.Redo());
  // The columns stay as wide as they are.
  table_->setWidths(before);
  listAgain();
}

bool WDataManager::copy() const {
  return copyCells(sheet(), document_.GetTitle(), [this](const SheetCell& cell) {
    return table_->plainText(cell.row, cell.column);
  });
}

void WDataManager::OnCut() {
  // Clears just when copy() answers true, so that values do not vanish without having been copied.
  if (copy()) OnClear();
}

void WDataManager::OnClear() {
  // Gathers the cells first and hands them over in one call. Cells that cannot be edited are
  // passed over, and with none left nothing is logged.
  std::vector<document::DataCell> cells;
  for (const SheetCell& cell : sheet().selectedCells()) {
    if (!table_->canEdit(cell.row, cell.column)) continue;
    cells.push_back({table_->objectAt(cell.row), table_->fields()[std::size_t(cell.column)].name});
  }
  if (!cells.empty()) tools::report(LogObjectDataClearSel(document_, std::move(cells)));
  refresh();
}

// Blank text clears a cell, text that the field's format understands is stored, and other text
// leaves the cell as it was. Pasting "5", a blank and "abc" into a field for numbers stores the
// first, clears the second and skips the third.
void WDataManager::OnPaste() {
  std::vector<document::DataCell> cells;
  Result understood;
  for (const auto& [cell, text] :
       pastedInto(sheet(), copiedTable(), table_->rowsIn(topRow), int(table_->fields().size()))) {
    if (!table_->canEdit(cell.row, cell.column)) continue;
    const DataField& field = table_->fields()[std::size_t(cell.column)];
    if (trimmed(text).empty()) {
      cells.push_back({table_->objectAt(cell.row), field.name});
    } else if (auto value = formatOf(field).valueOf(text)) {
      cells.push_back({table_->objectAt(cell.row), field.name, *std::move(value)});
    } else {
      // Later failures replace earlier ones, so a single message appears however many cells were
      // not understood. It waits until the others are stored and shown.
      understood = value.result();
    }
  }
  if (!cells.empty()) tools::report(LogObjectDataPaste(document_, std::move(cells)));
  refresh();
  tools::report(understood);
}

void WDataManager::OnPrint() {
  objectmanager::printTable(document_, *table_, sheet().selectedCells());
}

void WDataManager::OnFields() {
  FieldEditor(document_).DoModal();
  // Follows however the dialog was closed, without asking for its result.
  refresh();
}

void WDataManager::OnFormat() {
  if (!chosenField()) return;
  DataField field = *chosenField();
  std::string format = field.format;
  // Choosing the format that the field already has logs nothing.
  if (chooseFieldFormat(format) && format != field.format) {
    setFormat(field, format);
    tools::report(LogObjectDataFieldDef(document_, field));
  }
  refresh();
}

void WDataManager::OnSwitch(UINT command) {
  if (!chosenField()) return;
  DataField field = *chosenField();
  // The search finds an entry, because GetMessageMap() connects this handler to the commands in
  // switches and to no others.
  const auto part = std::ranges::find(switches, command, &Switch::command)->part;
  field.*part = !(field.*part);
  tools::report(LogObjectDataFieldDef(document_, field));
  refresh();
}

void WDataManager::updateSwitch(CCmdUI& state) {
  const Switch& each = *std::ranges::find(switches, state.m_nID, &Switch::command);
  const DataField* const field = chosenField();
  const bool isPossible = field && (!each.needsSum || formatOf(*field).isSummable());
  state.Enable(isPossible);
  // A flag that is set but has no meaning for the present format is shown without its tick.
  state.SetCheck(isPossible && field->*each.part);
}

void WDataManager::OnLook(UINT command) {
  // Both looks are preferences of the application, so no step is added to the drawing's history.
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  if (command == cmd::boldSelectedObjects) {
    preferences.SetBoldSelected(!preferences.GetBoldSelected());
  } else {
    preferences.SetItalicizeReadOnly(!preferences.GetItalicizeReadOnly());
  }
  refresh();
}

void WDataManager::updateLook(CCmdUI& state) {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const bool isOfGroups = state.m_nID == cmd::boldSelectedObjects;
  // At a depth of 0 no members are listed from which the selected objects could stand out, so bold
  // type is not offered.
  state.Enable(!isOfGroups || preferences.GetDescendGrps() > 0);
  state.SetCheck(isOfGroups ? preferences.GetBoldSelected() : preferences.GetItalicizeReadOnly());
}

void WDataManager::OnDepth(UINT command) {
  g_pVGApp->GetAppPrefs().SetDescendGrps(int(command - cmd::listSelectedObjectsOnly));
  listAgain();
}
