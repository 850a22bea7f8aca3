// Macros as the user writes them in the editor.
#pragma once

#include <gmock/gmock.h>

#include "module/macros/HostedProject.h"
#include "module/macros/WVBAApp.h"

inline WVBAApp& host() {
  return WVBAApp::instance();
}

/// In place of all modules but the first.
inline void write(macros::HostedProject& project, std::vector<macros::StoredModule> modules) {
  std::vector<macros::StoredModule> all{project.content().modules.front()};
  std::ranges::move(modules, std::back_inserter(all));
  project.change(std::move(all));
}

/// The first module hears events.
inline void writeHandlers(macros::HostedProject& project, const std::string& text) {
  std::vector<macros::StoredModule> modules = project.content().modules;
  modules.front().text = text;
  project.change(std::move(modules));
}

inline macros::HostedProject& forAllDrawings() {
  EXPECT_TRUE(host().InitVBA(true));
  return *host().globals().all().front();
}
