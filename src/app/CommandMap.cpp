/*
 * Records each pair of command number and role as maps are built, and lists numbers claimed again
 * in the same role.
 */
#include "module/app/CommandMap.h"

#include <set>

namespace {

std::vector<UINT> claimedTwice;

}  // namespace

void claimCommands(UINT first, UINT last, CommandRole role) {
  static std::set<std::pair<UINT, CommandRole>> claimed;
  for (UINT command = first; command <= last; ++command) {
    if (!claimed.emplace(command, role).second) claimedTwice.push_back(command);
  }
}

const std::vector<UINT>& commandsClaimedTwice() {
  return claimedTwice;
}
