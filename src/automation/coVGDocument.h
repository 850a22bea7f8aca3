// A drawing.
#pragma once

#include "module/automation/EventSinks.h"
#include "module/automation/ExportOptions.h"
#include "module/automation/coVGPage.h"

class coVGComponents;
class coVGDataFields;
class coVGDocuments;
class coVGGrid;
class coVGHatchLibraries;
class coVGInsetra;
class coVGPageSizes;
class coVGPrintSettings;
class coVGProperties;
class coVGRulers;
class coVGSelectionInformation;
class coVGSymbolLibrary;
class coVGTreeManager;
class coVGTreeNode;
class coVGView;
class coVGViews;
class coVGWindow;
class coVGWindows;

class coVGDocument : public DocumentBound {
 public:
  explicit coVGDocument(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();
  bool isOfWhole() const override { return true; }
  com::WEventSinkList* events() override { return &drawing()->events; }
  HRESULT QueryInterface(const IID& iid, void** out) override {
    return iid == INubixCmn_Object::iid ? drawing()->shared->QueryInterface(iid, out)
                                        : Object::QueryInterface(iid, out);
  }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGDocuments> parent() const;

  // Its file.

  std::string title() const;
  void setTitle(const std::string& title);
  std::string filePath() const;
  std::string fileName() const;
  std::string fullFileName() const;
  bool isModified() const;
  void setModified(bool on);
  void save();
  void saveAs(const std::string& file, ComPtr<StructSaveAsOptions> options);
  void exportAs(const std::string& file, kvtFilter filter, kvtExportRange range,
                ComPtr<StructExportOptions> options, ComPtr<StructPaletteOptions> palette);
  /// Null when the user has been asked for the name, and has exported the drawing himself.
  ComPtr<coVGExportFilter> exportEx(const std::string& file, kvtFilter filter, kvtExportRange range,
                                    ComPtr<StructExportOptions> options,
                                    ComPtr<StructPaletteOptions> palette);
  ComPtr<coVGExportFilter> exportBitmap(const std::string& file, kvtFilter filter,
                                        kvtExportRange range, kvtImageType type, int width,
                                        int height, int resolutionX, int resolutionY,
                                        kvtAntiAliasingType antiAliasing, bool isTransparent,
                                        bool dithers, bool usesProfile, bool keepsLayers,
                                        kvtCompressionType compression,
                                        ComPtr<StructPaletteOptions> palette);
  /// Where it is saved next.
  void setFullFileName(const std::string& path);
  /// Shows what is new in the files that pictures follow.
  void updateBitmapLinks();
  void print();
  /// The user is asked about unsaved changes; `Modified = False` before it gives them up.
  void close();
  bool revert();
  void loadStyles(const std::string& file);
  void saveStyles(const std::string& file);
  /// New drawings begin with them.
  void saveStylesAsDefault();
  template <auto part>
  std::string summary() const;
  template <auto part>
  void setSummary(const std::string& text);

  // What is in it.

  /// The same object each time.
  ComPtr<coVGPages> pages() const;
  ComPtr<coVGComponents> components() const;
  /// That of the first component that has one for each drawing.
  ComPtr<IDispatch> componentObject() const;
  ComPtr<coVGPage> activePage() const;
  ComPtr<coVGPage> masterPage() const;
  ComPtr<coVGLayer> activeLayer() const;
  /// The first of the new ones; null when none was wanted.
  ComPtr<coVGPage> addPages(int count);
  ComPtr<coVGPage> addPagesOfSize(int count, com::Width width, com::Height height);
  ComPtr<coVGPage> insertPages(int count, bool isBefore, int page);
  ComPtr<coVGPage> insertPagesOfSize(int count, bool isBefore, int page, com::Width width,
                                     com::Height height);
  ComPtr<coVGShape> selection() const;
  ComPtr<coVGSelectionInformation> selectionInfo() const;
  ComPtr<coVGSymbolLibrary> symbolLibrary() const;
  /// The innermost one that is open for editing; null when none is.
  ComPtr<coVGInsetra> activeInsetra() const;
  ComPtr<coVGShapeRange> selectionRange() const;
  ComPtr<coVGShape> firstSelected() const;
  ComPtr<coVGShapes> selectableShapes() const;
  /// By their names or numbers on the active page, or themselves.
  void createSelection(const com::Rest& list);
  void addToSelection(const com::Rest& list);
  void removeFromSelection(const com::Rest& list);
  /// Paths that belong to no object yet.
  ComPtr<coVGCurve> createCurve();
  ComPtr<coVGCurve> createCurveFromArray(const VARIANT& elements, int count);
  ComPtr<coVGDataFields> dataFields() const;
  ComPtr<coVGProperties> properties() const;
  ComPtr<coVGGrid> grid() const;
  ComPtr<coVGRulers> rulers() const;
  ComPtr<coVGPrintSettings> printSettings() const;
  ComPtr<coVGViews> views() const;
  /// Of their own, for shapes that get them later. What they are to begin with has no say.
  ComPtr<coVGFill> createFill(const std::optional<VARIANT>&) const;
  ComPtr<coVGOutline> createOutline(const std::optional<VARIANT>&) const;
  ComPtr<coVGHatchLibraries> hatchLibraries() const;
  /// Of its own module among its macros.
  std::string moduleName() const;
  void setModuleName(const std::string& name);
  /// Of what its window shows then. A zoom of 0 stays as it is, and is not saved; nor is the page
  /// when none is told.
  ComPtr<coVGView> createView(const std::string& name, com::X x, com::Y y, int zoom,
                              ComPtr<coVGPage> page);
  ComPtr<coVGPageSizes> pageSizes() const;
  void clearSelection();
  bool editsAllLayers() const;
  void editAllLayers(bool on);

  // Its object tree: TreeNodes.cpp.

  ComPtr<coVGTreeNode> treeRoot() const;
  ComPtr<coVGTreeManager> treeManager() const;
  /// Every change is a step of the history by itself. What is left to do is to select the shapes.
  ComPtr<coVGShape> logShape(ComPtr<coVGShape> shape);
  ComPtr<coVGShapeRange> logShapes(ComPtr<coVGShapeRange> range);

  // Its windows.

  ComPtr<coVGWindows> windows() const;
  ComPtr<coVGWindow> activeWindow() const;
  void activate();
  bool isActive() const;
  int index() const;

  int adviseEvents(ComPtr<IDispatch> sink);
  void unadviseEvents(int cookie);

  // How macros measure in it.

  kvtReferencePoint referencePoint() const;
  void setReferencePoint(kvtReferencePoint point);
  template <auto value>
  auto setting() const {
    return drawing()->settings.get().*value;
  }
  template <auto value>
  void setSetting(std::remove_cvref_t<decltype(std::declval<AutomationSettings&>().*value)> to) {
    AutomationSettings changed = drawing()->settings.get();
    changed.*value = to;
    drawing()->settings.set(changed);
  }
  void setLengthPrecision(int precision);
  com::Width originX() const;
  com::Height originY() const;
  void setOriginX(com::Width x);
  void setOriginY(com::Height y);
  int resolutionX() const;
  int resolutionY() const;
  void setResolution(int dots);
  void setResolutionX(int dots);
  void setResolutionY(int dots);
  double worldScale() const;
  void setWorldScale(double scale);
  double fromUnits(double value, int unit) const;
  double toUnits(double value, int unit) const;
  void saveSettings(const std::string& tag);
  void restoreSettings(const std::optional<std::string>& tag);
  void resetSettings();

  // Its history.

  void undo(int levels);
  void redo(int levels);
  void repeat();
  void startGroup(const std::optional<std::string>& name);
  void endGroup();

  // 0 for an answer, 1 for Escape, 2 when the time is over: places stay as they were then.

  int getUserClick(VARIANT& x, VARIANT& y, int& shift, int timeOut, bool snap,
                   std::optional<int> cursor);
  int getUserArea(VARIANT& x1, VARIANT& y1, VARIANT& x2, VARIANT& y2, int& shift, int timeOut,
                  bool snap, std::optional<int> cursor);

 private:
  static std::vector<com::Row> fileRows();
  static std::vector<com::Row> treeRows();
  ComPtr<coVGPage> insert(int count, bool isBefore, int page, std::int32_t width,
                          std::int32_t height);

  EventSinks sinks_;
};

/// The one object of a drawing.
ComPtr<coVGDocument> documentObject(WVGDoc& document);
