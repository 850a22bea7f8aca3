#include "filters/NativeFilter.h"

#include "base/Strings.h"
#include "filters/NativeFile.h"
#include "filters/Saving.h"
#include "filters/WFilterManager.h"
#include "names/texts/drawing.h"

namespace filters {

NativeFilter::NativeFilter()
    : Filter({.id = WFilterManager::nativeId,
              .endings = {".plx", ".kvd", ".pxt", ".nsl", ".pat"},
              .nature = Format::Nature::native,
              .holdsPages = true,
              .holdsKeywords = true}) {}

bool NativeFilter::recognises(const InputFile& file) const {
  return isDrawing(file);
}

Outcome<Header> NativeFilter::readHeader(const InputFile& file) const {
  auto told = preview(file);
  if (!told) return told.result();
  Header header;
  header.summary = std::move(told->summary);
  header.thumbnail = std::move(told->thumbnail);
  return header;
}

Outcome<Content> NativeFilter::read(const InputFile& file, const ReadRequest&,
                                    Progress& progress) const {
  auto drawing = open(file, progress);
  if (!drawing) return drawing.result();
  return Content(*std::move(drawing));
}

Result NativeFilter::write(const std::filesystem::path& path, const WriteRequest& request,
                           Progress& progress) const {
  if (!std::holds_alternative<Outgoing>(request.content))
    return Result::failure(texts::formatNoDrawing);
  // With a picture of what it shows now.
  return save(*this, path, request, {}, progress).result();
}

}  // namespace filters
