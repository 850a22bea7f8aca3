#include "module/automation/coVGFill.h"

#include "document/Node.h"
#include "document/operations/Properties.h"
#include "module/automation/ShapeMembers.h"
#include "module/docview/WVGDoc.h"

namespace {

/// That of the first object: a group has none itself.
fills::Fill fillOf(const ShapeMembers& shapes) {
  for (const WNodeHandle& shape : shapes.subject()) {
    const document::Version& version = shapes.document().version();
    for (const document::NodeId id : document::objectsBelow(version, {shape.GetStaticID()})) {
      const document::Node& node = *version.find(id);
      return node.fill ? *node.fill : fills::Fill();
    }
  }
  return {};
}

}  // namespace

coVGFill::coVGFill(ComPtr<com::Object> owner, std::function<fills::Fill()> read,
                   std::function<void(fills::Fill)> apply)
    : Object(type()), owner_(std::move(owner)), read_(std::move(read)), apply_(std::move(apply)) {}
coVGFill::coVGFill(ComPtr<ShapeMembers> shapes)
    : coVGFill(
          shapes, [shapes] { return fillOf(*shapes); },
          [shapes](fills::Fill fill) { shapes->applyFill(WFillHandle(std::move(fill))); }) {}
coVGFill::~coVGFill() = default;

void coVGFill::checkAlive() const {
  owner_->checkAlive();
}
com::Steps* coVGFill::steps() const {
  return owner_->steps();
}

fills::FillKind coVGFill::kind() const {
  return fill().kind();
}

ComPtr<coVGColor> coVGFill::uniformColor() const {
  const fills::Fill now = fill();
  const fills::Uniform* const uniform = now.as<fills::Uniform>();
  const auto change = [owner = owner_, apply = apply_](const colour::Colour& colour) {
    owner->checkAlive();
    apply(fills::Fill(colour));
  };
  return makeCom<coVGColor>(uniform ? uniform->colour : colour::Colour::black(), change);
}

void coVGFill::setUniformColor(ComPtr<coVGColor> colour) {
  apply_(colour ? fills::Fill(colour->colour()) : fills::Fill());
}

void coVGFill::applyNoFill() {
  apply_({});
}

const com::Class& coVGFill::type() {
  using F = coVGFill;
  static const com::Class type(
      "Fill", {
                  com::property("Type", &F::kind),
                  com::property("UniformColor", &F::uniformColor, &F::setUniformColor),
                  com::method("ApplyUniformFill", &F::setUniformColor, "Color"),
                  com::method("ApplyNoFill", &F::applyNoFill),
              });
  return type;
}
