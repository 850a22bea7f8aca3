// Red, green and blue mean what the profile of a drawing says. Files without a profile mean those
// that all screens show: on the way from one to the other they become other numbers.
#pragma once

#include <map>

#include "colour/Conversion.h"
#include "filters/foreign/Recording.h"

namespace foreign {

class OtherColours : public Passing {
 public:
  /// From colours of this profile into those of the conversion.
  OtherColours(colour::ProfilePtr from, const colour::Conversion& into, Port& to);

  void shape(const Shape& shape) override;
  void text(const Text& text) override;
  void picture(const Picture& picture) override;

 private:
  colour::Colour changed(const colour::Colour& colour) const;
  Paint changed(Paint paint) const;

  const colour::ProfilePtr from_;
  const std::shared_ptr<const colour::PixelConversion> way_;
  /// Those that say nothing else get the profile, each once.
  std::map<raster::ImagePtr, raster::ImagePtr> pictures_;
};

/// The same conversion for files without a profile.
std::shared_ptr<const colour::Conversion> withCommonColours(const colour::Conversion& colours);

}  // namespace foreign
