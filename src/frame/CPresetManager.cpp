#include "module/frame/CPresetManager.h"

#include <algorithm>

#include "base/FileNamed.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/styles.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* ending = ".pst";
constexpr const char* folderOfAll = "presets";

void readFolder(const fs::path& folder, bool isOwn, std::vector<Preset>& presets) {
  const auto first = std::ptrdiff_t(presets.size());
  std::error_code none;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, none)) {
    if (endsWithIgnoringCase(entry.path().native(), ending))
      presets.push_back({entry.path().stem().string(), entry.path(), isOwn});
  }
  std::ranges::sort(presets.begin() + first, presets.end(), [](const Preset& a, const Preset& b) {
    return compareForUser(a.name, b.name) < 0;
  });
}

}  // namespace

CPresetManager& CPresetManager::ofProgram() {
  static CPresetManager manager;
  return manager;
}

void CPresetManager::add(PresetKind kind) {
  if (!find(kind.type)) kinds_.push_back(std::move(kind));
}

const PresetKind* CPresetManager::find(int type) const {
  const auto kind = std::ranges::find(kinds_, type, &PresetKind::type);
  return kind == kinds_.end() ? nullptr : &*kind;
}

const std::vector<Preset>& CPresetManager::presets(int type) {
  Listed& listed = listed_[type];
  const PresetKind* const kind = find(type);
  if (!kind) return listed.presets;
  const fs::path own = folders::userData() / folderOfAll / kind->folder;
  const fs::path delivered = folders::program() / folderOfAll / kind->folder;
  std::error_code none;
  const auto ownTime = fs::last_write_time(own, none);
  const auto deliveredTime = fs::last_write_time(delivered, none);
  if (listed.own == ownTime && listed.delivered == deliveredTime) return listed.presets;
  listed = {{}, ownTime, deliveredTime};
  readFolder(own, true, listed.presets);
  readFolder(delivered, false, listed.presets);
  return listed.presets;
}

Outcome<fs::path> CPresetManager::BuildPresetPath(int type, const std::string& name) const {
  const PresetKind* const kind = find(type);
  const bool isSafe = kind && !name.empty() && name.find_first_of("/\\") == std::string::npos &&
                      name.find("..") == std::string::npos && name.front() != '.';
  if (!isSafe) return Result::failure(texts::presetBadName);
  return fileNamed(folders::userData() / folderOfAll / kind->folder, name, ending);
}

Result CPresetManager::ApplyPreset(WVGDoc& document, int type, const std::string& name) {
  const std::vector<Preset>& all = presets(type);
  const auto preset = std::ranges::find(all, name, &Preset::name);
  if (preset == all.end()) return Result::failure(filled(loadString(texts::presetGone), {name}));
  return ApplyPreset(document, type, Preset(*preset));
}

Result CPresetManager::ApplyPreset(WVGDoc& document, int type, const Preset& preset) {
  SetCurrentPreset(type, preset.name);
  return find(type)->apply(document, fs::path(preset.file));
}

std::string CPresetManager::GetCurrentPreset(int type) const {
  const auto known = current_.find(type);
  return known == current_.end() ? "" : known->second;
}

Result CPresetManager::SavePreset(int type, const std::string& name, const PresetFile& preset) {
  const auto path = BuildPresetPath(type, name);
  if (!path) return path.result();
  std::error_code none;
  fs::create_directories(path->parent_path(), none);
  listed_.erase(type);
  const Result saved = replaceFile(*path, toBytes(preset));
  if (saved) SetCurrentPreset(type, name);
  return saved;
}

Result CPresetManager::DeletePreset(int type, const std::string& name) {
  const auto path = BuildPresetPath(type, name);
  if (!path) return path.result();
  std::error_code error;
  listed_.erase(type);
  if (GetCurrentPreset(type) == name) current_.erase(type);
  if (fs::remove(*path, error)) return {};
  return Result::failure(error ? error.message() : filled(loadString(texts::presetGone), {name}));
}
