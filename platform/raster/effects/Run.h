// What the work of an effect is told beside its settings, and how it is shared among the cores.
//
// Every effect gives the same pixels for any number of threads.
#pragma once

#include <algorithm>
#include <cstddef>
#include <optional>

#include "base/Threads.h"
#include "raster/Builder.h"

namespace raster::effects {

struct Run {
  const colour::Conversion& conversion;
  /// Null when nobody waits.
  Progress* progress = nullptr;
  /// What this work adds to the progress until it is done.
  std::size_t steps = 1000;

  bool isCancelled() const { return progress && progress->isCancelled(); }
  /// For one of several equal parts of the work.
  Run part(std::size_t parts) const { return {conversion, progress, steps / parts}; }
};

/// The answer to a kind of picture that an effect can't work on.
Result unsuitable();

/// Calls work(0) to work(parts - 1) on all cores, until the run is cancelled. Small pictures, by
/// their number of samples, aren't worth the threads.
template <class Work>
Result inParts(const Run& run, int parts, std::size_t samples, Work work) {
  const auto one = [&](std::size_t i) {
    if (run.isCancelled()) return;
    work(static_cast<int>(i));
    if (!run.progress) return;
    const std::size_t count = std::size_t(parts);
    run.progress->advance(run.steps * (i + 1) / count - run.steps * i / count);
  };
  parallelFor(std::size_t(parts), one, samples < 100'000 ? 1 : workerCount());
  return run.isCancelled() ? Result::cancelled() : Result::success();
}

/// Calls work(first, last) for stripes of rows.
template <class Work>
Result onStripes(const Run& run, PixelSize size, Work work) {
  constexpr int stripe = 32;
  return inParts(run, (size.height + stripe - 1) / stripe,
                 std::size_t(size.width) * std::size_t(size.height),
                 [&](int i) { work(i * stripe, std::min(size.height, (i + 1) * stripe)); });
}

/// Room for a changed copy of an image: the same kind, size and properties.
Outcome<Builder> emptyLike(const Image& image);

/// The same with room for another alpha, where the image has one.
struct Copy {
  static Outcome<Copy> like(const Image& image);

  Builder pixels;
  std::optional<Builder> alpha;

  ImagePtr finish();
};

}  // namespace raster::effects
