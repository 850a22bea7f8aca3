/*
 * Answers whether commands can be applied to the selection, by combining the facts that
 * WSelectionInfo keeps, the statistics of the drawing, the open containers and the tool in use.
 * The functions read the document and change nothing in it. Broader answers build on narrower
 * ones: canTransform comes first in several tests for conversion and copying, and hasText in those
 * for texts. Commands that need a further object to click go through isOtherAtHand, which looks
 * through the holders being edited for an unselected object that passes a given test.
 */
#include "module/selection/SelectionQuestions.h"

#include <algorithm>

#include "application/Desktop.h"
#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Bending.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WDrawingInfo.h"
#include "module/selection/NodeTests.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

using document::Node;
using document::PathType;
using document::Version;

namespace selection {

namespace {

/// Whether there is an object to click that is not selected, and passes a test.
template <class Test>
bool isOtherAtHand(const WVGDoc& document, Test&& test) {
  const Version& version = document.version();
  // The objects directly in the holders are looked at, not the members of groups; a test that
  // cares for members has to go down by itself, as isSeenThrough does.
  return std::ranges::any_of(editedHolders(version), [&](const Node* holder) {
    bool isFound = false;
    holder->children.tree().forEach([&](const document::Child& child) {
      // Each child overwrites isFound, so the walk must stop at the first match, or a later child
      // would undo it. The callback returns false to stop.
      isFound = !document.selection().contains(child.id) && test(*version.find(child.id));
      return !isFound;
    });
    return isFound;
  });
}

bool isNoGuideline(const Node& node) {
  return node.pathType != PathType::guideline;
}

/// How many containers lie one inside the other in a node, itself included.
std::size_t depthOfContainers(const Version& version, const Node& node) {
  // Branches do not add up, the deepest one counts: a group with two containers side by side, each
  // holding plain shapes, gives max(1, 1) + 0 = 1. A plain shape gives 0.
  std::size_t deepest = 0;
  version.forEachChild(node, [&](const Node& child) {
    deepest = std::max(deepest, depthOfContainers(version, child));
  });
  return deepest + (document::contentsOf(version, node) ? 1 : 0);
}

bool isPath(const Node& node) {
  return node.pathType == PathType::rectangle || node.pathType == PathType::ellipse ||
         node.pathType == PathType::curve || node.pathType == PathType::polygon ||
         node.pathType == PathType::connector;
}

// The order of the arguments matters: the text comes first, and CanFitTextToPath tries both
// orders. Artistic text runs along anything that isPath accepts, unless it is a clone or has no
// letters. Paragraph text needs a curve, and one that can't hold text itself.
bool canRunAlong(const WVGDoc& document, const Node& text, const Node& path) {
  const WNodeHandle handle = document.handle(text);
  if (text.pathType == PathType::artisticText) {
    return isPath(path) && !isClone(text) && countOfLetters(handle) > 0;
  }
  return text.pathType == PathType::paragraphText && path.pathType == PathType::curve &&
         !isWebText(handle) && !canHoldText(document.handle(path));
}

/// Whether all that a connector is tied to is selected with it.
bool areTiesSelected(const WVGDoc& document, const Node& node) {
  return !isTiedConnector(node) ||
         std::ranges::all_of(node.details->links.to, [&](const document::Link& link) {
           // Ends that are tied to nothing and links to a master need no partner in the selection.
           return link.node == document::noNode || link.role == document::LinkRole::master ||
                  document.selection().contains(link.node);
         });
}

}  // namespace

// Guidelines are among the counted objects, so a drawing with 3 guidelines and nothing else has 3
// > 3, which is false.
bool drawingHasObjects(const WVGDoc& document) {
  const WDrawingInfo& counts = document.GetDrawingStatistics();
  return counts.objects > counts.guidelines;
}

bool drawingHasLockedObjects(const WVGDoc& document) {
  return document.GetDrawingStatistics().lockedObjects > 0;
}

bool drawingHasText(const WVGDoc& document) {
  const WDrawingInfo& counts = document.GetDrawingStatistics();
  return counts.texts + counts.textsInSymbols > 0;
}

bool CanPagesDiffer(const WVGDoc& document) {
  return areSheetsWhole(document.version().preferences());
}

bool canTransform(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.GetNumSelected() > 0 && !info.HasGuideline() && !info.HasForeignObject() &&
         !info.IsDimensionTextSelected();
}

// Guidelines pass here, though canTransform refuses them. In return, the node tool, the envelope
// tool and text editing rule out typed values.
bool canTransformByValue(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.HasSelection() && !info.IsEditingText() && !isToolInUse(cmd::nodeTool) &&
         !isToolInUse(cmd::envelopeTool) && !info.HasForeignObject() &&
         !info.IsDimensionTextSelected() && !info.IsSnapConnectLinkSelected();
}

bool CanUnlock(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.CanUnlockSomeSelected() || info.AreAllLocked();
}

bool isOnPrintableLayer(const WVGDoc& document) {
  // Takes the layer of the first object, also when the others lie on different layers.
  const Node* layer = document.version().find(document.GetSelectionInfo().facts().layer.value);
  return layer && layer->flags.isPrintableItself;
}

// The first condition holds for all commands. After it, the command decides how many objects are
// needed: one for welding to a clicked object, two or a further object at hand for intersecting
// and trimming a clicked one, and two for the rest.
bool CanShapeSelection(const WVGDoc& document, UINT command) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const Facts& facts = info.facts();
  if (facts.shapeable == 0 || facts.isLocked || info.HasForeignObject() || info.IsEditingText()) {
    return false;
  }
  // A curve that crosses itself can be welded with itself.
  if (command == cmd::weldToClickedObject) return true;
  // One of the selected objects can be clicked too.
  if (command == cmd::intersectWithClickedObject || command == cmd::trimClickedObject) {
    // With two shapeable objects one of them can be the target, so the drawing is searched just
    // when there is a single one.
    return facts.shapeable > 1 || isOtherAtHand(document, isNoGuideline);
  }
  // Among the selected objects themselves, one that can't be shaped is enough to refuse the
  // command.
  return !facts.has(Trait::notShapeable) && facts.shapeable > 1;
}

