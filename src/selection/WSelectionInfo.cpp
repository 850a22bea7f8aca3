/*
 * Answers what is selected by scanning the selection on first demand and keeping the result until
 * an event makes it stale. The methods combine these facts about the whole selection with tests on
 * its first, second or single node. Centre, property records and shaping answers are kept apart
 * from the facts, since they can go stale while the facts still hold. The subscriptions made in
 * the constructor drop whichever of these an event touches, and the next question fills them
 * again.
 */
#include "module/selection/WSelectionInfo.h"

#include <algorithm>

#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/Bending.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/distortion/Distortion.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CommandGates.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionQuestions.h"

using document::Node;
using document::PathType;

// Each event drops as much as it can spoil: a change of the drawing or selection everything, moved
// handles the records, and a change in the edited text everything but the facts. The subscriptions
// are declared after the caches, so they are destroyed first and their callbacks never meet a
// destroyed cache.
WSelectionInfo::WSelectionInfo(WVGDoc& document)
    : document_(document),
      key_(document.key()),
      documentChanged_(document.changed.listen([this](const auto&) { Invalidate(); })),
      selectionChanged_(document.selectionChanged.listen([this] {
        // The message text is cleared for a new selection alone; a change of the drawing leaves it
        // standing.
        Invalidate();
        StatusClearMessageText();
      })),
      centreMoved_(document.handlesChanged.listen([this] { records_.reset(); })),
      caretMoved_(onscreenTextChanged().listen([this] { forgetAnswers(); })) {}

WSelectionInfo::~WSelectionInfo() = default;

// Const because it touches nothing but mutable caches. The next call of facts() scans again and
// draws a new number, so a changed serial tells a caller that his copy is old.
void WSelectionInfo::Invalidate() const {
  facts_.reset();
  forgetAnswers();
  StatusClearSelectionInfo();
}

// The facts stay, and with them the serial: moving the caret does not make the selection look like
// a new one.
void WSelectionInfo::forgetAnswers() const {
  ownCentre_.reset();
  records_.reset();
  shapings_.clear();
}

const WSelectionInfo::Facts& WSelectionInfo::facts() const {
  // Counted for all drawings together, so that a number names the drawing too.
  static std::uint64_t lastNumber = 0;
  if (!facts_) {
    facts_ = selection::scan(version(), document_.selection());
    // Example: drawing A is scanned and gets 1, drawing B gets 2, and A gets 3 after a change. 0
    // is not given out at the start.
    facts_->number = ++lastNumber;
  }
  return *facts_;
}

const document::Version& WSelectionInfo::version() const {
  return document_.version();
}

WNodeHandle WSelectionInfo::handleOf(const Node* node) const {
  return node ? document_.handle(*node) : WNodeHandle();
}

std::size_t WSelectionInfo::GetNumSelected() const {
  // The numbers are unsigned, so no object may be counted under both kinds of lock. Five objects,
  // one locked and one internally locked, give 3.
  return facts().count - facts().locked - facts().internallyLocked;
}

const Node* WSelectionInfo::first() const {
  return version().find(document_.selection().first());
}

const Node* WSelectionInfo::second() const {
  const document::Selection& chain = document_.selection();
  return version().find(chain.next(chain.first()));
}

const Node* WSelectionInfo::single() const {
  // Locked objects count here, unlike in GetNumSelected(): one free and one locked object give no
  // single node.
  return document_.selection().size() == 1 ? first() : nullptr;
}

bool WSelectionInfo::isFirst(PathType type) const {
  // A count above zero proves that the selection is not empty, which is what allows first() to be
  // dereferenced. The first may itself be locked while another is free.
  return GetNumSelected() > 0 && first()->pathType == type;
}

PathType WSelectionInfo::GetPrimaryPathType() const {
  if (const OnscreenText* text = OnscreenText::of(document_)) return text->frame().GetPathType();
  return GetNumSelected() > 0 ? first()->pathType : PathType::none;
}

PathType WSelectionInfo::GetSecondPathType() const {
  // With two selected and one of them locked the answer is none, although second() still finds a
  // node.
  return GetNumSelected() > 1 ? second()->pathType : PathType::none;
}

