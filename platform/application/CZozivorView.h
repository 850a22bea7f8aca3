// The view of a drawing: shows its pages, and turns places on the screen into places of the
// drawing. The picture is drawn by threads of its own; the view shows what there is of it.
#pragma once

#include <memory>

#include "application/Desktop.h"
#include "application/LivePicture.h"
#include "application/WZoomManager.h"
#include "base/Event.h"
#include "document/CDrawingProfile.h"
#include "document/TimeLine.h"
#include "document/preferences/WPrefsView.h"
#include "windows/CView.h"

class CSnappingManager;
class CZozivorDoc;
namespace display {
class Canvas;
}  // namespace display
namespace surface {
class Surface;
}
namespace Tarmis {
class CTransientObjectMgr;
class CViewCrossHair;
}  // namespace Tarmis

class CZozivorView : public CView {
 public:
  CZozivorView();
  ~CZozivorView() override;

  CZozivorDoc* GetDocument() const;
  WZoomManager* ZoomMgr() { return &zoom_; }
  const WZoomManager& zoom() const { return zoom_; }

  /// How this view shows the drawing. New ones begin as the program's preferences say.
  WPrefsView& GetViewPrefs() { return preferences_; }
  const WPrefsView& GetViewPrefs() const { return preferences_; }

  /// What is shown above the drawing: handles, rubber bands, guides.
  Tarmis::CTransientObjectMgr& GetTransientObjectMgr() { return *transient_; }

  /// What lies behind the drawing.
  const Desktop& desktop() const { return desktop_; }

  /// Not seen while lines across the view stand for the pointer.
  void SetCursor(Cursor cursor);
  Tarmis::CViewCrossHair& GetCrossHair() { return *crossHair_; }

  /// Finds the place that the pointer means among all that it can snap to.
  CSnappingManager& GetSnappingMgr() { return *snapping_; }

  /// Which plane of the drawing's profile things are drawn on.
  EDrawingPlane activePlane() const { return activePlane_; }
  void setActivePlane(EDrawingPlane plane);
  /// That plane as the profile has it now, and its matrix, which maps flat distances onto the page.
  const CDrawingPlane& GetDrawingPlane() const { return plane_; }
  const Matrix& drawingPlane() const { return plane_.GetMatrix(); }

  /// Opens the menu for what lies at a place of the view.
  virtual void ShowContextMenu(PixelPoint /*at*/) {}
  /// Drags what lies at a place of the view out of it, until the user lets go.
  virtual void DragSelection(PixelPoint /*from*/) {}

  /// Keeps what the user works at in sight, if the preferences allow it. False when nothing moved.
  bool AutoPanToPoints(const Rect& area);

  /// The picture stays as it is while many changes are made. Pairs of the two nest.
  void SuspendRedraw() { ++suspensions_; }
  void ResumeRedraw();

  /// Shows the drawing as it is now, and draws everything anew.
  void RefreshView();
  /// Whether all that was asked for last is drawn.
  bool isPictureFinished() const { return picture_->isFinished(); }
  /// Waits until the picture is complete, and shows it.
  void finishPicture();

  void OnInitialUpdate() override;
  void OnUpdate(CView* sender, LPARAM hint) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnDraw(CDC& dc) override;

  void OnSize();
  void OnPaint();
  void OnPictureReady();
  void OnColoursChanged();

 private:
  void fitToWindow();
  void showDocument();
  void redraw();
  void followProfile();
  bool waitsForUser() const;
  /// Brings parts of the picture, in pixels of the screen, with what lies above it into the window.
  void show(surface::Surface& window, const std::vector<PixelRect>& parts);

  WZoomManager zoom_;
  WPrefsView preferences_;
  int suspensions_ = 0;
  Desktop desktop_;
  /// What the picture shows of the drawing: page, open containers and frames.
  std::tuple<document::NodeId, std::vector<document::NodeId>, document::ShownFrames> shownPlace_;
  LivePicture picture_;
  std::unique_ptr<Tarmis::CTransientObjectMgr> transient_;
  std::unique_ptr<display::Canvas> canvas_;
  EDrawingPlane activePlane_ = EDrawingPlane::flat;
  CDrawingPlane plane_;
  std::unique_ptr<CSnappingManager> snapping_;
  std::unique_ptr<Tarmis::CViewCrossHair> crossHair_;
  Subscription zoomChanged_;
  Subscription documentChanged_;
};
