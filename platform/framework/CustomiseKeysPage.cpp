#include "framework/CustomiseKeysPage.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/OfferedCommands.h"
#include "names/dialogs/CustomiseKeys.h"
#include "names/texts/customise.h"
#include "windows/Keys.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListCtrl.h"

namespace framework {

namespace {

using enum dialogs::CustomiseKeys::Control;
constexpr int keysColumn = 1;

}  // namespace

CustomiseKeysPage::CustomiseKeysPage(WCmnUI_FrameWrkMgr& manager)
    : CPropertyPage(dialogs::customiseKeys, loadString(texts::customiseKeysPage)),
      manager_(manager),
      keys_(manager.workspace().keys) {}

const MessageMap& CustomiseKeysPage::GetMessageMap() const {
  using Page = CustomiseKeysPage;
  static const auto map =
      MessageMapOf<Page>(CPropertyPage::GetMessageMap())
          .control(EN_CHANGE, filter, &Page::showCommands)
          .notify(LVN_ITEMCHANGED, commands, &Page::showKeys)
          .notify(LVN_DBLCLK, commands, [](Page& page) { page.GetDlgItem(pressed)->SetFocus(); })
          .command(factory, &Page::reset)
          .command(noKeys, [](Page& page) { page.give({}); });
  return map;
}

bool CustomiseKeysPage::OnInitDialog() {
  auto* list = GetDlgItem<CListCtrl>(commands);
  list->InsertColumn(0, loadString(texts::customiseCommand), 280);
  list->InsertColumn(keysColumn, loadString(texts::customiseKeys), 120);
  showCommands();
  return CPropertyPage::OnInitDialog();
}

const std::string& CustomiseKeysPage::keysOf(UINT command) const {
  const auto changed = keys_.find(command);
  return changed != keys_.end() ? changed->second
                                : Commands::all().factoryKeysOf(*Commands::all().find(command));
}

void CustomiseKeysPage::showCommands() {
  auto* list = GetDlgItem<CListCtrl>(commands);
  list->DeleteAllItems();
  for (const Command* command : offeredCommands(manager_, GetDlgItemText(filter))) {
    if (command->kind == Command::Kind::box || command->kind == Command::Kind::flyout) continue;
    const int row = list->InsertItem(-1, command->caption);
    list->SetItemIcon(row, iconInLists(*command));
    list->SetItemData(row, command->id);
  }
  showKeys();
}

void CustomiseKeysPage::showKeys() {
  auto* list = GetDlgItem<CListCtrl>(commands);
  for (int row = 0; row < list->GetItemCount(); ++row) {
    const std::string& keys = keysOf(static_cast<UINT>(list->GetItemData(row).number()));
    if (keys != list->GetItemText(row, keysColumn)) list->SetItemText(row, keysColumn, keys);
  }
  const int chosen = list->GetSelectionMark();
  SetDlgItemText(pressed, chosen < 0 ? "" : list->GetItemText(chosen, keysColumn));
  for (const int each : {pressed, noKeys}) GetDlgItem(each)->EnableWindow(chosen >= 0);
}

void CustomiseKeysPage::reset() {
  keys_.clear();
  SetDlgItemText(taken, "");
  showKeys();
  SetModified();
}

void CustomiseKeysPage::give(const std::string& keys) {
  auto* list = GetDlgItem<CListCtrl>(commands);
  const int row = list->GetSelectionMark();
  if (row < 0) return;
  const auto command = static_cast<UINT>(list->GetItemData(row).number());
  std::string told;
  for (const Command& other : Commands::all().list()) {
    if (keys.empty() || other.id == command || keysOf(other.id) != keys) continue;
    keys_[other.id] = {};
    told = filled(loadString(texts::customiseTaken), {keys, other.caption});
  }
  keys_[command] = keys;
  SetDlgItemText(taken, told);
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
  if (leads) return CPropertyPage::PreTranslateMessage(message);
  if (!keys.empty()) give(keys);
  return true;
}

void CustomiseKeysPage::OnOK() {
  Workspace workspace = manager_.workspace();
  workspace.keys = keys_;
  const Result kept = manager_.setWorkspace(std::move(workspace));
  if (!kept) AfxMessageBox(kept.reason(), MB_ICONEXCLAMATION);
  CPropertyPage::OnOK();
}

}  // namespace framework
