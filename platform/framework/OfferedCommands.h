// The commands that the user can put on bars and give keys to.
#pragma once

#include "framework/Commands.h"
#include "framework/WCmnUI_FrameWrkMgr.h"

namespace framework {

/// Those with the words in their captions, without the ones that nobody would carry out.
std::vector<const Command*> offeredCommands(const WCmnUI_FrameWrkMgr& manager,
                                            std::string_view words);
/// One that is empty where it has none, so that captions begin below each other.
std::string iconInLists(const Command& command);

/// Under which a tool that no table knows has its property bar.
inline std::string barNameOf(const Command& tool) {
  return "tool " + std::to_string(tool.id);
}
/// A property bar that no workspace has. Without commands there is none.
void offerPropertyBar(const std::string& name, const std::vector<UINT>& commands);
/// Null when there is none.
const std::vector<Item>* findOfferedBar(const std::string& name);

}  // namespace framework
