#include "module/automation/FillSource.h"

#include "document/Node.h"
#include "document/operations/Properties.h"
#include "geometry/Bounds.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGDocument.h"
#include "module/docview/WVGDoc.h"

namespace {

class FillOfShapes : public FillSource {
 public:
  explicit FillOfShapes(ComPtr<ShapeMembers> shapes) : shapes_(std::move(shapes)) {}

  const DocumentBound& owner() const override { return *shapes_; }
  fills::FillPtr fill() const override {
    static const auto none = std::make_shared<const fills::Fill>();
    const document::Node* const object = first();
    return object && object->fill ? object->fill : none;
  }
  void set(fills::Fill fill) const override { shapes_->applyFill(WFillHandle(std::move(fill))); }
  fills::Frame frame() const override {
    const document::Node* const object = first();
    if (!object || !object->path) return {};
    return {geometry::bounds(*object->path), object->transformation};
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

class FillOfOther : public FillSource {
 public:
  FillOfOther(ComPtr<DocumentBound> owner, std::function<fills::Fill()> read,
              std::function<void(fills::Fill)> write)
      : owner_(std::move(owner)), read_(std::move(read)), write_(std::move(write)) {}

  const DocumentBound& owner() const override { return *owner_; }
  fills::FillPtr fill() const override { return std::make_shared<const fills::Fill>(read_()); }
  void set(fills::Fill fill) const override { write_(std::move(fill)); }
  fills::Frame frame() const override { return anyFrame(); }

 private:
  ComPtr<DocumentBound> owner_;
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

FillSourcePtr fillOf(ComPtr<ShapeMembers> shapes) {
  return std::make_shared<FillOfShapes>(std::move(shapes));
}
FillSourcePtr fillOf(ComPtr<DocumentBound> owner, std::function<fills::Fill()> read,
                     std::function<void(fills::Fill)> write) {
  return std::make_shared<FillOfOther>(std::move(owner), std::move(read), std::move(write));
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
  return makeCom<coVGColor>(now, change);
}

colour::Colour needColour(const ComPtr<coVGColor>& colour) {
  if (!colour || colour->colour().isNone()) com::fail(E_FAIL, "automation.no-colour");
  return colour->colour();
}
