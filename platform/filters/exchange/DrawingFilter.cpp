#include "filters/exchange/DrawingFilter.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/ReadApart.h"

namespace filters {
namespace {

/// The part of the drawing that is asked for; of formats with one page the one that is active.
display::Extract extractOf(const WriteRequest& request, const Drawing& drawing, bool holdsPages) {
  display::Extract extract;
  extract.pages = request.pages;
  if (extract.pages.empty() && !holdsPages) {
    extract.pages = {drawing.content.version.data().activePage};
  }
  extract.only = request.objects;
  std::ranges::sort(extract.only);
  extract.onlyPrintable = request.onlyPrintable;
  return extract;
}

}  // namespace

bool DrawingFilter::recognises(const InputFile& file) const {
  const auto start = file.read(0, std::min<std::uint64_t>(file.size(), 4096));
  return start && parts_.isStart && parts_.isStart(*start);
}

Outcome<Header> DrawingFilter::readHeader(const InputFile&) const {
  // The size of a drawing is known only when it has been read.
  return Header();
}

Outcome<Content> DrawingFilter::read(const InputFile& file, const ReadRequest&,
                                     Progress& progress) const {
  DrawingBuilder builder;
  if (const Result read = foreign::readApart(parts_.reader, file, builder, progress); !read.ok()) {
    return read;
  }
  auto made = builder.finish();
  if (!made) return made.result();
  Drawing drawing;
  drawing.content = *std::move(made);
  for (const foreign::Loss loss : builder.losses()) {
    drawing.losses.push_back(loadString("import.lost-" + std::to_string(static_cast<int>(loss))));
  }
  return Content(std::move(drawing));
}

Result DrawingFilter::write(const std::filesystem::path& path, const WriteRequest& request,
                            Progress& progress) const {
  const auto* drawing = std::get_if<Drawing>(&request.content);
  if (!drawing) return Result::failure(loadString("format.no-drawing"));
  const auto writer = parts_.writer(request);
  const auto extract = extractOf(request, *drawing, format().holdsPages);
  if (!feed(drawing->content.version, extract, *writer, {.colours = request.colours}, &progress)) {
    return Result::failure(loadString("drawing.cancelled"), ECANCELED);
  }
  return replaceFile(path, 0, [&](const Sink& sink) { return writer->finish(sink); });
}

std::vector<std::string> DrawingFilter::losses(const WriteRequest& request,
                                               Progress& progress) const {
  std::vector<std::string> texts;
  const auto* drawing = std::get_if<Drawing>(&request.content);
  if (!drawing) return texts;
  foreign::Survey survey;
  display::Extract all;
  all.pages = request.pages;
  all.only = request.objects;
  std::ranges::sort(all.only);
  feed(drawing->content.version, all, survey, {}, &progress);
  const foreign::Features lost = survey.found() & parts_.lacks;
  for (int i = 0; i < static_cast<int>(foreign::Feature::count); ++i) {
    if (lost.has(static_cast<foreign::Feature>(i))) {
      texts.push_back(loadString("export.lost-" + std::to_string(i)));
    }
  }
  return texts;
}

ComPtr<IDispatch> DrawingFilter::options() const {
  return parts_.options ? parts_.options() : ComPtr<IDispatch>();
}

}  // namespace filters
