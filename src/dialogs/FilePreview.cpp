/*
 * Finds the filter for a file, reads its header and makes a small picture and a few lines of text,
 * which the dialog shows whenever the file name changes. `FilePreview::of` leads through the steps
 * and gives up early when there is no filter, file or header.
 */
#include "module/dialogs/FilePreview.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/WFilterManager.h"
#include "raster/Files.h"
#include "windows/controls/CStatic.h"

namespace {

constexpr int previewPage = 9106;
constexpr int pictureLabel = 100;
constexpr int aboutLabel = 101;
constexpr int longestSide = 256;

CBitmap bitmapOf(const raster::ImagePtr& image) {
  // 1000 by 600 pixels are halved twice, to 250 on the longer side, as 500 is still more than 256.
  int halvings = 0;
  while (std::max(image->width(), image->height()) >> halvings > longestSide) ++halvings;
  const auto picture = image->picture(halvings, *colour::Conversion::plain());
  return {{picture->width, picture->height}, picture->pixels};
}

/// Small enough to be decoded while the user moves through a list.
CBitmap pictureIn(const filters::Filter& filter, const InputFile& file,
                  const filters::Header& header) {
  constexpr std::uint64_t largest = 8 << 20;
  // A thumbnail in the header wins; if it cannot be decoded, the file itself is not tried.
  if (!header.thumbnail.empty()) {
    const auto image = raster::read(header.thumbnail);
    return image ? bitmapOf(*image) : CBitmap();
  }
  if (filter.format().nature != filters::Format::Nature::picture || file.size() > largest)
    return {};
  const auto bytes = file.read(0, std::size_t(file.size()));
  // A failed read is carried on as a failed outcome, so that one test below serves both.
  const auto image = bytes ? raster::read(*bytes) : Outcome<raster::ImagePtr>(bytes.result());
  return image ? bitmapOf(*image) : CBitmap();
}

std::string aboutText(const filters::Filter& filter, const filters::Header& header) {
  std::string text = loadString("format." + std::to_string(filter.format().id));
  const auto add = [&text](const std::string& line) {
    if (!line.empty()) text += '\n' + line;
  };
  add(header.summary.title);
  add(header.summary.subject);
  add(header.summary.keywords);
  // A width of 0 gets no line about the size.
  if (header.size.width > 0) {
    add(filled(loadString("file.pixels"),
               {std::to_string(header.size.width), std::to_string(header.size.height)}));
  }
  return text;
}

}  // namespace

FilePreview FilePreview::of(const std::string& path) {
  const filters::Filter* filter = WFilterManager::instance().AutosenseFile(path);
  const auto file = InputFile::open(path);
  if (!filter || !file) return {};
  const auto header = filter->readHeader(*file);
  // The reason for the failure stands in place of the description.
  if (!header) return {{}, header.reason()};
  return {pictureIn(*filter, *file, *header), aboutText(*filter, *header)};
}

PreviewingFileDialog::PreviewingFileDialog(For purpose) : CFileDialog(purpose) {
  // The controls that `OnFileNameChange` fills lie on this page, not on the dialog itself.
  options = &page_;
  optionsTemplate = previewPage;
}

void PreviewingFileDialog::OnFileNameChange(const std::string& path) {
  // An empty path clears what the last file showed.
  const FilePreview preview = path.empty() ? FilePreview() : FilePreview::of(path);
  page_.GetDlgItem<CStatic>(pictureLabel)->SetBitmap(preview.picture);
  page_.SetDlgItemText(aboutLabel, preview.about);
}
