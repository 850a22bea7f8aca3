/*
 * Turns objects and their outlines into plain curves, and edits the paths of curves: it cuts
 * corners, closes and opens lines, and takes over paths drawn elsewhere. The functions at the top
 * pack their arguments and hand them to the log under an operation; those that take a `Work` make
 * the change in its draft. Cutting corners, closing and opening share one loop that gives each
 * path to a callback and stores it only when that reports a change. Where effects, ties or clones
 * hang on the old shape, they are dealt with while the old state can still be read, so the order
 * of steps matters.
 */
#include "document/operations/shapes/Curves.h"

#include <algorithm>

#include "base/Threads.h"
#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/Making.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/SharedPlane.h"
#include "document/Succession.h"
#include "document/TextFrames.h"
#include "document/TimeLine.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "fills/Ink.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "geometry/Corners.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "names/texts/shapes.h"

namespace {

Result logCorners(const document::Subject& objects, IDrawFilletScallopChamferData data) {
  return document::log(objects, document::Operation::cutCorners, data);
}

// The subject needs a document to refer to, so a handle without one is refused here, before
// anything is logged.
Result logEdit(const WNodeHandle& object, IDrawCurveEditData data) {
  ZAdadTransDoc* const owner = object.GetDocument();
  if (!owner) return document::refused(texts::operationNoDocument);
  return document::log(document::Subject(*owner, {object}), document::Operation::editCurve, data);
}

}  // namespace

Outcome<document::Nodes> LogConvertToCurves(const document::Subject& objects) {
  return document::make(objects, document::Operation::convertToCurves);
}

Result LogOutlineToObject(const document::Subject& objects) {
  return document::log(objects, document::Operation::outlineToObject);
}

Result LogFillet(const document::Subject& objects, std::int32_t radius, bool isNodeEdit,
                 bool crossesSmooth, std::optional<EDrawingPlane> planeInUse) {
  return logCorners(objects, {.kind = IDrawFilletScallopChamferData::Kind::fillet,
                              .radius = radius,
                              .isNodeEdit = isNodeEdit,
                              .crossesSmooth = crossesSmooth,
                              .planeInUse = planeInUse});
}

Result LogScallop(const document::Subject& objects, std::int32_t radius, bool isNodeEdit,
                  bool crossesSmooth, std::optional<EDrawingPlane> planeInUse) {
  return logCorners(objects, {.kind = IDrawFilletScallopChamferData::Kind::scallop,
                              .radius = radius,
                              .isNodeEdit = isNodeEdit,
                              .crossesSmooth = crossesSmooth,
                              .planeInUse = planeInUse});
}

Result LogChamfer(const document::Subject& objects, std::int32_t distance1, std::int32_t distance2,
                  bool isNodeEdit, bool crossesSmooth, std::optional<EDrawingPlane> planeInUse) {
  return logCorners(objects, {.kind = IDrawFilletScallopChamferData::Kind::chamfer,
                              .distance1 = distance1,
                              .distance2 = distance2,
                              .isNodeEdit = isNodeEdit,
                              .crossesSmooth = crossesSmooth,
                              .planeInUse = planeInUse});
}

Result LogCurveEdit(WNodeHandle object, geometry::Path path, bool isSource,
                    std::optional<Matrix> plane) {
  return logEdit(object, {.path = std::make_shared<const geometry::Path>(std::move(path)),
                          .isSource = isSource,
                          .plane = plane});
}

// `isCut` is set even where the number of subpaths stays the same, as when a closed line is cut
// open at one place. The count in `editCurve` couldn't tell that.
Result LogCurveCut(WNodeHandle object, geometry::Path path) {
  return logEdit(object,
                 {.path = std::make_shared<const geometry::Path>(std::move(path)), .isCut = true});
}

Result LogCurveClose(const document::Subject& objects) {
  return document::log(objects, document::Operation::closeCurves);
}

Result LogCurveOpenClose(const document::Subject& objects) {
  return document::log(objects, document::Operation::openCurves);
}

