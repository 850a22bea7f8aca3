/*
 * Answers questions about a search without changing it. Fill kinds and colour models are first
 * brought down to the coarser groups in which a search is expressed. HasCriteria then tells
 * whether anything is asked at all, and hasDetails whether a chosen kind or effect is narrowed
 * further. Both rest on the isOn switches, not on the values beside them.
 */
#include "module/finding/CFindInfo.h"

#include "colour/FixedPalettes.h"

namespace finding {

// A kind without a counterpart gives count, which is one past the last place in Chosen and in
// samples: check for it before using the result as an index.
FillType fillTypeOf(fills::FillKind kind) {
  using fills::FillKind;
  switch (kind) {
    case FillKind::none:
      return FillType::none;
    case FillKind::uniform:
      return FillType::uniform;
    case FillKind::fountain:
      return FillType::fountain;
    case FillKind::dotPattern:
      return FillType::dots;
    case FillKind::imagePattern:
      return FillType::image;
    case FillKind::drawingPattern:
      return FillType::drawing;
    case FillKind::texture:
      return FillType::texture;
    case FillKind::printerTexture:
      return FillType::printerTexture;
    case FillKind::mesh:
      return FillType::mesh;
    default:
      return FillType::count;
  }
}

colour::Model groupOf(colour::Model model) {
  using colour::Model;
  switch (model) {
    case Model::cmyk255:
    case Model::finePrint:
      return Model::cmyk;
    case Model::lab255:
      return Model::lab;
    case Model::rgb16:
      return Model::rgb;
    default:
      return model;
  }
}

// A colour from a fixed palette is judged by its palette alone, even if its model is among those
// chosen. The models have to hold groups as groupOf returns them: cmyk255 in the set would match
// nothing, because such a colour is looked up as cmyk.
bool ColourGroups::has(const colour::Colour& colour) const {
  return colour::fixedPalette(colour.palette()) ? palettes.contains(colour.palette())
                                                : models.contains(groupOf(colour.model()));
}

namespace {

template <class... Conditions>
bool anyOn(const Conditions&... conditions) {
  return (conditions.isOn || ...);
}

bool isOn(const SizeTest& size) {
  return anyOn(size.width, size.height);
}

bool isOn(const LetterTest& test) {
  return anyOn(test.words, test.family, test.size, test.style, test.alignment, test.underline,
               test.strikeout, test.overline, test.capitals, test.elevation);
}

}  // namespace

}  // namespace finding

using namespace finding;

// Details count only with their group: a condition on the nodes of curves asks for nothing while
// no kind is chosen.
bool CFindInfo::HasCriteria() const {
  if (byNameOnly) return anyOn(name.name, name.style);
  return asksKind() || asksFill() || asksOutline() || asksEffect();
}

// Settings that only qualify a condition, such as isForAllCorners, hasAngles or matchesCase, are
// no details by themselves. Kinds not listed, such as connector, have none.
bool CFindInfo::hasDetails(Kind kind) const {
  switch (kind) {
    case Kind::curve:
      return curve.nodes.isOn;
    case Kind::rectangle:
      return rectangle.roundness.isOn || isOn(rectangle.size);
    case Kind::ellipse:
      return ellipse.shape.isOn || isOn(ellipse.size);
    case Kind::polygon:
      return anyOn(polygon.corners, polygon.sharpness, polygon.shape) || isOn(polygon.size);
    case Kind::artisticText:
      return isOn(artisticText);
    case Kind::paragraphText:
      return isOn(paragraphText);
    case Kind::textOnPath:
      return isOn(textOnPath);
    case Kind::linearDimension:
      return anyOn(linearDimension.distance, linearDimension.style, linearDimension.precision,
                   linearDimension.prefix, linearDimension.suffix);
    case Kind::angularDimension:
      return anyOn(angularDimension.angle, angularDimension.precision, angularDimension.prefix,
                   angularDimension.suffix);
    case Kind::callout:
      return callout.words.isOn;
    case Kind::bitmap:
      return bitmap.isOn;
    case Kind::embedded:
      return embedded.isOn;
    default:
      return false;
  }
}

bool CFindInfo::hasDetails(Effect effect) const {
  switch (effect) {
    case Effect::envelope:
      return envelopeMode.isOn;
    case Effect::blend:
      return anyOn(blend.steps, blend.angle, blend.isLoop, blend.isStraight);
    case Effect::extrusion:
      return anyOn(extrusion.depth, extrusion.type, extrusion.pointKind, extrusion.lights,
                   extrusion.hasBevel);
    case Effect::contour:
      return anyOn(contour.direction, contour.offset, contour.steps, contour.isStraight);
    case Effect::lens:
      return anyOn(lens.kind, lens.isFrozen);
    case Effect::transparency:
      return transparency.isOn;
    case Effect::distortion:
      // It has no switch of its own: it is on as soon as one of its flags differs from the
      // default, where all are false.
      return distortion.isOn();
    default:
      return false;
  }
}
