#include "text/Excerpt.h"

namespace text {

std::shared_ptr<const Story> withoutBeginning(const Story& story, int position) {
  const auto goOn = [](ParagraphFormat& format) {
    format.indents.first = format.indents.left;
    format.bullet.isOn = format.dropCap.isOn = false;
  };
  return story.reformatParagraphs({position, position}, goOn).story;
}

std::shared_ptr<const Story> excerpt(const Story& story, Range range) {
  TXT_SetAttributes whole = story.attributes({range.begin, range.begin});
  whole.set = {Field::verticalWriting, Field::lineBreakRules};
  const Edit empty = Story(whole.character, whole.paragraph).apply({}, whole);
  const auto words = empty.story->replace({}, story.copy(range)).story;
  return story.place(range.begin).offset == 0 ? words : withoutBeginning(*words, 0);
}

}  // namespace text
