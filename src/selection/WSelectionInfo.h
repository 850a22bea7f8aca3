// What is selected in a drawing, and what the objects have in common. It is found out once for each
// change of the drawing or of the selection; commands, bars and the status bar all read it here.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "base/Event.h"
#include "document/Node.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

class WVGDoc;

/// A property as the selected objects have it: common to all, or differing.
template <class Value, class Same = std::equal_to<>>
struct CommonProperty {
  bool isKnown = false;
  bool differs = false;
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

class WSelectionInfo {
 public:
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
    other
  };

  struct Facts {
    /// Another one after each change, for those who keep what they make of the facts.
    std::uint64_t number = 0;
    Kind kind = Kind::nothing;
    std::size_t count = 0;
    /// All of one kind, when there are several.
    Kind kindOfAll = Kind::nothing;
    bool isLocked = false;
    /// Of the shapes alone, without their outlines.
    Rect box;
    /// Of the objects themselves, those in groups too.
    std::size_t objects = 0;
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
  };

  explicit WSelectionInfo(WVGDoc& document);
  ~WSelectionInfo();

  const Facts& facts() const;
  /// The only object that is selected, or null.
  const document::Node* single() const;

  static Kind kindOf(const document::Node& node);

 private:
  void Invalidate();
  void addObject(const document::Node& node) const;

  WVGDoc& document_;
  mutable std::unique_ptr<Facts> facts_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
};
