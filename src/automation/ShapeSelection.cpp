// Shapes come into the selection, and leave it.
#include "module/automation/ShapeMembers.h"
#include "module/docview/WVGDoc.h"

namespace {

/// The first of them leads the selection. What is hidden or locked stays out, but macros select on
/// any page and in any frame as long as it is their turn.
void select(WVGDoc& document, document::Selection selection, const document::Nodes& objects) {
  const document::Version& version = document.version();
  for (auto object = objects.rbegin(); object != objects.rend(); ++object)
    if (isFree(version, *version.find(object->GetStaticID()),
               document::toSelect - document::elsewhere))
      selection.add(object->GetStaticID());
  document.TreeMgr()->restore(selection);
}

}  // namespace

void ShapeMembers::createSelection() {
  const document::Nodes objects = subject();
  if (!objects.empty()) select(document(), {}, objects);
}
void ShapeMembers::addToSelection() {
  const document::Nodes objects = subject();
  if (objects.empty()) return;
  const document::Version& version = document().version();
  const auto pageOf = [&](document::NodeId id) { return version.pageOf(*version.find(id)); };
  const document::Node* const page = pageOf(objects.front().GetStaticID());
  document::Selection chosen = document().selection();
  // What lies on another page could not be seen beside them.
  for (const document::NodeId id : document().selection().ids()) {
    const document::Node* const other = pageOf(id);
    const bool areApart = page && other && other != page;
    if (areApart && !other->flags.master && !page->flags.master) chosen.remove(id);
  }
  select(document(), chosen, objects);
}
void ShapeMembers::removeFromSelection() {
  const document::Nodes objects = subject();
  if (objects.empty()) return;
  document::Selection rest = document().selection();
  for (const WNodeHandle& object : objects) rest.remove(object.GetStaticID());
  document().TreeMgr()->restore(rest);
}

std::vector<com::Row> ShapeMembers::selectionRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("CreateSelection", &S::createSelection),
      method("AddToSelection", &S::addToSelection),
      method("RemoveFromSelection", &S::removeFromSelection),
  };
}
