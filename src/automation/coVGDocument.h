// A drawing.
#pragma once

#include "module/automation/coVGLayer.h"

class coVGDocuments;
class coVGLayers;
class coVGPages;

class coVGPage : public NodeBound {
 public:
  coVGPage(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : NodeBound(type(), std::move(drawing), node) {}
  static const com::Class& type();

  std::string name() const { return node().GetName(); }
  ComPtr<coVGPages> parent() const;
  ComPtr<coVGLayers> layers();
};

class coVGDocument : public DocumentBound {
 public:
  explicit coVGDocument(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();
  com::WEventSinkList* events() override { return &drawing()->events; }

  std::string title() const;
  std::string fullFileName() const;
  bool isModified() const;
  int unit() const { return drawing()->unit; }
  void setUnit(int unit) { drawing()->unit = unit; }
  ComPtr<coVGDocuments> parent() const;
  /// The same object each time.
  ComPtr<coVGPages> pages() const;
  ComPtr<coVGPage> activePage() const;
  ComPtr<coVGLayer> activeLayer() const;
  void undo(int levels);
  void redo(int levels);
  void startGroup(const std::string& name);
  void endGroup();
  /// 0 for an answer, 1 for Escape, 2 when the time is over.
  int getUserClick(double& x, double& y, int& shift, int timeOut, bool snap, int cursor);
  int getUserArea(double& x1, double& y1, double& x2, double& y2, int& shift, int timeOut,
                  bool snap, int cursor);
};

/// The one object of a drawing.
ComPtr<coVGDocument> documentObject(WVGDoc& document);
