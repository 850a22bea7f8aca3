// Runs a filter plug-in on a picture.
#pragma once

#include <optional>
#include <vector>

#include "plugins/HostServices.h"
#include "plugins/ImagePlugins.h"
#include "plugins/PixelExchange.h"
#include "raster/Builder.h"

namespace plugins {

struct FilterSubject {
  raster::ImagePtr image;
  /// What shall be changed; empty for all of it.
  PixelRect area = {};
  /// How much of each pixel shall be changed: a mask as large as the image, or null.
  raster::ImagePtr selection = {};
};

class FilterRun {
 public:
  /// Fails where the plug-in doesn't load or the picture doesn't suit it.
  static Outcome<std::unique_ptr<FilterRun>> begin(
      const Description& plugin, const FilterSubject& subject,
      std::shared_ptr<const colour::Conversion> colours);

  /// Lets the plug-in ask the user, in the thread of the windows. `parameters` are those from the
  /// last time, and then the new ones.
  Result askParameters(std::string& parameters);
  /// Without asking, in any thread. Adds HostServices::steps to the progress.
  Outcome<raster::ImagePtr> run(const std::string& parameters, Progress* progress = nullptr);

 private:
  FilterRun(Loaded plugin, const FilterSubject& subject,
            std::shared_ptr<const colour::Conversion> colours);

  void describe(bool changesTransparency);
  int advance();
  int fetch(PluginPixels& pixels, const Rows* from, std::vector<std::uint8_t>& buffer);

  Loaded plugin_;
  FilterSubject subject_;
  std::shared_ptr<const colour::Conversion> colours_;
  HostServices services_;
  PluginFilter block_{};
  std::optional<raster::Builder> result_;
  std::optional<raster::Builder> alpha_;
  std::vector<std::uint8_t> input_, output_, mask_;
  /// What the plug-in is changing now.
  std::optional<PluginPixels> pending_;
};

}  // namespace plugins
