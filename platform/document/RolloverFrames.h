// The frame of a rollover follows what lies in its states, whoever has changed that.
#pragma once

#include "document/Draft.h"

namespace document {

/// The closed rollover whose frame does not fit any more, since what a state holds takes other room
/// than before while the rollover itself has stayed as it was; else noNode. `before` may be null.
NodeId rolloverToFit(const Version& earlier, const Node* before, const Version& version,
                     const Node& after);
/// It goes on showing the same state as long as that has something. One that holds nothing any more
/// goes.
void fitRollover(Draft& draft, NodeId rollover);

}  // namespace document
