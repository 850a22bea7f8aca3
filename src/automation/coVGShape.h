// An object of a drawing.
#pragma once

#include "module/automation/coVGFill.h"

class coVGDataItems;
class coVGProperties;

class coVGShape : public NodeBound {
 public:
  coVGShape(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : NodeBound(type(), std::move(drawing), node) {}
  static const com::Class& type();

  ComPtr<coVGProperties> properties() const;
  std::string name() const;
  void setName(const std::string& name);
  com::Width width() const;
  com::Height height() const;
  ComPtr<coVGFill> fill();
  ComPtr<coVGDataItems> objectData();
  void remove();
};
