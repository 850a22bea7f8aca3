#include "filters/exchange/DrawingFilter.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "filters/PagePicture.h"
#include "filters/exchange/CodePages.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/ReadApart.h"
#include "names/texts/drawing.h"

namespace filters {
namespace {

/// The part of the drawing that is asked for; of formats with one page the one that is active.
display::Extract extractOf(const WriteRequest& request, const Drawing& drawing, bool holdsPages) {
  display::Extract extract;
  extract.pages = request.pages;
  if (extract.pages.empty() && (!holdsPages || !request.objects.empty())) {
    extract.pages = {drawing.content.version.data().activePage};
  }
  extract.only = request.objects;
  std::ranges::sort(extract.only);
  extract.onlyPrintable = request.onlyPrintable;
  return extract;
}

std::string startOf(const InputFile& file) {
  auto start = file.read(0, std::min<std::uint64_t>(file.size(), 4096));
  return start ? std::move(*start) : std::string();
}

}  // namespace

bool DrawingFilter::recognises(const InputFile& file) const {
  return parts_.isStart && parts_.isStart(startOf(file));
}

Outcome<Header> DrawingFilter::readHeader(const InputFile&) const {
  // The size of a drawing is known only when it has been read.
  return Header();
}

Outcome<Content> DrawingFilter::read(const InputFile& file, const ReadRequest& request,
                                     Progress& progress) const {
  int codePage = parts_.hasCodePage ? request.codePage : 0;
  if (codePage == 0 && parts_.codePageOf) codePage = parts_.codePageOf(startOf(file));
  if (codePage == 0) return readAsItIs(file, request, progress);
  const auto copy = inUtf8(file, codePage);
  if (!copy) return request.codePage == 0 ? readAsItIs(file, request, progress) : copy.result();
  const auto text = InputFile::open(copy->path());
  return text ? readAsItIs(*text, request, progress) : text.result();
}

Outcome<Content> DrawingFilter::readAsItIs(const InputFile& file, const ReadRequest& request,
                                           Progress& progress) const {
  DrawingBuilder builder(request.look);
  if (const Result read = foreign::readApart(parts_.reader, file, builder, progress); !read.ok()) {
    return read;
  }
  auto made = builder.finish();
  if (!made) return made.result();
  Drawing drawing;
  drawing.content = *std::move(made);
  drawing.losses = builder.losses();
  return Content(std::move(drawing));
}

static Rect areaOfObjects(const document::Version& version, const WriteRequest& request) {
  if (request.objects.empty()) return {};
  return areaOf(version, {.objects = request.objects, .cropsToPage = request.cropsToPage});
}

Result DrawingFilter::write(const std::filesystem::path& path, const WriteRequest& request,
                            Progress& progress) const {
  const auto* drawing = std::get_if<Drawing>(&request.content);
  if (!drawing) return Result::failure(loadString(texts::formatNoDrawing));
  const auto writer = parts_.writer(request);
  const auto extract = extractOf(request, *drawing, format().holdsPages);
  const document::Version& version = drawing->content.version;
  const FeedOptions options{.colours = request.colours,
                            .sharpestMitre = request.sharpestMitre,
                            .flattens = parts_.lacks.has(foreign::Feature::transparency) &&
                                        !parts_.lacks.has(foreign::Feature::pictures),
                            .area = areaOfObjects(version, request)};
  if (!feed(version, extract, *writer, options, &progress)) {
    return Result::failure(loadString(texts::drawingCancelled), ECANCELED);
  }
  return replaceFile(path, 0, [&](const Sink& sink) { return writer->finish(sink); });
}

std::vector<std::string> DrawingFilter::losses(const WriteRequest& request,
                                               Progress& progress) const {
  const auto* drawing = std::get_if<Drawing>(&request.content);
  if (!drawing || parts_.lacks.isEmpty()) return {};
  foreign::Survey survey;
  // What only a picture can show is not looked at closely.
  const FeedOptions coarse{.resolution = Resolution::perInch(10)};
  feed(drawing->content.version, extractOf(request, *drawing, true), survey, coarse, &progress);
  return (survey.found() & parts_.lacks).asLosses();
}

ComPtr<IDispatch> DrawingFilter::options() const {
  return parts_.options ? parts_.options() : ComPtr<IDispatch>();
}

}  // namespace filters
