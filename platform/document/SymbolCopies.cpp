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

const Node* partOf(const Version& version, NodeId definition) {
  const Node& symbol = *version.find(definition);
  const ObjectData said = saidBy(symbol);
  const Node* other = nullptr;
  for (const NodeId id : instancesOf(version, definition)) {
    const Node& place = *version.find(id);
    const ObjectData own = saidBy(place);
    if (own.empty()) continue;
    if (own == said) return &symbol;
    if (!other) other = &place;
  }
  return other || said.empty() ? other : &symbol;
}

void saySo(Draft& draft, NodeId definition, const ObjectData& data) {
  const ObjectData before = saidBy(*draft.find(definition));
  const auto said = data.empty() ? nullptr : std::make_shared<const ObjectData>(data);
  std::vector<NodeId> all = draft.find(definition)->details->links.followers;
  std::erase_if(all, [&](NodeId id) { return definitionOf(*draft.find(id)) != definition; });
  all.push_back(definition);
  for (const NodeId id : all)
    if (saidBy(*draft.find(id)) == before)
      draft.changeDetails(id, [&](Details& details) { details.data = said; });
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
    if (const Node* const part = partOf(other, id); part && part->id != id) {
      takeFields(draft, other, {part->id});
      draft.changeDetails(copy, [&](Details& details) { details.data = part->details->data; });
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
