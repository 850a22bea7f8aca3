/*
 * Keeps the ticks of a tree consistent. A state set on an entry goes down to all entries below it;
 * then those above are worked out again from their direct children.
 */
#include "windows/controls/WCheckTree.h"

#include "windows/native/CheckTree.h"

std::unique_ptr<native::Window> WCheckTree::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::CheckTree>(this, native::widgetOf(create.parent));
}

HTREEITEM WCheckTree::InsertItem(const std::string& text, State state, HTREEITEM parent,
                                 HTREEITEM after) {
  const HTREEITEM item = CTreeCtrl::InsertItem(text, parent, after);
  if (state != partial) SetCheck(item, state);
  updateAbove(item);
  return item;
}

void WCheckTree::SetCheckState(HTREEITEM item, State state) {
  const std::function<void(HTREEITEM)> set = [&](HTREEITEM each) {
    SetCheck(each, state);
    for (const HTREEITEM child : children(each)) set(child);
  };
  set(item);
  updateAbove(item);
}

WCheckTree::State WCheckTree::GetCheckState(HTREEITEM item) const {
  const auto* const tree = dynamic_cast<native::CheckTree*>(native::widgetOf(this));
  // An entry without a box counts as partial, and so makes the entry above it partial too.
  return tree && tree->hasBox(item) ? State(GetCheck(item)) : partial;
}

void WCheckTree::updateAbove(HTREEITEM item) {
  // From the nearest to the outermost, because each one reads the states of its children.
  for (HTREEITEM each = GetParentItem(item); each && each != TVI_ROOT; each = GetParentItem(each))
    UpdateFromChildren(each);
}

void WCheckTree::UpdateFromChildren(HTREEITEM item) {
  bool isAnyOn = false, isAnyOff = false;
  for (const HTREEITEM child : children(item)) {
    const State state = GetCheckState(child);
    // A partial child sets both flags, so one child on and one partial make the entry partial.
    isAnyOn |= state != off;
    isAnyOff |= state != on;
  }
  SetCheck(item, isAnyOn && isAnyOff ? partial : isAnyOn ? on : off);
}

HTREEITEM WCheckTree::find(const std::string& text, HTREEITEM parent) const {
  for (const HTREEITEM each : children(parent)) {
    if (GetItemText(each) == text) return each;
    // The branch below an entry is searched before its next sibling.
    if (const HTREEITEM below = find(text, each)) return below;
  }
  return {};
}

HTREEITEM WCheckTree::FindItemByText(const std::string& text) const {
  return find(text, TVI_ROOT);
}

WCheckTree::State WCheckTree::GetCheckStateByText(const std::string& text) const {
  const HTREEITEM item = FindItemByText(text);
  return item ? GetCheckState(item) : partial;
}
