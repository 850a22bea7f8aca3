// How large the screen shows things: what the user has measured with a ruler. Until he has, an inch
// counts as 96 pixels of the desktop.
#pragma once

#include <optional>

#include "document/preferences/PreferenceSet.h"

struct ScreenResolution {
  /// Pixels of the screen to a metre.
  double across = 0;
  double down = 0;

  friend bool operator==(const ScreenResolution&, const ScreenResolution&) = default;
};

std::optional<ScreenResolution> measuredResolution();
/// When the settings have been read.
void readMeasuredResolution(const document::PreferenceSet& settings);
/// From now on, and in later sessions.
void setMeasuredResolution(const ScreenResolution& resolution);

/// Pixels of the screen to an inch of the drawing at 100 %; `scale` of them make one of the
/// desktop.
double pixelsPerInch(double scale);
