#include "text/Rewording.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <ranges>

#include "base/Text.h"
#include "text/Breaks.h"

namespace text {

namespace {

using Parts = std::vector<std::u32string_view>;

/// The words of a text, and the marks between them.
Parts partsOf(std::u32string_view text, const std::string& language) {
  Parts parts;
  std::vector<int> starts = wordsOf(text, language);
  starts.push_back(int(text.size()));
  // Of longer paragraphs, the rest counts as one.
  constexpr std::size_t most = 3000;
  for (std::size_t i = 0; i + 1 < starts.size() && parts.size() < most; ++i) {
    const auto part = text.substr(starts[i], starts[i + 1] - starts[i]);
    if (!part.empty() && !u_isUWhiteSpace(UChar32(part.front()))) parts.push_back(part);
  }
  return parts;
}

/// As many as two texts have in the same order, as they stand in each.
std::vector<std::pair<std::u32string_view, std::u32string_view>> sharedParts(const Parts& old,
                                                                             const Parts& fresh) {
  // How many there are from two places on.
  const std::size_t width = fresh.size() + 1;
  std::vector<std::uint16_t> count((old.size() + 1) * width);
  const auto from = [&](std::size_t i, std::size_t j) -> auto& {
    return count[i * width + j];
  };
  for (std::size_t i = old.size(); i-- > 0;) {
    for (std::size_t j = fresh.size(); j-- > 0;) {
      from(i, j) =
          old[i] == fresh[j] ? from(i + 1, j + 1) + 1 : std::max(from(i + 1, j), from(i, j + 1));
    }
  }
  std::vector<std::pair<std::u32string_view, std::u32string_view>> shared;
  for (std::size_t i = 0, j = 0; from(i, j) > 0;) {
    if (old[i] == fresh[j]) {
      shared.emplace_back(old[i++], fresh[j++]);
    } else {
      from(i + 1, j) == from(i, j) ? ++i : ++j;
    }
  }
  return shared;
}

}  // namespace

Rewording rewording(const Story& before, const Story& after) {
  const int oldCount = before.paragraphCount(), newCount = after.paragraphCount();
  const int common = std::min(oldCount, newCount);
  auto [head, tail] = after.paragraphs().sharedWith(before.paragraphs());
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
  if (tail > 0) {
    --replaced.end;
    --inserted.end;
  }
  const int atEnd = agreement(std::views::reverse(before.paragraph(oldCount - 1 - tail).characters),
                              std::views::reverse(after.paragraph(newCount - 1 - tail).characters));
  const int left = std::min({atEnd, replaced.length(), inserted.length()});
  replaced.end -= left;
  inserted.end -= left;
  return {replaced, inserted};
}

std::shared_ptr<const Story> reworded(std::shared_ptr<const Story> story, int paragraph,
                                      std::u32string_view words) {
  const auto before = story->paragraphs()[paragraph];
  const int start = story->position({paragraph, 0});
  const std::string& language = before->runs.front().format->language;
  std::u32string_view old = before->characters, fresh = words;
  auto shared = sharedParts(partsOf(old, language), partsOf(fresh, language));
  shared.emplace(shared.begin(), old.substr(0, 0), fresh.substr(0, 0));
  // From the end, so that the places before stay what they are.
  for (const auto& [was, is] : std::views::reverse(shared)) {
    std::size_t begin = std::size_t(was.data() - old.data()) + was.size();
    auto gone = old.substr(begin);
    auto come = fresh.substr(std::size_t(is.data() - fresh.data()) + is.size());
    while (!gone.empty() && !come.empty() && gone.front() == come.front()) {
      gone.remove_prefix(1);
      come.remove_prefix(1);
      ++begin;
    }
    while (!gone.empty() && !come.empty() && gone.back() == come.back()) {
      gone.remove_suffix(1);
      come.remove_suffix(1);
    }
    const Range range{start + int(begin), start + int(begin + gone.size())};
    if (!gone.empty() || !come.empty()) {
      const Edit edit = story->replace(range, toUtf8(come), {}, true);
      const bool isWithinOne = !gone.empty() && story->attributes(range).has(Field::mergeField);
      story = isWithinOne ? edit.story : keptOutside(edit);
    }
    old = old.substr(0, std::size_t(was.data() - old.data()));
    fresh = fresh.substr(0, std::size_t(is.data() - fresh.data()));
  }
  return story;
}

std::shared_ptr<const Story> keptOutside(const Edit& edit) {
  const Range typed = edit.inserted;
  const CharacterFormat& look = *edit.story->typingFormat(typed.end);
  if (typed.isEmpty() || (look.field.empty() && look.link.empty())) return edit.story;
  const Place behind = edit.story->place(typed.end);
  const Paragraph& paragraph = edit.story->paragraph(behind.paragraph);
  const int before = behind.offset - typed.length() - 1;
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
                   for (const auto member : {&CharacterFormat::field, &CharacterFormat::link})
                     if (!goesOn(format.*member, member)) (format.*member).clear();
                 })
      .story;
}

}  // namespace text
