/*
 * Lets go of the mouse once the members have begun their pause and rest, since they are
 * constructed before the body runs. The destructor ends those two, but does not capture the mouse
 * again.
 */
#include "windows/UsersTurn.h"

#include "windows/CWnd.h"

UsersTurn::UsersTurn() {
  CWnd::ReleaseCapture();
}
