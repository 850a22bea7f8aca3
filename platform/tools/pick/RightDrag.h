// The right button, held in any tool: state 70.
#pragma once

void InitializeRightDrag();
