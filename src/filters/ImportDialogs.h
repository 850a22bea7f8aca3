// What is imported, and how.
#pragma once

#include <vector>

#include "module/filters/Importing.h"
#include "windows/dialogs/CFileDialog.h"

class ImportFileDialog : public CFileDialog {
 public:
  /// For a text that is being written there are only texts to choose from, and only one.
  explicit ImportFileDialog(bool isForText);

  ImportOptions chosen;

 protected:
  void OnInitDone() override;
  void OnFileNameChange(const std::string& path) override;
  bool OnFileNameOK(const std::vector<std::string>& paths) override;

 private:
  class ImportPage : public CDialog {
   protected:
    const MessageMap& GetMessageMap() const override;
    void OnChoice(UINT button);
  };
  ImportPage page_;
  bool isForText_;
};

/// Which pages of a file are wanted.
class ImportPagesDialog : public CDialog {
 public:
  ImportPagesDialog(std::string name, int count);

  /// Counted from 1, each once.
  std::vector<int> pages;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::string name_;
  int count_;
};
