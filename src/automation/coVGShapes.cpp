/*
 * Answers macros about the shapes of a page, a layer, a group or the selection by reading the
 * document's present version in each call. The way leads from holder() to tops(), where a walk
 * starts, and on to members(), which replaces layers by their shapes and applies the drawing's
 * index order. Where no shape has to be tested, count() and item() go over the child lists from
 * lists() instead, and both ways must agree on the order.
 */
#include "module/automation/coVGShapes.h"

#include "document/DocumentData.h"
#include "document/Node.h"
#include "document/Pick.h"
#include "module/automation/Collections.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::Node;
using document::NodeId;

void coVGShapes::checkAlive() const {
  DocumentBound::checkAlive();
  // An empty handle has the id noNode and stands for the active page, so it is no failure here; an
  // id that leads to no node any more is.
  if (holder_.GetStaticID() != document::noNode && !holder_) failAsGone();
}

ComPtr<coVGPeer> coVGShapes::application() const {
  return coVGPeer::instance();
}
ComPtr<IDispatch> coVGShapes::parent() const {
  return holder_ ? objectOf(drawing(), holder_) : ComPtr<IDispatch>(documentObject(document()));
}

const Node& coVGShapes::holder() const {
  const document::Version& version = document().version();
  // The result of find is dereferenced untested, so a given holder must still be in this version,
  // as checkAlive() makes sure.
  return *version.find(holder_ ? holder_.GetStaticID() : version.data().activePage);
}

std::vector<NodeId> coVGShapes::tops() const {
  const document::Version& version = document().version();
  if (isSelection()) return document().selection().ids();
  const Node& holder = this->holder();
  const NodeId open = openContents(version);
  if (!isSelectable_ || open == document::noNode)
    return childrenOf(version, holder, holder.treeNodeType == document::TreeNodeType::layer);
  // Nothing else can be selected as long as a container is open.
  const Node& contents = *version.find(open);
  // A holder around the open container gives what lies in that container; a holder elsewhere gives
  // an empty list.
  return version.isWithin(contents, holder.id) ? childrenOf(version, contents, false)
                                               : std::vector<NodeId>();
}

std::vector<NodeId> coVGShapes::members() const {
  const document::Version& version = document().version();
  std::vector<NodeId> members;
  for (const NodeId top : tops()) {
    const Node& node = *version.find(top);
    const bool isLayer = node.treeNodeType == document::TreeNodeType::layer;
    // A layer is replaced by its children, while another top stands for itself.
    for (const NodeId id : isLayer ? childrenOf(version, node, isSelectable_) : std::vector{top})
      if (!isSelectable_ || isFree(version, *version.find(id), toSelectThere))
        members.push_back(id);
  }
  // Turned round after the layers are joined, so their order changes too: a1, a2, b1 becomes b1,
  // a2, a1. item() has to count the same way in its shortcut.
  if (drawing()->settings.get().shapeIndexOrder != 0) std::ranges::reverse(members);
  return members;
}

// nullopt sends count() and item() to members(). An empty vector is a real answer: a page without
// layers, with a count of 0.
std::optional<std::vector<const document::Children*>> coVGShapes::lists() const {
  if (isSelectable_ || isSelection()) return std::nullopt;
  const Node& holder = this->holder();
  // What lies on every page lies elsewhere in the tree.
  if (holder.flags.master && holder.treeNodeType == document::TreeNodeType::layer)
    return std::nullopt;
  if (holder.treeNodeType != document::TreeNodeType::page) return std::vector{&holder.children};
  std::vector<const document::Children*> layers;
  holder.children.fromFront(
      [&](NodeId layer) { layers.push_back(&document().version().find(layer)->children); });
  return layers;
}

int coVGShapes::count() const {
  const auto lists = this->lists();
  if (!lists) return int(members().size());
  std::size_t all = 0;
  for (const document::Children* list : *lists) all += list->size();
  return int(all);
}
ComPtr<com::Items> coVGShapes::each() const {
  return all()->each();
}

