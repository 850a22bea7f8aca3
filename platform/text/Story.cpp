/*
 * Builds, reads and edits a text kept as a sequence of shared paragraphs, each with runs of
 * character formats. An edit copies the story, makes new paragraphs for the stretch it touches and
 * splices them in: text goes through the private replace, formats through transform, and both
 * report the range in the old and in the new story. Ranges from callers are clamped first and then
 * turned into places by paragraph. At the end, directed works on the result of putting text in,
 * and changedPart compares two stories by the paragraphs that they share.
 */
#include "text/Story.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "text/Breaks.h"
#include "text/EachField.h"
#include "text/Plain.h"
#include "text/Shaping.h"
#include "text/Spacing.h"

namespace text {

namespace {

using CharacterPointer = std::shared_ptr<const CharacterFormat>;

/// Adds characters with their formats. A paragraph under construction has no run while it is empty.
void append(Paragraph& to, const Paragraph& from, int begin, int end) {
  // An empty stretch adds no run, since each run is then either skipped or ends the loop. So
  // callers pass what they built through finished.
  int done = begin;
  for (const Run& run : from.runs) {
    if (run.end <= done) continue;
    if (done >= end) break;
    const int next = std::min(run.end, end);
    // Counted from the length before the characters go in, which is why they are appended after
    // the loop. With 3 characters in `to`, runs of `from` ending at 4 and 10, and the stretch from
    // 2 to 6, the new ends are 3 + 4 - 2 = 5 and 3 + 6 - 2 = 7.
    const int newEnd = to.length() + next - begin;
    if (!to.runs.empty() && isSame(to.runs.back().format, run.format)) {
      to.runs.back().end = newEnd;
    } else {
      to.runs.push_back({newEnd, run.format});
    }
    done = next;
  }
  to.characters.append(from.characters, begin, end - begin);
}

// Restores the rule of at least one run before the paragraph is shared. `whenEmpty` counts just
// where no characters were added, and is then the look of what is typed there.
std::shared_ptr<const Paragraph> finished(Paragraph paragraph, const CharacterPointer& whenEmpty) {
  if (paragraph.runs.empty()) paragraph.runs.push_back({0, whenEmpty});
  return std::make_shared<const Paragraph>(std::move(paragraph));
}

/// Formats changed one by one, so that stretches that shared a format share the new one.
template <class Format>
class Changed {
 public:
  // Keeps a reference to the function and no copy, so the function must outlive this object. An
  // empty function is allowed and leaves each format as it is.
  explicit Changed(const std::function<void(Format&)>& change) : change_(change) {}

  // The keys are addresses of old formats, which the story being changed keeps alive meanwhile.
  // The returned reference stays valid while more formats are added, because an unordered_map
  // doesn't move its elements.
  const std::shared_ptr<const Format>& operator()(const std::shared_ptr<const Format>& format) {
    auto [place, isNew] = made_.try_emplace(format.get(), format);
    if (isNew && change_) {
      Format copy = *format;
      change_(copy);
      // A change without effect gives back the old pointer. By that, transform can tell that a
      // paragraph stayed the same and share it.
      if (!(copy == *format)) place->second = std::make_shared<const Format>(std::move(copy));
    }
    return place->second;
  }