bool CanConvertOutlineToObject(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return canTransform(document) && !info.HasArtisticOrParagraphText() &&
         !info.HasInternetObject() &&
         !info.facts().has(PathType::bitmap, PathType::embedded, PathType::connector,
                           PathType::object3D, Trait::group, Trait::linkGroup, Trait::controlLink,
                           Trait::dimensionConnected, Trait::unoutlined);
}

bool CanConvertToBitmap(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return canTransform(document) && !info.AreContentsSelected() && !info.HasInternetObject() &&
         !info.IsDimensionTextSelected() &&
         (!info.HasConnectorLinkGroup() || all(document, [&](const Version&, const Node& node) {
           return areTiesSelected(document, node);
         }));
}

bool CanMakeSymbolOfObject(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return canTransform(document) && info.single() &&
         !info.facts().has(Trait::group, PathType::bitmap, PathType::paragraphText,
                           PathType::formObject, PathType::embedded);
}

bool CanPlaceInside(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  if (!info.HasValidContainerContents()) return false;
  const std::size_t open = document.version().data().openContainers.size();
  if (open >= document::mostOpenContainers) return false;
  const bool isTooDeep =
      info.facts().has(Trait::container, Trait::group) &&
      any(document, [open](const Version& version, const Node& node) {
        // Placing inside adds a level of its own, so the sum has to stay below the limit. With 2
        // open containers and a depth of 1 the sum is 3, which a limit of 4 allows and a limit of
        // 3 refuses.
        return open + depthOfContainers(version, node) >= document::mostOpenContainers;
      });
  return !isTooDeep && isOtherAtHand(document, isNoGuideline);
}

// Everything else in the selection must be made from the container that is found, so a container
// beside an unrelated object gives null. So do two containers, and more than four selected
// objects.
const Node* selectedContainer(const WVGDoc& document) {
  const Version& version = document.version();
  constexpr std::size_t most = 4;
  const std::vector<document::NodeId> selected = seenNow(version, document.selection().ids());
  if (selected.size() > most) return nullptr;
  const Node* container = nullptr;
  for (const document::NodeId id : selected) {
    const Node& node = *version.find(id);
    if (!contentsOf(version, node)) continue;
    // Rollovers have states, and commands of their own.
    if (document::shownStateOf(node) != document::MouseState::none) return nullptr;
    // The exchange returns the container found before, so it is null for the first one and ends
    // the search at the second.
    if (std::exchange(container, &node)) return nullptr;
  }
  // When nothing is selected this is true for want of objects to test, and the result is still
  // null because container was never set.
  const bool isAlone = std::ranges::all_of(selected, [&](document::NodeId id) {
    return container && (id == container->id ||
                         std::ranges::count(controlsOf(*version.find(id)), container->id) > 0);
  });
  return isAlone ? container : nullptr;
}

// Editing opens one more container, so there must be room for it below the limit.
bool CanEditContents(const WVGDoc& document) {
  return selectedContainer(document) &&
         document.version().data().openContainers.size() < document::mostOpenContainers;
}

