/*
 * Gives one way to read and change a fill, whether it belongs to shapes, to letters or to no
 * object at all. Callers wrap work that depends on the shape in forEachPart(); meanwhile fill(),
 * frame() and set() speak of the shape whose turn it is. For several shapes the new fills are
 * gathered first and then go to the document in one operation. Fountains are converted between
 * frames on the way, so that they run alike on the page however the shapes are turned. FillPart
 * hands out colours that write back through such a source.
 */
#include "module/automation/FillSource.h"

#include <cmath>

#include "base/Meanwhile.h"
#include "display/Play.h"
#include "document/DocumentData.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "fills/FountainArrow.h"
#include "fills/Relaying.h"
#include "fills/WFillHandle.h"
#include "geometry/Bounds.h"
#include "module/automation/FirstOfLetters.h"
#include "module/automation/OneByOne.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGFill.h"
#include "module/automation/text/coVGText.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "styles/ColourStyles.h"

using fills::Fountain;

// Two directions are needed to tell frames apart: a shape flipped top to bottom leaves 0 degrees
// where it was but sends 90 the other way.
std::pair<Angle, Angle> turnOf(const Matrix& toPage) {
  constexpr Angle upright = 90 * angleUnitsPerDegree;
  return {fills::angleOnPage(0, toPage), fills::angleOnPage(upright, toPage)};
}

fills::Frame frameOfFill(const document::Node& object) {
  return {fillBoxOf(object), object.transformation};
}

namespace {

/// The box that an object fills on the page.
fills::Frame uprightOf(const fills::Frame& frame) {
  // The box is now measured on the page, and with the default matrix its angles are page angles.
  return {frame.toPage.mapBox(frame.box), {}};
}

/// A fountain that runs on the page as it does in another frame. An arrow that was laid by hand
/// keeps its place in the box that is filled there.
fills::Fill turned(const fills::Fill& fill, const fills::Frame& from, const fills::Frame& to) {
  const Fountain* const fountain = fill.as<Fountain>();
  // Other fills have no direction to convert. Where both frames turn alike the fill is returned
  // untouched, which also spares it any rounding.
  if (!fountain || turnOf(from.toPage) == turnOf(to.toPage)) return fill;
  if (!fountain->span) {
    fills::Fill changed = fill;
    // The angle goes by way of the page. Between shapes that are merely turned, 10 degrees in one
    // turned by 30 is 40 on the page, and so 20 in one turned by 20.
    changed.as<Fountain>()->angle =
        fills::angleInObject(fills::angleOnPage(fountain->angle, from.toPage), to.toPage);
    return changed;
  }
  const auto upright = laidOn(uprightOf(from), std::make_shared<const fills::Fill>(fill), from);
  // The source is named as the upright box of the target, not the one the arrow was just laid on.
  // That is what makes it keep its relative place in a box of another size.
  fills::Fill laid = *laidOn(to, upright, uprightOf(to));
  // There and back again it is the same one.
  constexpr double finest = 1e6;
  // Rounding to a millionth takes out what the two conversions add, such as 0.30000000000000004
  // for 0.3. Fills are compared for equality, so such traces would count as a difference.
  fills::FountainSpan& span = *laid.as<Fountain>()->span;
  for (double* const part : {&span.start.x, &span.start.y, &span.end.x, &span.end.y})
    *part = std::round(*part * finest) / finest;
  return laid;
}

// Two members tell what the methods speak of: letters_ is set while the letters of a text are
// changed, and each_ has an object while several shapes are gone through. With neither set they
// speak of the whole selection, read from the first shape that fits.
class FillOfShapes : public FillSource {
 public:
  explicit FillOfShapes(ComPtr<ShapeMembers> shapes) : shapes_(std::move(shapes)) {}

