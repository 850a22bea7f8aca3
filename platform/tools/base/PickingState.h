// The user's next click is for one command alone.
#pragma once

/// A state that is one of these too waits for it, and ends when another one does.
class IDrawPickingState {
 protected:
  ~IDrawPickingState() = default;
};
