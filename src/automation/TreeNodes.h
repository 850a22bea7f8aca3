// The object tree of a drawing, for macros that want to see or change it node by node: pages,
// layers, groups and their members. The first child lies in front of the others.
#pragma once

#include "document/Draft.h"
#include "module/automation/Bound.h"
#include "module/automation/ShapeType.h"

class coVGDocument;
class coVGLayer;
class coVGPage;
class coVGShape;
class coVGTreeNodes;

class coVGTreeNode : public DocumentBound {
 public:
  using NodeId = document::NodeId;

  /// A state of the drawing in which a node goes on that is in the drawing no longer, or not yet.
  struct Apart {
    document::Version version;
    NodeId top;
  };
  using ApartPtr = std::shared_ptr<const Apart>;

  coVGTreeNode(std::shared_ptr<BoundDrawing> drawing, NodeId node, ApartPtr apart = nullptr)
      : DocumentBound(type(), std::move(drawing)), node_(node), apart_(std::move(apart)) {}
  static const com::Class& type();
  void checkAlive() const override;

  NodeId id() const { return node_; }
  const document::Node& data() const { return *find(); }
  const document::Version& version() const;

  int kind() const { return int(data().treeNodeType); }
  kvtShapeType shapeType() const;
  ComPtr<coVGShape> shape() const;
  ComPtr<coVGPage> page() const;
  ComPtr<coVGLayer> layer() const;
  ComPtr<coVGDocument> parentDocument() const;
  std::string name() const;
  void setName(const std::string& name);
  /// 0 once it was deleted.
  int number() const { return find() ? int(node_) : 0; }
  bool isInGroup() const;
  bool isSelected() const;
  bool isDescendantOf(ComPtr<coVGTreeNode> other) const;

  // Neighbours; null for none.

  ComPtr<coVGTreeNode> next() const;
  ComPtr<coVGTreeNode> previous() const;
  ComPtr<coVGTreeNode> parent() const;
  ComPtr<coVGTreeNode> firstChild() const { return nodeOf(data().children.front()); }
  ComPtr<coVGTreeNode> lastChild() const { return nodeOf(data().children.back()); }
  ComPtr<coVGTreeNode> child(std::size_t place) const { return nodeOf(data().children.at(place)); }
  /// In the order of selection.
  ComPtr<coVGTreeNode> nextSelected() const;
  ComPtr<coVGTreeNodes> children();

  // Where it lies. False where it can't lie, and nothing has happened then.

  /// It goes on apart from the drawing, until it is put in again.
  bool unlink();
  bool putInFrontOf(ComPtr<coVGTreeNode> target);
  bool putBehind(ComPtr<coVGTreeNode> target);
  /// In front of what lies in there.
  bool putInto(ComPtr<coVGTreeNode> target);
  template <auto end>
  bool moveTo();
  void remove();
  /// Its members take the place of a group.
  bool ungroup();
  /// A copy apart from the drawing.
  ComPtr<coVGTreeNode> backup() const;
  /// Each keeps its place, and looks like the other one from then on.
  void swapObjectData(ComPtr<coVGTreeNode> other);
  /// The members change places.
  void swapGroupData(ComPtr<coVGTreeNode> other);

 private:
  /// Null for one that is gone.
  const document::Node* find() const;
  ComPtr<coVGTreeNode> nodeOf(NodeId node) const;
  document::Subject subject() const { return {document(), {document().handle(node_)}}; }
  void needInDrawing() const;
  void needHere(const ComPtr<coVGTreeNode>& other) const;
  bool isTop() const { return apart_ && apart_->top == node_; }
  bool canMove() const;
  bool put(const document::Spot& spot);
  /// `other`, if any, changes too.
  void edit(const std::function<void(document::Draft&)>& change,
            const coVGTreeNode* other = nullptr) const;

  NodeId node_;
  ApartPtr apart_;
};

/// What lies directly in a node.
class coVGTreeNodes : public com::Object {
 public:
  explicit coVGTreeNodes(ComPtr<coVGTreeNode> parent)
      : Object(type()), parent_(std::move(parent)) {}
  static const com::Class& type();
  void checkAlive() const override { parent_->checkAlive(); }

  /// Counted from 1.
  ComPtr<coVGTreeNode> item(int index) const;
  int count() const { return int(parent_->data().children.size()); }
  ComPtr<com::Items> each() const;

 private:
  ComPtr<coVGTreeNode> parent_;
};

class coVGTreeManager : public DocumentBound {
 public:
  explicit coVGTreeManager(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  /// Whichever that is when it is used.
  ComPtr<coVGLayer> activeLayer() const;
  int selectionCount() const;
  ComPtr<coVGTreeNode> firstSelected() const;
  /// An empty one, in front on the active layer.
  ComPtr<coVGTreeNode> createGroup() const;
  /// One object needs no group. Answers what is there now; null for nothing.
  ComPtr<coVGTreeNode> cleanUpGroup(ComPtr<coVGTreeNode> group) const;
};
