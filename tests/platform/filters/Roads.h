// The roads on which a drawing leaves the program, to compare what comes out.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "base/Files.h"
#include "filters/NativeFile.h"
#include "filters/ObjectPainter.h"
#include "filters/PagePicture.h"
#include "filters/WFilterManager.h"
#include "raster/Files.h"

class Roads {
 public:
  /// By the name of the road.
  using Bytes = std::map<std::string, std::string>;

  /// Formats with room for one page take the given one, or that on which the user works.
  Bytes take(const filters::Drawing& whole, const std::vector<document::NodeId>& chosen,
             const std::vector<document::NodeId>& pages = {}) {
    Progress progress;
    const filters::Outgoing drawing(whole, {.pages = pages});
    const filters::Outgoing part = drawing.with({.objects = chosen});
    const std::filesystem::path copy = folder_.path() / "copy";
    const Result saved = save(filters::Outgoing(whole).kept(), copy, progress);
    EXPECT_TRUE(saved) << saved.reason();
    const auto again = filters::open(*InputFile::open(copy), progress);
    EXPECT_TRUE(again) << again.reason();
    const auto bitmap = filters::paintObjects(
        whole.content.version, chosen, {.dotsPerInch = dotsFor(whole.content.version, chosen)});
    EXPECT_TRUE(bitmap) << bitmap.reason();
    return {{"thumbnail", filters::thumbnailOf(drawing, 200)},
            {"PNG", written(filters::pngId, drawing)},
            {"SVG", written(filters::svgId, drawing)},
            {"PNG of a part", written(filters::pngId, part)},
            {"SVG of a part", written(filters::svgId, part)},
            {"safety copy", written(filters::svgId, {*again, {.pages = pages}})},
            {"bitmap", *raster::toBytes(*bitmap->image, raster::FileFormat::png,
                                        *colour::Conversion::plain())}};
  }

 private:
  /// Objects that lie far apart get fewer dots: any difference shows in these, too.
  static int dotsFor(const document::Version& version,
                     const std::vector<document::NodeId>& objects) {
    Rect area;
    for (const document::NodeId id : objects) {
      if (const document::Node* const node = version.find(id))
        area.include(version.paintedBox(*node));
    }
    constexpr int usual = 72, mostPixels = 800;
    const std::int64_t longer = std::max({area.width(), area.height(), std::int64_t(1)});
    return int(std::clamp<std::int64_t>(mostPixels * unitsPerInch / longer, 1, usual));
  }

  std::string written(int format, const filters::Outgoing& drawing) {
    const std::filesystem::path file = folder_.path() / "out";
    Progress progress;
    const filters::Filter& filter = *WFilterManager::instance().find(format);
    const auto options = filter.options();
    if (format == filters::pngId) com::put(*options, "Width", std::int32_t(300));
    const Result done = filter.write(file, {.content = drawing, .options = options}, progress);
    EXPECT_TRUE(done) << done.reason();
    return *readFile(file, 1 << 30);
  }

  TemporaryFile folder_ = *TemporaryFile::createFolder();
};
