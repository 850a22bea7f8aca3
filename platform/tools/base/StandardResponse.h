// What every tool does with input that it has no use for itself.
#pragma once

#include <optional>

#include "base/Geometry.h"
#include "windows/Message.h"

class CZozivorDoc;
class CZozivorView;
class WPrefsDoc;

void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam);
/// How far the command of an arrow key moves things; nothing for other commands.
std::optional<Point> nudgeOf(UINT command, const WPrefsDoc& preferences);
/// Deletes what is selected.
void SMDelStandardResponse(CZozivorDoc& document);

namespace tools {

/// Whether what the user drags, tries out or is to click next goes on. All other commands find the
/// drawing as it is without that.
bool leavesHandAlone(UINT command);

}  // namespace tools
