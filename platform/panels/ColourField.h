// All colours of one hue to point at, with a strip of the hues beside them.
#pragma once

#include <functional>

#include "colour/Colour.h"
#include "windows/CWnd.h"

namespace panels {

class ColourField : public CWnd {
 public:
  /// With a colour by hue, saturation and brightness. It comes once more when the mouse is let go.
  std::function<void(const colour::Colour&)> onChange;
  bool isDragging() const { return isDragging_; }

  void show(const colour::Colour& colour);

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  PixelRect square() const;
  PixelRect strip() const;
  void OnPaint();
  LRESULT OnLButtonDown(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  void OnLButtonUp();
  LRESULT OnKeyDown(WPARAM key);
  void change(int hue, int saturation, int brightness);

  colour::Colour hsb_{colour::Model::hsb, {}};
  bool movesHue_ = false;
  bool isDragging_ = false;
  /// While it tells of a change, which comes back rounded: grey has lost its hue by then.
  bool isTelling_ = false;
};

}  // namespace panels
