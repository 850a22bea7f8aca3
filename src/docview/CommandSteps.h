// What several commands of a drawing do before their own work.
#pragma once

#include "base/Result.h"

class WVGDoc;

/// Goes back to the pick tool, so that no other shows what is about to change.
void restartBaseState();

/// Fails when a connector is selected together with an object that it is tied to: their order is
/// not to be changed.
Result CheckSelectedConnectorEnds(const WVGDoc& document);
