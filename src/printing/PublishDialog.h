// Pages as a PDF file for a printing shop: with bleed and marks, and in the colours of print.
#pragma once

#include "module/printing/SheetPreviewDialog.h"

class PublishDialog : public SheetPreviewDialog {
 public:
  /// What was chosen for the drawing the last time.
  struct Choice {
    print::SheetLayout layout = {};
    colour::Model model = colour::Model::none;
    bool keepsInks = true;
    bool textAsCurves = false;
  };

  PublishDialog(const PrintDescription& description, const std::optional<Choice>& last);
  Choice choice() const {
    return {job.layout, job.pdf.model, job.pdf.keepsInks, job.pdf.textAsCurves};
  }

  /// But for its file. What was chosen stands there again when the dialog is opened once more.
  print::Job job;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnNumbers();
  void follow();
  /// That of the colour management.
  bool hasPress() const;

  PrintSettings::Range range_ = PrintSettings::Range::all;
  std::string numbers_;
  /// The controls are being filled.
  bool isShowing_ = true;
};
