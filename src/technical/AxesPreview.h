// Shows a cube as a drawing profile shows it.
#pragma once

#include "document/CDrawingProfile.h"
#include "windows/CWnd.h"

class CDC;

void drawCube(CDC& dc, const PixelRect& room, const DrawingProfileParams& profile);

class AxesPreview : public CWnd {
 public:
  /// The profile outlives it.
  explicit AxesPreview(const DrawingProfileParams& profile) : profile_(profile) {}

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnPaint();

  const DrawingProfileParams& profile_;
};
