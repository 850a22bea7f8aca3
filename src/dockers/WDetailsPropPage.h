// Size and place of what is selected, to be read.
#pragma once

#include "framework/WDrawDockPPage.h"

class WDetailsPropPage : public WDrawDockPPage {
 public:
  WDetailsPropPage();

 protected:
  void Refresh() override;
};
