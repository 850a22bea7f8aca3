/*
 * Sorts languages into script groups, builds sets of fields, finds line breaking rules and
 * combines attribute records. Comparing, collecting and merging go through the visitors for
 * fields, which pass each field with an accessor that works on either record.
 */
#include "text/Attributes.h"

#include <utility>

#include "text/EachField.h"

namespace text {

ScriptGroup scriptGroup(std::string_view language) {
  // "zh-TW" and "zh_TW" both give "zh". An empty or unlisted language ends up as latin.
  const std::string_view code = language.substr(0, language.find_first_of("-_"));
  for (const char* eastAsian : {"zh", "ja", "ko", "yue"}) {
    if (code == eastAsian) return ScriptGroup::eastAsian;
  }
  for (const char* rightToLeft :
       {"ar", "he", "fa", "ur", "yi", "ps", "sd", "ug", "ckb", "dv", "syr", "nqo", "iw"}) {
    if (code == rightToLeft) return ScriptGroup::rightToLeft;
  }
  return ScriptGroup::latin;
}

bool operator==(const CharacterFormat& a, const CharacterFormat& b) {
  bool isEqual = a.unknown == b.unknown;
  // The visitor runs on after a difference, but isSame() is no longer called.
  eachCharacterField(
      [&](Field, auto access) { isEqual = isEqual && isSame(access(a), access(b)); });
  return isEqual;
}

Fields Fields::ofAllScripts(Field field) {
  return {field, of(field, ScriptGroup::eastAsian), of(field, ScriptGroup::rightToLeft)};
}

Fields Fields::ofCharacters() {
  Fields fields;
  eachCharacterField([&](Field field, auto) { fields.add(field); });
  return fields;
}

Fields Fields::ofParagraphs() {
  Fields fields;
  eachParagraphField([&](Field field, auto) { fields.add(field); });
  return fields;
}

Fields Fields::all() {
  Fields fields;
  fields.bits_.set();
  return fields;
}

const LineBreakRules::Characters* LineBreakRules::of(std::string_view language) const {
  const std::string_view code = language.substr(0, language.find('-'));
  if (code == "zh") {
    // Fixes the order of the stored sets: "zh-TW" and "zh-Hant" read entry 1, plain "zh" entry 0.
    const bool isTraditional = language.ends_with("TW") || language.ends_with("HK") ||
                               language.ends_with("MO") ||
                               language.find("Hant") != std::string_view::npos;
    return &characters_[isTraditional ? 1 : 0];
  }
  if (code == "ja") return &characters_[2];
  if (code == "ko") return &characters_[3];
  return nullptr;
}

LineBreakRules::Characters* LineBreakRules::of(std::string_view language) {
  // Casting is allowed because this overload runs only on an object that is not const.
  return const_cast<Characters*>(std::as_const(*this).of(language));
}

}  // namespace text

void TXT_Attributes::Merge(const TXT_Attributes& change) {
  text::eachField([&](text::Field field, auto access) {
    if (change.has(field)) access(*this) = access(change);
  });
  set = set | change.set;
}

void TXT_Attributes::MergeTXTAttribsForAmbigiousState(const TXT_Attributes& other) {
  text::eachField([&](text::Field field, auto access) {
    // Only `set` shrinks, the values stay. Folding in one record after another leaves the fields
    // common to all, since none is added again.
    if (!other.has(field) || !text::looksSame(field, access(*this), access(other)))
      set.remove(field);
  });
}
