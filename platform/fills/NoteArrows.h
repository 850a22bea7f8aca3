// The arrowheads that new dimensions and callouts have.
#pragma once

#include "fills/Arrowhead.h"

namespace fills {

/// Slim, three millimetres long on thin lines.
std::shared_ptr<const Arrowhead> dimensionArrow();
std::shared_ptr<const Arrowhead> calloutDot();

}  // namespace fills
