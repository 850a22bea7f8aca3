// Asks for a colour.
#pragma once

#include "panels/ColourPage.h"

class ColourDialog : public CPropertySheet {
 public:
  explicit ColourDialog(const colour::Colour& before);
  ~ColourDialog() override;

  /// The chosen one, after OK.
  colour::Colour colour;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  panels::ColourPage page_;
};
