// Sounds of a drawing. Each is an object that nobody sees, on a layer of their
// own; it is heard when the animation comes to its first frame.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/Recipe.h"
#include "document/WNodeHandle.h"

/// Of a sound, or of the whole layer.
struct AUDIOSETTINGS {
  /// The numbers stand in files and macros.
  enum class Mode : std::uint32_t { on = 1, off = 4 };
  enum class Repeat : std::uint32_t { again = 1, once = 2 };

  Mode mode = Mode::on;
  Repeat repeat = Repeat::once;
  /// Kept for those who know it.
  std::uint32_t third = 2;

  friend bool operator==(const AUDIOSETTINGS&, const AUDIOSETTINGS&) = default;
};

struct IDrawAudioSettingsData {
  static constexpr IID iid = "{345519E3-0BEB-11D4-B6A0-009027912AA5}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::sound};
  WNodeHandle node{};
  AUDIOSETTINGS settings{};
};

/// One that begins to be repeated, or ends, changes its time line too.
Result LogAudioSettings(ZAdadTransDoc& document, const WNodeHandle& node,
                        const AUDIOSETTINGS& settings);
/// Onto the layer for sounds, which is made for the first one.
Result LogMoveOnAudio(const document::Subject& sounds);

/// A sound that begins at the active frame. It keeps the file's content, so
/// that the drawing can go elsewhere. One step.
Outcome<WNodeHandle> CreateAudioObject(ZAdadTransDoc& document, const std::string& name,
                                       std::shared_ptr<const std::string> waveFile);
Outcome<WNodeHandle> CreateAudioObjectFromWaveFile(ZAdadTransDoc& document,
                                                   const std::filesystem::path& path);

/// What is done to a sound before it is played: see SoundRecipe. It takes as many frames as it is
/// heard.
Result ChangeSound(const document::Subject& sound, const std::array<std::uint32_t, 5>& edits);

AUDIOSETTINGS::Mode GetObjectAudioMode(const document::Node& node);
/// Those of a new sound for other objects.
AUDIOSETTINGS GetObjectAudioSettings(const document::Node& node);

namespace document {

class Draft;
struct Work;

/// On that page; null when the drawing has no sound.
const Node* audioLayerOf(const Version& version, const Node& page);
/// That of the active page, which is made for the first sound.
NodeId soundLayer(Draft& draft);
/// Null for other objects.
const SoundRecipe* soundRecipeOf(const Node& node);

/// To be called after a sound, or how many frames are shown in a second, has changed.
void lastAsHeard(Draft& draft, NodeId sound);

/// What begins to be heard with a frame of a page, or of the active one; nothing while the layer is
/// off.
std::vector<const SoundRecipe*> soundsStartingAt(const Version& version, int frame,
                                                 NodeId page = noNode);

/// A sound outside the drawing.
Outcome<std::shared_ptr<const std::string>> readSoundFile(const std::filesystem::path& path);
/// As it is played, with all that is done to it: a WAVE file.
std::shared_ptr<const std::string> playableFile(const SoundRecipe& sound);

}  // namespace document
namespace document::operations {

Result setAudio(Work& work, IDrawAudioSettingsData& data);
Result moveToAudioLayer(Work& work);

}  // namespace document::operations
