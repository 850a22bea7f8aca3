/*
 * Lets the user press a key combination for a command and keeps the outcome in a working copy
 * until OnOK puts it into the workspace. A key press is caught in PreTranslateMessage and goes to
 * give, which replays the user's choices over the former keys by way of take and ends in showKeys.
 * The list holds no keys of its own: its model asks keysOf for each cell, so a refresh is enough
 * after a change.
 */
#include "framework/CustomiseKeysPage.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/OfferedCommands.h"
#include "names/dialogs/CustomiseKeys.h"
#include "names/texts/customise.h"
#include "windows/Keys.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CRowsCtrl.h"

namespace framework {

namespace {

using enum dialogs::CustomiseKeys::Control;

}  // namespace

/// Commands and their keys.
class CustomiseKeysPage::Rows : public RowModel {
 public:
  explicit Rows(const CustomiseKeysPage& page) : page_(page) {}

  std::vector<RowId> rowsIn(RowId parent) const override {
    return parent == topRow ? offered : std::vector<RowId>();
  }
  RowCell cell(RowId row, int column) const override {
    const Command& command = *Commands::all().find(UINT(row));
    if (column == 1) return {.text = page_.keysOf(command.id)};
    return {.text = command.caption, .icon = iconInLists(command)};
  }

  std::vector<RowId> offered;

 private:
  const CustomiseKeysPage& page_;
};

// keys_ can start as a copy of former_ because the class declares former_ earlier, so it has its
// value by then.
CustomiseKeysPage::CustomiseKeysPage(WCmnUI_FrameWrkMgr& manager)
    : CPropertyPage(dialogs::customiseKeys, loadString(texts::customiseKeysPage)),
      manager_(manager),
      former_(manager.workspace().keys),
      keys_(former_),
      rows_(std::make_shared<Rows>(*this)) {}

const MessageMap& CustomiseKeysPage::GetMessageMap() const {
  using Page = CustomiseKeysPage;
  static const auto map =
      MessageMapOf<Page>(CPropertyPage::GetMessageMap())
          .control(EN_CHANGE, filter, &Page::showCommands)
          .notify(RWN_SELCHANGED, commands, &Page::showKeys)
          .notify(RWN_ACTIVATED, commands, [](Page& page) { page.GetDlgItem(pressed)->SetFocus(); })
          .command(factory, &Page::reset)
          .command(noKeys, [](Page& page) { page.give({}); });
  return map;
}

bool CustomiseKeysPage::OnInitDialog() {
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(commands);
  list.SetColumns({{loadString(texts::customiseCommand)}, {loadString(texts::customiseKeys), 120}});
  list.SetModel(rows_);
  showCommands();
  return CPropertyPage::OnInitDialog();
}

// An entry in keys_ counts even when it is empty: that command has no keys at all. Only a command
// without an entry falls back to its factory keys.
const std::string& CustomiseKeysPage::keysOf(UINT command) const {
  const auto changed = keys_.find(command);
  return changed != keys_.end() ? changed->second
                                : Commands::all().factoryKeysOf(*Commands::all().find(command));
}

void CustomiseKeysPage::showCommands() {
  rows_->offered.clear();
  for (const Command* command : offeredCommands(manager_, GetDlgItemText(filter))) {
    if (command->kind == Command::Kind::box || command->kind == Command::Kind::flyout) continue;
    rows_->offered.push_back(command->id);
  }
  showKeys();
}

UINT CustomiseKeysPage::chosen() const {
  const RowId row = GetDlgItem<CRowsCtrl>(commands)->currentRow();
  return row == topRow ? 0 : UINT(row);
}

// keysOf is asked only while a command is chosen, since it dereferences what find answers and 0
// names no command.
void CustomiseKeysPage::showKeys() {
  GetDlgItem<CRowsCtrl>(commands)->Refresh();
  SetDlgItemText(pressed, chosen() ? keysOf(chosen()) : "");
  for (const int each : {pressed, noKeys}) GetDlgItem(each)->EnableWindow(chosen() != 0);
}

void CustomiseKeysPage::reset() {
  // The starting point goes as well, or the next call of give would bring back the keys the
  // workspace had before.
  former_.clear();
  choices_.clear();
  keys_.clear();
  SetDlgItemText(taken, "");
  showKeys();
  SetModified();
}

std::string CustomiseKeysPage::take(UINT command, const std::string& keys) {
  std::string loser;
  for (const Command& other : Commands::all().list()) {
    // Empty keys take nothing from anybody; otherwise every command without keys would count as a
    // loser. The comparison uses the keys in force, so factory keys can be taken too.
    if (keys.empty() || other.id == command || keysOf(other.id) != keys) continue;
    // An empty entry, not an erased one, because without an entry the factory keys would hold
    // again.
    keys_[other.id] = {};
    loser = other.caption;
  }
  // A macro or a component that is not there now may come back.
  for (auto& [other, its] : keys_)
    if (its == keys) its.clear();
  // This comes last, as the loop above also clears an entry that the command itself had with these
  // keys.
  keys_[command] = keys;
  return loser;
}

// Starts again from former_ each time, so that a changed mind undoes its side effects. If A had F5
// and the user gives F5 to B and then F6 to B, the first choice is dropped, and A has F5 again.
void CustomiseKeysPage::give(const std::string& keys) {
  const UINT command = chosen();
  if (!command) return;
  std::erase_if(choices_, [command](const auto& each) { return each.first == command; });
  keys_ = former_;
  for (const auto& [earlier, its] : choices_) take(earlier, its);
  choices_.emplace_back(command, keys);
  const std::string loser = take(command, keys);
  SetDlgItemText(taken,
                 loser.empty() ? loser : filled(loadString(texts::customiseTaken), {keys, loser}));
  showKeys();
  SetModified();
}

bool CustomiseKeysPage::PreTranslateMessage(MSG& message) {
  const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
  const CWnd* field = isKey ? GetDlgItem(pressed) : nullptr;
  if (!field || message.hwnd != field->GetSafeHwnd()) {
    return CPropertyPage::PreTranslateMessage(message);
  }
  const auto key = static_cast<int>(message.wParam.number());
  // The keys that lead through every dialog stay free.
  const bool leads = key == VK_TAB || key == VK_ESCAPE || key == VK_RETURN;
  const std::string keys =
      textOf({key, isKeyDown(VK_CONTROL), isKeyDown(VK_SHIFT), isKeyDown(VK_MENU), 0, false});
  // Only the key itself is compared, so these three pass on with Ctrl or Shift held as well.
  if (leads) return CPropertyPage::PreTranslateMessage(message);
  // A press that yields no text changes nothing, yet it is swallowed too, so the field never
  // receives it as typing.
  if (!keys.empty()) give(keys);
  return true;
}

void CustomiseKeysPage::OnOK() {
  // Read afresh, so that only the keys are replaced and whatever else has changed in the workspace
  // since the page was made stays.
  Workspace workspace = manager_.workspace();
  workspace.keys = keys_;
  const Result kept = manager_.setWorkspace(std::move(workspace));
  if (!kept) AfxMessageBox(kept.reason(), MB_ICONEXCLAMATION);
  CPropertyPage::OnOK();
}

}  // namespace framework
