#pragma once

namespace com {

/// No failure, though it is thrown: it passes through everything, calls of libraries too, to who
/// waits for it.
struct Passage {};

}  // namespace com
