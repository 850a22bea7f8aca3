#include "document/operations/Rollovers.h"

#include <algorithm>
#include <map>

#include "base/Strings.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/LinkPlaces.h"
#include "document/Log.h"
#include "document/Measure.h"
#include "document/NumberedProperties.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/Containers.h"
#include "document/operations/TimeLines.h"
#include "geometry/Shapes.h"
#include "names/texts/operations.h"

using document::MouseState;
using document::Subject;
using RolloverChange = IDrawROStateData::Change;

namespace {

Result log(const Subject& subject, IDrawROStateData data) {
  return document::log(subject, document::Operation::rollover, data);
}

}  // namespace

Result LogROCreate(const Subject& objects) {
  return log(objects, {.change = RolloverChange::create});
}

Result LogROBreakApart(const Subject& rollover) {
  return log(rollover, {.change = RolloverChange::breakApart});
}

Result LogROState(const Subject& rollover, MouseState state) {
  return log(rollover, {.change = RolloverChange::show, .state = state});
}

Result LogROStateWithName(const Subject& rollover, MouseState state, std::string sound) {
  return log(rollover,
             {.change = RolloverChange::setSound, .state = state, .sound = std::move(sound)});
}

Result LogROContents(const Subject& objects, WNodeHandle rollover, MouseState state) {
  return log(objects, {.change = RolloverChange::place, .rollover = rollover, .state = state});
}

Result LogROClear(const Subject& rollover, MouseState state) {
  return log(rollover, {.change = RolloverChange::clear, .state = state});
}

Result LogROCopy(const Subject& rollover, MouseState state) {
  return log(rollover, {.change = RolloverChange::copy, .state = state});
}

