#include "document/ColourFollowing.h"

#include "document/Repainting.h"

namespace document {

ColourFollowing::ColourFollowing(const styles::ColourStyles& styles,
                                 std::span<const StyledPlace> places)
    : styles_(styles) {
  for (const StyledPlace& place : places) {
    if (place.fill) places_.emplace(place.fill.get(), &place);
    if (place.outline) places_.emplace(place.outline.get(), &place);
  }
}

fills::FillPtr ColourFollowing::now(const fills::FillPtr& fill) {
  if (!fill || (fill->styledColours.empty() && places_.empty())) return fill;
  const auto [found, isNew] = fills_.try_emplace(fill, fill);
  if (!isNew) return found->second;
  auto after = std::make_shared<fills::Fill>(*fill);
  for (auto [place, end] = places_.equal_range(fill.get()); place != end; ++place)
    after->setStyleOf(place->second->slot, place->second->style);
  follow(*after, styles_);
  if (!(*after == *fill)) found->second = std::move(after);
  return found->second;
}

fills::OutlinePtr ColourFollowing::now(const fills::OutlinePtr& outline) {
  if (!outline || (outline->colourStyle == 0 && places_.empty())) return outline;
  const auto [found, isNew] = outlines_.try_emplace(outline, outline);
  if (!isNew) return found->second;
  auto after = std::make_shared<fills::Outline>(*outline);
  if (const auto place = places_.find(outline.get()); place != places_.end())
    after->colourStyle = place->second->style;
  follow(*after, styles_);
  if (!(*after == *outline)) found->second = std::move(after);
  return found->second;
}

void ColourFollowing::run(Draft& draft, NodeId id) {
  repaint(draft, id,
          {[this](const fills::FillPtr& fill) { return now(fill); },
           [this](const fills::OutlinePtr& outline) { return now(outline); }});
}

}  // namespace document
