#include "document/operations/Properties.h"

#include <algorithm>
#include <map>

#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/text/EditedLetters.h"
#include "names/texts/operations.h"
#include "raster/Image.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

using document::Subject;

Result LogFill(const Subject& objects, const WFillHandle& fill) {
  IDrawFillData data{fill};
  return document::log(objects, 17, data);
}

Result LogOutline(const Subject& objects, const colour::Colour& colour) {
  IDrawOutlineData data{colour};
  return document::log(objects, 16, data);
}

Result LogPen(const Subject& objects, int presetIndex) {
  IDrawPenData data{presetIndex};
  return document::log(objects, 18, data);
}

Result LogPenOutline(const Subject& objects, const WOutlineHandle& outline, WOutlineFlags parts) {
  IDrawPenOutlineData data{outline, parts};
  return document::log(objects, 19, data);
}

Result LogOverprintFill(const Subject& objects, bool overprints) {
  IDrawOverprintData data{true, overprints};
  return document::log(objects, 244, data);
}

Result LogOverprintOutline(const Subject& objects, bool overprints) {
  IDrawOverprintData data{false, overprints};
  return document::log(objects, 244, data, 245);
}

Result LogCopyStyle(const Subject& objects, WNodeHandle from, int parts) {
  IDrawCopyStyleData data{from, parts};
  return document::log(objects, 37, data);
}

