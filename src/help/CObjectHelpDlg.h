// Offers what the manual tells of the selected objects: their kind, fill, outline and effect.
#pragma once

#include <array>

#include "document/Version.h"
#include "windows/dialogs/CDialog.h"

class WVGView;

class CObjectHelpDlg : public CDialog {
 public:
  CObjectHelpDlg(const document::Version& version, const std::vector<document::NodeId>& objects);

  bool isDone() const { return isDone_; }
  /// 0 when the user has changed his mind.
  int chosen() const { return chosen_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override {}
  void OnCancel() override { isDone_ = true; }

 private:
  void OnTopic(UINT button);

  const std::array<int, 4> topics_;
  const bool isOne_;
  int chosen_ = 0;
  bool isDone_ = false;
};

/// Below the pointer. Where the menu was opened beside all objects, the manual tells of pages.
void ShowObjectHelp(WVGView& view);