  const DocumentBound& owner() const override { return *shapes_; }
  fills::FillPtr fill() const override {
    static const auto none = std::make_shared<const fills::Fill>();
    // The order matters: letters come before shapes, and a fill already given in this turn before
    // the document, which does not have it yet. The result is an empty fill, not null, where there
    // is none.
    if (letters_) return letters_->fill();
    if (const fills::FillPtr* const given = each_.given()) return *given;
    const document::Node* const object = present();
    if (!object) return none;
    if (const fills::FillPtr ofLetters = fillOfLetters(*object)) return ofLetters;
    return object->fill ? object->fill : none;
  }
  void set(fills::Fill fill) const override {
    if (letters_) return letters_->set(std::move(fill));
    if (shapes_->hasFromOthers(Given::look)) return;
    // Within a turn there is one shape, and other fills have no direction, so both are passed on
    // as they are.
    if (each_.object() || !fill.as<Fountain>()) return give(std::move(fill));
    // The same on the page for all, however they are turned.
    const fills::Frame from = frame();
    // The fill was meant for the first shape, whose frame was read before the loop. Inside it
    // frame() belongs to the current one.
    forEachPart([&] { give(turned(fill, from, frame())); });
  }
  fills::Frame frame() const override {
    if (letters_) return letters_->frame();
    const document::Node* const object = present();
    return object ? frameOfFill(*object) : fills::Frame();
  }
  void forEachPart(const std::function<void()>& call) const override {
    // A call made from within a turn runs once for the present shape and does not start on all of
    // them again.
    if (each_.object() || letters_) return call();
    if (shapes_->hasFromOthers(Given::look)) return;
    WVGDoc& document = shapes_->document();
    std::vector<document::NodeId> objects = this->objects();
    const std::size_t count = objects.size();
    // Texts coloured letter by letter are dealt with here and taken off the list. The count is
    // from before that: if only such texts were chosen the work is done, but with nothing to
    // change at all the call still runs once.
    std::erase_if(objects, [&](document::NodeId id) { return changeLetters(id, call); });
    if (objects.empty() && count > 0) return;
    if (count < 2) return call();
    looks_ = {};
    // Each call leaves its fill in each_ instead of in the document. Shapes for which nothing was
    // set bring no gift.
    const auto gifts = each_.run(objects, call);
    if (gifts.empty()) return;
    const auto seen = [&](const auto& gift) {
      const document::Node& object = *document.version().find(gift.object);
      // Compared as they look on the page, since the same fountain has different angles in shapes
      // that are turned differently.
      return fills::fillOnPage(gift.value, object.transformation);
    };
    const fills::FillPtr first = seen(gifts.front());
    const auto isFirst = [&](const auto& gift) {
      const fills::FillPtr own = seen(gift);
      return own == first || *own == *first;
    };
    // Only this can be repeated.
    if (std::ranges::all_of(gifts, isFirst))
      return need(LogLook({document, receiversOf(document, gifts)}, fills::alike(*first)));
    // Fills that differ are still handed out within one operation, each to its own object.
    need(handOut(document, document::Operation::fill, gifts, document::setFill));
  }

 private:
  /// To one of several, or to all alike.
  void give(fills::Fill fill) const {
    const fills::FillPtr before = this->fill();
    if (!each_.object()) {
      // Each shape keeps whether it overprints, whatever the first one does.
      if (before->overprints) fill.overprints = false;
      // Without a turn the fill is applied to all shapes together, so a fountain is first
      // converted from the frame of the first shape to the page.
      if (fill.as<Fountain>()) fill = fills::fillOnPage(std::move(fill), frame().toPage);
      return shapes_->applyFill(WFillHandle(std::move(fill)));
    }
    // Overprinting is carried over from the old fill of this shape, but not to an empty one, which
    // has nothing to print.
    if (before->overprints && !fill.isNone()) fill.overprints = true;
    letGo(fill, *shapes_->document().version().data().colourStyles);
    each_.give(looks_(before, std::move(fill)));
  }
  static fills::FillPtr fillOfLetters(const document::Node& object) {
    return firstOfLetters(object, &text::CharacterFormat::fill, &document::Node::fill);
  }
  /// False for what has one fill as a whole.
  bool changeLetters(document::NodeId id, const std::function<void()>& call) const {
    const document::Node& object = *shapes_->document().version().find(id);
    if (!fillOfLetters(object)) return false;
    const auto text = makeCom<coVGText>(shapes_->drawing(), shapes_->document().handle(object));
    const text::Range letters = document::rangeOfFrame(object);
    // From here on the other methods pass their work to the source for these letters, so the same
    // call serves shapes and letters alike.
    const Meanwhile<FillSourcePtr> here(letters_,
                                        text->range(letters.begin, letters.end)->fill()->source());
    letters_->forEachPart(call);
    return true;
  }
  /// A group has no fill itself.
  std::vector<document::NodeId> objects() const {
    const document::Version& version = shapes_->document().version();
    std::vector<document::NodeId> shapes = document::idsOf(shapes_->subject());
    const bool isObject = shapes.size() == 1 && version.find(shapes.front())->treeNodeType ==
                                                    document::TreeNodeType::object;
    // A single plain object is taken as it is; groups and larger selections are first resolved
    // into the objects they stand for.
    return isObject ? shapes : objectsMeant(version, shapes, document::toChange);
  }
  /// The one that is changed now, or the first that can be filled: a symbol or a photograph may lie
  /// before it. Where there is none, the first that is seen.
  const document::Node* present() const {
    const document::Version& version = shapes_->document().version();
    if (each_.object()) return version.find(each_.object());
    const document::Node* seen = nullptr;
    for (const WNodeHandle& shape : shapes_->subject()) {
      const std::vector<document::NodeId> nodes{shape.GetStaticID()};
      for (const document::NodeId free : objectsMeant(version, nodes, document::toChange))
        if (canGetLook(*version.find(free))) return version.find(free);
      const auto pieces = piecesOf(version, nodes, {});
      // Only the first piece is remembered, and the search goes on, since a later shape may still
      // be one that can be filled. With nothing there the result is null, which the callers test
      // for.
      if (!seen && !pieces.empty()) seen = pieces.front();
    }
    return seen;
  }

