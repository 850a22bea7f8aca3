// How tools and commands reach the state machine of the view that the user works in.
#pragma once

#include "base/Result.h"
#include "document/UnderWay.h"
#include "tools/base/StateRegistry.h"

class IDrawStateMachine {
 public:
  virtual ~IDrawStateMachine() = default;

  /// Hands a message to the state on top, then to the listeners. SM_END also takes that state away,
  /// unless it is the last one.
  virtual void DispatchMessage(UINT message, WPARAM wParam, LPARAM lParam) = 0;

  /// Puts a state on top of the others and sends it a message. One that is there already is ended
  /// first, with all that it has called. Nobody gets the message when that fails. The drawing ends
  /// it when its ground goes; what it does itself doesn't count.
  virtual Result CallState(const GUID& state, document::Ground ground, UINT message, WPARAM wParam,
                           LPARAM lParam) = 0;
  /// Ends a state, with all that it has called, and sends a message to the one below. Nothing
  /// happens where it isn't running.
  virtual void GotoPreviousState(const GUID& from, UINT message, WPARAM wParam, LPARAM lParam) = 0;
  /// Ends all states and begins anew with this one.
  virtual Result GotoState(const GUID& state, UINT message, WPARAM wParam, LPARAM lParam) = 0;
  /// Chooses the tool again that was used before the one in use, as its button would.
  virtual Result ActivateBaseState() = 0;

  /// 0 is the top; null beyond the bottom.
  virtual IDrawState* GetStateAt(int depth) const = 0;
  /// The place of the top state counted from the bottom; -1 when there is none.
  virtual int GetDepth() const = 0;
  /// The tool of the toolbox that is in use.
  virtual IDrawState* GetBaseState() = 0;
  virtual CStatePool& pool() = 0;

  /// A listener sees every message after the state on top.
  virtual Result RegisterState(const GUID& state) = 0;
  virtual Result UnregisterState(const GUID& state) = 0;
};

void SMSetActiveStateMachine(IDrawStateMachine* machine);
/// Null when no drawing is open.
IDrawStateMachine* SMGetActiveStateMachine();

// The same on the active machine; without one nothing happens.
void SMDispatchMessage(UINT message, WPARAM wParam = {}, LPARAM lParam = {});
Result SMCallState(const GUID& state, document::Ground ground, UINT message = SM_START,
                   WPARAM wParam = {}, LPARAM lParam = {});
Result SMStartAtState(const GUID& state, UINT message = SM_START, WPARAM wParam = {},
                      LPARAM lParam = {});

/// The number of the state on top, or of the one below it; 0 when there is none.
int SMGetCurrentStateID(const IDrawStateMachine* machine, int depth = 0);
int SMGetBaseStateID(IDrawStateMachine* machine);
/// That of the active machine's top state; null while nothing is being dragged.
const SelectionPreview* SMGetPreview();
const document::Recipe* SMGetShapePreview();
