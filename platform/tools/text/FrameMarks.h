// The frames of the text that is being edited: their outlines, the handles through which text flows
// on into other frames, and lines from each frame to the next.
#pragma once

#include "application/transient/TransientObject.h"
#include "base/Event.h"
#include "document/WNodeHandle.h"

class CZozivorView;

namespace tools {

class FrameMarks : public Tarmis::CBaseTransientObject {
 public:
  /// Any frame of the text.
  FrameMarks(CZozivorView& view, WNodeHandle text);
  ~FrameMarks() override;

  /// The frame whose handle lies at a place of the view; none beside the handles.
  WNodeHandle handleAt(PixelPoint at) const;

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  /// The frames on the page that have an outline.
  std::vector<WNodeHandle> framed() const;

  CZozivorView& view_;
  WNodeHandle text_;
  Subscription changed_;
};

}  // namespace tools
