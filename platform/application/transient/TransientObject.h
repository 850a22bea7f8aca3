// Something that a view shows above its drawing for a while.
#pragma once

#include "application/transient/DrawingSurface.h"

namespace Tarmis {

class ITransientObject {
 public:
  virtual ~ITransientObject() = default;
  virtual void Draw(IDrawingSurface& surface) = 0;

  /// Whether it looks different from when it was last drawn.
  virtual bool IsDirty() const = 0;
  /// Draws only what has come since then, if nothing else has changed; false otherwise.
  virtual bool DrawAdditions(IDrawingSurface&) { return false; }
  virtual void ResetDirtyFlag() = 0;
};

/// Keeps the dirty flag: derived objects call changed() when they will look different.
class CBaseTransientObject : public ITransientObject {
 public:
  bool IsDirty() const override { return dirty_; }
  void ResetDirtyFlag() override { dirty_ = false; }

 protected:
  void changed() { dirty_ = true; }

 private:
  bool dirty_ = true;
};

}  // namespace Tarmis
