#include "document/operations/Sounds.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/Step.h"
#include "document/TimeLine.h"
#include "document/TransactionTable.h"
#include "document/operations/Objects.h"
#include "names/texts/operations.h"
#include "sound/WaveClip.h"

using document::Node;
using document::NodeId;
using document::SoundRecipe;
using document::TimeLine;
using document::Version;

namespace {

std::int64_t toNumber(const AUDIOSETTINGS& settings) {
  return std::int64_t(settings.mode) | std::int64_t(settings.repeat) << 16 |
         std::int64_t(settings.third & 0xFFFF) << 32;
}

sound::WaveClip playedClip(const SoundRecipe& sound) {
  const auto clip = sound::WaveClip::read(*sound.file);
  const auto& [speed, fadeIn, fadeOut, trimStart, trimEnd] = sound.edits;
  return clip ? clip->edited({speed, fadeIn, fadeOut, trimStart, trimEnd}) : sound::WaveClip();
}

/// As long as it is heard.
int framesHeard(const Version& version, const SoundRecipe& sound) {
  const double seconds = playedClip(sound).GetDurationMs() * 0.001;
  return int(version.preferences().GetFrameRate() * seconds);
}

/// Made when there is none.
const Node& audioLayerOn(document::Draft& draft, const Node& page) {
  const NodeId id = page.id;
  if (!audioLayerOf(draft.version(), page)) {
    const std::string name = loadString(texts::operationSoundLayer);
    document::NodeFlags flags;
    flags.isPrintableItself = false;
    document::addLayer(draft, {.name = document::freeLayerName(draft.version(), name),
                               .colour = colour::Colour::rgb(0, 128, 0),
                               .flags = flags,
                               .kind = document::PathType::audioLayer});
  }
  return *audioLayerOf(draft.version(), *draft.find(id));
}

/// Its own frames again, or not.
void repeat(document::Draft& draft, const Node& node, bool isRepeated) {
  auto timeLine = document::timeLineOf(node);
  if (!timeLine) return;
  timeLine->loop.reset();
  if (isRepeated) timeLine->loop = {timeLine->start, timeLine->end};
  document::setTimeLine(draft, node.id, timeLine);
}

}  // namespace

Result LogAudioSettings(ZAdadTransDoc& document, const WNodeHandle& node,
                        const AUDIOSETTINGS& settings) {
  IDrawAudioSettingsData data{.node = node, .settings = settings};
  return document::log(document, document::Operation::sound, data);
}

Result LogMoveOnAudio(const document::Subject& sounds) {
  return document::log(sounds, document::Operation::moveToSoundLayer);
}

Outcome<WNodeHandle> CreateAudioObjectFromWaveFile(ZAdadTransDoc& document,
                                                   const std::filesystem::path& path) {
  const auto file = document::readSoundFile(path);
  return file ? CreateAudioObject(document, path.filename(), *file)
              : Outcome<WNodeHandle>(file.result());
}

Outcome<WNodeHandle> CreateAudioObject(ZAdadTransDoc& document, const std::string& name,
                                       std::shared_ptr<const std::string> waveFile) {
  const SoundRecipe sound{std::move(waveFile)};
  const int active = document.version().data().shownFrames.active;
  const int frames = framesHeard(document.version(), sound);
  const auto add = [&](document::Draft& draft) -> Outcome<std::vector<NodeId>> {
    Node node;
    node.pathType = document::PathType::sound;
    node.flags.nodeEditable = false;
    auto details = std::make_shared<document::Details>();
    details->name = name;
    details->recipe = std::make_shared<const document::Recipe>(sound);
    details->properties[document::audioProperty] = toNumber({});
    document::setTimeLine(*details, TimeLine{.start = active, .end = active + frames});
    node.details = std::move(details);
    return std::vector{
        draft.add(std::move(node), document::Spot::frontOf(document::soundLayer(draft)))};
  };
  const auto made = document::addObjects(document, document::Operation::createObject,
                                         document::Selects::nothing, add);
  if (!made) return made.result();
  return made->front();
}

Result ChangeSound(const document::Subject& sound, const std::array<std::uint32_t, 5>& edits) {
  return document::changeEach(
      sound, document::Operation::sound, [&](document::Draft& draft, NodeId id) {
        const SoundRecipe* const before = document::soundRecipeOf(*draft.find(id));
        if (!before) return;
        const SoundRecipe now{before->file, edits};
        draft.changeDetails(id, [&](document::Details& details) {
          details.recipe = std::make_shared<const document::Recipe>(now);
        });
        lastAsHeard(draft, id);
      });
}

AUDIOSETTINGS::Mode GetObjectAudioMode(const Node& node) {
  return GetObjectAudioSettings(node).mode;
}

