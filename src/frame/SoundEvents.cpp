/*
 * Registers the named sound events when the user wants sounds, and maps commands to these names so
 * that carrying out a command can play its sound.
 */
#include "module/frame/SoundEvents.h"

#include "framework/Sounds.h"
#include "module/app/WVGApp.h"
#include "names/commands.h"
#include "names/texts/start.h"

namespace {

constexpr std::pair<const char*, TextId> events[] = {
    {"MouseOverNode", texts::soundPointerOverNode},
    {"OnWarning", texts::soundWarning},
    {"SnaptoGuideline", texts::soundSnapToGuideline},
    {"DeleteObject", texts::soundDelete},
    {"Redo", texts::soundRedo},
    {"Undo", texts::soundUndo},
    {"Zoom", texts::soundZoom},
    {"Print", texts::soundPrint},
    {"ClickPaletteFill", texts::soundFillFromPalette},
    {"ClickPaletteOutline", texts::soundOutlineFromPalette},
    {"EyedropperPickup", texts::soundColourPickedUp},
    {"PaintBucketDrop", texts::soundColourApplied},
};

constexpr std::pair<UINT, const char*> soundsOfCommands[] = {
    {cmd::deleteSelection, "DeleteObject"},
    {cmd::redo, "Redo"},
    {cmd::undo, "Undo"},
    {cmd::zoomIn, "Zoom"},
    {cmd::zoomOut, "Zoom"},
};

}  // namespace

void RegisterSoundEvents() {
  const bool areWanted = g_pVGApp->GetAppPrefs().GetEnableSoundEffects();
  enableSounds(areWanted);
  // The events are registered at most once, so this can be called again after the preference
  // changes. Switching sounds off disables them but leaves the events registered.
  if (!areWanted || !registeredSoundEvents().empty()) return;
  for (const auto& [name, caption] : events) registerSound(name, caption);
}

void playSoundOfCommand(UINT command) {
  // Commands without a row play nothing. Both zoom commands share one sound, and each name must
  // match one in `events` to have a registered event.
  for (const auto& [each, sound] : soundsOfCommands) {
    if (each == command) playSoundOf(sound);
  }
}
