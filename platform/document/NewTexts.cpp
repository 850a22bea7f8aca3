#include "document/NewTexts.h"

#include "document/DocumentData.h"
#include "document/TextFrames.h"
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

}  // namespace document
