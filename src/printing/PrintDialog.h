// What is printed, where, and on which paper; beside it what will come out.
#pragma once

#include "module/printing/SheetPreviewDialog.h"

class PrintDialog : public SheetPreviewDialog {
 public:
  enum class For { printing, settingUp };

  PrintDialog(const PrintDescription& description, PrintSettings settings, For purpose);

  PrintSettings settings;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void showPrinters();
  void showLayout();
  /// Those that the printer has.
  void showPapers();
  void OnPrinter();
  void OnArrangement();
  void OnNumbers();
  void readControls();
  /// Who sets them farther apart has another sheet than the one that was described.
  LabelSheet labelsInBoxes() const;
  void enableControls();
  /// Takes what the controls say, and shows what comes of it.
  Result follow();

  int choiceIn(int list) const;
  double numberIn(int box) const;

  For purpose_;
  std::vector<print::Printer> printers_;
  print::Abilities abilities_;
  /// Of the lines in their list; the first has no size.
  std::vector<print::Paper> papers_;
  /// The controls are being filled.
  bool isShowing_ = true;
};
