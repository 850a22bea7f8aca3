// Readers that begin at once. A process of its own has loaded all that they need and never looks at
// a file; each reader is a copy of it, which reads one file and ends. That takes a quarter of the
// time that a new program needs to start.
#pragma once

#include <cstdint>

namespace foreign::apart {

/// What a reader is to do.
struct Order {
  std::int32_t format = 0;
  std::int32_t image = 0;
  std::int32_t longestSide = 0;
  double worldScale = 0;
};

/// One at work. Its end stops the reader if that still runs.
class HerdReader {
 public:
  /// The two files become its standard input and output.
  HerdReader(const Order& order, int input, int output);
  ~HerdReader();
  HerdReader(const HerdReader&) = delete;
  HerdReader& operator=(const HerdReader&) = delete;

  bool hasStarted() const { return leash_ >= 0; }

 private:
  /// The reader ends when this is closed, however that comes.
  int leash_ = -1;
};

/// The life of that process. Returns in each reader, with its order; in the process itself never.
Order keepHerd();

}  // namespace foreign::apart
