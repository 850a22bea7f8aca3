// A document as it is at one moment. Copying one costs next to nothing and it never changes, so any
// thread may read it for as long as it likes while the user goes on drawing.
//
//   const Version version = document.latest();
//   for (const Node* page : version.pages())
//     for (const Node* object : version.drawn(*page, area)) paint(*object);
//
// Pointers to nodes are good for as long as the version, or a copy of it, lives.
#pragma once

#include <memory>
#include <vector>

#include "document/Node.h"
#include "document/NodeTable.h"

namespace document {

struct DocumentData;
}  // namespace document
class CTransactionMgr;
class WPrefsDoc;
class ZAdadTransDoc;
namespace document {

class Version {
 public:
  /// Null when there is no such node in this version.
  const Node* find(NodeId id) const { return nodes_.find(id); }
  std::size_t nodeCount() const { return nodes_.size(); }

  /// Styles, page set-up, object-data fields and whatever else belongs to the document as a whole.
  const DocumentData& data() const { return *data_; }
  const WPrefsDoc& preferences() const { return *preferences_; }

  /// In their order, without the master page.
  std::vector<const Node*> pages() const;
  const Node& masterPage() const { return *find(document::masterPage); }
  const Node* pageOf(const Node& node) const;
  /// The same of where it is seen now: what all pages share, on the active one.
  const Node* pageShowing(const Node& node) const;
  const Node* layerOf(const Node& node) const;

  const Node* parent(const Node& node) const { return find(node.parent); }
  /// Calls `see(const Node&)` for each child, the hindmost first: drawing order.
  template <class See>
  void forEachChild(const Node& node, See&& see) const {
    node.children.fromBack([&](NodeId id) { see(*find(id)); });
  }

  /// The room a node takes: of a group or layer that of all its members.
  const Extent& extent(const Node& node) const;
  /// The box of the geometry; empty when there is none.
  const Rect& box(const Node& node) const { return extent(node).shape; }
  /// The box of all that is painted, outlines too.
  const Rect& paintedBox(const Node& node) const { return extent(node).painted; }

  /// The objects (no groups, but their members) of a page that touch the area, the hindmost first.
  std::vector<const Node*> objectsIn(const Node& page, const Rect& area) const;
  /// What a page shows in an area, the hindmost first: objects of visible layers, those of the
  /// master page's layers among them.
  std::vector<const Node*> drawn(const Node& page, const Rect& area) const;
  /// What is seen only in the frames of the onion skin.
  std::vector<const Node*> drawnBeside(const Node& page, const Rect& area) const;
  /// Whether the node, all it lies in and its layer are visible now.
  bool isVisible(const Node& node) const;
  /// The same of the node alone: it is not hidden, and seen in the active frame.
  bool isShown(const Node& node) const;

  /// The same drawing with another frame of its animation in sight, and no onion skin.
  Version atFrame(int frame) const;
  /// The same with another page as the active one. What is open for editing is closed there.
  Version atPage(const Node& page) const;
  /// Whether it is the other node or lies in it.
  bool isWithin(const Node& node, NodeId other) const;
  /// Whether `a` is painted before `b`. Both lie on one page.
  bool isBehind(const Node& a, const Node& b) const;

  /// Whether nothing was changed between the two, wherever the user works in them.
  bool isSameAs(const Version& other) const;
  /// Whether all that is seen in them is the same, too. Takes no time.
  bool showsSameAs(const Version& other) const;
  /// The same for who remembers what he has found out about it: the draft from which it comes may
  /// go on with its data.
  Version toKeep() const;

 private:
  /// Whatever its layer is.
  bool isObjectVisible(const Node& object) const;
  template <class IsSeen>
  std::vector<const Node*> gathered(const Node& page, const Rect& area, IsSeen&& isSeen) const;

  friend class Assembly;
  friend class Draft;
  friend class ::ZAdadTransDoc;
  friend class ::CTransactionMgr;
  friend std::vector<struct Change> diff(const Version& a, const Version& b);

  NodeTable nodes_;
  std::shared_ptr<const DocumentData> data_;
  std::shared_ptr<const WPrefsDoc> preferences_;
};

/// A node that differs between two versions; null where it is not there.
struct Change {
  const Node* before = nullptr;
  const Node* after = nullptr;
};

/// What differs from `a` to `b`, nodes above a changed one too. Costs as much as has changed.
std::vector<Change> diff(const Version& a, const Version& b);

}  // namespace document
