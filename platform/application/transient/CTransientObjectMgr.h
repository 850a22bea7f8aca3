// Keeps the feedback of a view and shows its changes without touching the picture of the drawing.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "application/transient/TransientObject.h"
#include "surface/Changes.h"

class WZoomManager;
namespace display {
class Canvas;
}

namespace Tarmis {

/// Posted to a view by feedback that may change many times in a row: it is shown once, afterwards.
constexpr unsigned WM_UPDATE_FEEDBACK = 0x80F7;

class Marks;

class CTransientObjectMgr {
 public:
  /// `repaint` brings parts of the view, in pixels of the screen, onto it.
  CTransientObjectMgr(const WZoomManager& zoom,
                      std::function<void(const std::vector<PixelRect>&)> repaint);
  ~CTransientObjectMgr();

  /// Objects are not owned. They are seen from the next UpdateObjects on.
  void AddObject(ITransientObject& object);
  void RemoveObject(ITransientObject& object);
  bool HasObject(const ITransientObject& object) const;

  /// Shows what has changed.
  void UpdateObjects();
  /// Hide and show nest: only the outermost pair does something.
  void HideObjects();
  void ShowObjects();

  /// After the view shows another part of the drawing.
  void zoomChanged();
  bool touches(const PixelRect& part) const;
  void paint(display::Canvas& canvas) const;

 private:
  struct Entry {
    ITransientObject* object;
    std::unique_ptr<Marks> marks;
  };

  void draw(Entry& entry) const;
  /// Repaints what all objects touch.
  void repaintAll();

  const WZoomManager& zoom_;
  std::function<void(const std::vector<PixelRect>&)> repaint_;
  std::vector<Entry> entries_;
  int hidden_ = 0;
};

}  // namespace Tarmis
