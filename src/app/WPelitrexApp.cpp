/*
 * Supplies what the shared application asks of its product: names, file names, registry entry,
 * document template and main frame. Titles for the user come through loadString, while file names
 * and keys are fixed in the code. LoadMainFrame must follow CreateMainFrame, since it uses the
 * frame that was stored in m_pMainWnd.
 */
#include "module/app/WPelitrexApp.h"

#include "base/Strings.h"
#include "module/docview/WMDIChildFrameWnd.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "names/texts/start.h"
#include "windows/CDocTemplate.h"

std::string WPelitrexApp::GetAppName() const {
  return loadString(texts::programName);
}

std::string WPelitrexApp::GetAppNameWithVer() const {
  return loadString(texts::programWithVersion);
}

std::string WPelitrexApp::GetProductTitle() const {
  return loadString(texts::productName);
}

std::string WPelitrexApp::GetProductFileName(ProductFile file) const {
  switch (file) {
    case ProductFile::suffix:
      return GetVersionSuffix();
    case ProductFile::palette:
      return "nubixplx.npl";
    case ProductFile::macros:
      return "NubixPELITREX.gmp";
    case ProductFile::help:
      return "Pelitrex.chm";
    case ProductFile::tutorial:
      return "px_tut.htm";
    case ProductFile::word:
      return "pelitrex";
  }
  // Reached only by a number cast to ProductFile that is none of the enumerators.
  return {};
}

std::string WPelitrexApp::GetAppVersion() const {
  return PROGRAM_VERSION;
}

std::string WPelitrexApp::GetRegistryKeyText(bool withRoot) const {
  // With the root the text begins with HKEY_CURRENT_USER, without it with Software;
  // GetRegistryInfo takes the short one.
  return std::string(withRoot ? "HKEY_CURRENT_USER\\" : "") +
         "Software\\Nubix\\Nubix PELITREX\\12.5\\Nubix PELITREX";
}

ProductEntry WPelitrexApp::GetRegistryInfo() const {
  return {GetRegistryKeyText(false), "Nubix PELITREX", GetDocFilter(true), GetAppVersion(),
          "Pelitrex.exe"};
}

bool WPelitrexApp::CreateDocTemplates() {
  auto drawings = std::make_unique<CMultiDocTemplate>(
      2, CDocTemplate::classes<WVGDoc, WMDIChildFrameWnd, WVGView>());
  AddDocTemplate(std::move(drawings));
  return true;
}

bool WPelitrexApp::CreateMainFrame() {
  m_pMainWnd = new WPelitrexMainFrame;
  return true;
}

bool WPelitrexApp::LoadMainFrame() {
  if (mainFrame()->LoadFrame(1, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, nullptr)) return true;
  // Without this, mainFrame() would go on giving a frame whose window was not made.
  m_pMainWnd = nullptr;
  return false;
}
