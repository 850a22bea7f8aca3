// What WSelectionInfo knows of objects that belong together: effects, dimensions, connectors and
// texts on curves.

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/operations/Effects.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/blend/KeyFrames.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionQuestions.h"
#include "module/selection/WSelectionInfo.h"

using document::LinkRole;
using document::Node;
using document::PathType;
using document::Version;

namespace {

// Links of the master role do not count, so a node that is merely tied to its master this way does
// not follow it. Details can be null, which means that there are no links to look at.
bool follows(const Node& follower, const Node& other) {
  return follower.details &&
         std::ranges::any_of(follower.details->links.to, [&other](const document::Link& link) {
           return link.node == other.id && link.role != LinkRole::master;
         });
}

}  // namespace

// A node that is itself of the kind is ruled out first, since effectOf could otherwise name an
// effect for a node that is a part of it and not what controls it.
bool WSelectionInfo::controls(const Node* node, PathType kind) const {
  return node && GetNumSelected() > 0 && node->pathType != kind &&
         selection::effectOf(version(), *node, kind);
}

bool WSelectionInfo::IsTextOnPathControlSelected() const {
  return GetNumSelected() > 0 && selection::carriesText(version(), *first());
}

bool WSelectionInfo::IsCloneMasterSelected() const {
  return GetNumSelected() > 0 && selection::isCloneMaster(version(), *first());
}

bool WSelectionInfo::IsFirstSelectedControlLink() const {
  return IsCloneMasterSelected() ||
         (GetNumSelected() > 0 && selection::isControl(version(), *first()));
}

bool WSelectionInfo::IsConnectorLinkGroupSelected() const {
  return GetNumSelected() > 0 && selection::isTiedConnector(*first());
}

// Starts from the effect that the first selected object belongs to and returns it with the object
// it is made from. The pair is empty as soon as one selected object is neither the effect nor
// linked to by it, and also when the effect is a clone.
WSelectionInfo::Pair WSelectionInfo::GetEffect(PathType kind) const {
  // The group, its two ends and a path.
  constexpr std::size_t mostParts = 4;
  if (GetNumSelected() == 0 || facts().count > mostParts) return {};
  const Node* effect = selection::effectOf(version(), *first(), kind);
  if (!effect || selection::isClone(*effect)) return {};
  for (WNodeHandle part = GetFirstSelected(); part; part = part.GetAux()) {
    const Node& node = *version().find(part.GetStaticID());
    // A blend selected with its start and end passes; add an unrelated rectangle and the pair is
    // empty.
    if (&node != effect && !follows(*effect, node)) return {};
  }
  // A blend is made from two objects, so its start stands for the control; GetBlendEnd gives the
  // other one.
  const LinkRole role = kind == PathType::blend ? LinkRole::start : LinkRole::control;
  return {handleOf(effect), handleOf(selection::followed(version(), *effect, role))};
}

WNodeHandle WSelectionInfo::GetBlendEnd() const {
  const Node* blend = version().find(GetBlendGroup().GetStaticID());
  return handleOf(blend ? selection::followed(version(), *blend, LinkRole::end) : nullptr);
}

WNodeHandle WSelectionInfo::GetBlendEntryValue() const {
  const Node* blend = version().find(GetBlendGroup().GetStaticID());
  return handleOf(blend ? selection::followed(version(), *blend, LinkRole::path) : nullptr);
}

bool WSelectionInfo::IsBlendLinkFlagSet() const {
  const Node* blend = version().find(GetBlendGroup().GetStaticID());
  return blend && isKeyFrameBlend(version(), *blend);
}

// One object that passes is enough. It has to be free to change, while CanDeleteKeyFrame asks just
// that it is free to select.
bool WSelectionInfo::CanInsertKeyFrame() const {
  const int frame = version().data().shownFrames.active;
  return selection::any(document_, [frame](const Version& version, const Node& node) {
    return isFree(version, node, document::toChange) &&
           effects::canInsertKeyFrame(version, node, frame);
  });
}

bool WSelectionInfo::CanDeleteKeyFrame() const {
  return version().data().timeLineEnds &&
         selection::any(document_, [](const Version& version, const Node& node) {
           return isFree(version, node, document::toSelect) && isKeyFrame(version, node);
         });
}

bool WSelectionInfo::HasMultipleTweens() const {
  const Node* blend = version().find(GetBlendGroup().GetStaticID());
  return blend && blend->children.size() > 1;
}

// The count is tested before first() and second() are dereferenced, so both are there by then.
bool WSelectionInfo::IsBlendUnchanged() const {
  return GetNumSelected() == 2 && facts().count == 2 && !IsBlendSelected() &&
         document::hasPath(*first()) && document::hasPath(*second());
}

// An object for which effectOf already finds a contour gives a null handle, as does a selection of
// several objects.
WNodeHandle WSelectionInfo::GetContourControlIfValid() const {
  const bool isFree = GetNumSelected() > 0 && single() &&
                      document::operations::hasShape(version(), *first()) &&
                      !selection::effectOf(version(), *first(), PathType::contour);
  return handleOf(isFree ? first() : nullptr);
}

bool WSelectionInfo::canTakeEffect(PathType kind) const {
  return selection::CanCopyEffect(document_, kind, false);
}

// Both tests are needed, since they refuse different things: the plain one refuses a selected
// effect that is itself a clone, the other one a selected effect that has clones.
bool WSelectionInfo::canCloneEffect(PathType kind) const {
  return canTakeEffect(kind) && selection::CanCopyEffect(document_, kind, true);
}

// Both orders are tried, so the dimension comes first in the pair whichever of the two was
// selected first.
WSelectionInfo::Pair WSelectionInfo::GetDimensionPair() const {
  if (GetNumSelected() != 2) return {};
  for (const auto& [one, other] : {std::pair(first(), second()), std::pair(second(), first())}) {
    if (one->pathType == PathType::dimension && follows(*one, *other)) {
      return {handleOf(one), handleOf(other)};
    }
  }
  return {};
}

// As in GetDimensionPair, the connector comes first. Between two connectors it is the one that is
// linked to the other, and the first selected one if both are.
WSelectionInfo::Pair WSelectionInfo::GetConnectorPair() const {
  if (GetNumSelected() != 2) return {};
  for (const auto& [one, other] : {std::pair(first(), second()), std::pair(second(), first())}) {
    if (one->pathType == PathType::connector && follows(*one, *other)) {
      return {handleOf(one), handleOf(other)};
    }
  }
  return {};
}

// The text may be selected alone or with its path. With one object second() is null, so the loop
// has to pass over a null text.
WSelectionInfo::Pair WSelectionInfo::GetFittedTextPair() const {
  if (GetNumSelected() == 0 || facts().count > 2) return {};
  for (const auto& [one, other] : {std::pair(first(), second()), std::pair(second(), first())}) {
    if (!one || !selection::isFittedText(*one)) continue;
    const WNodeHandle path = pathOfText(handleOf(one));
    // Alone, the text brings its path along. With a second object that is not this very path, the
    // pair is refused, and the loop goes on to try the other order.
    if (!other || path == handleOf(other)) return {handleOf(one), path};
  }
  return {};
}
