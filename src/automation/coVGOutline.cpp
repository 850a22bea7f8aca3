#include "module/automation/coVGOutline.h"

#include <unordered_set>

#include "document/DocumentData.h"
#include "document/Node.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/operations/Properties.h"
#include "fills/Relaying.h"
#include "module/automation/FirstOfLetters.h"
#include "module/automation/LineStyles.h"
#include "module/automation/OneByOne.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGPSScreenOptions.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DrawingOutlineDialog.h"
#include "names/texts/macros.h"
#include "names/texts/operations.h"

using fills::Outline;
using fills::OutlineKind;
using fills::WideLine;

namespace {

fills::OutlinePtr outlineOfLetters(const document::Node& object) {
  return firstOfLetters(object, &text::CharacterFormat::outline, &document::Node::outline);
}
Outline outlineOn(const document::Node& object) {
  const fills::OutlinePtr ofLetters = outlineOfLetters(object);
  const fills::OutlinePtr& seen = ofLetters ? ofLetters : object.outline;
  return seen ? fills::penOnPage(*seen, object.transformation) : Outline::none();
}

OutlineKind plainKindOf(const Outline& outline) {
  return outline.dashes.isEmpty() ? OutlineKind::solid : OutlineKind::dashed;
}

class OutlineOfShapes : public OutlineSource {
 public:
  explicit OutlineOfShapes(ComPtr<ShapeMembers> shapes) : shapes_(std::move(shapes)) {}

  const DocumentBound& owner() const override { return *shapes_; }
  Outline outline() const override {
    if (const Change* const given = each_.given()) return given->outline;
    const document::Version& version = shapes_->document().version();
    if (each_.object()) return outlineOn(*version.find(each_.object()));
    for (const WNodeHandle& shape : shapes_->subject()) {
      // A group has none itself.
      if (shape.GetTreeNodeType() == document::TreeNodeType::group) return Outline::none();
      const auto pieces = piecesOf(version, {shape.GetStaticID()}, {});
      if (!pieces.empty()) return outlineOn(*pieces.front());
    }
    com::fail(E_FAIL, texts::automationNoOutline);
  }
  bool isOfGroup() const override {
    const document::Nodes shapes = shapes_->subject();
    return shapes.size() == 1 && shapes.front().GetTreeNodeType() == document::TreeNodeType::group;
  }
  void set(const Outline& outline, WOutlineFlags parts) const override {
    using Flags = WOutlineFlags;
    if (!each_.object()) return forEachPart([&] { set(outline, parts); });
    Change change{this->outline(), parts};
    // What had no outline gets a plain one. Others keep theirs without a new style.
    const bool isBare = change.outline.isNone();
    const bool hasStyle = parts.has(Flags::dashes | Flags::enhancedStyle);
    if (!outline.isNone() && !isBare && !hasStyle) change.parts.remove(Flags::type);
    if (!change.parts.isDirty()) return;
    update(change.outline, outline, change.parts);
    if (isBare && !outline.isNone() && parts.has(Flags::width) && change.outline.isNone()) {
      change.outline.kind = plainKindOf(change.outline);
      change.parts.add(Flags::type);
    }
    if (const Change* const given = each_.given()) change.parts.add(given->parts.parts());
    each_.give(std::move(change));
  }
  void forEachPart(const std::function<void()>& call) const override {
    if (each_.object()) return call();
    if (shapes_->hasFromOthers(Given::look)) return;
    const std::vector<document::NodeId> objects = meant(Outline::none(), WOutlineFlags::type);
    if (objects.empty()) need(document::refused(texts::operationNoObject));
    auto gifts = each_.run(objects, call);
    keepMeant(gifts);
    WVGDoc& document = shapes_->document();
    // Each letter keeps what isn't named.
    std::erase_if(gifts, [&](const auto& gift) {
      const document::Node& object = *document.version().find(gift.object);
      if (!outlineOfLetters(object)) return false;
      need(LogLook({document, {document.handle(object)}},
                   fills::alike(gift.value.outline, gift.value.parts)));
      return true;
    });
    if (gifts.empty()) return;
    const Change& first = gifts.front().value;
    const auto isFirst = [&](const auto& gift) {
      return gift.value.parts == first.parts &&
             !differences(gift.value.outline, first.outline).has(first.parts.parts());
    };
    // A line that was taken away is kept, and comes back as it was.
    const bool isHidden = std::ranges::any_of(gifts, [&](const auto& gift) {
      const fills::OutlinePtr& kept = document.version().find(gift.object)->outline;
      return kept && kept->isNone();
    });
    // Only this can be repeated.
    if (!isHidden && std::ranges::all_of(gifts, isFirst)) {
      return need(LogLook({document, receiversOf(document, gifts)},
                          fills::alike(first.outline, first.parts)));
    }
    SharedLooks<Outline> looks;
    need(handOut(document, document::Operation::outline, gifts,
                 [&](document::Draft& draft, document::NodeId id, const Change& change) {
                   const document::Node& object = *draft.find(id);
                   const Matrix toPage = object.transformation;
                   const fills::OutlinePtr before = object.outline;
                   Outline now = outlineOn(object);
                   update(now, change.outline, change.parts);
                   setOutline(draft, id,
                              looks(before, before ? fills::penInObject(now, *before, toPage)
                                                   : fills::penInObject(now, toPage)));
                 }));
  }
  ComPtr<coVGShape> toShape() const override { return shapes_->convertOutline(); }

