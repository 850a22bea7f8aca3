// Asks for a colour.
#pragma once

#include "panels/ColourPage.h"

class ColourDialog : public CPropertySheet {
 public:
  /// The title may say what the colour is for.
  explicit ColourDialog(const colour::Colour& before, const std::string& title = {});
  ~ColourDialog() override;

  /// See ColourPage::definesInk.
  void defineInk() { page_.definesInk = true; }

  /// The chosen one, after OK.
  colour::Colour colour;
  /// Hears what OK would give, whenever that may have changed.
  std::function<void(const colour::Colour&)> onChange;
  /// The part of the screen that shows it, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  panels::ColourPage page_;
};
