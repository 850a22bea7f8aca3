#include "application/TrueSize.h"

#include <cmath>
#include <sstream>

#include "application/CZozivorApp.h"
#include "document/preferences/OwnPreferences.h"

namespace {

constexpr double metresPerInch = 0.0254;
constexpr double usual = 96;

}  // namespace

std::optional<ScreenResolution> measuredResolution() {
  CZozivorApp* const app = DRAWGetAppInterface();
  if (!app) return std::nullopt;
  std::istringstream numbers(
      document::ownPreference(app->GetAppPrefs(), document::screenResolutionPreference));
  ScreenResolution measured;
  const auto isSound = [](double dots) { return dots >= 1 && dots < 1e6; };
  numbers >> measured.across >> measured.down;
  return isSound(measured.across) && isSound(measured.down) ? std::optional(measured)
                                                            : std::nullopt;
}

void setMeasuredResolution(const ScreenResolution& resolution) {
  CZozivorApp* const app = DRAWGetAppInterface();
  if (!app) return;
  document::setOwnPreference(
      app->GetAppPrefs(), document::screenResolutionPreference,
      std::to_string(resolution.across) + ' ' + std::to_string(resolution.down));
}

double pixelsPerInch(double scale) {
  CZozivorApp* const app = DRAWGetAppInterface();
  const auto measured =
      app && app->GetAppPrefs().GetUseZoom_rel_1to1() ? measuredResolution() : std::nullopt;
  return measured ? measured->across * metresPerInch : usual * scale;
}
