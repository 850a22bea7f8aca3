// The image plug-ins that are installed: found without running them, loaded while they work.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "com/PluginLibrary.h"
#include "plugins/ImagePlugin.h"
#include "raster/Image.h"

namespace plugins {

struct Description {
  std::string name;
  enum class Kind { filter, format } kind = Kind::filter;
  std::string category;
  std::filesystem::path library;
  std::string entry;
  std::vector<PluginMode> modes;
  /// Of filters that change how opaque pixels are too.
  bool changesTransparency = false;

  // Of formats.
  std::vector<std::string> readEndings;
  std::string writeEnding;
  std::vector<std::string> starts;

  bool takes(PluginMode mode) const;
};

/// All that are installed.
std::vector<std::filesystem::path> libraries();
/// What the text in a library describes. What can't be used is left out.
std::vector<Description> described(const std::filesystem::path& library, std::string_view text);

/// Those that the user wants, by category and name; looked for once, when first asked for.
const std::vector<Description>& installed();
/// Says which libraries he doesn't want. Once, before anybody asks.
void setLeftOut(bool (*isLeftOut)(const std::filesystem::path& library));

/// Nothing for a kind of picture that no plug-in knows.
std::optional<PluginMode> modeOf(const raster::Image& image);
std::optional<raster::Kind> kindOf(PluginMode mode, int bitsPerSample);

/// The library of a plug-in, for as long as this object lives.
class Loaded {
 public:
  static Outcome<Loaded> load(const Description& plugin);

  /// A failure says that the user has stopped it, that the picture doesn't suit
  /// (ENOTSUP), or only that it did not work.
  Result call(int selector, void* block);

 private:
  Loaded(std::string name, com::PluginLibrary library, ImagePluginEntry entry)
      : name_(std::move(name)), library_(std::move(library)), entry_(entry) {}

  std::string name_;
  com::PluginLibrary library_;
  ImagePluginEntry entry_;
  void* data_ = nullptr;
};

}  // namespace plugins
