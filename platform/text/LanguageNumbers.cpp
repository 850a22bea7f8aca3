/*
 * Translates between language names such as "en-US" and the numbers or countries that go with
 * them. The first three functions ask ICU, whose names have `_` where these have `-`, so names are
 * converted on the way in and out; the last one searches a table of its own. What is not known
 * gives 0 or an empty string.
 */
#include "text/LanguageNumbers.h"

#include <unicode/uloc.h>

#include <algorithm>
#include <array>

#include "base/Text.h"

namespace text {

int numberOfLanguage(std::string_view language) {
  std::string locale(language);
  std::ranges::replace(locale, '-', '_');
  return int(uloc_getLCID(locale.c_str()));
}

std::string languageOfNumber(int number) {
  std::array<char, ULOC_FULLNAME_CAPACITY> locale{};
  UErrorCode error = U_ZERO_ERROR;
  const int length =
      uloc_getLocaleForLCID(std::uint32_t(number), locale.data(), int(locale.size()), &error);
  if (U_FAILURE(error) || length <= 0) return {};
  // Taken by its length, since a name that fills the whole buffer has no closing zero.
  std::string language(locale.data(), std::size_t(length));
  // What all others come from is no language.
  if (language == "root") return {};
  std::ranges::replace(language, '_', '-');
  return language;
}

std::string languageOfCountry(std::string_view country) {
  std::array<char, ULOC_FULLNAME_CAPACITY> locale{}, language{};
  UErrorCode error = U_ZERO_ERROR;
  // "und" leaves the language open: "und_AT" is completed to "de_Latn_AT", from which "de" is
  // taken.
  uloc_addLikelySubtags(("und_" + std::string(country)).c_str(), locale.data(), int(locale.size()),
                        &error);
  // ICU does nothing when `error` already holds a failure, so one check serves both calls.
  uloc_getLanguage(locale.data(), language.data(), int(language.size()), &error);
  const bool isKnown = U_SUCCESS(error) && country.size() == 2 && language[0] != '\0' &&
                       std::string_view(language.data()) != "und";
  return isKnown ? language.data() + ("-" + toUpper(country)) : std::string();
}

int characterSetOf(std::string_view language) {
  struct Letters {
    int set;
    std::string_view languages;
  };
  // Names have a space on both sides, so that only whole ones are found.
  constexpr Letters all[] = {{128, " ja "},
                             {129, " ko "},
                             {136, " zh-TW zh-HK zh-MO "},
                             {134, " zh "},
                             {161, " el "},
                             {162, " tr az "},
                             {163, " vi "},
                             {177, " he yi iw "},
                             {178, " ar fa ur ps sd ug "},
                             {186, " et lv lt "},
                             {204, " ru uk be bg mk sr kk ky tt mn "},
                             {222, " th "},
                             {238, " pl cs sk hu ro hr sl sq bs "}};
  const std::string_view shorter = language.substr(0, language.find('-'));
  // The full name goes first: "zh-TW" gives 136, while "zh-CN" is found only as "zh" and gives
  // 134.
  for (const std::string_view name : {language, shorter}) {
    for (const Letters& letters : all) {
      if (letters.languages.find(" " + std::string(name) + " ") != std::string_view::npos)
        return letters.set;
    }
  }
  return 0;
}

}  // namespace text
