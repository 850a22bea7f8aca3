#include "module/objectmanager/AdvancedData.h"

#include "base/Settings.h"
#include "base/Strings.h"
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

}  // namespace objectmanager
