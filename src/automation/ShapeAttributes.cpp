// What is set for a shape besides its form: locks, overprinting, style, and text around it.
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/NumberedProperties.h"
#include "document/Step.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Separating.h"
#include "document/operations/Styles.h"
#include "document/operations/text/TextLog.h"
#include "fills/Fill.h"
#include "fills/Relaying.h"
#include "module/app/ComponentObjects.h"
#include "module/automation/FillSource.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

using document::Node;
using document::PathType;

/// What is painted otherwise has no fill or outline of its own.
bool isDrawn(const Node& node) {
  return node.treeNodeType == document::TreeNodeType::object &&
         node.pathType != PathType::guideline && showsOutline(node);
}

/// The styles that come with the program go by fixed identifiers in files.
std::string captionOf(const WStyle& style) {
  const std::string caption =
      style.IsDefault() ? loadString(std::string_view(style.GetName())) : std::string();
  return caption.empty() ? style.GetName() : caption;
}

bool compares(int condition, double first, double second) {
  switch (condition) {
    case 0:
      return first == second;
    case 1:
      return first > second;
    case 2:
      return first < second;
    case 3:
      return first >= second;
    case 4:
      return first <= second;
    default:
      return false;
  }
}

template <class Style>
bool areAlike(const std::shared_ptr<const Style>& a, const std::shared_ptr<const Style>& b) {
  return a == b || (a && b && *a == *b);
}

enum Compared {
  kinds = 0x01,
  fillKinds = 0x02,
  fills_ = 0x04,
  outlineWidths = 0x08,
  outlineColours = 0x10,
  outlines = 0x20,
  widths = 0x40,
  heights = 0x80
};

/// What a group or an instance of a symbol holds is not asked.
bool areOfOneKind(const Node& a, const Node& b) {
  using document::TreeNodeType;
  using enum ofComponents::Kind;
  if (a.treeNodeType != b.treeNodeType) return false;
  const bool hasForm =
      a.treeNodeType == TreeNodeType::object || a.treeNodeType == TreeNodeType::linkGroup;
  return !hasForm ||
         (a.pathType == b.pathType && ofComponents::is(shape, a) == ofComponents::is(shape, b));
}
bool haveSameFill(const Node& a, const Node& b, int what) {
  if (what & fills_) return areAlike(a.fill, b.fill);
  return !(what & fillKinds) ||
         (a.fill && b.fill ? a.fill->kind() == b.fill->kind() : a.fill == b.fill);
}
bool haveSameOutline(const Node& a, const Node& b, int what, int condition) {
  const auto seenOn = [](const Node& object) {
    return fills::penOnPage(object.outline, object.transformation);
  };
  if (what & outlines) return areAlike(seenOn(a), seenOn(b));
  if (!(what & (outlineWidths | outlineColours))) return true;
  if (!a.outline || !b.outline) return a.outline == b.outline;
  const auto widthOf = [](const Node& object) {
    return toUnit(fills::widthOnPage(object.outline, object.transformation));
  };
  return (!(what & outlineWidths) || compares(condition, widthOf(a), widthOf(b))) &&
         (!(what & outlineColours) || a.outline->colour == b.outline->colour);
}

}  // namespace

// ---- Selection and locks

bool coVGShape::isSelected() const {
  return isSelection() || node().GetNodeSelected();
}
void coVGShape::setSelected(bool on) {
  needSingle();
  on ? addToSelection() : removeFromSelection();
}
bool coVGShape::isSelectable() const {
  return !isSelection() && isFree(document().version(), data(), document::toSelect);
}
bool coVGShape::isLocked() const {
  return data().flags.isLockedItself;
}
void coVGShape::setLocked(bool on) {
  lock(on);
}
void ShapeMembers::lock(bool on) {
  if (hasNothing()) return;
  // An effect is locked by what it is made from, which may be locked already.
  const auto partners = on ? document::Partners::controls : document::Partners::effects;
  document::Nodes objects = document().handles(withPartners(document().version(), ids(), partners));
  std::erase_if(objects, [on](const WNodeHandle& object) { return object.GetLocked() == on; });
  if (objects.empty()) return;
  const document::Subject others(document(), objects);
  need(on ? LogObjectLock(others) : LogObjectUnlock(others));
}

