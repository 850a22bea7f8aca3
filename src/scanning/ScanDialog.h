// How a picture is scanned: which scanner, colours and resolution.
#pragma once

#include "module/scanning/Scanner.h"
#include "names/dialogs/ScanPicture.h"
#include "windows/dialogs/CDialog.h"

namespace scanning {

class ScanDialog : public CDialog {
 public:
  /// Begins with the settings of the last scan.
  ScanDialog(std::vector<Scanner> scanners, Settings last);

  const Settings& settings() const { return settings_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  /// Asks the chosen scanner what it offers.
  void OnScanner();

  std::vector<Scanner> scanners_;
  Settings settings_;
  Offers offers_;
};

}  // namespace scanning
