/*
 * Fills a tree of two levels, makers and their sheets, and translates between its selection and
 * the list of templates. The items carry only their texts, by which sheets are looked up, so the
 * tree has to be rebuilt when the list changes.
 */
#include "module/options/WLabelTree.h"

void WLabelTree::Rebuild() {
  tree_.DeleteAllItems();
  for (const WLabelTemplates::Maker& maker : all_.makers()) {
    const HTREEITEM branch = tree_.InsertItem(maker.name);
    for (const LabelTemplate& label : maker.labels) tree_.InsertItem(label.sheet.name, branch);
  }
}

const LabelTemplate* WLabelTree::GetSelectedLabel() const {
  const HTREEITEM chosen = tree_.GetSelectedItem();
  // Only sheets have a parent, so a selected maker yields null.
  const HTREEITEM maker = chosen ? tree_.GetParentItem(chosen) : HTREEITEM();
  return maker ? all_.find(tree_.GetItemText(maker), tree_.GetItemText(chosen)) : nullptr;
}

bool WLabelTree::SelectLabel(const LabelTemplate& label) {
  const LabelTemplate* listed = all_.find(label.sheet.maker, label.sheet.name);
  // If the entry of that name is missing or differs, a similar one will do.
  if (!listed || *listed != label) listed = all_.findLike(label);
  for (const HTREEITEM maker : tree_.children(TVI_ROOT)) {
    // With nothing found every maker is skipped, and the selection is cleared below.
    if (!listed || tree_.GetItemText(maker) != listed->sheet.maker) continue;
    for (const HTREEITEM each : tree_.children(maker)) {
      if (tree_.GetItemText(each) != listed->sheet.name) continue;
      tree_.Expand(maker);
      tree_.SelectItem(each);
      tree_.EnsureVisible(each);
      return true;
    }
  }
  tree_.SelectItem({});
  return false;
}

void WLabelTree::SelectFirstLabel() {
  const HTREEITEM maker = tree_.GetRootItem();
  if (!maker) return;
  tree_.Expand(maker);
  tree_.SelectItem(tree_.GetChildItem(maker));
}
