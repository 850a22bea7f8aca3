// A shape that holds others, which show within its outline.
#pragma once

#include "module/automation/ShapePart.h"

class coVGShapeRange;
class coVGShapes;

class coVGInsetra : public ShapePart {
 public:
  coVGInsetra(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  ComPtr<coVGShapes> shapes() const;
  /// Whether they go with it when it is moved or transformed.
  bool isFollowed() const;
  void setFollowed(bool on) const;
  void enter() const;
  /// With all that is open inside it.
  void leave() const;
  ComPtr<coVGShapeRange> extract() const;

 private:
  const document::Node& contents() const;
};
