// Groups, copies, layers, and objects that become others.
#include <set>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/NodeIds.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Effects.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/ShapeQueries.h"
#include "module/automation/coVGLayer.h"
#include "module/docservices/ClipboardCommands.h"
#include "module/docview/ObjectCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::NodeId;

ComPtr<coVGShape> ShapeMembers::shapeOf(const document::Nodes& shapes) const {
  return shapes.empty() ? nullptr : boundTo<coVGShape>(drawing(), shapes.front());
}
ComPtr<coVGShapeRange> ShapeMembers::rangeOf(const document::Nodes& shapes) const {
  return makeCom<coVGShapeRange>(drawing(), document::idsOf(shapes));
}

// ---- Groups, and what becomes one object

namespace {

Outcome<document::Nodes> alone(const Outcome<WNodeHandle>& made) {
  if (!made) return made.result();
  return document::Nodes{*made};
}
Outcome<document::Nodes> groupObjects(const document::Subject& objects) {
  return alone(LogGroup(objects));
}

}  // namespace

template <auto operation>
void ShapeMembers::become() {
  if (!hasNothing())
    take(make([](const document::Subject& objects) { return wanted(operation(objects), objects); },
              Afterwards::showsResult));
}
template <auto operation>
ComPtr<coVGShapeRange> ShapeMembers::parts() {
  return rangeOf(
      make([](const document::Subject& objects) { return wanted(operation(objects), objects); },
           Afterwards::showsResult));
}
template <auto operation>
ComPtr<coVGShape> ShapeMembers::join() {
  if (isSingle()) com::fail(E_FAIL, texts::automationOnlySeveral);
  const document::Nodes objects = subject();
  if (objects.size() > 1) {
    needOnePage();
    return shapeOf(make([&](const document::Subject&) { return operation(operands()); }));
  }
  // One alone is what would come of it, but the selection says that there is no group.
  return isUsersSelection() && operation == &groupObjects ? nullptr : shapeOf(objects);
}

document::Nodes ShapeMembers::pieces() {
  return make(
      [](const document::Subject& objects) { return wanted(breakObjectsApart(objects), objects); },
      parted());
}
void ShapeMembers::breakApart() {
  if (!hasNothing()) take(pieces());
}
ComPtr<coVGShapeRange> ShapeMembers::breakApartEx() {
  return rangeOf(pieces());
}
void ShapeMembers::convertToCurves() {
  if (hasNothing()) return;
  take(make([](const document::Subject& objects) {
    return wanted(convertObjectsToCurves(objects), objects);
  }));
}
ComPtr<coVGShape> ShapeMembers::convertToSymbol(const std::string& name) {
  needOnePage();
  return shapeOf(
      make([&](const document::Subject&) { return alone(LogSymbolCreate(operands(), name)); },
           parted()));
}

// ---- Copies

ComPtr<coVGShape> ShapeMembers::shapeOfCopies(const document::Nodes& copies) const {
  if (!isUsersSelection()) return shapeOf(copies);
  return boundTo<coVGShape>(drawing(), document().TreeMgr()->GetSelector());
}

document::Nodes ShapeMembers::duplicates(com::Width dx, com::Height dy) {
  if (hasNothing()) return {};
  const auto made = LogObjectDuplicate(operands(), {dx, dy});
  need(made.result());
  return *made;
}
document::Nodes ShapeMembers::clones(com::Width dx, com::Height dy) {
  if (hasNothing()) return {};
  const auto made = LogClone(operands(), {dx, dy});
  need(made.result());
  return *made;
}
ComPtr<coVGShape> ShapeMembers::duplicate(com::Width dx, com::Height dy) {
  return shapeOfCopies(duplicates(dx, dy));
}
ComPtr<coVGShapeRange> ShapeMembers::duplicateAsRange(com::Width dx, com::Height dy) {
  return rangeOf(duplicates(dx, dy));
}
ComPtr<coVGShape> ShapeMembers::clone(com::Width dx, com::Height dy) {
  return shapeOfCopies(clones(dx, dy));
}
ComPtr<coVGShapeRange> ShapeMembers::cloneAsRange(com::Width dx, com::Height dy) {
  return rangeOf(clones(dx, dy));
}

