#include "document/SymbolCopies.h"

#include <algorithm>
#include <unordered_map>

#include "document/DataFields.h"
#include "document/EffectGroups.h"
#include "document/operations/Symbols.h"

namespace document {

namespace {

/// By their identity, without those that have just come.
std::unordered_map<std::string, NodeId> definitionsHere(const Version& version) {
  std::unordered_map<std::string, NodeId> here;
  version.forEachChild(*version.find(symbolRoot), [&](const Node& definition) {
    const std::string id = propertiesOf(definition).id;
    if (!id.empty()) here.emplace(id, definition.id);
  });
  return here;
}

}  // namespace

std::vector<NodeId> symbolsShownBy(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<NodeId> definitions;
  const auto visit = [&](const auto& self, const Node& node) -> void {
    const NodeId shown = node.parent == symbolRoot ? node.id : definitionOf(node);
    if (version.find(shown) && std::ranges::count(definitions, shown) == 0) {
      definitions.push_back(shown);
      if (shown != node.id) self(self, *version.find(shown));
    }
    version.forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  for (const NodeId id : nodes) {
    if (const Node* node = version.find(id)) visit(visit, *node);
  }
  return definitions;
}

ObjectData saidByNew(const Version& version, NodeId definition) {
  const ObjectData said = saidBy(*version.find(definition));
  std::vector<const ObjectData*> places;
  for (const NodeId id : instancesOf(version, definition))
    if (const auto& own = version.find(id)->details->data) places.push_back(own.get());
  ObjectData others;
  for (const ObjectData* const place : places) {
    for (const Datum& datum : *place)
      if (!valueIn(others, datum.field)) others.push_back(datum);
  }
  ObjectData now = said;
  for (const auto& [field, value] : others) {
    const auto saysSo = [&, &field = field](const ObjectData* place) {
      return valueIn(*place, field) == valueIn(said, field);
    };
    if (field != quantityField && std::ranges::none_of(places, saysSo)) setValue(now, field, value);
  }
  return now;
}

void saySo(Draft& draft, NodeId definition, const ObjectData& data) {
  const ObjectData before = saidBy(*draft.find(definition));
  ObjectData changes = before;
  for (const Datum& datum : data) setValue(changes, datum.field, datum.value);
  std::vector<NodeId> all = draft.find(definition)->details->links.followers;
  std::erase_if(all, [&](NodeId id) { return definitionOf(*draft.find(id)) != definition; });
  all.push_back(definition);
  for (const NodeId id : all) {
    const ObjectData old = saidBy(*draft.find(id));
    ObjectData own = old;
    for (const Datum& datum : changes)
      if (valueIn(old, datum.field) == valueIn(before, datum.field))
        setValue(own, datum.field, valueIn(data, datum.field));
    say(draft, id, std::move(own));
  }
}

void enlargeDrawn(Draft& draft, const std::vector<NodeId>& members, double factor) {
  if (factor == 1) return;
  keepLetters(draft, members, factor);
  transformAgain(draft, members, Matrix::scaling(factor, factor), {});
}

void resizeSymbol(Draft& draft, NodeId definition, double size) {
  const Node& before = *draft.find(definition);
  const double factor = size / symbolSizeOf(before);
  if (factor == 1) return;
  const std::vector<NodeId> places = before.details->links.followers;
  std::vector<NodeId> members;
  before.children.fromBack([&](NodeId member) { members.push_back(member); });
  enlargeDrawn(draft, members, factor);
  setSymbolSize(draft, definition, size);
  const Matrix smaller = Matrix::scaling(1 / factor, 1 / factor);
  for (const NodeId id : places) {
    draft.change(id,
                 [&](Node& place) { place.transformation = then(smaller, place.transformation); });
    setSymbolSize(draft, id, symbolSizeOf(*draft.find(id)) / factor);
  }
}

std::vector<NodeId> copyWithSymbols(Draft& draft, const Version& other,
                                    const std::vector<NodeId>& nodes,
                                    const std::function<Spot(const Node&)>& spotFor) {
  const std::vector<NodeId> definitions = symbolsShownBy(other, nodes);
  if (definitions.empty()) return draft.copyFrom(other, nodes, spotFor);
  const auto here = definitionsHere(draft.version());
  std::vector<NodeId> all = definitions;
  for (const NodeId id : nodes) {
    if (std::ranges::count(definitions, id) == 0) all.push_back(id);
  }
  const std::vector<NodeId> copies = draft.copyFrom(other, all, [&](const Node& node) {
    return node.parent == symbolRoot ? Spot::frontOf(symbolRoot) : spotFor(node);
  });
  std::unordered_map<NodeId, NodeId> copyOf;
  for (std::size_t i = 0; i < all.size(); ++i) copyOf.emplace(all[i], copies[i]);

  for (const NodeId id : definitions) {
    const NodeId copy = copyOf.at(id);
    SYMBOLDEFPROP properties = propertiesOf(*draft.find(copy));
    if (const auto known = here.find(properties.id); known != here.end()) {
      resizeSymbol(draft, copy, symbolSizeOf(*draft.find(known->second)));
      for (const NodeId follower : std::vector(draft.find(copy)->details->links.followers)) {
        showSymbol(draft, follower, known->second);
      }
      draft.remove(copy);
      copyOf.at(id) = known->second;
      continue;
    }
    // Its places may stay behind.
    if (const ObjectData said = saidByNew(other, id); said != saidBy(*other.find(id))) {
      takeFields(draft, other, instancesOf(other, id));
      say(draft, copy,
          inFields(said, *other.data().dataFields, *draft.version().data().dataFields));
    }
    const std::string name = freeSymbolName(draft.version(), properties.name, copy);
    if (name == properties.name) continue;
    properties.name = name;
    setProperties(draft, copy, properties);
  }
  std::vector<NodeId> result;
  for (const NodeId id : nodes) result.push_back(copyOf.at(id));
  return result;
}

}  // namespace document
