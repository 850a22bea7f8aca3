#include "framework/CustomiseBarsPage.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/OfferedCommands.h"
#include "framework/WorkspaceFile.h"
#include "names/dialogs/CustomiseBars.h"
#include "names/texts/customise.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace framework {

namespace {

using enum dialogs::CustomiseBars::Control;

struct Part {
  TextId name;
  std::vector<Item> Workspace::*items;
};
constexpr Part parts[]{{texts::customiseMenus, &Workspace::menus},
                       {texts::customiseToolbars, &Workspace::toolbars},
                       {texts::customiseToolbox, &Workspace::toolbox},
                       {texts::customisePropertyBars, &Workspace::propertyBars},
                       {texts::customiseContextMenus, &Workspace::contextMenus},
                       {texts::customiseStatusBar, &Workspace::statusBar}};

constexpr std::size_t ofMenus = 0, ofToolbars = 1, ofToolbox = 2, ofContextMenus = 4,
                      ofStatusBar = 5;

bool isMenu(const Item& item) {
  return item.command == 0 && !item.isGap();
}

Item unnamedMenu() {
  Item menu;
  menu.name = loadString(texts::customiseUnnamed);
  return menu;
}

std::string captionOf(const Item& item) {
  if (item.isGap()) return "———";
  const Command* command = Commands::all().find(item.command);
  if (item.last > 0) return loadString(texts::customiseList);
  return command ? command->caption : item.name;
}

}  // namespace

CustomiseBarsPage::CustomiseBarsPage(WCmnUI_FrameWrkMgr& manager)
    : CPropertyPage(dialogs::customiseBars, loadString(texts::customiseBarsPage)),
      manager_(manager) {}

const MessageMap& CustomiseBarsPage::GetMessageMap() const {
  using Page = CustomiseBarsPage;
  static const auto map =
      MessageMapOf<Page>(CPropertyPage::GetMessageMap())
          .command(up, [](Page& page) { page.move(true); })
          .command(down, [](Page& page) { page.move(false); })
          .command(gap, [](Page& page) { page.add({}); })
          .command(removal, &Page::remove)
          .command(factory,
                   [](Page& page) {
                     page.show(factoryWorkspace());
                     page.SetModified();
                   })
          .command(addition, &Page::addCommand)
          .command(newMenu, &Page::addMenu)
          .control(EN_CHANGE, filter, &Page::showCommands)
          .control(LBN_SELCHANGE, commands, &Page::enableButtons)
          .control(LBN_DBLCLK, commands, &Page::addCommand)
          .notify(TVN_SELCHANGED, tree, &Page::enableButtons)
          .notify(TVN_BEGINLABELEDIT, tree,
                  [](Page& page, NMTREEVIEW& edit) { return !page.isRenamable(edit.item); })
          .notify(TVN_ENDLABELEDIT, tree, &Page::rename);
  return map;
}

bool CustomiseBarsPage::OnInitDialog() {
  tree_ = GetDlgItem<CTreeCtrl>(tree);
  show(manager_.workspace());
  showCommands();
  return CPropertyPage::OnInitDialog();
}

void CustomiseBarsPage::show(const Workspace& workspace) {
  tree_->DeleteAllItems();
  for (const Part& part : parts) {
    Item whole;
    whole.name = loadString(part.name);
    whole.items = workspace.*part.items;
    insert(whole, TVI_ROOT, TVI_LAST);
  }
  for (const HTREEITEM part : tree_->children(TVI_ROOT)) tree_->SetItemBold(part);
  tree_->Expand(tree_->children(TVI_ROOT)[ofMenus]);
  tree_->Expand(tree_->children(TVI_ROOT)[ofToolbars]);
  enableButtons();
}

void CustomiseBarsPage::showCommands() {
  auto* list = GetDlgItem<CListBox>(commands);
  list->ResetContent();
  for (const Command* command : offeredCommands(manager_, GetDlgItemText(filter))) {
    const int place = list->AddString(command->caption);
    list->SetItemData(place, command->id);
    list->SetItemIcon(place, iconInLists(*command));
  }
  enableButtons();
}

HTREEITEM CustomiseBarsPage::insert(const Item& item, HTREEITEM parent, HTREEITEM after) {
  const HTREEITEM entry = tree_->InsertItem(captionOf(item), parent, after);
  if (const Command* command = Commands::all().find(item.command)) {
    tree_->SetItemIcon(entry, iconInLists(*command));
  }
  Item alone = item;
  alone.items.clear();
  tree_->SetItemData(entry, Parameter::given(std::move(alone)));
  for (const Item& each : item.items) insert(each, entry, TVI_LAST);
  return entry;
}

Item CustomiseBarsPage::itemAt(HTREEITEM entry) {
  Item item = *tree_->GetItemData(entry).record<Item>();
  item.items = itemsIn(entry);
  return item;
}

std::vector<Item> CustomiseBarsPage::itemsIn(HTREEITEM parent) {
  std::vector<Item> items;
  for (const HTREEITEM entry : tree_->children(parent)) items.push_back(itemAt(entry));
  return items;
}

Workspace CustomiseBarsPage::shownWorkspace() {
  Workspace workspace = manager_.workspace();
  const auto shown = tree_->children(TVI_ROOT);
  for (size_t i = 0; i < shown.size(); ++i) workspace.*parts[i].items = itemsIn(shown[i]);
  return workspace;
}

