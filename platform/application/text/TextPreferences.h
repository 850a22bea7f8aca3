// The preferences that texts go by.
#pragma once

#include "application/CZozivorApp.h"

/// Those of the program; the usual ones where none runs.
inline const WPrefsApp& textPreferences() {
  static const WPrefsApp usual;
  CZozivorApp* const app = DRAWGetAppInterface();
  return app ? app->GetAppPrefs() : usual;
}
