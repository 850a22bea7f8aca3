// For formats that know no profiles: red, green and blue go out as all screens show them, where
// those of the drawing are others.
#pragma once

#include <map>

#include "colour/Conversion.h"
#include "filters/foreign/Recording.h"

namespace foreign {

class CommonColours : public Passing {
 public:
  CommonColours(colour::ProfilePtr own, Port& to);

  void shape(const Shape& shape) override;
  void text(const Text& text) override;
  void picture(const Picture& picture) override;

  /// For the writer behind it, which gets no others.
  static std::shared_ptr<const colour::Conversion> after(
      const std::shared_ptr<const colour::Conversion>& colours);

 private:
  colour::Colour common(const colour::Colour& colour) const;
  Paint common(Paint paint) const;

  const colour::ProfilePtr own_;
  const std::shared_ptr<const colour::PixelConversion> way_;
  /// Those that have no profile themselves get that of the drawing, each once.
  std::map<raster::ImagePtr, raster::ImagePtr> pictures_;
};

}  // namespace foreign
