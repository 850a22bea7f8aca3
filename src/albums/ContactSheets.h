// Files of folders on pages: as thumbnails with their names, or one on each page.
#pragma once

#include <memory>
#include <vector>

#include "document/Draft.h"
#include "module/albums/AlbumFiles.h"
#include "module/albums/SheetOptions.h"
#include "module/albums/ShownFiles.h"
#include "print/Paper.h"

namespace albums {

class ContactSheets {
 public:
  /// On upright paper; without a size, on that of new drawings. Sheets with the same `shown` don't
  /// read again what the others have just read.
  ContactSheets(std::vector<AlbumFile> files, SheetOptions options, print::Paper paper = {},
                std::shared_ptr<ShownFiles> shown = std::make_shared<ShownFiles>());

  /// At least one, which is empty when there are no files.
  std::size_t count() const;
  /// All pages, empty.
  const document::Drawing& paper() const { return paper_; }
  /// Also the number of steps that a page counts, the last one too.
  std::size_t filesOnPage() const;
  /// The paper with what is on one of its pages. For any thread; the files are read for it.
  document::Version page(std::size_t number, Progress& progress) const;

 private:
  class Page;

  bool hasHeader(std::size_t page) const;
  /// Within the margins.
  Rect printable() const;
  Rect belowHeader(std::size_t page) const;

  std::vector<AlbumFile> files_;
  SheetOptions options_;
  document::Drawing paper_;
  std::shared_ptr<ShownFiles> shown_;
};

}  // namespace albums