Point WSelectionInfo::GetSelectionCentre() const {
  const Node* node = single();
  const Node* const blend = version().find(GetEffect(PathType::blend).follower.GetStaticID());
  // A blend stands in for whichever of its objects is selected, unless its steps are key frames.
  if (blend && !isKeyFrameBlend(version(), *blend)) node = blend;
  // The outer optional tells that the question was asked, the inner one whether there is a centre
  // of its own. An object without one is therefore not asked again.
  if (!ownCentre_) ownCentre_ = node ? ownCentreOf(version(), *node) : std::nullopt;
  if (*ownCentre_) return **ownCentre_;
  // Read from the document at each call and not kept, so a moved centre shows at once.
  if (!node && document_.selectionCentre()) return rounded(*document_.selectionCentre());
  return facts().box.isEmpty() ? Point() : rounded(facts().box.centre());
}

bool WSelectionInfo::DocumentHasPrintableContent() const {
  return selection::hasPrintableContent(version());
}

bool WSelectionInfo::IsEditingText() const {
  return OnscreenText::of(document_) != nullptr;
}

bool WSelectionInfo::IsTextStreamBeingEdited() const {
  const OnscreenText* text = OnscreenText::of(document_);
  // The text must be there before its stream is asked.
  return text && text->isThere() && text->stream().HasSelection();
}

bool WSelectionInfo::IsEditingContainerContents() const {
  // Depth 0 already counts as inside; a negative one means that no container is being edited.
  return depthInContainers(document_) >= 0;
}

bool WSelectionInfo::isFirstBentBy(document::EffectKind kind) const {
  return first() && isBentBy(version(), *first(), kind);
}

WNodeHandle WSelectionInfo::firstBentBy(document::EffectKind kind) const {
  // Goes through the whole selection in its order and passes over ids that the version no longer
  // has, whereas isFirstBentBy() looks at one object.
  for (const document::NodeId id : document_.selection().ids()) {
    const document::Node* node = version().find(id);
    if (node && isBentBy(version(), *node, kind)) return document_.handle(id);
  }
  return {};
}

bool WSelectionInfo::canClear(document::EffectKind kind) const {
  return firstBentBy(kind) && !HasInternetObject() && !HasForeignObject();
}

int WSelectionInfo::GetDistortionType() const {
  const WNodeHandle node = GetFirstDistortedNode();
  // The node was found in this same version a moment ago, so the second lookup needs no test for
  // null.
  const auto distortion =
      node ? effects::distortionOf(version(), *version().find(node.GetStaticID())) : std::nullopt;
  return distortion ? int(distortion->kind) : 0;
}

bool WSelectionInfo::CanUseSymbolCommand() const {
  // Some types are asked for twice on purpose: has() tells of the selected objects themselves,
  // hasInGroup() of what lies within groups.
  return HasSelection() && !IsSingleObjectInGroup() && !HasBitmapInGroup() && !Has3DObjectDeep() &&
         !HasInternetObject() && !HasForeignObject() && !IsSymbolSelection() &&
         !facts().hasInGroup(PathType::mesh) &&
         !facts().has(PathType::bitmap, PathType::embedded, PathType::guideline,
                      PathType::connector, PathType::mesh, Trait::dimensionConnected,
                      Trait::fittedText);
}

bool WSelectionInfo::CanUseSymbolCommandOneDistortionType() const {
  if (!CanUseSymbolCommandWithDistortion()) return false;
  return std::ranges::all_of(document_.selection().ids(), [this](document::NodeId id) {
    const Node* node = version().find(id);
    const auto distortion = node ? effects::distortionOf(version(), *node) : std::nullopt;
    // Compared with the first distorted object, and undistorted ones pass: kinds 1, none, 1 are
    // accepted, while 1, none, 2 are not.
    return !distortion || int(distortion->kind) == GetDistortionType();
  });
}

bool WSelectionInfo::CanApplyEnvelope() const {
  if (!single()) return false;
  // A group is judged by the objects it stands for, and one that can bend is enough.
  const auto objects = objectsMeant(version(), {single()->id}, document::toChange);
  return std::ranges::any_of(
      objects, [&](document::NodeId id) { return document::canBend(*version().find(id)); });
}

bool WSelectionInfo::IsEditingSymbol() const {
  // The last entry is the innermost. A symbol further out does not count once another container is
  // open within it.
  const auto& open = version().data().openContainers;
  const document::Node* innermost = open.empty() ? nullptr : version().find(open.back());
  return innermost && isOpenSymbol(version(), *innermost);
}

bool WSelectionInfo::IsEditingRollover() const {
  return document::openRollover(version()) != nullptr;
}

bool WSelectionInfo::AreContentsSelected() const {
  return first() && selection::isInClosedContainer(version(), *first());
}

bool WSelectionInfo::IsSingleObjectInGroup() const {
  return single() && selection::isInGroup(version(), *single());
}

