/*
 * Decides whether a file belongs in a media library, and gathers its group and the words for
 * finding it. The filter for the file's name settles the first; the words come from the header of
 * a native drawing or from the first bytes of other formats.
 */
#include "module/mediasearch/MediaDescriber.h"

#include "filters/WFilterManager.h"
#include "module/filters/Importing.h"

namespace mediasearch {

std::optional<medialibrary::MediaDescription> describe(const std::filesystem::path& path) {
  using medialibrary::MediaGroup;
  using Nature = filters::Format::Nature;
  constexpr std::uint64_t readAtStart = 1 << 16;
  const filters::Filter* const filter = WFilterManager::instance().ofName(path);
  // Other programs read these when they are placed.
  if (!filter && (canBeConverted(path.string()) || otherFilesWith(path.string())))
    return medialibrary::MediaDescription();
  if (!filter || !filter->format().canRead || filter->format().isText) return std::nullopt;
  medialibrary::MediaDescription description;
  const Nature nature = filter->format().nature;
  description.group = nature == Nature::picture ? MediaGroup::photos : MediaGroup::clipArt;
  const auto file = InputFile::open(path);
  // A file that can't be opened is left out just like an unsuitable one.
  if (!file) return std::nullopt;
  if (nature == Nature::native) {
    // Without a readable header the file is still described, by its group but with no words.
    if (const auto header = filter->readHeader(*file)) {
      const filters::Summary& summary = header->summary;
      description.words = {summary.title, {summary.title, summary.subject, summary.keywords}};
    }
  } else if (const auto start = file->read(0, std::min(file->size(), readAtStart))) {
    description.words = medialibrary::wordsIn(*start);
  }
  return description;
}

}  // namespace mediasearch
