/*
 * Hands out one shared table of commands, built with its harmless defaults on the first call.
 */
#include "application/IVGDockerCommands.h"

IVGDockerCommands& GetDockerCommands() {
  static IVGDockerCommands commands;
  return commands;
}
