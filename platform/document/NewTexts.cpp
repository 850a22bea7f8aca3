#include "document/NewTexts.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsDoc.h"
#include "styles/WStyleList.h"
#include "text/Layout.h"
#include "text/Rewording.h"

namespace document {

namespace {

NodeId add(Draft& draft, styles::Kind kind, std::string_view words, text::Frame frame, Point at,
           NodeId below) {
  const auto& style = draft.version().data().styles->defaultOf(kind);
  const TXT_Attributes& look = style->GetProperties();
  text::CharacterFormat letters = look.character;
  letters.fill = nullptr;
  letters.outline = nullptr;
  text::ParagraphFormat paragraph = look.paragraph;
  paragraph.style = style->GetName();
  if (frame.kind == text::Frame::Kind::box) frame.columns = look.columns;
  // Free text is one paragraph.
  const auto empty = text::Story(letters, paragraph);
  auto story = text::directed(empty.replace({}, words, {}, frame.kind == text::Frame::Kind::free));
  if (look.rules || look.isVertical) {
    TXT_SetAttributes change = look;
    change.set = {text::Field::lineBreakRules, text::Field::verticalWriting};
    story = story->apply({}, change).story;
  }
  const NodeId id =
      addText(draft, story, frame, Matrix::translation(at.x, at.y), Spot::frontOf(below));
  draft.change(id, [&](Node& node) {
    node.fill = look.character.fill;
    node.outline = look.character.outline;
  });
  return id;
}

}  // namespace

NodeId addArtisticText(Draft& draft, Point baseline, std::string_view words, NodeId below) {
  return add(draft, styles::Kind::artisticText, words, {}, baseline, below);
}

std::optional<NodeId> addFramedText(Draft& draft, const Rect& area, NodeId below) {
  if (area.isEmpty() || area.width() > INT32_MAX || area.height() > INT32_MAX) return std::nullopt;
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  frame.width = std::int32_t(area.width());
  frame.height = std::int32_t(area.height());
  return add(draft, styles::Kind::paragraphText, {}, frame, {area.left, area.top}, below);
}

Rect roomForText(const Rect& page) {
  constexpr std::int32_t widestMargin = 20 * unitsPerMillimetre;
  // Of small pages the margin takes no more than one part in so many.
  constexpr std::int32_t smallestPart = 8;
  const std::int64_t shorterSide = std::min(page.width(), page.height());
  const auto margin =
      std::int32_t(std::min<std::int64_t>(widestMargin, shorterSide / smallestPart));
  return {page.left + margin, page.top - margin, page.right - margin, page.bottom + margin};
}

Rect roomForText(const Rect& page, const WPrefsDoc& preferences) {
  const Rect room{page.left + toUnit(preferences.GetLeftMargin()),
                  page.top - toUnit(preferences.GetTopMargin()),
                  page.right - toUnit(preferences.GetRightMargin()),
                  page.bottom + toUnit(preferences.GetBottomMargin())};
  return room == page || room.isEmpty() ? roomForText(page) : room;
}

}  // namespace document
