// The preferences of one view of a document, saved with it.
#pragma once

#include "document/preferences/PreferenceSet.h"

// Qualities run from 0, simple wireframe, to 4, enhanced.
#define VIEW_PREFERENCES(PREFERENCE, LIMITED) \
  LIMITED(int, ViewQuality, 4, 0, 4)          \
  LIMITED(int, OldViewQuality, 1, 0, 4)       \
  PREFERENCE(bool, DrawInWireframe, false)    \
  PREFERENCE(bool, ShowRuler, true)           \
  PREFERENCE(int, StyleListView, 0)

class WPrefsView : public document::PreferenceSet {
 public:
  WPrefsView(){VIEW_PREFERENCES(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)} VIEW_PREFERENCES(
      PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)
};
