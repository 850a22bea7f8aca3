/*
 * Shows a property sheet with two pages, one for page size and libraries, the other for the paths
 * where discs are looked for. Both pages work on the caller's objects by reference, but change
 * them in OnOK() alone; until then the controls and removed_ hold what the user has done. Ticks
 * and removals are saved as they are applied, whereas the profile is changed only in memory.
 */
#include "module/mediasearch/SearchOptions.h"

#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/mediasearch/LibraryTicks.h"
#include "module/mediasearch/MediaLibraries.h"
#include "names/dialogs/MediaSearchOptions.h"
#include "names/dialogs/MediaSearchPaths.h"
#include "names/texts/media-search.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/DlgNumbox.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/dialogs/WPropertySheet.h"

namespace mediasearch {

namespace {

// Lists the libraries with their ticks and lets the user remove some. A removal takes the item
// from the tree at once, but the library itself goes in OnOK().
class WSearchOptionsPage : public CPropertyPage {
 public:
  WSearchOptionsPage(SearchProfile& profile, medialibrary::Libraries& libraries)
      : CPropertyPage(dialogs::mediaSearchOptions, texts::mediaOptionsPage),
        profile_(profile),
        libraries_(libraries) {}

 protected:
  using ui = dialogs::MediaSearchOptions::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<WSearchOptionsPage>(CPropertyPage::GetMessageMap())
            .command(ui::remove, &WSearchOptionsPage::OnRemove)
            .notify(TVN_SELCHANGED, ui::libraries, &WSearchOptionsPage::showState);
    return map;
  }
  bool OnInitDialog() override {
    // The same limits as in SearchProfile::read(), so a number accepted here is accepted again in
    // the next run.
    DlgNumboxSetRangeAndUnits(
        *this, ui::perPage,
        {.range = {fewestOnPage, mostOnPage}, .value = double(profile_.itemsPerPage)});
    showTicks(tree(), libraries_);
    showState();
    return CPropertyPage::OnInitDialog();
  }
  void OnOK() override {
    profile_.itemsPerPage = int(DlgNumboxGetValue(*this, ui::perPage));
    // Must come before the removals, because the tree items refer to libraries by index and
    // erasing shifts those that follow.
    takeTicks(tree(), libraries_);
    // The exchange empties removed_ at once, so that applying a second time doesn't forget the
    // same libraries again.
    for (const medialibrary::LibraryPath& each : std::exchange(removed_, {})) {
      std::erase_if(libraries_, [&](const auto& library) { return library.id == each.id; });
      forgetLibrary(each.id, each.shownTitle());
    }
    // Builds the tree anew, since its items still carry the indexes from before the removals.
    showTicks(tree(), libraries_);
    showState();
    CPropertyPage::OnOK();
  }

 private:
  WCheckTree& tree() { return *GetDlgItem<WCheckTree>(ui::libraries); }
  const medialibrary::LibraryPath* chosen() {
    const HTREEITEM item = tree().GetSelectedItem();
    // No selection gives the size of the list, an index that is out of range and so leads to null.
    const auto place = item ? std::size_t(tree().GetItemData(item).number()) : libraries_.size();
    return place < libraries_.size() ? &libraries_[place] : nullptr;
  }

  /// Others came with the program.
  void showState() {
    const medialibrary::LibraryPath* const library = chosen();
    enableItem(ui::remove,
               library && medialibrary::isRegistered(g_pVGApp->settingsFile(), library->id));
  }
  void OnRemove() {
    const medialibrary::LibraryPath* const library = chosen();
    if (!library) return;
    // Stored as a copy, and libraries_ stays untouched: of A, B and C, removing B deletes its tree
    // item, while C keeps index 2 and is still found by chosen().
    removed_.push_back(*library);
    tree().DeleteItem(tree().GetSelectedItem());
    showState();
  }

  SearchProfile& profile_;
  medialibrary::Libraries& libraries_;
  std::vector<medialibrary::LibraryPath> removed_;
};

// The list box is the working copy of the paths. profile_ is read once when the page opens and
// written back in OnOK().
class WPathsPage : public CPropertyPage {
 public:
  explicit WPathsPage(SearchProfile& profile)
      : CPropertyPage(dialogs::mediaSearchPaths, texts::mediaPathsPage), profile_(profile) {}

 protected:
  using ui = dialogs::MediaSearchPaths::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WPathsPage>(CPropertyPage::GetMessageMap())
                                .command(ui::add, &WPathsPage::OnAdd)
                                .command(ui::remove, &WPathsPage::OnRemove);
    return map;
  }
  bool OnInitDialog() override {
    for (const std::filesystem::path& path : profile_.paths) list().AddString(path.string());
    return CPropertyPage::OnInitDialog();
  }
  void OnOK() override {
    // Rebuilt from the list box as a whole, which covers added and removed paths alike.
    profile_.paths.clear();
    for (int i = 0; i < list().GetCount(); ++i) profile_.paths.emplace_back(list().GetText(i));
    CPropertyPage::OnOK();
  }

 private:
  CListBox& list() { return *GetDlgItem<CListBox>(ui::paths); }

  void OnAdd() {
    CFileDialog dialog(CFileDialog::For::choosingFolder, this);
    dialog.title = loadString(texts::mediaChoosePath);
    if (dialog.DoModal() != IDOK) return;
    // A path that is already listed isn't added a second time.
    if (list().FindStringExact(dialog.GetPathName()) < 0) list().AddString(dialog.GetPathName());
  }
  void OnRemove() {
    std::vector<int> chosen = list().GetSelItems();
    // Deletes from the end, as each deletion moves up what follows: with 1 and 3 chosen, deleting
    // 1 first would turn 3 into 2.
    std::ranges::sort(chosen, std::greater());
    for (const int each : chosen) list().DeleteString(each);
  }

  SearchProfile& profile_;
};

}  // namespace

// The pages are declared before the sheet, so they outlive it. Nothing here writes the profile to
// the settings; that takes SearchProfile::keep().
void askForOptions(SearchProfile& profile, medialibrary::Libraries& libraries) {
  WSearchOptionsPage options(profile, libraries);
  WPathsPage paths(profile);
  WPropertySheet sheet(texts::mediaOptionsTitle);
  sheet.AddPage(options);
  sheet.AddPage(paths);
  sheet.DoModal();
}

}  // namespace mediasearch
