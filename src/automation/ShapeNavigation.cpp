// From a shape to the next one, to what it lies in, and to its clones.
#include "document/Clones.h"
#include "document/Node.h"
#include "document/operations/Containers.h"
#include "module/automation/coVGShapeRange.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"

namespace {

using document::TreeNodeType;

/// How far a walk goes; the numbers stand in macros.
enum Level { group, container, layer, page, drawing };

/// Walks from one shape to another, forwards from the front to the back.
struct Walk {
  bool isForwards;
  int level;
  bool entersGroups;

  WNodeHandle beside(const WNodeHandle& node) const {
    return isForwards ? node.GetNext() : node.GetPrev();
  }
  WNodeHandle firstIn(const WNodeHandle& node) const {
    return isForwards ? node.GetBelow() : node.GetLastChild();
  }
  /// Backwards a group comes after what is in it.
  WNodeHandle entered(const WNodeHandle& node) const {
    if (isForwards || !entersGroups || node.GetTreeNodeType() != TreeNodeType::group) return node;
    const WNodeHandle last = node.GetLastChild();
    return last ? entered(last) : node;
  }
  /// The first shape on a layer or a page, or on those behind it.
  WNodeHandle shapeFrom(WNodeHandle holder) const {
    for (; holder; holder = beside(holder)) {
      const WNodeHandle child = firstIn(holder);
      const WNodeHandle found = child && child.IsStructuralObject() ? shapeFrom(child) : child;
      if (found) return entered(found);
    }
    return {};
  }
  /// Where a walk begins again within what it stays in.
  WNodeHandle again(const WNodeHandle& holder) const {
    const WNodeHandle child = firstIn(holder);
    return child && child.IsStructuralObject() ? shapeFrom(child) : child ? entered(child) : child;
  }

  /// What a container holds hangs below it in one group.
  static bool isContents(const WNodeHandle& group) { return group.GetAbove().IsNormalObject(); }
  bool endsAt(const WNodeHandle& parent) const {
    switch (parent.GetTreeNodeType()) {
      case TreeNodeType::group:
        return level == (isContents(parent) ? container : group);
      case TreeNodeType::layer:
        return level <= layer;
      case TreeNodeType::page:
        return level <= page;
      default:
        return parent.IsStructuralObject();
    }
  }

  WNodeHandle from(WNodeHandle node, bool loops) const {
    if (isForwards && entersGroups && node.GetTreeNodeType() == TreeNodeType::group) {
      if (const WNodeHandle first = node.GetBelow()) return first;
    }
    if (const WNodeHandle next = beside(node)) return entered(next);
    for (WNodeHandle parent = node.GetAbove(); parent; parent = parent.GetAbove()) {
      if (endsAt(parent)) return loops ? again(parent) : WNodeHandle();
      if (parent.IsStructuralObject()) {
        if (const WNodeHandle found = shapeFrom(beside(parent))) return found;
      } else if (isContents(parent)) {
        return parent.GetAbove();
      } else if (!isForwards || parent.GetTreeNodeType() != TreeNodeType::group) {
        return parent;
      } else if (const WNodeHandle next = beside(parent)) {
        return next;
      }
    }
    return {};
  }
};

}  // namespace

ComPtr<coVGShape> coVGShape::next(int level, bool entersGroups, bool loops) const {
  if (isSelection()) return nullptr;
  return boundTo<coVGShape>(drawing(), Walk{true, level, entersGroups}.from(node(), loops));
}
ComPtr<coVGShape> coVGShape::previous(int level, bool entersGroups, bool loops) const {
  if (isSelection()) return nullptr;
  return boundTo<coVGShape>(drawing(), Walk{false, level, entersGroups}.from(node(), loops));
}

ComPtr<coVGShape> coVGShape::containingGroup() const {
  if (isSelection() || !selection::isInGroup(document().version(), data())) return nullptr;
  return boundTo<coVGShape>(drawing(), node().GetAbove());
}
ComPtr<coVGShape> coVGShape::containingShape() const {
  const document::Node* const container = document::containerOf(document().version(), data());
  return container ? boundTo<coVGShape>(drawing(), document().handle(*container)) : nullptr;
}

ComPtr<coVGShapeRange> coVGShape::cloneDependents() const {
  return makeCom<coVGShapeRange>(drawing(), clonesOf(document().version(), data()));
}
bool coVGShape::isInFrontOf(ComPtr<coVGShape> other) const {
  needSingle();
  needHere(other.get());
  return document().version().isBehind(other->data(), data());
}

std::vector<com::Row> coVGShape::navigationRows() {
  using S = coVGShape;
  using com::method;
  using com::property;
  constexpr auto way = "Level=2, EnterGroups=False, Loop=True";
  return {
      method("Next", &S::next, way),
      method("Previous", &S::previous, way),
      property("ContainingGroup", &S::containingGroup),
      property("InsetraParent", &S::containingShape),
      property("CloneDependents", &S::cloneDependents),
      method("IsInFrontOf", &S::isInFrontOf, "Shape"),
  };
}
