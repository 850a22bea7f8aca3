/*
 * Gives macros the hatch fill, the list of its line families and a single family, and holds the
 * two records that apply many settings at once. The objects keep a source and read the hatch from
 * it when asked; changes are made to a copy, which is then set. Stretch, rotation and skew are
 * told as they lie on the page, so place() and setPlace() stop the hatch following its object
 * while they work. A family is known by its place in the list alone, and edits to the lines clear
 * isFromLibrary.
 */
#include "module/automation/coVGHatchFill.h"

#include "module/automation/Bound.h"
#include "module/automation/LineStyles.h"
#include "names/texts/macros.h"

using colour::Colour;
using fills::Hatch;
using fills::HatchLines;
using fills::Outline;
using fills::OutlineKind;
using fills::Stretching;

double scaleOfPens(const Hatch& hatch, const fills::Frame& frame) {
  // Only a hatch that follows its object and scales its pens takes on the object's scale. With a
  // mean scale of 2, a stored line width scale of 1.5 is told to macros as 3.
  const double scale = hatch.scalesLineWidths && hatch.followsObject ? frame.toPage.meanScale() : 1;
  // Callers divide by this, so a scale that is 0 or less counts as 1.
  return scale > 0 ? scale : 1;
}

namespace {

void needScale(double scale) {
  // Has to come first: a NaN is not <= 0 and would slip through the next check.
  needFinite({scale});
  if (scale <= 0) com::fail(E_INVALIDARG, texts::automationScale);
}
void needFollows(bool isSet) {
  // Turns a false from setFollowsObject() or setLinesFollowObject() into an error for the macro.
  if (!isSet) com::fail(E_FAIL, texts::automationNoExtent);
}

/// The pen of one family of lines.
class PenOfLines : public OutlineSource {
 public:
  PenOfLines(FillSourcePtr fill, std::size_t place) : fill_(std::move(fill)), place_(place) {}

  const DocumentBound& owner() const override { return fill_->owner(); }
  Outline outline() const override {
    // Holds the fill while hatch points into it; the pen is returned as a copy.
    const fills::FillPtr now = fill_->fill();
    const Hatch* const hatch = now->as<Hatch>();
    // Checked on each call, since the fill may have become another kind or lost lines after this
    // object was made.
    if (!hatch || place_ >= hatch->lines.size()) failAsGone();
    return hatch->lines[place_].pen;
  }
  void set(const Outline& outline, WOutlineFlags parts) const override {
    fills::Fill changed = *fill_->fill();
    Hatch* const hatch = changed.as<Hatch>();
    if (!hatch || place_ >= hatch->lines.size()) failAsGone();
    // Arrowheads are left out for lines of a hatch. parts is a copy, so the caller's flags stay as
    // they are.
    parts.remove(WOutlineFlags::startArrow | WOutlineFlags::endArrow);
    update(hatch->lines[place_].pen, outline, parts);
    hatch->isFromLibrary = false;
    fill_->set(std::move(changed));
  }
  // Passed on to the fill, whose parts are the ones a pen change has to reach.
  void forEachPart(const std::function<void()>& call) const override { fill_->forEachPart(call); }

 private:
  FillSourcePtr fill_;
  std::size_t place_;
};

}  // namespace

void HatchPlace::applyTo(fills::Fill& fill, const fills::Frame& frame) const {
  needFinite({rotation, skew, scale, lineWidthScale});
  // Following is switched off first, so that the placement worked on below is the one on the page.
  // It is set as wanted once the placement is done.
  needFollows(setFollowsObject(fill, false, frame));
  // The fill must already hold a hatch; the pointer is not checked.
  Hatch& hatch = *fill.as<Hatch>();
  hatch.background = background ? needColour(background) : Colour();
  hatch.scalesLineWidths = scalesLineWidths;
  Stretching place = Stretching::of(fill.placement);
  if (scale > 0) {
    const double present = (place.x + place.y) / 2;
    // Brings the mean of both stretches to 1 and keeps their proportion, so that hatch.scale alone
    // tells the size. Stretches of 1 and 3 become 0.5 and 1.5; with a scale of 4 the hatch is
    // stretched by 2 and 6.
    if (present > 0) place.x /= present, place.y /= present;
    hatch.scale = scale;
  }
  place.rotationDegrees = rotation;
  place.skewDegrees = skew;
  fill.placement = place.matrix();
  // The && tries the lines only after the hatch itself could be set to follow.
  needFollows(setFollowsObject(fill, followsShape, frame) &&
              setLinesFollowObject(fill, linesFollowShape, frame));
  // Must come last: scaleOfPens() depends on the two flags set above. For a wanted 3 on an object
  // with a mean scale of 2, 1.5 is stored.
  if (lineWidthScale > 0) hatch.lineWidthScale = lineWidthScale / scaleOfPens(hatch, frame);
}

