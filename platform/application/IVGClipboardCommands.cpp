/*
 * Keeps one pointer for the whole program, null until it is set. It is not owned, so whoever sets
 * it must reset it before the object goes.
 */
#include "application/IVGClipboardCommands.h"

namespace {

IVGClipboardCommands* provided = nullptr;

}  // namespace

IVGClipboardCommands* GetClipboardManager() {
  return provided;
}

void setClipboardManager(IVGClipboardCommands* commands) {
  provided = commands;
}
