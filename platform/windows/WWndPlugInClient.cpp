/*
 * Keeps the newest plug-in at the front, the order in which runPlugIns walks. Removal compares
 * addresses; one that is not in the list changes nothing.
 */
#include "windows/WWndPlugInClient.h"

void WWndPlugInClient::AddPlugIn(std::shared_ptr<WWndPlugIn> plugIn) {
  plugIns_.insert(plugIns_.begin(), std::move(plugIn));
}

void WWndPlugInClient::RemovePlugIn(const WWndPlugIn& plugIn) {
  std::erase_if(plugIns_, [&](const auto& each) { return each.get() == &plugIn; });
}
