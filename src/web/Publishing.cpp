#include "module/web/Publishing.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "module/web/PageWriter.h"
#include "module/web/Statistics.h"
#include "raster/Files.h"
#include "raster/Profiles.h"

namespace web {

std::uint64_t PageReport::size() const {
  std::uint64_t all = 0;
  for (const File& file : files) all += file.size;
  return all;
}

const char* endingOf(PictureFormat format) {
  constexpr const char* endings[] = {".jpg", ".gif", ".png"};
  return endings[int(format)];
}

Outcome<std::string> bytesOf(const raster::ImagePtr& image, const PictureChoice& choice,
                             const colour::Conversion& colours) {
  constexpr raster::FileFormat formats[] = {raster::FileFormat::jpeg, raster::FileFormat::gif,
                                            raster::FileFormat::png};
  // Words and paper beside it have the colours that all browsers know.
  const colour::Conversion& plain = *colour::Conversion::plain();
  const colour::ProfilePtr& own = colours.space().rgb;
  const auto told = own && !image->properties().profile
                        ? raster::withoutProfile(*raster::labelled(image, own), plain)
                        : Outcome(image);
  if (!told) return told.result();
  return raster::toBytes(**told, formats[int(choice.format)], plain,
                         {.quality = choice.quality, .interlaced = choice.isInterlaced});
}

std::string firstFileOf(const Publication& publication) {
  if (publication.pages.empty()) return {};
  const std::string& first = publication.pages.front().fileName;
  return publication.settings.hasStatistics ? framesetNameOf(first) : first;
}

Outcome<std::vector<PageReport>> writePages(const Publication& publication, OutputFolder& folder,
                                            Progress& progress) {
  progress.setTotal(publication.pages.size());
  const PageLinks links(publication);
  std::vector<PageReport> reports;
  for (const PageToPublish& page : publication.pages) {
    if (progress.isCancelled()) return Result::cancelled();
    auto report = PageWriter(publication, links, page, folder, progress).write();
    if (!report) return report.result();
    reports.push_back(*std::move(report));
    progress.advance();
  }
  if (!publication.settings.hasStatistics) return reports;
  const auto nameOf = [&](std::size_t i) {
    return i < reports.size() ? framesetNameOf(reports[i].fileName) : std::string();
  };
  for (std::size_t i = 0; i < reports.size(); ++i) {
    const Result written = writeStatistics(reports[i], publication.settings.generator,
                                           i > 0 ? nameOf(i - 1) : "", nameOf(i + 1), folder);
    if (!written) return written;
  }
  return reports;
}

}  // namespace web
