#include "module/macros/Plugins.h"

#include <dlfcn.h>

#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "module/macros/Automation.h"

namespace fs = std::filesystem;

namespace {

constexpr auto ending = ".npg";

std::vector<fs::path> pluginsIn(const fs::path& folder) {
  std::vector<fs::path> found;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (entry.path().extension() == ending) found.push_back(entry.path());
  }
  std::ranges::sort(found);
  return found;
}

/// What goes wrong inside a plug-in counts as a failed call.
template <class Call>
bool isDone(Call call) {
  try {
    return SUCCEEDED(call());
  } catch (const std::exception& error) {
    logWarning(std::string("A plug-in failed: ") + error.what());
    return false;
  }
}

}  // namespace

CVBAPluginManager& pluginManager() {
  static CVBAPluginManager manager;
  return manager;
}

std::vector<fs::path> CVBAPluginManager::GetPluginFolders() {
  return {folders::program() / "Plugins", folders::userData() / "Plugins"};
}

std::vector<fs::path> CVBAPluginManager::files() {
  std::vector<fs::path> all;
  for (const fs::path& folder : GetPluginFolders())
    std::ranges::move(pluginsIn(folder), std::back_inserter(all));
  return all;
}

bool CVBAPluginManager::isOn(const fs::path& library) {
  return !document::isPluginLeftOut(g_pVGApp->GetAppPrefs(), library);
}

void CVBAPluginManager::leaveOut(const std::vector<fs::path>& libraries) {
  std::string all;
  for (const fs::path& library : libraries) all += library.string() + '\n';
  document::setOwnPreference(g_pVGApp->GetAppPrefs(), document::pluginsLeftOutPreference, all);
}

void CVBAPluginManager::LoadAll() {
  for (const fs::path& library : files()) {
    if (isOn(library)) LoadPlugin(library);
  }
}

int CVBAPluginManager::LoadPlugin(const fs::path& library) {
  // By its whole path: no library of the same name that lies elsewhere gets a chance.
  void* const handle = ::dlopen(fs::absolute(library).c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!handle) {
    logWarning(::dlerror());
    return 0;
  }
  using Attach = std::uint32_t (*)(IVGAppPlugin**);
  const auto attach = reinterpret_cast<Attach>(::dlsym(handle, "AttachPlugin"));
  ComPtr<IVGAppPlugin> plugin;
  const bool isOurs = attach && macros::automation().application &&
                      isDone([&] { return attach(plugin.out()) == pluginVersion ? S_OK : E_FAIL; });
  if (!isOurs || !plugin) {
    plugin.reset();
    ::dlclose(handle);
    return 0;
  }
  const int id = ++lastId_;
  const ComPtr<IDispatch> application = macros::automation().application();
  if (!isDone([&] { return plugin->AttachApplication(*application); })) {
    plugin.reset();
    ::dlclose(handle);
    return 0;
  }
  // The library stays until the process ends: something of it may still be held somewhere.
  records_.push_back({id, std::move(plugin)});
  return id;
}

void CVBAPluginManager::StartAll() {
  for (PluginRecord& each : records_) {
    if (!each.isActive) each.isActive = isDone([&] { return each.plugin->Activate(); });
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
