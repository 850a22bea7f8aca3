#include "module/scrapbook/CMedia_Browse.h"

#include "base/Settings.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "module/app/WVGApp.h"

namespace {

constexpr auto key = "ScrapBook/Media", lastFolder = "Last_Browsed_Folder";

/// Where the user was last, or the nearest folder above that is still there.
folders::FolderPtr folderAtFirst() {
  const auto last = Settings(g_pVGApp->settingsFile()).text(key, lastFolder);
  folders::FolderPtr folder = folders::open(last.value_or(""));
  while (folder && folder->address().starts_with('/') && folder->address() != "/" &&
         !folders::itemAt(folder->address())) {
    folder = folders::open(folder->parent());
  }
  return folder ? folder : folders::places();
}

}  // namespace

bool CMedia_Browse::OnInitDialog() {
  const bool focusToFirst = FolderView::OnInitDialog();
  folderChanged = [this] { keepPlace(); };
  Navigate(folderAtFirst());
  return focusToFirst;
}

void CMedia_Browse::keepPlace() const {
  Settings settings(g_pVGApp->settingsFile());
  settings.set(key, lastFolder, folders::lastingAddress(folder()->address()));
  (void)settings.save();
}
