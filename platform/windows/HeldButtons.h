// What the pointer does just now.
#pragma once

/// Whether a button of the mouse is held down: a press may still become a drag.
bool isButtonHeld();