void HatchLinesPlace::applyTo(HatchLines& lines) const {
  // Called just to fail, as the spacing is known to be below 0; a spacing of 0 goes on and leaves
  // the old one.
  if (spacing < 0) needPositive("Spacing", spacing);
  // Angle, shift and origin are optionals because 0 is a real value for them and cannot stand for
  // "not given".
  if (angle) lines.angle = angleOf(*angle);
  if (spacing) lines.spacing = spacing;
  if (shift) lines.shift = *shift;
  if (originX) lines.origin.x = *originX;
  if (originY) lines.origin.y = *originY;
  Outline& pen = lines.pen;
  if (this->pen == 0) pen.kind = OutlineKind::none;
  if (this->pen > 0) {
    // A dashed pen stays dashed at its new width, while a pen of another kind becomes solid.
    if (pen.kind != OutlineKind::dashed) pen.kind = OutlineKind::solid;
    pen.width = this->pen;
  }
  if (colour) pen.colour = needColour(colour);
  // After the width, so that what the style sets has the last word; the two checks below then look
  // at the resulting kind.
  if (style) style->applyTo(pen);
  // The length is that of the whole run of dashes, while the pen keeps the length of one dot. A
  // length of 12 with dashes that sum to 6 gives dots of 2.
  if (dashLength >= 0 && pen.kind == OutlineKind::dashed)
    pen.dotLength = dashLength / pen.dashes.sum();
  if (penWidth > 0 && pen.kind == OutlineKind::enhanced && pen.wideLine) {
    // The wide line is held by a shared pointer and others may hold it too, so a copy is changed
    // and put in its place.
    auto wide = std::make_shared<fills::WideLine>(*pen.wideLine);
    wide->penWidth = penWidth;
    pen.wideLine = std::move(wide);
  }
}

// ---- The whole

ComPtr<coVGColor> coVGHatchFill::background() const {
  if (!hasBackground()) return nullptr;
  // The colour object gets two functions instead of a value, so it can read and write the
  // background later. By then the fill may be of another kind: reading gives no colour, writing
  // fails.
  return colour(
      [](const fills::Fill& fill) {
        const Hatch* const hatch = fill.as<Hatch>();
        return hatch ? hatch->background : Colour();
      },
      [](fills::Fill& fill, const Colour& colour) {
        if (!fill.as<Hatch>()) failAsOther();
        fill.as<Hatch>()->background = colour;
      });
}
void coVGHatchFill::setBackground(ComPtr<coVGColor> colour) {
  Hatch changed = hatch();
  // A null colour removes the background, which is how clearBackground() works.
  changed.background = colour ? needColour(colour) : Colour();
  set(std::move(changed));
}
void coVGHatchFill::setFollowsShape(bool on) {
  hatch();
  // The whole fill is copied and not just its hatch, since following the object also concerns the
  // placement.
  fills::Fill changed = fill();
  needFollows(setFollowsObject(changed, on, source()->frame()));
  source()->set(std::move(changed));
}
void coVGHatchFill::setLinesFollowShape(bool on) {
  hatch();
  fills::Fill changed = fill();
  needFollows(setLinesFollowObject(changed, on, source()->frame()));
  source()->set(std::move(changed));
}
void coVGHatchFill::scaleLineWidths(bool on) {
  Hatch changed = hatch();
  // Only the flag changes, so lineWidthScale() may read differently afterwards: a stored 1.5 on a
  // following hatch with a mean scale of 2 goes from 1.5 to 3.
  changed.scalesLineWidths = on;
  set(std::move(changed));
}

