/*
 * Plays a sound file named after a registered event by starting the desktop's player detached, so
 * nothing here can stop it or learn when it ends. Registration and the switch are kept for the
 * whole program.
 */
#include "framework/Sounds.h"

#include <QProcess>
#include <algorithm>

#include "base/Folders.h"
#include "framework/SoundPlayer.h"

namespace {

// Silent until enableSounds(true) is called.
bool enabled = false;

std::vector<SoundEvent>& events() {
  static std::vector<SoundEvent> registered;
  return registered;
}

std::filesystem::path soundOf(const std::string& name) {
  // Where both files exist, the .oga is played.
  for (const char* ending : {".oga", ".wav"}) {
    if (const auto file = folders::find("sounds/" + name + ending); !file.empty()) return file;
  }
  return {};
}

}  // namespace

void enableSounds(bool on) {
  enabled = on;
}

void registerSound(const std::string& name, TextId caption) {
  events().push_back({name, caption});
}

const std::vector<SoundEvent>& registeredSoundEvents() {
  return events();
}

void playSoundOf(const std::string& name) {
  const bool isKnown = std::any_of(events().begin(), events().end(),
                                   [&name](const SoundEvent& event) { return event.name == name; });
  if (!enabled || !isKnown) return;
  const std::filesystem::path sound = soundOf(name);
  if (sound.empty()) return;
  // Searched for once, at the first sound that is to be heard; a player installed later is noticed
  // only after a restart.
  static const std::filesystem::path program = findSoundPlayer();
  if (program.empty()) return;
  QProcess::startDetached(QString::fromStdString(program), {QString::fromStdString(sound)});
}
