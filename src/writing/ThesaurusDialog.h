// Offers other words for the one at the caret.
#pragma once

#include "module/docview/WVGDoc.h"
#include "spelling/Thesaurus.h"
#include "text/Story.h"
#include "windows/dialogs/WTrackingDlg.h"

class ThesaurusDialog : public WTrackingDlg {
 public:
  ThesaurusDialog(std::string word, std::string language);

  static void run(WVGDoc& document);

  std::string replacement;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void DoDataExchange(CDataExchange& dx) override;

 private:
  void lookUp();
  void chooseMeaning();
  void chooseWord();
  /// A double click looks the word up in its turn.
  void goOn();

  std::string word_;
  std::string language_;
  std::vector<spelling::Meaning> meanings_;
};
