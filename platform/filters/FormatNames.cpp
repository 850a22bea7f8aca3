#include "filters/FormatNames.h"

#include "base/Strings.h"
#include "filters/PluginFilter.h"
#include "filters/WFilterManager.h"

namespace filters {

std::string nameOf(const Format& format) {
  const auto* const brought =
      dynamic_cast<const PluginFilter*>(WFilterManager::instance().find(format.id));
  return brought ? brought->name() : loadString("format." + std::to_string(format.id));
}

}  // namespace filters
