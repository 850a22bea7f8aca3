#include "module/docview/AutomationSettings.h"

#include <algorithm>

#include "base/Text.h"

void AutomationSettingsStack::PushAutomationSettings(const AutomationSettings& settings,
                                                     std::string tag) {
  entries_.push_back({std::move(tag), settings});
}

std::optional<AutomationSettings> AutomationSettingsStack::PopAutomationSettings(
    const std::optional<std::string>& tag) {
  const auto found = std::find_if(entries_.rbegin(), entries_.rend(), [&tag](const Entry& entry) {
    return !tag || toLower(entry.tag) == toLower(*tag);
  });
  if (found == entries_.rend()) return std::nullopt;
  const AutomationSettings settings = found->settings;
  entries_.erase(found.base() - 1, entries_.end());
  return settings;
}
