/*
 * Lets the user choose how much memory pixels may take and which two folders are used beyond that,
 * and passes the choice on to the raster code. The page shows the share in megabytes while the
 * percentage is edited. OnOK stores the values and then calls usePixelMemory, which reads them
 * back from the preferences. The same function can therefore apply the stored values without the
 * page, as it does at the start of the program.
 */
#include "module/options/OptionsBMPTileMgr.h"

#include <unistd.h>

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"
#include "module/options/SwapFolders.h"
#include "names/dialogs/MemoryPage.h"
#include "names/texts/options.h"
#include "raster/PixelMemory.h"
#include "windows/controls/CComboBox.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::MemoryPage::Control;

constexpr std::uint64_t leastMemory = 1 << 20;

std::uint64_t physicalMemory() {
  return std::uint64_t(sysconf(_SC_PHYS_PAGES)) * std::uint64_t(sysconf(_SC_PAGE_SIZE));
}

// With 8,000,000,000 bytes of physical memory, 25 percent gives 2,000,000,000. The lower limit
// keeps a tiny percentage from leaving next to nothing.
std::uint64_t shareOf(double percent) {
  return std::max(leastMemory, std::uint64_t(double(physicalMemory()) * percent / 100));
}

// Counts in decimal megabytes and drops the rest: 2,999,999 bytes are shown as 2.
std::string megabytes(std::uint64_t bytes) {
  return units::format(double(bytes / 1'000'000), Unit::integer, {.grouped = true});
}

class OptionsBMPTileMgr : public PreferencePage {
 public:
  OptionsBMPTileMgr()
      : PreferencePage(dialogs::memoryPage, {},
                       {{percent,
                         &WPrefsApp::GetTileMgrPercentUsed,
                         &WPrefsApp::SetTileMgrPercentUsed,
                         {1, 100}}}),
        folders_(options::swapFolders()) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    // The text has to follow both typing and the arrows of the box, which send separate
    // notifications.
    static const auto map = MessageMapOf<OptionsBMPTileMgr>(PreferencePage::GetMessageMap())
                                .control(NBN_CHANGE, percent, &OptionsBMPTileMgr::showShare)
                                .control(NBN_STEP, percent, &OptionsBMPTileMgr::showShare);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = PreferencePage::OnInitDialog();
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    // The first list falls back to the first folder and the second one to the last, so that two
    // different folders are proposed where there is more than one.
    fill(first, document::ownPreference(preferences, document::firstDiskPreference), 0);
    fill(second, document::ownPreference(preferences, document::secondDiskPreference),
         folders_.size() - 1);
    showShare();
    return focusToFirst;
  }

  void OnOK() override {
    PreferencePage::OnOK();
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    document::setOwnPreference(preferences, document::firstDiskPreference, chosen(first));
    document::setOwnPreference(preferences, document::secondDiskPreference, chosen(second));
    // Must come after the preferences are stored, since it reads them from there and not from the
    // controls.
    options::usePixelMemory();
  }

 private:
  void showShare() {
    const std::uint64_t share = shareOf(GetDlgItem<WNumbox>(percent)->GetValue());
    SetDlgItemText(used, filled(loadString(texts::memoryUsed),
                                {megabytes(share), megabytes(physicalMemory())}));
  }

  // Adds one row per folder in the order of folders_, so that a row's number is also an index into
  // it; chosen relies on that. A folder whose free space can't be found out is still listed, with
  // 0 megabytes.
  void fill(int list, const std::string& wanted, std::size_t otherwise) {
    CComboBox& disks = *GetDlgItem<CComboBox>(list);
    for (const fs::path& folder : folders_) {
      std::error_code error;
      const fs::space_info room = fs::space(folder, error);
      disks.AddString(filled(loadString(texts::freeOnDisk),
                             {folder.string(), megabytes(error ? 0 : room.available)}));
    }
    // The chosen one may be gone.
    const auto place = std::ranges::find(folders_, fs::path(wanted));
    disks.SetCurSel(int(place == folders_.end() ? otherwise : place - folders_.begin()));
  }

  std::string chosen(int list) const {
    // Without a selection the list answers with a negative number, which is raised to 0 and so
    // means the first folder.
    return folders_[std::size_t(std::max(0, GetDlgItem<CComboBox>(list)->GetCurSel()))].string();
  }

  // Fetched once when the page is made. Fetching it again later could change the order and make
  // the rows point to other folders.
  std::vector<fs::path> folders_;
};

}  // namespace

// The first folder goes before the second. A preference that was never set is empty and is passed
// over; if both are, the cache folder is used, so there is at least one folder in the list.
void options::usePixelMemory() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  raster::PixelMemory memory{.most = shareOf(preferences.GetTileMgrPercentUsed())};
  for (const char* const disk : {document::firstDiskPreference, document::secondDiskPreference}) {
    const std::string folder = document::ownPreference(preferences, disk);
    if (!folder.empty()) memory.folders.push_back(folder);
  }
  if (memory.folders.empty()) memory.folders.push_back(folders::cache());
  raster::usePixelMemory(std::move(memory));
}

options::Page options::makeMemoryPage() {
  return std::make_unique<OptionsBMPTileMgr>();
}