  ComPtr<ShapeMembers> shapes_;
  mutable OneByOne<fills::FillPtr> each_;
  mutable SharedLooks<fills::Fill> looks_;
  /// Of a text in several colours, while these are changed.
  mutable FillSourcePtr letters_;
};

/// As large as a tile is at first.
fills::Frame anyFrame() {
  constexpr std::int32_t side = 2 * unitsPerInch;
  return {{0, side, side, 0}, {}};
}

// The letters do their own reading and writing; the frame is that of the whole text they stand in,
// not of the letters chosen.
class FillOfLetters : public FillSource {
 public:
  explicit FillOfLetters(LookOfLetters<fills::Fill> letters) : letters_(std::move(letters)) {}

  const DocumentBound& owner() const override { return *letters_.owner; }
  fills::FillPtr fill() const override {
    return std::make_shared<const fills::Fill>(letters_.read());
  }
  void set(fills::Fill fill) const override { letters_.write(std::move(fill)); }
  fills::Frame frame() const override {
    const document::Version& version = owner().document().version();
    return frameOfFill(*version.find(letters_.text.GetStaticID()));
  }
  void forEachPart(const std::function<void()>& call) const override { letters_.forEach(call); }

 private:
  LookOfLetters<fills::Fill> letters_;
};

class FreeFill : public FillSource {
 public:
  FreeFill(ComPtr<coVGDocument> owner, fills::Fill fill)
      : owner_(std::move(owner)), fill_(std::make_shared<const fills::Fill>(std::move(fill))) {}

  const DocumentBound& owner() const override { return *owner_; }
  fills::FillPtr fill() const override { return fill_; }
  void set(fills::Fill fill) const override {
    // A new fill replaces the old one and does not alter it, so whoever still holds the earlier
    // pointer sees no change.
    fill_ = std::make_shared<const fills::Fill>(std::move(fill));
  }
  fills::Frame frame() const override { return anyFrame(); }

 private:
  ComPtr<coVGDocument> owner_;
  mutable fills::FillPtr fill_;
};

}  // namespace

// Converts to a common upright frame, and take() converts back from it. A fountain taken from one
// turned shape thus runs the same way on the page in another.
fills::Fill FillSource::handedOut() const {
  return turned(*fill(), frame(), anyFrame());
}
void FillSource::take(const fills::Fill& handedOut) const {
  set(turned(handedOut, anyFrame(), frame()));
}

FillSourcePtr fillOf(ComPtr<ShapeMembers> shapes) {
  return std::make_shared<FillOfShapes>(std::move(shapes));
}
FillSourcePtr fillOf(LookOfLetters<fills::Fill> letters) {
  return std::make_shared<FillOfLetters>(std::move(letters));
}
FillSourcePtr freeFill(WVGDoc& document, fills::Fill fill) {
  return std::make_shared<FreeFill>(documentObject(document), std::move(fill));
}

void FillPart::failAsOther() {
  com::fail(E_FAIL, texts::automationOtherFill);
}

// The functions hold the source and not this object, and check its owner at each use, as the
// colour may be kept for long.
ComPtr<coVGColor> FillPart::colour(ReadColour read, WriteColour write) const {
  const auto now = [source = source_, read = std::move(read)] {
    source->owner().checkAlive();
    return read(*source->fill());
  };
  const auto change = [source = source_, write = std::move(write)](const colour::Colour& colour) {
    source->owner().checkAlive();
    // Starts from the fill as it is now, so that other changes made since the colour was handed
    // out are not undone.
    fills::Fill changed = *source->fill();
    write(changed, colour);
    source->set(std::move(changed));
  };
  return makeCom<coVGColor>(ComPtr<IDispatch>(const_cast<FillPart*>(this)), now, change);
}

// Null and a colour that is none both fail, so callers for whom a colour is optional test the
// pointer first.
colour::Colour needColour(const ComPtr<coVGColor>& colour) {
  if (!colour || colour->colour().isNone()) com::fail(E_FAIL, texts::automationNoColour);
  return colour->colour();
}
