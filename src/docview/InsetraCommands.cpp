/*
 * Finds out whether objects can go into a container and puts them, or copies of what a group
 * holds, into one. A clicked candidate is first widened to its outermost node and then takes the
 * same path as a row. There an effect group gives way to its first control, the objects are
 * extended by their effects, and canHold tests them one by one before answerFor judges the
 * container. The two queries change nothing; PlaceInside and PlaceCopyInside make the change, the
 * second by copying first and then calling the first.
 */
#include "module/docview/InsetraCommands.h"

#include "base/Strings.h"
#include "document/EffectGroups.h"
#include "document/OneStep.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"
#include "names/texts/operations.h"
#include "tools/base/Pointing.h"

using document::Node;
using document::NodeId;
using document::TreeNodeType;
using document::Version;

namespace {

using Answer = PlaceInsideTarget::Answer;

/// Whether a test holds for a node or for anything below it.
template <class Test>
bool anyWithin(const Version& version, const Node& node, const Test& test) {
  // The node itself counts too. Once something is found, the short circuit keeps the search from
  // going down into the siblings that follow.
  bool isFound = test(node);
  version.forEachChild(
      node, [&](const Node& child) { isFound = isFound || anyWithin(version, child, test); });
  return isFound;
}

/// The groups and texts that are made from an object.
std::vector<NodeId> madeFrom(const Version& version, const Node& node) {
  std::vector<NodeId> made;
  if (!node.details) return made;
  for (const NodeId id : node.details->links.followers) {
    const Node* const follower = version.find(id);
    if (follower && (isEffectGroup(*follower) || document::isText(*follower))) made.push_back(id);
  }
  return made;
}

/// A text and its path, an effect and its control, or two that make one effect.
bool belongTogether(const Version& version, const Node& a, const Node& b) {
  // Followers are listed at what they are made from, so both directions have to be looked at. The
  // last test finds a follower that both share: if a and b each list 7, they make one effect
  // together, though neither is made from the other.
  const std::vector<NodeId> ofA = madeFrom(version, a), ofB = madeFrom(version, b);
  return std::ranges::count(ofA, b.id) > 0 || std::ranges::count(ofB, a.id) > 0 ||
         std::ranges::find_first_of(ofA, ofB) != ofA.end();
}

bool canHold(const Version& version, const Node& container, const Node& object) {
  // A lens needs a container that is a plain object. With a group, a text or a control as the
  // container, a lens anywhere inside the object is enough to refuse it.
  const bool takesLenses = container.treeNodeType == TreeNodeType::object &&
                           !document::isText(container) &&
                           !selection::isControl(version, container);
  const auto isLens = [](const Node& node) { return node.details && node.details->lens; };
  // An object that already holds the container cannot go into it, or the tree would contain
  // itself.
  return !version.isWithin(container, object.id) && !belongTogether(version, object, container) &&
         (takesLenses || !anyWithin(version, object, isLens));
}

// A single object is judged by itself, whether it is filled or not. A group needs a member that
// can hold something and is still empty: with three such members, two of them filled, it is
// accepted; with all three filled the answer is fullGroup.
Answer answerFor(const Version& version, const Node& container) {
  if (container.treeNodeType != TreeNodeType::group) {
    return document::canHoldObjects(container) ? Answer::accepted : Answer::refused;
  }
  if (!anyWithin(version, container, document::canHoldObjects)) return Answer::refused;
  const bool hasRoom = anyWithin(version, container, [&](const Node& member) {
    return document::canHoldObjects(member) && !contentsOf(version, member);
  });
  return hasRoom ? Answer::accepted : Answer::fullGroup;
}

}  // namespace

PlaceInsideTarget GetPlaceInsideTarget(const WVGDoc& document, const WNodeHandle& candidate,
                                       const document::Nodes& objects) {
  const Version& version = document.version();
  const Node* const clicked = version.find(candidate.GetStaticID());
  // The default answer is noCandidate, which differs from refused: nothing was there to judge.
  if (!clicked) return {};
  return GetPlaceInsideTargetOfRow(document, document.handle(outermost(version, *clicked)),
                                   objects);
}

PlaceInsideTarget GetPlaceInsideTargetOfRow(const WVGDoc& document, const WNodeHandle& row,
                                            const document::Nodes& objects) {
  const Version& version = document.version();
  const Node* container = version.find(row.GetStaticID());
  if (!container) return {};
  // If the effect has no controls, the group stays the container and is judged like other groups.
  if (isEffectGroup(*container)) {
    const std::vector<NodeId> controls = controlsOf(*container);
    if (!controls.empty()) container = version.find(controls.front());
  }
  std::vector<NodeId> all;
  for (const WNodeHandle& each : objects)
    if (each) all.push_back(each.GetStaticID());
  // Effects go in together with what they are made from.
  const bool isFit = std::ranges::all_of(
      nodesMeant(version, all, document::toChange, document::Partners::effects),
      [&](NodeId object) { return canHold(version, *container, *version.find(object)); });
  // The container is handed back with a refusal, too, so that the caller knows which object was
  // meant.
  return {isFit ? answerFor(version, *container) : Answer::refused, document.handle(*container)};
}

Result PlaceInside(const document::Subject& objects, const WNodeHandle& container,
                   std::optional<bool> centres) {
  // A caller's explicit false is kept; the preference steps in where the value is missing.
  const bool usually = g_pVGApp->GetAppPrefs().GetAutoCenterInsetra();
  return LogInsetraPlaceInside(objects, container, centres.value_or(usually));
}

Result PlaceCopyInside(WVGDoc& document, const WNodeHandle& group) {
  // The roles differ from PlaceInside: the selected object is the container, and the group that is
  // passed in supplies the contents.
  const Node* const chosen = tools::firstSelected(document);
  const Node* const source = document.version().find(group.GetStaticID());
  if (!source || !chosen) return Result::failure(texts::operationNoContainer);
  const WNodeHandle container = document.handle(*chosen);
  std::vector<NodeId> held;
  document.version().forEachChild(*source, [&](const Node& object) { held.push_back(object.id); });
  // Copying and placing stand or fall together, so a refused placement leaves no stray copies
  // behind.
  return document::allOrNothing(document, [&]() -> Result {
    document.GetTransactionMgr()->NameStep(document::Operation::placeInContainer);
    const auto copies = document::addObjects(
        document, document::Operation::duplicate, document::Selects::nothing,
        [&](document::Draft& draft) -> Outcome<std::vector<NodeId>> {
          // The copies first become neighbours of the container, under its parent, and PlaceInside
          // then moves them in.
          const NodeId beside = draft.find(container.GetStaticID())->parent;
          // All at once: effects and texts stay tied to what they are made from.
          return draft.copy(held, [&](const Node&) { return document::Spot::frontOf(beside); });
        });
    return copies ? PlaceInside({document, *copies}, container) : copies.result();
  });
}
