/*
 * Turns a selection into clipboard data of several formats, and such data back into objects.
 * offerSelection() takes a snapshot at once and gives it to functions that make the bytes when a
 * format is asked for. In pasteData() a list of files goes to placeFiles(), and all else through
 * read(), which yields a drawing for placeObjects(). Formats of other programs pass through a
 * filter and a temporary file, except that textOf() puts copied text together itself. A failed
 * conversion gives empty bytes when offering, and a failed result when pasting.
 */
#include "module/docservices/DrawingClipboard.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/Extract.h"
#include "document/TextFrames.h"
#include "filters/NativeFile.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/docservices/Placing.h"
#include "module/docview/WVGDoc.h"
#include "text/Layout.h"
#include "text/Story.h"

namespace {

/// A whole file of this program's format.
constexpr std::string_view drawingFormat = "NubixDrawFile";

/// What other programs offer and take, the best first, with the number of its filter.
struct Exchange {
  std::string_view format;
  int filter;
  const char* ending;
};
// The order decides in read(): data offered both as PDF and as PNG are taken as PDF.
constexpr Exchange exchanges[] = {
    {formats::svg, 1345, ".svg"},  {"application/pdf", 1346, ".pdf"},
    {"image/x-emf", 1300, ".emf"}, {formats::richText, 1348, ".rtf"},
    {formats::text, 1347, ".txt"}, {"image/png", 802, ".png"},
    {"image/tiff", 772, ".tif"},   {"image/jpeg", 774, ".jpg"},
};
/// Made of every selection; texts only where there are some.
constexpr std::string_view offered[] = {formats::svg, "application/pdf", "image/png"};

// The format must be in the table, as the search result isn't tested. Whatever is added to
// offered[] needs a row in exchanges[] too.
const Exchange& exchangeOf(std::string_view format) {
  return *std::ranges::find(exchanges, format, &Exchange::format);
}

/// The selected objects alone, and their drawing while it still was whole.
struct Copied {
  document::Drawing whole;
  std::vector<document::NodeId> objects;
  document::NodeId page;

  // Extracts anew at each call, so this work is done when the data are asked for and not when the
  // user copies.
  document::Drawing drawing() const { return document::extracted(whole, {page}, objects); }
};

std::string nativeBytes(const Copied& copied) {
  Progress progress;
  const auto storage = filters::toStorage({.content = copied.drawing()}, progress);
  std::string bytes;
  if (storage) {
    bytes.reserve(storage->writtenSize());
    (void)storage->write([&bytes](std::string_view part) {
      bytes += part;
      return Result();
    });
  }
  return bytes;
}

std::string exchangeBytes(const Copied& copied, std::string_view format) {
  constexpr std::uint64_t largest = 1 << 30;
  const Exchange& exchange = exchangeOf(format);
  const filters::Filter* filter = WFilterManager::instance().find(exchange.filter);
  const auto file = TemporaryFile::create(exchange.ending);
  if (!filter || !file) return {};
  Progress progress;
  // The filter gets the whole drawing and is told which page and objects to write, whereas
  // nativeBytes() extracts them first.
  const filters::WriteRequest request{.content = filters::Drawing{.content = copied.whole},
                                      .pages = {copied.page},
                                      .objects = copied.objects};
  if (!filter->write(file->path(), request, progress)) return {};
  auto bytes = readFile(file->path(), largest);
  return bytes ? *std::move(bytes) : std::string();
}

std::string textOf(const Copied& copied) {
  std::string text;
  for (const document::NodeId id : copied.objects) {
    const document::Node* node = copied.whole.version.find(id);
    if (!node || !document::isText(*node)) continue;
    // The break goes between two texts, not before the first: "Title" and "Note" become two lines
    // with no empty line above.
    if (!text.empty()) text += '\n';
    text += node->details->layout->story()->text();
  }
  return text;
}

Outcome<filters::Content> readBytes(const Exchange& exchange, std::string_view bytes) {
  const filters::Filter* filter = WFilterManager::instance().find(exchange.filter);
  const auto path = TemporaryFile::create(exchange.ending);
  if (!path) return path.result();
  if (Result written = replaceFile(path->path(), bytes); !written) return written;
  const auto file = InputFile::open(path->path());
  if (!file) return file.result();
  Progress progress;
  return filter->read(*file, {}, progress);
}

// Sets isOwn before anything can fail. If data in the own format can't be read, that is an error,
// and the other formats aren't tried instead.
Outcome<document::Drawing> read(const COleDataObject& data, bool& isOwn) {
  isOwn = data.IsDataAvailable(drawingFormat);
  if (isOwn) {
    auto bytes = data.GetData(drawingFormat);
    if (!bytes) return Result::failure(loadString(29133));
    auto storage = com::Storage::open(*std::move(bytes));
    if (!storage) return storage.result();
    Progress progress;
    auto drawing = filters::fromStorage(*std::move(storage), progress);
    if (!drawing) return drawing.result();
    return std::move(drawing->content);
  }
  for (const Exchange& exchange : exchanges) {
    if (!data.IsDataAvailable(exchange.format)) continue;
    const auto bytes = data.GetData(exchange.format);
    // A format that was promised but yields nothing is passed over for the next. One whose bytes
    // can't be read as content ends the search with that failure.
    if (!bytes || bytes->empty()) continue;
    auto content = readBytes(exchange, *bytes);
    if (!content) return content.result();
    if (auto* drawing = std::get_if<filters::Drawing>(&*content))
      return std::move(drawing->content);
    // A bitmap is made into a drawing here, so that the caller has one kind of result to place.
    return filters::drawingOf(std::get<raster::ImagePtr>(*content));
  }
  return Result::failure(loadString(29133));
}

}  // namespace

COleDataSource offerSelection(const WVGDoc& document) {
  // The functions below share this copy and keep it alive, so later changes to the document don't
  // alter what they deliver.
  const auto copied = std::make_shared<const Copied>(Copied{
      document.snapshot(), document.selection().ids(), document.version().data().activePage});
  COleDataSource source;
  source.DelayRenderData(drawingFormat, [copied] { return nativeBytes(*copied); });
  for (const std::string_view format : offered) {
    source.DelayRenderData(format, [copied, format] { return exchangeBytes(*copied, format); });
  }
  const document::Version& version = copied->whole.version;
  if (std::ranges::any_of(copied->objects, [&version](document::NodeId id) {
        return document::isText(*version.find(id));
      })) {
    source.DelayRenderData(formats::text, [copied] { return textOf(*copied); });
  }
  return source;
}

// Looks at which formats are there without fetching them, so pasteData() can still fail after a
// true.
bool canPaste(const COleDataObject& data) {
  return data.IsDataAvailable(drawingFormat) || data.IsDataAvailable(formats::files) ||
         std::ranges::any_of(exchanges, [&data](const Exchange& exchange) {
           return data.IsDataAvailable(exchange.format);
         });
}

Result pasteData(WVGDoc& document, const COleDataObject& data, std::optional<Point> place) {
  // A list of files wins over everything else that the data hold.
  if (const std::vector<std::string> files = data.files(); !files.empty()) {
    return placeFiles(document, files, place);
  }
  bool isOwn = false;
  const auto drawing = read(data, isOwn);
  if (!drawing) return drawing.result();
  // Has to follow read(), which sets isOwn.
  if (!isOwn && !place) place = middleOfView();
  return placeObjects(document, drawing->version, place);
}
