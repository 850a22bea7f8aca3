// The fill of objects, or one that only the macro has. What is changed here changes there, as one
// step.
#pragma once

#include "module/automation/EffectChoices.h"
#include "module/automation/FillSource.h"
#include "module/automation/LookChoices.h"

class coVGFountainFill;
class coVGHatchFill;
class coVGOutlineStyle;
class coVGPSScreenOptions;
class coVGPatternFill;
class coVGPostScriptFill;
class coVGTextureFill;
struct HatchPlace;

class coVGFill : public FillPart {
 public:
  explicit coVGFill(FillSourcePtr source);
  ~coVGFill() override;
  static const com::Class& type();

  using FillPart::fill;
  kvtFillType kind() const;
  /// No colour for a fill of another kind; once it is set the fill has only this colour.
  ComPtr<coVGColor> uniformColor() const;
  void setUniformColor(ComPtr<coVGColor> colour);

  /// The same object each time, as long as the fill is of its kind.
  template <class Part, kvtFillType wanted>
  ComPtr<Part> part() const;
  /// Another fill of that kind.
  template <class Part, kvtFillType wanted>
  void setPart(ComPtr<Part> other);

  ComPtr<coVGFill> copy() const;
  void copyAssign(ComPtr<coVGFill> other);
  bool isSame(ComPtr<coVGFill> other) const;
  ComPtr<coVGPSScreenOptions> screen() const;
  /// False when the user thinks better of it.
  bool userAssign(kvtFillType type, kvtPatternFillType pattern, int window);

  // A fill of another kind: FillApplying.cpp.

  void applyNoFill() { setUniformColor({}); }
  void applyUniform(ComPtr<coVGColor> colour) { setUniformColor(std::move(colour)); }
  ComPtr<coVGFountainFill> applyFountain(ComPtr<coVGColor> start, ComPtr<coVGColor> end,
                                         kvtFountainFillType type, double angle, int steps,
                                         int edgePad, int midPoint, kvtFountainFillBlendType blend,
                                         double centreX, double centreY);
  /// Dots are those of a pattern that the program offers, or are written as text in place of a
  /// file.
  ComPtr<coVGPatternFill> applyPattern(kvtPatternFillType type, const std::string& file, int canvas,
                                       ComPtr<coVGColor> foreground, ComPtr<coVGColor> background,
                                       bool followsShape);
  ComPtr<coVGTextureFill> applyTexture(const std::string& texture, const std::string& library);
  /// By name or by place.
  ComPtr<coVGPostScriptFill> applyPostScript(const VARIANT& texture);
  ComPtr<coVGHatchFill> applyHatch(const std::string& library, const VARIANT& hatch,
                                   ComPtr<coVGColor> background, bool followsShape,
                                   bool linesFollowShape, bool scalesLineWidths, double scale,
                                   double lineWidthScale, double rotation, double skew);
  /// One family of lines. What is 0 or below 0 stays as it is in a new hatch; a pen of 0 draws
  /// nothing.
  ComPtr<coVGHatchFill> applyCustomHatch(double angle, com::Height spacing, com::Width shift,
                                         com::Width originX, com::Height originY,
                                         com::Width lineWidth, ComPtr<coVGColor> colour,
                                         ComPtr<coVGOutlineStyle> style, com::Width dashLength,
                                         com::Width penWidth, ComPtr<coVGColor> background,
                                         bool followsShape, bool linesFollowShape,
                                         bool scalesLineWidths, double scale, double lineWidthScale,
                                         double rotation, double skew);
  /// What the rows of Apply… methods say, also those of ranges.
  static const char* const fountainParameters;
  static const char* const patternParameters;
  static const char* const textureParameters;
  static const char* const hatchParameters;
  static const char* const customHatchParameters;

 private:
  static std::vector<com::Row> applyRows();

  void lay(const fills::Fill& hatch, const HatchPlace& place);

  /// Those that were handed out.
  mutable std::tuple<ComPtr<coVGFountainFill>, ComPtr<coVGPatternFill>, ComPtr<coVGTextureFill>,
                     ComPtr<coVGPostScriptFill>, ComPtr<coVGHatchFill>>
      parts_;
};

kvtFillType fillTypeOf(fills::FillKind kind);

template <class Part, kvtFillType wanted>
ComPtr<Part> coVGFill::part() const {
  if (kind() != wanted) failAsOther();
  ComPtr<Part>& known = std::get<ComPtr<Part>>(parts_);
  if (!known) known = makeCom<Part>(source());
  return known;
}
template <class Part, kvtFillType wanted>
void coVGFill::setPart(ComPtr<Part> other) {
  if (kind() != wanted) failAsOther();
  if (other) source()->take(other->source()->handedOut());
}
