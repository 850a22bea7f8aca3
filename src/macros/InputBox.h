// Asks for a text, for macros.
#pragma once

#include "names/dialogs/InputBox.h"
#include "windows/dialogs/CDialog.h"

// The field and value are tied by DDX_Text, so value carries the preset in and the answer out.
// Callers read it after the dialog has closed.
class InputBox : public CDialog {
 public:
  InputBox(std::string question, std::string title, std::string preset)
      : CDialog(dialogs::inputBox),
        value(std::move(preset)),
        question_(std::move(question)),
        caption_(std::move(title)) {}

  std::string value;

 protected:
  bool OnInitDialog() override {
    SetDlgItemText(dialogs::InputBox::question, question_);
    // An empty title leaves the caption that the dialog already has.
    if (!caption_.empty()) SetWindowText(caption_);
    return CDialog::OnInitDialog();
  }
  void DoDataExchange(CDataExchange& dx) override {
    DDX_Text(dx, dialogs::InputBox::answer, value);
  }

 private:
  std::string question_, caption_;
};
