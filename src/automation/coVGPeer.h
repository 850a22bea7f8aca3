// The program itself: what macros begin with. Its members are known everywhere by their names
// alone.
#pragma once

#include "module/automation/AppServices.h"
#include "module/automation/EventSinks.h"
#include "module/automation/ProgramParts.h"
#include "module/automation/ProgramServices.h"
#include "module/automation/StatusManager.h"
#include "module/automation/coVGDocument.h"

/// What lengths are measured in.
enum class kvtUnit : std::int32_t {};
constexpr com::Enumeration::Constant unitNames[] = {
    {"kvtTenthMicron", 0}, {"kvtInch", 1},    {"kvtFoot", 2},   {"kvtMillimeter", 3},
    {"kvtCentimeter", 4},  {"kvtPixel", 5},   {"kvtMile", 6},   {"kvtMeter", 7},
    {"kvtKilometer", 8},   {"kvtDidot", 9},   {"kvtAgate", 10}, {"kvtYard", 11},
    {"kvtPica", 12},       {"kvtCicero", 13}, {"kvtPoint", 14}, {"kvtUnitQ", 15},
    {"kvtUnitH", 16}};
constexpr com::Enumeration unitEnumeration{"kvtUnit", unitNames};
constexpr const com::Enumeration* enumerationOf(kvtUnit) {
  return &unitEnumeration;
}

class coVGAddins;
class coVGComponents;
class coVGNodeRange;
class coVGAppStatus;
class coVGArrowHeads;
class coVGColorManager;
class coVGDuotone;
class coVGOutlineStyle;
class coVGOutlineStyles;
class coVGPageSizes;
class coVGPalette;
class coVGPalettes;
class coVGPatternCanvas;
class coVGPatternCanvases;
class coVGSegmentRange;
class coVGSnapPoint;
class coVGSymbolLibraries;
class coVGTreeManager;
class coVGWorkspace;
class coVGWorkspaces;

class coVGPeer : public com::Object {
 public:
  coVGPeer();
  static const com::Class& type();
  static ComPtr<coVGPeer> instance();
  com::WEventSinkList* events() override { return &events_; }
  HRESULT QueryInterface(const IID& iid, void** out) override {
    if (iid == IDcaAppServices::iid) return appServices()->QueryInterface(iid, out);
    if (iid == IProgramServices::iid) return programServices()->QueryInterface(iid, out);
    if (iid == IVGStatusManager::iid) return statusManager()->QueryInterface(iid, out);
    return iid == INubixCmn_Object::iid ? shared_->QueryInterface(iid, out)
                                        : Object::QueryInterface(iid, out);
  }

  ComPtr<coVGPeer> application() { return ComPtr<coVGPeer>(this); }

  // What it is: ProgramIdentity.cpp.

  std::string name() const;
  std::string version() const;
  template <std::size_t place>
  int versionNumber() const;
  template <int number>
  int fixed() const {
    return number;
  }
  /// 1 for a version that is older than this, -1 for a newer one.
  int compareInterfaceVersion(int major, int minor) const;
  std::string path() const;
  std::string configPath() const;
  std::string setupPath() const;
  std::string customDataPath() const;
  std::string workspacePath() const;
  std::string helpFilePath() const;
  int uiLanguage() const;
  std::string uiLanguageName() const;
  /// Whatever the country.
  bool isUiLanguageAvailable(int number) const;
  /// Letters stand for the bytes that older programs wrote for them.
  std::string convertToUnicode(const std::string& text, int codePage) const;
  std::string convertFromUnicode(const std::string& text, int codePage) const;
  /// Of lengths that belong to no drawing.
  kvtUnit unit() const { return unit_.get(); }
  void setUnit(kvtUnit unit) { unit_.set(unit); }
  double convertUnits(double value, kvtUnit from, kvtUnit to) const;

  // Windows and drawings.

  bool isVisible() const;
  void show(bool on);
  void quit();
  ComPtr<coVGDocuments> documents() const;
  ComPtr<coVGWindows> windows() const;
  ComPtr<coVGDocument> activeDocument() const;
  ComPtr<coVGPage> activePage() const;
  ComPtr<coVGLayer> activeLayer() const;
  ComPtr<coVGWindow> activeWindow() const;
  ComPtr<coVGLayer> activeLayerTracker() const;
  ComPtr<coVGShape> activeShape() const;
  ComPtr<coVGShape> activeSelection() const;
  ComPtr<coVGShapeRange> activeSelectionRange() const;
  /// In the drawing that the user works in, or in none.
  ComPtr<coVGSnapPoint> createSnapPoint(double x, double y);
  ComPtr<coVGShapeRange> createShapeRange() { return makeCom<coVGShapeRange>(); }
  ComPtr<coVGDocument> createDocument();
  ComPtr<coVGDocument> createDocumentFromTemplate(const std::string& file, bool withGraphics);
  ComPtr<coVGDocument> openDocument(const std::string& file, int codePage);

