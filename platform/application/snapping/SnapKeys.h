// While one of certain keys is held, the pointer snaps to one kind of place alone, and from farther
// away, or to nothing at all. Which keys these are the user can change, as for other commands; on a
// bar the commands are switches.
#pragma once

#include <optional>

#include "document/snapping/SnapPoint.h"
#include "windows/Message.h"

struct SnapKey {
  /// From cmd::firstSnapKey to lastSnapKey.
  UINT command;
  /// None: the pointer stays where it is.
  std::optional<document::SnapKind> kind;
};

/// Null when none is held or switched on, or several are.
const SnapKey* heldSnapKey();

/// What a button does, until it is pressed again or another one is.
void switchSnapKey(UINT command);
bool isSnapKeyOn(UINT command);
/// As when the program starts.
void switchSnapKeysOff();
