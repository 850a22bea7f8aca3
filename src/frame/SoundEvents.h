// What can have a sound in this program.
#pragma once

#include "windows/Message.h"

/// Nothing is registered while the user wants no sounds.
void RegisterSoundEvents();
/// Most commands have none.
void playSoundOfCommand(UINT command);
