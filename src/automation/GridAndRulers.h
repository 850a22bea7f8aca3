// The grid and the rulers of a drawing.
#pragma once

#include "base/Units.h"
#include "module/automation/coVGPeer.h"

/// 0 for one that macros have no number for.
kvtUnit unitNumberOf(Unit unit);
// Millimetres for a number that is not in the table, so callers that must refuse such a number
// have to check it first.
Unit unitOf(kvtUnit unit);

// Holds no settings of its own: each getter reads the preferences of the drawing anew, so several
// of these objects for one drawing agree.
class coVGGrid : public DocumentBound {
 public:
  explicit coVGGrid(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGDocument> parent() const { return documentObject(document()); }
  bool isVisible() const;
  void setVisible(bool on);
  /// 0 dots, 1 lines.
  kvtGridType look() const;
  void setLook(kvtGridType look);
  bool snaps() const;
  void snap(bool on);
  /// Lines for each unit of the rulers.
  void setFrequency(double across, double up);
  // The reciprocal of the frequency across, so setFrequency() changes it too.
  double spacingX() const;
  void setSpacingX(double spacing);
  double spacingY() const;
  // Fails unless the spacing is finite and above 0.
  void setSpacingY(double spacing);
};

// The two units are independent for macros, though they are set in one step.
class coVGRulers : public DocumentBound {
 public:
  explicit coVGRulers(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGDocument> parent() const { return documentObject(document()); }
  kvtUnit across() const;
  // A number that stands for no unit, or 0, changes nothing.
  void setAcross(kvtUnit unit);
  kvtUnit up() const;
  void setUp(kvtUnit unit);
};
