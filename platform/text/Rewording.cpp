/*
 * Finds what differs between two versions of a story, and gives a story other words while its look
 * stays. To reword, paragraphs are paired with their new versions, first the equal ones, then the
 * similar ones between them; within a pair the same is done with words, and just the stretches
 * between shared words are replaced. Both passes work from the end to the start, because an edit
 * moves the positions behind it but not those before it. An edit yields a new story, so the old
 * one must be held while views into its characters are in use.
 */
#include "text/Rewording.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <functional>
#include <ranges>
#include <span>

#include "base/Text.h"
#include "text/Breaks.h"

namespace text {

namespace {

using StoryPtr = std::shared_ptr<const Story>;
using Parts = std::vector<std::u32string_view>;

// Offsets in the text, with `end` behind the last character. The name belongs to the map of
// fields, which must outlive the place.
struct FieldPlace {
  int begin = 0;
  int end = 0;
  const std::string* name = nullptr;
};

std::vector<FieldPlace> placesOf(const FieldWords& fields, std::u32string_view text) {
  std::vector<FieldPlace> places;
  for (const auto& [words, name] : fields) {
    // Going on one character further, not behind the match, also finds places that overlap.
    for (std::size_t at = text.find(words); at != text.npos; at = text.find(words, at + 1))
      places.push_back({int(at), int(at + words.size()), &name});
  }
  return places;
}

/// The words of a text, whole fields, and the marks between them.
Parts partsOf(std::u32string_view text, const std::string& language, const FieldWords& fields) {
  Parts parts;
  std::vector<int> starts = wordsOf(text, language);
  for (const FieldPlace& field : placesOf(fields, text)) {
    // No word may begin inside a field, so that it is kept or replaced as a whole. Its two ends
    // become borders even where no word begins or ends.
    std::erase_if(starts, [&](int start) { return start > field.begin && start < field.end; });
    starts.insert(starts.end(), {field.begin, field.end});
  }
  starts.push_back(int(text.size()));
  std::ranges::sort(starts);
  for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
    const auto part = text.substr(starts[i], starts[i + 1] - starts[i]);
    // Borders that came twice make empty parts, which are dropped here. Blanks are dropped too;
    // they are dealt with as part of what stands between shared words.
    if (!part.empty() && !u_isUWhiteSpace(UChar32(part.front()))) parts.push_back(part);
  }
  return parts;
}

struct Pair {
  int old = 0;
  int fresh = 0;
};

/// The places in two lists, in their order, that are most alike; 0 is not at all.
std::vector<Pair> likestPairs(std::size_t oldCount, std::size_t freshCount,
                              const std::function<int(int old, int fresh)>& likeness) {
  // Of longer lists, the rest counts as changed.
  constexpr std::size_t most = 3000;
  // The limit also keeps the sums within 16 bits: 3000 places with the highest likeness used here,
  // 20, make 60000.
  const int olds = int(std::min(oldCount, most)), freshs = int(std::min(freshCount, most));
  // How much alike all is from two places on.
  std::vector<std::uint16_t> sums(std::size_t(olds + 1) * (freshs + 1));
  // The table has a row and a column more than there are places. They stay 0, so that looking one
  // place ahead needs no check at the ends.
  const auto from = [&](int i, int j) -> std::uint16_t& {
    return sums[std::size_t(i) * (freshs + 1) + j];
  };
  const auto together = [&](int i, int j) {
    const int like = likeness(i, j);
    return like > 0 ? like + from(i + 1, j + 1) : 0;
  };
  for (int i = olds; i-- > 0;) {
    for (int j = freshs; j-- > 0;)
      from(i, j) =
          std::uint16_t(std::max({together(i, j), int(from(i + 1, j)), int(from(i, j + 1))}));
  }
  std::vector<Pair> pairs;
  // Walks forward along the best sum. At the end of either list the sum is 0, which ends the walk
  // before a place outside the lists is asked for.
  for (int i = 0, j = 0; from(i, j) > 0;) {
    if (together(i, j) == from(i, j)) {
      pairs.push_back({i++, j++});
    } else {
      // Passes over the place without which the best sum is still reached.
      from(i + 1, j) == from(i, j) ? ++i : ++j;
    }
  }
  return pairs;
}

/// The places of as many parts as two lists have in the same order.
std::vector<Pair> sharedParts(const Parts& old, const Parts& fresh) {
  // Each equal pair counts 1, so the longest common row wins: of "a b c" and "a c" it gives the
  // pairs (0, 0) and (2, 1).
  return likestPairs(old.size(), fresh.size(), [&](int i, int j) { return old[i] == fresh[j]; });
}

/// Paragraphs of which at least half the words stayed.
std::vector<Pair> correctedParts(std::span<const std::u32string_view> old,
                                 std::span<const std::u32string_view> fresh) {
  // The words are sorted because the intersection below needs both lists in order. A word that
  // stands twice in both counts twice.
  const auto wordsIn = [](std::span<const std::u32string_view> paragraphs) {
    std::vector<Parts> all;
    for (const std::u32string_view paragraph : paragraphs)
      std::ranges::sort(all.emplace_back(partsOf(paragraph, {}, {})));
    return all;
  };
  const std::vector<Parts> olds = wordsIn(old), freshs = wordsIn(fresh);
  return likestPairs(old.size(), fresh.size(), [&](int i, int j) {
    constexpr std::size_t whole = 20;
    const std::size_t most = std::max(olds[i].size(), freshs[j].size());
    Parts both;
    std::ranges::set_intersection(olds[i], freshs[j], std::back_inserter(both));
    // With 5 words against 4 and 3 of them shared, 6 >= 5 holds and the likeness is 20 * 3 / 5 =
    // 12; with 2 shared it is 0. Two paragraphs without words would divide by zero, hence the
    // check of `most`.
    return 2 * both.size() >= most && most > 0 ? int(whole * both.size() / most) : 0;
  });
}

StoryPtr rewordedParagraph(StoryPtr story, int paragraph, std::u32string_view words,
                           const FieldWords& fields) {
  // This copy of the pointer keeps the old paragraph alive: its characters, parts and language are
  // used below while `story` moves on to new versions.
  const auto before = story->paragraphs()[paragraph];
  if (before->characters == words) return story;
  const int start = story->position({paragraph, 0});
  const std::string& language = before->runs.front().format->language;
  const std::u32string_view old = before->characters;
  const Parts olds = partsOf(old, language, fields), freshs = partsOf(words, language, fields);
  // Works by the distance of pointers, so the part must be a view into that same text.
  const auto placeIn = [](std::u32string_view all, std::u32string_view part) {
    return std::size_t(part.data() - all.data());
  };
  const auto replace = [&](std::size_t begin, std::u32string_view gone, std::u32string_view come) {
    // What both have at their ends is left alone and keeps its look. When ", " becomes "; ", just
    // the comma is replaced.
    while (!gone.empty() && !come.empty() && gone.front() == come.front()) {
      gone.remove_prefix(1);
      come.remove_prefix(1);
      ++begin;
    }
    while (!gone.empty() && !come.empty() && gone.back() == come.back()) {
      gone.remove_suffix(1);
      come.remove_suffix(1);
    }
    if (gone.empty() && come.empty()) return;
    const Range range{start + int(begin), start + int(begin + gone.size())};
    const Edit edit = story->replace(range, toUtf8(come), {}, true);
    // Asked of the story before the edit, to which the range belongs. Words put in place of others
    // in a merge field stay as the edit made them; the rest must not grow into a field or link
    // beside them.
    const bool isWithinOne = !gone.empty() && story->attributes(range).has(Field::mergeField);
    story = isWithinOne ? edit.story : keptOutside(edit);
  };
  // From the end, so that the places before stay what they are.
  std::size_t end = old.size(), freshEnd = words.size();
  for (const Pair& same : std::views::reverse(sharedParts(olds, freshs))) {
    const auto part = olds[same.old];
    const std::size_t at = placeIn(old, part), now = placeIn(words, freshs[same.fresh]);
    const std::size_t behind = at + part.size(), nowBehind = now + part.size();
    replace(behind, old.substr(behind, end - behind),
            words.substr(nowBehind, freshEnd - nowBehind));
    end = at;
    freshEnd = now;
  }
  // What stands before the first shared part, or the whole paragraph when nothing is shared.
  replace(0, old.substr(0, end), words.substr(0, freshEnd));
  // Those that have moved came in as mere words.
  for (const FieldPlace& field : placesOf(fields, words)) {
    const auto name = [&](CharacterFormat& format) { format.field = *field.name; };
    story = story->reformat({start + field.begin, start + field.end}, name).story;
  }
  // Another language may run the other way.
  const auto runsLeft = firstRunsLeft(words);
  // Words that show no direction leave the paragraph as it is. If the old words showed none, the
  // direction of the paragraph's format stands for theirs.
  if (!runsLeft || *runsLeft == firstRunsLeft(old).value_or(before->format->isRightToLeft))
    return story;
  const auto turn = [&](ParagraphFormat& format) { format.isRightToLeft = *runsLeft; };
  return story->reformatParagraphs({start, start}, turn).story;
}

/// Puts others in place of the paragraphs from `first` up to `last`.
StoryPtr rewordedParagraphs(StoryPtr story, int first, int last,
                            std::span<const std::u32string> paragraphs, const FieldWords& fields) {
  // First brings the number of paragraphs in the range to that of the new ones, then rewords them
  // one by one. With `first` 1, `last` 4 and two new paragraphs, `more` is -1 and paragraph 3
  // goes.
  const int more = int(paragraphs.size()) - (last - first);
  const auto endOf = [&](int paragraph) {
    return story->position({paragraph, story->paragraph(paragraph).length()});
  };
  if (more < 0) {
    const int left = last + more;
    // The last paragraph of a story has no break behind it, so there the break before the erased
    // ones goes with them.
    const bool isAtEnd = last == story->paragraphCount();
    const Range gone = isAtEnd ? Range{endOf(left - 1), endOf(last - 1)}
                               : Range{story->position({left, 0}), story->position({last, 0})};
    story = story->erase(gone).story;
  } else if (more > 0) {
    // Line feeds at the end of the paragraph before split off empty ones behind it. With `first`
    // and `last` both 2, one line feed at the end of paragraph 1 makes the new paragraph 2.
    const int at = last == 0 ? 0 : endOf(last - 1);
    story = story->replace({at, at}, std::string(std::size_t(more), '\n')).story;
  }
  for (const std::u32string& words : paragraphs)
    story = rewordedParagraph(std::move(story), first++, words, fields);
  return story;
}

}  // namespace