namespace document {

namespace {

MouseState stateFrom(const Node& node, PropertyNumber property) {
  const auto state = propertyOf<std::int64_t>(node, property);
  return state >= 1 && state <= std::int64_t(mouseStates.size()) ? MouseState(state)
                                                                 : MouseState::none;
}

/// The group that holds the states, which is made when there is none.
NodeId contentsIn(Draft& draft, NodeId rollover) {
  if (const Node* const present = contentsOf(draft.version(), *draft.find(rollover)))
    return present->id;
  Node contents;
  contents.treeNodeType = TreeNodeType::group;
  return draft.add(std::move(contents), Spot::frontOf(rollover));
}

NodeId addState(Draft& draft, NodeId rollover, MouseState state) {
  constexpr TextId names[] = {texts::rolloverNormal, texts::rolloverOver, texts::rolloverDown};
  Node group;
  group.treeNodeType = TreeNodeType::group;
  auto details = std::make_shared<Details>();
  details->name = loadString(names[std::size_t(state) - 1]);
  details->properties[mouseStateProperty] = std::int64_t(state);
  group.details = std::move(details);
  return draft.add(std::move(group), Spot::backOf(contentsIn(draft, rollover)));
}

/// From back to front.
std::vector<NodeId> objectsOf(const Node& group) {
  std::vector<NodeId> objects;
  group.children.fromBack([&](NodeId id) { objects.push_back(id); });
  return objects;
}

/// All that is seen of a node, and no more: buttons are aligned by their frames.
Rect seenOf(const Version& version, const Node& node) {
  Rect seen;
  forEachWithin(version, node, [&](const Node& each) {
    const bool isObject = each.treeNodeType == TreeNodeType::object;
    const bool isFlatText = isObject && isText(each) && !each.details->bends;
    if (isObject) seen.include(isFlatText ? version.box(each) : version.paintedBox(each));
    if (isFlatText) seen.include(roomOfLetters(each));
    return !isObject;
  });
  return seen;
}

/// The frame cuts off what lies outside. It keeps its transformation, by which clones know how they
/// lie.
void setFrame(Draft& draft, NodeId rollover, const Rect& box) {
  constexpr double edge = unitsPerMillimetre / 10.0;
  draft.change(rollover, [&](Node& node) {
    geometry::Path frame = geometry::rectangle(box.grown(edge));
    if (!node.transformation.isInvertible()) node.transformation = Matrix();
    frame.transform(node.transformation.inverted());
    node.path = std::make_shared<const geometry::Path>(std::move(frame));
  });
}

}  // namespace

MouseState shownStateOf(const Node& node) {
  return node.treeNodeType == TreeNodeType::object ? stateFrom(node, shownStateProperty)
                                                   : MouseState::none;
}

MouseState stateOfGroup(const Node& group) {
  return group.treeNodeType == TreeNodeType::group ? stateFrom(group, mouseStateProperty)
                                                   : MouseState::none;
}

const Node* stateOf(const Version& version, const Node& rollover, MouseState state) {
  const Node* const contents =
      shownStateOf(rollover) == MouseState::none ? nullptr : contentsOf(version, rollover);
  const Node* found = nullptr;
  if (!contents) return found;
  version.forEachChild(*contents, [&](const Node& group) {
    if (stateFrom(group, mouseStateProperty) == state) found = &group;
  });
  return found;
}

std::string soundOf(const Version& version, const Node& rollover, MouseState state) {
  const Node* const group = stateOf(version, rollover, state);
  return group ? propertyOf<std::string>(*group, stateSoundProperty) : std::string();
}

const Node* openRollover(const Version& version) {
  const auto& open = version.data().openContainers;
  const Node* const innermost = open.empty() ? nullptr : version.find(open.back());
  return innermost && shownStateOf(*innermost) != MouseState::none ? innermost : nullptr;
}

Version withStates(const Version& version, MouseState state) {
  Draft draft(version);
  forEachOnPages(version, [&](const Node& node) {
    if (stateOf(version, node, state)) showState(draft, node.id, state);
  });
  return draft.settle() ? draft.version() : version;
}

void showState(Draft& draft, NodeId rollover, MouseState state) {
  if (!stateOf(draft.version(), *draft.find(rollover), state)) addState(draft, rollover, state);
  for (const MouseState each : mouseStates) {
    const Node* const group = stateOf(draft.version(), *draft.find(rollover), each);
    if (group)
      draft.change(group->id, [&](Node& node) { node.flags.isVisibleItself = each == state; });
  }
  draft.changeDetails(rollover, [&](Details& details) {
    details.properties[shownStateProperty] = std::int64_t(state);
  });
}

void finishRollover(Draft& draft, NodeId rollover) {
  Rect box;
  auto first = MouseState::none;
  for (const MouseState state : mouseStates) {
    const Node* const group = stateOf(draft.version(), *draft.find(rollover), state);
    if (!group) continue;
    if (group->children.isEmpty()) {
      draft.remove(group->id);
      continue;
    }
    box.include(seenOf(draft.version(), *group));
    if (first == MouseState::none) first = state;
  }
  if (first == MouseState::none) return draft.remove(rollover);
  setFrame(draft, rollover, box);
  showState(draft, rollover, first);
}

namespace operations {

namespace {

/// What another state shows is the same thing once more: no link finds it there, and lists of parts
/// count it once.
void copyInto(Draft& draft, const std::vector<NodeId>& objects, const Spot& inside) {
  const std::vector<NodeId> copies = draft.copy(objects, [&inside](const Node&) { return inside; });
  forgetBookmarks(draft, copies);
  // A symbol that says nothing is the part that its other places are.
  std::shared_ptr<const ObjectData> once;
  if (findField(draft.version(), quantityField))
    once = std::make_shared<const ObjectData>(
        ObjectData{{std::string(quantityField), {DataValue::Kind::number, 0}}});
  std::map<NodeId, std::shared_ptr<const ObjectData>> said;
  for (const NodeId copy : copies) {
    forEachWithin(draft.version(), *draft.find(copy), [&](const Node& node) {
      const bool isSymbol = node.treeNodeType == TreeNodeType::symbolInstance;
      if (isSymbol || (node.details && node.details->data))
        said[node.id] = isSymbol ? once : nullptr;
      return !isSymbol;
    });
  }
  for (const auto& [id, data] : said)
    draft.changeDetails(id, [&](Details& details) { details.data = data; });
}

Result create(Work& work) {
  Rect box;
  for (const NodeId id : work.nodes) {
    if (shownStateOf(work.node(id)) != MouseState::none ||
        work.node(id).pathType == PathType::guideline)
      return refused(texts::operationNoRollover);
    box.include(seenOf(work.version(), work.node(id)));
  }
  if (box.width() <= 0 || box.height() <= 0) return refused(texts::operationFlatRollover);
  const std::vector<NodeId> objects = work.stacked();
  Node frame;
  frame.pathType = PathType::curve;
  frame.details = std::make_shared<Details>();
  const NodeId beside = placeOfWhole(work.version(), objects);
  const NodeId id = work.draft.add(std::move(frame), Spot::directlyInFrontOf(work.node(beside)));
  setFrame(work.draft, id, box);
  setTimeLine(work.draft, id, timesOfAll(work.version(), objects, beside));
  work.draft.changeDetails(id, [](Details& details) {
    details.properties[shownStateProperty] = std::int64_t(MouseState::normal);
  });
  for (const MouseState state : mouseStates) {
    const Spot inside = Spot::frontOf(addState(work.draft, id, state));
    if (state == MouseState::normal) {
      for (const NodeId object : objects) work.draft.move(object, inside);
    } else {
      copyInto(work.draft, objects, inside);
    }
  }
  showState(work.draft, id, MouseState::normal);
  work.result = std::vector{id};
  return {};
}

Result place(Work& work, NodeId rollover, MouseState state) {
  const Node* const target = work.version().find(rollover);
  if (!target || shownStateOf(*target) == MouseState::none ||
      std::ranges::count(mouseStates, state) == 0)
    return refused(texts::operationNoRollover);
  // A lock keeps it from others, but not from who is working in it.
  if (openRollover(work.version()) != target && !isFree(work.version(), *target, toChange))
    return refused(texts::operationNoObject);
  for (const NodeId id : work.nodes) {
    const Node* around = target;
    while (around && around->id != id) around = work.version().parent(*around);
    if (around || shownStateOf(work.node(id)) != MouseState::none ||
        work.node(id).pathType == PathType::guideline)
      return refused(texts::operationNoRollover);
  }
  const MouseState shown = shownStateOf(*target);
  const Node* const group = stateOf(work.version(), *target, state);
  const Spot inside = Spot::frontOf(group ? group->id : addState(work.draft, rollover, state));
  for (const NodeId id : work.stacked()) work.draft.move(id, inside);
  showState(work.draft, rollover, shown);
  work.result = std::vector{rollover};
  return {};
}

void breakApart(Work& work, NodeId rollover) {
  work.result.emplace();
  for (const MouseState state : mouseStates) {
    const Node* const group = stateOf(work.version(), work.node(rollover), state);
    if (!group) continue;
    const NodeId id = group->id;
    stayClear(work.draft, rollover, {id});
    takeTimesAlong(work.draft, id, rollover);
    work.draft.move(id, Spot::directlyBehind(work.node(rollover)));
    work.draft.change(id, [](Node& node) { node.flags.isVisibleItself = true; });
    // Ties stay: clones of the rollover have such groups too.
    work.draft.changeDetails(id, [](Details& details) {
      details.name.clear();
      details.properties.erase(mouseStateProperty);
    });
    work.result->push_back(id);
  }
  giveWay(work.draft, rollover, *work.result);
}

/// Whether the state was left as it is, because it is the normal one or empty.
bool clear(Work& work, NodeId rollover, MouseState state) {
  const Node* const group = stateOf(work.version(), work.node(rollover), state);
  if (!group || state == MouseState::normal || group->children.isEmpty()) return false;
  for (const NodeId object : objectsOf(*group)) work.draft.remove(object);
  const Node* const open = openRollover(work.version());
  if (!open || open->id != rollover) showState(work.draft, rollover, MouseState::normal);
  return true;
}

bool copy(Work& work, NodeId rollover, MouseState state) {
  const Node* const group = stateOf(work.version(), work.node(rollover), state);
  if (!group || group->children.isEmpty()) return false;
  const std::vector<NodeId> objects = objectsOf(*group);
  for (const MouseState next : mouseStates) {
    const Node* target = stateOf(work.version(), work.node(rollover), next);
    if (next <= state || (target && !target->children.isEmpty())) continue;
    const Spot inside = Spot::frontOf(target ? target->id : addState(work.draft, rollover, next));
    copyInto(work.draft, objects, inside);
    showState(work.draft, rollover, shownStateOf(work.node(rollover)));
    return true;
  }
  return false;
}

}  // namespace

Result changeRollover(Work& work, IDrawROStateData& data) {
  if (data.change == RolloverChange::create) return create(work);
  if (data.change == RolloverChange::place)
    return place(work, data.rollover.GetStaticID(), data.state);
  const NodeId rollover = work.nodes.front();
  if (shownStateOf(work.node(rollover)) == MouseState::none ||
      std::ranges::count(mouseStates, data.state) == 0)
    return refused(texts::operationNoRollover);
  switch (data.change) {
    case RolloverChange::breakApart:
      breakApart(work, rollover);
      return {};
    case RolloverChange::show:
      showState(work.draft, rollover, data.state);
      return {};
    case RolloverChange::clear:
      return clear(work, rollover, data.state) ? Result() : refused(texts::operationStateStays);
    case RolloverChange::copy:
      return copy(work, rollover, data.state) ? Result() : refused(texts::operationNoStateLeft);
    case RolloverChange::setSound: {
      const Node* const group = stateOf(work.version(), work.node(rollover), data.state);
      if (!group) return refused(texts::operationNoRollover);
      work.draft.changeDetails(group->id, [&](Details& details) {
        setTextProperty(details, stateSoundProperty, data.sound);
      });
      return {};
    }
    default:
      return refused(texts::operationNoRollover);
  }
}

}  // namespace operations
}  // namespace document
