#include "tools/base/ToolboxTool.h"

#include "framework/ItemIds.h"

namespace tools {

std::string ToolboxTool::GetToolGuid() const {
  const std::optional<GUID> item = framework::itemOfCommand(id_.command);
  return item ? toText(*item) : "";
}

}  // namespace tools
