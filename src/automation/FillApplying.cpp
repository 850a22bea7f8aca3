// Fills of another kind.
#include "module/automation/CanvasText.h"
#include "module/automation/LineStyles.h"
#include "module/automation/coVGFill.h"
#include "module/automation/coVGFountainFill.h"
#include "module/automation/coVGHatchFill.h"
#include "module/automation/coVGPatternCanvas.h"
#include "module/automation/coVGPatternFill.h"
#include "module/automation/coVGPostScriptFill.h"
#include "module/automation/coVGTextureFill.h"
#include "names/texts/macros.h"

using fills::FillKind;
using fills::Fountain;
using fills::FountainType;

// Everything is checked and one fill is built before the first shape is touched. Then each part
// receives a copy of it that differs in the angle alone.
ComPtr<coVGFountainFill> coVGFill::applyFountain(ComPtr<coVGColor> start, ComPtr<coVGColor> end,
                                                 kvtFountainFillType type, double angle, int steps,
                                                 int edgePad, int midPoint,
                                                 kvtFountainFillBlendType blend, double centreX,
                                                 double centreY) {
  constexpr int mostSteps = 256;
  needWithin("EdgePad", edgePad, 0, Fountain::greatestEdgePad);
  needWithin("Steps", steps, 0, mostSteps);
  needWithin("MidPoint", midPoint, 0, 100);
  needWithin("Type", int(type), int(FountainType::linear), int(FountainType::square));
  needWithin("BlendType", int(blend), 0, int(fills::FountainBlend::stops));
  // Offsets that are not finite must be stopped here: a NaN passes the comparison below, and its
  // conversion to int further down would be undefined.
  needFinite({centreX, centreY});
  for (const double offset : {centreX, centreY})
    if (std::abs(offset) > 100) needWithin("CenterOffset", offset > 0 ? 101 : -101, -100, 100);
  // One band is no gradient.
  if (steps == 1) needWithin("Steps", steps, 2, mostSteps);

  fills::Fill fill = defaultFill(FillKind::fountain);
  Fountain& fountain = *fill.as<Fountain>();
  fountain.type = FountainType(type);
  fountain.blend = fills::FountainBlend(blend);
  // An edge pad given for a conical fountain is dropped without an error, and so is a centre given
  // for a linear one; the values of the default fill stay.
  if (fountain.type != FountainType::conical) fountain.edgePad = edgePad;
  if (fountain.type != FountainType::linear) {
    // Fractions are cut off towards zero: 12.7 becomes 12 and -12.7 becomes -12.
    fountain.centreX = int(centreX);
    fountain.centreY = int(centreY);
  }
  fountain.midPoint = midPoint;
  fountain.steps = steps;
  // Without a colour the end keeps that of the default fill. One that is given must be a real
  // colour, or needColour() fails.
  if (start) fountain.stops.front().colour = needColour(start);
  if (end) fountain.stops.back().colour = needColour(end);
  const Angle onPage = angleOf(angle);
  // Shapes are turned in different ways.
  forEachPart([&] {
    // A copy is needed for every part: fountain points into fill and is read again each time
    // round, so fill must not be moved from.
    fills::Fill own = fill;
    // The angle is meant on the page, and frame() is here that of the shape whose turn it is. A
    // radial fountain looks the same at every angle and keeps the default.
    if (fountain.type != FountainType::radial)
      own.as<Fountain>()->angle = fills::angleInObject(onPage, source()->frame().toPage);
    source()->set(std::move(own));
  });
  return part<coVGFountainFill, kvtFillType::fountain>();
}

// Takes one of two ways: a two-colour pattern is put together from dots and colours, the other
// types are read whole from a file. For these the canvas and both colours are ignored.
ComPtr<coVGPatternFill> coVGFill::applyPattern(kvtPatternFillType type, const std::string& file,
                                               int canvas, ComPtr<coVGColor> foreground,
                                               ComPtr<coVGColor> background, bool followsShape) {
  needWithin("Type", int(type), 0, int(kvtPatternFillType::bitmap));
  fills::Fill fill = defaultFill(FillKind::dotPattern);
  if (type != kvtPatternFillType::twoColours) {
    auto read = patternOfFile(file, type, source()->owner().document());
    // Fails before any shape has been changed.
    if (!read) com::fail(E_FAIL, texts::automationNotOpened, {file});
    fill = std::move(*read);
  } else {
    fills::DotPattern& pattern = *fill.as<fills::DotPattern>();
    // The index counts only when no file name is given; a name wins over it. In every other case
    // the text is read as a canvas.
    if (file.empty() && canvas != 0) {
      pattern.dots = coVGPatternCanvases().item(canvas)->dots();
    } else {
      auto dots = canvasOfText(file);
      if (!dots) com::fail(E_FAIL, texts::automationBadCanvas);
      pattern.dots = std::move(*dots);
    }
    if (foreground) pattern.foreground = needColour(foreground);
    if (background) pattern.background = needColour(background);
  }
  forEachPart([&] {
    // Whether and how the pattern follows its shape depends on the frame of that shape, so it is
    // worked out on a separate copy for each.
    fills::Fill own = fill;
    if (!setFollowsObject(own, followsShape, source()->frame()))
      com::fail(E_FAIL, texts::automationNoExtent);
    source()->set(std::move(own));
  });
  return part<coVGPatternFill, kvtFillType::pattern>();
}

