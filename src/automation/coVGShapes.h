// What lies right on a page or a layer, or in a group, or is selected. It keeps nothing: each call
// looks at what is there now. A layer that is on every page has what all of them share.
#pragma once

#include "module/automation/coVGShapeRange.h"

class coVGShapes : public DocumentBound {
 public:
  /// Without a holder the page that the user works on.
  coVGShapes(std::shared_ptr<BoundDrawing> drawing, WNodeHandle holder, bool isSelectable = false)
      : DocumentBound(type(), std::move(drawing)), holder_(holder), isSelectable_(isSelectable) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  /// A page, a layer, a group or the drawing.
  ComPtr<IDispatch> parent() const;
  /// Counted from 1, or from the end by -1; or by name, in groups too.
  ComPtr<coVGShape> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  ComPtr<coVGShapeRange> range(const com::Rest& list) const;
  ComPtr<coVGShapeRange> all() const;
  ComPtr<coVGShapeRange> allExcluding(const com::Rest& list) const;
  ComPtr<coVGShape> findShape(const std::string& name, kvtShapeType type, int staticId,
                              bool isRecursive) const;
  ComPtr<coVGShapeRange> findShapes(const std::string& name, kvtShapeType type,
                                    bool isRecursive) const;

 private:
  const document::Node& holder() const;
  bool isSelection() const { return holder_.GetStaticID() == document::selector; }
  /// What it begins with: layers of a page, or else shapes.
  std::vector<document::NodeId> tops() const;
  std::vector<document::NodeId> members() const;
  /// What all shapes hang on, the front ones first: their places lead to them at once. Nothing
  /// where each has to be looked at.
  std::optional<std::vector<const document::Children*>> lists() const;
  /// noNode for what is not there.
  document::NodeId meant(const VARIANT& index, const std::vector<document::NodeId>& members) const;

  WNodeHandle holder_;
  bool isSelectable_;
};
