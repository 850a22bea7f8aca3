/*
 * Carries the choice of libraries into a tree of check boxes and back, and saves it. Each tree
 * item holds the index of its library, so the list mustn't be reordered or shortened between
 * showTicks() and takeTicks().
 */
#include "module/mediasearch/LibraryTicks.h"

#include "base/Log.h"
#include "module/app/WVGApp.h"

namespace mediasearch {

void showTicks(WCheckTree& tree, const medialibrary::Libraries& libraries) {
  tree.DeleteAllItems();
  // Tests before it decrements, so the unsigned index ends at 0 and an empty list is skipped.
  for (std::size_t i = libraries.size(); i-- > 0;) {
    const HTREEITEM item = tree.InsertItem(
        libraries[i].shownTitle(), libraries[i].isSelected ? WCheckTree::on : WCheckTree::off);
    tree.SetItemData(item, int(i));
  }
}

void takeTicks(const WCheckTree& tree, medialibrary::Libraries& libraries) {
  for (const HTREEITEM item : tree.children(TVI_ROOT)) {
    libraries.at(std::size_t(tree.GetItemData(item).number())).isSelected =
        tree.GetCheckState(item) == WCheckTree::on;
  }
  keepSelection(libraries);
}

void keepSelection(const medialibrary::Libraries& libraries) {
  IniFile profile(g_pVGApp->settingsFile());
  SaveSelectedLibraries(libraries, profile);
  if (const Result saved = profile.save(); !saved) logWarning(saved.reason());
}

}  // namespace mediasearch