Rewording rewording(const Story& before, const Story& after) {
  const int oldCount = before.paragraphCount(), newCount = after.paragraphCount();
  const int common = std::min(oldCount, newCount);
  auto [head, tail] = after.paragraphs().sharedWith(before.paragraphs());
  // Paragraphs that are not the same object may still say the same, for instance after a change of
  // their look, so the characters are compared where the shared objects end.
  const auto saySame = [&](int old, int now) {
    return before.paragraph(old).characters == after.paragraph(now).characters;
  };
  while (head + tail < common && saySame(head, head)) ++head;
  while (head + tail < common && saySame(oldCount - 1 - tail, newCount - 1 - tail)) ++tail;
  if (head == oldCount && head == newCount) return {};

  // All but the last paragraph bring the position of their end along.
  const auto startOf = [](const Story& story, int paragraph) {
    return paragraph < story.paragraphCount() ? story.position({paragraph, 0}) : story.length();
  };
  Range replaced{startOf(before, head), startOf(before, oldCount - tail)};
  Range inserted{startOf(after, head), startOf(after, newCount - tail)};
  // One version then has nothing left between the common paragraphs. From "a" to "a", "b", the
  // inserted range would be 2 to 3; starting both at the shorter length, 1, takes in the break
  // before "b".
  if (head + tail == common) {
    // Whole paragraphs came or went. At the end of the text it is the break before them.
    if (tail == 0) replaced.begin = inserted.begin = std::min(before.length(), after.length());
    return {replaced, inserted};
  }

  const auto agreement = [](auto&& old, auto&& now) {
    return int(std::ranges::mismatch(old, now).in1 - std::ranges::begin(old));
  };
  const int atStart =
      agreement(before.paragraph(head).characters, after.paragraph(head).characters);
  replaced.begin += atStart;
  inserted.begin += atStart;
  // With common paragraphs behind, both ranges end behind a break, which is the same in both and
  // does not belong to the change.
  if (tail > 0) {
    --replaced.end;
    --inserted.end;
  }
  const int atEnd = agreement(std::views::reverse(before.paragraph(oldCount - 1 - tail).characters),
                              std::views::reverse(after.paragraph(newCount - 1 - tail).characters));
  // The common end must not run into the common start. From "aa" to "aaa" both letters agree at
  // the start, and as nothing is left of the old range, `left` is 0 and one inserted letter
  // remains.
  const int left = std::min({atEnd, replaced.length(), inserted.length()});
  replaced.end -= left;
  inserted.end -= left;
  return {replaced, inserted};
}

