// Goes through texts and lets the user correct each misspelt word. It stays open beside the
// drawing, where he can write on in between.
#pragma once

#include <map>

#include "module/writing/WritingScope.h"
#include "windows/dialogs/WTrackingDlg.h"

class SpellingDialog : public WTrackingDlg {
 public:
  SpellingDialog();
  /// Null while it is closed.
  static SpellingDialog* shown();

  /// Says so when nothing is wrong, and opens no window.
  static void begin(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  /// Enter replaces the word.
  void OnOK() override { replace(); }

 private:
  /// False at the end, and after telling the user so.
  bool advance();
  bool goOn();
  void showWord();
  void fillScopes();

  void replace();
  void replaceAll();
  void ignoreAll();
  void add();
  void chooseScope();
  void chooseSuggestion();
  void OnActivate(WPARAM isActive);
  void OnTimer();

  WNodeHandle inDocument_;
  TextTour tour_;
  WritingScopes scopes_;
  /// While one of them is corrected, it alone would seem to be meant.
  std::vector<WritingPiece> selected_;
  /// What the user wants in place of words, wherever they come again.
  std::map<std::string, std::string> always_;
};