HTREEITEM CustomiseBarsPage::target() {
  const HTREEITEM chosen = tree_->GetSelectedItem();
  return !chosen || isMenu(itemAt(chosen)) ? chosen : tree_->GetParentItem(chosen);
}

std::size_t CustomiseBarsPage::partOf(HTREEITEM entry) const {
  while (tree_->GetParentItem(entry)) entry = tree_->GetParentItem(entry);
  const auto all = tree_->children(TVI_ROOT);
  return std::size_t(std::ranges::find(all, entry) - all.begin());
}

bool CustomiseBarsPage::takes(const Item& item) {
  if (!target()) return false;
  const std::size_t part = partOf(target());
  const bool isWholePart = !tree_->GetParentItem(target());
  if (part == ofStatusBar) return item.isGap() || isDisplay(item.command);
  if (isMenu(item)) return part == ofMenus || (part == ofToolbars && isWholePart);
  if (isWholePart && part != ofToolbox) return false;
  const Command* command = Commands::all().find(item.command);
  const bool isField = command && command->kind == Command::Kind::box;
  return !isField || (part != ofMenus && part != ofContextMenus && part != ofToolbox);
}

/// The status bar has room for what is only shown.
bool CustomiseBarsPage::isDisplay(UINT command) const {
  const std::span<const Field> fields = manager_.fieldsOf(command);
  const auto isShown = [](const Field& field) { return std::holds_alternative<Display>(field); };
  return !fields.empty() && std::ranges::all_of(fields, isShown);
}

bool CustomiseBarsPage::isRenamable(HTREEITEM entry) {
  return tree_->GetParentItem(entry) && isMenu(itemAt(entry)) && partOf(entry) <= ofToolbars;
}

std::optional<Item> CustomiseBarsPage::chosenCommand() const {
  const auto* list = GetDlgItem<CListBox>(commands);
  if (list->GetCurSel() < 0) return std::nullopt;
  Item item;
  item.command = static_cast<UINT>(list->GetItemData(list->GetCurSel()).number());
  return item;
}

void CustomiseBarsPage::enableButtons() {
  const HTREEITEM chosen = tree_->GetSelectedItem();
  const bool isEntry = chosen && tree_->GetParentItem(chosen);
  GetDlgItem(up)->EnableWindow(isEntry && tree_->GetPrevSiblingItem(chosen));
  GetDlgItem(down)->EnableWindow(isEntry && tree_->GetNextSiblingItem(chosen));
  GetDlgItem(removal)->EnableWindow(isEntry);
  GetDlgItem(gap)->EnableWindow(takes({}));
  GetDlgItem(newMenu)->EnableWindow(takes(unnamedMenu()));
  GetDlgItem(addition)->EnableWindow(chosenCommand() && takes(*chosenCommand()));
}

void CustomiseBarsPage::add(const Item& item) {
  if (!takes(item)) return;
  const HTREEITEM chosen = tree_->GetSelectedItem();
  const HTREEITEM made = insert(item, target(), chosen == target() ? TVI_LAST : chosen);
  tree_->SelectItem(made);
  tree_->EnsureVisible(made);
  SetModified();
}

void CustomiseBarsPage::addCommand() {
  if (const auto command = chosenCommand()) add(*command);
}

void CustomiseBarsPage::addMenu() {
  if (!takes(unnamedMenu())) return;
  add(unnamedMenu());
  tree_->SetFocus();
  tree_->EditLabel(tree_->GetSelectedItem());
}

bool CustomiseBarsPage::rename(NMTREEVIEW& change) {
  Item item = *tree_->GetItemData(change.item).record<Item>();
  item.name = trimmed(change.text);
  if (item.name.empty()) return true;
  tree_->SetItemData(change.item, Parameter::given(std::move(item)));
  SetModified();
  return false;
}

void CustomiseBarsPage::move(bool up) {
  const HTREEITEM chosen = tree_->GetSelectedItem();
  const HTREEITEM parent = tree_->GetParentItem(chosen);
  if (!chosen || !parent) return;
  HTREEITEM after = up ? tree_->GetPrevSiblingItem(chosen) : tree_->GetNextSiblingItem(chosen);
  if (!after) return;
  if (up) after = tree_->GetPrevSiblingItem(after);
  const Item item = itemAt(chosen);
  tree_->DeleteItem(chosen);
  tree_->SelectItem(insert(item, parent, after ? after : TVI_FIRST));
  SetModified();
}

void CustomiseBarsPage::remove() {
  const HTREEITEM chosen = tree_->GetSelectedItem();
  if (!chosen || !tree_->GetParentItem(chosen)) return;
  tree_->DeleteItem(chosen);
  enableButtons();
  SetModified();
}

bool CustomiseBarsPage::OnKillActive() {
  const Result usable = shownWorkspace().check();
  if (!usable) AfxMessageBox(usable.reason(), MB_ICONEXCLAMATION);
  return usable && CPropertyPage::OnKillActive();
}

void CustomiseBarsPage::OnOK() {
  const Result kept = manager_.setWorkspace(shownWorkspace());
  if (!kept) AfxMessageBox(kept.reason(), MB_ICONEXCLAMATION);
  CPropertyPage::OnOK();
}

}  // namespace framework
