// The user takes a colour out of a bitmap in the drawing.
#pragma once

#include <functional>

#include "colour/Colour.h"
#include "document/WNodeHandle.h"

struct ColourPicking {
  WNodeHandle bitmap;
  /// What lies under the pointer.
  std::function<void(const colour::Colour&)> follow{};
  /// The colour that came last is taken, or the user wants none.
  std::function<void(bool isTaken)> ended{};
};

/// Until the user clicks, presses Escape or chooses another command.
void StartColourPicking(ColourPicking picking);
/// As if he wanted none.
void StopColourPicking();
bool IsPickingColour();

/// Makes the state known. Once, before any view is made.
void InitializeColourPicking();
