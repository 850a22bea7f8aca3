// Filters that put the pixels of a square in order and take one of them.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct Median {
  int radius = 1;  ///< 1 to 20: a square of 3 x 3 to 41 x 41 pixels
};
/// Takes out specks and keeps edges.
Outcome<ImagePtr> median(const Image& image, const Median& median, const Run& run);

struct SpeckRemoval {
  int radius = 1;
  /// Pixels that differ less from the median stay as they are, in steps of 1/255.
  int threshold = 127;
};
Outcome<ImagePtr> withoutSpecks(const Image& image, const SpeckRemoval& removal, const Run& run);

struct SmallMedian {
  /// Pixels that differ by no more stay as they are, in steps of 1/255.
  int threshold = 127;
  /// Takes the median everywhere.
  int always = 1;
};
/// Of 3 x 3 pixels.
Outcome<ImagePtr> smallMedian(const Image& image, const SmallMedian& median, const Run& run);

/// The numbers stand in macros. Each row but the mean is a rank among nine pixels.
enum class Statistic {
  maximum = 0,
  seventh = 1,
  sixth = 2,
  fifth = 3,
  median = 4,
  mean = 5,
  third = 6,
  second = 7,
  first = 8,
  minimum = 9,
};

/// Grows what is light or dark by a pixel, or smooths.
struct Ranked {
  int statistic = int(Statistic::mean);
  int amount = 100;  ///< in percent; 200 goes twice as far
};
Outcome<ImagePtr> ranked(const Image& image, const Ranked& settings, const Run& run);

}  // namespace raster::effects
