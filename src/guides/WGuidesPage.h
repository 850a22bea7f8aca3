// Whether and in which colours a drawing shows its guidelines. It does so at once, and keeps it
// when the user says OK.
#pragma once

#include "colour/Colour.h"
#include "module/frame/TryOut.h"
#include "names/dialogs/GuidesPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGDoc;

class WGuidesPage : public CPropertyPage {
 public:
  explicit WGuidesPage(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  bool OnKillActive() override;
  void OnOK() override;

 private:
  void OnColour(UINT button);
  void OnChange();
  void write();
  colour::Colour& colourOf(UINT button);

  WVGDoc& document_;
  colour::Colour own_;
  colour::Colour preset_;
  bool isChanged_ = false;
  /// While the page is in front.
  TryOut shown_;
};
