// What a clone takes over from its original.
#pragma once

#include "document/Links.h"
#include "module/automation/ShapePart.h"

class coVGCloneLink : public ShapePart {
 public:
  coVGCloneLink(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  ComPtr<coVGShape> original() const;
  /// `part` leads to one of the things that it may have of its own.
  template <auto part>
  bool isLinked() const;
  /// To have something of its own it has to be changed.
  template <auto part>
  void link(bool on) const;
  void linkAll() const;

 private:
  void takeOver(document::OwnOfClone parts) const;
};
