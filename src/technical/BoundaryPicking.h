// Outlines the area between the selected lines into which the user clicks.
#pragma once

namespace technical {

void addBoundaryPick();

}  // namespace technical
