/*
 * Turns the text that each library carries into descriptions, keeps the usable ones in one sorted
 * list, and later loads and calls a single plug-in. The path runs from the libraries through their
 * text section to `described`, whose results `installed` collects on its first call and then
 * keeps. Two functions translate between the modes of plug-ins and the kinds of pictures. A loaded
 * plug-in is called with one selector after the other, and its answer, or an exception out of it,
 * becomes a Result here.
 */
#include "plugins/ImagePlugins.h"

#include <algorithm>
#include <cerrno>
#include <optional>

#include "base/IniText.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/bitmap-effects.h"
#include "plugins/LibraryText.h"

namespace fs = std::filesystem;

namespace plugins {

namespace {

constexpr auto section = "image_plugins";

constexpr std::pair<std::string_view, PluginMode> modeNames[] = {
    {"black-white", pluginBlackWhite},
    {"grey", pluginGrey},
    {"indexed", pluginIndexed},
    {"rgb", pluginRgb},
    {"cmyk", pluginCmyk},
    {"lab", pluginLab},
    {"grey16", pluginGrey16},
    {"rgb48", pluginRgb48},
};

// Null leaves no library out. It is asked only while the list is built, so setting it after the
// first call of `installed` changes nothing.
bool (*isLeftOut)(const fs::path&) = nullptr;

std::vector<std::string> wordsOf(const std::string& text) {
  std::vector<std::string> words = split(text, ' ');
  // Doubled spaces must not count as words, and an empty value must give an empty list:
  // `described` tests for that.
  std::erase(words, "");
  return words;
}

std::vector<Description> all() {
  std::vector<Description> found;
  for (const fs::path& library : libraries()) {
    if (isLeftOut && isLeftOut(library)) continue;
    const auto text = textIn(library, section);
    if (!text) {
      // One library without a readable text costs only its own plug-ins; the search goes on with
      // the next.
      logWarning(text.reason());
      continue;
    }
    std::ranges::move(described(library, *text), std::back_inserter(found));
  }
  // Stable, so that plug-ins with the same category and name stay in the order in which their
  // libraries were found.
  std::ranges::stable_sort(
      found, {}, [](const Description& plugin) { return std::pair(plugin.category, plugin.name); });
  return found;
}

}  // namespace

bool Description::takes(PluginMode mode) const {
  return std::ranges::count(modes, mode) > 0;
}

std::vector<fs::path> libraries() {
  return com::PluginLibrary::files(".imageplugin");
}

std::vector<Description> described(const fs::path& library, std::string_view text) {
  std::vector<Description> found;
  const auto list = IniText::parse(text);
  // The version stands before the first bracket, thus in the section without a name, where
  // IMAGE_PLUGINS puts it. A missing one differs too, and the whole library then gives an empty
  // list.
  if (!list || list->value("", "Version") != std::to_string(imagePluginVersion)) return found;
  for (const std::string& name : list->sections()) {
    if (name.empty()) continue;
    const auto value = [&](const char* key) { return list->value(name, key).value_or(""); };
    Description plugin{.name = name,
                       .category = value("Category"),
                       .library = library,
                       .entry = value("Entry"),
                       .changesTransparency = value("Transparency") == "changes",
                       .readEndings = wordsOf(value("Read")),
                       .writeEnding = value("Write"),
                       .starts = wordsOf(value("Starts"))};
    const std::string kind = value("Kind");
    // Anything else stays a filter for now; `isKnown` below drops it unless the text really says
    // "filter".
    if (kind == "format") plugin.kind = Description::Kind::format;
    for (const std::string& word : wordsOf(value("Modes"))) {
      const auto* const mode =
          std::ranges::find(modeNames, word, &std::pair<std::string_view, PluginMode>::first);
      // Unknown words are passed over: "rgb sepia" leaves only pluginRgb. A plug-in without a
      // single known mode is dropped below.
      if (mode != std::end(modeNames)) plugin.modes.push_back(mode->second);
    }
    const bool isFormat = plugin.kind == Description::Kind::format;
    // A format that neither reads nor writes an ending could never be chosen by a file's name.
    // Filters need no endings.
    const bool isOfUse = !isFormat || !plugin.readEndings.empty() || !plugin.writeEnding.empty();
    const bool isKnown = isFormat || kind == "filter";
    if (isKnown && isOfUse && !plugin.entry.empty() && !plugin.modes.empty()) {
      found.push_back(std::move(plugin));
    }
  }
  return found;
}

const std::vector<Description>& installed() {
  // Built on the first call and never changed afterwards, so references into it stay valid while
  // the program runs.
  static const std::vector<Description> found = all();
  return found;
}

void setLeftOut(bool (*isOut)(const fs::path&)) {
  isLeftOut = isOut;
}

std::optional<PluginMode> modeOf(const raster::Image& image) {
  using raster::Kind;
  switch (image.kind()) {
    case Kind::rgb:
      return pluginRgb;
    case Kind::cmyk:
      return pluginCmyk;
    case Kind::grey:
    // A mask goes out as a grey picture, so the way back through `kindOf` gives grey and not mask.
    case Kind::mask:
      return pluginGrey;
    case Kind::blackWhite:
      return pluginBlackWhite;
    case Kind::palette:
      return pluginIndexed;
    case Kind::lab:
      return pluginLab;
    case Kind::rgb16:
      return pluginRgb48;
    case Kind::grey16:
      return pluginGrey16;
    case Kind::deviceN:
      break;
  }
  return {};
}

std::optional<raster::Kind> kindOf(PluginMode mode, int bitsPerSample) {
  using raster::Kind;
  // The depth only matters for grey and rgb: pluginRgb with 16 bits is rgb16, with 8 bits rgb. The
  // two deep modes give deep kinds whatever the depth says.
  const bool isDeep = bitsPerSample == 16;
  switch (mode) {
    case pluginBlackWhite:
      return Kind::blackWhite;
    case pluginGrey:
      return isDeep ? Kind::grey16 : Kind::grey;
    case pluginIndexed:
      return Kind::palette;
    case pluginRgb:
      return isDeep ? Kind::rgb16 : Kind::rgb;
    case pluginCmyk:
      return Kind::cmyk;
    case pluginLab:
      return Kind::lab;
    case pluginGrey16:
      return Kind::grey16;
    case pluginRgb48:
      return Kind::rgb16;
  }
  // Reached by numbers that are no mode, which a plug-in may have written into its record.
  return {};
}

Outcome<Loaded> Loaded::load(const Description& plugin) {
  const auto failure = [&] {
    return Result::failure(filled(loadString(texts::pluginNotLoaded), {plugin.name}));
  };
  const auto library = com::PluginLibrary::open(fs::absolute(plugin.library));
  if (!library) {
    logWarning(library.reason());
    return failure();
  }
  // `find` is given the type of the function itself, so the pointer is taken off ImagePluginEntry.
  auto* const entry = library->find<std::remove_pointer_t<ImagePluginEntry>>(plugin.entry.c_str());
  if (!entry) return failure();
  // The library goes along with the entry, because the entry points into its code.
  return Loaded(plugin.name, *library, entry);
}

Result Loaded::call(int selector, void* block) {
  // A plug-in that leaves `result` alone has succeeded. `data_` belongs to this object, so each
  // call gets what the one before left there.
  int result = pluginDone;
  try {
    entry_(selector, block, &data_, &result);
  } catch (const std::exception& error) {
    logWarning(name_ + " failed: " + error.what());
    result = pluginFailed;
  } catch (...) {
    logWarning(name_ + " failed and didn't say why.");
    result = pluginFailed;
  }
  if (result == pluginDone) return {};
  const auto failure = [&](TextId text, int error) {
    return Result::failure(filled(loadString(text), {name_}), error);
  };
  // What the user has been told already he need not hear again.
  if (result > 0 || result == pluginCancelled) return Result::cancelled();
  // Numbers without a case of their own end as EIO: -108 gives ENOMEM, but -50 gives EIO.
  if (result == pluginWrongMode) return failure(texts::pluginUnsuitable, ENOTSUP);
  if (result == pluginOutOfMemory) return failure(texts::pluginNoMemory, ENOMEM);
  return failure(texts::pluginFailed, EIO);
}

}  // namespace plugins