ComPtr<coVGTextureFill> coVGFill::applyTexture(const std::string& texture,
                                               const std::string& library) {
  fills::Fill fill = defaultFill(FillKind::texture);
  // The texture is chosen by name before anything is set, so an unknown one leaves the shapes as
  // they were.
  if (!selectTexture(*fill.as<fills::Texture>(), texture, library))
    com::fail(E_FAIL, texts::automationNoTexture, {texture});
  // Nothing here depends on the frame of a shape, so one call to set() serves them all and the
  // fill can be moved.
  source()->set(std::move(fill));
  return part<coVGTextureFill, kvtFillType::texture>();
}
ComPtr<coVGPostScriptFill> coVGFill::applyPostScript(const VARIANT& texture) {
  // Starts from an empty fill, not from a default one, because the content is replaced as a whole.
  fills::Fill fill;
  fill.content = printerTexture(texture);
  source()->set(std::move(fill));
  return part<coVGPostScriptFill, kvtFillType::postScript>();
}

// The common end of both hatch methods. The placement is applied to a fresh copy in the frame of
// each shape, so that one shape's result is not the start for the next.
void coVGFill::lay(const fills::Fill& hatch, const HatchPlace& place) {
  forEachPart([&] {
    fills::Fill own = hatch;
    place.applyTo(own, source()->frame());
    source()->set(std::move(own));
  });
}
ComPtr<coVGHatchFill> coVGFill::applyHatch(const std::string& library, const VARIANT& hatch,
                                           ComPtr<coVGColor> background, bool followsShape,
                                           bool linesFollowShape, bool scalesLineWidths,
                                           double scale, double lineWidthScale, double rotation,
                                           double skew) {
  // The hatch is looked up before lay() begins. The values in braces go by position and must keep
  // the order that HatchPlace expects.
  lay(hatchInLibrary(library, hatch), {background, followsShape, linesFollowShape, scalesLineWidths,
                                       scale, lineWidthScale, rotation, skew});
  return part<coVGHatchFill, kvtFillType::hatch>();
}
ComPtr<coVGHatchFill> coVGFill::applyCustomHatch(
    double angle, com::Height spacing, com::Width shift, com::Width originX, com::Height originY,
    com::Width lineWidth, ComPtr<coVGColor> colour, ComPtr<coVGOutlineStyle> style,
    com::Width dashLength, com::Width penWidth, ComPtr<coVGColor> background, bool followsShape,
    bool linesFollowShape, bool scalesLineWidths, double scale, double lineWidthScale,
    double rotation, double skew) {
  fills::Fill fill = defaultFill(FillKind::hatch);
  // Only the first set of lines of the default hatch is filled in, so that default must have one.
  // Neighbours of the same type, such as dashLength and penWidth, could be swapped here without
  // the compiler noticing.
  HatchLinesPlace{angle,     spacing, shift, originX,    originY,
                  lineWidth, colour,  style, dashLength, penWidth}
      .applyTo(fill.as<fills::Hatch>()->lines.front());
  lay(fill, {background, followsShape, linesFollowShape, scalesLineWidths, scale, lineWidthScale,
             rotation, skew});
  return part<coVGHatchFill, kvtFillType::hatch>();
}

// These strings give names and defaults to the arguments by position. Whoever adds or moves an
// argument of a method has to change its string in the same way.
const char* const coVGFill::fountainParameters =
    "StartColor=Nothing, EndColor=Nothing, Type=kvtLinearFountainFill, Angle=0, Steps=0, "
    "EdgePad=0, MidPoint=50, BlendType=0, CenterOffsetX=0, CenterOffsetY=0";
const char* const coVGFill::patternParameters =
    "Type=kvtTwoColorPattern, FileName=\"\", CanvasIndex=0, ForegroundColor=Nothing, "
    "BackgroundColor=Nothing, TransformWithShape=False";
const char* const coVGFill::textureParameters = "TextureName, LibraryName=\"\"";
const char* const coVGFill::hatchParameters =
    "LibraryName, Hatch, BackgroundColor=Nothing, TransformWithShape=False, "
    "ScaleLinesWithShape=False, ScaleLineWidths=False, Scale=0, LineWidthScale=0, "
    "RotationAngle=0, SkewAngle=0";
// The names do not match those in the code: PenWidth arrives as lineWidth, and WideLineWidth as
// penWidth.
const char* const coVGFill::customHatchParameters =
    "Angle, Spacing, Shift=0, OriginX=0, OriginY=0, PenWidth=-1, PenColor=Nothing, "
    "PenStyle=Nothing, DashDotLength=-1, WideLineWidth=-1, BackgroundColor=Nothing, "
    "TransformWithShape=False, ScaleLinesWithShape=False, ScaleLineWidths=False, Scale=0, "
    "LineWidthScale=0, RotationAngle=0, SkewAngle=0";

// Each row pairs a method with its parameter string; a wrong pairing would still compile.
std::vector<com::Row> coVGFill::applyRows() {
  using F = coVGFill;
  using com::method;
  return {
      method("ApplyNoFill", &F::applyNoFill),
      method("ApplyUniformFill", &F::applyUniform, "Color"),
      method("ApplyFountainFill", &F::applyFountain, F::fountainParameters),
      method("ApplyPatternFill", &F::applyPattern, F::patternParameters),
      method("ApplyTextureFill", &F::applyTexture, F::textureParameters),
      method("ApplyPostScriptFill", &F::applyPostScript, "PSTexture"),
      method("ApplyHatchFill", &F::applyHatch, F::hatchParameters),
      method("ApplyCustomHatchFill", &F::applyCustomHatch, F::customHatchParameters),
  };
}
