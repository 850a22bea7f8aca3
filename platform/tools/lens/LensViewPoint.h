// The place that a lens shows, marked in the drawing: the user drags or nudges it.
#pragma once

#include <functional>

#include "base/Geometry.h"

struct LensViewPointEditing {
  Point place;
  /// After each change.
  std::function<void(Point)> moved{};
  /// The button was let go: the lens can be shown.
  std::function<void()> dropped{};
  /// The user went on to something else.
  std::function<void()> ended{};
};

/// Shows the mark in the active view until the user clicks beside it or selects another object.
void EnterLensViewPointEditing(LensViewPointEditing editing);
void LeaveLensViewPointEditing();
bool IsEditingLensViewPoint();
/// What was typed elsewhere.
void MoveLensViewPoint(Point place);

/// Makes the states known. Once, at the start of the program.
void InitializeLensViewPoint();
