// What the user interface asks about the selection before it offers a command, for macros.
#pragma once

#include "module/automation/Bound.h"
#include "module/selection/WSelectionInfo.h"

class coVGPeer;
class coVGShape;

class coVGSelectionInformation : public DocumentBound {
 public:
  explicit coVGSelectionInformation(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<IDispatch> parent() const;
  template <auto question>
  auto ask() const {
    return (info().*question)();
  }
  /// Null for none.
  template <auto question>
  ComPtr<coVGShape> shape() const {
    return shapeOf((info().*question)());
  }
  /// What an extrusion shows, or else what it is made from.
  ComPtr<coVGShape> extrusion() const;
  /// 0 for none, or a shape that is not distorted: otherwise counted from 0 as well.
  int distortion() const;
  bool isEditableText() const;
  template <bool answer>
  bool always() const {
    return answer;
  }
  ComPtr<coVGShape> noShape() const { return nullptr; }

 private:
  const WSelectionInfo& info() const;
  ComPtr<coVGShape> shapeOf(WNodeHandle node) const;
};
