// A page on which the user gives commands other keys.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"
#include "windows/dialogs/CPropertySheet.h"

namespace framework {

class CustomiseKeysPage : public CPropertyPage {
 public:
  explicit CustomiseKeysPage(WCmnUI_FrameWrkMgr& manager);

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  class Rows;

  void showCommands();
  const std::string& keysOf(UINT command) const;
  /// 0 for none.
  UINT chosen() const;
  /// In the list, and of the chosen command below it.
  void showKeys();
  void reset();
  void give(const std::string& keys);
  /// Answers the caption of the command that had these keys.
  std::string take(UINT command, const std::string& keys);

  WCmnUI_FrameWrkMgr& manager_;
  /// Before the choices of this page.
  std::map<UINT, std::string> former_;
  /// One for each command, the newest last. Whoever chooses again gives back what was taken.
  std::vector<std::pair<UINT, std::string>> choices_;
  /// What both come to.
  std::map<UINT, std::string> keys_;
  std::shared_ptr<Rows> rows_;
};

}  // namespace framework
