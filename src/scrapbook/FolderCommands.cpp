/*
 * Keeps the one list of commands, made at first use, so that it exists whenever a feature adds to
 * it.
 */
#include "module/scrapbook/FolderCommands.h"

namespace scrapbook {
namespace {

std::vector<FolderCommand>& commands() {
  static std::vector<FolderCommand> all;
  return all;
}

}  // namespace

void addFolderCommand(FolderCommand command) {
  commands().push_back(std::move(command));
}

const std::vector<FolderCommand>& folderCommands() {
  return commands();
}

}  // namespace scrapbook
