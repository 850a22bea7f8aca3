// The fill of an object. What is changed here changes there, as one step.
#pragma once

#include "fills/Fill.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGColor.h"

class ShapeMembers;

class coVGFill : public com::Object {
 public:
  explicit coVGFill(ComPtr<ShapeMembers> shapes);
  ~coVGFill() override;
  static const com::Class& type();
  void checkAlive() const override;
  com::Steps* steps() const override;

  fills::FillKind kind() const;
  ComPtr<coVGColor> uniformColor() const;
  void setUniformColor(ComPtr<coVGColor> colour);
  void applyNoFill();

  /// That of the first object: a group has none itself.
  const fills::Fill& fill() const;

 private:
  void apply(fills::Fill fill) const;

  ComPtr<ShapeMembers> shapes_;
};
