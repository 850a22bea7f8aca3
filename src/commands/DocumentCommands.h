// The commands of a drawing, a group of them in each file. WVGDoc's message map is made of all
// groups; a new one needs its line here and there.
#pragma once

#include "module/docview/WVGDoc.h"
#include "windows/MessageMap.h"

using DocumentCommands = MessageMapOf<WVGDoc>;

void addHistoryCommands(DocumentCommands& map);
