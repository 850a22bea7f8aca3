// The application of this product: its names, files and windows.
#pragma once

#include "module/app/WVGApp.h"

class WPelitrexApp : public WVGApp {
 public:
  using WVGApp::WVGApp;

  std::string GetAppName() const override;
  std::string GetIniFileName() const override { return "Nubix Pelitrex.ini"; }
  bool CreateDocTemplates() override;
  bool CreateMainFrame() override;
  bool LoadMainFrame() override;
};
