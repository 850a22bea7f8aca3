// What measures lengths and angles in a drawing, and what points at something. What is set here
// changes it as its dialog does.
#pragma once

#include "document/Recipe.h"
#include "module/automation/ShapePart.h"
#include "module/automation/coVGSnapPoint.h"

class coVGDimensionAngular;
class coVGOutline;
class coVGDimensionLinear;

// The numbers are the ones the table below gives to macros, so both must change together. linear
// is 0, angular is 1 and callout is 2.
enum class kvtDimensionType : std::int32_t { linear, angular, callout };
constexpr com::Enumeration::Constant dimensionTypeNames[] = {
    {"kvtLinearDimension", 0}, {"kvtAngularDimension", 1}, {"kvtCallout", 2}};
constexpr com::Enumeration dimensionTypeEnumeration{"kvtDimensionType", dimensionTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtDimensionType) {
  return &dimensionTypeEnumeration;
}

class coVGDimension : public ShapePart {
 public:
  coVGDimension(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  const document::DimensionRecipe& recipe() const;
  /// One step.
  void change(const std::function<void(document::DimensionRecipe& recipe)>& change) const;
  /// Ties an end to what the point belongs to, or to nothing.
  void measure(document::LinkRole role, const coVGSnapPoint& to) const;
  // The field is named at compile time by a pointer to member, so one template serves plain fields
  // of the recipe. The value comes back as a copy, because the return type is plain auto.
  template <auto member>
  auto get() const {
    return recipe().*member;
  }
  template <auto member, class Value>
  void set(Value value) const {
    // The lambda holds value by reference, so change has to run it before it returns and must not
    // keep it. Each call is a step of its own. Where several fields belong together, pass one
    // function to change instead of calling set repeatedly.
    change([&](document::DimensionRecipe& recipe) { recipe.*member = value; });
  }

  kvtDimensionType kind() const;
  ComPtr<coVGDimensionLinear> linear();
  ComPtr<coVGDimensionAngular> angular();
  void setPrecision(int places) const;
  /// Of its lines.
  ComPtr<coVGOutline> outline() const;
  /// Null when its text was deleted.
  ComPtr<coVGShape> textShape() const;
};

/// What belongs to a dimension.
class DimensionPart : public com::Object {
 public:
  // Life, units and steps are those of the dimension, so a part has no state of its own that could
  // disagree with it.
  void checkAlive() const override { dimension_->checkAlive(); }
  com::Units units() const override { return dimension_->units(); }
  std::shared_ptr<com::Steps> steps() const override { return dimension_->steps(); }

 protected:
  DimensionPart(const com::Class& type, ComPtr<coVGDimension> dimension)
      : Object(type), dimension_(std::move(dimension)) {}

  template <auto member>
  auto get() const {
    return dimension_->get<member>();
  }
  template <auto member, class Value>
  void set(Value value) const {
    dimension_->set<member>(value);
  }
  template <Point document::DimensionRecipe::*member>
  ComPtr<coVGSnapPoint> point() const {
    // The point is built from the recipe at the time of the call. The node's static ID goes with
    // it, next to the bare coordinates.
    return makeCom<coVGSnapPoint>(dimension_->drawing(), dimension_->recipe().*member,
                                  dimension_->node().GetStaticID());
  }
  template <document::LinkRole role>
  void setPoint(ComPtr<coVGSnapPoint> point) const {
    // A null point is passed over without an error, and the end stays as it was.
    if (point) dimension_->measure(role, *point);
  }
  com::X textX() const { return dimension_->recipe().text.x; }
  com::Y textY() const { return dimension_->recipe().text.y; }
  void setTextX(com::X x) const;
  void setTextY(com::Y y) const;
  /// That of the value, by its number.
  int unit() const { return dimension_->recipe().units; }
  void setUnit(int unit) const;

  // Being const, it ties the part to one dimension for life, and the counted pointer keeps that
  // object in memory as long as the part is held.
  const ComPtr<coVGDimension> dimension_;
};

class coVGDimensionLinear : public DimensionPart {
 public:
  explicit coVGDimensionLinear(ComPtr<coVGDimension> dimension)
      : DimensionPart(type(), std::move(dimension)) {}
  static const com::Class& type();

  /// As layers make them: 0 across, 1 upright, 2 slanted.
  int kind() const {
    using enum document::DimensionRecipe::Kind;
    const auto kind = dimension_->recipe().kind;
    // The mapping is spelled out, so these numbers don't depend on the order of the recipe's
    // enumerators. Whatever is neither horizontal nor vertical gives 2.
    return kind == horizontal ? 0 : kind == vertical ? 1 : 2;
  }
  int style() const { return dimension_->recipe().style; }
  void setStyle(int style) const;
  // Unlike kind, this is a bare cast: renumbering the recipe's enumerators would change what
  // macros read.
  int textPlace() const { return int(dimension_->recipe().textPlace); }
  void setTextPlace(int place) const;
};

class coVGDimensionAngular : public DimensionPart {
 public:
  explicit coVGDimensionAngular(ComPtr<coVGDimension> dimension)
      : DimensionPart(type(), std::move(dimension)) {}
  static const com::Class& type();
};
