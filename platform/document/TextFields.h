// Fields of a print merge: stretches of text that stand for a value of each record. They are known
// by name, also while a value stands in them, so that the next record finds them again.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "document/TEXT.h"

/// What a field shows while it has no value.
std::string textOfField(std::string_view name);

/// At the caret, or in place of the selection.
bool insertField(TEXT& text, std::string_view name);
WNodeHandle createFieldText(ZAdadTransDoc& document, Point baseline, std::string_view name);
/// The names of the fields in a text, each once.
std::vector<std::string> fieldsOf(WNodeHandle text);
/// The same for a part of a text that stands in no document.
std::vector<std::string> fieldsIn(const text::Story& story, text::Range range);
bool isFieldText(WNodeHandle text);
/// What the field of a name is to say; null for one that stays.
using FieldValue = std::function<const std::string*(std::string_view name)>;
/// The same for a text that stands in no document. Null when none of its fields changes.
std::shared_ptr<const text::Story> withFields(const text::Story& story, const FieldValue& value);
/// With other names for some fields; what shows the name itself goes along. Null when it has none
/// of them.
std::shared_ptr<const text::Story> withRenamedFields(
    const text::Story& story, const std::map<std::string, std::string>& names);
/// Puts a value into all fields of a name; answers how many there are.
int replaceField(WNodeHandle text, std::string_view name, std::string_view value);