// ---- Kinds

bool coVGShape::canHaveFill() const {
  return !isSelection() && isDrawn(data());
}
bool coVGShape::isPlain() const {
  return !isSelection() && data().treeNodeType == document::TreeNodeType::object;
}
bool coVGShape::compareTo(ComPtr<coVGShape> other, int what, int condition) const {
  needSingle();
  if (!other) throw com::Error(E_INVALIDARG);
  const Node &a = data(), &b = other->data();
  if (what & kinds && !areOfOneKind(a, b)) return false;
  const Rect mine = box(), its = other->box();
  return haveSameFill(a, b, what) && haveSameOutline(a, b, what, condition) &&
         (!(what & widths) || compares(condition, double(mine.width()), double(its.width()))) &&
         (!(what & heights) || compares(condition, double(mine.height()), double(its.height())));
}

namespace {

bool hasMark(const Node& object) {
  return object.details && object.details->properties.contains(document::markProperty);
}

}  // namespace

int coVGShape::mark() const {
  return hasMark(data());
}
void ShapeMembers::setMark(int value) {
  const std::vector<document::NodeId> ids = this->ids();
  if (ids.empty()) return;
  // No step, and no undo takes it away.
  const auto objects = document::objectsMeant(document().version(), ids, {});
  need(document().GetTransactionMgr()->correct(
      [objects, isMarked = value == 1](document::Draft& draft) {
        for (const document::NodeId id : objects) {
          const Node* const object = draft.find(id);
          if (!object || isMarked == hasMark(*object)) continue;
          draft.changeDetails(id, [isMarked](document::Details& details) {
            if (isMarked)
              details.properties[document::markProperty] = std::int64_t(1);
            else
              details.properties.erase(document::markProperty);
          });
        }
      }));
}

// ---- Overprinting, and styles

template <auto style>
bool coVGShape::overprints() const {
  const auto pieces = piecesOf(document().version(), {data().id}, {});
  if (pieces.empty()) return false;
  const auto& look = pieces.front()->*style;
  return look && !look->isNone() && look->overprints;
}
template <auto log>
void coVGShape::overprint(bool on) {
  change([on](const document::Subject& objects) { return log(objects, on); });
}

bool coVGShape::drapesFill() {
  const fills::FillPtr fill = fillOf(ComPtr<coVGShape>(this))->fill();
  const fills::Hatch* const hatch = fill->as<fills::Hatch>();
  return hatch ? hatch->followsObject : fill->tiling() && fill->tiling()->followsObject;
}
void coVGShape::drapeFill(bool on) {
  const FillSourcePtr source = fillOf(ComPtr<coVGShape>(this));
  source->forEachPart([&] {
    const fills::FillPtr fill = source->fill();
    fills::Fill changed = *fill;
    if (setFollowsObject(changed, on, source->frame()) && changed != *fill)
      source->set(std::move(changed));
  });
}

void coVGShape::separate() {
  change(
      [](const document::Subject& objects) { return wanted(LogSeparateLink(objects).result()); });
}

void coVGShape::applyStyle(const std::string& name) {
  if (name.empty()) return;
  const auto styles = document().version().data().styles->GetArrayOfNamedStyles();
  const auto isMeant = [&](const WStylePtr& each) {
    return each->GetName() == name || captionOf(*each) == name;
  };
  const auto style = std::ranges::find_if(styles, isMeant);
  if (style == styles.end()) {
    std::string all;
    for (const WStylePtr& each : styles) all += (all.empty() ? "" : ", ") + captionOf(*each);
    com::fail(E_INVALIDARG, texts::automationNoStyle, {name, all});
  }
  change([&](const document::Subject& objects) {
    return LogStyleApply(objects, (*style)->GetName());
  });
}

// ---- Text around it, and inside