 private:
  struct Change {
    Outline outline;
    WOutlineFlags parts;
  };

  /// Every shape of a range. In a group, and in what is selected, it is the lines, as for the user.
  std::vector<document::NodeId> meant(const Outline& outline, WOutlineFlags parts) const {
    const document::Version& version = shapes_->document().version();
    std::vector<document::NodeId> shapes = document::idsOf(shapes_->changeable());
    if (shapes_->isUsersSelection()) return outlinesMeant(version, shapes, outline, parts);
    std::vector<document::NodeId> objects;
    for (const document::NodeId shape : shapes) {
      const auto here = document::outlinesMeant(version, {shape}, outline, parts);
      objects.insert(objects.end(), here.begin(), here.end());
    }
    return objects;
  }
  /// Once it is known what becomes of the lines among them.
  void keepMeant(OneByOne<Change>::Gifts& gifts) const {
    if (gifts.size() < 2) return;
    const document::Version& version = shapes_->document().version();
    const auto line = std::ranges::find_if(
        gifts, [&](const auto& gift) { return hasOutline(*version.find(gift.object)); });
    const Change& change = (line == gifts.end() ? gifts.begin() : line)->value;
    const auto all = meant(change.outline, change.parts);
    const std::unordered_set<document::NodeId> kept(all.begin(), all.end());
    std::erase_if(gifts, [&](const auto& gift) { return !kept.contains(gift.object); });
  }

  ComPtr<ShapeMembers> shapes_;
  mutable OneByOne<Change> each_;
};

class OutlineOfLetters : public OutlineSource {
 public:
  explicit OutlineOfLetters(LookOfLetters<Outline> letters) : letters_(std::move(letters)) {}

  const DocumentBound& owner() const override { return *letters_.owner; }
  Outline outline() const override { return fills::penOnPage(letters_.read(), toPage()); }
  void set(const Outline& outline, WOutlineFlags parts) const override {
    letters_.forEach([&] {
      Outline changed = this->outline();
      update(changed, outline, parts);
      letters_.write(fills::penInObject(changed, letters_.read(), toPage()));
    });
  }
  void forEachPart(const std::function<void()>& call) const override { letters_.forEach(call); }

 private:
  const Matrix& toPage() const {
    return owner().document().version().find(letters_.text.GetStaticID())->transformation;
  }

  LookOfLetters<Outline> letters_;
};

class FreeOutline : public OutlineSource {
 public:
  FreeOutline(ComPtr<coVGDocument> owner, Outline outline)
      : owner_(std::move(owner)), outline_(std::move(outline)) {}

  const DocumentBound& owner() const override { return *owner_; }
  Outline outline() const override { return outline_; }
  void set(const Outline& outline, WOutlineFlags parts) const override {
    update(outline_, outline, parts);
  }

 private:
  ComPtr<coVGDocument> owner_;
  mutable Outline outline_;
};

std::int32_t dotLengthOf(const Outline& outline) {
  return outline.dotLength ? outline.dotLength : outline.width;
}

}  // namespace

ComPtr<coVGShape> OutlineSource::toShape() const {
  return nullptr;
}
OutlineSourcePtr outlineOf(ComPtr<ShapeMembers> shapes) {
  return std::make_shared<OutlineOfShapes>(std::move(shapes));
}
OutlineSourcePtr outlineOf(LookOfLetters<Outline> letters) {
  return std::make_shared<OutlineOfLetters>(std::move(letters));
}
OutlineSourcePtr freeOutline(WVGDoc& document, Outline outline) {
  return std::make_shared<FreeOutline>(documentObject(document), std::move(outline));
}

