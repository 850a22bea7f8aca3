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
  void OnOK() override;

 private:
  class Kinds;

  static bool snapsToObjects();
  void OnMarks();
  void OnSelect(UINT button);

  std::shared_ptr<Kinds> kinds_;
};
