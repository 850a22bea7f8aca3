// A ball that the user turns by dragging it. The dialog draws it as a "Canvas" and takes it over:
//
//   ball_.SubclassDlgItem(dialogs::Light::direction, *this);
//
// With Ctrl the ball turns along its principal circles, in steps of fifteen degrees.
#pragma once

#include "surface/DeviceContext.h"
#include "windows/CWnd.h"
#include "windows/controls/arcball/WQuaternion.h"

// What the dialog is told.
constexpr int ARN_DRAG = 0x200;
constexpr int ARN_BEGINDRAG = 0x201;
constexpr int ARN_ENDDRAG = 0x202;

/// Where points of the ball lie in its window.
struct W3DView {
  PixelPoint centre;
  int radius = 1;

  static W3DView in(const PixelRect& client);
  PixelPoint toPixel(const WVector3D& point) const;
  /// Beside the ball: the nearest point of its rim.
  WVector3D toSphere(PixelPoint pixel) const;
};

class CArcball : public CWnd {
 protected:
  const MessageMap& GetMessageMap() const override;

  virtual COLORREF GetArcColor() const;
  /// Not while something else is shown in its place.
  virtual bool isBallShown() const { return true; }
  virtual void OnBeginDrag(const WVector3D& /*from*/) {}
  /// The rotation since the drag began.
  virtual void OnDragRotate(const WQuaternion& /*rotation*/) {}
  virtual void OnEndDrag(const WVector3D& /*to*/, const WQuaternion& /*rotation*/) {}
  /// What the ball shows.
  virtual void DrawContents(CDC& /*dc*/, const W3DView& /*view*/) {}
  virtual void OnPaint();

  void NotifyParent(int code);
  bool isDragging() const { return isDragging_; }

 private:
  void OnPress(WPARAM keys, LPARAM at);
  void OnMove(WPARAM keys, LPARAM at);
  /// Ctrl counts at once, not only when the mouse moves on.
  template <UINT held>
  void OnKey(WPARAM key, LPARAM repeats);
  void OnRelease(WPARAM keys, LPARAM at);
  void OnCaptureChanged();

  void updateDrag(bool isConstrained, PixelPoint at);
  void drawArc(CDC& dc, const W3DView& view) const;
  void drawConstraintCircle(CDC& dc, const W3DView& view) const;

  bool isDragging_ = false;
  /// The drag began with Ctrl, at one of the principal directions.
  bool isConstrained_ = false;
  int mode_ = 0;
  int axis_ = 0;
  WVector3D start_;
  WVector3D current_;
  WQuaternion rotation_;
};
