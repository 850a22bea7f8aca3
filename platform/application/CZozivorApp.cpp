#include "application/CZozivorApp.h"

#include "base/Strings.h"
#include "framework/Look.h"

bool CZozivorApp::InitInstance() {
  installStrings();
  framework::applyLook();
  return true;
}
