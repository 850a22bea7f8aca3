#include "module/macros/Permission.h"

#include "base/Digest.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"

namespace macros {
namespace {

constexpr auto key = "Macros/Allowed";
constexpr std::size_t mostKept = 1000;

/// Of all that can run, and of nothing else: a project may get another name.
std::string fingerprint(const StoredProject& project) {
  std::string all;
  for (const StoredModule& module : project.modules) {
    all += std::to_string(int(module.kind)) + module.name + '\0' +
           std::to_string(module.text.size()) + '\0' + module.text;
  }
  return sha256(all);
}

}  // namespace

Level securityLevel() {
  return Level(g_pVGApp->GetAppPrefs().GetWindowPos());
}
void setSecurityLevel(Level level) {
  g_pVGApp->GetAppPrefs().SetWindowPos(int(level));
}

bool hasCode(const StoredProject& project) {
  return std::ranges::any_of(
      project.modules, [](const StoredModule& module) { return !trimmed(module.text).empty(); });
}

bool KnownProjects::isKnown(const StoredProject& project) {
  return Settings(g_pVGApp->settingsFile()).number(key, fingerprint(project)).has_value();
}

void KnownProjects::forget(const std::string& state) {
  Settings settings(g_pVGApp->settingsFile());
  settings.remove(key, state);
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

std::string KnownProjects::add(const StoredProject& project, const std::string& before) {
  Settings settings(g_pVGApp->settingsFile());
  const std::string print = fingerprint(project);
  if (print == before) return before;
  const bool isNew = !settings.number(key, print);
  if (isNew) {
    std::vector<std::pair<std::int64_t, std::string>> known;
    for (const std::string& name : settings.names(key))
      known.emplace_back(settings.number(key, name).value_or(0), name);
    settings.set(key, print, known.empty() ? 1 : std::ranges::max(known).first + 1);
    if (known.size() >= mostKept) settings.remove(key, std::ranges::min(known).second);
  }
  // The macros run now all the same.
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
  return isNew ? print : std::string();
}

}  // namespace macros
