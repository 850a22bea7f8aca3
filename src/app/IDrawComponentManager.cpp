/*
 * Holds the one current manager without owning it: setting another deletes nothing.
 */
#include "module/app/IDrawComponentManager.h"

namespace {

IDrawComponentManager* current = nullptr;

}  // namespace

IDrawComponentManager* GetAppComponentManager() {
  return current;
}

void SetAppComponentManager(IDrawComponentManager* manager) {
  current = manager;
}
