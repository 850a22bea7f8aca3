// Sounds for what happens in the program. A sound is a file <event>.wav or <event>.oga in the
// folder "sounds" of the user's own data or of the program; an event without one is silent.
#pragma once

#include "base/TextId.h"

#include <string>
#include <vector>

struct SoundEvent {
  std::string name;
  /// For those who choose sounds.
  TextId caption;
};

void enableSounds(bool on);
void registerSound(const std::string& name, TextId caption);
const std::vector<SoundEvent>& registeredSoundEvents();

/// Does not wait for the end of the sound. Nothing happens while sounds are off or for an event
/// that nobody has registered.
void playSoundOf(const std::string& name);
