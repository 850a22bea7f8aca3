// The outline of objects or of the lines of a hatch, or one that only the macro has. A change
// touches what it names alone: objects that differ in the rest stay different.
#pragma once

#include <functional>

#include "fills/WOutlineFlags.h"
#include "fills/WOutlineHandle.h"
#include "module/automation/LookChoices.h"
#include "module/automation/LookOfLetters.h"
#include "module/automation/coVGColor.h"

class coVGArrowHead;
class coVGOutlineStyle;
class coVGPSScreenOptions;
class coVGShape;
class ShapeMembers;

/// Where it is kept. Pens are told as they show on the page, also those that scale with their
/// shape.
class OutlineSource {
 public:
  virtual ~OutlineSource() = default;
  virtual const DocumentBound& owner() const = 0;
  virtual fills::Outline outline() const = 0;
  virtual void set(const fills::Outline& outline, WOutlineFlags parts) const = 0;
  /// That has no width itself, but its members have.
  virtual bool isOfGroup() const { return false; }
  /// Of several objects each has its own here: see IDispatch.
  virtual void forEachPart(const std::function<void()>& call) const { call(); }
  /// Makes a shape of it; null where that can't be.
  virtual ComPtr<coVGShape> toShape() const;
};
using OutlineSourcePtr = std::shared_ptr<const OutlineSource>;

/// Of several objects it is the outline of the first one, and a change reaches all.
OutlineSourcePtr outlineOf(ComPtr<ShapeMembers> shapes);
OutlineSourcePtr outlineOf(LookOfLetters<fills::Outline> letters);
OutlineSourcePtr freeOutline(WVGDoc& document, fills::Outline outline = {});

class coVGOutline : public com::Object {
 public:
  explicit coVGOutline(OutlineSourcePtr source) : Object(type()), source_(std::move(source)) {}
  static const com::Class& type();
  void checkAlive() const override { source_->owner().checkAlive(); }
  com::Units units() const override { return source_->owner().units(); }
  std::shared_ptr<com::Steps> steps() const override { return source_->owner().steps(); }
  void forEachPart(const std::function<void()>& call) override { source_->forEachPart(call); }

  fills::Outline outline() const { return source_->outline(); }

  com::Width width() const;
  /// 0 takes the outline away; with a width there is one.
  void setWidth(com::Width width);
  ComPtr<coVGColor> color() const;
  void setColor(ComPtr<coVGColor> colour);
  kvtOutlineType kind() const;
  void setKind(kvtOutlineType kind);
  ComPtr<coVGOutlineStyle> style() const;
  void setStyle(ComPtr<coVGOutlineStyle> style);
  template <bool isStart>
  ComPtr<coVGArrowHead> arrow() const;
  template <bool isStart>
  void setArrow(ComPtr<coVGArrowHead> arrow);
  int nibStretch() const { return outline().nibStretch; }
  void setNibStretch(int percent);
  double nibAngle() const;
  void setNibAngle(double degrees);
  template <bool fills::Outline::*flag>
  bool has() const {
    return outline().*flag;
  }
  template <bool fills::Outline::*flag>
  void setFlag(bool on);
  kvtOutlineLineCaps caps() const { return kvtOutlineLineCaps(outline().cap); }
  void setCaps(kvtOutlineLineCaps caps);
  kvtOutlineLineJoin join() const { return kvtOutlineLineJoin(outline().join); }
  void setJoin(kvtOutlineLineJoin join);
  /// Of the whole pattern of dashes.
  com::Width patternLength() const;
  void setPatternLength(com::Width length);
  /// Of the single lines of an enhanced outline.
  com::Width penWidth() const;
  void setPenWidth(com::Width width);
  /// What is below 0 or not given stays; for flags -2 does.
  void setProperties(com::Width width, ComPtr<coVGOutlineStyle> style, ComPtr<coVGColor> colour,
                     ComPtr<coVGArrowHead> start, ComPtr<coVGArrowHead> end, int behindFill,
                     int scalesWithShape, int caps, int join, double nibAngle, int nibStretch,
                     com::Width patternLength, com::Width penWidth);
  static const char* const propertyParameters;

  ComPtr<coVGPSScreenOptions> screen() const;
  ComPtr<coVGShape> convertToObject();
  ComPtr<coVGOutline> copy() const;
  void copyAssign(ComPtr<coVGOutline> other);
  bool isSame(ComPtr<coVGOutline> other) const;
  /// False when the user thinks better of it.
  bool userAssign(int window);

 private:
  /// Each part that it is asked for changes in the outline, and is noted. Whatever changes in one
  /// that is not there lets it appear.
  struct Changes {
    fills::Outline outline;
    WOutlineFlags parts = {};

    void appear();
    void setWidth(std::int32_t width);
    void setColour(const colour::Colour& colour);
    void setStyle(const coVGOutlineStyle& style);
    void setPatternLength(std::int32_t length);
    void setPenWidth(std::int32_t width);
  };
  void change(const std::function<void(Changes&)>& change) const;

  OutlineSourcePtr source_;
};
