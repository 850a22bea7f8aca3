// Begins a drawing from a template of one of the categories, or from any drawing on the disk.
#pragma once

#include <filesystem>
#include <vector>

#include "names/dialogs/Welcome.h"
#include "windows/dialogs/CDialog.h"

class WVGDoc;

class CWelcomeDialog : public CDialog {
 public:
  CWelcomeDialog() : CDialog(dialogs::welcome) {}

  /// Empty for an empty drawing.
  const std::filesystem::path& GetWelcomeFilePath() const { return chosen_; }
  bool isWithContents() const { return isWithContents_; }
  /// Sets the resolutions for what the drawing is meant to become.
  void ApplyFinalProduct(WVGDoc& document) const;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;
  void OnOK() override;

 private:
  struct Entry {
    std::filesystem::path path;
    bool isFolder = false;
  };

  bool isBrowsing() const;
  const Entry* selected() const;
  void showTab();
  void list(std::vector<Entry> entries);
  void browse(const std::filesystem::path& folder);
  void OnSelection();
  void OnFolderChosen();
  void OnUp();
  void readState();
  void writeState() const;

  std::vector<Entry> entries_;
  std::filesystem::path folder_;
  std::filesystem::path chosen_;
  bool isWithContents_ = true;
  int product_ = 0;
};

/// Shows the dialog and makes the drawing.
void ShowWelcomeDialog();