// ---- Changes

void coVGOutline::change(const std::function<void(Changes&)>& change) const {
  source_->forEachPart([&] {
    Changes changes{source_->outline()};
    change(changes);
    if (!changes.parts.isDirty()) return;
    // Who says how all lines are drawn gives none to texts without one.
    using Flags = WOutlineFlags;
    constexpr std::uint32_t manner = Flags::behindFill | Flags::scaleWithObject | Flags::caps |
                                     Flags::join | Flags::nibStretch | Flags::nibAngle;
    if (changes.parts.parts() & ~manner) changes.appear();
    source_->set(changes.outline, changes.parts);
  });
}

void coVGOutline::Changes::appear() {
  if (!outline.isNone()) return;
  outline.kind = plainKindOf(outline);
  parts.add(WOutlineFlags::type);
}
void coVGOutline::Changes::setWidth(std::int32_t width) {
  outline.width = width;
  parts.add(WOutlineFlags::width);
  appear();
}
void coVGOutline::Changes::setColour(const colour::Colour& colour) {
  outline.colour = colour;
  outline.colourStyle = 0;
  parts.add(WOutlineFlags::colour);
}
void coVGOutline::Changes::setStyle(const coVGOutlineStyle& style) {
  const std::int32_t width = outline.width;
  style.applyTo(outline);
  parts.add(WOutlineFlags::type |
            (style.isEnhanced() ? WOutlineFlags::enhancedStyle : WOutlineFlags::dashes));
  // Several lines need room beside each other.
  if (outline.width != width) parts.add(WOutlineFlags::width);
}
void coVGOutline::Changes::setPatternLength(std::int32_t length) {
  outline.dotLength = length / outline.dashes.sum();
  parts.add(WOutlineFlags::dotLength);
}
void coVGOutline::Changes::setPenWidth(std::int32_t width) {
  if (outline.kind != OutlineKind::enhanced) setStyle(*makeCom<coVGOutlineStyle>(1, true));
  auto lines = std::make_shared<WideLine>(outline.wideLine ? *outline.wideLine : WideLine());
  lines->penWidth = width;
  outline.wideLine = std::move(lines);
  parts.add(WOutlineFlags::penWidth);
}

com::Width coVGOutline::width() const {
  const Outline now = outline();
  return now.isNone() ? 0 : now.width;
}
void coVGOutline::setWidth(com::Width width) {
  if (width < 0) needPositive("Width", width);
  if (width == 0) {
    // So wide is twice the width of a group, and its members keep their lines.
    if (!source_->isOfGroup()) setKind(kvtOutlineType::none);
    return;
  }
  change([&](Changes& changes) { changes.setWidth(width); });
}
void coVGOutline::setKind(kvtOutlineType kind) {
  if (kind == kvtOutlineType::none) return source_->set(Outline::none(), WOutlineFlags::type);
  change([](Changes& changes) { changes.appear(); });
}
kvtOutlineType coVGOutline::kind() const {
  const OutlineKind now = outline().kind;
  if (now == OutlineKind::none) return kvtOutlineType::none;
  return now == OutlineKind::enhanced ? kvtOutlineType::enhanced : kvtOutlineType::outline;
}

ComPtr<coVGColor> coVGOutline::color() const {
  const auto now = [source = source_] {
    source->owner().checkAlive();
    return source->outline().colour;
  };
  const auto set = [source = source_](const colour::Colour& colour) {
    source->owner().checkAlive();
    Changes changes{source->outline()};
    changes.setColour(colour);
    changes.appear();
    source->set(changes.outline, changes.parts);
  };
  return makeCom<coVGColor>(ComPtr<IDispatch>(const_cast<coVGOutline*>(this)), now, set);
}
void coVGOutline::setColor(ComPtr<coVGColor> colour) {
  if (!colour) com::fail(E_FAIL, texts::automationNoColour);
  color()->copyAssign(colour);
}

ComPtr<coVGOutlineStyle> coVGOutline::style() const {
  return makeCom<coVGOutlineStyle>(source_);
}
void coVGOutline::setStyle(ComPtr<coVGOutlineStyle> style) {
  if (!style) com::fail(E_FAIL, texts::automationNoOutline);
  change([&](Changes& changes) { changes.setStyle(*style); });
}

