// Moves the point around which the selected objects turn: state 24. The pick tool lends it a press on
// that point.
#pragma once

void InitializeMoveCentre();
