/*
 * Lets macros read and change a fill, be it on objects or free. The object holds no fill of its
 * own: reads and writes go through the shared source(), and the part objects for fountain, pattern
 * and the like are built on the same source. Changing the kind is done by the Apply rows, by a
 * colour, by copying or by the dialog; a part can be had or set only while the fill is already of
 * its kind.
 */
#include "module/automation/coVGFill.h"

#include "base/Each.h"
#include "fills/FillChanges.h"
#include "fills/FountainArrow.h"
#include "module/automation/coVGFountainFill.h"
#include "module/automation/coVGHatchFill.h"
#include "module/automation/coVGPSScreenOptions.h"
#include "module/automation/coVGPatternFill.h"
#include "module/automation/coVGPostScriptFill.h"
#include "module/automation/coVGTextureFill.h"
#include "module/frame/TileSources.h"
#include "panels/FillDialog.h"

using colour::Colour;
using fills::FillKind;

namespace {

/// Its halftone screen stays.
fills::Fill recoloured(const fills::Fill& fill, const Colour& colour) {
  fills::Fill changed(colour);
  // Only a uniform fill hands on its screen; from any other kind nothing but the new colour
  // remains.
  if (const fills::Uniform* const before = fill.as<fills::Uniform>())
    changed.as<fills::Uniform>()->screen = before->screen;
  return changed;
}

}  // namespace