Stretching coVGHatchFill::place() const {
  hatch();
  // Following is switched off on this copy alone; the fill itself is not touched.
  fills::Fill onPage = fill();
  needFollows(setFollowsObject(onPage, false, source()->frame()));
  return Stretching::of(onPage.placement);
}
void coVGHatchFill::setPlace(const Stretching& place, double scale) const {
  fills::Fill changed = fill();
  // Remembered before following is switched off, to be put back at the end.
  const bool follows = hatch().followsObject;
  const fills::Frame frame = source()->frame();
  needFollows(setFollowsObject(changed, false, frame));
  const Matrix before = std::exchange(changed.placement, place.matrix());
  // The matrix made from the stretching replaces all of the old one, so c and f are carried over
  // from before.
  changed.placement.c = before.c;
  changed.placement.f = before.f;
  changed.as<Hatch>()->scale = scale;
  needFollows(setFollowsObject(changed, follows, frame));
  source()->set(std::move(changed));
}
template <double Stretching::*way>
double coVGHatchFill::stretch() const {
  // A stretch told to macros is the product of both parts: 1.5 along one way with a scale of 2
  // reads as 3.
  return place().*way * hatch().scale;
}
template <double Stretching::*way, double Stretching::*other>
void coVGHatchFill::setStretch(double factor) {
  needScale(factor);
  constexpr double same = 1e-6;
  Stretching stretched = place();
  // The scale is divided by below, so one that is not above 0 counts as 1.
  double scale = hatch().scale > 0 ? hatch().scale : 1;
  stretched.*way = factor / scale;
  // Equal stretches are folded into the scale. From a scale of 2 with stretches of 1, ScaleX = 3
  // gives x = 1.5 and y = 1, still with a scale of 2. ScaleY = 3 then makes both 1.5, which
  // becomes a scale of 3 with stretches of 1.
  if (std::abs(stretched.*way - stretched.*other) < same) {
    scale = factor;
    stretched.x = stretched.y = 1;
  }
  setPlace(stretched, scale);
}
template <double Stretching::*which>
double coVGHatchFill::angle() const {
  constexpr double nothing = 1e-9;
  const double degrees = place().*which;
  // Taking the matrix apart can leave tiny remainders, which are told as a plain 0.
  return std::abs(degrees) < nothing ? 0 : degrees;
}
template <double Stretching::*which>
void coVGHatchFill::setAngle(double degrees) {
  constexpr double steepest = 89;
  needFinite({degrees});
  // Only the skew is limited, since its tangent grows without bound towards 90 degrees. Anything
  // steeper than 89, such as 89.5, is passed on as 90 or -90 so that the whole-number check fails.
  if (which == &Stretching::skewDegrees && std::abs(degrees) > steepest)
    needWithin("SkewAngle", degrees > 0 ? 90 : -90, -89, 89);
  Stretching turned = place();
  turned.*which = degrees;
  setPlace(turned, hatch().scale);
}
double coVGHatchFill::scale() const {
  const Stretching now = place();
  // The mean of both ways: a scale of 2 with stretches of 1.5 and 1 reads as 2.5.
  return hatch().scale * (now.x + now.y) / 2;
}
void coVGHatchFill::setScale(double wanted) {
  needScale(wanted);
  const double now = scale();
  // Nothing to multiply up from 0, and the division below needs another value.
  if (now == 0) return;
  Hatch changed = hatch();
  // Multiplying keeps the proportion of the stretches. In the example of scale(), a wanted 5 turns
  // the stored 2 into 4, and the ways read 6 and 4.
  changed.scale *= wanted / now;
  set(std::move(changed));
}
double coVGHatchFill::lineWidthScale() const {
  return hatch().lineWidthScale * scaleOfPens(hatch(), source()->frame());
}
void coVGHatchFill::setLineWidthScale(double scale) {
  needScale(scale);
  Hatch changed = hatch();
  // The reverse of lineWidthScale(), so that a value set is read back the same, rounding aside.
  changed.lineWidthScale = scale / scaleOfPens(changed, source()->frame());
  set(std::move(changed));
}

ComPtr<coVGHatchPatterns> coVGHatchFill::patterns() const {
  return makeCom<coVGHatchPatterns>(source());
}
ComPtr<coVGHatchPattern> coVGHatchFill::addPattern(double angle, com::Height spacing,
                                                   com::Width shift, com::Width originX,
                                                   com::Height originY, com::Width pen,
                                                   ComPtr<coVGColor> colour,
                                                   ComPtr<coVGOutlineStyle> style,
                                                   com::Width dashLength, com::Width penWidth) {
  hatch();
  // Filled by position, so the order must match the fields of HatchLinesPlace.
  const HatchLinesPlace place{angle, spacing, shift, originX,    originY,
                              pen,   colour,  style, dashLength, penWidth};
  forEachPart([&] {
    // Read again inside the call, so that each run adds to the hatch as it is then and not to an
    // earlier copy.
    Hatch changed = hatch();
    // Starts from default lines, so whatever the arguments leave out keeps its default.
    place.applyTo(changed.lines.emplace_back());
    changed.isFromLibrary = false;
    set(std::move(changed));
  });
  // Read after the change: the new lines are the last, and places count from 0.
  return makeCom<coVGHatchPattern>(source(), hatch().lines.size() - 1);
}

