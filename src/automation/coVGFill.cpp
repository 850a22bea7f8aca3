#include "module/automation/coVGFill.h"

#include "document/Node.h"
#include "document/operations/Properties.h"
#include "module/automation/ShapeMembers.h"
#include "module/docview/WVGDoc.h"

coVGFill::coVGFill(ComPtr<ShapeMembers> shapes) : Object(type()), shapes_(std::move(shapes)) {}
coVGFill::~coVGFill() = default;

void coVGFill::checkAlive() const {
  shapes_->checkAlive();
}
com::Steps* coVGFill::steps() const {
  return shapes_->steps();
}

const fills::Fill& coVGFill::fill() const {
  static const fills::Fill none;
  for (const WNodeHandle& shape : shapes_->subject()) {
    const document::Version& version = shapes_->document().version();
    for (const document::NodeId id : document::objectsBelow(version, {shape.GetStaticID()})) {
      const document::Node& node = *version.find(id);
      return node.fill ? *node.fill : none;
    }
  }
  return none;
}

void coVGFill::apply(fills::Fill fill) const {
  shapes_->applyFill(WFillHandle(std::move(fill)));
}

fills::FillKind coVGFill::kind() const {
  return fill().kind();
}

ComPtr<coVGColor> coVGFill::uniformColor() const {
  const fills::Uniform* const uniform = fill().as<fills::Uniform>();
  const ComPtr<ShapeMembers> shapes = shapes_;
  const auto change = [shapes](const colour::Colour& colour) {
    shapes->checkAlive();
    shapes->applyFill(WFillHandle(fills::Fill(colour)));
  };
  return makeCom<coVGColor>(uniform ? uniform->colour : colour::Colour::black(), change);
}

void coVGFill::setUniformColor(ComPtr<coVGColor> colour) {
  apply(colour ? fills::Fill(colour->colour()) : fills::Fill());
}

void coVGFill::applyNoFill() {
  apply({});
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
