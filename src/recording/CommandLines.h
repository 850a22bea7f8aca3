// What macros say of commands that leave no step in a drawing: files, windows, printing, the
// clipboard. Each answers what writes the lines when their turn comes.
#pragma once

#include <functional>
#include <vector>

#include "module/app/Occasions.h"
#include "module/recording/VBARecord.h"
#include "windows/Message.h"

using WriteLines = std::function<void(VBARecord&)>;

/// None for what no macro does.
WriteLines linesFor(const Announcement& announcement);
/// The same for a command that the user has chosen.
WriteLines linesFor(UINT command);
WriteLines copyLines(const WVGDoc& document);

/// The macro goes on in this drawing, and finds it as the user does.
void enterDrawing(VBARecord& macro, const document::DocumentKey& drawing,
                  const document::Version& version, Objects selection);
