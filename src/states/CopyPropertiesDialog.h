// What is to be taken over from the object that the user clicks next.
#pragma once

/// The parts are those of IDrawCopyStyleData. False when the user wants none.
bool ShowCopyPropertiesDialog(bool hasText, int& parts);
