#include "module/automation/coVGPeer.h"

#include <charconv>
#include <limits>

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/automation/Collections.h"
#include "module/automation/LineStyles.h"
#include "module/automation/PageSizes.h"
#include "module/automation/coVGAppStatus.h"
#include "module/automation/coVGPalettes.h"
#include "module/automation/coVGPatternCanvas.h"
#include "module/automation/coVGSnapPoint.h"
#include "module/automation/coVGWindow.h"
#include "module/automation/curves/CurveLists.h"
#include "module/automation/special/Symbols.h"
#include "module/automation/special/coVGBitmap.h"
#include "module/automation/text/TextRecords.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Opening.h"
#include "module/macros/GlobalMacroObjects.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/ScriptTools.h"
#include "module/macros/WVBAApp.h"
#include "tools/base/StateMachine.h"

namespace {

constexpr int interfaceMajor = 12, interfaceMinor = 5;

/// The number at one place of a text such as "12.5".
int versionPart(std::size_t place) {
  const std::vector<std::string> parts = split(g_pVGApp->GetAppVersion(), '.');
  int number = 0;
  if (place < parts.size())
    std::from_chars(parts[place].data(), parts[place].data() + parts[place].size(), number);
  return number;
}

std::string folderName(const std::filesystem::path& folder) {
  return (folder / "").string();
}

}  // namespace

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

int coVGPeer::versionMajor() const {
  return versionPart(0);
}
int coVGPeer::versionMinor() const {
  return versionPart(1);
}
int coVGPeer::compareInterfaceVersion(int major, int minor) const {
  const auto order = std::pair(interfaceMajor, interfaceMinor) <=> std::pair(major, minor);
  return order < 0 ? -1 : order > 0;
}
std::string coVGPeer::path() const {
  return folderName(folders::program());
}
std::string coVGPeer::configPath() const {
  return folderName(folders::settings());
}
std::string coVGPeer::customDataPath() const {
  return folderName(folders::userData());
}

// ---- Windows and drawings

