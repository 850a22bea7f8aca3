/*
 * Gathers what the rest of the program wants to know of a selection into one Facts record, in a
 * single pass over the selected nodes. `scan` feeds each node to a Scan, which notes its kind,
 * place and locks, then goes down through groups to the objects whose fill and outline count.
 * Effect groups are judged by the objects they are made from instead of by their members. `finish`
 * must follow the last node, and `isLocked` is summed up after that. `kindOf` stands by itself and
 * sorts a single node.
 */
#include "module/selection/SelectionFacts.h"

#include <set>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/shapes/PagePaths.h"
#include "fills/FountainArrow.h"
#include "fills/Relaying.h"
#include "module/docview/GuidelineCommands.h"
#include "module/selection/NodeTests.h"
#include "raster/Image.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;

namespace selection {

namespace {

// Serves one pass: the counters and `last_` carry over from node to node. It keeps references to
// the version and the selection, so both must outlive it.
class Scan {
 public:
  Scan(const document::Version& version, const document::Selection& selection)
      : version_(version), selection_(selection) {}

  void add(const Node& node) {
    addKind(node);
    addPlace(node);
    note(facts.pathTypes, node.pathType);
    // One whose group is locked can't be changed either, and not be unlocked by itself.
    if (node.flags.isLockedItself && !node.flags.isLockedByProgram) {
      ++facts.locked;
    } else if (!isFree(version_, node, document::toChange)) {
      // Takes what may not be changed for another reason than a plain lock of its own. An object
      // is counted in one of the two counters at most, and `scan` adds them up.
      ++facts.internallyLocked;
    }
    note(node.treeNodeType == TreeNodeType::symbolInstance ? Trait::symbol : Trait::noSymbol);
    note(Trait::unknown, isUnknown(node));
    facts.framedTexts += node.pathType == PathType::paragraphText;

    // The calls below raise the counter for each object with a path, at any depth. If it stands at
    // 2 before and after, this node brought none and is noted as not shapeable.
    const std::size_t shapeableBefore = facts.shapeable;
    if (node.treeNodeType == TreeNodeType::object) {
      addObject(node);
      note(Trait::container, !node.children.isEmpty());
    } else {
      addGroup(node);
    }
    note(Trait::notShapeable, facts.shapeable == shapeableBefore);
    if (node.details) addDetails(node);
    // Traits are set and not cleared again, so once one object has failed the test the others
    // needn't take it.
    if (!facts.has(Trait::notPlainEditable)) {
      note(Trait::notPlainEditable, !isPlainEditableObject(version_, node));
    }
  }

  /// Pictures have no look that could differ from that of others.
  void finish() {
    // Needed when nothing but pictures was found: the fill and outline would otherwise stay
    // unknown. If any other object gave a look, the pictures are left out of the comparison.
    if (hasPictures_ && !facts.fill.isKnown) addLook(nullptr, nullptr, {});
  }

  Facts facts;

 private:
  void note(Trait trait, bool holds = true) {
    if (holds) facts.traits.set(std::size_t(trait));
  }
  /// A file of a newer version may have any number.
  static void note(Facts::PathTypes& types, PathType type) {
    // Numbers beyond the end share the last place, which keeps the index in range.
    types.set(std::min(std::size_t(type), types.size() - 1));
  }

  void addKind(const Node& node) {
    const Kind kind = kindOf(node);
    // `kind` becomes `several` with the second object, `kindOfAll` when the kinds differ. Two
    // rectangles give `several` and `rectangle`; a rectangle and an ellipse give `several` for
    // both.
    if (++facts.count == 1) {
      facts.kind = facts.kindOfAll = kind;
    } else {
      facts.kind = Kind::several;
      if (facts.kindOfAll != kind) facts.kindOfAll = Kind::several;
    }
  }

