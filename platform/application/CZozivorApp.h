// The application of the drawing programs: what every one of them has.
#pragma once

#include "windows/CWinApp.h"

class CZozivorApp : public CWinApp {
 public:
  bool InitInstance() override;
};
