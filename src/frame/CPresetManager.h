// Presets: settings that the user keeps under a name, each in a file of its own. What kinds there
// are, features say in their install(); the panel, the bars and macros reach all of them here.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/TextId.h"
#include "styles/PresetFile.h"
#include "surface/Bitmap.h"

class WVGDoc;

struct PresetKind {
  /// The number stands in the files.
  int type = 0;
  /// Of the user's folder of presets, and of the one that comes with the program.
  std::string folder;
  TextId caption;
  /// Whether there is something to apply it to.
  std::function<bool()> canApply;
  std::function<Result(WVGDoc& document, const std::filesystem::path& file)> apply;
  /// None for a damaged one. Null where there is nothing to see.
  std::function<CBitmap(const std::filesystem::path& file, PixelSize size)> picture = {};
  /// The settings of what is selected, to be kept; null where the user saves them elsewhere.
  std::function<PresetFile(WVGDoc& document)> present = {};
  /// What is dragged onto an object goes past the letters in it.
  bool isForShapes = false;
};

struct Preset {
  std::string name;
  std::filesystem::path file;
  /// Those that come with the program cannot be deleted.
  bool isOwn = false;
};

class CPresetManager {
 public:
  static CPresetManager& ofProgram();

  /// Each type once.
  void add(PresetKind kind);
  const std::vector<PresetKind>& kinds() const { return kinds_; }
  const PresetKind* find(int type) const;

  /// The user's own first, each part by its names. Read anew when something has changed there.
  const std::vector<Preset>& presets(int type);
  /// Refuses names that would lead out of the folder.
  Outcome<std::filesystem::path> BuildPresetPath(int type, const std::string& name) const;
  /// The first of that name.
  Result ApplyPreset(WVGDoc& document, int type, const std::string& name);
  /// One of the list: the user's own may have the name of another one.
  Result ApplyPreset(WVGDoc& document, int type, const Preset& preset);
  Result SavePreset(int type, const std::string& name, const PresetFile& preset);
  /// For ever.
  Result DeletePreset(int type, const std::string& name);

  /// Applied or saved last, for as long as the program runs; empty for none.
  std::string GetCurrentPreset(int type) const;
  void SetCurrentPreset(int type, std::string name) { current_[type] = std::move(name); }

 private:
  struct Listed {
    std::vector<Preset> presets;
    std::filesystem::file_time_type own, delivered;
  };

  std::vector<PresetKind> kinds_;
  std::map<int, Listed> listed_;
  std::map<int, std::string> current_;
};
