// The dots of a pattern, enlarged, to be set and cleared with the mouse or the keys.
#pragma once

#include <functional>

#include "fills/Pattern.h"
#include "windows/CWnd.h"

namespace panels {

class DotEditor : public CWnd {
 public:
  /// It changes the dots, which outlive it.
  explicit DotEditor(fills::DotPattern::Dots& dots) : dots_(dots) {}

  std::function<void()> onChange;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  /// Of one dot, in pixels.
  double side() const;
  PixelPoint dotAt(PixelPoint point) const;
  bool has(PixelPoint dot) const;
  void set(PixelPoint dot, bool on);
  void OnPaint();
  LRESULT OnLButtonDown(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnKeyDown(WPARAM key);

  fills::DotPattern::Dots& dots_;
  /// The one that the keys work on.
  PixelPoint current_;
  /// What a drag does to the dots that it passes.
  bool sets_ = true;
};

}  // namespace panels
