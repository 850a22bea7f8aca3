// The fill of an object. What is changed here changes there, as one step.
#pragma once

#include <functional>

#include "fills/Fill.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGColor.h"

class ShapeMembers;

class coVGFill : public com::Object {
 public:
  explicit coVGFill(ComPtr<ShapeMembers> shapes);
  /// Of anything else that has one.
  coVGFill(ComPtr<com::Object> owner, std::function<fills::Fill()> read,
           std::function<void(fills::Fill)> apply);
  ~coVGFill() override;
  static const com::Class& type();
  void checkAlive() const override;
  com::Steps* steps() const override;

  fills::FillKind kind() const;
  ComPtr<coVGColor> uniformColor() const;
  void setUniformColor(ComPtr<coVGColor> colour);
  void applyNoFill();

  fills::Fill fill() const { return read_(); }

 private:
  ComPtr<com::Object> owner_;
  std::function<fills::Fill()> read_;
  std::function<void(fills::Fill)> apply_;
};
