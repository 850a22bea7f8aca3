/*
 * Keeps symbols as definitions directly under the symbol root and as instances that are linked to
 * them. The calls at the top pack their arguments, send them through the document's log and read
 * back what the operation has written into the data. The operations at the end do the work on a
 * draft: they make a symbol from objects, place it, dissolve it, delete it, change its properties
 * or open it for editing. Between the two stand the questions about names, dates and instances
 * that both sides share. A refused operation answers a text for the user.
 */
#include "document/operations/Symbols.h"

#include <algorithm>
#include <chrono>
#include <random>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Clones.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/FrameChains.h"
#include "document/Making.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/SeenAsOne.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/operations/Containers.h"
#include "document/operations/TimeLines.h"
#include "names/texts/operations.h"

using document::Subject;

// The data starts without an instance; makeSymbol fills it in, so it is read only after the log
// has succeeded.
Outcome<WNodeHandle> LogSymbolCreate(const Subject& objects, const std::string& name) {
  IDrawSymbolCreateData data{name, {}};
  if (Result result = document::log(objects, document::Operation::createSymbol, data); !result)
    return result;
  return data.instance;
}

// The symbol's own origin lands on `place`. makeSymbol puts that origin in the middle of the
// objects, so a symbol made there comes to lie centred on the point.
Outcome<WNodeHandle> LogSymbolPlace(const Subject& document, WNodeHandle definition, Point place,
                                    double size) {
  IDrawSymbolPlaceData data{definition, place, size, {}};
  if (Result result = document::log(document, document::Operation::placeSymbol, data); !result)
    return result;
  return data.instance;
}

Outcome<document::Nodes> LogSymbolRevert(const Subject& instances) {
  return document::make(instances, document::Operation::revertSymbols);
}

Result LogSymbolDelete(const Subject& definitions) {
  return document::log(definitions, document::Operation::deleteSymbols);
}

Result LogSymbolStartEdit(const Subject& document, WNodeHandle definition) {
  IDrawSymbolEditData data{definition};
  return document::log(document, document::Operation::editSymbol, data);
}

// The search starts at the parent, so an instance is not said to lie in a symbol merely for being
// one itself. The handle must belong to a node that the present version still has, because what is
// found is used unchecked.
bool liesInSymbol(WNodeHandle node) {
  if (!node) return false;
  const document::Version& version = node.GetDocument()->version();
  const document::Node* parent = version.parent(*version.find(node.GetStaticID()));
  return parent && document::symbolAround(version, *parent);
}

namespace SymbolHelper {

WNodeHandle GetSymbolDefinitionFromSymbolInstance(WNodeHandle instance) {
  if (!instance) return {};
  const ZAdadTransDoc& document = *instance.GetDocument();
  const auto* node = document.version().find(instance.GetStaticID());
  const document::NodeId definition = document::definitionOf(*node);
  return definition == document::noNode ? WNodeHandle() : document.handle(definition);
}

std::size_t GetNumberOfInstances(WNodeHandle definition) {
  if (!definition) return 0;
  return document::instancesOf(definition.GetDocument()->version(), definition.GetStaticID())
      .size();
}

// Listed from back to front. makeSymbol adds each definition at the front, so a newly made one
// comes last.
document::Nodes GetDefinitions(const ZAdadTransDoc& document) {
  document::Nodes definitions;
  document.version().find(document::symbolRoot)->children.fromBack([&](document::NodeId id) {
    definitions.push_back(document.handle(id));
  });
  return definitions;
}

// Upper and lower case count as the same, just as in isTaken; the two must go on comparing alike,
// or a name could be free there and yet find another symbol here.
WNodeHandle FindDefinition(const ZAdadTransDoc& document, const std::string& name) {
  for (const WNodeHandle& definition : GetDefinitions(document)) {
    if (toLower(definition.GetName()) == toLower(name)) return definition;
  }
  return {};
}

}  // namespace SymbolHelper

namespace SymbolInfoHelper {

// For an empty handle, or a node that is not directly under the symbol root, the answer is false
// and `properties` stays as it was.
bool GetDefinitionProp(WNodeHandle definition, SYMBOLDEFPROP& properties) {
  if (!definition || definition.GetAbove().GetStaticID() != document::symbolRoot) return false;
  const document::Version& version = definition.GetDocument()->version();
  properties = document::propertiesOf(*version.find(definition.GetStaticID()));
  return true;
}

// The empty handle is refused here because the document itself is taken from it. Whether it is a
// definition, and whether the name is free, is decided in changeSymbol.
Result PutDefinitionProp(WNodeHandle definition, const SYMBOLDEFPROP& properties) {
  if (!definition) return document::refused(texts::operationNoSymbol);
  IDrawSymbolChangeData data{definition, properties};
  return document::log(*definition.GetDocument(), document::Operation::changeSymbol, data);
}

}  // namespace SymbolInfoHelper

