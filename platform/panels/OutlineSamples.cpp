#include "panels/OutlineSamples.h"

#include "fills/Library.h"
#include "panels/Swatch.h"

namespace outline_samples {

namespace {

std::vector<CBitmap> drawArrows(Arrow end) {
  const fills::Library& library = fills::Library::ofProgram();
  std::vector<CBitmap> samples;
  for (int number = 0; number <= library.arrowheadCount(); ++number) {
    fills::Outline sample;
    sample.*end = library.arrowhead(number);
    samples.push_back(swatches::ofLineStyle(sample));
  }
  return samples;
}

}  // namespace

const std::vector<CBitmap>& ofStyles() {
  static const std::vector<CBitmap> samples = [] {
    std::vector<CBitmap> made;
    for (const fills::LineStyle& style : fills::Library::ofProgram().standardStyles()) {
      fills::Outline sample;
      style.applyTo(sample);
      made.push_back(swatches::ofLineStyle(sample));
    }
    return made;
  }();
  return samples;
}

const std::vector<CBitmap>& ofArrows(Arrow end) {
  static const std::vector<CBitmap> starts = drawArrows(&fills::Outline::startArrow);
  static const std::vector<CBitmap> ends = drawArrows(&fills::Outline::endArrow);
  return end == &fills::Outline::startArrow ? starts : ends;
}

}  // namespace outline_samples
