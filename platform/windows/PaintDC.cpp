/*
 * Finds the canvas behind a window and builds a context on its picture, clipped to the whole of
 * it; without a canvas the context is an empty one. For painting, the canvas is looked up once and
 * handed to the private constructor, which needs it twice: for the picture and for the invalid
 * part that narrows the clip.
 */
#include "windows/PaintDC.h"

#include "windows/native/Canvas.h"

namespace {

native::Canvas* canvasOf(CWnd& window) {
  return dynamic_cast<native::Canvas*>(window.nativeWindow());
}

CDC contextOf(native::Canvas* canvas) {
  if (!canvas) return {};
  const PixelSize size = canvas->picture().size();
  return {canvas->picture(), {0, 0, size.width, size.height}};
}

}  // namespace

CClientDC::CClientDC(CWnd& window) : CDC(contextOf(canvasOf(window))) {}

CPaintDC::CPaintDC(CWnd& window) : CPaintDC(canvasOf(window)) {}

CPaintDC::CPaintDC(native::Canvas* canvas) : CDC(contextOf(canvas)) {
  if (!canvas) return;
  invalid_ = canvas->takeInvalid();
  IntersectClipRect(invalid_);
}
