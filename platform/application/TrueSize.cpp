#include "application/TrueSize.h"

#include <cmath>
#include <sstream>

#include "application/CZozivorApp.h"
#include "document/preferences/OwnPreferences.h"

namespace {

constexpr double metresPerInch = 0.0254;
constexpr double usual = 96;

/// Each zoom asks for it.
std::optional<ScreenResolution> measured;

}  // namespace

std::optional<ScreenResolution> measuredResolution() {
  return measured;
}

void readMeasuredResolution(const document::PreferenceSet& settings) {
  std::istringstream numbers(
      document::ownPreference(settings, document::screenResolutionPreference));
  ScreenResolution read;
  numbers >> read.across >> read.down;
  const auto isSound = [](double dots) { return dots >= 1 && dots < 1e6; };
  measured = isSound(read.across) && isSound(read.down) ? std::optional(read) : std::nullopt;
}

void setMeasuredResolution(const ScreenResolution& resolution) {
  CZozivorApp* const app = DRAWGetAppInterface();
  if (!app) return;
  document::setOwnPreference(
      app->GetAppPrefs(), document::screenResolutionPreference,
      std::to_string(resolution.across) + ' ' + std::to_string(resolution.down));
  readMeasuredResolution(app->GetAppPrefs());
}

double pixelsPerInch(double scale) {
  CZozivorApp* const app = DRAWGetAppInterface();
  const bool isTrue = measured && app && app->GetAppPrefs().GetUseZoom_rel_1to1();
  return isTrue ? measured->across * metresPerInch : usual * scale;
}
