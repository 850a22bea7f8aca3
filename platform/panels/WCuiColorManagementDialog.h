// The profiles of drawing, screen, press and printer, and what the screen shows. OK takes them
// over; it stays open when one of them cannot be used.
#pragma once

#include "colour/WAppColorInfo.h"
#include "names/dialogs/ColourManagement.h"
#include "panels/BoundPage.h"

class WCuiColorManagementDialog : public panels::BoundPage {
 public:
  explicit WCuiColorManagementDialog(WAppColorInfo& colours)
      : BoundPage(dialogs::colourManagement), colours_(colours), settings_(colours.settings()) {}

 protected:
  void bind() override;
  void showRest() override;
  void OnOK() override;

 private:
  std::filesystem::path& profileOf(colour::Device device);
  void listProfiles();
  void bindProfile(colour::Device device);
  void install();

  WAppColorInfo& colours_;
  colour::ColourSettings settings_;
  /// In the order of each list; the first is the generic one.
  std::array<std::vector<std::filesystem::path>, colour::deviceCount> files_;
  /// Under which the settings are to be kept; empty for not at all.
  std::string styleName_;
};