const com::Class& coVGHatchFill::type() {
  using F = coVGHatchFill;
  using com::property;
  constexpr auto x = &Stretching::x, y = &Stretching::y, skew = &Stretching::skewDegrees,
                 rotation = &Stretching::rotationDegrees;
  // The rows about libraries come first, then those bound here. The two stretch setters name their
  // own way first and the other one second, for the comparison in setStretch().
  static const com::Class type(
      "HatchFill",
      joined({libraryRows(),
              {
                  property("BackgroundColor", &F::background, &F::setBackground),
                  property("HasBackgroundColor", &F::hasBackground),
                  com::method("ClearBackgroundColor", &F::clearBackground),
                  property("TransformWithShape", &F::followsShape, &F::setFollowsShape),
                  property("ScaleLinesWithShape", &F::linesFollowShape, &F::setLinesFollowShape),
                  property("ScaleLineWidths", &F::scalesLineWidths, &F::scaleLineWidths),
                  property("ScaleX", &F::stretch<x>, &F::setStretch<x, y>),
                  property("ScaleY", &F::stretch<y>, &F::setStretch<y, x>),
                  property("RotationAngle", &F::angle<rotation>, &F::setAngle<rotation>),
                  property("SkewAngle", &F::angle<skew>, &F::setAngle<skew>),
                  property("Scale", &F::scale, &F::setScale),
                  property("LineWidthScale", &F::lineWidthScale, &F::setLineWidthScale),
                  property("Patterns", &F::patterns),
                  com::method("AddPattern", &F::addPattern,
                              "Angle, Spacing, Shift=0, OriginX=0, OriginY=0, PenWidth=-1, "
                              "PenColor=Nothing, PenStyle=Nothing, DashDotLength=-1, "
                              "WideLineWidth=-1"),
              }}));
  return type;
}

// ---- Its lines

ComPtr<coVGHatchPattern> coVGHatchPatterns::item(int index) const {
  needWithin("Index", index, 1, count());
  // Macros count from 1 and places from 0, so Item(1) is place 0.
  return makeCom<coVGHatchPattern>(source(), std::size_t(index - 1));
}
ComPtr<com::Items> coVGHatchPatterns::each() const {
  return com::itemsOf(*this);
}
void coVGHatchPatterns::reset() {
  Hatch changed = as<Hatch>();
  // One default family is left and not an empty list, as remove() also keeps the last one.
  // Background, scale and placement stay.
  changed.lines = {HatchLines()};
  changed.isFromLibrary = false;
  set(std::move(changed));
}
const com::Class& coVGHatchPatterns::type() {
  using P = coVGHatchPatterns;
  using com::property;
  // Item is the default member, so a macro may leave out its name. "_NewEnum" is the name by which
  // For Each finds the enumerator.
  static const com::Class type("HatchPatterns",
                               {
                                   property("Count", &P::count),
                                   property("Item", &P::item, "Index", com::isDefault),
                                   property("_NewEnum", &P::each),
                                   com::method("ResetToDefault", &P::reset),
                               });
  return type;
}

HatchLines coVGHatchPattern::lines() const {
  const Hatch hatch = as<Hatch>();
  // The list may have become shorter since this object was made, so the place is checked at each
  // read.
  if (place_ >= hatch.lines.size()) failAsGone();
  return hatch.lines[place_];
}
template <class Change>
void coVGHatchPattern::change(Change change) const {
  // Called for its check: it fails for a place past the end before that place is used as an index
  // below.
  lines();
  Hatch changed = as<Hatch>();
  change(changed.lines[place_]);
  changed.isFromLibrary = false;
  set(std::move(changed));
}

