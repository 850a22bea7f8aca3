// Pages of the web that the settings name: those of the program's maker, and others that a company
// wants everybody to have at hand. Without an address there is no command.
#pragma once

#include "module/app/AppCommands.h"

/// Before bars are made, on which the commands may stand.
void offerWebPages();
void addWebCommands(AppCommands& map);
