// Several steps back or forth at once.
#pragma once

/// Undoes so many steps, or redoes them where the number is negative, each as its command does it.
void GoInHistory(int steps);
