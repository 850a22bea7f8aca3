/*
 * Splits a stretch of text into characters, words, lines, paragraphs or columns by building a
 * sorted list of start positions that closes with the end of the last part, so part i runs from
 * entry i to entry i + 1. For units other than characters, the constructor first widens the
 * stretch to whole parts through startsOf. Later reads go through starts(), which keeps the list
 * until the wording or the layout it was found in changes. The ranges handed out by item, each,
 * all, first and last are made by part() from two entries of that list.
 */
#include "module/automation/text/TextParts.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "module/automation/curves/CurvePart.h"
#include "module/automation/text/coVGTextFrames.h"
#include "module/automation/text/coVGTextTabs.h"
#include "text/Breaks.h"

using text::Layout;
using text::Range;
using text::Story;

namespace {

std::vector<int> wordsBetween(const Story& story, int firstParagraph, int lastParagraph) {
  std::vector<int> starts;
  for (int i = firstParagraph; i <= lastParagraph; ++i) {
    const text::Paragraph& paragraph = story.paragraph(i);
    const int start = story.position({i, 0});
    // The language at the start of a paragraph decides how its words break. Word starts count from
    // the paragraph, so its position in the story is added.
    for (const int word : text::wordStartsOf(paragraph.characters, paragraph.formatAt(0)->language))
      starts.push_back(start + word);
  }
  if (firstParagraph > 0) return starts;
  // Blanks before the first word have no other to belong to.
  if (starts.empty()) starts.push_back(0);
  // With two blanks in front, {2, 6} becomes {0, 6}, so the first word takes them in.
  starts.front() = 0;
  return starts;
}

/// Blanks belong to the word before them, whatever paragraph that is in.
std::vector<int> wordsAround(const Story& story, Range wanted) {
  int first = story.place(wanted.begin).paragraph, last = story.place(wanted.end).paragraph;
  // Looks 1, 2, 4 and more paragraphs further out, on the sides that still lack a word start. It
  // ends at the latest when both ends of the story are reached.
  for (int step = 1;; step *= 2) {
    std::vector<int> starts = wordsBetween(story, first, last);
    const bool isAtStart = first == 0 || (!starts.empty() && starts.front() <= wanted.begin);
    // The second comparison matters for an empty stretch: a word that starts right at 5 satisfies
    // the end of {5, 5}, but does not tell where that word ends.
    const bool isAtEnd =
        last + 1 == story.paragraphCount() ||
        (!starts.empty() && starts.back() >= wanted.end && starts.back() > wanted.begin);
    if (isAtStart && isAtEnd) return starts;
    if (!isAtStart) first = std::max(first - step, 0);
    if (!isAtEnd) last = std::min(last + step, story.paragraphCount() - 1);
  }
}

std::vector<int> paragraphsAround(const Story& story, Range wanted) {
  // One paragraph more than wanted, as its start is the end of the last wanted one. At the end of
  // the story there is none, and startsOf adds the length instead.
  const int last = std::min(story.place(wanted.end).paragraph + 1, story.paragraphCount() - 1);
  std::vector<int> starts;
  for (int i = story.place(wanted.begin).paragraph; i <= last; ++i)
    starts.push_back(story.position({i, 0}));
  return starts;
}

/// What has no room in the frames belongs to the last one.
std::vector<int> shownParts(const Layout& layout, bool areLines) {
  std::vector<int> starts{0};
  const auto add = [&](int start) {
    // Only growing positions get in, which keeps the list sorted and free of duplicates, as the
    // searches in startsOf need.
    if (start > starts.back()) starts.push_back(start);
  };
  for (int frame = 0; frame < int(layout.frames().size()); ++frame) {
    if (areLines) {
      for (const text::Line& line : layout.lines(frame)) add(line.range.begin);
    } else {
      // They may begin at the right.
      std::set<int> columns;
      // The set sorts the columns of a frame by text position: starts found as 40, 0 are added as
      // 0, 40.
      for (int column = 0; column < layout.columnCount(frame); ++column) {
        const Range shown = layout.shown(frame, column);
        if (!shown.isEmpty()) columns.insert(shown.begin);
      }
      std::ranges::for_each(columns, add);
    }
  }
  return starts;
}

/// The starts of those that a stretch touches, and the end of the last one. An empty stretch means
/// what it stands in.
std::vector<int> startsOf(const TEXT& text, TextUnit unit, Range wanted) {
  const auto story = text.story();
  std::vector<int> starts;
  switch (unit) {
    case TextUnit::character:
      // {3, 6} gives 3, 4, 5, 6. An empty stretch gives its one position, which makes a count of
      // zero.
      starts.resize(std::size_t(wanted.length()) + 1);
      std::iota(starts.begin(), starts.end(), wanted.begin);
      return starts;
    case TextUnit::word:
      starts = wordsAround(*story, wanted);
      break;
    case TextUnit::paragraph:
      starts = paragraphsAround(*story, wanted);
      break;
    case TextUnit::line:
    case TextUnit::column:
      starts = shownParts(*text.layout(), unit == TextUnit::line);
      break;
  }
  if (starts.back() < story->length()) {
    starts.push_back(story->length());
    // The end of a text belongs to what ends there.
    wanted.begin = std::min(wanted.begin, story->length() - 1);
  }
  // With starts {0, 4, 9, 15} and {5, 7} wanted, 9 is the first start not before 7, so 15 goes;
  // then 0 goes, as 4 is the last start not behind 5. This leaves {4, 9}. The + 1 makes an empty
  // stretch at 4 find {4, 9} too.
  const auto behind = std::ranges::lower_bound(starts, std::max(wanted.end, wanted.begin + 1));
  if (behind != starts.end()) starts.erase(behind + 1, starts.end());
  // Needs a first start at or before wanted.begin, or the iterator would fall in front of the
  // list. The functions above see to that.
  starts.erase(starts.begin(), std::ranges::upper_bound(starts, wanted.begin) - 1);
  return starts;
}

}  // namespace

