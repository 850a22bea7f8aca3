#include "framework/OfferedCommands.h"

#include "windows/CWinApp.h"

namespace framework {

std::vector<const Command*> offeredCommands(const WCmnUI_FrameWrkMgr& manager,
                                            std::string_view words) {
  std::vector<const Command*> commands = Commands::all().named(words);
  std::erase_if(commands, [&manager](const Command* command) {
    if (!manager.fieldsOf(command->id).empty()) return false;
    CommandHandlerInfo handler;
    return command->kind == Command::Kind::flyout ||
           !AfxGetMainWnd()->OnCmdMsg(command->id, CN_COMMAND, nullptr, &handler);
  });
  return commands;
}

std::string iconInLists(const Command& command) {
  return command.icon.empty() ? "blank" : command.icon;
}

}  // namespace framework
