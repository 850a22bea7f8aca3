// A window of a drawing, and the part of the drawing that it shows.
#pragma once

#include "module/automation/Bound.h"
#include "module/automation/DrawingChoices.h"

class WVGView;
class coVGActiveView;
class coVGDocument;
class coVGPage;
class coVGPeer;
class coVGShape;
class coVGShapeRange;
class coVGWindows;

/// By its view, which may be gone when a macro comes back to it.
class ViewBound : public com::Object {
 public:
  void checkAlive() const override;
  com::Units units() const override;

  /// Only after checkAlive().
  WVGView& view() const;
  /// Null once it is closed.
  WVGView* find() const;

 protected:
  ViewBound(const com::Class& type, HWND view) : Object(type), view_(view) {}
  void command(UINT id) const;
  HWND handle() const { return view_; }

 private:
  HWND view_;
};

class coVGWindow : public ViewBound {
 public:
  explicit coVGWindow(HWND view) : ViewBound(type(), view) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGWindows> parent() const;
  ComPtr<coVGDocument> document() const;
  ComPtr<coVGPage> activePage() const;
  ComPtr<coVGActiveView> activeView() const;
  void activate();
  void close();
  bool isFullScreen() const;
  void setFullScreen(bool on);
  bool isActive() const;
  std::string caption() const;
  template <auto which>
  int side() const;
  template <auto which>
  void setSide(int value);
  kvtWindowState state() const;
  void setState(kvtWindowState state);
  /// It is never used again.
  int number() const { return int(handle().number()); }
  ComPtr<coVGWindow> previous() const;
  ComPtr<coVGWindow> next() const;
  int index() const;
  ComPtr<coVGWindow> newWindow();
  void refresh();
  void screenToDocument(int x, int y, com::X& inDrawingX, com::Y& inDrawingY) const;
  void documentToScreen(com::X x, com::Y y, int& onScreenX, int& onScreenY) const;
};

enum class kvtArrangeStyle : std::int32_t { oneAboveTheOther, sideBySide, cascaded };
constexpr com::Enumeration::Constant arrangeNames[] = {
    {"kvtTileHorizontally", 0}, {"kvtTileVertically", 1}, {"kvtCascade", 2}};
constexpr com::Enumeration arrangeEnumeration{"kvtArrangeStyle", arrangeNames};
constexpr const com::Enumeration* enumerationOf(kvtArrangeStyle) {
  return &arrangeEnumeration;
}

/// All that are open, or those of one drawing.
class coVGWindows : public com::Object {
 public:
  explicit coVGWindows(std::shared_ptr<BoundDrawing> drawing = {})
      : Object(type()), drawing_(std::move(drawing)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<IDispatch> parent() const;
  ComPtr<coVGWindow> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  void closeAll();
  void arrange(kvtArrangeStyle style);
  void refresh();
  /// Null when there is none.
  ComPtr<coVGWindow> find(const std::string& caption) const;

 private:
  std::shared_ptr<BoundDrawing> drawing_;
};

class coVGActiveView : public ViewBound {
 public:
  explicit coVGActiveView(HWND view) : ViewBound(type(), view) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGWindow> parent() const;
  int quality() const;
  void setQuality(int quality);
  com::X originX() const;
  com::Y originY() const;
  void setOriginX(com::X x);
  void setOriginY(com::Y y);
  double zoom() const;
  void setZoom(double percent);
  template <UINT id>
  void run() {
    command(id);
  }
  void fitArea(com::X left, com::Y top, com::X right, com::Y bottom);
  template <class Shapes>
  void fitShapes(ComPtr<Shapes> shapes);
  /// A zoom of 0 stays as it is.
  void setViewPoint(com::X x, com::Y y, double zoom);
  void zoomTwice();
  void zoomTwiceAt(com::X x, com::Y y);
};

ComPtr<coVGWindow> windowObject(WVGView& view);
