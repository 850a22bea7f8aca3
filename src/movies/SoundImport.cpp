// Sounds come into a drawing like pictures: by the import dialog, dropped, and by macros.

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/operations/Sounds.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/filters/Importing.h"
#include "module/movies/Movies.h"
#include "names/texts/movies.h"

namespace movies {

namespace {

Outcome<WNodeHandle> bring(WVGDoc& document, const std::string& path) {
  auto sound = CreateAudioObjectFromWaveFile(document, path);
  if (sound) StatusSetMessageText(filled(loadString(texts::movieSoundHere), {sound->GetName()}));
  return sound;
}

}  // namespace

void importSounds() {
  addOtherFiles({.type = []() -> std::optional<CFileDialog::Type> {
                   // Nobody would hear them elsewhere.
                   if (!g_pVGApp->IsInAnimationMode()) return {};
                   return CFileDialog::Type{loadString(texts::actionSounds), "*.wav"};
                 },
                 .takes =
                     [](const std::string& path) {
                       return endsWithIgnoringCase(path, ".wav") && g_pVGApp->IsInAnimationMode();
                     },
                 .bring = &bring});
}

}  // namespace movies