namespace document {

namespace {

// `byOther` is the one definition that is passed over, so that a symbol does not clash with its
// own name. With noNode all definitions count.
bool isTaken(const Version& version, const std::string& name, NodeId byOther = noNode) {
  bool isTaken = false;
  version.forEachChild(*version.find(symbolRoot), [&](const Node& definition) {
    isTaken |= definition.id != byOther && toLower(definition.name()) == toLower(name);
  });
  return isTaken;
}

}  // namespace

SYMBOLDEFPROP propertiesOf(const Node& definition) {
  SYMBOLDEFPROP properties{definition.name(), {}, 0, {}, {}};
  properties.description = propertyOf<std::string>(definition, symbolDescriptionProperty);
  properties.time = propertyOf<std::int64_t>(definition, symbolTimeProperty);
  properties.id = propertyOf<std::string>(definition, symbolIdProperty);
  properties.link = propertyOf<std::string>(definition, symbolLinkProperty);
  return properties;
}

// Name and description are cut to the longest text allowed, the identifier and the link are not.
// The old link is erased first, so an empty one leaves no property behind.
void setProperties(Draft& draft, NodeId definition, const SYMBOLDEFPROP& properties) {
  draft.changeDetails(definition, [&](Details& details) {
    details.name = firstLetters(properties.name, SYMBOLDEFPROP::longestText);
    details.properties[symbolDescriptionProperty] =
        firstLetters(properties.description, SYMBOLDEFPROP::longestText);
    details.properties[symbolTimeProperty] = properties.time;
    details.properties[symbolIdProperty] = properties.id;
    details.properties.erase(symbolLinkProperty);
    if (!properties.link.empty()) details.properties[symbolLinkProperty] = properties.link;
  });
}

// With "screw" and "Screw (1)" in the document, a wanted "Screw" becomes "Screw (2)". Only the
// plain name is allowed to be that of the symbol `of`; numbered names are checked against all
// definitions. A blank wish gets the default name with the first free number.
std::string freeSymbolName(const Version& version, const std::string& wanted, NodeId of) {
  const bool isNamed = !trimmed(wanted).empty();
  if (isNamed && !isTaken(version, wanted, of)) return wanted;
  for (int number = 1;; ++number) {
    const std::string count = std::to_string(number);
    // A screw from elsewhere is still called that in a parts list.
    std::string name = isNamed ? wanted + " (" + count + ")"
                               : filled(loadString(texts::operationSymbolName), {count});
    if (!isTaken(version, name)) return name;
  }
}

// The generator is seeded once and then goes on for as long as the program runs, so two symbols
// made within the same second still get different numbers.
std::string newSymbolId() {
  static std::mt19937_64 numbers(std::random_device{}());
  return std::to_string(numbers()) + "-" + std::to_string(numbers());
}

std::int64_t secondsNow() {
  return std::chrono::duration_cast<std::chrono::seconds>(
             std::chrono::system_clock::now().time_since_epoch())
      .count();
}

// Compares the draft with the version before it and gives changed symbols a new time. One that was
// not there before is passed over and keeps the time it was made with.
void dateSymbols(Draft& draft, const Version& before) {
  // A version of its own, so that the walk below goes over settled nodes while the draft is being
  // changed.
  const Version now = draft.version();
  // Nodes are compared by address: the same root node in both versions means that nothing has to
  // be looked at.
  if (now.find(symbolRoot) == before.find(symbolRoot)) return;
  now.forEachChild(*now.find(symbolRoot), [&](const Node& symbol) {
    const Node* const was = before.find(symbol.id);
    if (!was || was == &symbol || hasSameMembers(before, *was, now, symbol) ||
        symbolSizeOf(*was) != symbolSizeOf(symbol))
      return;
    draft.changeDetails(
        symbol.id, [](Details& details) { details.properties[symbolTimeProperty] = secondsNow(); });
  });
}

// Answers the first instance that can be opened where the user is now: on the active page, free to
// be clicked, seen and changed, and not squashed flat. It must also lie directly in the container
// opened last, or in none if nothing is open; one nested deeper does not count.
NodeId reachableInstance(const Version& version, NodeId definition) {
  const auto& open = version.data().openContainers;
  for (const NodeId id : instancesOf(version, definition)) {
    const Node& instance = *version.find(id);
    const Node* around = containerOf(version, instance);
    if (version.pageOf(instance)->id == version.data().activePage &&
        isFree(version, instance, toClick | toSee | toChange) &&
        instance.transformation.isInvertible() &&
        (around ? around->id : noNode) == (open.empty() ? noNode : open.back())) {
      return id;
    }
  }
  return noNode;
}

namespace operations {

namespace {

// Null both for a handle that is no longer found and for a node elsewhere in the tree, such as an
// instance, so callers need a single check.
const Node* definitionFrom(const Work& work, const WNodeHandle& handle) {
  const Node* node = work.find(handle);
  return node && node->parent == symbolRoot ? node : nullptr;
}

}  // namespace

// Copies of the objects become the definition, while the originals move into a group inside the
// new instance, which takes their place on the page.
Result makeSymbol(Work& work, IDrawSymbolCreateData& data) {
  const std::vector<NodeId> objects = work.stacked();
  // Checked before the draft is touched.
  if (std::ranges::any_of(
          objects, [&](NodeId id) { return work.node(id).pathType == PathType::guideline; })) {
    return refused(texts::operationNoSymbolOfGuides);
  }
  Rect box;
  for (const NodeId id : objects) box.include(work.version().box(work.node(id)));
  // The copies are shifted back by this point and the instance is moved forward by it. With a
  // middle of (120, 80) the copies move by (-120, -80) and the instance by (120, 80), so nothing
  // shifts on the page. Both must use the same rounded value.
  const Point middle = rounded(box.centre());

  Node group;
  group.treeNodeType = TreeNodeType::group;
  const std::string name = freeSymbolName(work.version(), data.name);
  // The group is copied here, as it serves a second time below for the contents of the instance.
  const NodeId definition = work.draft.add(group, Spot::frontOf(symbolRoot));
  setProperties(work.draft, definition, {name, {}, secondsNow(), newSymbolId(), {}});
  // These two steps change the originals before they are copied, so the copies get the result as
  // well.
  takeWordsAlong(work.draft, objects);
  for (const NodeId object : objects) leavePage(work.draft, object);
  // Frames within the symbol count from 1. If the objects start at frame 12, the copies are
  // shifted by -11 and the instance gets 12 as its start.
  const int first = timesOfAll(work.version(), objects, objects.front()).value_or(TimeLine()).start;
  const bool liesInClone = std::ranges::any_of(objects, [&](NodeId id) {
    return masterOf(*work.version().parent(work.node(id))) != noNode;
  });
  for (const NodeId copy :
       work.draft.copy(objects, [&](const Node&) { return Spot::frontOf(definition); })) {
    work.draft.shift(copy, -middle.x, -middle.y);
    shiftOwnTimes(work.draft, copy, 1 - first);
    // A cloned group turns and grows with the symbols in it.
    if (liesInClone && masterOf(work.node(copy)) != noNode)
      work.draft.changeDetails(copy, [](Details& d) { d.links.own.transformation = true; });
  }

  // The objects themselves stay: others may be tied to them.
  Node instance;
  instance.treeNodeType = TreeNodeType::symbolInstance;
  instance.transformation = Matrix::translation(middle.x, middle.y);
  // The place has to be found while the objects are still in it; afterwards they lie inside the
  // instance.
  const Node& beside = work.node(placeOfWhole(work.version(), objects));
  const NodeId id = work.draft.add(std::move(instance), Spot::directlyInFrontOf(beside));
  const NodeId contents = work.draft.add(std::move(group), Spot::frontOf(id));
  // Each object goes in front of the one before, so the order of `objects` becomes the order of
  // stacking.
  for (const NodeId object : objects) work.draft.move(object, Spot::frontOf(contents));
  // Its frames count from where it comes.
  setTimeLine(work.draft, id, TimeLine{.start = first});
  work.draft.link(id, {{LinkRole::definition, definition}});
  // A part stays one in tables and lists, and so is each further copy.
  const Node* const only = onlyObject(work.version(), objects);
  if (const auto said = only && only->details ? only->details->data : nullptr) {
    for (const NodeId each : {definition, id})
      work.draft.changeDetails(each, [&](Details& details) { details.data = said; });
  }
  data.instance = work.document.handle(id);
  work.result = std::vector{id};
  return {};
}

Result placeSymbol(Work& work, IDrawSymbolPlaceData& data) {
  const Node* definition = definitionFrom(work, data.definition);
  if (!definition) return refused(texts::operationNoSymbol);
  const auto place = placeOfNewObjects(work.version());
  if (!place) return place.result();
  // The definition's id and the place come first; addInstance answers noNode where the symbol
  // would come to contain itself, for example when it is placed while it is open for editing.
  const NodeId id =
      addInstance(work.draft, definition->id, Matrix::translation(data.place.x, data.place.y),
                  Spot::frontOf(*place), data.size);
  if (id == noNode) return refused(texts::operationSymbolInItself);
  data.instance = work.document.handle(id);
  // appearNow is handed nothing but the work, so the new instance has to be among its nodes by
  // then.
  work.nodes = {id};
  work.result = std::vector{id};
  return appearNow(work);
}

// Puts the objects of each instance in its place. Nodes that are no instances pass through into
// the result unchanged, and the whole is refused only if there was no instance at all.
Result revertSymbols(Work& work) {
  std::vector<NodeId> result;
  bool isDone = false;
  for (const NodeId id : work.nodes) {
    // An effect that shows nothing has gone with its symbol.
    if (!work.draft.find(id)) continue;
    if (work.node(id).treeNodeType != TreeNodeType::symbolInstance) {
      result.push_back(id);
      continue;
    }
    isDone = true;
    // From here on the node's children are the objects themselves, which is why they are collected
    // only afterwards.
    dissolveSymbol(work.draft, id);
    std::vector<NodeId> objects;
    work.node(id).children.fromFront([&](NodeId object) { objects.push_back(object); });
    stayClear(work.draft, id, objects);
    // A part that is drawn as several objects is still there: one of them tells of it.
    const auto saysNothing = [](const Node* node) { return saidBy(*node).empty(); };
    // The front object takes over what the instance says only if nothing within the objects says
    // anything, so that data of their own is not covered.
    if (!objects.empty() && !saysNothing(&work.node(id)) &&
        std::ranges::all_of(everythingIn(work.version(), objects), saysNothing))
      tellAlike(work.draft, work.node(id), objects.front());
    // The list runs from front to back and each object is put right in front of the node. With A
    // before B, A goes first and B then slips in between, so A stays in front.
    for (const NodeId object : objects) {
      takeTimesAlong(work.draft, object, id);
      work.draft.move(object, Spot::directlyInFrontOf(work.node(id)));
    }
    giveWay(work.draft, id, objects);
    result.insert(result.end(), objects.begin(), objects.end());
  }
  if (!isDone) return refused(texts::operationNoSymbol);
  // An object collected earlier may have gone while a later node was dissolved.
  std::erase_if(result, [&](NodeId id) { return !work.draft.find(id); });
  work.result = std::move(result);
  return {};
}

Result deleteSymbols(Work& work) {
  // All nodes are checked before the first is removed, so a refusal leaves every symbol in place.
  // A symbol also stays while one of its instances is open at any depth.
  for (const NodeId id : work.nodes) {
    if (work.node(id).parent != symbolRoot) return refused(texts::operationNoSymbol);
    for (const NodeId open : work.version().data().openContainers) {
      if (definitionOf(work.node(open)) == id) return refused(texts::operationSymbolIsOpen);
    }
  }
  for (const NodeId id : work.nodes) work.draft.remove(id);
  return {};
}

// All properties are replaced, time and identifier too, so a caller should start from what
// GetDefinitionProp gives. A name that is taken is refused here, not numbered as in makeSymbol;
// changing "screw" to "Screw" is allowed, as the symbol's own name does not count.
Result changeSymbol(Work& work, IDrawSymbolChangeData& data) {
  const Node* definition = definitionFrom(work, data.definition);
  if (!definition) return refused(texts::operationNoSymbol);
  if (trimmed(data.properties.name).empty() ||
      isTaken(work.version(), data.properties.name, definition->id)) {
    return refused(texts::operationSymbolNameTaken);
  }
  setProperties(work.draft, definition->id, data.properties);
  return {};
}

// Editing happens through an instance. If none is within reach, one is added in the middle of the
// active page and marked as being there only for editing.
Result openSymbol(Work& work, IDrawSymbolEditData& data) {
  const Node* definition = definitionFrom(work, data.definition);
  if (!definition) return refused(texts::operationNoSymbol);
  NodeId id = reachableInstance(work.version(), definition->id);
  if (id == noNode) {
    const Version& version = work.version();
    const auto place = placeOfNewObjects(version);
    if (!place) return place.result();
    const Point middle =
        rounded(version.find(version.data().activePage)->details->page->area().centre());
    id = addInstance(work.draft, definition->id, Matrix::translation(middle.x, middle.y),
                     Spot::frontOf(*place));
    if (id == noNode) return refused(texts::operationSymbolInItself);
    work.draft.changeDetails(
        id, [](Details& details) { details.properties[onlyForEditingProperty] = std::int64_t(1); });
  }
  IDrawInsetraEditData edit{work.document.handle(id)};
  return startEditing(work, edit);
}

}  // namespace operations
}  // namespace document
