// What a node of the object tree is.
#pragma once

#include <cstdint>

namespace document {

/// Names a node for ever: a number is never given twice in a document.
using NodeId = std::uint64_t;
constexpr NodeId noNode = 0;

/// Nodes that every document has. Below the first lie its pages; below the second the master page,
/// whose layers show on all pages; below the third the definitions of symbols. The selector stands
/// for whatever is selected.
constexpr NodeId pagesRoot = 1;
constexpr NodeId masterRoot = 2;
constexpr NodeId symbolRoot = 3;
constexpr NodeId selector = 4;
constexpr NodeId masterPage = 5;

/// A node's level in the tree.
enum class TreeNodeType : std::uint8_t {
  none = 0,
  object = 1,
  group = 2,
  linkGroup = 3,
  symbolInstance = 4,
  root = 16,
  pageHolder = 17,
  page = 18,
  layer = 19,
};

constexpr bool isStructural(TreeNodeType type) {
  return type >= TreeNodeType::root;
}

/// What kind of object or layer it is. Plain groups and ordinary layers have none.
enum class PathType : std::uint8_t {
  none = 0,
  rectangle = 1,
  ellipse = 2,
  curve = 3,
  artisticText = 4,
  bitmap = 5,
  paragraphText = 6,
  blend = 7,
  extrude = 8,
  embedded = 10,
  gridLayer = 11,
  guidesLayer = 12,
  contour = 15,
  dimension = 16,
  desktopLayer = 17,
  contentsLayer = 18,
  polygon = 20,
  bevel = 21,
  guideline = 22,
  dropShadow = 23,
  webLayer = 24,
  formObject = 25,
  activeObject = 26,
  object3D = 27,
  artisticMedia = 28,
  connector = 29,
  filterObject = 31,
  mesh = 32,
  selector = 33,
  audioLayer = 34,
  sound = 35,
  chart = 36,
  liveShape = 37,
  componentObject = 38,
  componentEffect = 39,
  behaviourLayer = 40,
  frameBehaviour = 41,
};

}  // namespace document