NodeId coVGShapes::meant(const VARIANT& index, const std::vector<NodeId>& members) const {
  if (index.type() == VT_BSTR) {
    const ShapeSearch search{.name = index.toText(), .isSelectable = isSelectable_};
    const auto found = search.among(document().version(), tops(), true);
    // An empty name ends in the error too, even if the search has found shapes.
    if (found.empty() || search.name.empty())
      com::fail(E_INVALIDARG, texts::automationNoShape, {search.name});
    return found.front();
  }
  const auto place = placeIn(members.size(), index);
  // The error names the limits 1 to size; without members there are none to name, so the next line
  // names the index instead.
  if (!place && !members.empty()) needWithin("Index", index.toInteger(), 1, int(members.size()));
  if (!place) com::fail(E_INVALIDARG, texts::automationNoShape, {index.toText()});
  return members[*place];
}
ComPtr<coVGShape> coVGShapes::item(const VARIANT& index) const {
  const auto lists = index.type() == VT_BSTR ? std::nullopt : this->lists();
  const auto all = std::size_t(lists ? count() : 0);
  if (const auto found = lists ? placeIn(all, index) : std::nullopt) {
    // Places count through the lists as if they were one. With lists of 2 and 3 shapes, index 4 is
    // place 3: less 2, that is the second shape of the second list. In the reversed order it
    // becomes 5 - 1 - 3 = 1, the second shape of the first list.
    std::size_t place = drawing()->settings.get().shapeIndexOrder != 0 ? all - 1 - *found : *found;
    for (const document::Children* list : *lists) {
      if (place < list->size())
        return coVGShape::reached(drawing(), document().handle(list->at(place)),
                                  coVGShape::Way::amongOthers);
      place -= list->size();
    }
  }
  const auto way = isSelection()             ? coVGShape::Way::bySelection
                   : index.type() == VT_BSTR ? coVGShape::Way::byItself
                                             : coVGShape::Way::amongOthers;
  // A number that the shortcut couldn't place comes here as well, so that meant() reports it.
  return coVGShape::reached(drawing(), document().handle(meant(index, members())), way);
}

ComPtr<coVGShapeRange> coVGShapes::all() const {
  return makeCom<coVGShapeRange>(drawing(), members(), isSelection());
}
ComPtr<coVGShapeRange> coVGShapes::range(const com::Rest& list) const {
  // Fetched once, so that all indexes of the call count in the same list.
  const std::vector<NodeId> members = this->members();
  std::vector<NodeId> chosen;
  for (const VARIANT& index : flattened(list)) chosen.push_back(meant(index, members));
  return makeCom<coVGShapeRange>(drawing(), std::move(chosen));
}
ComPtr<coVGShapeRange> coVGShapes::allExcluding(const com::Rest& list) const {
  ComPtr<coVGShapeRange> rest = all();
  // An entry that is not there fails in range(), though it was only to be left out.
  rest->removeRange(range(list));
  return rest;
}

ComPtr<coVGShape> coVGShapes::findShape(const std::string& name, kvtShapeType type, int staticId,
                                        bool isRecursive) const {
  const ShapeSearch search{name, type, staticId, isRecursive, isSelectable_};
  const auto found = search.among(document().version(), tops(), true);
  // Null for no match, where item() fails.
  return found.empty() ? nullptr
                       : coVGShape::reached(drawing(), document().handle(found.front()),
                                            coVGShape::Way::byItself);
}
ComPtr<coVGShapeRange> coVGShapes::findShapes(const std::string& name, kvtShapeType type,
                                              bool isRecursive) const {
  const ShapeSearch search{name, type, 0, isRecursive, isSelectable_};
  return makeCom<coVGShapeRange>(drawing(), search.among(document().version(), tops()));
}

const com::Class& coVGShapes::type() {
  using S = coVGShapes;
  using com::method;
  using com::property;
  static const com::Class type(
      "Shapes",
      {
          property("Application", &S::application, "", com::unchecked),
          property("Parent", &S::parent),
          property("Item", &S::item, "Index", com::isDefault),
          property("_NewEnum", &S::each),
          property("Count", &S::count),
          method("Range", &S::range, "IndexArray"),
          method("All", &S::all),
          method("AllExcluding", &S::allExcluding, "IndexArray"),
          method("FindShape", &S::findShape,
                 "Name=\"\", Type=kvtNoShape, StaticID=0, Recursive=True"),
          method("FindShapes", &S::findShapes, "Name=\"\", Type=kvtNoShape, Recursive=True"),
      });
  return type;
}
