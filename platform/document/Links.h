// What ties nodes of a document to each other: clones to their masters, dimensions to what they
// measure, effects to what they are made from, frames of text to the next one.
//
// When a node changes, everything that follows it is rebuilt in the same step, by the function that
// its kind has registered. Links always hold in both directions; Draft::link() sees to that.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Geometry.h"
#include "document/NodeTypes.h"

namespace document {

class Draft;

/// What a node is to the one that follows it. The numbers stand in files.
enum class LinkRole : std::uint8_t {
  master = 0,   ///< of a clone
  control = 1,  ///< what an effect is made from, and a text follows or fills
  start = 2,    ///< of a blend, a connector or a dimension
  end = 3,
  path = 4,         ///< that a blend runs along
  vertex = 5,       ///< of an angular dimension
  nextFrame = 6,    ///< where a text goes on
  sharedPoint = 7,  ///< an extrusion that lends another one its vanishing point
  definition = 8,   ///< of a symbol, that an instance shows
};

struct Link {
  LinkRole role = LinkRole::control;
  /// None when the node was deleted.
  NodeId node = noNode;
  /// The node's snap point to which it is tied; -1 for none.
  std::int32_t point = -1;
  /// It was led from there, or from any place on the node, to where both ends of a dimension lie
  /// level, or has lost its own corner, and lies that far from it.
  bool isApart = false;
  /// How far that is: it goes on from there when the point is gone, or was none.
  Point away{};

  /// Whether it lies on that point.
  bool isOnPoint() const { return point != -1 && !isApart; }
  /// The same tie to another point.
  Link on(NodeId other, std::int32_t there) const { return {role, other, there, isApart, away}; }

  friend bool operator==(const Link&, const Link&) = default;
};

/// What a clone no longer takes over from its master.
struct OwnOfClone {
  bool fill : 1 = false;
  bool outline : 1 = false;
  bool shape : 1 = false;
  bool transformation : 1 = false;
  bool colourMask : 1 = false;

  friend bool operator==(const OwnOfClone&, const OwnOfClone&) = default;
};

struct Links {
  std::vector<Link> to;
  /// The nodes that have links to this one. Draft::link() keeps them.
  std::vector<NodeId> followers;
  OwnOfClone own;

  friend bool operator==(const Links&, const Links&) = default;

  bool isEmpty() const { return to.empty() && followers.empty(); }
  /// noNode when there is no link of that role.
  NodeId find(LinkRole role) const {
    for (const Link& link : to) {
      if (link.role == role) return link.node;
    }
    return noNode;
  }
};

/// Who else an operation concerns when it is told to work on one of those that belong together:
/// effects and what they are made from, words and the shape that they fill.
enum class Partners : std::uint8_t {
  controls,  ///< an effect stands for what it is made from, and follows that; words are themselves
  places,    ///< the same, but words go and turn with their shape, whichever is chosen
  together,  ///< all of them keep each other company
  copies,    ///< likewise, but macros that list words or a shape mean no other
  effects,   ///< effects and their controls keep each other company
  whole,     ///< an effect takes along what it is made from, a key frame the others of its object
  none,
};

/// Brings a node up to date with those that it follows, of which some may be gone. It may change,
/// remove and add nodes; those that did not change must be left alone.
using Rebuild = void (*)(Draft& draft, NodeId follower);

/// Registers how nodes of a kind are rebuilt. Called once at the start of the program, by the room
/// that knows the kind. Clones and texts are known here.
void setRebuild(PathType kind, Rebuild rebuild);

/// Rebuilds a node by the function of its kind, if there is one.
void rebuild(Draft& draft, NodeId follower);

}  // namespace document
