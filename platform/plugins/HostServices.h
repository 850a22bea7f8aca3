// What the program does for a plug-in while it works: the functions of PluginHost.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/Threads.h"
#include "colour/Conversion.h"
#include "plugins/ImagePlugin.h"

namespace plugins {

/// Shows the program's own dialog; false when the user thinks better of it. Registered once, by a
/// room that has one.
void setColourDialog(bool (*ask)(const std::string& title, colour::Colour& colour));

class HostServices {
 public:
  explicit HostServices(const colour::Conversion& colours);
  HostServices(const HostServices&) = delete;
  HostServices& operator=(const HostServices&) = delete;

  const PluginHost* host() const { return &host_; }

  /// What the whole work of a plug-in adds to the progress.
  static constexpr std::size_t steps = 1000;
  void setProgress(int done, int total);

  /// Null while nobody waits.
  Progress* progress = nullptr;
  /// While the plug-in asks for its parameters.
  bool mayAsk = false;
  std::function<int()> advance = {};

 private:
  static HostServices& of(const PluginHost* host);
  void* allocate(std::uint64_t bytes);
  int showPixels(int mode, const PluginPixels& pixels, std::uint32_t* picture) const;
  int chooseColour(const char* title, int space, std::uint16_t* components) const;

  PluginHost host_{};
  const colour::Conversion& colours_;
  std::map<void*, std::unique_ptr<char[]>> memory_;
  std::size_t told_ = 0;
};

}  // namespace plugins
