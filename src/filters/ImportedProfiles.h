// What the user has chosen about the colour profiles of what comes into a drawing.
#pragma once

#include "colour/Conversion.h"
#include "raster/Image.h"

class ImportedProfiles {
 public:
  /// For the user's thread.
  static ImportedProfiles chosen();

  /// For any thread.
  Outcome<raster::ImagePtr> applied(raster::ImagePtr image) const;
  /// Of drawings.
  const std::shared_ptr<const colour::Conversion>& colours() const { return colours_; }

 private:
  bool count_ = true;
  /// For pictures without one; null for none.
  colour::ProfilePtr standIn_;
  /// What all are converted to; null for what they are.
  colour::ProfilePtr target_;
  std::shared_ptr<const colour::Conversion> colours_;
};
