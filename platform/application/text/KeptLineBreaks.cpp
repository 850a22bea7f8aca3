/*
 * Carries the line break characters of four languages between the application's preferences, where
 * they are UTF-8, and the rules for text, where they are UTF-32. Both directions walk the same
 * table of languages and, within each language, the same three parts by index. Reading gives one
 * shared object or null; writing goes straight to the preferences.
 */
#include "application/text/KeptLineBreaks.h"

#include "application/CZozivorApp.h"
#include "base/Text.h"

namespace {

using Characters = text::LineBreakRules::Characters;

/// The preferences of a language.
struct Kept {
  const char* language;
  // An index means the same in get, set and parts: 0 head, 1 end, 2 burasage. Another order in one
  // of them would put characters under the wrong rule.
  std::string (WPrefsApp::*get[3])() const;
  bool (WPrefsApp::*set[3])(const std::string&);
};
// The name is pasted into six member names: Korean gives GetKoreanHeadProhibitCharacters and its
// five fellows.
#define KEPT(language, name)                                                                       \
  {                                                                                                \
    language,                                                                                      \
        {&WPrefsApp::Get##name##HeadProhibitCharacters,                                            \
         &WPrefsApp::Get##name##EndProhibitCharacters, &WPrefsApp::Get##name##BurasageCharacters}, \
    {                                                                                              \
      &WPrefsApp::Set##name##HeadProhibitCharacters, &WPrefsApp::Set##name##EndProhibitCharacters, \
          &WPrefsApp::Set##name##BurasageCharacters                                                \
    }                                                                                              \
  }
const Kept kept[] = {KEPT("zh-CN", ChineseS), KEPT("zh-TW", ChineseT), KEPT("ja", Japanese),
                     KEPT("ko", Korean)};
#undef KEPT

constexpr std::u32string Characters::*const parts[] = {&Characters::notAtStart,
                                                       &Characters::notAtEnd, &Characters::hanging};

}  // namespace

std::shared_ptr<const text::LineBreakRules> keptLineBreakRules() {
  CZozivorApp* const app = DRAWGetAppInterface();
  if (!app) return nullptr;
  text::LineBreakRules rules;
  for (const Kept& each : kept) {
    for (std::size_t i = 0; i < std::size(parts); ++i)
      rules.of(each.language)->*parts[i] = toUtf32((app->GetAppPrefs().*each.get[i])());
  }
  // Compared when all twelve strings are in, so a single one that differs is enough to give rules.
  if (rules == text::LineBreakRules()) return nullptr;
  return std::make_shared<const text::LineBreakRules>(std::move(rules));
}

void keepLineBreakRules(const text::LineBreakRules& rules) {
  // The languages are looked up in a copy, so the caller's rules stay as they are.
  text::LineBreakRules all = rules;
  for (const Kept& each : kept) {
    for (std::size_t i = 0; i < std::size(parts); ++i)
      (DRAWGetAppInterface()->GetAppPrefs().*each.set[i])(toUtf8(all.of(each.language)->*parts[i]));
  }
}
