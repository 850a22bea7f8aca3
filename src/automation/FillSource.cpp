#include "module/automation/FillSource.h"

#include "display/Play.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "fills/FountainArrow.h"
#include "geometry/Bounds.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGDocument.h"
#include "module/docview/WVGDoc.h"

using fills::Fountain;

std::pair<Angle, Angle> turnOf(const Matrix& toPage) {
  constexpr Angle upright = 90 * angleUnitsPerDegree;
  return {fills::angleOnPage(0, toPage), fills::angleOnPage(upright, toPage)};
}

fills::Frame frameOfFill(const document::Version& version, const document::Node& object) {
  if (object.path) return {geometry::bounds(*object.path), object.transformation};
  if (!document::isText(object)) return {};
  return {display::fillBoxOf(object, version.box(object)), object.transformation};
}

namespace {

/// A fountain that runs on the page as it does in a frame.
Fountain turned(Fountain fountain, const fills::Frame& frame, const Matrix& toPage) {
  if (turnOf(frame.toPage) == turnOf(toPage)) return fountain;
  dropArrow(fountain, frame);
  fountain.angle = fills::angleInObject(fills::angleOnPage(fountain.angle, frame.toPage), toPage);
  return fountain;
}

class FillOfShapes : public FillSource {
 public:
  explicit FillOfShapes(ComPtr<ShapeMembers> shapes) : shapes_(std::move(shapes)) {}

  const DocumentBound& owner() const override { return *shapes_; }
  fills::FillPtr fill() const override {
    static const auto none = std::make_shared<const fills::Fill>();
    const document::Node* const object = first();
    return object && object->fill ? object->fill : none;
  }
  void set(fills::Fill fill) const override {
    // Each shape keeps whether it overprints, whatever the first one does.
    if (this->fill()->overprints) fill.overprints = false;
    const Fountain* const fountain = fill.as<Fountain>();
    if (!fountain) return shapes_->applyFill(WFillHandle(std::move(fill)));
    // The same on the page for all, however they are turned.
    const document::Version version = shapes_->document().version();
    std::map<std::pair<Angle, Angle>, document::Nodes> objects;
    for (const WNodeHandle& shape : shapes_->changeable())
      for (const document::NodeId id : document::objectsBelow(version, {shape.GetStaticID()}))
        objects[turnOf(version.find(id)->transformation)].push_back(shapes_->document().handle(id));
    const fills::Frame from = frame();
    const auto isLikeFirst = [&](const auto& each) { return each.first == turnOf(from.toPage); };
    if (std::ranges::all_of(objects, isLikeFirst))
      return shapes_->applyFill(WFillHandle(std::move(fill)));
    std::vector<Result> results;
    for (const auto& [turn, alike] : objects) {
      const Matrix& toPage = version.find(alike.front().GetStaticID())->transformation;
      fills::Fill own = fill;
      own.content = turned(*fountain, from, toPage);
      results.push_back(LogFill({shapes_->document(), alike}, WFillHandle(std::move(own))));
    }
    needSome(results);
  }
  fills::Frame frame() const override {
    const document::Node* const object = first();
    return object ? frameOfFill(shapes_->document().version(), *object) : fills::Frame();
  }

 private:
  /// A group has no fill itself.
  const document::Node* first() const {
    for (const WNodeHandle& shape : shapes_->subject()) {
      const document::Version& version = shapes_->document().version();
      const auto objects = document::objectsBelow(version, {shape.GetStaticID()});
      if (!objects.empty()) return version.find(objects.front());
    }
    return nullptr;
  }

  ComPtr<ShapeMembers> shapes_;
};

/// As large as a tile is at first.
fills::Frame anyFrame() {
  constexpr std::int32_t side = 2 * unitsPerInch;
  return {{0, side, side, 0}, {}};
}

class FillOfLetters : public FillSource {
 public:
  FillOfLetters(ComPtr<DocumentBound> owner, WNodeHandle text, std::function<fills::Fill()> read,
                std::function<void(fills::Fill)> write)
      : owner_(std::move(owner)), text_(text), read_(std::move(read)), write_(std::move(write)) {}

  const DocumentBound& owner() const override { return *owner_; }
  fills::FillPtr fill() const override { return std::make_shared<const fills::Fill>(read_()); }
  void set(fills::Fill fill) const override { write_(std::move(fill)); }
  fills::Frame frame() const override {
    const document::Version& version = owner_->document().version();
    return frameOfFill(version, *version.find(text_.GetStaticID()));
  }

 private:
  ComPtr<DocumentBound> owner_;
  WNodeHandle text_;
  std::function<fills::Fill()> read_;
  std::function<void(fills::Fill)> write_;
};

class FreeFill : public FillSource {
 public:
  FreeFill(ComPtr<coVGDocument> owner, fills::Fill fill)
      : owner_(std::move(owner)), fill_(std::make_shared<const fills::Fill>(std::move(fill))) {}

  const DocumentBound& owner() const override { return *owner_; }
  fills::FillPtr fill() const override { return fill_; }
  void set(fills::Fill fill) const override {
    fill_ = std::make_shared<const fills::Fill>(std::move(fill));
  }
  fills::Frame frame() const override { return anyFrame(); }

 private:
  ComPtr<coVGDocument> owner_;
  mutable fills::FillPtr fill_;
};

}  // namespace

fills::Fill FillSource::handedOut() const {
  fills::Fill fill = *this->fill();
  if (const Fountain* const fountain = fill.as<Fountain>())
    fill.content = turned(*fountain, frame(), Matrix());
  return fill;
}
void FillSource::take(fills::Fill handedOut) const {
  if (const Fountain* const fountain = handedOut.as<Fountain>())
    handedOut.content = turned(*fountain, anyFrame(), frame().toPage);
  set(std::move(handedOut));
}

FillSourcePtr fillOf(ComPtr<ShapeMembers> shapes) {
  return std::make_shared<FillOfShapes>(std::move(shapes));
}
FillSourcePtr fillOf(ComPtr<DocumentBound> owner, WNodeHandle text,
                     std::function<fills::Fill()> read, std::function<void(fills::Fill)> write) {
  return std::make_shared<FillOfLetters>(std::move(owner), text, std::move(read), std::move(write));
}
FillSourcePtr freeFill(WVGDoc& document, fills::Fill fill) {
  return std::make_shared<FreeFill>(documentObject(document), std::move(fill));
}

void FillPart::failAsOther() {
  com::fail(E_FAIL, "automation.other-fill");
}

ComPtr<coVGColor> FillPart::colour(ReadColour read, WriteColour write) const {
  const auto now = [source = source_, read = std::move(read)] {
    source->owner().checkAlive();
    return read(*source->fill());
  };
  const auto change = [source = source_, write = std::move(write)](const colour::Colour& colour) {
    source->owner().checkAlive();
    fills::Fill changed = *source->fill();
    write(changed, colour);
    source->set(std::move(changed));
  };
  return makeCom<coVGColor>(ComPtr<IDispatch>(const_cast<FillPart*>(this)), now, change);
}

colour::Colour needColour(const ComPtr<coVGColor>& colour) {
  if (!colour || colour->colour().isNone()) com::fail(E_FAIL, "automation.no-colour");
  return colour->colour();
}
