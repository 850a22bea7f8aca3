// Where the user works now: a dialog that is told no parent belongs there.
#pragma once

class QWidget;

namespace native {

/// An open dialog, or else a window with commands of its own. Null when neither is active.
QWidget* windowInUse();

/// A property of windows whose keys start no commands, though they belong to one that has some.
constexpr const char* hasOwnKeys = "hasOwnKeys";

}  // namespace native