template <bool isStart>
ComPtr<coVGArrowHead> coVGOutline::arrow() const {
  return makeCom<coVGArrowHead>(source_, isStart);
}
template <bool isStart>
void coVGOutline::setArrow(ComPtr<coVGArrowHead> arrow) {
  if (!arrow) com::fail(E_FAIL, texts::automationNoOutline);
  change([&](Changes& changes) {
    (isStart ? changes.outline.startArrow : changes.outline.endArrow) = arrow->arrowhead();
    changes.parts.add(isStart ? WOutlineFlags::startArrow : WOutlineFlags::endArrow);
  });
}

void coVGOutline::setNibStretch(int percent) {
  needWithin("NibStretch", percent, 1, 100);
  change([&](Changes& changes) {
    changes.outline.nibStretch = percent;
    changes.parts.add(WOutlineFlags::nibStretch);
  });
}
double coVGOutline::nibAngle() const {
  const Outline now = outline();
  return now.nibStretch == 100 ? 0 : toDegrees(now.nibAngle);
}
void coVGOutline::setNibAngle(double degrees) {
  const Angle angle = angleOf(degrees);
  change([&](Changes& changes) {
    changes.outline.nibAngle = angle;
    changes.parts.add(WOutlineFlags::nibAngle);
  });
}
template <bool Outline::*flag>
void coVGOutline::setFlag(bool on) {
  change([&](Changes& changes) {
    changes.outline.*flag = on;
    changes.parts.add(flag == &Outline::behindFill ? WOutlineFlags::behindFill
                                                   : WOutlineFlags::scaleWithObject);
  });
}
void coVGOutline::setCaps(kvtOutlineLineCaps caps) {
  needWithin("LineCaps", int(caps), 0, int(geometry::Cap::square));
  change([&](Changes& changes) {
    changes.outline.cap = geometry::Cap(caps);
    changes.parts.add(WOutlineFlags::caps);
  });
}
void coVGOutline::setJoin(kvtOutlineLineJoin join) {
  needWithin("LineJoin", int(join), 0, int(geometry::Join::bevelled));
  change([&](Changes& changes) {
    changes.outline.join = geometry::Join(join);
    changes.parts.add(WOutlineFlags::join);
  });
}

com::Width coVGOutline::patternLength() const {
  const Outline now = outline();
  return inRange(std::int64_t(dotLengthOf(now)) * now.dashes.sum());
}
void coVGOutline::setPatternLength(com::Width length) {
  if (length >= 0) change([&](Changes& changes) { changes.setPatternLength(length); });
}
com::Width coVGOutline::penWidth() const {
  const Outline now = outline();
  return now.kind == OutlineKind::enhanced && now.wideLine ? now.wideLine->penWidth : 0;
}
void coVGOutline::setPenWidth(com::Width width) {
  if (width > 0) change([&](Changes& changes) { changes.setPenWidth(width); });
}

void coVGOutline::setProperties(com::Width width, ComPtr<coVGOutlineStyle> style,
                                ComPtr<coVGColor> colour, ComPtr<coVGArrowHead> start,
                                ComPtr<coVGArrowHead> end, int behindFill, int scalesWithShape,
                                int caps, int join, double nibAngle, int nibStretch,
                                com::Width patternLength, com::Width penWidth) {
  constexpr int leave = -2;
  constexpr double leaveAngle = -9999;
  if (width == 0) return setKind(kvtOutlineType::none);
  if (colour) needColour(colour);
  const Angle angle = angleOf(nibAngle == leaveAngle ? 0 : nibAngle);
  change([&](Changes& changes) {
    const auto set = [&](bool isGiven, auto member, auto value, std::uint32_t part) {
      if (!isGiven) return;
      changes.outline.*member = value;
      changes.parts.add(part);
    };
    if (width > 0) changes.setWidth(width);
    if (style) changes.setStyle(*style);
    if (colour) changes.setColour(colour->colour());
    if (start) set(true, &Outline::startArrow, start->arrowhead(), WOutlineFlags::startArrow);
    if (end) set(true, &Outline::endArrow, end->arrowhead(), WOutlineFlags::endArrow);
    set(behindFill != leave, &Outline::behindFill, behindFill != 0, WOutlineFlags::behindFill);
    set(scalesWithShape != leave, &Outline::scalesWithObject, scalesWithShape != 0,
        WOutlineFlags::scaleWithObject);
    set(caps >= 0 && caps <= 2, &Outline::cap, geometry::Cap(caps), WOutlineFlags::caps);
    set(join >= 0 && join <= 2, &Outline::join, geometry::Join(join), WOutlineFlags::join);
    set(nibAngle != leaveAngle, &Outline::nibAngle, angle, WOutlineFlags::nibAngle);
    set(nibStretch >= 1 && nibStretch <= 100, &Outline::nibStretch, nibStretch,
        WOutlineFlags::nibStretch);
    if (patternLength >= 0) changes.setPatternLength(patternLength);
    if (penWidth > 0) changes.setPenWidth(penWidth);
  });
}

