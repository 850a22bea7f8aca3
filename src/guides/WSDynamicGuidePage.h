// What dynamic guides show, and at which angles they lead away from a place.
#pragma once

#include <memory>

#include "module/frame/PreferencePage.h"
#include "module/guides/DynamicGuideAnglePreview.h"
#include "names/dialogs/DynamicGuidesPage.h"

class WSDynamicGuidePage : public PreferencePage {
 public:
  WSDynamicGuidePage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  class Rows;

  void OnAdd();
  void OnRemove();
  void OnShow(UINT button);
  void OnChoice();

  std::vector<document::GuideAngle> angles_;
  std::shared_ptr<Rows> rows_;
  DynamicGuideAnglePreview preview_{angles_};
};
