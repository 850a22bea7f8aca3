// What the pointer snaps to, and from how far.
#pragma once

#include <memory>

#include "names/dialogs/SnappingPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WSGravitySnappingPage : public CPropertyPage {
 public:
  WSGravitySnappingPage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  void OnOK() override;

 private:
  class Kinds;

  bool isOn() const;
  void OnMarks();
  void OnSelect(UINT button);

  /// It switches what objects attract, and otherwise all that does.
  const bool isForObjects_;
  std::shared_ptr<Kinds> kinds_;
};
