// Answers to WM_MOUSEACTIVATE, which a window that paints itself gets when a click gives it the
// focus. wParam tells whether the user comes from a field of a bar or from another program.
#pragma once

constexpr int MA_ACTIVATE = 1;
/// The window gets neither the press nor the release.
constexpr int MA_ACTIVATEANDEAT = 2;
