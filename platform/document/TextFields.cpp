#include "document/TextFields.h"

#include <algorithm>

#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"

using text::CharacterFormat;
using text::Range;
using text::Story;

namespace {

/// Stands in fields whose value is nothing, where it is not seen.
constexpr std::string_view nothing = "\u200B";

struct Field {
  Range range;
  std::string name;
};

/// Formats beside each other may differ in other things.
std::vector<Field> fieldsIn(const Story& story) {
  std::vector<Field> fields;
  for (int i = 0; i < story.paragraphCount(); ++i) {
    const int start = story.position({i, 0});
    int begin = start;
    for (const text::Run& run : story.paragraph(i).runs) {
      const int end = start + run.end;
      const std::string& name = run.format->field;
      const bool goesOn = !fields.empty() && fields.back().name == name && begin > start &&
                          fields.back().range.end == begin;
      if (goesOn) {
        fields.back().range.end = end;
      } else if (!name.empty() && end > begin) {
        fields.push_back({{begin, end}, name});
      }
      begin = end;
    }
  }
  return fields;
}

std::vector<Field> fieldsIn(WNodeHandle object) {
  const TEXT* const text = textOf(object);
  return text && text->IsThere() ? fieldsIn(*text->story()) : std::vector<Field>();
}

std::shared_ptr<const Story> withField(const Story& story, Range range, std::string_view value,
                                       std::string_view name) {
  auto format = std::make_shared<CharacterFormat>(
      range.isEmpty() ? *story.typingFormat(range.begin)
                      : *story.paragraph(story.place(range.begin).paragraph)
                             .formatAt(story.place(range.begin).offset));
  format->field = name;
  // A value of several lines stays in its paragraph.
  return text::directed(story.replace(range, value.empty() ? nothing : value, format, true));
}

}  // namespace

std::string textOfField(std::string_view name) {
  return "<" + std::string(name) + ">";
}

bool insertField(TEXT& text, std::string_view name) {
  if (!text.IsThere() || name.empty()) return false;
  const Range range = text.GetSelection();
  const auto story = withField(*text.story(), range, textOfField(name), name);
  const int end = range.begin + story->length() - text.story()->length() + range.length();
  return text.Insert(story->copy({range.begin, end}));
}

WNodeHandle createFieldText(ZAdadTransDoc& document, Point baseline, std::string_view name) {
  const WNodeHandle made = createArtisticText(document, baseline);
  if (TEXT* const text = textOf(made)) {
    insertField(*text, name);
    text->ClearUndoRecords();
  }
  return made;
}

std::vector<std::string> fieldsIn(const Story& story, Range range) {
  std::vector<std::string> names;
  for (const Field& field : fieldsIn(story)) {
    const bool isWithin = field.range.begin < range.end && field.range.end > range.begin;
    if (isWithin && std::ranges::find(names, field.name) == names.end())
      names.push_back(field.name);
  }
  return names;
}

std::vector<std::string> fieldsOf(WNodeHandle object) {
  const TEXT* const text = textOf(object);
  if (!text || !text->IsThere()) return {};
  return fieldsIn(*text->story(), {0, text->story()->length()});
}

bool isFieldText(WNodeHandle text) {
  return !fieldsIn(text).empty();
}

std::shared_ptr<const Story> withFields(const Story& story, const FieldValue& value) {
  std::shared_ptr<const Story> changed;
  const std::vector<Field> fields = fieldsIn(story);
  // From the end, so that the places before stay what they are.
  for (auto field = fields.rbegin(); field != fields.rend(); ++field) {
    if (const std::string* const words = value(field->name))
      changed = withField(changed ? *changed : story, field->range, *words, field->name);
  }
  return changed;
}

std::shared_ptr<const Story> withRenamedFields(const Story& story,
                                               const std::map<std::string, std::string>& names) {
  std::shared_ptr<const Story> changed;
  const std::vector<Field> fields = fieldsIn(story);
  for (auto field = fields.rbegin(); field != fields.rend(); ++field) {
    const auto name = names.find(field->name);
    if (name == names.end()) continue;
    const std::string shown = story.text(field->range);
    const bool showsName = shown == textOfField(field->name);
    changed = withField(changed ? *changed : story, field->range,
                        showsName ? textOfField(name->second) : shown, name->second);
  }
  return changed;
}
