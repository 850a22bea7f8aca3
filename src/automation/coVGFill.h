// The fill of an object. What is changed here changes there, as one step.
#pragma once

#include "fills/Fill.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGColor.h"

class coVGShape;

class coVGFill : public com::Object {
 public:
  explicit coVGFill(ComPtr<coVGShape> shape);
  ~coVGFill() override;
  static const com::Class& type();
  void checkAlive() const override;
  com::Steps* steps() const override;

  fills::FillKind kind() const;
  ComPtr<coVGColor> uniformColor() const;
  void setUniformColor(ComPtr<coVGColor> colour);
  void applyNoFill();

 private:
  const fills::Fill& fill() const;
  void apply(fills::Fill fill) const;

  ComPtr<coVGShape> shape_;
};
