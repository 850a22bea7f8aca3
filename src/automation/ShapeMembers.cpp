#include "module/automation/ShapeMembers.h"

#include "base/Strings.h"
#include "document/CSelectionKeeper.h"
#include "document/NodeIds.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "names/texts/operations.h"
#include "names/texts/shapes.h"

Result wanted(const Result& result) {
  constexpr TextId nothingToDo[] = {texts::operationInLineAlready, texts::operationNoGroup,
                                    texts::operationOnePart,       texts::operationNothingLinked,
                                    texts::operationNoCurves,      texts::operationNoText};
  const auto isReason = [&](TextId id) { return result.is(id); };
  return std::ranges::any_of(nothingToDo, isReason) ? Result() : result;
}

void needSome(const std::vector<Result>& results) {
  const auto isChanged = [](const Result& result) { return !result.is(texts::operationNoObject); };
  if (std::ranges::none_of(results, isChanged) && !results.empty()) need(results.front());
  for (const Result& result : results)
    if (isChanged(result)) need(result);
}

std::vector<document::NodeId> ShapeMembers::ids() const {
  return document::idsOf(subject());
}

document::Nodes ShapeMembers::changeable() const {
  const std::vector<document::NodeId> shapes = ids();
  if (shapes.empty()) return {};
  const document::Nodes objects = document().handles(document::nodesMeant(
      document().version(), shapes, document::toChange, document::Partners::controls));
  if (objects.empty()) need(document::refused(texts::operationNoObject));
  return objects;
}

bool ShapeMembers::hasNothing() const {
  if (!subject().empty()) return false;
  if (isUsersSelection()) com::fail(E_FAIL, texts::automationNothingSelected);
  return true;
}

void ShapeMembers::together(const std::function<void()>& calls) {
  std::optional<com::Error> failure;
  const Result done = document::allOrNothing(document(), [&] {
    try {
      calls();
    } catch (const com::Error& error) {
      failure = error;
      return Result::failure(error.text);
    }
    return Result();
  });
  if (failure) throw *failure;
  need(done);
}

void ShapeMembers::change(const Operation& operation) {
  if (!hasNothing()) need(operation(operands()));
}

void ShapeMembers::needHere(const DocumentBound* other) const {
  if (!other) throw com::Error(E_INVALIDARG);
  if (!hasNothing() && other->drawing() != drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
}

document::Nodes ShapeMembers::command(const std::function<Result(WVGDoc&)>& command,
                                      Afterwards selected) {
  document::Nodes objects = subject();
  if (hasNothing()) return {};
  CSelectionKeeper keeper(&document());
  // The first leads them.
  std::ranges::reverse(objects);
  selection::choose(document(), objects);
  need(command(document()));
  if (selected == Afterwards::showsResult || isUsersSelection()) keeper.Release();
  return document().TreeMgr()->selectedNodes();
}
