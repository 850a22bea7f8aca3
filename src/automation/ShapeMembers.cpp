#include "module/automation/ShapeMembers.h"

#include "base/Strings.h"
#include "document/NodeIds.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "effects/lens/Lens.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "names/texts/operations.h"
#include "names/texts/shapes.h"

Result wanted(const Result& result) {
  constexpr TextId nothingToDo[] = {texts::operationInLineAlready, texts::operationNoGroup,
                                    texts::operationOnePart,       texts::operationNothingLinked,
                                    texts::operationNoCurves,      texts::operationNoText,
                                    texts::operationNoCorners};
  const auto isReason = [&](TextId id) { return result.is(id); };
  return std::ranges::any_of(nothingToDo, isReason) ? Result() : result;
}

Outcome<document::Nodes> wanted(const Outcome<document::Nodes>& made,
                                const document::Subject& objects) {
  if (made || !wanted(made.result())) return made;
  return objects.document().handles(selection::idsOf(objects));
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

document::Subject ShapeMembers::operands() const {
  if (isUsersSelection()) return document::Subject(document());
  const document::Version& version = document().version();
  document::Nodes whole;
  for (const document::NodeId id : ids())
    whole.push_back(document().handle(effects::frozenWith(version, *version.find(id))));
  return {document(), std::move(whole)};
}
document::Subject ShapeMembers::chosen() const {
  return isUsersSelection() ? document::Subject(document())
                            : document::Subject(document(), subject());
}

document::Nodes ShapeMembers::make(const Making& operation, Afterwards selected) {
  if (hasNothing()) return {};
  const document::Subject objects = chosen();
  const auto made = operation(objects);
  need(made.result());
  if (selected == Afterwards::showsResult && !objects.isSelection())
    document().TreeMgr()->restore(document::Selection(document::idsOf(*made)));
  return *made;
}
