/*
 * Reads a file into a drawing of its own and, in a second step, puts that into the open document,
 * which leaves time between them to choose a place. readForImport() finds the filter, lets the
 * user pick pages, skips empty ones at the front and gathers the losses. placeImport() takes the
 * content from there, makes a single edit of it and selects what can be seen. Each stage hands
 * failures on as they are, and ECANCELED tells a user who declined from a file that is broken.
 */
#include "module/docservices/Importing.h"

#include <cerrno>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PageTree.h"
#include "document/operations/Objects.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/dialogs/Busy.h"
#include "module/dialogs/ImportDialogs.h"
#include "module/docview/WVGDoc.h"

namespace {

using filters::Drawing;
using filters::Filter;

Result cancelled() {
  return Result::failure(loadString("drawing.cancelled"), ECANCELED);
}

/// Counted from 1.
Outcome<std::vector<int>> choosePages(const std::string& name, int count) {
  // With a single page there is nothing to ask, and no dialog appears.
  if (count < 2) return std::vector{1};
  ImportPagesDialog dialog(name, count);
  if (dialog.DoModal() != IDOK) return cancelled();
  return dialog.pages;
}

Outcome<Drawing> drawingOfImages(const Filter& filter, const InputFile& file,
                                 const std::vector<int>& numbers, Progress& progress) {
  std::vector<raster::ImagePtr> images;
  for (const int number : numbers) {
    // People count pages from 1 and filters count images from 0, so page 3 is image 2.
    const auto content = filter.read(file, {.image = number - 1}, progress);
    // One image that fails ends the whole import; no partial drawing is made.
    if (!content) return content.result();
    images.push_back(std::get<raster::ImagePtr>(*content));
  }
  auto drawing = filters::drawingOf(images);
  if (!drawing) return drawing.result();
  return Drawing{.content = std::move(*drawing)};
}

/// Of pictures no more are read than the user wants.
Outcome<Drawing> read(const Filter& filter, const std::string& path, const std::string& name,
                      int codePage) {
  const std::string busy = filled(loadString("busy.reading"), {name});
  // Other formats tell their number of pages only once they are read, so readForImport() asks
  // about pages afterwards. A picture's header tells it beforehand.
  if (filter.format().nature != filters::Format::Nature::picture) {
    return answerStoppable<Outcome<Drawing>>(busy, [&](Progress& progress) {
      return filters::readDrawing(path, progress, {.codePage = codePage});
    });
  }
  const auto file = InputFile::open(path);
  if (!file) return file.result();
  const auto header = filter.readHeader(*file);
  if (!header) return header.result();
  // The question comes before the busy notice, which would otherwise stand while the user is
  // choosing.
  const auto numbers = choosePages(name, header->images);
  if (!numbers) return numbers.result();
  return answerStoppable<Outcome<Drawing>>(
      busy, [&](Progress& progress) { return drawingOfImages(filter, *file, *numbers, progress); });
}

}  // namespace

Outcome<ImportedFile> readForImport(const std::string& path, const ImportOptions& options) {
  // Opened only to learn why it can't be: otherwise a missing file would be reported as an unknown
  // format.
  if (const auto file = InputFile::open(path); !file) return file.result();
  const Filter* filter = WFilterManager::instance().AutosenseFile(path);
  if (!filter) return Result::failure(loadString("import.unknown"));
  const std::string name = std::filesystem::path(path).filename().string();
  auto drawing = read(*filter, path, name, options.codePage);
  if (!drawing) return drawing.result();

  ImportedFile file{{drawing->content.version, {}, options.keepsLayers, name},
                    std::move(drawing->losses)};
  filters::Incoming& content = file.content;
  const std::vector<const document::Node*> pages = content.drawing.pages();
  // The pages of a picture were already chosen in read(), and a text is taken whole, so neither
  // leads to a question here.
  if (filter->format().isText || filter->format().nature == filters::Format::Nature::picture) {
    for (const document::Node* page : pages) content.pages.push_back(page->id);
  } else {
    const auto numbers = choosePages(name, int(pages.size()));
    if (!numbers) return numbers.result();
    for (const int number : *numbers) content.pages.push_back(pages[std::size_t(number - 1)]->id);
  }
  // An empty page can't be placed by hand.
  while (!content.pages.empty() && content.box().isEmpty())
    content.pages.erase(content.pages.begin());
  if (content.pages.empty()) return Result::failure(loadString("import.nothing"));
  // Asked after the pages are settled, since the answer is about what is really brought in.
  if (content.losesHiddenObjects()) file.losses.push_back(loadString("import.lost-hidden"));
  return file;
}

Result placeImport(WVGDoc& document, const filters::Incoming& content, const Matrix& toPlace) {
  // The first page goes onto one that is there already, hence one less: 3 pages brought into a
  // drawing of 5 make 7.
  if (document.version().pages().size() + content.pages.size() - 1 > document::mostPages) {
    return Result::failure(loadString("import.too-many-pages"));
  }
  std::vector<document::NodeId> placed;
  const Result result = document.edit([&](document::Draft& draft) {
    placed = content.putInto(draft, toPlace);
    return Result();
  });
  // After a failed edit the old selection stays as it was.
  if (!result) return result;
  document.TreeMgr()->ClearSel();
  for (const document::NodeId id : placed) {
    // Objects that can't be seen now, such as those on other pages, are left out of the selection.
    if (document.version().isVisible(*document.version().find(id))) {
      document.TreeMgr()->SelectNode(document.handle(id));
    }
  }
  return LogPaste(document);
}

bool isEmptyFile(const std::string& path) {
  std::error_code none;
  // When the size can't be read the answer is the largest number and not 0, so a missing file
  // doesn't count as empty.
  return std::filesystem::file_size(path, none) == 0;
}
