// Asks for a colour profile: one of those that are installed, or one in a file.
#pragma once

#include <filesystem>
#include <vector>

#include "colour/WAppColorInfo.h"
#include "windows/dialogs/CDialog.h"

class WCuiGetProfileDialog : public CDialog {
 public:
  explicit WCuiGetProfileDialog(WAppColorInfo& colours);

  /// The chosen one; after OK.
  const std::filesystem::path& file() const { return file_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnBrowse();

  WAppColorInfo& colours_;
  /// In the order of the list.
  std::vector<std::filesystem::path> files_;
  std::filesystem::path file_;
};
