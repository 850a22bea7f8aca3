// What the user has chosen about the colour profiles of pictures that come into a drawing.
#pragma once

#include "raster/Image.h"

class ImportedProfiles {
 public:
  /// For the user's thread.
  static ImportedProfiles chosen();

  /// For any thread.
  Outcome<raster::ImagePtr> applied(raster::ImagePtr image) const;

 private:
  bool count_ = true;
  /// For pictures without one; null for none.
  colour::ProfilePtr standIn_;
  /// What all are converted to; null for what they are.
  colour::ProfilePtr target_;
};
