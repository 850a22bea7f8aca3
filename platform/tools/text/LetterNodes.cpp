#include "tools/text/LetterNodes.h"

#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/ChosenLetters.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "names/texts/tools.h"
#include "text/Breaks.h"

namespace tools {

namespace {

using document::Node;

// In pixels.
constexpr int nodeSize = 6;
constexpr double nearness = 5;
/// From the foot of the letter, which stays readable, to the middle of its node.
constexpr double below = 4;
/// Nobody moves letters one by one in longer texts.
constexpr std::size_t mostLetters = 5'000;
/// A hand that only clicks moves nothing: in document units.
constexpr double leastWay = 3;

std::int32_t sizeOf(const text::CharacterFormat& format) {
  return format.type(text::scriptGroup(format.language)).size;
}

/// At the foot of a letter, wherever it was moved before.
LetterNodes::Letter letterAt(const Node& text, text::Range range, const text::CaretLine& line,
                             const text::CharacterFormat& format) {
  const RealPoint high = line.head - line.foot;
  const RealPoint up = high * (1 / std::max(length(high), 1.0));
  const RealPoint along{up.y, -up.x};
  const double size = double(sizeOf(format)) / text::whole;
  const RealPoint foot =
      line.base + along * (format.horizontalShift * size) + up * (format.verticalShift * size);
  return {range, text.transformation.map(foot), text.transformation.mapVector(along),
          text.transformation.mapVector(up)};
}

}  // namespace

LetterNodes::LetterNodes(CZozivorView& view, WNodeHandle text) : view_(view), text_(text) {
  changed_ = view.GetDocument()->changed.listen([this](const auto&) { follow(); });
  follow();
  view.GetTransientObjectMgr().AddObject(*this);
}

LetterNodes::~LetterNodes() {
  if (!chosen_.empty()) ChosenLetters::choose(text_, {});
  view_.GetTransientObjectMgr().RemoveObject(*this);
  onscreenTextChanged().tell();
}

void LetterNodes::follow() {
  letters_.clear();
  changed();
  // Another window may show the same text, and letters chosen there.
  const bool hadChosen = !chosen_.empty();
  const Node* const node = view_.GetDocument()->version().find(text_.GetStaticID());
  if (!node || !isText(*node)) return;
  const text::Layout& layout = *node->details->layout;
  const text::Story& story = *layout.story();
  const text::Range shown = layout.shown(node->details->frame);
  for (text::Place place = story.place(shown.begin);
       place.paragraph < story.paragraphCount() && letters_.size() < mostLetters;
       place = {place.paragraph + 1, 0}) {
    const text::Paragraph& paragraph = story.paragraph(place.paragraph);
    const int start = story.position({place.paragraph, 0});
    if (start + place.offset >= shown.end) break;
    for (int i = place.offset; i < paragraph.length() && start + i < shown.end;) {
      const int next = text::nextLetter(paragraph.characters, i);
      const char32_t character = paragraph.characters[std::size_t(i)];
      const auto line = character > U' ' && character != text::lineBreak
                            ? layout.caretLine({start + i})
                            : std::nullopt;
      if (line)
        letters_.push_back(
            letterAt(*node, {start + i, start + next}, *line, *paragraph.formatAt(i)));
      i = next;
    }
  }
  std::erase_if(chosen_, [&](int begin) {
    return std::ranges::none_of(letters_,
                                [&](const Letter& letter) { return letter.range.begin == begin; });
  });
  if (hadChosen) ChosenLetters::choose(text_, chosenRanges());
}

RealPoint LetterNodes::nodeOf(const Letter& letter) const {
  return letter.place -
         letter.up * (view_.zoom().pixelsInDrawing(below) / std::max(length(letter.up), 1e-6));
}

std::optional<std::size_t> LetterNodes::at(Point place) const {
  std::optional<std::size_t> nearest;
  double smallest = view_.zoom().pixelsInDrawing(nearness);
  for (std::size_t i = 0; i < letters_.size(); ++i) {
    const double distance = length(nodeOf(letters_[i]) - RealPoint(place));
    if (distance > smallest) continue;
    smallest = distance;
    nearest = i;
  }
  return nearest;
}

std::vector<text::Range> LetterNodes::chosenRanges() const {
  std::vector<text::Range> ranges;
  if (chosen_.size() == letters_.size()) return ranges;
  for (const Letter& letter : letters_) {
    if (!chosen_.contains(letter.range.begin)) continue;
    if (!ranges.empty() && ranges.back().end == letter.range.begin) {
      ranges.back().end = letter.range.end;
    } else {
      ranges.push_back(letter.range);
    }
  }
  return ranges;
}

void LetterNodes::tell() {
  ChosenLetters::choose(text_, chosenRanges());
  StatusSetCategoryText(
      chosen_.empty() ? ""
                      : filled(loadString(texts::readoutLetters), {std::to_string(chosen_.size())}),
      StatusPane::details);
  changed();
  onscreenTextChanged().tell();
}

void LetterNodes::choose(std::size_t letter, bool isChosen) {
  const int begin = letters_[letter].range.begin;
  if (isChosen)
    chosen_.insert(begin);
  else
    chosen_.erase(begin);
  tell();
}

void LetterNodes::chooseIn(const Rect& area, bool turns) {
  for (const Letter& letter : letters_) {
    if (!area.contains(rounded(nodeOf(letter)))) continue;
    if (!chosen_.insert(letter.range.begin).second && turns) chosen_.erase(letter.range.begin);
  }
  tell();
}

void LetterNodes::chooseAll(bool areChosen) {
  chosen_.clear();
  if (areChosen) {
    for (const Letter& letter : letters_) chosen_.insert(letter.range.begin);
  }
  tell();
}

std::shared_ptr<const text::Story> LetterNodes::moved(RealPoint way) const {
  auto story = textOf(text_)->story();
  const auto shift = [&](text::CharacterFormat& format) {
    const double size = std::max(sizeOf(format), 1);
    format.horizontalShift = toUnit(format.horizontalShift + way.x / size * text::whole);
    format.verticalShift = toUnit(format.verticalShift + way.y / size * text::whole);
  };
  for (const Letter& letter : letters_) {
    if (chosen_.contains(letter.range.begin)) story = story->reformat(letter.range, shift).story;
  }
  return story;
}

Result LetterNodes::move(RealPoint way) {
  if (chosen_.empty() || (std::abs(way.x) <= leastWay && std::abs(way.y) <= leastWay)) return {};
  return textOf(text_) ? LogTextEdit(text_, moved(way)) : Result();
}

void LetterNodes::Draw(Tarmis::IDrawingSurface& surface) {
  const Rect visible = surface.GetVisibleBounds();
  for (const bool areChosen : {false, true}) {
    surface.PushBrushStyle({areChosen ? Tarmis::accent : display::white});
    for (std::size_t i = 0; i < letters_.size(); ++i) {
      const Point place = rounded(nodeOf(letters_[i]));
      if (isChosen(i) == areChosen && visible.contains(place))
        surface.DrawRectangleOnPoint(place, {nodeSize, nodeSize});
    }
    surface.PopBrushStyle();
  }
}

}  // namespace tools