// First gathers the effects of this kind that the selected objects already have, refusing if one
// of them rules out the change. Then it looks for an unselected object with an effect that is not
// among these.
bool CanCopyEffect(const WVGDoc& document, PathType kind, bool isClone) {
  if (!canTransform(document)) return false;
  const Version& version = document.version();
  std::vector<document::NodeId> own;
  for (const document::NodeId id : document.selection().ids()) {
    const Node* group = version.find(effectFor(version, *version.find(id), kind));
    if (!group) continue;
    // For a clone, an effect of the selection that has clones itself is refused. For a plain copy,
    // one that follows a master is.
    if (isClone ? !clonesOf(version, *group).empty() : masterOf(*group) != document::noNode) {
      return false;
    }
    own.push_back(group->id);
  }
  // Blends take two objects: only one that is there can look like another.
  if (kind == PathType::blend && own.empty()) return false;
  return isOtherAtHand(document, [&](const Node& node) {
    const document::NodeId group = effectFor(version, node, kind);
    // Parts of the selection's own effects may be unselected. Without the count they would be
    // offered, and the effect would be copied from itself.
    return group != document::noNode && std::ranges::count(own, group) == 0;
  });
}

bool CanCopyBend(const WVGDoc& document, document::EffectKind kind) {
  return canTransform(document) && isOtherAtHand(document, [&](const Node& node) {
           return isBentBy(document.version(), node, kind);
         });
}

// A lens or transparency anywhere below is enough, so a group counts when one of its members has
// it. The search goes down one branch at a time and stops at the first find.
bool isSeenThrough(const Version& version, const Node& node) {
  if (node.details && (node.details->lens || node.details->transparency)) return true;
  bool isFound = false;
  node.children.tree().forEach([&](const document::Child& child) {
    isFound = isSeenThrough(version, *version.find(child.id));
    return !isFound;
  });
  return isFound;
}

bool CanCopyLens(const WVGDoc& document) {
  return canTransform(document) && isOtherAtHand(document, [&](const Node& node) {
           return isSeenThrough(document.version(), node);
         });
}

bool CanCopyContents(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Just the first object is asked whether it can hold something.
  return info.HasValidContainerContents() && document::canHoldObjects(*info.first()) &&
         isOtherAtHand(document, [&](const Node& node) {
           return document::contentsOf(document.version(), node) != nullptr;
         });
}

bool hasText(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const Facts& facts = info.facts();
  // Texts in groups are not covered by HasArtisticOrParagraphText and need the facts about groups.
  return info.IsEditingText() ||
         (info.GetNumSelected() > 0 &&
          (info.HasArtisticOrParagraphText() || facts.hasInGroup(PathType::artisticText) ||
           facts.hasInGroup(PathType::paragraphText)));
}

// False in a single case: a paragraph text is being edited and IsTextStreamBeingEdited says no.
// When nothing is being edited it is true, whatever is selected.
bool CanEditParagraphTextNow(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return !info.IsEditingText() || info.GetPrimaryPathType() != PathType::paragraphText ||
         info.IsTextStreamBeingEdited();
}

bool CanStraightenText(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return hasText(document) &&
         (!info.HasFittedText() || any(document, [](const Version&, const Node& node) {
           return document::isText(node) && !isFittedText(node);
         }));
}

bool CanConvertText(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  if (info.GetNumSelected() != 1 || !info.single() || !info.HasArtisticOrParagraphText() ||
      info.IsEditingText() || info.IsDimensionTextSelected() ||
      info.facts().has(Trait::controlLink, Trait::fittedText, Trait::clone)) {
    return false;
  }
  const WNodeHandle text = info.GetFirstSelected();
  // A text that runs through several frames has different first and last ones and is refused, as
  // are an empty text and one that does not fit its frame.
  return firstFrameOf(text) == lastFrameOf(text) && countOfLetters(text) > 0 &&
         fitsItsFrame(text) && !isWebText(text);
}

// With two objects, one must be able to run along the other, in either order. A single path is
// enough by itself, and a single text needs something else to click that is not a guideline.
bool CanFitTextToPath(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  if (info.facts().isLocked || info.facts().count == 0 || info.facts().count > 2 ||
      info.IsDimensionTextSelected()) {
    return false;
  }
  const Node& first = *info.first();
  if (const Node* second = info.second()) {
    return canRunAlong(document, first, *second) || canRunAlong(document, *second, first);
  }
  if (isPath(first)) return true;
  const WNodeHandle text = info.GetFirstSelected();
  // What that other object is stays untested here: whether the text can run along it is not asked.
  return document::isText(first) && isOtherAtHand(document, isNoGuideline) &&
         (info.HasArtisticText() ? countOfLetters(text) > 0 : !isWebText(text));
}

bool CanSetSpacing(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Tested first, so a mixture of both kinds of text is refused even while the text tool is in
  // use.
  if (info.HasArtisticText() && info.HasParagraphText()) return false;
  return hasText(document) || isToolInUse(cmd::textTool);
}

bool CanSetParagraphSpacing(const WVGDoc& document) {
  return CanSetSpacing(document) &&
         document.GetSelectionInfo().GetPrimaryPathType() != PathType::artisticText;
}

}  // namespace selection
