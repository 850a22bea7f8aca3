/*
 * Reads from the settings whether advanced data is shown, and names the targets of fields: one
 * without a target gets the general text, so targetsIn() merges and sorts the targets by what the
 * user reads.
 */
#include "module/objectmanager/AdvancedData.h"

#include <set>

#include "base/Settings.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "names/texts/objectmanager.h"

namespace objectmanager {

bool isDataAdvanced() {
  const Settings settings(g_pVGApp->settingsFile());
  return settings.number("Tarmis", "ObjectDataManagerAdvancedUI").value_or(0) != 0;
}

std::string targetOf(const document::DataField& field) {
  return field.target.empty() ? loadString(texts::dataGeneralTarget) : field.target;
}

std::vector<std::string> targetsIn(const document::Version& version) {
  std::set<std::string> targets;
  for (const document::DataField& each : *version.data().dataFields) targets.insert(targetOf(each));
  return {targets.begin(), targets.end()};
}

}  // namespace objectmanager