std::shared_ptr<const Story> reworded(std::shared_ptr<const Story> story,
                                      const std::vector<std::u32string>& paragraphs,
                                      const FieldWords& fields) {
  // Holds the first version, since `old` consists of views into its paragraphs.
  const auto before = story;
  Parts old;
  for (int i = 0; i < before->paragraphCount(); ++i) old.push_back(before->paragraph(i).characters);
  const Parts fresh(paragraphs.begin(), paragraphs.end());
  std::vector<Pair> pairs;
  Pair next;
  // Deals with the paragraphs between the last pair and this one. Equal numbers need no pairs, as
  // rewordedParagraphs then takes them one by one; otherwise the similar ones are paired, whose
  // places count from the start of the gap.
  const auto passTo = [&](const Pair& same) {
    const int gone = same.old - next.old, come = same.fresh - next.fresh;
    // As many as there were are the same ones.
    if (gone != come && gone > 0 && come > 0) {
      for (const Pair& each : correctedParts(std::span(old).subspan(next.old, gone),
                                             std::span(fresh).subspan(next.fresh, come)))
        pairs.push_back({next.old + each.old, next.fresh + each.fresh});
    }
    next = {same.old + 1, same.fresh + 1};
  };
  for (const Pair& same : sharedParts(old, fresh)) {
    passTo(same);
    pairs.push_back(same);
  }
  // A pair behind both ends closes the last gap. It is not added to the pairs.
  passTo({int(old.size()), int(fresh.size())});

  const std::span<const std::u32string> all = paragraphs;
  int end = int(old.size()), freshEnd = int(fresh.size());
  const auto replace = [&](const Pair& first) {
    story = rewordedParagraphs(std::move(story), first.old, end,
                               all.subspan(first.fresh, freshEnd - first.fresh), fields);
  };
  for (const Pair& same : std::views::reverse(pairs)) {
    replace({same.old + 1, same.fresh + 1});
    // Paragraphs that are equal come back at once; those that are merely similar are reworded
    // here.
    story = rewordedParagraph(std::move(story), same.old, all[same.fresh], fields);
    end = same.old;
    freshEnd = same.fresh;
  }
  // The place 0 in both stands for the paragraphs before the first pair.
  replace({});
  return story;
}

