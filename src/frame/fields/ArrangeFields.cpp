// Where the selected objects lie, how large they are and how they are turned.

#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "tools/base/Creation.h"

namespace {

using framework::NumberField;

constexpr double farthest = 1e9;

/// A length along one of the axes, in the drawing's unit and scale.
struct Axis {
  Unit (WPrefsDoc::*unit)() const;
  int (WPrefsDoc::*origin)() const;
  double RealPoint::*part;
  std::int64_t (Rect::*size)() const;
};

constexpr Axis across{&WPrefsDoc::GetXRulerUnits, &WPrefsDoc::GetDrawingOriginX, &RealPoint::x,
                      &Rect::width};
constexpr Axis up{&WPrefsDoc::GetYRulerUnits, &WPrefsDoc::GetDrawingOriginY, &RealPoint::y,
                  &Rect::height};

NumberFormat lengthAlong(const Axis& axis, double lowest) {
  NumberFormat format{.range = {lowest, farthest}, .text = {.decimals = 2, .padded = true}};
  if (const WVGDoc* document = GetActiveVGDoc()) {
    const WPrefsDoc& preferences = document->version().preferences();
    format.unit = (preferences.*axis.unit)();
    format.scale = preferences.GetWorldScale();
  }
  return format;
}

/// Null when there is nothing that could be moved.
const Rect* selectedBox() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return nullptr;
  const Rect& box = document->GetSelectionInfo().facts().box;
  return box.isEmpty() ? nullptr : &box;
}

template <const Axis& axis>
std::optional<double> place() {
  const Rect* box = selectedBox();
  if (!box) return std::nullopt;
  return box->centre().*axis.part - (GetActiveVGDoc()->version().preferences().*axis.origin)();
}

template <const Axis& axis>
void moveTo(double value) {
  const std::optional<double> now = place<axis>();
  if (!now) return;
  RealPoint way;
  way.*axis.part = value - *now;
  tools::report(LogDistortMove(*GetActiveVGDoc(), rounded(way)));
}

template <const Axis& axis>
std::optional<double> size() {
  const Rect* box = selectedBox();
  return box ? std::optional(double((box->*axis.size)())) : std::nullopt;
}

template <const Axis& axis>
void stretchTo(double value) {
  const std::optional<double> now = size<axis>();
  // A line has no height that could be stretched.
  if (!now || *now == 0 || value <= 0) return;
  const double factor = value / *now;
  const bool keepsRatio = g_pVGApp->GetAppPrefs().GetProportional();
  RealPoint factors{keepsRatio ? factor : 1, keepsRatio ? factor : 1};
  factors.*axis.part = factor;
  tools::report(LogDistortStretch(*GetActiveVGDoc(), factors.x, factors.y));
}

std::optional<double> angle() {
  const WVGDoc* document = GetActiveVGDoc();
  const double* common = document ? document->GetSelectionInfo().facts().angle.common() : nullptr;
  return common ? std::optional(*common) : std::nullopt;
}

void turnTo(double value) {
  const Rect* box = selectedBox();
  if (!box) return;
  const double turn = value - angle().value_or(0);
  tools::report(LogDistortRotate(*GetActiveVGDoc(), toAngle(turn), rounded(box->centre())));
}

template <const Axis& axis>
NumberField placeField(const char* name) {
  return {{name, ""}, 84, [] { return lengthAlong(axis, -farthest); }, &place<axis>, &moveTo<axis>};
}

template <const Axis& axis>
NumberField sizeField(const char* name) {
  return {{name, ""}, 84, [] { return lengthAlong(axis, 0); }, &size<axis>, &stretchTo<axis>};
}

}  // namespace

void registerArrangeFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(35587, {placeField<across>("X"), placeField<up>("Y")});
  frame.registerFields(35589, {sizeField<across>("W"), sizeField<up>("H")});
  const auto degrees = [] {
    return NumberFormat{.range = {-360, 360},
                        .unit = Unit::degree,
                        .text = {.decimals = 1, .padded = true},
                        .wraps = true};
  };
  frame.registerFields(35595, {NumberField{{"", "angle"}, 64, degrees, &angle, &turnTo}});
}