TextParts::TextParts(const com::Class& type, const TextStretch& of, TextUnit unit)
    : TextStretch(type, of, of.range()), unit_(unit) {
  if (unit == TextUnit::character) return;
  const std::vector<int> found = startsOf(stream(), unit, range());
  // Without the end of the last paragraph.
  const int end = found.back() - (unit == TextUnit::paragraph && found.back() < story()->length());
  // With paragraphs at 0 and 8, a stretch in the first one becomes 0 to 7.
  moveTo({found.front(), std::max(found.front(), end)});
}

const std::vector<int>& TextParts::starts() const {
  const bool isShown = unit_ == TextUnit::line || unit_ == TextUnit::column;
  const auto layout = isShown ? stream().layout() : nullptr;
  // The layout counts only for lines and columns, and is null for the other units. Holding layout_
  // keeps the old one alive, so a new layout cannot turn up at the same address and pass for it.
  if (!starts_.empty() && layout == layout_ && wording_ == wording()) return starts_;
  const Range own = range();
  starts_ = own.isEmpty() ? std::vector{own.begin} : startsOf(stream(), unit_, own);
  // The outer entries are set to the bounds of the range, so that no part reaches beyond it, such
  // as over the end of the last paragraph.
  starts_.front() = own.begin;
  starts_.back() = own.end;
  layout_ = layout;
  wording_ = wording();
  return starts_;
}

// Both are indexes into starts(), and behind may equal count(). Neither is checked here, so
// callers keep them in range.
ComPtr<coVGTextRange> TextParts::part(int first, int behind) const {
  const std::vector<int>& all = starts();
  return makeCom<coVGTextRange>(*this, Range{all[std::size_t(first)], all[std::size_t(behind)]});
}

ComPtr<coVGTextRange> TextParts::item(int index, int count) const {
  constexpr int most = Story::mostCharacters;
  // Characters allow an index just one behind the last; other units take larger ones, which are
  // cut down below.
  needWithin("Index", index, 1, unit_ == TextUnit::character ? this->count() + 1 : most);
  needWithin("Count", count, unit_ == TextUnit::character ? -1 : -2, most);
  const int all = this->count();
  const int first = std::min(index - 1, all);
  // Of three words, index 2 and count 5 give first = 1 and part(1, 3). Index 9 gives part(3, 3),
  // an empty range at the end.
  return part(first, count < 0 ? all : first + std::min(count, all - first));
}

ComPtr<com::Items> TextParts::each() const {
  std::vector<VARIANT> items;
  const int all = count();
  items.reserve(std::size_t(all));
  for (int i = 0; i < all; ++i) items.push_back(ComPtr<IDispatch>(part(i, i + 1)));
  return makeCom<com::Items>(std::move(items));
}

std::vector<com::Row> TextParts::rows() {
  using P = TextParts;
  return {com::property("Item", &P::item, "Index, Count=1", com::isDefault),
          com::property("_NewEnum", &P::each),
          com::property("Count", &P::count),
          com::property("All", &P::all),
          com::property("First", &P::first),
          com::property("Last", &P::last)};
}

template <TextUnit unit>
const com::Class& coVGTextParts<unit>::type() {
  // Indexed by the value of TextUnit, so the order here must follow that of the enumeration.
  constexpr const char* names[] = {"TextCharacters", "TextWords", "TextLines", "TextParagraphs",
                                   "TextColumns"};
  static const com::Class type(names[int(unit)], rows());
  return type;
}

// ---- Of a range

template <TextUnit unit>
ComPtr<coVGTextParts<unit>> coVGTextRange::parts() const {
  return makeCom<coVGTextParts<unit>>(*this);
}
ComPtr<coVGTextFrames> coVGTextRange::frames() const {
  return makeCom<coVGTextFrames>(*this);
}
ComPtr<coVGTextTabPositions> coVGTextRange::tabStops() const {
  return makeCom<coVGTextTabPositions>(*this);
}

std::vector<com::Row> coVGTextRange::partRows() {
  using R = coVGTextRange;
  return {com::property("Characters", &R::parts<TextUnit::character>),
          com::property("Words", &R::parts<TextUnit::word>),
          com::property("Lines", &R::parts<TextUnit::line>),
          com::property("Paragraphs", &R::parts<TextUnit::paragraph>),
          com::property("Columns", &R::parts<TextUnit::column>),
          com::property("Frames", &R::frames),
          com::property("TabStops", &R::tabStops)};
}
