/*
 * Keeps the pages of the options in a map by number and shows them as a tree in a modal sheet.
 * Features register, replace or withdraw pages at any time, but the tree is built from the map
 * when the sheet opens, so later changes show only the next time. The order of the map is the
 * order of the tree, which is why a parent needs a lower number than its children.
 */
#include "module/frame/OptionPages.h"

#include <map>

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/texts/options.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"
#include "windows/dialogs/WindowPositions.h"

namespace {

using Pages = std::map<int, OptionPage>;

Pages& pages() {
  // Built at the first call, so a page can be registered while the program is still starting, and
  // the three groups are there before it.
  static Pages all{
      {optionsOf::workspace, {.number = optionsOf::workspace, .caption = texts::optionsOfProgram}},
      {optionsOf::document,
       {.number = optionsOf::document,
        .caption = texts::optionsOfDrawing,
        .isOffered = [] { return GetActiveVGDoc() != nullptr; }}},
      {optionsOf::global, {.number = optionsOf::global, .caption = texts::optionsOfAllPrograms}}};
  return all;
}

bool hasPages(int number) {
  // A group counts as soon as something below it, at any depth, can make a page. Parents must not
  // form a circle, or this would not end. The number must be in the map, since the brackets would
  // add an empty entry.
  return pages()[number].make || std::ranges::any_of(pages(), [number](const auto& each) {
           return each.second.parent == number && hasPages(each.first);
         });
}

class OptionsSheet : public WNubixTreeCtrlSheet {
 public:
  explicit OptionsSheet(std::optional<int> first)
      : WNubixTreeCtrlSheet(loadString(texts::optionsTitle)),
        first_(first.value_or(windowPositions::lastPage(name))) {}

  bool show(int page) {
    // Pages that were left out of the tree are not found, and the answer is false.
    const auto wanted = items_.find(page);
    return wanted != items_.end() && ShowPageOf(wanted->second);
  }

  bool DestroyWindow() override {
    // The chosen entry has to be read before the base class destroys the tree.
    if (CTreeCtrl* tree = GetTreeCtrl()) {
      const auto seen =
          std::ranges::find(items_, tree->GetSelectedItem(), &Items::value_type::second);
      if (seen != items_.end()) windowPositions::remember(*this, name, seen->first);
    }
    return WNubixTreeCtrlSheet::DestroyWindow();
  }

 protected:
  bool OnInitDialog() override {
    // Where the user has not left it yet: most pages fit in, so that it stays while he looks
    // around.
    MoveWindow({0, 0, 920, 580});
    CenterWindow(g_pVGApp->GetMainWnd());
    const bool focusToFirst = WNubixTreeCtrlSheet::OnInitDialog();
    for (const auto& [number, page] : pages()) {
      // Page 9 below group 0 finds its parent already inserted. Page 9 below page 14 would be left
      // out, as 14 comes later.
      const auto above = page.parent ? items_.find(*page.parent) : items_.end();
      if (page.parent && above == items_.end()) continue;
      // Leaving out an entry leaves out everything below it too, since its children then find no
      // parent.
      if ((page.isOffered && !page.isOffered()) || !hasPages(number)) continue;
      const HTREEITEM parent = page.parent ? above->second : TVI_ROOT;
      items_[number] = InsertTreeCtrlItem(
          page.title.empty() ? loadString(page.caption) : page.title, parent, page.make);
      if (parent != TVI_ROOT) GetTreeCtrl()->Expand(parent);
    }
    // At first, and where a page is gone, the program's general ones.
    if (first_ == optionsOf::workspace || !show(first_)) {
      const HTREEITEM program = GetTreeCtrl()->GetRootItem();
      ShowPageOf(GetTreeCtrl()->GetChildItem(program));
    }
    return focusToFirst;
  }

 private:
  using Items = std::map<int, HTREEITEM>;
  /// The sheet itself keeps its place under its title.
  static constexpr auto name = "page of the options";

  int first_;
  Items items_;
};

}  // namespace

void registerOptionPage(OptionPage page) {
  // Copied before the page is moved away. A page with the same number is replaced.
  const int number = page.number;
  pages().insert_or_assign(number, std::move(page));
}

void withdrawOptionPage(int number) {
  pages().erase(number);
}

void giveGroupPage(int group, std::function<std::unique_ptr<CPropertyPage>()> make) {
  // Throws std::out_of_range when no such group is registered.
  pages().at(group).make = std::move(make);
}

bool ShowOptionPage(const CPropertyPage& from, int page) {
  // Gives null when the page stands in another kind of sheet, and the answer is then false.
  auto* const sheet = dynamic_cast<OptionsSheet*>(from.GetSheet());
  return sheet && sheet->show(page);
}

void ShowKeyOf(UINT command, CPropertyPage& page, int box) {
  const std::string& keys = framework::Commands::all().find(command)->keys;
  // The key is appended to the present caption, so a second call for the same box would add it
  // twice.
  if (!keys.empty()) page.SetDlgItemText(box, page.GetDlgItemText(box) + " (" + keys + ")");
}

bool ShowOptionsSheet(std::optional<int> page) {
  // Dialogs that lead to the options can be opened from one of their pages, too.
  static bool isOpen = false;
  // The caller gets the same answer as after Cancel.
  if (isOpen) return false;
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  // Who wants that says so each time.
  preferences.SetSaveDocSettings(false);
  isOpen = true;
  // The flag is cleared before the dialog, so finding it set afterwards means that it was set
  // while the options were open.
  const bool isConfirmed = OptionsSheet(page).DoModal() == IDOK;
  isOpen = false;
  // "Apply" counts, also when the rest is cancelled.
  if (preferences.GetSaveDocSettings()) {
    g_pVGApp->GetMainWnd()->SendMessage(WM_COMMAND, cmd::saveSettingsAsDefault);
  }
  return isConfirmed;
}
