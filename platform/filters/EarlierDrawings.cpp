#include "filters/EarlierDrawings.h"

#include <algorithm>

#include "display/Play.h"
#include "document/Bends.h"
#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/Looks.h"
#include "document/Masters.h"
#include "document/SeenAsOne.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "fills/Lens.h"
#include "fills/Relaying.h"
#include "filters/exchange/Looks.h"
#include "geometry/Bounds.h"
#include "text/Layout.h"

namespace filters {

using document::Details;
using document::Node;
using document::NodeId;
using document::TreeNodeType;
using fills::FillPtr;
using fills::Frame;
using fills::OutlinePtr;

namespace {

/// The look of an object whose coordinates are told anew.
class Look {
 public:
  Look(const Frame& before, const Frame& now) : before_(before), now_(now) {}

  void keep(FillPtr& fill) const { fill = laidAnew(now_, fill, before_); }
  void keep(OutlinePtr& outline) const {
    if (!outline || !outline->scalesWithObject) return;
    fills::Outline pen = fills::penOnPage(*outline, before_.toPage);
    // One that would be squeezed now does not go along any more.
    pen.scalesWithObject = isEven(now_.toPage) || !isEven(before_.toPage);
    outline =
        std::make_shared<const fills::Outline>(fills::penInObject(std::move(pen), now_.toPage));
  }
  /// Letters may have some of their own.
  void keep(Details& text) const {
    const text::Layout& layout = *text.layout;
    // Frames of one story share its letters.
    if (layout.frames().size() > 1) return;
    const auto reformat = [&](text::CharacterFormat& format) {
      keep(format.fill);
      keep(format.outline);
    };
    const auto story = layout.story();
    const auto now = story->reformat({0, story->length()}, reformat).story;
    if (*now == *story) return;
    text.layout = layout.updated(now);
    text.story = now;
  }

 private:
  Frame before_;
  Frame now_;
};

void joinTransformations(Node& node) {
  const Matrix given = node.details->bends->all.back().given;
  // What was flattened has no coordinates of its own.
  if (given.isIdentity() || !given.isInvertible() || !node.path) return;
  auto path = std::make_shared<geometry::Path>(*node.path);
  path->transform(given.inverted());
  const Frame before{geometry::bounds(*node.path), node.transformation};
  node.path = std::move(path);
  node.transformation = then(given, node.transformation);
  auto details = std::make_shared<Details>(*node.details);
  if (!given.isTranslation()) {
    const Look look(before, {geometry::bounds(*node.path), node.transformation});
    look.keep(node.fill);
    look.keep(node.outline);
    if (isText(node)) look.keep(*details);
  }
  auto bends = std::make_shared<document::Bends>(*details->bends);
  bends->result = node.path;
  bends->layout = details->layout;
  details->bends = std::move(bends);
  node.details = std::move(details);
}

class Laying {
 public:
  explicit Laying(document::Drawing& drawing)
      : before_(drawing.version), draft_(drawing.version, drawing.lastId) {}

  document::Version all() {
    for (NodeId id = document::pagesRoot; id <= document::selector; ++id)
      if (const Node* const top = before_.find(id)) lay(*top);
    return draft_.version();
  }

 private:
  void lay(const Node& node) {
    if (node.treeNodeType == TreeNodeType::group) layGroup(node);
    if (node.details && node.details->transparency) layTransparency(node);
    before_.forEachChild(node, [&](const Node& child) { lay(child); });
  }

  /// As more than half of what lies in a group; like the page where there is no such way.
  Matrix commonPlace(const Node& group) const {
    std::vector<Matrix> all;
    document::forEachWithin(before_, group, [&all](const Node& each) {
      if (each.treeNodeType == TreeNodeType::group) return true;
      if (each.treeNodeType != TreeNodeType::linkGroup) all.push_back(each.transformation);
      return false;
    });
    Matrix common;
    const auto isCommon = [&common](const Matrix& each) {
      return document::isTurnedAlike(each, common);
    };
    int lead = 0;
    for (const Matrix& each : all) {
      if (lead == 0) common = each;
      lead += isCommon(each) ? 1 : -1;
    }
    return 2 * std::ranges::count_if(all, isCommon) > std::ssize(all) ? common : Matrix();
  }

