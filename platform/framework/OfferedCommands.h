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

}  // namespace framework