namespace document::operations {

namespace {

using geometry::Path;

/// Envelopes and their like stay, and bend this one.
void setOwnOutline(Draft& draft, NodeId object, std::shared_ptr<const Path> path) {
  // The path is written straight to the node, and of the details only the recipe goes. So the
  // bends stay in the details and apply to the new source path.
  draft.changeDetails(object, [](Details& details) { details.recipe = nullptr; });
  draft.change(object, [&](Node& node) {
    node.path = std::move(path);
    node.pathType = PathType::curve;
  });
}

/// Its nodes are others afterwards, however many there are: none has moved.
void setCutPath(Draft& draft, NodeId object, Path path) {
  // The version is kept from before the path changes: shades, effects and ties are all carried
  // over by comparing the old object with the new one.
  const Version before = draft.version();
  setPath(draft, object, std::move(path));
  keepShades(draft, object, *before.find(object));
  // Each effect that lies on this object alone is fitted to what is left, from the outline on the
  // page before and after the cut. An effect that comes back as the same pointer is left
  // untouched.
  for (const NodeId id : effectsOnAlone(before, *before.find(object))) {
    const EffectPtr effect = effectOf(*draft.find(id));
    EffectPtr now = onRest(effect, pathOnPage(before, *before.find(object)),
                           pathOnPage(draft.version(), *draft.find(object)));
    if (now != effect) changeEffect(draft, id, std::move(now));
  }
  keepTiesToRest(draft, before, object);
}

/// Changes the path of every object that has one; fails when none is changed.
template <class Change>
Result changePaths(Work& work, TextId nothingDone, Change change, bool isNodeEdit = false) {
  // The callback works on a copy of the path. When it answers false the copy is dropped, so it may
  // leave it half changed. One changed object is enough for success; the others are passed over
  // silently.
  bool changed = false;
  for (const NodeId id : work.objects()) {
    const Node& object = work.node(id);
    // A text that was bent has a path, too, but keeps its words.
    if (!object.path || isText(object)) continue;
    const OwnOutline own = ownOutlineOf(object);
    // When nodes are edited, a bent object hands over the path from before its bends, and gets it
    // back as its source. Otherwise the path is taken as `pathOf` gives it, and the result
    // replaces the object's path.
    const bool staysBent = isNodeEdit && own.isBent;
    Path path = staysBent ? *own.path : pathOf(object);
    if (path.isEmpty() || !change(object, path)) continue;
    if (staysBent) {
      setOwnOutline(work.draft, id, std::make_shared<const Path>(std::move(path)));
    } else {
      setCutPath(work.draft, id, std::move(path));
    }
    changed = true;
  }
  return changed ? Result() : refused(nothingDone);
}

// Each subpath is taken out, changed and appended to a new path. So a change may add points to one
// without shifting the ranges of those that follow.
Path eachSubpath(const Path& path, void (*change)(Path&)) {
  Path result;
  for (const geometry::Subpath& subpath : subpathsOf(path)) {
    Path part = extracted(path, subpath);
    change(part);
    result.append(part);
  }
  return result;
}

/// Answers the curve, or the group of curves where letters differ in colour; noNode for a text
/// without letters.
NodeId convertText(Draft& draft, NodeId text, std::vector<Letters> looks) {
  // There is one entry for each look of the letters. With a single one the text itself becomes the
  // curve and keeps its id; with more, each look gets a copy of the text in a new group, and the
  // answer is the id of that group.
  if (looks.empty()) return noNode;
  const auto become = [&](NodeId id, Letters& letters) {
    findJoints(letters.path);
    setPath(draft, id, std::move(letters.path));
    draft.link(id, {});
    draft.change(id, [&](Node& node) {
      node.fill = letters.fill;
      node.outline = letters.outline;
    });
  };
  if (looks.size() == 1) {
    become(text, looks.front());
    return text;
  }
  Node group;
  group.treeNodeType = TreeNodeType::group;
  const NodeId curves = draft.add(std::move(group), Spot::directlyInFrontOf(*draft.find(text)));
  std::vector<NodeId> pieces;
  for (Letters& letters : looks) {
    // The copies are made from the text, so it has to stay until all of them are there; only then
    // does it give way to the group. Each copy goes in front of the earlier ones, which keeps the
    // order of the looks.
    pieces.push_back(draft.copy(text, Spot::frontOf(curves)));
    become(pieces.back(), letters);
  }
  tellOnce(draft, text, {pieces.begin() + 1, pieces.end()});
  giveWay(draft, text, curves, Succession::replaced);
  return curves;
}

/// Effects would make their parts anew, also those in groups. What joins key frames is no effect:
/// it shows the curves, too. And no curves come of a shadow: as a mere picture it would be one more
/// object for whatever surrounds the group. It becomes one where it falls from an effect that goes:
/// below what that has made, the shadow of the bare object would vanish.
bool dissolveEffectsIn(Draft& draft, NodeId id) {
  // The node can be gone already, when dissolving an earlier one took it along.
  const Node* const node = draft.find(id);
  if (!node || node->pathType == PathType::dropShadow || isKeyFrameBlend(draft.version(), *node))
    return false;
  if (isEffectGroup(*node)) {
    // The shadows are looked up from the effect group, so they have to be dissolved before the
    // group is.
    for (const NodeId shadow : effectsBeside(draft.version(), *node))
      if (draft.find(shadow)->pathType == PathType::dropShadow) dissolveEffect(draft, shadow);
    dissolveEffect(draft, id);
    return true;
  }
  if (node->treeNodeType != TreeNodeType::group) return false;
  // The members are listed first, since dissolving one can change the children that are being
  // walked through.
  std::vector<NodeId> members;
  node->children.fromBack([&](NodeId member) { members.push_back(member); });
  bool isDone = false;
  // `|=` calls the function for every member, also after one has succeeded; `||` would stop there.
  for (const NodeId member : members) isDone |= dissolveEffectsIn(draft, member);
  return isDone;
}

fills::Fill inkOf(const fills::Outline& outline) {
  fills::Fill fill;
  fill.content = fills::Uniform{outline.colour, outline.screen};
  fill.overprints = outline.overprints;
  if (outline.colourStyle) fill.setStyleOf(0, outline.colourStyle);
  return fill;
}

}  // namespace

Result convertToCurves(Work& work) {
  std::vector<NodeId> result = work.nodes;
  bool changed = false;
  for (const NodeId id : work.nodes) changed |= dissolveEffectsIn(work.draft, id);
  // Dissolving can remove chosen nodes. They have to leave the result before the objects in it are
  // looked up.
  std::erase_if(result, [&](NodeId id) { return !work.draft.find(id); });
  // Asked only now, so that it finds what the dissolved effects have left.
  const std::vector<NodeId> objects = objectsMeant(work.version(), result, toChange);
  std::vector<NodeId> texts;
  std::ranges::copy_if(objects, std::back_inserter(texts),
                       [&](NodeId id) { return isText(work.node(id)); });
  separateFrames(work.draft, texts);
  std::vector<std::vector<Letters>> letters(texts.size());
  // Each thread only reads its text and writes to its own slot. The draft isn't changed until all
  // letters are there.
  parallelFor(texts.size(), [&](std::size_t i) { letters[i] = lettersOf(work.node(texts[i])); });
  // `texts` was filtered from `objects` in the same order, so this runs in step with the loop.
  // Each text must take exactly one entry, even if it has no letters; else all later texts would
  // get the letters of another.
  auto next = letters.begin();
  for (const NodeId id : objects) {
    const Node& object = work.node(id);
    if (isText(object)) {
      // A dimension can't go on without its text.
      if (const Node* whole = work.version().parent(work.node(id));
          whole && whole->pathType == PathType::dimension) {
        dissolveEffect(work.draft, whole->id);
      }
      const NodeId curves = convertText(work.draft, id, std::move(*next++));
      changed |= curves != noNode;
      // Only a text that was chosen itself is replaced in the result. One inside a chosen group
      // isn't listed there, and the group stays selected.
      if (curves != noNode && curves != id) std::ranges::replace(result, id, curves);
      continue;
    }
    const bool isBent = object.details && object.details->bends;
    const bool isCurve = object.pathType == PathType::curve || object.pathType == PathType::bitmap;
    // A curve that isn't bent has nothing to convert. A bent one goes on, so that its bends end up
    // in the path itself.
    if (isCurve && !isBent) continue;
    Path path = pathOf(object);
    if (path.isEmpty()) continue;
    findJoints(path);
    setPath(work.draft, id, std::move(path));
    changed = true;
  }
  if (!changed) return refused(texts::operationNoCurves);
  work.result = std::move(result);
  return {};
}

namespace {

/// What the outline of an object covers on the page; none where nothing is drawn.
std::optional<Node> inkOf(const Node& object) {
  // The area is worked out with the transformation of the object, so the path of this node is in
  // page coordinates until `add` brings it onto the object.
  const auto outline = object.outline;
  if (!outline || outline->isNone() || !showsOutline(object)) return std::nullopt;
  Path ink = fills::areaOf(*outline, pathOf(object), object.transformation);
  if (ink.isEmpty()) return std::nullopt;
  Node drawn;
  drawn.pathType = PathType::curve;
  drawn.path = std::make_shared<const Path>(std::move(ink));
  drawn.fill = std::make_shared<const fills::Fill>(inkOf(*outline));
  drawn.flags.isPrintableItself = object.flags.isPrintableItself;
  if (!object.details) return drawn;
  // The details are new and not copied: only plane, time line and transparency are taken over, so
  // no recipe, links or bends get onto the ink.
  auto details = std::make_shared<Details>();
  details->plane = object.details->plane;
  setTimeLine(*details, timeLineOf(object));
  using Transparency = fills::Transparency;
  const auto& clear = object.details->transparency;
  // Transparency of the fill alone never touched the outline and is left out. Any other is widened
  // to the whole object, because the former outline is now a fill.
  if (clear && clear->part != Transparency::Part::fill) {
    Transparency own = *clear;
    own.part = Transparency::Part::all;
    details->transparency = std::make_shared<const Transparency>(std::move(own));
  }
  drawn.details = std::move(details);
  return drawn;
}

/// It lies on the plane of the object.
NodeId add(Draft& draft, Node ink, const Node& object, const Spot& spot) {
  // The path is copied out before the node is moved into the draft. It is set again as a path on
  // the page, since the transformation given here would otherwise be applied to it a second time.
  Path path = *ink.path;
  ink.transformation = object.transformation;
  const NodeId id = draft.add(std::move(ink), spot);
  setPathOnPage(draft, id, std::move(path));
  return id;
}

/// The edges of an object's body, and its contours, have the outline of that, and go with it.
std::vector<NodeId> drawEdges(Draft& draft, NodeId shape) {
  std::vector<NodeId> made;
  for (const PathType kind : {PathType::extrude, PathType::contour}) {
    const NodeId effect = effectFor(draft.version(), *draft.find(shape), kind);
    if (effect == noNode) continue;
    // Each piece goes directly in front of the one before. If the first and third of three parts
    // have an outline, the order from the back is effect, first ink, third ink.
    NodeId behind = effect;
    for (const NodeId part : partsOf(draft.version(), effect)) {
      const Node edge = *draft.find(part);
      auto ink = inkOf(edge);
      if (!ink) continue;
      behind = add(draft, *std::move(ink), edge, Spot::directlyInFrontOf(*draft.find(behind)));
      made.push_back(behind);
    }
  }
  return made;
}

}  // namespace

Result outlineToObject(Work& work, IDrawOutlineToObjectData& data) {
  data.newObjects.clear();
  std::vector<NodeId> made, bare;
  for (const NodeId node : work.nodes) {
    // One handle is given back for each chosen node, in the same order. It stays empty where no
    // outline was found, and for a group it is the first object drawn, not an edge of a body.
    WNodeHandle first;
    for (const NodeId id : objectsMeant(work.version(), {node}, toChange)) {
      const Node& object = work.node(id);
      auto ink = inkOf(object);
      // A dimension draws its lines anew, and nothing else.
      if (!ink || isPartOfDimension(work.version(), object)) continue;
      made.push_back(add(work.draft, *std::move(ink), object,
                         object.outline->behindFill ? Spot::directlyBehind(object)
                                                    : Spot::directlyInFrontOf(object)));
      if (!first) first = work.document.handle(made.back());
      std::ranges::copy(drawEdges(work.draft, id), std::back_inserter(made));
      bare.push_back(id);
    }
    data.newObjects.push_back(first);
  }
  if (made.empty()) return refused(texts::operationNoOutlines);
  // This runs for all objects while each still has its outline; they lose it only in the loop
  // below.
  for (const NodeId id : bare) leaveToClones(work.draft, id, {.outline = true}, bare);
  for (const NodeId id : bare)
    work.draft.change(id, [](Node& changed) { changed.outline = nullptr; });
  work.result = std::move(made);
  return {};
}

Result cutCorners(Work& work, IDrawFilletScallopChamferData& data) {
  using Kind = IDrawFilletScallopChamferData::Kind;
  const auto cut = [&](Path& path) {
    switch (data.kind) {
      case Kind::fillet:
        return geometry::fillet(path, data.radius, data.crossesSmooth);
      case Kind::scallop:
        return geometry::scallop(path, data.radius, data.crossesSmooth);
      case Kind::chamfer:
        return geometry::chamfer(path, data.distance1, data.distance2, data.crossesSmooth);
    }
    return false;
  };
  const auto change = [&](const Node& object, Path& path) {
    const bool isDrawnFreely =
        object.pathType == PathType::curve || object.pathType == PathType::bitmap;
    if (data.isNodeEdit && !isDrawnFreely) return false;
    // Sizes are measured on the page and not in the object's own coordinates. In an object that is
    // scaled to double size, a radius of 1000 cuts 500 units off its own path and shows as 1000.
    Matrix toGround = data.isNodeEdit ? ownOutlineOf(object).toPage : object.transformation;
    if (data.planeInUse) {
      const CDrawingProfile& profile = work.version().data().drawingProfile;
      std::optional<Matrix> plane = ownPlaneOf(object, profile);
      // Of free lines only the body tells where its face lies.
      if (!plane)
        plane = profile.matrixOf(planeOfAll(work.version(), {object.id}, *data.planeInUse));
      // With a plane in use the path is also laid flat on it, so that corners are cut as they lie
      // on the face, not as they appear tilted on the page. The object's own plane comes before
      // the one in use.
      toGround = then(toGround, plane->inverted());
    }
    // The way back after cutting needs the inverse, so an object squashed to a line is left alone.
    if (!toGround.isInvertible()) return false;
    // Without node editing all nodes take part, so they are enabled for the cut and disabled again
    // before the path is stored. With it, the marks that came with the path decide.
    if (!data.isNodeEdit) enableAll(path);
    path.transform(toGround);
    if (!cut(path)) return false;
    path.transform(toGround.inverted());
    if (!data.isNodeEdit) enableAll(path, false);
    return true;
  };
  return changePaths(work, texts::operationNoCorners, change, data.isNodeEdit);
}

Result editCurve(Work& work, IDrawCurveEditData& data) {
  if (!data.path || !data.path->isWellFormed()) return refused(texts::operationDamagedCurve);
  if (work.nodes.size() != 1 || work.node(work.nodes[0]).treeNodeType != TreeNodeType::object) {
    return refused(texts::operationOneCurve);
  }
  if (data.plane) work.draft.moveOn(*data.plane);
  // A path that has more subpaths than before counts as cut, even if the caller didn't say so: one
  // line that comes back as two was broken somewhere.
  const auto& before = work.node(work.nodes[0]).path;
  // Who breaks a line moves none of its nodes.
  const bool isCut =
      data.isCut || (before && subpathsOf(*data.path).size() > subpathsOf(*before).size());
  // The order of these cases counts: an empty path removes the object whatever the flags say, and
  // a source path stays one even if it was cut.
  if (data.path->isEmpty()) {
    work.draft.remove(work.nodes[0]);
  } else if (data.isSource) {
    setOwnOutline(work.draft, work.nodes[0], data.path);
  } else if (isCut) {
    setCutPath(work.draft, work.nodes[0], *data.path);
  } else {
    setPath(work.draft, work.nodes[0], *data.path);
  }
  // Who moves its nodes may draw the side of a body with them.
  const Node* const edited = work.draft.find(work.nodes[0]);
  // The object is looked up again, as it may have been removed above. A cut leaves the remaining
  // lines where they were, so the plane still holds for them.
  if (!data.isCut && edited && edited->pathType == PathType::curve && edited->details &&
      edited->details->plane)
    work.draft.changeDetails(edited->id, [](Details& details) { details.plane.reset(); });
  return {};
}

Result closeCurves(Work& work) {
  return changePaths(work, texts::operationNoOpenCurve, [](const Node&, Path& path) {
    Path closed = eachSubpath(path, [](Path& part) {
      // A single line can't surround anything.
      if (part.points.size() > 2) part.close();
    });
    // The old path comes back from the exchange and is compared with the new one. If all subpaths
    // were closed already, or too short, they are equal and the object doesn't count as changed.
    return std::exchange(path, std::move(closed)) != path;
  });
}

Result openCurves(Work& work) {
  return changePaths(work, texts::operationNoClosedCurve, [](const Node&, Path& path) {
    Path opened = eachSubpath(path, [](Path& part) {
      // Both ends lose the closing mark. They become cusps, since no line runs on through them
      // that they could be smooth with.
      for (geometry::NodeType* end : {&part.types.front(), &part.types.back()}) {
        end->setClosed(false);
        end->setJoint(geometry::Joint::cusp);
      }
    });
    return std::exchange(path, std::move(opened)) != path;
  });
}

}  // namespace document::operations
