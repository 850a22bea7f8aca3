/*
 * Joins the library's standard and enhanced line styles into one list, finds an outline's place in
 * it, and pictures a style or an arrowhead by putting it on a fresh outline for the swatch
 * drawing. A place found here counts in the order that styles() builds, so the two must stay in
 * step.
 */
#include "panels/OutlineSamples.h"

#include <algorithm>

#include "panels/Swatch.h"

namespace outline_samples {

std::vector<fills::LineStyle> styles() {
  fills::Library& library = fills::Library::ofProgram();
  std::vector<fills::LineStyle> all = library.standardStyles();
  all.insert(all.end(), library.enhancedStyles().begin(), library.enhancedStyles().end());
  return all;
}

int placeOfStyle(const fills::Outline& outline) {
  const std::vector<fills::LineStyle> all = styles();
  const auto found = std::ranges::find_if(
      all, [&outline](const fills::LineStyle& style) { return style.isStyleOf(outline); });
  return found == all.end() ? -1 : int(found - all.begin());
}

CBitmap of(const fills::LineStyle& style, PixelSize size) {
  fills::Outline sample;
  style.applyTo(sample);
  return swatches::ofLineStyle(sample, size);
}

CBitmap of(Arrow end, std::shared_ptr<const fills::Arrowhead> arrowhead) {
  fills::Outline sample;
  // The member pointer says which arrowhead of the outline is set.
  sample.*end = std::move(arrowhead);
  return swatches::ofLineStyle(sample);
}

}  // namespace outline_samples
