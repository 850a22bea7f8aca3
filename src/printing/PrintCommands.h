#pragma once

#include "module/docview/DocumentCommands.h"

void addPrintCommands(DocumentCommands& map);
