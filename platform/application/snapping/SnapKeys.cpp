/*
 * Finds out which single kind of snapping the user has asked for, by holding a key or by a button.
 * The key of a command is looked up through the framework at each call, while the button's choice
 * lives in switchedOn, one for the whole program. A held key goes before the button.
 */
#include "application/snapping/SnapKeys.h"

#include <algorithm>

#include "framework/Commands.h"
#include "names/commands.h"
#include "windows/Keys.h"

namespace {

using document::SnapKind;

constexpr SnapKey keys[] = {
    {cmd::snapToNodesOnly, SnapKind::node},
    {cmd::snapToIntersectionsOnly, SnapKind::crossing},
    {cmd::snapToMidpointsOnly, SnapKind::midpoint},
    {cmd::snapToQuadrantsOnly, SnapKind::quadrant},
    {cmd::snapToTangentsOnly, SnapKind::tangent},
    {cmd::snapToEdgesOnly, SnapKind::edge},
    {cmd::snapToCentresOnly, SnapKind::centre},
    {cmd::snapToPerpendicularsOnly, SnapKind::perpendicular},
    {cmd::snapToTextLinesOnly, SnapKind::baseline},
    {cmd::snapToGridOnly, SnapKind::grid},
    {cmd::stayAtPointer, std::nullopt},
};

/// By a button; 0 for none.
UINT switchedOn = 0;

bool isHeld(const SnapKey& key) {
  const framework::Command* const command = framework::Commands::all().find(key.command);
  const auto pressed =
      command ? framework::acceleratorOf(command->keys, key.command) : std::nullopt;
  return pressed && isKeyDown(pressed->key);
}

}  // namespace

const SnapKey* heldSnapKey() {
  const SnapKey* held = nullptr;
  for (const SnapKey& each : keys) {
    if (!isHeld(each)) continue;
    // Two held keys cancel each other, and a button that is switched on does not step in.
    if (held) return nullptr;
    held = &each;
  }
  if (held || switchedOn == 0) return held;
  return std::ranges::find(keys, switchedOn, &SnapKey::command);
}

// The command must be one of those in keys, since the row found is read at once.
void switchSnapKey(UINT command) {
  // The key itself works as long as it is held.
  if (isHeld(*std::ranges::find(keys, command, &SnapKey::command))) return;
  switchedOn = switchedOn == command ? 0 : command;
}

bool isSnapKeyOn(UINT command) {
  return switchedOn == command;
}

void switchSnapKeysOff() {
  switchedOn = 0;
}
