#include "filters/foreign/Features.h"

#include <algorithm>

#include "base/Strings.h"

namespace foreign {

std::vector<std::string> Features::asLosses() const {
  std::vector<std::string> sentences;
  for (std::size_t i = 0; i < bits_.size(); ++i) {
    if (bits_.test(i)) sentences.push_back(loadString("export.lost-" + std::to_string(i)));
  }
  return sentences;
}

void Survey::beginLayer(const Layer&) {
  isLayerUsed_ = false;
}

/// Only layers that hold something count: every drawing has some empty ones.
void Survey::object() {
  if (isLayerUsed_) return;
  isLayerUsed_ = true;
  if (++layers_ > 1) found_.add(Feature::layers);
}

void Survey::addTransparency() {
  found_.add(Feature::transparency);
  found_.add(Feature::shownTransparency);
}

void Survey::look(const colour::Colour& colour) {
  if (colour.isSpot()) found_.add(Feature::inks);
  if (colour.isCmyk() && colour != colour::Colour::black() && colour != colour::Colour::white()) {
    found_.add(Feature::processColours);
  }
}

void Survey::look(const Paint& fill, const Line& line) {
  if (!fill.isNone()) {
    found_.add(Feature::fills);
    look(fill.colour);
    if (fill.opacity < 1) addTransparency();
  }
  if (fill.gradient) {
    found_.add(Feature::gradients);
    for (const Stop& stop : fill.gradient->stops) {
      look(stop.colour);
      if (stop.opacity < 1) addTransparency();
    }
  }
  if (!line.isNone()) {
    look(line.colour);
    if (line.opacity < 1) addTransparency();
  }
}

void Survey::beginGroup(const Group& group) {
  found_.add(group.clip ? Feature::clips : Feature::groups);
  if (!group.clip && !group.dimension && group.name.empty()) found_.add(Feature::namelessGroups);
  if (group.isTransparent()) addTransparency();
}

void Survey::shape(const Shape& shape) {
  object();
  look(shape.fill, shape.line);
}

void Survey::picture(const Picture& picture) {
  object();
  found_.add(Feature::pictures);
  if (picture.image && picture.image->alpha()) addTransparency();
}

void Survey::text(const Text& text) {
  object();
  found_.add(Feature::text);
  look(text.fill, text.line);
}

}  // namespace foreign