  /// Objects that are selected together mostly have one parent, and are turned alike.
  void addPlace(const Node& node) {
    // What other frames show stays where it is.
    const bool isSeen = !version_.data().timeLineEnds || !seenNow(version_, {node.id}).empty();
    const bool isAlone = selection_.size() == 1;
    if (isSeen)
      facts.box.include(isAlone ? boxAlone(version_, node) : boxBesideOthers(version_, node));
    // The same parent means the same layer, so the search for the layer is skipped for neighbours
    // in one group.
    if (!last_ || node.parent != last_->parent) {
      const Node* layer = version_.layerOf(node);
      facts.layer.add(layer ? layer->id : document::noNode);
    }
    const Matrix& now = node.transformation;
    const auto isTurnedLike = [&now](const Matrix& other) {
      return now.mapVector({1, 0}) == other.mapVector({1, 0}) &&
             now.mapVector({0, 1}) == other.mapVector({0, 1});
    };
    const auto guideOf = [](const Node& node) {
      const auto* const recipe = node.details ? node.details->recipe.get() : nullptr;
      return recipe ? recipe->as<document::GuidelineRecipe>() : nullptr;
    };
    const auto* const guide = guideOf(node);
    // Saves working out an angle that can't change the result: either the angles differ already,
    // or this node is turned like the one before. Guidelines are left out of the shortcut because
    // their angle comes from their recipe and not from the transformation.
    const bool isKnown = facts.angle.differs || (!guide && last_ && !guideOf(*last_) &&
                                                 isTurnedLike(last_->transformation));
    if (!isKnown) {
      facts.angle.add(guide ? toDegrees(directionOf(*guide)) : document::turnOf(now));
    }
    // Stays last, since both the layer and the angle above are compared with the previous node.
    last_ = &node;
  }

  void addGroup(const Node& group) {
    note(Trait::group, group.treeNodeType == TreeNodeType::group);
    note(Trait::linkGroup, group.treeNodeType == TreeNodeType::linkGroup);
    note(Trait::ungroupableGroup,
         isFree(version_, group, document::toChange) && document::isUngroupable(version_, group));
    if (!document::isEffectGroup(group)) return addMembers(group);
    noteMembers(group);
    // Its look and its shape are those of what it is made from.
    for (const document::NodeId id :
         nodesMeant(version_, {group.id}, {}, document::Partners::controls)) {
      // Controls that are selected themselves get their own turn in `scan`, and the set keeps one
      // that two selected effects share from being counted twice.
      if (!selection_.contains(id) && controls_.insert(id).second) addWhole(*version_.find(id));
    }
  }

  // Records path types at every depth but no looks or counts, which for an effect group come from
  // its controls.
  void noteMembers(const Node& group) {
    version_.forEachChild(group, [&](const Node& member) {
      note(facts.pathTypesInGroups, member.pathType);
      noteMembers(member);
    });
  }

  void addMembers(const Node& group) {
    // The outline of a dimension is that of its line with the arrowheads, which is the second.
    int place = 0;
    version_.forEachChild(group, [&](const Node& member) {
      note(facts.pathTypesInGroups, member.pathType);
      // `place` goes up for dimensions alone, as the test stops early for other groups. Of three
      // members just the second goes on to `addWhole`, though the path types of all three are
      // noted.
      if (group.pathType == PathType::dimension && ++place != 2) return;
      addWhole(member);
    });
  }

  void addWhole(const Node& node) {
    node.treeNodeType == TreeNodeType::object ? addObject(node) : addMembers(node);
  }

  void addObject(const Node& node) {
    // The first object reached becomes the source, which may be one deep inside a group.
    if (facts.objects++ == 0) facts.source = node.id;
    facts.shapeable += document::hasPath(node);
    // Relies on `isText` holding just for nodes that have details; the story itself may be null,
    // and the loop below then doesn't run.
    const text::Story* const story = document::isText(node) ? node.details->story.get() : nullptr;
    bool hasLetters = false;
    for (int i = 0; story && i < story->paragraphCount(); ++i) {
      for (const text::Run& run : story->paragraph(i).runs) {
        hasLetters = true;
        // Those without a look of their own show the object's.
        addLook(run.format->fill ? run.format->fill : node.fill,
                run.format->outline ? run.format->outline : node.outline, node.transformation);
      }
    }
    // The runs have given their looks already. Text without any run goes on and counts with the
    // look of the object.
    if (hasLetters) return;
    if (showsOutline(node))
      addLook(node.fill, node.outline, node.transformation);
    else
      hasPictures_ = true;
  }