void coVGHatchPattern::setAngle(double degrees) {
  change([angle = angleOf(degrees)](HatchLines& lines) { lines.angle = angle; });
}
void coVGHatchPattern::setSpacing(com::Height spacing) {
  needPositive("Spacing", spacing);
  change([&](HatchLines& lines) { lines.spacing = spacing; });
}
void coVGHatchPattern::setShift(com::Width shift) {
  change([&](HatchLines& lines) { lines.shift = shift; });
}
double coVGHatchPattern::shiftPercent() const {
  const HatchLines now = lines();
  if (now.pen.kind != OutlineKind::dashed) return 0;
  // A dot length of 0 means that the dots are as long as the pen is wide.
  const double dot = now.pen.dotLength ? now.pen.dotLength : now.pen.width;
  // The shift as a share of one full run of dashes: with dots of 2 and dashes that sum to 6, a run
  // is 12 and a shift of 3 gives 25.
  return dot == 0 ? 0 : now.shift * 100.0 / (dot * now.pen.dashes.sum());
}
void coVGHatchPattern::setShiftPercent(double percent) {
  needFinite({percent});
  const HatchLines now = lines();
  if (now.pen.kind != OutlineKind::dashed) return;
  const double dot = now.pen.dotLength ? now.pen.dotLength : now.pen.width;
  // Cut to whole units: 30 percent of a run of 12 is 3.6 and is kept as 3, which reads back as 25.
  // The 64-bit step leaves room for inRange() to judge large values.
  setShift(inRange(std::int64_t(dot * now.pen.dashes.sum() * percent / 100)));
}
void coVGHatchPattern::setOriginX(com::Width x) {
  change([&](HatchLines& lines) { lines.origin.x = x; });
}
void coVGHatchPattern::setOriginY(com::Height y) {
  change([&](HatchLines& lines) { lines.origin.y = y; });
}
void coVGHatchPattern::getOrigin(com::Width& x, com::Height& y) const {
  x = originX();
  y = originY();
}
void coVGHatchPattern::setOrigin(com::Width x, com::Height y) {
  // Both coordinates go in with one change, where setOriginX() and setOriginY() would make two.
  change([&](HatchLines& lines) { lines.origin = {x, y}; });
}
ComPtr<coVGOutline> coVGHatchPattern::outline() const {
  // Fails at once for lines that are gone; the pen source checks again whenever it is used.
  lines();
  return makeCom<coVGOutline>(std::make_shared<PenOfLines>(source(), place_));
}
void coVGHatchPattern::setProperties(std::optional<double> angle, com::Height spacing,
                                     std::optional<com::Width> shift,
                                     std::optional<com::Width> originX,
                                     std::optional<com::Height> originY, com::Width pen,
                                     ComPtr<coVGColor> colour, ComPtr<coVGOutlineStyle> style,
                                     com::Width dashLength, com::Width penWidth) {
  const HatchLinesPlace place{angle, spacing, shift, originX,    originY,
                              pen,   colour,  style, dashLength, penWidth};
  // The record is applied to the copy inside change(), so if one argument is refused none of the
  // others takes effect.
  change([&](HatchLines& lines) { place.applyTo(lines); });
}
void coVGHatchPattern::reset() {
  // The whole family goes back to its defaults, pen included, but keeps its place in the list.
  change([](HatchLines& lines) { lines = HatchLines(); });
}
void coVGHatchPattern::remove() {
  lines();
  Hatch changed = as<Hatch>();
  if (changed.lines.size() == 1) com::fail(E_FAIL, texts::automationOnlyLines);
  // Later families move down by one, and objects made for them are not told. After B is deleted
  // from A, B, C, the object for place 1 reads C and the one for place 2 fails as gone.
  changed.lines.erase(changed.lines.begin() + std::ptrdiff_t(place_));
  changed.isFromLibrary = false;
  set(std::move(changed));
}

const com::Class& coVGHatchPattern::type() {
  using P = coVGHatchPattern;
  using com::method;
  using com::property;
  // In SetProperties the arguments without a default after "=" are the optionals; the defaults of
  // the others are the values that HatchLinesPlace takes as no change.
  static const com::Class type(
      "HatchPattern",
      {
          property("Angle", &P::angle, &P::setAngle),
          property("OriginX", &P::originX, &P::setOriginX),
          property("OriginY", &P::originY, &P::setOriginY),
          property("Spacing", &P::spacing, &P::setSpacing),
          property("Shift", &P::shift, &P::setShift),
          property("ShiftPercent", &P::shiftPercent, &P::setShiftPercent),
          property("Outline", &P::outline),
          property("Index", &P::index),
          method("Delete", &P::remove),
          method("SetOrigin", &P::setOrigin, "X, Y"),
          method("GetOrigin", &P::getOrigin, "X, Y"),
          method("SetProperties", &P::setProperties,
                 "Angle, Spacing=0, Shift, OriginX, OriginY, PenWidth=-1, PenColor=Nothing, "
                 "PenStyle=Nothing, DashDotLength=-1, WideLineWidth=-1"),
          method("ResetToDefault", &P::reset),
      });
  return type;
}