AUDIOSETTINGS GetObjectAudioSettings(const Node& node) {
  const auto* const stored = document::findProperty<std::int64_t>(node, document::audioProperty);
  if (!stored) return {};
  using Mode = AUDIOSETTINGS::Mode;
  using Repeat = AUDIOSETTINGS::Repeat;
  // Of a sound its time line says it, wherever that was changed.
  const auto timeLine = document::soundRecipeOf(node) ? document::timeLineOf(node) : std::nullopt;
  const bool isRepeated = timeLine ? timeLine->loop.has_value()
                                   : (*stored >> 16 & 0xFFFF) == std::int64_t(Repeat::again);
  return {.mode = (*stored & 0xFFFF) == std::int64_t(Mode::off) ? Mode::off : Mode::on,
          .repeat = isRepeated ? Repeat::again : Repeat::once,
          .third = std::uint32_t(*stored >> 32 & 0xFFFF)};
}

namespace document {

void lastAsHeard(Draft& draft, NodeId sound) {
  auto timeLine = timeLineOf(*draft.find(sound));
  if (!timeLine) return;
  timeLine->end =
      timeLine->start + framesHeard(draft.version(), *soundRecipeOf(*draft.find(sound)));
  if (timeLine->loop) timeLine->loop = {timeLine->start, timeLine->end};
  setTimeLine(draft, sound, timeLine);
}

const Node* audioLayerOf(const Version& version, const Node& page) {
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (layer.pathType == PathType::audioLayer) found = &layer;
  });
  return found;
}

const SoundRecipe* soundRecipeOf(const Node& node) {
  return node.pathType == PathType::sound && node.details && node.details->recipe
             ? node.details->recipe->as<SoundRecipe>()
             : nullptr;
}

NodeId soundLayer(Draft& draft) {
  return audioLayerOn(draft, *draft.find(draft.version().data().activePage)).id;
}

std::vector<const SoundRecipe*> soundsStartingAt(const Version& version, int frame, NodeId page) {
  std::vector<const SoundRecipe*> sounds;
  const Node* const heard = version.find(page == noNode ? version.data().activePage : page);
  const Node* const layer = heard ? audioLayerOf(version, *heard) : nullptr;
  // What is hidden in lists of objects is not heard either.
  const auto isOff = [](const Node& node) {
    return !node.flags.isVisibleItself || GetObjectAudioMode(node) == AUDIOSETTINGS::Mode::off;
  };
  if (!layer || isOff(*layer)) return sounds;
  version.forEachChild(*layer, [&](const Node& node) {
    const SoundRecipe* const sound = soundRecipeOf(node);
    if (!sound || isOff(node)) return;
    const std::vector<FrameSpan> spans = appearancesOf(version, node);
    if (std::ranges::count(spans, frame, &FrameSpan::first) > 0) sounds.push_back(sound);
  });
  return sounds;
}

Outcome<std::shared_ptr<const std::string>> readSoundFile(const std::filesystem::path& path) {
  auto file = CheckWaveFile(path);
  if (!file) return file.result();
  return std::make_shared<const std::string>(*std::move(file));
}

std::shared_ptr<const std::string> playableFile(const SoundRecipe& sound) {
  if (sound.edits == SoundRecipe().edits) return sound.file;
  return std::make_shared<const std::string>(playedClip(sound).toFile());
}

namespace operations {

Result setAudio(Work& work, IDrawAudioSettingsData& data) {
  const Node* const node = work.find(data.node);
  if (!node) return refused(texts::operationNoObject);
  const NodeId id = node->id;
  const bool isOther = GetObjectAudioSettings(*node).repeat != data.settings.repeat;
  // A layer is one on all pages.
  const std::vector<NodeId> nodes = node->treeNodeType == TreeNodeType::layer
                                        ? nodesOfLayer(work.version(), *node)
                                        : std::vector{id};
  for (const NodeId each : nodes) {
    work.draft.changeDetails(each, [&](Details& details) {
      details.properties[document::audioProperty] = toNumber(data.settings);
    });
  }
  if (isOther && soundRecipeOf(work.node(id)))
    repeat(work.draft, work.node(id), data.settings.repeat == AUDIOSETTINGS::Repeat::again);
  return {};
}

Result moveToAudioLayer(Work& work) {
  for (const NodeId id : work.stacked()) {
    if (!soundRecipeOf(work.node(id))) continue;
    const Node& page = *work.version().pageOf(work.node(id));
    work.draft.move(id, Spot::frontOf(audioLayerOn(work.draft, page).id));
  }
  return {};
}

}  // namespace operations
}  // namespace document
