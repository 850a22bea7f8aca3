#include "text/Rewording.h"

#include <algorithm>
#include <ranges>

namespace text {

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

}  // namespace text
