#include "module/macros/Plugins.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/PluginLibrary.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "module/macros/Automation.h"
#include "module/macros/Guests.h"
#include "names/texts/components.h"

namespace fs = std::filesystem;

namespace {

constexpr auto ending = ".npg";

bool isDone(const std::function<HRESULT()>& call) {
  return SUCCEEDED(macros::letWork(com::MacrosTurn::Cause::event, call));
}

}  // namespace

CVBAPluginManager& pluginManager() {
  static CVBAPluginManager manager;
  return manager;
}

std::vector<fs::path> CVBAPluginManager::files() {
  return com::PluginLibrary::files(ending);
}

bool CVBAPluginManager::isOn(const fs::path& library) {
  return !document::isPluginLeftOut(g_pVGApp->GetAppPrefs(), library);
}

void CVBAPluginManager::leaveOut(const std::vector<fs::path>& libraries) {
  std::string all;
  for (const fs::path& library : libraries) all += library.string() + '\n';
  document::setOwnPreference(g_pVGApp->GetAppPrefs(), document::pluginsLeftOutPreference, all);
}

std::string CVBAPluginManager::LoadAll(com::PluginStarts& starts) {
  std::string troubles;
  for (const fs::path& library : files()) {
    if (!isOn(library)) continue;
    const bool mayStart = starts.begin(library);
    if (mayStart && LoadPlugin(library) != 0) continue;
    const TextId trouble = mayStart ? texts::componentNotStarted : texts::componentFatal;
    troubles += (troubles.empty() ? "" : "\n") + filled(loadString(trouble), {library.string()});
  }
  if (!troubles.empty()) logWarning(troubles);
  return troubles;
}

int CVBAPluginManager::LoadPlugin(const fs::path& file) {
  const auto library = com::PluginLibrary::open(file);
  if (!library) {
    logWarning(library.reason());
    return 0;
  }
  auto* const attach = library->find<std::uint32_t(IVGAppPlugin**)>("AttachPlugin");
  ComPtr<IVGAppPlugin> plugin;
  const bool isOurs = attach && macros::automation().application &&
                      isDone([&] { return attach(plugin.out()) == pluginVersion ? S_OK : E_FAIL; });
  if (!isOurs || !plugin) return 0;
  const ComPtr<IDispatch> application = macros::automation().application();
  if (!isDone([&] { return plugin->AttachApplication(*application); })) return 0;
  library->keep();
  records_.push_back({++lastId_, file, std::move(plugin)});
  return lastId_;
}

void CVBAPluginManager::StartAll(com::PluginStarts& starts) {
  for (PluginRecord& each : records_) {
    if (!each.isActive && starts.begin(each.library))
      each.isActive = isDone([&] { return each.plugin->Activate(); });
  }
}

void CVBAPluginManager::StopAll() {
  for (PluginRecord& each : records_) {
    if (each.isActive && isDone([&] { return each.plugin->Deactivate(); })) each.isActive = false;
  }
}

void CVBAPluginManager::UnloadAll() {
  while (!records_.empty()) UnloadPlugin(records_.front().id);
}

bool CVBAPluginManager::UnloadPlugin(int id) {
  const auto found = std::ranges::find(records_, id, &PluginRecord::id);
  if (found == records_.end()) return false;
  const ComPtr<IVGAppPlugin> plugin = found->plugin;
  records_.erase(found);
  return isDone([&] { return plugin->Detach(); });
}
