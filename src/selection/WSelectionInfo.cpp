#include "module/selection/WSelectionInfo.h"

#include <algorithm>

#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "document/TUSR.h"
#include "document/operations/Containers.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"
#include "module/text/TextAttributes.h"

using document::LinkRole;
using document::Node;
using document::PathType;

namespace {

bool follows(const Node& follower, const Node& other) {
  return follower.details &&
         std::ranges::any_of(follower.details->links.to, [&other](const document::Link& link) {
           return link.node == other.id && link.role != LinkRole::master;
         });
}

}  // namespace

WSelectionInfo::WSelectionInfo(WVGDoc& document)
    : document_(document),
      key_(document.key()),
      documentChanged_(document.changed.listen([this](const auto&) { Invalidate(); })),
      selectionChanged_(document.selectionChanged.listen([this] { Invalidate(); })),
      caretMoved_(onscreenTextChanged().listen([this] { text_.reset(); })) {}

WSelectionInfo::~WSelectionInfo() = default;

void WSelectionInfo::Invalidate() const {
  facts_.reset();
  text_.reset();
  StatusClearSelectionInfo();
}

const WSelectionInfo::Facts& WSelectionInfo::facts() const {
  // Counted for all drawings together, so that a number names the drawing too.
  static std::uint64_t lastNumber = 0;
  if (!facts_) {
    facts_ = selection::scan(version(), document_.selection());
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
  return document_.selection().size() == 1 ? first() : nullptr;
}

bool WSelectionInfo::isFirst(PathType type) const {
  return GetNumSelected() > 0 && first()->pathType == type;
}

PathType WSelectionInfo::GetPrimaryPathType() const {
  if (const OnscreenText* text = OnscreenText::of(document_)) return text->frame().GetPathType();
  return GetNumSelected() > 0 ? first()->pathType : PathType::none;
}

PathType WSelectionInfo::GetSecondPathType() const {
  return GetNumSelected() > 1 ? second()->pathType : PathType::none;
}

Point WSelectionInfo::GetSelectionCentre() const {
  const Node* node = single();
  if (const Pair blend = GetEffect(PathType::blend)) {
    node = version().find(blend.follower.GetStaticID());
  }
  if (node && node->details && node->details->centre) return *node->details->centre;
  return facts().box.isEmpty() ? Point() : rounded(facts().box.centre());
}

bool WSelectionInfo::IsEditingText() const {
  return OnscreenText::of(document_) != nullptr;
}

bool WSelectionInfo::IsTextStreamBeingEdited() const {
  const OnscreenText* text = OnscreenText::of(document_);
  return text && text->isThere() && text->stream().HasSelection();
}

bool WSelectionInfo::IsEditingContainerContents() const {
  return CTN_GetEditStackLevel(document_) >= 0;
}

bool WSelectionInfo::AreContentsSelected() const {
  return first() && selection::isInClosedContainer(version(), *first());
}

bool WSelectionInfo::IsSingleObjectInGroup() const {
  return single() && selection::isInGroup(version(), *single());
}

bool WSelectionInfo::CanLockSomeSelected() const {
  return GetNumSelected() > 0 && !IsDimensionTextSelected();
}

bool WSelectionInfo::HasBitmapInGroup() const {
  return facts().hasInGroup(PathType::bitmap) || facts().has(PathType::dropShadow) ||
         facts().hasInGroup(PathType::dropShadow);
}

bool WSelectionInfo::HasInternetObject() const {
  return facts().has(PathType::formObject, PathType::activeObject);
}

bool WSelectionInfo::Has3DObjectDeep() const {
  return facts().has(PathType::object3D) || facts().hasInGroup(PathType::object3D);
}

bool WSelectionInfo::HasForeignObject() const {
  return facts().has(PathType::sound, PathType::filterObject) ||
         facts().hasInGroup(PathType::filterObject);
}

bool WSelectionInfo::IsFirstSelectedGroup() const {
  return GetNumSelected() > 0 && first()->treeNodeType == document::TreeNodeType::group;
}

bool WSelectionInfo::IsFirstSelectedControlLink() const {
  return GetNumSelected() > 0 && (selection::isControl(version(), *first()) ||
                                  selection::isCloneMaster(version(), *first()));
}

bool WSelectionInfo::IsDimensionTextSelected() const {
  return first() && selection::isDimensionText(version(), *first());
}

bool WSelectionInfo::IsFittedTextSelected() const {
  return GetNumSelected() > 0 && selection::isFittedText(*first());
}

bool WSelectionInfo::IsSinglePlainObject() const {
  return GetNumSelected() == 1 && !HasBitmapInGroup() && !HasForeignObject() &&
         !facts().has(PathType::bitmap, PathType::guideline, PathType::connector, PathType::mesh,
                      Trait::controlLink, Trait::linkGroup) &&
         !facts().hasInGroup(PathType::mesh);
}

WNodeHandle WSelectionInfo::GetPasteInsideContainer() const {
  return handleOf(GetNumSelected() > 0 ? document::contentsOf(version(), *first()) : nullptr);
}

WSelectionInfo::Pair WSelectionInfo::GetEffect(PathType kind) const {
  // The group, its two ends and a path.
  constexpr std::size_t mostParts = 4;
  if (GetNumSelected() == 0 || facts().count > mostParts) return {};
  const Node* effect = selection::effectOf(version(), *first(), kind);
  if (!effect || selection::isClone(*effect)) return {};
  for (const document::NodeId id : document_.selection().ids()) {
    if (id != effect->id && !follows(*effect, *version().find(id))) return {};
  }
  const LinkRole role = kind == PathType::blend ? LinkRole::start : LinkRole::control;
  return {handleOf(effect), handleOf(selection::followed(version(), *effect, role))};
}

WSelectionInfo::Pair WSelectionInfo::GetDimensionPair() const {
  if (GetNumSelected() != 2) return {};
  for (const auto& [one, other] : {std::pair(first(), second()), std::pair(second(), first())}) {
    if (one->pathType == PathType::dimension && follows(*one, *other)) {
      return {handleOf(one), handleOf(other)};
    }
  }
  return {};
}

WSelectionInfo::Pair WSelectionInfo::GetFittedTextPair() const {
  if (GetNumSelected() == 0 || facts().count > 2) return {};
  for (const auto& [one, other] : {std::pair(first(), second()), std::pair(second(), first())}) {
    if (!one || !selection::isFittedText(*one)) continue;
    const WNodeHandle path = LNKGetFittedTextPath(handleOf(one));
    if (!other || path == handleOf(other)) return {handleOf(one), path};
  }
  return {};
}

const TXT_Attributes& WSelectionInfo::GetPropText() const {
  if (!text_) text_ = std::make_shared<TXT_Attributes>(GetCurrentTextAttributes(document_));
  return *text_;
}
