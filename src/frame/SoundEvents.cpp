#include "module/frame/SoundEvents.h"

#include "framework/Sounds.h"
#include "module/app/WVGApp.h"

namespace {

constexpr std::pair<const char*, int> events[] = {
    {"MouseOverNode", 30872},
    {"OnWarning", 30873},
    {"SnaptoGuideline", 29023},
    {"DeleteObject", 30874},
    {"Redo", 30875},
    {"Undo", 30876},
    {"Zoom", 29618},
    {"Print", 30877},
    {"ClickPaletteFill", 30878},
    {"ClickPaletteOutline", 30879},
    {"EyedropperPickup", 30880},
    {"PaintBucketDrop", 30881},
};

constexpr std::pair<UINT, const char*> soundsOfCommands[] = {
    {33555, "DeleteObject"}, {33549, "Redo"}, {33548, "Undo"},
    {39208, "Zoom"},         {39209, "Zoom"}, {33545, "Print"},
};

}  // namespace

void RegisterSoundEvents() {
  const bool areWanted = g_pVGApp->GetAppPrefs().GetEnableSoundEffects();
  CMNUIEnableSoundEvents(areWanted);
  if (!areWanted || !registeredSoundEvents().empty()) return;
  for (const auto& [name, caption] : events) CMNUIRegisterSoundEvent(name, caption);
}

void playSoundOfCommand(UINT command) {
  for (const auto& [each, sound] : soundsOfCommands) {
    if (each == command) CMNUIPlaySound(sound);
  }
}
