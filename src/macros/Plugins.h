// The plug-ins that extend the program through its objects.
#pragma once

#include <filesystem>
#include <vector>

#include "com/PluginStarts.h"
#include "com/plugins/IVGAppPlugin.h"

class CVBAPluginManager {
 public:
  static std::vector<std::filesystem::path> files();
  /// Whether the user wants it. What he changes holds from the next start on.
  static bool isOn(const std::filesystem::path& library);
  static void leaveOut(const std::vector<std::filesystem::path>& libraries);

  /// One that can't be used is left out; which ones is the answer, in sentences.
  std::string LoadAll(com::PluginStarts& starts);
  void UnloadAll();
  /// Its number; 0 when it can't be used.
  int LoadPlugin(const std::filesystem::path& library);
  bool UnloadPlugin(int id);

  /// Those that are not active yet.
  void StartAll(com::PluginStarts& starts);
  void StopAll();

 private:
  struct PluginRecord {
    int id;
    std::filesystem::path library;
    ComPtr<IVGAppPlugin> plugin;
    bool isActive = false;
  };

  int lastId_ = 0;
  std::vector<PluginRecord> records_;
};

CVBAPluginManager& pluginManager();
