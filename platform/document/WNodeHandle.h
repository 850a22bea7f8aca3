// The handle by which the whole program names an object, layer or page of a document. It can be
// kept for ever: after a delete, or when the document is closed, it is simply false, and every
// question is answered as for a node that isn't there.
#pragma once

#include <string>

#include "base/Geometry.h"
#include "document/NodeTypes.h"

class ZAdadTransDoc;

namespace document {
struct Node;
class DocumentKey;
class Version;
}  // namespace document

class WNodeHandle {
 public:
  WNodeHandle() = default;
  WNodeHandle(const document::DocumentKey* document, document::NodeId id)
      : document_(document), id_(id) {}

  /// Whether it names a node that is there now.
  explicit operator bool() const { return NodeInUse(); }
  bool NodeInUse() const;
  friend bool operator==(const WNodeHandle&, const WNodeHandle&) = default;

  /// Null when the document is closed.
  ZAdadTransDoc* GetDocument() const;
  document::NodeId GetStaticID() const { return id_; }

  document::TreeNodeType GetTreeNodeType() const;
  document::PathType GetPathType() const;
  bool IsStructuralObject() const;
  bool IsNormalObject() const;
  bool IsPage() const;
  bool IsLayer() const;

  WNodeHandle GetAbove() const;
  /// The first child, which lies in front of the others. Of the selector: the first selected
  /// object.
  WNodeHandle GetBelow() const;
  WNodeHandle GetLastChild() const;
  /// The sibling behind this one.
  WNodeHandle GetNext() const;
  WNodeHandle GetPrev() const;
  /// The next selected object in the order of selection.
  WNodeHandle GetAux() const;

  bool GetVisible() const;
  bool GetLocked() const;
  bool GetNodeSelected() const;
  /// Without outline.
  Rect GetObjectBBox() const;
  /// With everything that is painted.
  Rect GetPreviewBBox() const;
  std::string GetName() const;

 private:
  WNodeHandle to(document::NodeId id) const {
    return id == document::noNode ? WNodeHandle() : WNodeHandle(document_, id);
  }

  const document::DocumentKey* document_ = nullptr;
  document::NodeId id_ = document::noNode;
};

template <>
struct std::hash<WNodeHandle> {
  size_t operator()(const WNodeHandle& node) const noexcept {
    return std::hash<document::NodeId>()(node.GetStaticID());
  }
};