  void addLook(const fills::FillPtr& ownFill, const fills::OutlinePtr& ownOutline,
               const Matrix& toPage) {
    static const auto noFill = std::make_shared<const fills::Fill>();
    static const auto noOutline = std::make_shared<const fills::Outline>(fills::Outline::none());
    // Looks are compared as they appear on the page, so objects with different transformations
    // have to be brought to the same terms first.
    const fills::FillPtr fill = ownFill ? fills::fillOnPage(ownFill, toPage) : noFill;
    // Nobody sees how wide a line would be that is not there.
    const bool isOutlined = ownOutline && !ownOutline->isNone();
    const fills::OutlinePtr outline = isOutlined ? fills::penOnPage(ownOutline, toPage) : noOutline;
    facts.fill.add(fill);
    facts.outline.add(outline);
    // What some have not is told of one that has it.
    if (facts.fill.value->isNone()) facts.fill.value = fill;
    if (facts.outline.value->isNone()) facts.outline.value = outline;
    if (!facts.has(Trait::filled)) note(Trait::filled, !fill->isNone());
    note(outline->isNone() ? Trait::unoutlined : Trait::outlined);
  }

  void addDetails(const Node& node) {
    const document::Details& details = *node.details;
    note(Trait::lens, details.lens != nullptr);
    note(Trait::fittedText, isFittedText(node));
    if (details.image) {
      note(Trait::maskedBitmap, details.image->alpha() != nullptr);
      note(Trait::croppableBitmap, isCroppable(node));
      note(Trait::linkedBitmap, document::isLinkedPicture(node));
      note(Trait::ownBitmap, document::hasOwnPixels(node));
    }
    // The traits below all concern links to other objects, so a node without links is spared the
    // searches.
    if (details.links.isEmpty()) return;
    const bool isControlLink = isControl(version_, node) || isCloneMaster(version_, node);
    note(Trait::controlLink, isControlLink);
    note(Trait::controlLinkArtisticText, isControlLink && node.pathType == PathType::artisticText);
    note(Trait::clone, isClone(node));
    note(Trait::tiedConnector, isTiedConnector(node));
    note(Trait::dimensionConnected, isConnectedToDimension(version_, node));
  }

  const document::Version& version_;
  const document::Selection& selection_;
  /// What selected effects are made from, and is not selected itself.
  std::set<document::NodeId> controls_;
  const Node* last_ = nullptr;
  bool hasPictures_ = false;
};

}  // namespace

// The type of tree node goes first, so a group or symbol is told as such whatever its path type.
// Link groups aren't caught there and get their kind from the path type, as a blend does.
Kind kindOf(const Node& node) {
  if (node.treeNodeType == TreeNodeType::group) return Kind::group;
  if (node.treeNodeType == TreeNodeType::symbolInstance) return Kind::symbol;
  switch (node.pathType) {
    case PathType::rectangle:
      return Kind::rectangle;
    case PathType::ellipse:
      return Kind::ellipse;
    case PathType::curve:
    case PathType::liveShape:
    case PathType::mesh:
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
    case PathType::dropShadow:
      return Kind::shadow;
    case PathType::artisticMedia:
      return Kind::brushStroke;
    case PathType::dimension: {
      using Measure = document::DimensionRecipe;
      // May be null; a dimension without this recipe is told as a plain dimension.
      const Measure* measure = recipeOf<Measure>(&node);
      return measure && measure->kind == Measure::Kind::leader ? Kind::callout : Kind::dimension;
    }
    default:
      return Kind::other;
  }
}

// Ids that the version doesn't have are skipped, so `count` can be lower than the size of the
// selection.
Facts scan(const document::Version& version, const document::Selection& selection) {
  Scan scan(version, selection);
  for (const document::NodeId id : selection.ids()) {
    const Node* const node = version.find(id);
    if (!node) continue;
    scan.add(*node);
    // Adds one for an effect group if at least one of its controls is selected too. A curve
    // selected together with the blend made from it gives 1, the blend alone 0.
    scan.facts.effectsOfOthers +=
        document::isEffectGroup(*node) &&
        std::ranges::any_of(document::controlsOf(*node),
                            [&](document::NodeId control) { return selection.contains(control); });
  }
  scan.finish();
  scan.facts.isLocked = scan.facts.locked + scan.facts.internallyLocked > 0;
  // `facts` is a member and not a local variable, so without the move it would be copied.
  return std::move(scan.facts);
}

}  // namespace selection
