// A ruler along an edge of a drawing. It shows where the pointer and the selection are, and guides
// and the origin can be pulled out of it.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "module/controls/RulerPainting.h"
#include "surface/DeviceContext.h"
#include "windows/CWnd.h"

class RulerWnd : public CWnd {
 public:
  static constexpr int thickness = 20;

  enum class Part { horizontal, vertical, corner };
  /// What comes out of a ruler: a guide along it, with Alt one across it, with Shift the ruler
  /// itself. Out of the corner come the origin or both rulers.
  enum class Pulled { guide, crossGuide, ruler };

  /// What the user does with a ruler. Places are on the screen.
  class Owner {
   public:
    virtual ~Owner() = default;
    virtual void pull(Part part, Pulled what, PixelPoint place) = 0;
    virtual void drop(Part part, Pulled what, PixelPoint place) = 0;
    /// The button is up or Escape was pressed, whether or not anything was pulled.
    virtual void stopPulling() = 0;
    virtual void doubleClick(Part part, UINT keys) = 0;
    virtual void contextMenu(Part part, PixelPoint place) = 0;
  };

  RulerWnd(Part part, Owner& owner) : part_(part), owner_(owner) {}

  /// With `namesUnit` the name of the unit is written: in the corner, or at the end of a ruler.
  void setPlace(const RulerPlace& place, bool namesUnit);
  /// Marks a place of the window beside; none when the pointer is elsewhere.
  void track(std::optional<int> pixel);
  /// Marks where the selection lies.
  void setSelection(std::optional<std::pair<double, double>> pixels);
  /// Other windows lie over these parts.
  void setCovered(std::vector<CoveredPart> parts);

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnLButtonUp(WPARAM keys, LPARAM place);
  void OnCaptureChanged();
  void OnContextMenu(WPARAM window, LPARAM place);

 private:
  Pulled pulled(UINT keys) const;
  /// An area told along the ruler and across it.
  PixelRect area(int from, int to, int top, int bottom) const;

  Part part_;
  Owner& owner_;
  RulerPlace place_;
  bool namesUnit_ = false;
  std::optional<int> pointer_;
  std::optional<std::pair<double, double>> selection_;
  std::vector<CoveredPart> covered_;
  enum class Pull { none, pressed, running } pull_ = Pull::none;
  PixelPoint pressed_;
  bool movesRuler_ = false;
};
