#include "document/preferences/OwnPreferences.h"

namespace document {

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
