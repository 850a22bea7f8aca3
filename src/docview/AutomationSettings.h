// How macros measure and count in a drawing. One that changes these settings saves them under a
// tag first, and restores them at its end.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"

struct AutomationSettings {
  Point drawingOrigin{};
  /// The upper left corner.
  int referencePoint = 3;
  /// As macros number them: an inch.
  std::int32_t unit = 1;
  int shapeIndexOrder = 0;
  int lengthPrecision = 50;
  bool storedFlag = true;
  bool transformFlag = false;

  friend bool operator==(const AutomationSettings&, const AutomationSettings&) = default;
};

class AutomationSettingsStack {
 public:
  void PushAutomationSettings(const AutomationSettings& settings, std::string tag = {});
  /// The newest of that tag, whatever its case, or the newest of all; newer ones are dropped. None
  /// when there is no such.
  std::optional<AutomationSettings> PopAutomationSettings(
      const std::optional<std::string>& tag = {});

 private:
  struct Entry {
    std::string tag;
    AutomationSettings settings;
  };
  std::vector<Entry> entries_;
};
