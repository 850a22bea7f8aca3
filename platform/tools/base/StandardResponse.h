// What every tool does with input that it has no use for itself.
#pragma once

#include "windows/Message.h"

class CZozivorDoc;
class CZozivorView;

void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam);
/// Deletes what is selected.
void SMDelStandardResponse(CZozivorDoc& document);
