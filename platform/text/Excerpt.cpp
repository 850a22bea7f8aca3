#include "text/Excerpt.h"

namespace text {

std::shared_ptr<const Story> excerpt(const Story& story, Range range) {
  TXT_SetAttributes whole = story.attributes({range.begin, range.begin});
  whole.set = {Field::verticalWriting, Field::lineBreakRules};
  const Edit empty = Story(whole.character, whole.paragraph).apply({}, whole);
  return empty.story->replace({}, story.copy(range)).story;
}

}  // namespace text
