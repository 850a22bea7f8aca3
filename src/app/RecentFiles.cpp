#include "module/app/RecentFiles.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Settings.h"
#include "base/Text.h"

std::string RecentFiles::nameOf(std::size_t place) const {
  return kept_.key + std::to_string(place + 1);
}

std::vector<std::string> RecentFiles::paths() const {
  const Settings settings(settings_);
  std::vector<std::string> paths;
  for (std::size_t i = 0; i < kept_.most; ++i) {
    if (auto path = settings.text(kept_.section, nameOf(i)); path && !path->empty()) {
      paths.push_back(*std::move(path));
    }
  }
  return paths;
}

void RecentFiles::write(const std::vector<std::string>& paths) const {
  Settings settings(settings_);
  for (std::size_t i = 0; i < kept_.most; ++i) {
    i < paths.size() ? settings.set(kept_.section, nameOf(i), paths[i])
                     : settings.remove(kept_.section, nameOf(i));
  }
  // A list that is not kept is no reason to disturb the user.
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

void RecentFiles::add(const std::string& path) {
  std::vector<std::string> now = paths();
  std::erase(now, path);
  now.insert(now.begin(), path);
  if (now.size() > kept_.most) now.resize(kept_.most);
  write(now);
}

void RecentFiles::remove(const std::string& path) {
  std::vector<std::string> now = paths();
  if (std::erase(now, path) > 0) write(now);
}

std::string RecentFiles::captionOf(const std::string& path) {
  constexpr std::size_t longest = 50;
  const std::u32string letters = toUtf32(path);
  if (letters.size() <= longest) return path;
  // What tells drawings apart stands at the end. Folders are shown whole.
  const std::u32string end = letters.substr(letters.size() - longest);
  const std::size_t folder = end.find(U'/');
  return folder < end.size() - 1 ? "..." + toUtf8(end.substr(folder))
                                 : toUtf8(end.substr(0, longest)) + "...";
}
