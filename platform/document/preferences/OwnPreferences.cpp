/*
 * Reaches single values by name from outside the set, where get and set are protected, by writing
 * the whole set into texts. Setting reads them back, so the listener is called even for an equal
 * text.
 */
#include "document/preferences/OwnPreferences.h"

#include <algorithm>

#include "base/Text.h"

namespace document {

bool isPluginLeftOut(const PreferenceSet& set, const std::string& library) {
  const std::vector<std::string> all = split(ownPreference(set, pluginsLeftOutPreference), '\n');
  return std::ranges::count(all, library) > 0;
}

std::string ownPreference(const PreferenceSet& set, const char* name) {
  PreferenceTexts texts;
  (void)set.write(texts);
  return texts.readRaw(name).value_or("");
}

void setOwnPreference(PreferenceSet& set, const char* name, const std::string& text) {
  PreferenceTexts texts;
  (void)set.write(texts);
  texts.writeRaw(name, text);
  set.read(texts);
}

}  // namespace document
