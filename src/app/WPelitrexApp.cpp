#include "module/app/WPelitrexApp.h"

#include "base/Strings.h"
#include "module/docview/WMDIChildFrameWnd.h"
#include "module/docview/WPelitrexDoc.h"
#include "module/docview/WPelitrexView.h"
#include "module/frame/CMainFrame.h"
#include "windows/CDocTemplate.h"

std::string WPelitrexApp::GetAppName() const {
  return loadString(49508);
}

std::string WPelitrexApp::GetAppNameWithVer() const {
  return loadString(49507);
}

std::string WPelitrexApp::GetProductTitle() const {
  return loadString(49504);
}

std::string WPelitrexApp::GetProductFileName(ProductFile file) const {
  switch (file) {
    case ProductFile::palette:
      return "nubixplx.npl";
    case ProductFile::macros:
      return "NubixPELITREX.gmp";
    case ProductFile::word:
      return "pelitrex";
  }
  return {};
}

bool WPelitrexApp::CreateDocTemplates() {
  auto drawings = std::make_unique<CMultiDocTemplate>(
      2, CDocTemplate::classes<WPelitrexDoc, WMDIChildFrameWnd, WPelitrexView>());
  AddDocTemplate(std::move(drawings));
  return true;
}

bool WPelitrexApp::CreateMainFrame() {
  m_pMainWnd = new WPelitrexMainFrame;
  return true;
}

bool WPelitrexApp::LoadMainFrame() {
  if (mainFrame()->LoadFrame(1, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, nullptr)) return true;
  m_pMainWnd = nullptr;
  return false;
}