  void layGroup(const Node& group) {
    Matrix place = commonPlace(group);
    // Clones take new members from beside their master.
    if (place.isTranslation() && !(group.details && !group.details->links.isEmpty())) return;
    const RealPoint centre = before_.box(group).centre();
    place.c = centre.x;
    place.f = centre.y;
    draft_.change(group.id, [&](Node& changed) { changed.transformation = place; });
  }

  void layTransparency(const Node& node) {
    const fills::Transparency& old = *node.details->transparency;
    const Rect box = before_.box(node);
    const FillPtr levels =
        laidAnew(display::frameOf(draft_.version(), *draft_.find(node.id)), old.levels, {box, {}});
    if (levels == old.levels) return;
    fills::Transparency now = old;
    now.levels = levels;
    draft_.changeDetails(node.id, [&](Details& details) {
      details.transparency = std::make_shared<const fills::Transparency>(std::move(now));
    });
  }

  const document::Version before_;
  document::Draft draft_;
};

}  // namespace

void joinTransformations(const std::vector<document::Shared<Node>>& nodes) {
  for (const auto& node : nodes)
    if (node->details && node->details->bends && !node->details->bends->all.empty())
      joinTransformations(*node);
}

void layWithObjects(document::Drawing& drawing) {
  drawing.version = Laying(drawing).all();
}

void keepClonesInPlace(document::Drawing& drawing) {
  document::Draft draft(drawing.version, drawing.lastId);
  std::vector<NodeId> all;
  forEachInDrawing(drawing.version, [&](const Node& node) { all.push_back(node.id); });
  keepPlaces(draft, std::move(all));
  drawing.version = draft.version();
}

void letSymbolsSayWhatTheyAre(document::Drawing& drawing) {
  const document::Version before = drawing.version;
  document::Draft draft(before, drawing.lastId);
  const auto dataOf = [&](NodeId id) {
    // The part may be a symbol that has just learnt what it is.
    const auto& details = draft.find(id)->details;
    return details ? details->data : nullptr;
  };
  before.forEachChild(*before.find(document::symbolRoot), [&](const Node& definition) {
    if (!definition.details || dataOf(definition.id)) return;
    const Node* const part = onlyObjectIn(before, definition);
    const auto said = part ? dataOf(part->id) : nullptr;
    if (!said) return;
    // Those in other symbols as well.
    std::vector<NodeId> silent = definition.details->links.followers;
    std::erase_if(silent, [&](NodeId id) {
      return definitionOf(*before.find(id)) != definition.id || dataOf(id);
    });
    silent.push_back(definition.id);
    for (const NodeId id : silent)
      draft.changeDetails(id, [&](Details& details) { details.data = said; });
  });
  drawing.version = draft.version();
}

void layClonesWithEffects(document::Drawing& drawing) {
  document::Draft draft(drawing.version, drawing.lastId);
  std::vector<NodeId> effects;
  forEachInDrawing(drawing.version, [&](const Node& node) {
    if (isEffectGroup(node) && !controlsOf(node).empty()) effects.push_back(node.id);
  });
  for (const NodeId effect : effects) layWithControl(draft, effect);
  for (const NodeId effect : effects) {
    for (const NodeId clone : clonesOf(draft.version(), *draft.find(effect))) {
      if (isEffectGroup(*draft.find(clone))) continue;
      const Matrix place = then(draft.find(effect)->transformation,
                                wayOfParts(draft.version(), clone).value_or(Matrix()));
      draft.change(clone, [&](Node& node) { node.transformation = place; });
    }
  }
  drawing.version = draft.version();
}

}  // namespace filters
