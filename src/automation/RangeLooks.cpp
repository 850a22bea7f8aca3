// What ranges do to the look of their shapes.
#include "document/Clones.h"
#include "document/Making.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/Curves.h"
#include "module/automation/LineStyles.h"
#include "module/automation/coVGFountainFill.h"
#include "module/automation/coVGHatchFill.h"
#include "module/automation/coVGPatternFill.h"
#include "module/automation/coVGPostScriptFill.h"
#include "module/automation/coVGShapeRange.h"
#include "module/automation/coVGTextureFill.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

// A range without shapes is left before the argument is looked at, so a null fill is an error only
// when there is something to fill.
void coVGShapeRange::applyFillOf(ComPtr<coVGFill> fill) {
  if (hasNothing()) return;
  if (!fill) throw com::Error(E_INVALIDARG);
  fillOf(ComPtr<coVGShapeRange>(this))->take(fill->source()->handedOut());
}
// Copies the outline with all flags set, so every property is taken over and not just some. As
// with fills, an empty range accepts even null.
void coVGShapeRange::applyOutlineOf(ComPtr<coVGOutline> outline) {
  if (hasNothing()) return;
  if (!outline) throw com::Error(E_INVALIDARG);
  outlineOf(ComPtr<coVGShapeRange>(this))->set(outline->outline(), WOutlineFlags::all());
}

// Runs a member of coVGFill on the fill of the whole range, so that the range's methods need no
// code of their own for each kind of fill.
template <auto apply, class... Arguments>
void coVGShapeRange::onFill(Arguments... arguments) {
  if (hasNothing()) return;
  const auto fill = makeCom<coVGFill>(fillOf(ComPtr<coVGShapeRange>(this)));
  // Passes the arguments as they are instead of moving them, because forEachPart may run this more
  // than once and later runs need them intact.
  const auto call = [&] { return ((*fill).*apply)(arguments...); };
  // What answers a part of the fill makes a new one for all.
  if constexpr (std::is_void_v<decltype(call())>)
    fill->forEachPart(call);
  else
    call();
}
// Unlike onFill, this calls the member just once, and so it may move the arguments.
template <auto apply, class... Arguments>
void coVGShapeRange::onOutline(Arguments... arguments) {
  if (hasNothing()) return;
  const auto outline = makeCom<coVGOutline>(outlineOf(ComPtr<coVGShapeRange>(this)));
  ((*outline).*apply)(std::move(arguments)...);
}

namespace {

/// The member of the fill, with its parameters.
template <auto apply, class Result, class... Arguments>
com::Row fillRow(const char* name, Result (coVGFill::*)(Arguments...), const char* parameters) {
  // The member is given twice: as a template argument it is what gets called, as a parameter it
  // only lets the compiler work out the argument types. These are decayed because onFill takes its
  // arguments by value.
  return com::method(name, &coVGShapeRange::onFill<apply, std::decay_t<Arguments>...>, parameters);
}
template <auto apply, class Result, class... Arguments>
com::Row outlineRow(const char* name, Result (coVGOutline::*)(Arguments...),
                    const char* parameters) {
  return com::method(name, &coVGShapeRange::onOutline<apply, Arguments...>, parameters);
}

}  // namespace

// Each of the five lowest bits of parts switches one flag, in rising order: 5 is 1 + 4 and sets
// the first and the third. The default of 31 sets all five.
void coVGShapeRange::restoreCloneLinks(int parts) {
  // All objects are checked before anything changes, so a single one without a master makes the
  // call fail with the range untouched.
  for (const WNodeHandle& object : subject()) {
    const document::Node& node = *document().version().find(object.GetStaticID());
    if (masterOf(node) == document::noNode) com::fail(E_FAIL, texts::automationNotClones);
  }
  const auto has = [parts](int bit) { return bool(parts & bit); };
  change([&](const document::Subject& objects) {
    return LogCloneRevertToMaster(objects, {has(1), has(2), has(4), has(8), has(16)});
  });
}

// Returns a range of what the operation made, not this range.
ComPtr<coVGShapeRange> coVGShapeRange::convertOutlineToObject() {
  return rangeOf(make([](const document::Subject& objects) {
    return document::make(objects, document::Operation::outlineToObject);
  }));
}

std::vector<com::Row> coVGShapeRange::rangeLookRows() {
  using R = coVGShapeRange;
  using F = coVGFill;
  using com::method;
  return {
      method("Lock", &R::setLock<true>),
      method("Unlock", &R::setLock<false>),
      method("SetDisplayFlag", &R::setMark, "Value"),
      fillRow<&F::applyNoFill>("ApplyNoFill", &F::applyNoFill, ""),
      fillRow<&F::applyUniform>("ApplyUniformFill", &F::applyUniform, "Color"),
      fillRow<&F::applyFountain>("ApplyFountainFill", &F::applyFountain, F::fountainParameters),
      fillRow<&F::applyPattern>("ApplyPatternFill", &F::applyPattern, F::patternParameters),
      fillRow<&F::applyTexture>("ApplyTextureFill", &F::applyTexture, F::textureParameters),
      fillRow<&F::applyPostScript>("ApplyPostScriptFill", &F::applyPostScript, "PSTexture"),
      fillRow<&F::applyHatch>("ApplyHatchFill", &F::applyHatch, F::hatchParameters),
      fillRow<&F::applyCustomHatch>("ApplyCustomHatchFill", &F::applyCustomHatch,
                                    F::customHatchParameters),
      method("ApplyFill", &R::applyFillOf, "Fill"),
      outlineRow<&coVGOutline::setProperties>("SetOutlineProperties", &coVGOutline::setProperties,
                                              coVGOutline::propertyParameters),
      method("ApplyOutline", &R::applyOutlineOf, "Outline"),
      method("RestoreCloneLinks", &R::restoreCloneLinks, "Flags=31"),
      method("ConvertOutlineToObject", &R::convertOutlineToObject),
  };
}
