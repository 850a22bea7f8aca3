#include "module/automation/ShapeMembers.h"

#include "document/CSelectionKeeper.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"

void ShapeMembers::change(const Operation& operation) {
  if (!subject().empty()) need(operation(operands()));
}

void ShapeMembers::needHere(const DocumentBound* other) const {
  if (!other) throw com::Error(E_INVALIDARG);
  if (other->drawing() != drawing()) com::fail(E_INVALIDARG, "automation.other-drawing");
}

document::Nodes ShapeMembers::command(const std::function<Result(WVGDoc&)>& command,
                                      Afterwards selected) {
  document::Nodes objects = subject();
  if (objects.empty()) return {};
  CSelectionKeeper keeper(&document());
  // The first leads them.
  std::ranges::reverse(objects);
  selection::choose(document(), objects);
  need(command(document()));
  if (selected == Afterwards::showsResult) keeper.Release();
  return document().TreeMgr()->selectedNodes();
}
