// Finds and replaces words in all texts of the drawing or, while one is edited, in that alone. It
// stays open beside the drawing.
#pragma once

#include "module/writing/WritingScope.h"
#include "windows/dialogs/WTrackingDlg.h"

class FindTextDialog : public WTrackingDlg {
 public:
  FindTextDialog();
  /// Null while it is closed.
  static FindTextDialog* shown();

  static void open(WVGDoc& document, bool replaces);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override { findNext(); }
  void OnCancel() override;

 private:
  void begin(WVGDoc& document, bool replaces);
  void showMode();
  bool findNext();
  void replace();
  void replaceAll();
  void beginTour(WVGDoc& document);
  void rememberFound(WVGDoc& document);
  bool isInLockedText(const WVGDoc& document) const;
  void tellReplaced(int count, bool isLeftInLocked = false);
  void OnChange();
  void OnTimer();
  TextTour::Search search() const;
  void tell(const std::string& answer);

  WNodeHandle inDocument_;
  bool replaces_ = false;
  /// The text that is searched alone; none for all.
  WNodeHandle alone_;
  /// The text that the search has opened for editing, as long as that goes on.
  WNodeHandle found_;
  Subscription textLeft_;
  TextTour tour_;
  bool hasFound_ = false;
  // They come again when the window opens next.
  std::string wanted_;
  std::string words_;
  bool matchesCase_ = false;
};

/// Makes one step. Free texts that become empty go. Answers how many places there were.
int ReplaceAllText(WVGDoc& document, const document::Nodes& texts, std::string_view wanted,
                   std::string_view words, bool matchesCase);