coVGFill::coVGFill(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
// Defined here because the header merely declares the part classes, and releasing the pointers in
// parts_ needs them complete.
coVGFill::~coVGFill() = default;

// Three kinds of pattern become one, so the way back needs the pattern type too, as userAssign
// shows.
kvtFillType fillTypeOf(FillKind kind) {
  switch (kind) {
    case FillKind::printerTexture:
      return kvtFillType::postScript;
    case FillKind::dotPattern:
    case FillKind::imagePattern:
    case FillKind::drawingPattern:
      return kvtFillType::pattern;
    case FillKind::texture:
      return kvtFillType::texture;
    case FillKind::hatch:
      return kvtFillType::hatch;
    case FillKind::mesh:
      // Macros have no name for it.
      return kvtFillType::none;
    default:
      // Kinds not named above are cast by number, so they must have the same value in both enums.
      // A new kind that differs needs its own case.
      return kvtFillType(kind);
  }
}

kvtFillType coVGFill::kind() const {
  return fillTypeOf(source()->fill()->kind());
}

// Passes a reader and a writer, not a finished value, so a change to the colour object reaches the
// fill through recoloured.
ComPtr<coVGColor> coVGFill::uniformColor() const {
  return colour(
      [](const fills::Fill& fill) {
        const fills::Uniform* const uniform = fill.as<fills::Uniform>();
        return uniform ? uniform->colour : Colour();
      },
      [](fills::Fill& fill, const Colour& colour) { fill = recoloured(fill, colour); });
}
// Null empties the fill; applyNoFill relies on it.
void coVGFill::setUniformColor(ComPtr<coVGColor> colour) {
  source()->set(colour ? recoloured(*source()->fill(), needColour(colour)) : fills::Fill());
}

// The copy gets a free source of its own, so later changes to it leave the objects alone.
ComPtr<coVGFill> coVGFill::copy() const {
  return makeCom<coVGFill>(freeFill(source()->owner().document(), source()->handedOut()));
}
void coVGFill::copyAssign(ComPtr<coVGFill> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  source()->take(other->source()->handedOut());
}
// Compares the same handed-out form that copyAssign passes on.
bool coVGFill::isSame(ComPtr<coVGFill> other) const {
  if (!other) throw com::Error(E_INVALIDARG);
  return source()->handedOut() == other->source()->handedOut();
}

ComPtr<coVGPSScreenOptions> coVGFill::screen() const {
  return makeCom<coVGPSScreenOptions>(source());
}
// The window argument is ignored. Returns true also when the user confirms without a change.
bool coVGFill::userAssign(kvtFillType type, kvtPatternFillType pattern, int) {
  constexpr std::pair<kvtFillType, FillKind> kinds[] = {
      {kvtFillType::uniform, FillKind::uniform},
      {kvtFillType::fountain, FillKind::fountain},
      {kvtFillType::postScript, FillKind::printerTexture},
      {kvtFillType::texture, FillKind::texture},
      {kvtFillType::hatch, FillKind::hatch}};
  constexpr FillKind patterns[] = {FillKind::dotPattern, FillKind::drawingPattern,
                                   FillKind::imagePattern};
  // Of several shapes, that of the first which is filled.
  fills::Fill before = fill();
  fills::Frame frame = source()->frame();
  // Inside the callback fill() and source() speak for the current part. Fill and frame are taken
  // together, as the frame is needed to place that very fill on the page.
  forEachPart([&] {
    if (!before.isNone()) return;
    before = fill();
    frame = source()->frame();
  });
  FillKind kind = before.kind();
  if (type == kvtFillType::pattern) {
    // The pattern type is an index into the table above: 0 dots, 1 drawing, 2 image.
    needWithin("PatternType", int(pattern), 0, int(std::size(patterns)) - 1);
    kind = patterns[int(pattern)];
  } else if (type != kvtFillType::none) {
    const auto found = std::ranges::find(kinds, type, &std::pair<kvtFillType, FillKind>::first);
    if (found == std::end(kinds)) throw com::Error(E_INVALIDARG);
    kind = found->second;
  }
  panels::FillSubject subject = fillSubjectOf(source()->owner().document());
  subject.frame = frame;
  subject.offers = [source = source()](FillKind each) { return source->canBe(each); };
  panels::FillDialog dialog(before, kind, subject);
  if (dialog.DoModal() != IDOK) return false;
  // Leaves before anything is set, so shapes with differing fills keep them.
  if (dialog.fill == before) return true;
  // Of several fills, each keeps what he has left alone.
  const fills::Fill wanted = fills::fillOnPage(dialog.fill, frame.toPage);
  // The difference is taken on the page, where shapes of different size and turn can share it. An
  // unfilled part has nothing to change and gets the whole new fill.
  const auto each =
      Each<fills::Fill>::changed(fills::fillOnPage(before, frame.toPage), wanted).orNew(wanted);
  forEachPart([&] {
    const fills::Fill own = fill(), seen = fills::fillOnPage(own, source()->frame().toPage);
    // Each part goes to the page and back by its own frame, not by that of the first.
    source()->set(fills::fillInObject(*each.of(own.isNone() ? nullptr : &seen), own,
                                      source()->frame().toPage));
  });
  return true;
}

// The rows from applyRows come first, then those below.
const com::Class& coVGFill::type() {
  using F = coVGFill;
  using com::method;
  using com::property;
  using enum kvtFillType;
  static const com::Class type(
      "Fill", joined({applyRows(),
                      {
                          property("Type", &F::kind),
                          property("UniformColor", &F::uniformColor, &F::setUniformColor),
                          property("Fountain", &F::part<coVGFountainFill, fountain>,
                                   &F::setPart<coVGFountainFill, fountain>),
                          property("Pattern", &F::part<coVGPatternFill, pattern>,
                                   &F::setPart<coVGPatternFill, pattern>),
                          property("Texture", &F::part<coVGTextureFill, texture>,
                                   &F::setPart<coVGTextureFill, texture>),
                          property("PostScript", &F::part<coVGPostScriptFill, postScript>,
                                   &F::setPart<coVGPostScriptFill, postScript>),
                          property("Hatch", &F::part<coVGHatchFill, hatch>,
                                   &F::setPart<coVGHatchFill, hatch>),
                          property("PSScreen", &F::screen),
                          method("GetCopy", &F::copy),
                          method("CopyAssign", &F::copyAssign, "Fill"),
                          method("IsSame", &F::isSame, "Fill"),
                          method("UserAssign", &F::userAssign,
                                 "FillType=0, PatternType=kvtTwoColorPattern, ParentWindow=0"),
                      }}));
  return type;
}
