// Shapes objects by the sides of a frame around them.
#pragma once

#include "effects/envelope/Envelope.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last,
/// also in an earlier run.
effects::Envelope newEnvelope();
void rememberEnvelope(const effects::Envelope& envelope);

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeEnvelopeTool();
