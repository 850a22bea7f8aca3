// The preferences that texts go by.
#pragma once

#include "application/CZozivorApp.h"

// The values of CurrentTextTool: the kind of text whose defaults the controls show.
constexpr int freeTextTool = 32922;
constexpr int framedTextTool = 32923;

/// Those of the program; the usual ones where none runs.
inline const WPrefsApp& textPreferences() {
  static const WPrefsApp usual;
  CZozivorApp* const app = DRAWGetAppInterface();
  return app ? app->GetAppPrefs() : usual;
}
