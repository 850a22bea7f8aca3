// An arcball that keeps a direction in space and shows it by a solid. A button brings the solid
// back to its first place; with another one the direction can be typed as three numbers.
#pragma once

#include <array>

#include "windows/controls/CButton.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"
#include "windows/controls/arcball/CArcball.h"

/// The direction is another one: after a drag, a typed number, a reset or SetRotation.
constexpr int ARCBALL_ROTATIONCHANGED = 0x46E;

class CArcballRTN : public CArcball {
 public:
  /// Takes over a "Canvas" of a dialog.
  bool Attach(CWnd& dialog, int id, bool hasNumbers = false);

  void ResetRotation();
  void SetRotation(const WQuaternion& rotation);
  const WQuaternion& GetRotation() const { return rotation_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnBeginDrag(const WVector3D& from) override;
  void OnDragRotate(const WQuaternion& rotation) override;
  void OnEndDrag(const WVector3D& to, const WQuaternion& rotation) override;
  void DrawContents(CDC& dc, const W3DView& view) override;
  void OnPaint() override;
  bool isBallShown() const override { return !isPanelOpen_; }

 private:
  void OnToggle();
  void OnNumericChange();
  void layout();
  void showNumbers();

  WQuaternion rotation_;
  WQuaternion atStart_;
  /// Of the numbers: those of the direction, in hundredths.
  std::array<double, 3> shown_{};
  bool isPanelOpen_ = false;

  CButton reset_;
  CButton toggle_;
  CStatic title_;
  std::array<CStatic, 3> captions_;
  std::array<WNumbox, 3> numbers_;
};
