/*
 * Translates between the names that texts have for languages, short codes and numbers. Lookups by
 * code or number search one table and take the first row that fits, so the order of the rows
 * matters. A number without a row of its own falls back to the row of its language with country 1.
 * DialectToLanguage uses a small table of its own.
 */
#include "spelling/Languages.h"

#include <algorithm>
#include <iterator>

#include "base/Country.h"
#include "base/Text.h"

namespace spelling {

namespace {

struct Row {
  /// As texts have it; empty for codes that only older files know.
  std::string_view name;
  std::string_view code;
  int primary;
  int country;

  // "en-GB" has the language 9 and the country 2: 2 << 10 | 9 = 2057.
  std::uint16_t langId() const { return std::uint16_t(country << 10 | primary); }
};

// Several rows share a number, and the first one answers for it: 1 << 10 | 9 = 1033 fits "en-US",
// "en" and many of the codes at the end, and gives "en-US". A new row with a number already in use
// belongs behind the one that is to answer.
constexpr Row rows[] = {
    {"af-ZA", "AF", 54, 1}, {"ar-SA", "AR", 1, 1},  {"ca-ES", "CA", 3, 1},   {"zh-CN", "CS", 4, 2},
    {"zh-TW", "CT", 4, 1},  {"hr-HR", "HR", 26, 1}, {"cs-CZ", "CZ", 5, 1},   {"da-DK", "DK", 6, 1},
    {"nl-NL", "NL", 19, 1}, {"en-US", "US", 9, 1},  {"en-GB", "UK", 9, 2},   {"en-AU", "OZ", 9, 3},
    {"en-CA", "CE", 9, 4},  {"en", "EN", 9, 1},     {"et-EE", "ET", 37, 1},  {"fi-FI", "SU", 11, 1},
    {"fr-CA", "CF", 12, 3}, {"fr-FR", "FR", 12, 1}, {"de-CH", "SD", 7, 2},   {"de-DE", "DE", 7, 1},
    {"el-GR", "GR", 8, 1},  {"he-IL", "HE", 13, 1}, {"hu-HU", "MA", 14, 1},  {"is-IS", "IS", 15, 1},
    {"id-ID", "IN", 33, 1}, {"it-IT", "IT", 16, 1}, {"ja-JP", "JP", 17, 1},  {"ko-KR", "KR", 18, 1},
    {"lv-LV", "LV", 38, 1}, {"lt-LT", "LT", 39, 1}, {"nn-NO", "NO", 20, 2},  {"nb-NO", "NO", 20, 1},
    {"pl-PL", "PL", 21, 1}, {"pt-BR", "BR", 22, 1}, {"pt-PT", "PO", 22, 2},  {"ru-RU", "RU", 25, 1},
    {"sk-SK", "SL", 27, 1}, {"sl-SI", "SO", 36, 1}, {"es-ES", "ES", 10, 1},  {"es", "EA", 10, 1},
    {"sv-SE", "SV", 29, 1}, {"th-TH", "TH", 30, 1}, {"tr-TR", "TR", 31, 1},  {"sq-AL", "SQ", 28, 1},
    {"hy-AM", "HY", 43, 1}, {"as-IN", "AS", 77, 1}, {"az-AZ", "AZ", 44, 1},  {"be-BY", "BE", 35, 1},
    {"bn-IN", "BN", 69, 1}, {"bg-BG", "BG", 2, 1},  {"fo-FO", "FO", 56, 1},  {"fa-IR", "FS", 41, 1},
    {"ka-GE", "KA", 55, 1}, {"gu-IN", "GU", 71, 1}, {"hi-IN", "HI", 57, 1},  {"kn-IN", "KN", 75, 1},
    {"ks-IN", "KS", 96, 1}, {"kk-KZ", "KK", 63, 1}, {"kok-IN", "KO", 87, 1}, {"mk-MK", "MK", 47, 1},
    {"ms-MY", "MY", 62, 1}, {"ml-IN", "ML", 76, 1}, {"mni-IN", "MP", 88, 1}, {"mr-IN", "MR", 78, 1},
    {"ne-NP", "NE", 97, 1}, {"or-IN", "OR", 72, 1}, {"pa-IN", "PA", 70, 1},  {"ro-RO", "RO", 24, 1},
    {"sa-IN", "SA", 79, 1}, {"sr-RS", "SR", 26, 1}, {"sd-PK", "SH", 89, 1},  {"sw-KE", "SW", 65, 1},
    {"ta-IN", "TA", 73, 1}, {"tt-RU", "TT", 68, 1}, {"te-IN", "TL", 74, 1},  {"ur-PK", "UR", 32, 1},
    {"uz-UZ", "UZ", 67, 1}, {"vi-VN", "VI", 42, 1}, {"cy-GB", "CY", 9, 1},   {"", "KD", 7, 1},
    {"", "ND", 7, 1},       {"", "EJ", 9, 1},       {"", "EU", 9, 1},        {"", "GA", 9, 1},
    {"", "GC", 9, 1},       {"", "GM", 9, 1},       {"", "GS", 9, 1},        {"", "PR", 9, 1},
    {"", "VK", 9, 1},       {"", "ST", 9, 1},       {"", "TN", 9, 1},        {"", "XH", 9, 1},
    {"", "XX", 9, 1},       {"", "YK", 9, 1},       {"", "ZU", 9, 1},
};

// Each pair leads from a dialect to its language, so "BR" and "PO" both end as "PO". "EN" needs no
// pair, since DialectToLanguage gives back a code that it does not find.
constexpr std::string_view dialects[][2] = {{"US", "EN"}, {"UK", "EN"}, {"CE", "EN"}, {"EJ", "EN"},
                                            {"OZ", "EN"}, {"FR", "FR"}, {"CF", "FR"}, {"DE", "DE"},
                                            {"SD", "DE"}, {"BR", "PO"}, {"PO", "PO"}, {"ES", "ES"},
                                            {"EA", "ES"}};

/// The very country counts more than the place in the table.
const Row* findRow(std::uint16_t langId) {
  const auto exact = std::ranges::find(rows, langId, &Row::langId);
  if (exact != std::end(rows)) return exact;
  // 3 << 10 | 7 = 3079 has no row. Its lower ten bits are 7, so the row with 7 and 1, "de-DE",
  // answers.
  const auto alike = std::ranges::find_if(
      rows, [&](const Row& row) { return row.primary == (langId & 0x3FF) && row.country == 1; });
  return alike != std::end(rows) ? alike : nullptr;
}

}  // namespace

// Codes are compared exactly: "uk" in small letters finds nothing.
std::optional<std::uint16_t> LanguageCodeToLangId(const LanguageCode& code) {
  const auto row = std::ranges::find(rows, code, &Row::code);
  return row != std::end(rows) ? std::optional(row->langId()) : std::nullopt;
}

// The way back may end at another code: "EN" has the number 1033, and that gives "US".
LanguageCode LangIdToLanguageCode(std::uint16_t langId) {
  const Row* const row = findRow(langId);
  return LanguageCode(row ? row->code : "XX");
}

LanguageCode DialectToLanguage(const LanguageCode& code) {
  for (const auto& [dialect, language] : dialects) {
    if (dialect == code) return LanguageCode(language);
  }
  return code;
}

// Rows without a name are not reached as long as they stand behind named ones with the same
// number. The answer is empty only where the table lacks the language altogether.
std::string languageOf(std::uint16_t langId) {
  const Row* const row = findRow(langId);
  return std::string(row ? row->name : "");
}

std::vector<std::string> languagesOfTexts() {
  std::vector<std::string> all;
  for (const Row& row : rows) {
    // Leaves out the rows without a name, and "en" and "es", which tell no country.
    if (row.name.find('-') != std::string_view::npos) all.emplace_back(row.name);
  }
  std::ranges::sort(all, [](const std::string& a, const std::string& b) {
    return compareForUser(nameOfDialect(a), nameOfDialect(b)) < 0;
  });
  return all;
}

}  // namespace spelling
