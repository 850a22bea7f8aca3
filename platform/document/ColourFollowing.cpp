/*
 * Brings the colours that fills and outlines take from colour styles up to date. Each overload of
 * now works on a copy and hands back the pointer it was given when the copy comes out equal. run
 * sends an object's fills and outlines through now, runStyles those of the named styles and of new
 * note lines, and both use the same two maps.
 */
#include "document/ColourFollowing.h"

#include "document/DocumentData.h"
#include "document/Repainting.h"
#include "styles/WStyleList.h"

namespace document {

fills::FillPtr ColourFollowing::now(const fills::FillPtr& fill) {
  if (!fill || fill->styledColours.empty()) return fill;
  // The entry starts as the fill itself, so an unchanged one is its own answer. As the key holds
  // the fill, no other can get its address while the map lives.
  const auto [found, isNew] = fills_.try_emplace(fill, fill);
  if (!isNew) return found->second;
  auto after = std::make_shared<fills::Fill>(*fill);
  follow(*after, styles_);
  if (!(*after == *fill)) found->second = std::move(after);
  return found->second;
}

fills::OutlinePtr ColourFollowing::now(const fills::OutlinePtr& outline) {
  if (!outline || outline->colourStyle == 0) return outline;
  const auto [found, isNew] = outlines_.try_emplace(outline, outline);
  if (!isNew) return found->second;
  auto after = std::make_shared<fills::Outline>(*outline);
  follow(*after, styles_);
  if (!(*after == *outline)) found->second = std::move(after);
  return found->second;
}

void ColourFollowing::run(Draft& draft, NodeId id) {
  repaint(draft, id,
          {[this](const fills::FillPtr& fill) { return now(fill); },
           [this](const fills::OutlinePtr& outline) { return now(outline); }});
}

void ColourFollowing::runStyles(Draft& draft) {
  const std::shared_ptr<const WStyleList> before = draft.version().data().styles;
  auto styles = std::make_shared<WStyleList>(*before);
  for (const WStylePtr& style : before->GetArrayOfNamedStyles()) {
    TXT_Attributes own = style->parts().own;
    const auto fill = now(own.character.fill);
    const auto outline = now(own.character.outline);
    // Comparing pointers is enough, since now returns the same one where no colour changed.
    if (fill == own.character.fill && outline == own.character.outline) continue;
    own.character.fill = fill;
    own.character.outline = outline;
    (void)styles->update(style->GetName(), own);
  }
  for (const NoteLine line : {NoteLine::dimension, NoteLine::callout})
    styles->setLineOfNew(line, now(styles->lineOfNew(line)));
  if (!(*styles == *before)) draft.data().styles = std::move(styles);
}

}  // namespace document
