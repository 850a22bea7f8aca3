// All of the look of the current text in one window that stays open beside the drawing. Each change
// takes effect at once, as a step of its own.
#pragma once

#include "module/text/TextValues.h"
#include "panels/BoundFields.h"
#include "windows/dialogs/WTrackingDlg.h"

class TextFormatDialog : public WTrackingDlg {
 public:
  TextFormatDialog();
  /// Null while it is closed.
  static TextFormatDialog* shown();
  static void toggle();
  /// The same for letters that stand nowhere, such as those of a style; returns when it is closed.
  static void edit(const text_values::Letters& letters, bool isFramed);

  /// Shows what the text has now.
  void refresh();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  /// Enter takes a typed value, and no more.
  void OnOK() override;

 private:
  void bindTabStops();

  void OnChange(UINT id);
  void OnOpen(UINT id);
  void OnAddStop();
  void OnRemoveStop();

  panels::BoundFields fields_{*this};
  /// Where it is not for the current text: whether that stands in frames.
  std::optional<bool> isFramed_;
  /// The tab stop that is being looked at.
  int stop_ = 0;
};