std::shared_ptr<const Story> keptOutside(const Edit& edit, bool keepsLink) {
  const Range typed = edit.inserted;
  const CharacterFormat& look = *edit.story->typingFormat(typed.end);
  // Without a field or a link in the look of the typed text there is nothing to take off.
  if (typed.isEmpty() || (look.field.empty() && look.link.empty())) return edit.story;
  const Place behind = edit.story->place(typed.end);
  const Paragraph& paragraph = edit.story->paragraph(behind.paragraph);
  // The character before the typed text: with three typed characters that end at offset 8, it is
  // the one at 4. Negative when the paragraph has none there.
  const int before = behind.offset - typed.length() - 1;
  // The typed text belongs to a field or link if that goes on behind it and also began before it,
  // or if the text replaced something. At the end of a paragraph nothing goes on.
  const auto goesOn = [&](const std::string& name, std::string CharacterFormat::*member) {
    if (behind.offset >= paragraph.length()) return false;
    // Other words in place of its first ones do belong to it.
    const bool isBegun =
        !edit.replaced.isEmpty() || (before >= 0 && (*paragraph.formatAt(before)).*member == name);
    return isBegun && (*paragraph.formatAt(behind.offset)).*member == name;
  };
  return edit.story
      ->reformat(typed,
                 [&](CharacterFormat& format) {
                   if (!goesOn(format.field, &CharacterFormat::field)) format.field.clear();
                   if (!keepsLink && !goesOn(format.link, &CharacterFormat::link))
                     format.link.clear();
                 })
      .story;
}

}  // namespace text
