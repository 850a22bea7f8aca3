// A colour of the user's own, in any of the usual models.
#pragma once

#include "colour/Colour.h"
#include "windows/dialogs/CDialog.h"

class ColourDialog : public CDialog {
 public:
  explicit ColourDialog(const colour::Colour& colour);
  colour::Colour colour;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  void OnModel();
  void OnComponent();
  void showComponents();
  void showSample();
};
