// Searches that the user has saved: the dialogs for their files, and the list of the last ones.
#pragma once

#include <optional>

#include "module/app/RecentFiles.h"
#include "module/finding/CFindInfo.h"

namespace finding {

/// The last ten, for the menu.
RecentFiles recentSearches();

/// None when the user thinks better of it, or when he was told why not.
std::optional<CFindInfo> askForSearch();
std::optional<CFindInfo> openSavedSearch(const std::string& path);
void askWhereToSave(const CFindInfo& info);
/// Whether it is the search that was saved or opened last.
bool isKept(const CFindInfo& info);

}  // namespace finding
