// Takes what is dropped on a window.
#pragma once

#include <memory>

#include "windows/CWnd.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

/// `keys` are MK_ values and points those of the window. The answers are what a drop would do now:
/// one DROPEFFECT.
class COleDropTarget {
 public:
  COleDropTarget();
  virtual ~COleDropTarget();
  COleDropTarget(const COleDropTarget&) = delete;
  COleDropTarget& operator=(const COleDropTarget&) = delete;

  void Register(CWnd& window);

  /// False leaves a drag to the window itself: fields for text take words where they are dropped.
  virtual bool takes(const COleDataObject&) const { return true; }
  virtual unsigned OnDragEnter(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) {
    return OnDragOver(window, data, keys, at);
  }
  /// Comes as long as the pointer is in the window, also after refusals.
  virtual unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys,
                              PixelPoint at) = 0;
  virtual void OnDragLeave(CWnd&) {}
  /// False: nothing was taken.
  virtual bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) = 0;
  /// For targets that ask the user what he wants of all that is `allowed`. The answer is what has
  /// happened: a source removes what was moved.
  virtual unsigned OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect,
                            unsigned /*allowed*/, PixelPoint at) {
    return OnDrop(window, data, effect, at) ? effect : DROPEFFECT_NONE;
  }

 private:
  class Listener;
  std::unique_ptr<Listener> listener_;
};