void ShapeMembers::remove() {
  if (hasNothing()) return;
  const document::Subject all = operands();
  if (all.isSelection()) {
    need(LogObjectDelete(all));
    return take({});
  }
  together([&] {
    document::Nodes others;
    for (const WNodeHandle& object : all.nodes()) {
      if (!object) continue;
      // The objects that an effect was made of stay.
      const document::Node& node = *document().version().find(object.GetStaticID());
      if (document::isEffectGroup(node))
        need(LogEffectClear({document(), {object}}, node.pathType));
      else
        others.push_back(object);
    }
    std::erase_if(others, [](const WNodeHandle& object) { return !object; });
    if (!others.empty()) need(LogObjectDelete({document(), others}));
  });
  take({});
}

std::set<const document::Node*> ShapeMembers::pages() const {
  std::set<const document::Node*> pages;
  for (const NodeId id : ids()) {
    const document::Version& version = document().version();
    pages.insert(version.pageOf(*version.find(id)));
  }
  return pages;
}
void ShapeMembers::needOnePage() const {
  // What all pages share can come to any.
  const auto isOne = [](const document::Node* page) { return page && !page->flags.master; };
  if (std::ranges::count_if(pages(), isOne) > 1) com::fail(E_FAIL, texts::automationSeveralPages);
}

void ShapeMembers::needWholePage() const {
  if (pages().size() > 1) com::fail(E_FAIL, texts::automationSeveralPages);
}
void ShapeMembers::copy() {
  if (hasNothing()) return;
  needWholePage();
  need(copyToClipboard(operands()));
}
void ShapeMembers::cut() {
  if (hasNothing()) return;
  needWholePage();
  need(cutToClipboard(operands()));
}

// ---- Layers

void ShapeMembers::moveToLayer(ComPtr<coVGLayer> layer) {
  needHere(layer.get());
  change([&](const document::Subject& objects) {
    const document::Version& version = document().version();
    const document::Node& first = *version.find(subject().front().GetStaticID());
    const bool isHere = version.pageOf(first) == version.pageOf(layer->data());
    return isHere ? LogLayerMoveTo(objects, layer->node()) : LogPageMoveTo(objects, layer->node());
  });
}
document::Nodes ShapeMembers::copiesOn(const ComPtr<coVGLayer>& layer) {
  needHere(layer.get());
  if (hasNothing()) return {};
  IDrawLayerCopyToData data;
  data.layer = layer->node();
  need(document::log(operands(), document::Operation::copyToLayer, data));
  return data.copies;
}
ComPtr<coVGShape> ShapeMembers::copyToLayer(ComPtr<coVGLayer> layer) {
  return shapeOfCopies(copiesOn(layer));
}
ComPtr<coVGShapeRange> ShapeMembers::copyToLayerAsRange(ComPtr<coVGLayer> layer) {
  return rangeOf(copiesOn(layer));
}

std::vector<com::Row> ShapeMembers::structureRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("Group", &S::join<groupObjects>),
      method("Combine", &S::join<combineObjects>),
      method("Ungroup", &S::become<LogUngroup>),
      method("UngroupEx", &S::parts<LogUngroup>),
      method("UngroupAll", &S::become<LogUngroupAll>),
      method("UngroupAllEx", &S::parts<LogUngroupAll>),
      method("BreakApart", &S::breakApart),
      method("BreakApartEx", &S::breakApartEx),
      method("ConvertToCurves", &S::convertToCurves),
      method("ConvertToSymbol", &S::convertToSymbol, "Name=\"\""),
      method("Copy", &S::copy),
      method("Cut", &S::cut),
      method("Delete", &S::remove),
      method("CustomCommand", &S::customCommand, "ComponentID, CommandID, Parameters=Nothing"),
      method("MoveToLayer", &S::moveToLayer, "Layer"),
  };
}