int coVGShape::textWrap() const {
  const auto wrap = wrapAround(target());
  return wrap ? int(wrap->style) : -1;
}
void coVGShape::setTextWrap(int style) {
  needWithin("TextWrap", style, -1, int(text::Wrap::boxAboveAndBelow));
  using Wrap = Each<CTxtRepelInfo>;
  const auto edit = [](CTxtRepelInfo& own, text::Wrap way) { own.style = way; };
  if (hasFromOthers(Given::look)) return;
  change([&](const document::Subject& shapes) {
    return LogTextRepel(shapes,
                        style == -1 ? Wrap::gone() : Wrap(edit, text::Wrap(style)).orNew({}));
  });
}
com::Width coVGShape::textWrapOffset() const {
  const auto wrap = wrapAround(target());
  return wrap ? wrap->offset : 0;
}
void coVGShape::setTextWrapOffset(com::Width offset) {
  document::Nodes shapes = subject();
  std::erase_if(shapes, [](const WNodeHandle& shape) { return !wrapAround(shape); });
  if (shapes.empty()) return;
  if (std::abs(offset) > document::greatestWrapOffset) throw com::Error(E_INVALIDARG);
  const auto edit = [](CTxtRepelInfo& own, std::int32_t wanted) { own.offset = wanted; };
  need(LogTextRepel({document(), shapes}, Each<CTxtRepelInfo>(edit, std::int32_t(offset))));
}

namespace {

bool isFilledWithText(const document::Version& version, const Node& shape) {
  return shape.details &&
         std::ranges::any_of(shape.details->links.followers, [&](document::NodeId id) {
           const Node* const text = version.find(id);
           return text && isText(*text) &&
                  document::frameOf(*text).kind == text::Frame::Kind::shape;
         });
}

}  // namespace

ComPtr<coVGShape> coVGShape::placeTextInside(ComPtr<coVGShape> text) {
  needHere(text.get());
  const WNodeHandle words = text->target(), shape = target();
  if (!isText(text->data())) com::fail(E_INVALIDARG, texts::automationNoText);
  if (isText(data()) || !document::canHoldObjects(data()) || !canHoldText(shape) ||
      isFilledWithText(document().version(), data()))
    com::fail(E_INVALIDARG, texts::automationTextInside);
  together([&] {
    const document::Subject alone(document(), {words});
    if (words.GetPathType() == document::PathType::artisticText) {
      // Only paragraph text has a frame.
      if (document::frameOf(text->data()).kind == text::Frame::Kind::curve)
        // Its effects and clones stay.
        need(document::changeEach(
            alone, document::Operation::replaceObject,
            [](document::Draft& draft, document::NodeId id) { standAlone(draft, id); }));
      need(LogTextConvertToParagraph(alone));
    }
    need(LogTextPlaceInsidePath(words, shape));
  });
  return boundTo<coVGShape>(drawing(), words);
}

std::vector<com::Row> coVGShape::attributeRows() {
  using S = coVGShape;
  using com::method;
  using com::property;
  return {
      property("Selected", &S::isSelected, &S::setSelected, "", com::lasts),
      property("Selectable", &S::isSelectable),
      property("Locked", &S::isLocked, &S::setLocked),
      property("CanHaveFill", &S::canHaveFill),
      property("CanHaveOutline", &S::canHaveFill),
      property("IsPlainObject", &S::isPlain),
      method("CompareTo", &S::compareTo, "Shape, CompareType=1, Condition=0"),
      property("ObjectFlag14001", &S::mark, &S::setMark, "", com::lasts),
      property("OverprintFill", &S::overprints<&Node::fill>, &S::overprint<LogOverprintFill>),
      property("OverprintOutline", &S::overprints<&Node::outline>,
               &S::overprint<LogOverprintOutline>),
      property("DrapeFill", &S::drapesFill, &S::drapeFill),
      method("ApplyStyle", &S::applyStyle, "StyleName"),
      property("TextWrap", &S::textWrap, &S::setTextWrap),
      property("TextWrapOffset", &S::textWrapOffset, &S::setTextWrapOffset),
      method("PlaceTextInside", &S::placeTextInside, "Text"),
      method("Separate", &S::separate),
  };
}