bool WSelectionInfo::IsSingleGroupedObjectDeleteable() const {
  // The test for being in a group comes first, as the parent is dereferenced after it.
  return HasSelection() && IsSingleObjectInGroup() &&
         version().parent(*first())->treeNodeType == document::TreeNodeType::group;
}

bool WSelectionInfo::CanLockSomeSelected() const {
  return GetNumSelected() > 0 && !IsDimensionTextSelected();
}

bool WSelectionInfo::HasBitmapInGroup() const {
  // A drop shadow counts as a bitmap whether selected itself or within a group, but a bitmap
  // selected directly does not; callers ask for that separately.
  return facts().hasInGroup(PathType::bitmap) || facts().has(PathType::dropShadow) ||
         facts().hasInGroup(PathType::dropShadow);
}

bool WSelectionInfo::HasInternetObject() const {
  return facts().has(PathType::formObject, PathType::activeObject);
}

bool WSelectionInfo::HasUnknownObject() const {
  return facts().has(PathType::filterObject) || facts().hasInGroup(PathType::filterObject);
}

bool WSelectionInfo::IsFirstSelectedGroup() const {
  return GetNumSelected() > 0 && first()->treeNodeType == document::TreeNodeType::group;
}

bool WSelectionInfo::IsTextObjectNotEditable() const {
  return HasSelection() && (!document::isText(*first()) || selection::isClone(*first()));
}

bool WSelectionInfo::IsDimensionTextSelected() const {
  return first() && selection::isDimensionText(version(), *first());
}

bool WSelectionInfo::IsFittedTextSelected() const {
  return GetNumSelected() > 0 && selection::isFittedText(*first());
}

bool WSelectionInfo::IsSinglePlainObject() const {
  // Counts free objects, so a locked one selected beside it does not matter here, as it would for
  // single().
  return GetNumSelected() == 1 && !HasBitmapInGroup() && !HasForeignObject() &&
         !facts().has(PathType::bitmap, PathType::guideline, PathType::connector, PathType::mesh,
                      Trait::controlLink, Trait::linkGroup) &&
         !facts().hasInGroup(PathType::mesh);
}

bool WSelectionInfo::IsRolloverSelected() const {
  return GetNumSelected() > 0 && document::shownStateOf(*first()) != document::MouseState::none;
}

bool WSelectionInfo::IsInsideRollover() const {
  // The search starts at the container around the object, so a selected rollover is not inside
  // itself. It climbs through containers nested in a rollover and ends with null at the outermost.
  const Node* around = first() ? document::containerOf(version(), *first()) : nullptr;
  while (around && document::shownStateOf(*around) == document::MouseState::none)
    around = document::containerOf(version(), *around);
  return around != nullptr;
}

bool WSelectionInfo::IsRolloverWithoutActiveContent() const {
  if (!IsRolloverSelected()) return false;
  const Node* const shown =
      document::stateOf(version(), *first(), document::shownStateOf(*first()));
  // A state that is missing and one without children both count as nothing to see.
  return !shown || shown->children.isEmpty();
}

WNodeHandle WSelectionInfo::GetPasteInsideContainer() const {
  return handleOf(GetNumSelected() > 0 ? document::contentsOf(version(), *first()) : nullptr);
}

bool WSelectionInfo::HasValidContainerContents() const {
  return selection::canTransform(document_) && !HasInternetObject();
}

bool WSelectionInfo::CanExtractContainerContents() const {
  return HasValidContainerContents() && facts().has(Trait::container);
}

bool WSelectionInfo::IsValidForTransparency() const {
  return selection::canTransform(document_) && !HasOleObject() && !HasInternetObject();
}

bool WSelectionInfo::IsValidForInternetProperties() const {
  return HasSelection() && !IsEditingRollover() && !HasGuideline() && !HasNonTextInternetObject() &&
         !HasUnknownObject() && !IsRolloverWithoutActiveContent();
}

bool WSelectionInfo::CanShape(unsigned command) const {
  // One lookup both finds an old answer and makes room for a new one. The entry holds false until
  // the line below fills it, and the test must not lead to forgetAnswers(), which would clear the
  // map under this iterator.
  const auto [answer, isNew] = shapings_.try_emplace(command);
  if (isNew) answer->second = selection::CanShapeSelection(document_, command);
  return answer->second;
}

bool WSelectionInfo::IsCommandEnabled(unsigned command) const {
  return CmdUIEnabled(document_, command);
}

WNodeHandle WSelectionInfo::GetFillInfoNode() const {
  // The facts keep an id instead of a pointer, so the node is looked up in the current version.
  // When everything is locked the handle is empty.
  return handleOf(HasSelection() ? version().find(facts().source) : nullptr);
}