 private:
  const std::function<void(Format&)>& change_;
  std::unordered_map<const Format*, std::shared_ptr<const Format>> made_;
};

/// Runs that cover the characters exactly, each with a format.
void mend(Paragraph& paragraph) {
  static const auto plainParagraph = std::make_shared<const ParagraphFormat>();
  static const auto plainCharacter = std::make_shared<const CharacterFormat>();
  if (!paragraph.format) paragraph.format = plainParagraph;
  std::vector<Run> runs;
  int done = 0;
  for (Run& run : paragraph.runs) {
    // Over 5 characters, ends of 3, 2 and 9 become 3 and 5: the 9 is cut to the length, and the 2
    // is dropped below because it doesn't reach beyond the run before it.
    run.end = std::min(run.end, paragraph.length());
    if (!run.format) run.format = plainCharacter;
    // The first run of an empty paragraph is kept although it covers nothing, as it holds the look
    // of what is typed there.
    if (run.end <= done && !(run.end == 0 && paragraph.length() == 0 && runs.empty())) continue;
    done = run.end;
    runs.push_back(std::move(run));
  }
  if (runs.empty()) runs.push_back({0, plainCharacter});
  // Runs that stop short are made up for by stretching the last one over the remaining characters.
  runs.back().end = paragraph.length();
  paragraph.runs = std::move(runs);
}

}  // namespace

int Paragraph::opening() const {
  // When there are only column breaks, the search gives npos, which the minimum turns into the
  // length.
  return int(std::min(characters.find_first_not_of(columnBreak), characters.size()));
}

const CharacterPointer& Paragraph::formatAt(int offset) const {
  // Finds the first run that ends beyond the offset, so where two runs meet the second one counts:
  // with ends at 3 and 8, offset 3 gives the run up to 8. At or beyond the end of the paragraph
  // the last run answers.
  const auto run = std::upper_bound(runs.begin(), runs.end(), offset,
                                    [](int value, const Run& r) { return value < r.end; });
  return run == runs.end() ? runs.back().format : run->format;
}

Story::Story(const CharacterFormat& character, const ParagraphFormat& paragraph) {
  Paragraph empty;
  empty.format = std::make_shared<const ParagraphFormat>(paragraph);
  paragraphs_.splice(
      0, 0, {finished(std::move(empty), std::make_shared<const CharacterFormat>(character))});
}

std::int64_t Fragment::length() const {
  std::int64_t length = 0;
  // Each extent includes the end of its paragraph, and the last end is taken off again: "ab" and
  // "c" give 3 + 2 - 1 = 4. The sum has 64 bits because nothing here holds a fragment to
  // `mostCharacters`.
  for (const auto& paragraph : paragraphs) length += paragraph->extent();
  return length - (isEmpty() ? 0 : 1);
}

Fragment Fragment::asOneParagraph() const {
  if (paragraphs.size() < 2) return *this;
  Paragraph whole;
  whole.format = paragraphs.front()->format;
  for (const auto& paragraph : paragraphs) {
    if (paragraph != paragraphs.front()) {
      whole.characters += lineBreak;
      // The break takes the look of the paragraph behind it, so append can stretch this same run
      // over that paragraph's first letters.
      whole.runs.push_back({whole.length(), paragraph->runs.front().format});
    }
    append(whole, *paragraph, 0, paragraph->length());
  }
  return {{finished(std::move(whole), paragraphs.front()->runs.front().format)}};
}

std::shared_ptr<const Story> Story::of(std::string_view text, const CharacterFormat& character,
                                       const ParagraphFormat& paragraph) {
  // Takes the same way as text put in later, with its cleaning and its limit. A text that is too
  // long therefore gives one empty paragraph.
  return Story(character, paragraph).replace({}, text).story;
}

std::shared_ptr<const Story> Story::of(std::vector<Paragraph> paragraphs, bool isVertical,
                                       std::shared_ptr<const LineBreakRules> rules) {
  auto story = std::make_shared<Story>();
  std::vector<ParagraphPointer> shared;
  shared.reserve(paragraphs.size());
  for (Paragraph& paragraph : paragraphs) {
    mend(paragraph);
    shared.push_back(std::make_shared<const Paragraph>(std::move(paragraph)));
  }
  // With no paragraphs given, the empty one from the constructor stays, since a story has at least
  // one.
  if (!shared.empty()) story->paragraphs_.splice(0, 1, std::move(shared));
  story->isVertical_ = isVertical;
  story->rules_ = std::move(rules);
  return story;
}

bool operator==(const Story& a, const Story& b) {
  if (a.paragraphCount() != b.paragraphCount() || a.isVertical_ != b.isVertical_ ||
      !isSame(a.rules_, b.rules_)) {
    return false;
  }
  // Paragraphs shared at both ends are the same objects and needn't be compared, so a story and
  // its edited successor are compared quickly.
  const auto shared = a.paragraphs_.sharedWith(b.paragraphs_);
  for (int i = shared.atStart; i < a.paragraphCount() - shared.atEnd; ++i) {
    const Paragraph& one = a.paragraph(i);
    const Paragraph& other = b.paragraph(i);
    // Runs are compared as they are cut: the same looks divided into other stretches count as a
    // difference.
    if (one.characters != other.characters || one.runs != other.runs ||
        !isSame(one.format, other.format)) {
      return false;
    }
  }
  return true;
}

Place Story::place(int position) const {
  const auto found = paragraphs_.find(std::clamp(position, 0, length()));
  return {found.index, found.offset};
}

int Story::position(Place place) const {
  if (place.paragraph < 0) return 0;
  if (place.paragraph >= paragraphCount()) return length();
  // An offset too large stops at the end of its own paragraph and doesn't run on into the next.
  return paragraphs_.startOf(place.paragraph) +
         std::clamp(place.offset, 0, paragraph(place.paragraph).length());
}

Range Story::clamped(Range range) const {
  const int begin = std::clamp(range.begin, 0, length());
  // The end is held at or behind the begin, so a reversed range becomes empty: {7, 3} in a longer
  // text gives {7, 7}.
  return {begin, std::clamp(range.end, begin, length())};
}

std::string Story::text(Range range) const {
  range = clamped(range);
  const Place begin = place(range.begin);
  const Place end = place(range.end);
  std::string text;
  for (int i = begin.paragraph; i <= end.paragraph; ++i) {
    const std::u32string_view characters = paragraph(i).characters;
    const int from = i == begin.paragraph ? begin.offset : 0;
    const int to = i == end.paragraph ? end.offset : int(characters.size());
    // Put before every paragraph but the first, so a range up to the start of a paragraph still
    // ends in a line feed.
    if (i > begin.paragraph) text += '\n';
    appendPlain(text, characters.substr(from, to - from));
  }
  return text;
}

char32_t Story::characterAt(int position) const {
  if (position < 0 || position >= length()) return 0;
  const Place at = place(position);
  const Paragraph& in = paragraph(at.paragraph);
  return at.offset < in.length() ? in.characters[at.offset] : U'\n';
}

const CharacterPointer& Story::typingFormat(int position) const {
  const Place at = place(position);
  // At the start of a paragraph no character comes before, so its first run answers, which an
  // empty paragraph has too.
  return paragraph(at.paragraph).formatAt(std::max(at.offset - 1, 0));
}

TXT_Attributes Story::attributes(Range range) const {
  range = clamped(range);
  const Place begin = place(range.begin);
  const Place end = place(range.end);
  TXT_Attributes common;
  // This remains the answer where the range holds no characters; otherwise the first run found
  // below takes its place.
  common.character = *typingFormat(range.begin);
  common.paragraph = *paragraph(begin.paragraph).format;
  common.isVertical = isVertical_;
  common.rules = rules_;
  // From here on fields are only taken away, one as soon as a run or paragraph differs in it from
  // the first.
  common.set = Fields::all() - Fields{Field::columns, Field::verticalAlignment};

  const auto compare = [&](const auto& first, const auto& other, auto eachFieldOfFormat) {
    eachFieldOfFormat([&](Field field, auto access) {
      if (!looksSame(field, access(first), access(other))) common.set.remove(field);
    });
  };
  const CharacterFormat* lastCharacter = nullptr;
  const ParagraphFormat* lastParagraph = paragraph(begin.paragraph).format.get();
  for (int i = begin.paragraph; i <= end.paragraph; ++i) {
    const Paragraph& in = paragraph(i);
    int from = i == begin.paragraph ? begin.offset : 0;
    const int to = i == end.paragraph ? end.offset : in.length();
    for (const Run& run : in.runs) {
      // An empty paragraph inside the range leaves here at once and has no say about character
      // fields.
      if (from >= to) break;
      if (run.end <= from) continue;
      from = run.end;
      if (run.format.get() == lastCharacter) continue;
      if (!lastCharacter) common.character = *run.format;
      lastCharacter = run.format.get();
      compare(common.character, *run.format,
              [](auto visit) { eachCharacterField(std::move(visit)); });
    }
    // The paragraph at the end counts only if the range goes beyond its start, the same rule as in
    // transform.
    const bool isOnlyTouched = i > begin.paragraph && i == end.paragraph && end.offset == 0;
    if (in.format.get() != lastParagraph && !isOnlyTouched) {
      lastParagraph = in.format.get();
      compare(common.paragraph, *in.format,
              [](auto visit) { eachParagraphField(std::move(visit)); });
    }
  }
  return common;
}

Edit Story::replace(Range range, std::string_view text, const CharacterPointer& format,
                    bool oneParagraph) const {
  range = clamped(range);
  // Checked on the bytes, before any of them is decoded. The refusal shows in the two empty ranges
  // of the edit.
  if (text.size() > std::size_t(mostCharacters))
    return {std::make_shared<const Story>(*this), {}, {}};

  const Place begin = place(range.begin);
  const Paragraph& first = paragraph(begin.paragraph);
  // A range that begins at the end of a paragraph takes no letter there, only the paragraph's end.
  // Its text then looks like the letter before, not like the next paragraph.
  const bool replacesLetters = !range.isEmpty() && begin.offset < first.length();
  const CharacterPointer& look = format            ? format
                                 : replacesLetters ? first.formatAt(begin.offset)
                                                   : typingFormat(range.begin);
  std::vector<ParagraphPointer> paragraphs;
  for (std::u32string& characters : cleaned(text, oneParagraph)) {
    // Its paragraph format stays null, which tells the other replace that this is plain text and
    // takes the format of its surroundings.
    Paragraph paragraph;
    paragraph.runs.push_back({int(characters.size()), look});
    paragraph.characters = std::move(characters);
    paragraphs.push_back(std::make_shared<const Paragraph>(std::move(paragraph)));
  }
  return replace(range, paragraphs);
}

Edit Story::replace(Range range, const Fragment& fragment) const {
  range = clamped(range);
  // An empty fragment must not reach the other replace: without any new paragraph, the text before
  // and behind the range in its paragraphs would be lost with it.
  return fragment.isEmpty() ? erase(range) : replace(range, fragment.paragraphs);
}

Edit Story::replace(Range range, const std::vector<ParagraphPointer>& paragraphs) const {
  // Each new paragraph but the last brings an end along: "ab" and "c" insert 1 + 3 = 4 positions.
  // The range must be clamped already, and the sum has 64 bits so that it can't overflow before
  // the limit is checked.
  std::int64_t inserted = std::int64_t(paragraphs.size()) - 1;
  for (const ParagraphPointer& paragraph : paragraphs) inserted += paragraph->length();
  auto story = std::make_shared<Story>(*this);
  if (length() - range.length() + inserted > mostCharacters) return {std::move(story), {}, {}};

  const Place begin = place(range.begin);
  const Place end = place(range.end);
  const Paragraph& before = paragraph(begin.paragraph);
  const Paragraph& behind = paragraph(end.paragraph);
  const bool hasHead = begin.offset > 0;
  const bool hasTail = end.offset < behind.length();

  std::vector<ParagraphPointer> result;
  result.reserve(paragraphs.size());
  for (std::size_t i = 0; i < paragraphs.size(); ++i) {
    const Paragraph& from = *paragraphs[i];
    const bool isFirst = i == 0;
    const bool isLast = i + 1 == paragraphs.size();
    // Paragraphs in the middle touch no old text and are shared as they are, unless they came as
    // plain text and still need a format.
    if (!isFirst && !isLast && from.format) {
      result.push_back(paragraphs[i]);
      continue;
    }
    Paragraph made;
    if (isFirst) append(made, before, 0, begin.offset);
    append(made, from, 0, from.length());
    if (isLast) append(made, behind, end.offset, behind.length());

    // A paragraph keeps its own format while any of its text is left. What joins two paragraphs
    // leaves the first one's, unless nothing of it remains.
    const bool isWhole = paragraphs.size() > 1 && from.format && from.length() > 0;
    // A single new paragraph joins both sides. Erasing from the start of one paragraph into the
    // next leaves the second one's format; if letters are put in at the same time, the first one's
    // stays.
    if (isFirst && isLast) {
      made.format = hasHead || begin.paragraph == end.paragraph || from.length() > 0
                        ? before.format
                        : behind.format;
    } else if (isFirst) {
      made.format = !hasHead && isWhole ? from.format : before.format;
    } else if (isLast) {
      // The last new paragraph brings its own format only if no old text follows in it. One that
      // is empty or has no format leaves that of the paragraph behind.
      made.format = !hasTail && isWhole ? from.format : behind.format;
    } else {
      made.format = before.format;
    }
    // If nothing is left in the paragraph, the new text still decides how typing there looks.
    result.push_back(finished(std::move(made), from.runs.back().format));
  }
  story->paragraphs_.splice(begin.paragraph, end.paragraph - begin.paragraph + 1,
                            std::move(result));
  return {std::move(story), range, {range.begin, range.begin + int(inserted)}};
}

Fragment Story::copy(Range range) const {
  range = clamped(range);
  Fragment fragment;
  if (range.isEmpty()) return fragment;
  const Place begin = place(range.begin);
  const Place end = place(range.end);
  for (int i = begin.paragraph; i <= end.paragraph; ++i) {
    const ParagraphPointer& from = paragraphs_[i];
    const int first = i == begin.paragraph ? begin.offset : 0;
    const int last = i == end.paragraph ? end.offset : from->length();
    // Whole paragraphs are shared. In "ab" and "cd", the range from 1 to 3 gives "b" and an empty
    // paragraph, which stands for the end that was copied: the fragment's length is again 2.
    if (first == 0 && last == from->length()) {
      fragment.paragraphs.push_back(from);
      continue;
    }
    Paragraph part;
    append(part, *from, first, last);
    part.format = from->format;
    fragment.paragraphs.push_back(finished(std::move(part), from->formatAt(first)));
  }
  return fragment;
}

Edit Story::apply(Range range, const TXT_SetAttributes& change) const {
  // What is not set beside a new unit is to mean the same in that.
  const Fields counted{Field::lineSpacing, Field::spaceBefore, Field::spaceAfter};
  const SpacingUnit unit = change.paragraph.spacing.unit;
  // Distances that the change doesn't set are first counted in the new unit, and then the rest is
  // applied. The unit is taken out of the set, so this call doesn't come here again.
  if (change.has(Field::spacingUnit) && !(counted - change.set).isEmpty()) {
    TXT_SetAttributes others = change;
    others.set.remove(Field::spacingUnit);
    return countedIn(*this, range, unit)->apply(range, others);
  }
  const auto applied = [&](auto eachFieldOfFormat, const auto& values) {
    // This function is called after `applied` has returned, so it holds the visitor by value. The
    // references are to the change itself, which lasts until the end of apply.
    return [&change, &values, eachFieldOfFormat](auto& format) {
      eachFieldOfFormat([&](Field field, auto access) {
        if (change.has(field)) access(format) = access(values);
      });
    };
  };
  // Stays empty when no character field is set, so that transform leaves the runs alone; the same
  // goes for the paragraphs below.
  Reformat characters;
  if (!(change.set & Fields::ofCharacters()).isEmpty()) {
    characters =
        applied([](auto visit) { eachCharacterField(std::move(visit)); }, change.character);
  }
  std::function<void(ParagraphFormat&)> paragraphs;
  if (!(change.set & Fields::ofParagraphs()).isEmpty()) {
    paragraphs =
        applied([](auto visit) { eachParagraphField(std::move(visit)); }, change.paragraph);
  }
  Edit edit = transform(range, characters, paragraphs);
  if (change.has(Field::verticalWriting) || change.has(Field::lineBreakRules)) {
    // These two ignore the range. The story in the edit is constant, so they are set in a copy,
    // which shares its paragraphs.
    auto story = std::make_shared<Story>(*edit.story);
    if (change.has(Field::verticalWriting)) story->isVertical_ = change.isVertical;
    if (change.has(Field::lineBreakRules)) story->rules_ = change.rules;
    edit.story = std::move(story);
  }
  return edit;
}

Edit Story::reformat(Range range, const Reformat& change) const {
  return transform(range, change, {});
}

Edit Story::reformatParagraphs(Range range, const ReformatParagraph& change) const {
  return transform(range, {}, change);
}

Edit Story::transform(Range range, const Reformat& characters,
                      const ReformatParagraph& paragraphs) const {
  range = clamped(range);
  const Place begin = place(range.begin);
  const Place end = place(range.end);
  // A range up to the start of a paragraph does not touch it.
  const bool endsBetween = end.paragraph > begin.paragraph && end.offset == 0;
  const int last = end.paragraph - (endsBetween ? 1 : 0);

  Changed<CharacterFormat> changedCharacter(characters);
  Changed<ParagraphFormat> changedParagraph(paragraphs);
  std::vector<ParagraphPointer> result;
  for (int i = begin.paragraph; i <= last; ++i) {
    const ParagraphPointer& from = paragraphs_[i];
    Paragraph made;
    const int first = i == begin.paragraph ? begin.offset : 0;
    const int behind = i == end.paragraph ? end.offset : from->length();
    made.format = changedParagraph(from->format);
    // An empty paragraph has no characters in the range, but its run is changed all the same, so
    // that typing there gets the new look.
    if (from->length() == 0) {
      made.runs.push_back({0, changedCharacter(from->runs.back().format)});
    } else if (characters && first < behind) {
      int done = 0;
      const auto add = [&](int to, const CharacterPointer& format) {
        if (to <= done) return;
        // Where a changed stretch now looks like the one before, both become one run: the old one
        // is taken off and a longer one put in.
        if (!made.runs.empty() && isSame(made.runs.back().format, format)) made.runs.pop_back();
        made.runs.push_back({to, format});
        done = to;
      };
      for (const Run& run : from->runs) {
        // Each run is cut into up to three parts. A run up to 10 with the range from 3 to 6 gives
        // the old format up to 3, the new one up to 6 and the old one up to 10; parts without
        // length are left out by add.
        add(std::min(run.end, first), run.format);
        // Runs wholly before or behind the range don't pass, so `change` isn't called for their
        // formats.
        if (done < std::min(run.end, behind)) {
          add(std::min(run.end, behind), changedCharacter(run.format));
        }
        add(run.end, run.format);
      }
    } else {
      made.runs = from->runs;
    }
    // A paragraph that came out the same is put back as the same object, which keeps it shared
    // between the stories.
    if (made.format == from->format && made.runs == from->runs) {
      result.push_back(from);
    } else {
      made.characters = from->characters;
      result.push_back(std::make_shared<const Paragraph>(std::move(made)));
    }
  }
  auto story = std::make_shared<Story>(*this);
  story->paragraphs_.splice(begin.paragraph, last - begin.paragraph + 1, std::move(result));
  // Formats move no characters, so both ranges are the same.
  return {std::move(story), range, range};
}

std::shared_ptr<const Story> directed(const Edit& edit) {
  std::shared_ptr<const Story> story = edit.story;
  const Range inserted = edit.inserted;
  const int last = story->place(inserted.end).paragraph;
  for (int i = story->place(inserted.begin).paragraph; i <= last; ++i) {
    const Paragraph& in = story->paragraph(i);
    const int start = story->position({i, 0});
    const std::u32string_view text = in.characters;
    // Only the first and the last paragraph can have old text around the new; for those between,
    // both of these are empty.
    const auto before = text.substr(0, std::max(0, inserted.begin - start));
    const auto behind = text.substr(std::min(in.length(), inserted.end - start));
    // Old letters with a direction, before or behind, have already decided for the paragraph, so
    // it is left as it is.
    if (in.format->isRightToLeft || !firstRunsLeft(text).value_or(false) || firstRunsLeft(before) ||
        firstRunsLeft(behind)) {
      continue;
    }
    const auto turn = [](ParagraphFormat& format) { format.isRightToLeft = true; };
    // An empty range at its start touches this one paragraph. Positions don't shift, so `last` and
    // `inserted` hold for the new story too.
    story = story->reformatParagraphs({start, start}, turn).story;
  }
  return story;
}

Range changedPart(const Story& before, const Story& after) {
  const auto shared = after.paragraphs().sharedWith(before.paragraphs());
  const int first = shared.atStart;
  const int behind = after.paragraphCount() - shared.atEnd;
  const int behindBefore = before.paragraphCount() - shared.atEnd;
  // Nothing in the new story is without a counterpart, as after removing whole paragraphs: the
  // answer is an empty range where they were.
  if (first >= behind) {
    const int start = after.position({first, 0});
    return {start, start};
  }
  // `first` may be the number of old paragraphs when new ones were added at the end, so the index
  // is held to the last; below, it is held to 0 for new ones at the front.
  const Common start = commonOf(before.paragraph(std::min(first, before.paragraphCount() - 1)),
                                after.paragraph(first));
  const Common end =
      commonOf(before.paragraph(std::max(behindBefore - 1, 0)), after.paragraph(behind - 1));
  const int from = after.position({first, start.atStart});
  const int to = after.position({behind - 1, after.paragraph(behind - 1).length() - end.atEnd});
  // The start and the end are found separately, so the maximum keeps the range from running
  // backwards.
  return {from, std::max(from, to)};
}

}  // namespace text
