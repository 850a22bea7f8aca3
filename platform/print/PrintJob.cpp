#include "print/PrintJob.h"

#include <algorithm>
#include <cerrno>

#include "base/Files.h"
#include "base/Strings.h"
#include "document/PageData.h"
#include "filters/WFilterManager.h"

namespace print {

namespace {

constexpr int pdf = 1346;

using document::NodeId;

const document::PageData& sizeOf(const Job& job, NodeId page) {
  return *job.drawing.version.find(page)->details->page;
}

/// Some of the pages, on their sheets.
Outcome<TemporaryFile> sheetsOf(const Job& job, const std::vector<NodeId>& pages,
                                Progress& progress) {
  auto file = TemporaryFile::create(".pdf");
  if (!file) return file;
  const filters::WriteRequest request{.content = filters::Drawing{.content = job.drawing},
                                      .pages = pages,
                                      .objects = job.objects,
                                      .onlyPrintable = true};
  const filters::Filter& writer = *WFilterManager::instance().find(pdf);
  if (Result written = writer.write(file->path(), request, progress); !written) return written;
  if (job.layout.isPlain()) return file;
  auto sheets = TemporaryFile::create(".pdf");
  if (!sheets) return sheets;
  if (Result laid = laySheets(file->path(), job.layout, sheets->path()); !laid) return laid;
  return sheets;
}

/// Pages of one size after the other: a printer takes one size of paper for each order.
Result sendBySize(const Job& job, Progress& progress) {
  auto page = job.pages.begin();
  while (page != job.pages.end()) {
    const document::PageData& size = sizeOf(job, *page);
    const auto end = std::find_if(page, job.pages.end(), [&](NodeId other) {
      return sizeOf(job, other).width != size.width || sizeOf(job, other).height != size.height;
    });
    const auto sheets = sheetsOf(job, {page, end}, progress);
    if (!sheets) return sheets.result();
    Order order = job.order;
    const bool isOwnSize = job.layout.paperWidth == 0;
    order.width = isOwnSize ? size.width : job.layout.paperWidth;
    order.height = isOwnSize ? size.height : job.layout.paperHeight;
    if (progress.isCancelled()) return Result::failure(loadString("drawing.cancelled"), ECANCELED);
    if (Result sent = send(sheets->path(), order); !sent) return sent;
    page = end;
  }
  return {};
}

}  // namespace

Result run(const Job& job, Progress& progress) {
  if (!job.order.printer.empty()) return sendBySize(job, progress);
  const auto sheets = sheetsOf(job, job.pages, progress);
  if (!sheets) return sheets.result();
  constexpr std::uint64_t largest = std::uint64_t(4) << 30;
  const auto bytes = readFile(sheets->path(), largest);
  return bytes ? replaceFile(job.file, *bytes) : bytes.result();
}

bool hasPrintableContent(const document::Version& version) {
  const auto shows = [&version](const document::Node& page) {
    bool found = false;
    version.forEachChild(page, [&](const document::Node& layer) {
      found = found || (layer.flags.printable && !layer.children.isEmpty());
    });
    return found;
  };
  return shows(version.masterPage()) ||
         std::ranges::any_of(version.pages(),
                             [&](const document::Node* page) { return shows(*page); });
}

}  // namespace print
