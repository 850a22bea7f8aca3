/*
 * Merges and compares sets through the texts they write, so new types of values need no code here.
 * The merged texts are read back at once, and the listener is called even if nothing differed.
 */
#include "document/preferences/PreferenceSet.h"

namespace document {

namespace {

PreferenceTexts textsOf(const PreferenceSet& set) {
  PreferenceTexts texts;
  (void)set.write(texts);
  return texts;
}

}  // namespace

void PreferenceSet::takeChanges(const PreferenceSet& from, const PreferenceSet& to) {
  const PreferenceTexts before = textsOf(from);
  PreferenceTexts merged = textsOf(*this);
  for (const auto& [name, text] : textsOf(to).texts) {
    if (before.readRaw(name) != text) merged.writeRaw(name, text);
  }
  read(merged);
}

bool operator==(const PreferenceSet& a, const PreferenceSet& b) {
  return textsOf(a).texts == textsOf(b).texts;
}

}  // namespace document
