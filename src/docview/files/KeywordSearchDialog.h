// Looks for drawings by their keywords, below the folder that a dialog for files shows.
#pragma once

#include "module/docview/files/KeywordSearch.h"
#include "names/dialogs/KeywordSearch.h"
#include "windows/dialogs/CDialog.h"

class KeywordSearchDialog : public CDialog {
 public:
  explicit KeywordSearchDialog(std::filesystem::path folder, CWnd* parent = nullptr)
      : CDialog(dialogs::keywordSearch, parent), folder_(std::move(folder)) {}

  /// After IDOK.
  const std::vector<std::string>& paths() const { return paths_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;
  void OnOK() override;

 private:
  void search();

  const std::filesystem::path folder_;
  std::vector<FoundDrawing> found_;
  std::vector<std::string> paths_;
};
