// What is done to a sound of the drawing before it is played. Its file stays as it came.

#include "document/operations/Sounds.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyPages.h"
#include "module/movies/Movies.h"
#include "names/texts/movies.h"
#include "tools/base/Creation.h"

namespace movies {

namespace {

/// The places in SoundRecipe::edits.
enum Edit { duration, fadeIn, fadeOut, trimStart, trimEnd };

/// The only object that is selected, if it is one.
const document::SoundRecipe* selectedSound() {
  const WVGDoc* const document = GetActiveVGDoc();
  const document::Node* const node = document ? document->GetSelectionInfo().single() : nullptr;
  return node ? document::soundRecipeOf(*node) : nullptr;
}

void change(Edit edit, std::uint32_t value) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || !selectedSound()) return;
  auto edits = selectedSound()->edits;
  if (std::exchange(edits[edit], value) != value)
    tools::report(ChangeSound({*document, {document->TreeMgr()->FirstSelected()}}, edits));
}

/// In seconds, or in per cent of the file.
template <Edit edit>
std::vector<framework::Field> fieldOf() {
  constexpr double thousand = 1000;
  const auto format = [] {
    constexpr units::Range percent{0.1, 10}, seconds{0, 3600};
    return NumberFormat{.range = edit == duration ? percent : seconds,
                        .text = {.decimals = edit == duration ? 0 : 1},
                        .scale = edit == duration ? 100.0 : 1.0};
  };
  const auto value = []() -> std::optional<double> {
    const document::SoundRecipe* const sound = selectedSound();
    return sound ? std::optional(sound->edits[edit] / thousand) : std::nullopt;
  };
  const auto set = [](double number) {
    change(edit, std::uint32_t(std::lround(number * thousand)));
  };
  return {framework::NumberField{
      .label = {}, .width = 84, .format = format, .value = value, .change = set}};
}

}  // namespace

void registerSoundSection() {
  constexpr int afterShapes = propertiesOf::shape + 17;
  registerPropertyPage({.number = afterShapes,
                        .caption = texts::soundSection,
                        .suits = [](const WSelectionInfo&) { return selectedSound() != nullptr; },
                        .rows = {{.label = texts::soundDuration, .fields = &fieldOf<duration>},
                                 {.label = texts::soundFadeIn, .fields = &fieldOf<fadeIn>},
                                 {.label = texts::soundFadeOut, .fields = &fieldOf<fadeOut>},
                                 {.label = texts::soundTrimStart, .fields = &fieldOf<trimStart>},
                                 {.label = texts::soundTrimEnd, .fields = &fieldOf<trimEnd>}}});
}

}  // namespace movies