// ---- The whole

ComPtr<coVGPSScreenOptions> coVGOutline::screen() const {
  return makeCom<coVGPSScreenOptions>(source_);
}
ComPtr<coVGShape> coVGOutline::convertToObject() {
  const ComPtr<coVGShape> shape = source_->toShape();
  if (!shape) com::fail(E_FAIL, texts::automationNoOutline);
  return shape;
}
ComPtr<coVGOutline> coVGOutline::copy() const {
  return makeCom<coVGOutline>(freeOutline(source_->owner().document(), outline()));
}
void coVGOutline::copyAssign(ComPtr<coVGOutline> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  source_->set(other->outline(), WOutlineFlags::all());
}
bool coVGOutline::isSame(ComPtr<coVGOutline> other) const {
  if (!other) throw com::Error(E_INVALIDARG);
  return outline() == other->outline();
}
bool coVGOutline::userAssign(int) {
  // Of several shapes, that of the first which has one.
  std::optional<Outline> first;
  source_->forEachPart([&] {
    if (!first || first->isNone()) first = outline();
  });
  const Outline before = *first;
  DrawingOutlineDialog dialog(source_->owner().document(), before.isNone() ? Outline() : before);
  if (dialog.DoModal() != IDOK) return false;
  dialog.keepUnit();
  if (before.isNone()) {
    source_->set(dialog.outline, WOutlineFlags::all());
    return true;
  }
  source_->forEachPart([&] {
    const Outline own = outline();
    const auto now = dialog.changes().of(own.isNone() ? nullptr : &own, false);
    if (now) source_->set(*now, differences(own, *now));
  });
  return true;
}

const char* const coVGOutline::propertyParameters =
    "Width=-1, Style=Nothing, Color=Nothing, StartArrow=Nothing, EndArrow=Nothing, BehindFill=-2, "
    "ScaleWithShape=-2, LineCaps=-1, LineJoin=-1, NibAngle=-9999, NibStretch=0, DashDotLength=-1, "
    "PenWidth=-1";

const com::Class& coVGOutline::type() {
  using O = coVGOutline;
  using com::method;
  using com::property;
  constexpr auto behind = &Outline::behindFill, scales = &Outline::scalesWithObject;
  static const com::Class type(
      "Outline", {
                     property("Width", &O::width, &O::setWidth),
                     property("Color", &O::color, &O::setColor),
                     method("ConvertToObject", &O::convertToObject),
                     property("Type", &O::kind, &O::setKind),
                     property("Style", &O::style, &O::setStyle),
                     property("StartArrow", &O::arrow<true>, &O::setArrow<true>),
                     property("EndArrow", &O::arrow<false>, &O::setArrow<false>),
                     property("NibStretch", &O::nibStretch, &O::setNibStretch),
                     property("NibAngle", &O::nibAngle, &O::setNibAngle),
                     property("BehindFill", &O::has<behind>, &O::setFlag<behind>),
                     property("LineCaps", &O::caps, &O::setCaps),
                     property("LineJoin", &O::join, &O::setJoin),
                     property("ScaleWithShape", &O::has<scales>, &O::setFlag<scales>),
                     method("SetProperties", &O::setProperties, O::propertyParameters),
                     property("PatternLength", &O::patternLength, &O::setPatternLength),
                     property("DashDotLength", &O::patternLength, &O::setPatternLength),
                     property("PenWidth", &O::penWidth, &O::setPenWidth),
                     property("PSScreen", &O::screen),
                     method("GetCopy", &O::copy),
                     method("CopyAssign", &O::copyAssign, "Outline"),
                     method("IsSame", &O::isSame, "Outline"),
                     method("UserAssign", &O::userAssign, "ParentWindow=0"),
                 });
  return type;
}
