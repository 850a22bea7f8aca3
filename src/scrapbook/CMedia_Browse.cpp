#include "module/scrapbook/CMedia_Browse.h"

#include "base/Settings.h"
#include "folders/Places.h"
#include "module/app/WVGApp.h"

namespace {

constexpr auto key = "ScrapBook/Media", lastFolder = "Last_Browsed_Folder";

}  // namespace

bool CMedia_Browse::OnInitDialog() {
  const bool focusToFirst = FolderView::OnInitDialog();
  folderChanged = [this] { keepPlace(); };
  // Where the user was last. If that has gone, the view goes to what is left of the way there.
  const auto last = Settings(g_pVGApp->settingsFile()).text(key, lastFolder);
  const folders::FolderPtr folder = folders::open(last.value_or(""));
  Navigate(folder ? folder : folders::places());
  return focusToFirst;
}

void CMedia_Browse::keepPlace() const {
  // Nobody wants to be led to a server, and be asked for his password, by opening the panel.
  if (folder()->address().find("://") != std::string::npos) return;
  Settings settings(g_pVGApp->settingsFile());
  settings.set(key, lastFolder, folders::lastingAddress(folder()->address()));
  (void)settings.save();
}