  // Colours: ColourFactories.cpp.

  ComPtr<coVGColor> createCmykColor(int cyan, int magenta, int yellow, int black);
  ComPtr<coVGColor> createGreyColor(int level);
  ComPtr<coVGColor> createBlackOrWhite(bool isWhite);
  ComPtr<coVGColor> createRegistrationColor();
  /// Paths and sets of their parts that macros build: see curves/CurveFactories.cpp.
  ComPtr<coVGCurve> createCurve(ComPtr<coVGDocument> document);
  ComPtr<coVGNodeRange> createNodeRange();
  ComPtr<coVGSegmentRange> createSegmentRange();
  ComPtr<coVGColor> createFixedColor(int palette, int number, int tint);
  /// The numbers as scripts keep colours: the model, the palette, four components, two that wait.
  ComPtr<coVGColor> createScriptColor(int model, int palette, int first, int second, int third,
                                      int fourth, int, int);
  /// Options for saving, exporting and importing, and attributes of text.
  template <class Record>
  ComPtr<Record> createRecord() {
    return makeCom<Record>();
  }
  template <colour::Model model>
  ComPtr<coVGColor> createOf(int first, int second, int third);
  /// A text that is none gives no colour.
  ComPtr<coVGColor> createColor(const std::string& text);

  /// One black ink.
  ComPtr<coVGDuotone> createDuotone();
  ComPtr<coVGColorManager> colorManager() const;
  /// Of the drawing that the user works in; null without one.
  ComPtr<coVGTreeManager> treeManager() const;

  double unsetDouble() const;
  float unsetSingle() const;
  int unsetLong() const { return INT32_MIN; }

  /// The number of the tool's state; 0 without a drawing.
  int activeTool() const;
  void chooseTool(int number);
  void refresh();
  int startupMode() const;
  void setStartupMode(int mode);
  int storedSetting() const { return storedSetting_; }
  void setStoredSetting(int value) { storedSetting_ = value; }
  bool areEventsEnabled() const;
  void enableEvents(bool on);
  bool isOptimized() const;
  void optimize(bool on);
  bool areMacrosAvailable() const;
  ComPtr<IDispatch> scriptTools() const;
  ComPtr<IDispatch> gmpManager() const;
  ComPtr<coVGAppWindow> appWindow() const;
  ComPtr<coVGClipboard> clipboard() const;
  ComPtr<coVGFontList> fontList() const;
  ComPtr<coVGRecentFiles> recentFiles() const;
  ComPtr<coVGPageSizes> pageSizes() const;
  ComPtr<coVGPatternCanvases> patternCanvases() const;
  ComPtr<coVGPatternCanvas> createPatternCanvas();
  template <bool isEnhanced>
  ComPtr<coVGOutlineStyles> outlineStyles() const;
  ComPtr<coVGArrowHeads> arrowHeads() const;
  ComPtr<coVGPalettes> palettes() const;
  ComPtr<coVGAppStatus> appStatus() const;
  /// That to which new colours are added; null when it is not shown.
  ComPtr<coVGPalette> activePalette() const;
  /// Of so many dashes and gaps, in turn.
  ComPtr<coVGOutlineStyle> createOutlineStyle(int dashes, const VARIANT& lengths) const;
  ComPtr<coVGSymbolLibraries> symbolLibraries() const;
  ComPtr<coVGWorkspaces> workspaces() const;
  ComPtr<coVGWorkspace> activeWorkspace() const;
  /// The same object each time.
  ComPtr<coVGAddins> addins();
  ComPtr<coVGComponents> components() const;
  int adviseEvents(ComPtr<IDispatch> sink);
  void unadviseEvents(int cookie);
  bool addPluginCommand(const std::string& name, const std::string& caption,
                        const std::string& tip);
  bool removePluginCommand(const std::string& name);

 private:
  static std::vector<com::Row> identityRows();
  static std::vector<com::Row> colourRows();

  com::WEventSinkList events_;
  EventSinks sinks_;
  ComPtr<IDispatch> addins_;
  const ComPtr<INubixCmn_ObjectImpl> shared_ = makeCom<INubixCmn_ObjectImpl>(events_);
  com::Lent<kvtUnit> unit_{kvtUnit(1), com::Leaves::whatItHasSet};
  int storedSetting_ = 2;
};
