// Whether and in which colours a drawing shows its guidelines.
#pragma once

#include "colour/Colour.h"
#include "names/dialogs/GuidesPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGDoc;

class WGuidesPage : public CPropertyPage {
 public:
  explicit WGuidesPage(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnColour(UINT button);
  void OnChange() { SetModified(); }
  colour::Colour& colourOf(UINT button);

  WVGDoc& document_;
  colour::Colour own_;
  colour::Colour preset_;
};
