#include "tools/base/StateMachine.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "names/texts/tools.h"

namespace {

IDrawStateMachine* active = nullptr;

Result withoutDrawing() {
  return Result::failure(texts::toolsNoDrawing);
}

}  // namespace

void IDrawState::goBack(UINT message, WPARAM wParam, LPARAM lParam) {
  machine_->GotoPreviousState(GetStateID(), message, wParam, lParam);
}

void SMSetActiveStateMachine(IDrawStateMachine* machine) {
  // What the tool of another view has said is not true of this one.
  if (machine != active) StatusClearAll();
  active = machine;
}

IDrawStateMachine* SMGetActiveStateMachine() {
  return active;
}

void SMDispatchMessage(UINT message, WPARAM wParam, LPARAM lParam) {
  if (active) active->DispatchMessage(message, wParam, lParam);
}

Result SMCallState(const GUID& state, document::Ground ground, UINT message, WPARAM wParam,
                   LPARAM lParam) {
  if (!active) return withoutDrawing();
  // What the tool below has asked for has to wait.
  StatusSetCategoryText({}, StatusPane::prompt);
  return active->CallState(state, ground, message, wParam, lParam);
}

Result SMStartAtState(const GUID& state, UINT message, WPARAM wParam, LPARAM lParam) {
  return active ? active->GotoState(state, message, wParam, lParam) : withoutDrawing();
}

int SMGetCurrentStateID(const IDrawStateMachine* machine, int depth) {
  const IDrawState* state = machine ? machine->GetStateAt(depth) : nullptr;
  return state ? state->GetStateNumber() : 0;
}

int SMGetBaseStateID(IDrawStateMachine* machine) {
  const IDrawState* state = machine ? machine->GetBaseState() : nullptr;
  return state ? state->GetStateNumber() : 0;
}

const SelectionPreview* SMGetPreview() {
  const IDrawState* state = active ? active->GetStateAt(0) : nullptr;
  return state ? state->GetPreview() : nullptr;
}

const document::Recipe* SMGetShapePreview() {
  const IDrawState* state = active ? active->GetStateAt(0) : nullptr;
  return state ? state->GetShapePreview() : nullptr;
}
