/*
 * Finds out which commands are worth offering by asking the main window for their handlers, and
 * keeps property bars by name in one map that lasts as long as the program.
 */
#include "framework/OfferedCommands.h"

#include "windows/CWinApp.h"

namespace framework {

namespace {

std::map<std::string, std::vector<Item>>& offeredBars() {
  static std::map<std::string, std::vector<Item>> all;
  return all;
}

}  // namespace

std::vector<const Command*> offeredCommands(const WCmnUI_FrameWrkMgr& manager,
                                            std::string_view words) {
  std::vector<const Command*> commands = Commands::all().named(words);
  std::erase_if(commands, [&manager](const Command* command) {
    if (!manager.fieldsOf(command->id).empty()) return false;
    // With a place for the handler's details, OnCmdMsg only tells whether there is a handler and
    // doesn't run the command.
    CommandHandlerInfo handler;
    // Commands with fields have been kept above; a flyout goes even if something would handle it.
    return command->kind == Command::Kind::flyout ||
           !AfxGetMainWnd()->OnCmdMsg(command->id, CN_COMMAND, nullptr, &handler);
  });
  return commands;
}

std::string iconInLists(const Command& command) {
  return command.icon.empty() ? "blank" : command.icon;
}

void offerPropertyBar(const std::string& name, const std::vector<UINT>& commands) {
  std::vector<Item> items;
  for (const UINT command : commands) items.push_back({.command = command});
  if (items.empty())
    offeredBars().erase(name);
  else
    offeredBars().insert_or_assign(name, std::move(items));
}

// The pointer stays good while other bars are added, as a map doesn't move its entries, but not
// after this name is offered without commands.
const std::vector<Item>* findOfferedBar(const std::string& name) {
  const auto found = offeredBars().find(name);
  return found == offeredBars().end() ? nullptr : &found->second;
}

}  // namespace framework
