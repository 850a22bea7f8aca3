/*
 * Writes a Markdown text that lists choices for macros: bitmap effects with their parameters,
 * textures, hatches, printer textures and envelope presets. choiceLists() is the way in; it sets
 * the chapters one after the other, each with a heading, an introduction and its list. captionOf()
 * supplies the captions of effects, textures and envelopes by loading the text of an id, which is
 * often put together from a name in a catalogue, so the two have to agree.
 */
#include "module/automation/ChoiceLists.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "effects/envelope/Envelope.h"
#include "fills/PrinterTextures.h"
#include "fills/TextureCatalogue.h"
#include "module/automation/coVGHatchFill.h"
#include "names/texts/macro-objects.h"
#include "raster/effects/Catalogue.h"

namespace {

using EffectParameter = raster::effects::Parameter;

/// As dialogs show it, without what belongs to the keyboard. What has no id is a name itself.
std::string captionOf(std::string_view id, std::string_view otherwise = {}) {
  std::string text = loadString(id);
  if (text.empty()) text = otherwise;
  // The & goes first, or one at the very end would shield a colon before it. &Width: becomes
  // Width.
  std::erase(text, '&');
  while (text.ends_with(':') || text.ends_with(' ')) text.pop_back();
  return text;
}
std::string code(std::string_view text) {
  return "`" + std::string(text) + "`";
}

std::string choicesOf(const EffectParameter& parameter) {
  std::string all;
  // Both bounds belong to the choice. A number without a caption stands alone, as in 0 Low, 1, 2
  // High.
  for (int i = parameter.least; i <= parameter.most; ++i) {
    const std::string caption =
        captionOf("effect." + std::string(parameter.name) + "." + std::to_string(i));
    all += (all.empty() ? "" : ", ") + std::to_string(i) + (caption.empty() ? "" : " " + caption);
  }
  return all;
}

std::string describe(const EffectParameter& parameter, std::size_t count) {
  using enum EffectParameter::Type;
  std::string text = code(parameter.name);
  const std::string caption = captionOf("effect." + std::string(parameter.name));
  if (!caption.empty()) text += " " + caption;
  if (parameter.type == flag) return text + " (0, 1)";
  if (parameter.type == choice) return text + " (" + choicesOf(parameter) + ")";
  text += " (" + std::to_string(parameter.least) + "–" + std::to_string(parameter.most);
  // The bracket is still open here, so that remarks on fractions and on several values can follow
  // the range; the last line closes it.
  if (parameter.fraction > 1)
    text += filled(loadString(texts::macroListsParts), {std::to_string(parameter.fraction)});
  if (count > 1) text += filled(loadString(texts::macroListsSeveral), {std::to_string(count)});
  return text + ")";
}

std::string bitmapEffects() {
  std::string list;
  for (const raster::effects::Effect& effect : raster::effects::catalogue()) {
    // Made only to learn how many values each parameter holds.
    const raster::effects::Settings usual(effect);
    std::string values;
    for (const EffectParameter& parameter : effect.parameters) {
      // Left out before the separator is chosen, so the first one that is listed still gets the
      // colon.
      if (parameter.type == EffectParameter::Type::entry) continue;
      values += (values.empty() ? ": " : "; ") + describe(parameter, usual.get(parameter).size());
    }
    list += "- **" + captionOf("effect." + std::string(effect.name)) + "** " + code(effect.name) +
            values + "\n";
  }
  return list;
}

std::string textures() {
  std::string list;
  std::string_view library;
  for (const fills::Texture& texture : fills::textureCatalogue()) {
    // A row begins whenever the library changes, so the textures of one library have to stand
    // together in the catalogue; otherwise it would get several rows.
    const bool isNext = texture.library != library;
    if (isNext)
      list +=
          (list.empty() ? "- **" : "\n- **") + captionOf(texture.library, texture.library) + "**: ";
    library = texture.library;
    list += (isNext ? "" : ", ") + captionOf(texture.name, texture.name);
  }
  return list + "\n";
}

std::string printerTextures() {
  std::string list;
  int number = 0;
  for (const fills::PrinterTexture& texture : fills::printerTextures()) {
    std::string values;
    for (const std::int16_t value : texture.values)
      values += (values.empty() ? "" : ", ") + std::to_string(value);
    list += "- " + std::to_string(++number) + " **" + nameOf(texture) + "** (" + values + ")\n";
  }
  return list;
}

std::string envelopes() {
  std::string list;
  for (int i = 1; i <= effects::Envelope::presets; ++i)
    list +=
        "- " + std::to_string(i) + " " + captionOf("envelope.preset-" + std::to_string(i)) + "\n";
  return list;
}

}  // namespace

std::string choiceLists() {
  const auto chapter = [](TextId heading, TextId about, const std::string& list) {
    // A list has to end with a line break; the one that begins the next chapter then makes an
    // empty line before its heading.
    return "\n## " + loadString(heading) + "\n\n" + loadString(about) + "\n\n" + list;
  };
  return chapter(texts::macroListsEffects, texts::macroListsEffectsAbout, bitmapEffects()) +
         chapter(texts::macroListsTextures, texts::macroListsTexturesAbout, textures()) +
         chapter(texts::macroListsHatches, texts::macroListsHatchesAbout, hatchList()) +
         chapter(texts::macroListsPrinter, texts::macroListsPrinterAbout, printerTextures()) +
         chapter(texts::macroListsEnvelopes, texts::macroListsEnvelopesAbout, envelopes());
}
