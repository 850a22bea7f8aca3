#include "module/automation/coVGPeer.h"

#include "module/app/WVGApp.h"
#include "module/automation/Collections.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Opening.h"
#include "module/macros/GlobalMacroObjects.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/ScriptTools.h"
#include "module/macros/WVBAApp.h"

ComPtr<coVGPeer> coVGPeer::instance() {
  static const ComPtr<coVGPeer> object = makeCom<coVGPeer>();
  return object;
}

std::string coVGPeer::name() const {
  return g_pVGApp->GetAppName();
}
std::string coVGPeer::version() const {
  return g_pVGApp->GetAppVersion();
}

ComPtr<coVGDocuments> coVGPeer::documents() const {
  return makeCom<coVGDocuments>();
}
ComPtr<coVGDocument> coVGPeer::activeDocument() const {
  WVGDoc* const document = GetActiveVGDoc();
  return document ? documentObject(*document) : nullptr;
}
ComPtr<coVGPage> coVGPeer::activePage() const {
  const auto document = activeDocument();
  return document ? document->activePage() : nullptr;
}
ComPtr<coVGLayer> coVGPeer::activeLayer() const {
  const auto document = activeDocument();
  return document ? document->activeLayer() : nullptr;
}

ComPtr<coVGDocument> coVGPeer::createDocument() {
  WVGDoc* const document = NewDocument();
  if (!document) throw com::Error(E_FAIL);
  return documentObject(*document);
}
ComPtr<coVGDocument> coVGPeer::openDocument(const std::string& file) {
  WVGDoc* const document = file.empty() ? nullptr : OpenFileByType(file);
  if (!document) com::fail(E_FAIL, "automation.not-opened", {file});
  return documentObject(*document);
}
void coVGPeer::quit() {
  if (CWnd* const window = AfxGetMainWnd()) window->PostMessage(WM_CLOSE);
}

ComPtr<coVGColor> coVGPeer::createRgbColor(int red, int green, int blue) {
  auto colour = makeCom<coVGColor>();
  colour->rgbAssign(red, green, blue);
  return colour;
}

bool coVGPeer::areEventsEnabled() const {
  return WVBAApp::instance().areEventsEnabled();
}
void coVGPeer::enableEvents(bool on) {
  WVBAApp::instance().EnableVBAEvents(on);
}
bool coVGPeer::isOptimized() const {
  return CZozivorDoc::s_bVBAOptimization;
}
void coVGPeer::optimize(bool on) {
  WVBAApp::instance().SetOptimization(on);
}

ComPtr<IDispatch> coVGPeer::scriptTools() const {
  return CreateScriptToolsObject();
}
ComPtr<IDispatch> coVGPeer::gmpManager() const {
  return CreateGMPManagerObject();
}

bool coVGPeer::addPluginCommand(const std::string& name, const std::string& caption,
                                const std::string& tip) {
  if (name.empty()) com::fail(E_INVALIDARG);
  return macroCommands().commandOf(name) == 0 &&
         macroCommands().Add({name, caption, tip, true}) != 0;
}
bool coVGPeer::removePluginCommand(const std::string& name) {
  return macroCommands().Remove(macroCommands().commandOf(name));
}

const com::Class& coVGPeer::type() {
  using A = coVGPeer;
  using com::method;
  using com::property;
  static const com::Class type(
      "Application",
      {
          property("Application", &A::application),
          property("Name", &A::name),
          property("Version", &A::version),
          property("Documents", &A::documents),
          property("ActiveDocument", &A::activeDocument),
          property("ActivePage", &A::activePage),
          property("ActiveLayer", &A::activeLayer),
          method("CreateDocument", &A::createDocument),
          method("OpenDocument", &A::openDocument, "FileName"),
          method("Quit", &A::quit),
          method("CreateRGBColor", &A::createRgbColor, "Red, Green, Blue"),
          property("EventsEnabled", &A::areEventsEnabled, &A::enableEvents),
          property("Optimization", &A::isOptimized, &A::optimize),
          property("ScriptTools", &A::scriptTools),
          property("GMPManager", &A::gmpManager),
          method("AddPluginCommand", &A::addPluginCommand, "CommandID, Caption, ToolTip"),
          method("RemovePluginCommand", &A::removePluginCommand, "CommandID"),
      },
      macros::applicationEvents());
  return type;
}
