// What pages and layers answer about the shapes on them.
#pragma once

#include "module/automation/coVGShapes.h"

class coVGTreeNode;

class ShapeHolder : public NodeBound {
 public:
  ComPtr<coVGShapes> shapes() const { return makeCom<coVGShapes>(drawing(), node()); }
  ComPtr<coVGShapes> selectableShapes() const {
    return makeCom<coVGShapes>(drawing(), node(), true);
  }
  ComPtr<coVGShape> findShape(const std::string& name, kvtShapeType type, int staticId,
                              bool isRecursive) const {
    return shapes()->findShape(name, type, staticId, isRecursive);
  }
  ComPtr<coVGShapeRange> findShapes(const std::string& name, kvtShapeType type,
                                    bool isRecursive) const {
    return shapes()->findShapes(name, type, isRecursive);
  }
  ComPtr<coVGTreeNode> treeNode() const;

 protected:
  using NodeBound::NodeBound;

  /// In TreeNodes.cpp.
  static std::vector<com::Row> nodeRows();
  static std::vector<com::Row> shapeRows() {
    using H = ShapeHolder;
    return {
        com::property("Shapes", &H::shapes),
        com::property("SelectableShapes", &H::selectableShapes),
        com::method("FindShape", &H::findShape,
                    "Name=\"\", Type=kvtNoShape, StaticID=0, Recursive=True"),
        com::method("FindShapes", &H::findShapes, "Name=\"\", Type=kvtNoShape, Recursive=True"),
    };
  }
};