bool coVGPeer::isVisible() const {
  return AfxGetMainWnd() && AfxGetMainWnd()->IsWindowVisible();
}
void coVGPeer::show(bool on) {
  if (!AfxGetMainWnd()) throw com::Error(E_UNEXPECTED);
  AfxGetMainWnd()->ShowWindow(on ? SW_SHOW : SW_HIDE);
}
ComPtr<coVGWindows> coVGPeer::windows() const {
  return makeCom<coVGWindows>();
}
ComPtr<coVGWindow> coVGPeer::activeWindow() const {
  WVGView* const view = GetActiveVGView();
  return view ? windowObject(*view) : nullptr;
}
ComPtr<coVGShape> coVGPeer::activeShape() const {
  const auto document = activeDocument();
  return document ? document->firstSelected() : nullptr;
}
ComPtr<coVGShape> coVGPeer::activeSelection() const {
  const auto document = activeDocument();
  return document ? document->selection() : nullptr;
}
ComPtr<coVGShapeRange> coVGPeer::activeSelectionRange() const {
  const auto document = activeDocument();
  return document ? document->selectionRange() : nullptr;
}
ComPtr<coVGSnapPoint> coVGPeer::createSnapPoint(double x, double y) {
  WVGDoc* const document = GetActiveVGDoc();
  auto point = makeCom<coVGSnapPoint>(document ? BoundDrawing::of(*document) : nullptr, Point());
  point->setX(com::toInternal(*point, x, 0, true));
  point->setY(com::toInternal(*point, y, 1, true));
  return point;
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
ComPtr<coVGDocument> coVGPeer::createDocumentFromTemplate(const std::string& file,
                                                          bool withGraphics) {
  if (file.empty()) return createDocument();
  WVGDoc* const document = NewDocumentFromTemplate(file, withGraphics);
  if (!document) com::fail(E_FAIL, "automation.not-opened", {file});
  return documentObject(*document);
}
ComPtr<coVGDocument> coVGPeer::openDocument(const std::string& file, int codePage) {
  WVGDoc* const document = file.empty() ? nullptr : OpenFileByType(file, {.codePage = codePage});
  if (!document) com::fail(E_FAIL, "automation.not-opened", {file});
  return documentObject(*document);
}
void coVGPeer::quit() {
  for (const WVGDoc* const document : openDrawings()) {
    if (document->IsModified() || !document->version().data().openContainers.empty())
      com::fail(E_FAIL, "automation.not-quit", {document->GetTitle()});
  }
  if (CWnd* const window = AfxGetMainWnd()) window->PostMessage(WM_CLOSE);
}

// ---- Colours and other values

ComPtr<coVGColor> coVGPeer::createCmykColor(int cyan, int magenta, int yellow, int black) {
  auto colour = makeCom<coVGColor>();
  colour->assignCmyk(cyan, magenta, yellow, black);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createGreyColor(int level) {
  auto colour = makeCom<coVGColor>();
  colour->assignGrey(level);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createBlackOrWhite(bool isWhite) {
  auto colour = makeCom<coVGColor>();
  colour->assignBlackOrWhite(isWhite);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createRegistrationColor() {
  return makeCom<coVGColor>(colour::Colour::registration());
}
template <colour::Model model>
ComPtr<coVGColor> coVGPeer::createOf(int first, int second, int third) {
  auto colour = makeCom<coVGColor>();
  colour->assign(model, {first, second, third});
  return colour;
}
ComPtr<coVGColor> coVGPeer::createFixedColor(int palette, int index, int tint) {
  auto colour = makeCom<coVGColor>();
  colour->assignFromPalette(palette, index, tint);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createColor(const std::string& text) {
  auto colour = makeCom<coVGColor>();
  colour->assignText(text);
  return colour;
}
double coVGPeer::unsetDouble() const {
  return std::numeric_limits<double>::min();
}
float coVGPeer::unsetSingle() const {
  return std::numeric_limits<float>::min();
}
double coVGPeer::convertUnits(double value, kvtUnit from, kvtUnit to) const {
  return GetUnitFactor(int(from)) / GetUnitFactor(int(to)) * value;
}
// ---- The running program

int coVGPeer::activeTool() const {
  const IDrawStateMachine* const machine = SMGetActiveStateMachine();
  return machine ? SMGetCurrentStateID(machine) : 0;
}
void coVGPeer::refresh() {
  windows()->refresh();
  news().anythingChanged.tell();
}
int coVGPeer::startupMode() const {
  return g_pVGApp->GetAppPrefs().GetStartUpAppDisplay();
}
void coVGPeer::setStartupMode(int mode) {
  needWithin("StartupMode", mode, 0, 6);
  g_pVGApp->GetAppPrefs().SetStartUpAppDisplay(mode);
}
bool coVGPeer::areMacrosAvailable() const {
  return WVBAApp::instance().InitVBA(true);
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

ComPtr<coVGAppWindow> coVGPeer::appWindow() const {
  return makeCom<coVGAppWindow>();
}
ComPtr<coVGClipboard> coVGPeer::clipboard() const {
  return makeCom<coVGClipboard>();
}
ComPtr<coVGFontList> coVGPeer::fontList() const {
  return makeCom<coVGFontList>();
}
ComPtr<coVGSymbolLibraries> coVGPeer::symbolLibraries() const {
  return makeCom<coVGSymbolLibraries>();
}
ComPtr<coVGPageSizes> coVGPeer::pageSizes() const {
  return makeCom<coVGPageSizes>();
}
ComPtr<coVGPatternCanvases> coVGPeer::patternCanvases() const {
  return makeCom<coVGPatternCanvases>();
}
ComPtr<coVGPatternCanvas> coVGPeer::createPatternCanvas() {
  return makeCom<coVGPatternCanvas>();
}
ComPtr<coVGRecentFiles> coVGPeer::recentFiles() const {
  return makeCom<coVGRecentFiles>();
}

template <bool isEnhanced>
ComPtr<coVGOutlineStyles> coVGPeer::outlineStyles() const {
  return makeCom<coVGOutlineStyles>(isEnhanced);
}
ComPtr<coVGArrowHeads> coVGPeer::arrowHeads() const {
  return makeCom<coVGArrowHeads>();
}
ComPtr<coVGAppStatus> coVGPeer::appStatus() const {
  return coVGAppStatus::instance();
}
ComPtr<coVGPalettes> coVGPeer::palettes() const {
  return makeCom<coVGPalettes>();
}
ComPtr<coVGPalette> coVGPeer::activePalette() const {
  return paletteForNewColours();
}
ComPtr<coVGOutlineStyle> coVGPeer::createOutlineStyle(int dashes, const VARIANT& lengths) const {
  needWithin("DashDotCount", dashes, 0, fills::DashPattern::mostElements / 2);
  fills::DashPattern pattern;
  if (dashes == 0) return makeCom<coVGOutlineStyle>(pattern);
  const auto given = com::Crossing<std::vector<int>>::from(*this, lengths);
  needWithin("DashDotElements", int(given.size()), 2 * dashes, 2 * dashes);
  pattern.resize(2 * dashes);
  for (int i = 0; i < pattern.size(); ++i)
    if (!pattern.set(i, given[i])) com::fail(E_INVALIDARG, "automation.dashes");
  return makeCom<coVGOutlineStyle>(pattern);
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
          property("Parent", &A::application),
          property("Visible", &A::isVisible, &A::show),
          method("Quit", &A::quit),
          property("Name", &A::name, "", com::isDefault),
          property("Version", &A::version),
          property("VersionMajor", &A::versionMajor),
          property("VersionMinor", &A::versionMinor),
          property("InterfaceVersionMajor", &A::fixed<interfaceMajor>),
          property("InterfaceVersionMinor", &A::fixed<interfaceMinor>),
          method("CompareInterfaceVersion", &A::compareInterfaceVersion, "Major, Minor"),
          property("Path", &A::path),
          property("ConfigPath", &A::configPath),
          property("CustomDataPath", &A::customDataPath),

          property("Documents", &A::documents),
          property("Windows", &A::windows),
          property("ActiveDocument", &A::activeDocument),
          property("ActivePage", &A::activePage),
          property("ActiveLayer", &A::activeLayer),
          property("ActiveWindow", &A::activeWindow),
          property("ActiveShape", &A::activeShape),
          property("ActiveSelection", &A::activeSelection),
          property("ActiveSelectionRange", &A::activeSelectionRange),
          method("CreateDocument", &A::createDocument),
          method("CreateDocumentFromTemplate", &A::createDocumentFromTemplate,
                 "Template, IncludeGraphics=True"),
          method("OpenDocument", &A::openDocument, "FileName, CodePage=0"),

          method("CreateRGBColor", &A::createOf<colour::Model::rgb>, "Red, Green, Blue"),
          method("CreateCMYColor", &A::createOf<colour::Model::cmy>, "Cyan, Magenta, Yellow"),
          method("CreateCMYKColor", &A::createCmykColor, "Cyan, Magenta, Yellow, Black"),
          method("CreateGrayColor", &A::createGreyColor, "GrayValue"),
          method("CreateHSBColor", &A::createOf<colour::Model::hsb>, "Hue, Saturation, Brightness"),
          method("CreateHLSColor", &A::createOf<colour::Model::hls>, "Hue, Lightness, Saturation"),
          method("CreateYIQColor", &A::createOf<colour::Model::yiq>, "Y, I, Q"),
          method("CreateLabColor", &A::createOf<colour::Model::lab>, "L, A, B"),
          method("CreateFixedColor", &A::createFixedColor, "PaletteID, PaletteIndex, Tint=100"),
          method("CreateColor", &A::createColor, "Text=\"\""),
          method("CreateBWColor", &A::createBlackOrWhite, "White"),
          method("CreateRegistrationColor", &A::createRegistrationColor),
          method("CreateSnapPoint", &A::createSnapPoint, "PositionX, PositionY"),
          method("CreateShapeRange", &A::createShapeRange),
          method("CreateCurve", &A::createCurve, "Document=Nothing"),
          method("CreateNodeRange", &A::createNodeRange),
          method("CreateSegmentRange", &A::createSegmentRange),
          method("CreateStructPaletteOptions", &A::createRecord<StructPaletteOptions>),
          method("CreateStructFontProperties", &A::createRecord<StructFontProperties>),
          method("CreateStructAlignProperties", &A::createRecord<StructAlignProperties>),
          method("CreateStructSpaceProperties", &A::createRecord<StructSpaceProperties>),
          method("CreateStructHyphenationSettings", &A::createRecord<StructHyphenationSettings>),
          method("CreateStructSaveAsOptions", &A::createSaveAsOptions),
          method("CreateStructExportOptions", &A::createExportOptions),
          property("UnsetDoubleValue", &A::unsetDouble),
          property("UnsetSingleValue", &A::unsetSingle),
          property("UnsetLongValue", &A::unsetLong),
          property("Unit", &A::unit, &A::setUnit),
          method("ConvertUnits", &A::convertUnits, "Value, FromUnit, ToUnit"),

          property("ActiveTool", &A::activeTool),
          method("Refresh", &A::refresh),
          property("StartupMode", &A::startupMode, &A::setStartupMode),
          property("StoredSetting", &A::storedSetting, &A::setStoredSetting),
          property("EventsEnabled", &A::areEventsEnabled, &A::enableEvents),
          property("Optimization", &A::isOptimized, &A::optimize),
          property("VBAAvailable", &A::areMacrosAvailable),
          property("ScriptTools", &A::scriptTools),
          property("GMPManager", &A::gmpManager),
          property("AppWindow", &A::appWindow),
          property("Clipboard", &A::clipboard),
          property("FontList", &A::fontList),
          property("RecentFiles", &A::recentFiles),
          property("SymbolLibraries", &A::symbolLibraries),
          property("PageSizes", &A::pageSizes),
          property("PatternCanvases", &A::patternCanvases),
          method("CreatePatternCanvas", &A::createPatternCanvas),
          property("OutlineStyles", &A::outlineStyles<false>),
          property("EnhancedOutlines", &A::outlineStyles<true>),
          property("ArrowHeads", &A::arrowHeads),
          property("Palettes", &A::palettes),
          property("AppStatus", &A::appStatus),
          property("ActivePalette", &A::activePalette),
          method("CreateOutlineStyle", &A::createOutlineStyle, "DashDotCount, DashDotElements"),
          method("AddPluginCommand", &A::addPluginCommand, "CommandID, Caption=\"\", ToolTip=\"\""),
          method("RemovePluginCommand", &A::removePluginCommand, "CommandID"),
      },
      macros::applicationEvents());
  return type;
}
