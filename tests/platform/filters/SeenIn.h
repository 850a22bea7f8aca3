// A drawing that a test has made, as others see it.
#pragma once

#include "filters/Outgoing.h"

namespace filters {

inline Seen seenIn(const document::Version& version) {
  return Outgoing::made(version).seenInSmall();
}

}  // namespace filters
