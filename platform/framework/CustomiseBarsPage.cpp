#include "framework/CustomiseBarsPage.h"

#include "base/Strings.h"
#include "framework/Commands.h"
#include "framework/WorkspaceFile.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace framework {

namespace {

constexpr int templateOfPage = 9101;
constexpr int tree = 100, up = 101, down = 102, gap = 103, removal = 104, filter = 105;
constexpr int commands = 106, addition = 107, factory = 108;

struct Part {
  const char* name;
  std::vector<Item> Workspace::*items;
};
constexpr Part parts[]{{"customise.menus", &Workspace::menus},
                       {"customise.toolbars", &Workspace::toolbars},
                       {"customise.toolbox", &Workspace::toolbox},
                       {"customise.property-bars", &Workspace::propertyBars},
                       {"customise.context-menus", &Workspace::contextMenus}};

std::string captionOf(const Item& item) {
  if (item.isGap()) return "———";
  const Command* command = Commands::all().find(item.command);
  return command ? command->caption : item.name;
}

}  // namespace

CustomiseBarsPage::CustomiseBarsPage(WCmnUI_FrameWrkMgr& manager)
    : CPropertyPage(templateOfPage), manager_(manager) {}

const MessageMap& CustomiseBarsPage::GetMessageMap() const {
  using Page = CustomiseBarsPage;
  static const auto map =
      MessageMapOf<Page>(CPropertyPage::GetMessageMap())
          .command(up, [](Page& page) { page.move(true); })
          .command(down, [](Page& page) { page.move(false); })
          .command(gap, [](Page& page) { page.add({}); })
          .command(removal, &Page::remove)
          .command(factory, [](Page& page) { page.show(factoryWorkspace()); })
          .control(EN_CHANGE, filter, &Page::showCommands)
          .command(addition, [](Page& page) {
            const auto* list = page.GetDlgItem<CListBox>(commands);
            if (list->GetCurSel() < 0) return;
            Item item;
            item.command = static_cast<UINT>(list->GetItemData(list->GetCurSel()).number());
            page.add(item);
          });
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
}

void CustomiseBarsPage::showCommands() {
  auto* list = GetDlgItem<CListBox>(commands);
  list->ResetContent();
  for (const Command* command : Commands::all().named(GetDlgItemText(filter))) {
    const int place = list->AddString(command->caption);
    list->SetItemData(place, command->id);
    list->SetItemIcon(place, command->icon);
  }
}

HTREEITEM CustomiseBarsPage::insert(const Item& item, HTREEITEM parent, HTREEITEM after) {
  const HTREEITEM entry = tree_->InsertItem(captionOf(item), parent, after);
  if (const Command* command = Commands::all().find(item.command)) {
    tree_->SetItemIcon(entry, command->icon);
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

void CustomiseBarsPage::add(const Item& item) {
  const HTREEITEM chosen = tree_->GetSelectedItem();
  if (!chosen) return;
  const Item at = itemAt(chosen);
  const bool isMenu = at.command == 0 && !at.isGap();
  const HTREEITEM made =
      isMenu ? insert(item, chosen, TVI_LAST) : insert(item, tree_->GetParentItem(chosen), chosen);
  tree_->SelectItem(made);
  SetModified();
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
  SetModified();
}

void CustomiseBarsPage::OnOK() {
  Workspace workspace = manager_.workspace();
  const auto shown = tree_->children(TVI_ROOT);
  for (size_t i = 0; i < shown.size(); ++i) workspace.*parts[i].items = itemsIn(shown[i]);
  const Result kept = manager_.setWorkspace(std::move(workspace));
  if (!kept) AfxMessageBox(kept.reason(), MB_ICONEXCLAMATION);
  CPropertyPage::OnOK();
}

}  // namespace framework
