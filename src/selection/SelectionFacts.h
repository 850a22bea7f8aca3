// What one walk over the selected objects finds out about them.
#pragma once

#include <bitset>
#include <cstdint>
#include <functional>
#include <memory>

#include "document/Selection.h"
#include "document/Version.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

/// A property as the selected objects have it: common to all, or differing.
template <class Value, class Same = std::equal_to<>>
struct CommonProperty {
  bool isKnown = false;
  bool differs = false;
  /// Of the first object.
  Value value{};

  void add(const Value& other) {
    if (!isKnown) {
      value = other;
      isKnown = true;
    } else if (!differs && !Same()(value, other)) {
      differs = true;
    }
  }
  /// Null when no object has it, or they differ.
  const Value* common() const { return isKnown && !differs ? &value : nullptr; }
};

namespace selection {

/// As the user sees it.
enum class Kind : std::uint8_t {
  nothing,
  several,
  group,
  curve,
  rectangle,
  ellipse,
  polygon,
  text,
  bitmap,
  guideline,
  dimension,
  callout,
  connector,
  blend,
  contour,
  extrusion,
  symbol,
  shadow,
  brushStroke,
  other
};

Kind kindOf(const document::Node& node);

/// What a selected object may be or have, beside its path type.
enum class Trait : std::uint8_t {
  group,
  ungroupableGroup,
  linkGroup,
  /// Of a kind that this version does not know, or left by a filter.
  unknown,
  symbol,
  noSymbol,
  container,
  lens,
  clone,
  /// Something is made from it: an effect, a text on it, a clone.
  controlLink,
  controlLinkArtisticText,
  dimensionConnected,
  fittedText,
  tiedConnector,
  maskedBitmap,
  croppableBitmap,
  notPlainEditable,
  /// Nothing in it has an outline that could be welded or trimmed.
  notShapeable,
  // Of members of groups too.
  filled,
  outlined,
  unoutlined,
  /// A bitmap that follows a file, and one whose pixels the drawing has itself.
  linkedBitmap,
  ownBitmap,
  count
};

struct Facts {
  /// Another one after each change, for those who keep what they make of the facts.
  std::uint64_t number = 0;
  Kind kind = Kind::nothing;
  /// Locked ones too.
  std::size_t count = 0;
  /// Effects beside what they are made from: to the user both are one object.
  std::size_t effectsOfOthers = 0;
  /// All of one kind, when there are several.
  Kind kindOfAll = Kind::nothing;
  /// By the user, and by the program itself.
  std::size_t locked = 0;
  std::size_t internallyLocked = 0;
  bool isLocked = false;
  /// Of the shapes alone, without their outlines.
  Rect box;
  /// Of the objects themselves, those in groups too.
  std::size_t objects = 0;
  /// Those of them that can be welded and trimmed.
  std::size_t shapeable = 0;
  std::size_t framedTexts = 0;
  CommonProperty<document::NodeId> layer;
  /// In degrees, counter-clockwise.
  CommonProperty<double> angle;
  struct SameStyle {
    template <class Style>
    bool operator()(const Style& a, const Style& b) const {
      return a == b || *a == *b;
    }
  };
  /// Never null.
  CommonProperty<fills::FillPtr, SameStyle> fill;
  CommonProperty<fills::OutlinePtr, SameStyle> outline;
  /// The objects that the first of them come from.
  document::NodeId source = document::noNode;

  using PathTypes = std::bitset<64>;
  PathTypes pathTypes;
  PathTypes pathTypesInGroups;
  std::bitset<std::size_t(Trait::count)> traits;

  /// Whether a selected object is one of these.
  template <class... More>
  bool has(auto first, More... more) const {
    return (hasOne(first) || ... || hasOne(more));
  }
  bool hasInGroup(document::PathType type) const { return pathTypesInGroups[std::size_t(type)]; }
  /// Their letters lie in the box, but no part is larger for them.
  bool holdDimensions() const {
    return hasOne(document::PathType::dimension) || hasInGroup(document::PathType::dimension);
  }
  /// True for an empty selection too.
  bool areAll(document::PathType type) const {
    return PathTypes(pathTypes).reset(std::size_t(type)).none();
  }

 private:
  bool hasOne(document::PathType type) const { return pathTypes[std::size_t(type)]; }
  bool hasOne(Trait trait) const { return traits[std::size_t(trait)]; }
};

Facts scan(const document::Version& version, const document::Selection& selection);

}  // namespace selection