namespace document {

std::vector<NodeId> objectsBelow(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<NodeId> objects;
  objects.reserve(nodes.size());
  const auto visit = [&](const Node& node) {
    const bool isObject = node.treeNodeType == TreeNodeType::object;
    if (isObject) objects.push_back(node.id);
    return !isObject;
  };
  for (const NodeId id : nodes) forEachWithin(version, *version.find(id), visit);
  return objects;
}

bool showsOutline(const Node& node) {
  const raster::Image* const image = node.details ? node.details->image.get() : nullptr;
  return node.pathType != PathType::embedded &&
         (node.pathType != PathType::bitmap ||
          (image && image->kind() == raster::Kind::blackWhite));
}

bool hasOutline(const Node& node) {
  return node.outline && !node.outline->isNone() && showsOutline(node);
}

std::vector<NodeId> outlinesMeant(const Version& version, const std::vector<NodeId>& nodes,
                                  const fills::Outline& outline, WOutlineFlags parts) {
  using Flags = WOutlineFlags;
  const bool isTakenAway = parts.has(Flags::type) && outline.isNone();
  std::vector<NodeId> all, lines, plain;
  for (const NodeId given : nodes) {
    forEachWithin(version, *version.find(given), [&](const Node& node) {
      if (node.treeNodeType != TreeNodeType::object) return true;
      const bool isFigure =
          node.id != given && isText(node) && version.parent(node)->pathType == PathType::dimension;
      if (isFigure && !isTakenAway) return false;
      all.push_back(node.id);
      (hasOutline(node) ? lines : plain).push_back(node.id);
      return false;
    });
  }
  if (isTakenAway || parts.parts() == Flags::all().parts()) return all;
  // Lines are there already.
  if (parts.parts() == Flags::type) return plain;
  return lines.empty() ? all : lines;
}

namespace {

/// Takes what the letters have of their own away, so that the object's own shows.
template <class Member>
void clearOfLetters(Draft& draft, NodeId object, Member member) {
  const Node& node = *draft.find(object);
  if (!node.details || !node.details->story) return;
  const text::Story& story = *node.details->story;
  bool hasOwn = false;
  for (int i = 0; i < story.paragraphCount(); ++i) {
    for (const auto& run : story.paragraph(i).runs) hasOwn |= (*run.format).*member != nullptr;
  }
  if (!hasOwn) return;
  const auto changed = story.reformat(
      rangeOfFrame(node), [&](text::CharacterFormat& format) { format.*member = nullptr; });
  setStory(draft, object, changed.story);
}

/// Many objects share few outlines: each new one is made once.
template <class Change>
void changeOutlines(Work& work, const std::vector<NodeId>& objects, Change&& change) {
  std::map<fills::OutlinePtr, fills::OutlinePtr> changed;
  const auto next = [&](const fills::OutlinePtr& before) {
    auto& after = changed[before];
    if (!after) {
      fills::Outline outline = before ? *before : fills::Outline::none();
      change(outline);
      after = std::make_shared<fills::Outline>(std::move(outline));
    }
    return after;
  };
  if (changeEditedOutlines(work, next)) return;
  for (const NodeId id : objects) setOutline(work.draft, id, next(work.node(id).outline));
}

/// Each takes over what is given, as far as it is meant.
template <class Change>
void changeOutlines(Work& work, const fills::Outline& outline, WOutlineFlags parts,
                    Change&& change) {
  changeOutlines(work, outlinesMeant(work.version(), work.nodes, outline, parts), change);
}

/// A plain one where they get none.
fills::Outline outlineOfNewObjects(const Version& version) {
  const fills::Outline& usual =
      version.data().styles->defaultOf(styles::Kind::graphic)->outline().GetCGEOutline();
  return usual.isNone() ? fills::Outline() : usual;
}

}  // namespace

void setFill(Draft& draft, NodeId object, const fills::FillPtr& fill) {
  draft.change(object, [&](Node& node) { node.fill = fill; });
  clearOfLetters(draft, object, &text::CharacterFormat::fill);
}

void setOutline(Draft& draft, NodeId object, const fills::OutlinePtr& outline) {
  draft.change(object, [&](Node& node) { node.outline = outline; });
  clearOfLetters(draft, object, &text::CharacterFormat::outline);
}

void tieOutlines(Draft& draft, const std::vector<NodeId>& nodes) {
  for (const NodeId id : objectsBelow(draft.version(), nodes)) {
    const Node& object = *draft.find(id);
    const double scale = object.transformation.meanScale();
    if (!object.outline || object.outline->isNone() || object.outline->scalesWithObject ||
        scale <= 0) {
      continue;
    }
    auto tied = std::make_shared<fills::Outline>(*object.outline);
    tied->scalesWithObject = true;
    tied->width = toUnit(tied->width / scale);
    draft.change(id, [&](Node& node) { node.outline = std::move(tied); });
  }
}

namespace {

/// A colour that the user has changed follows its style no longer.
fills::FillPtr withoutOldStyles(const fills::FillPtr& fill, const styles::ColourStyles& styles) {
  const auto isOld = [&](const fills::StyledColour& link) {
    const auto colours = fill->colours();
    const styles::ColourStyle* const style = styles.find(link.style);
    return !style || link.slot >= colours.size() || *colours[link.slot] != style->colour;
  };
  if (std::ranges::none_of(fill->styledColours, isOld)) return fill;
  auto changed = std::make_shared<fills::Fill>(*fill);
  std::erase_if(changed->styledColours, isOld);
  return changed;
}

}  // namespace

namespace operations {

Result fill(Work& work, IDrawFillData& data) {
  const fills::FillPtr fill =
      withoutOldStyles(data.fill.GetRefCountFill(), *work.version().data().colourStyles);
  // Overprinting is a switch of its own.
  fills::FillPtr overprinting;
  const auto next = [&](const fills::FillPtr& before) {
    if (!before || !before->overprints || fill->overprints || fill->isNone()) return fill;
    if (!overprinting) {
      auto changed = std::make_shared<fills::Fill>(*fill);
      changed->overprints = true;
      overprinting = std::move(changed);
    }
    return overprinting;
  };
  if (changeEditedFills(work, next)) return {};
  for (const NodeId id : objectsIn(work.version(), work.nodes))
    setFill(work.draft, id, next(work.node(id).fill));
  return {};
}

Result outline(Work& work, IDrawOutlineData& data) {
  const bool isNone = data.colour == colour::Colour();
  const auto change = [&](fills::Outline& outline) {
    if (isNone) {
      outline = fills::Outline::none();
      return;
    }
    if (outline.isNone()) outline = outlineOfNewObjects(work.version());
    outline.colour = data.colour;
    outline.colourStyle = 0;
  };
  changeOutlines(work, isNone ? fills::Outline::none() : fills::Outline(),
                 isNone ? WOutlineFlags::type : WOutlineFlags::colour, change);
  return {};
}

Result pen(Work& work, IDrawPenData& data) {
  WOutlineHandle preset;
  if (!preset.SetPresetPen(data.presetIndex)) return refused(texts::operationUnknown);
  const fills::Outline& pen = preset.GetCGEOutline();
  const auto change = [&](fills::Outline& outline) {
    if (pen.isNone() || outline.isNone()) {
      outline = pen;
    } else {
      outline.width = pen.width;
    }
  };
  changeOutlines(work, pen, pen.isNone() ? WOutlineFlags::type : WOutlineFlags::width, change);
  return {};
}

Result penOutline(Work& work, IDrawPenOutlineData& data) {
  const fills::Outline& pen = data.outline.GetCGEOutline();
  changeOutlines(work, pen, data.parts,
                 [&](fills::Outline& outline) { update(outline, pen, data.parts); });
  return {};
}

Result overprint(Work& work, IDrawOverprintData& data) {
  if (!data.isFill) {
    changeOutlines(work, objectsIn(work.version(), work.nodes),
                   [&](fills::Outline& outline) { outline.overprints = data.overprints; });
    return {};
  }
  const auto next = [&](const fills::FillPtr& before) {
    WFillHandle fill(before);
    if (fill.GetCGEFill().isNone() || fill.Overprints() == data.overprints) return before;
    fill.SetOverprint(data.overprints);
    return fills::FillPtr(fill.GetRefCountFill());
  };
  if (changeEditedFills(work, next)) return {};
  for (const NodeId id : objectsIn(work.version(), work.nodes)) {
    const fills::FillPtr after = next(work.node(id).fill);
    if (after != work.node(id).fill) setFill(work.draft, id, after);
  }
  return {};
}

Result copyStyle(Work& work, IDrawCopyStyleData& data) {
  const Node* from = work.find(data.from);
  const auto sources = from ? objectsBelow(work.version(), {from->id}) : std::vector<NodeId>();
  if (sources.empty()) return refused(texts::operationNoReference);
  const Node source = work.node(sources.front());
  const fills::Outline outline = source.outline ? *source.outline : fills::Outline::none();
  WOutlineFlags parts;
  if (data.parts & IDrawCopyStyleData::pen) parts = WOutlineFlags::all();
  if (data.parts & IDrawCopyStyleData::outlineColour) {
    parts.add(WOutlineFlags::colour);
  } else {
    parts.remove(WOutlineFlags::colour);
  }
  if (parts.isDirty()) {
    changeOutlines(work, outline, parts.has(WOutlineFlags::type) ? WOutlineFlags::all() : parts,
                   [&](fills::Outline& changed) { update(changed, outline, parts); });
  }
  for (const NodeId id : objectsIn(work.version(), work.nodes)) {
    if (data.parts & IDrawCopyStyleData::fill) setFill(work.draft, id, source.fill);
    if (!(data.parts & IDrawCopyStyleData::textAttributes)) continue;
    const Node& target = work.node(id);
    if (!source.details || !source.details->story || !target.details || !target.details->story) {
      continue;
    }
    const text::Story& story = *target.details->story;
    const auto attributes = source.details->story->attributes({0, 0});
    setStory(work.draft, id, story.apply({0, story.length()}, attributes).story);
  }
  return {};
}

}  // namespace operations

}  // namespace document
