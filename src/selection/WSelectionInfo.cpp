#include "module/selection/WSelectionInfo.h"

#include "application/Status.h"
#include "document/Recipe.h"
#include "module/docview/WVGDoc.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;

WSelectionInfo::WSelectionInfo(WVGDoc& document)
    : document_(document),
      documentChanged_(document.changed.listen([this](const auto&) { Invalidate(); })),
      selectionChanged_(document.selectionChanged.listen([this] { Invalidate(); })) {}

WSelectionInfo::~WSelectionInfo() = default;

void WSelectionInfo::Invalidate() {
  facts_.reset();
  StatusClearSelectionInfo();
}

WSelectionInfo::Kind WSelectionInfo::kindOf(const Node& node) {
  if (node.treeNodeType == TreeNodeType::group) return Kind::group;
  switch (node.pathType) {
    case PathType::rectangle:
      return Kind::rectangle;
    case PathType::ellipse:
      return Kind::ellipse;
    case PathType::curve:
      return Kind::curve;
    case PathType::polygon:
      return Kind::polygon;
    case PathType::artisticText:
    case PathType::paragraphText:
      return Kind::text;
    case PathType::bitmap:
      return Kind::bitmap;
    case PathType::guideline:
      return Kind::guideline;
    case PathType::connector:
      return Kind::connector;
    case PathType::blend:
      return Kind::blend;
    case PathType::contour:
      return Kind::contour;
    case PathType::extrude:
      return Kind::extrusion;
    case PathType::dimension: {
      using Measure = document::DimensionRecipe;
      const auto& recipe = node.details ? node.details->recipe : nullptr;
      const Measure* measure = recipe ? recipe->as<Measure>() : nullptr;
      return measure && measure->kind == Measure::Kind::leader ? Kind::callout : Kind::dimension;
    }
    default:
      return Kind::other;
  }
}

void WSelectionInfo::addObject(const Node& node) const {
  if (node.treeNodeType != TreeNodeType::object) {
    document_.version().forEachChild(node, [this](const Node& member) { addObject(member); });
    return;
  }
  static const auto noFill = std::make_shared<const fills::Fill>();
  static const auto noOutline = std::make_shared<const fills::Outline>(fills::Outline::none());
  ++facts_->objects;
  facts_->fill.add(node.fill ? node.fill : noFill);
  facts_->outline.add(node.outline ? node.outline : noOutline);
}

const WSelectionInfo::Facts& WSelectionInfo::facts() const {
  if (facts_) return *facts_;
  static std::uint64_t lastNumber = 0;
  facts_ = std::make_unique<Facts>();
  facts_->number = ++lastNumber;
  const document::Version& version = document_.version();
  for (const document::NodeId id : document_.selection().ids()) {
    const Node* node = version.find(id);
    if (!node) continue;
    const Kind kind = kindOf(*node);
    ++facts_->count;
    if (facts_->count == 1) {
      facts_->kind = facts_->kindOfAll = kind;
    } else {
      facts_->kind = Kind::several;
      if (facts_->kindOfAll != kind) facts_->kindOfAll = Kind::several;
    }
    facts_->isLocked = facts_->isLocked || node->flags.locked;
    facts_->box.include(version.box(*node));
    facts_->angle.add(node->transformation.rotationDegrees());
    const Node* layer = version.layerOf(*node);
    facts_->layer.add(layer ? layer->id : document::noNode);
    addObject(*node);
  }
  return *facts_;
}

const Node* WSelectionInfo::single() const {
  return document_.selection().size() == 1 ? document_.version().find(document_.selection().first())
                                           : nullptr;
}
