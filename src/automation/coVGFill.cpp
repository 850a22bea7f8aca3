#include "module/automation/coVGFill.h"

#include "document/Node.h"
#include "document/operations/Properties.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"

coVGFill::coVGFill(ComPtr<coVGShape> shape) : Object(type()), shape_(std::move(shape)) {}
coVGFill::~coVGFill() = default;

void coVGFill::checkAlive() const {
  shape_->checkAlive();
}
com::Steps* coVGFill::steps() const {
  return shape_->steps();
}

const fills::Fill& coVGFill::fill() const {
  static const fills::Fill none;
  const document::Node& node = shape_->data();
  return node.fill ? *node.fill : none;
}

void coVGFill::apply(fills::Fill fill) const {
  need(LogFill({shape_->document(), shape_->subject()}, WFillHandle(std::move(fill))));
}

fills::FillKind coVGFill::kind() const {
  return fill().kind();
}

ComPtr<coVGColor> coVGFill::uniformColor() const {
  const fills::Uniform* const uniform = fill().as<fills::Uniform>();
  const ComPtr<coVGShape> shape = shape_;
  const auto change = [shape](const colour::Colour& colour) {
    shape->checkAlive();
    need(LogFill({shape->document(), shape->subject()}, WFillHandle(fills::Fill(colour))));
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
