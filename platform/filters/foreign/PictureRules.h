// Pictures on their way to a printer: with no more pixels than it shows, and in the colours that it
// wants.
#pragma once

#include <map>

#include "colour/Conversion.h"
#include "filters/foreign/Recording.h"

namespace foreign {

struct PictureRules {
  enum class Colours { asTheyAre, rgb, grey };

  /// No more dots to the inch, where it is on.
  struct Limit {
    bool isOn = false;
    int perInch = 300;

    friend bool operator==(const Limit&, const Limit&) = default;
  };

  Limit colour = {};
  Limit grey = {};
  Limit blackWhite = {.perInch = 1200};
  Colours colours = Colours::asTheyAre;

  bool changeNothing() const {
    return !colour.isOn && !grey.isOn && !blackWhite.isOn && colours == Colours::asTheyAre;
  }
  friend bool operator==(const PictureRules&, const PictureRules&) = default;
};

/// Whether it is a scan in two inks, each dot of which has one of them alone.
bool hasInkedDots(const raster::Image& image);

class RuledPictures : public Passing {
 public:
  RuledPictures(const PictureRules& rules, std::shared_ptr<const colour::Conversion> colours,
                Port& to)
      : Passing(to), rules_(rules), colours_(std::move(colours)) {}

  void picture(const Picture& picture) override;

 private:
  const PictureRules rules_;
  const std::shared_ptr<const colour::Conversion> colours_;
  /// By picture and width, so that one that comes again is stored once.
  std::map<std::pair<raster::ImagePtr, int>, raster::ImagePtr> made_;
};

}  // namespace foreign
