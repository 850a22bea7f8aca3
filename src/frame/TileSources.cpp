#include "module/frame/TileSources.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/controls/Busy.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/transfer/ClipboardFormats.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "names/texts/panels.h"

namespace {

using panels::TileSource;

Outcome<TileSource> read(const std::filesystem::path& file, const std::string& name) {
  const auto drawing = answerStoppable<Outcome<filters::Drawing>>(
      filled(loadString(texts::tilesReading), {name}),
      [&file](Progress& progress) { return filters::readDrawing(file, progress); });
  if (!drawing) return drawing.result();
  return TileSource{name, drawing->content.version};
}

}  // namespace

Outcome<TileSource> tileOfFile(const std::filesystem::path& file) {
  return read(file, file.filename().string());
}
Outcome<TileSource> askForTileFile() {
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = loadString(texts::pictureTitle);
  dialog.types = readableTypes([](const filters::Format& format) { return !format.isText; });
  if (dialog.DoModal() != IDOK) return Result::cancelled();
  auto source = tileOfFile(dialog.GetPathName());
  // By which macros can load it again.
  if (source) source->name = dialog.GetPathName();
  return source;
}

Outcome<TileSource> tileOnClipboard() {
  const std::string name = loadString(texts::tilesCopied);
  const COleDataObject data = COleDataObject::clipboard();
  const std::any attached = data.attached();
  if (const auto* own = std::any_cast<std::shared_ptr<const ZAdadSrvrItem>>(&attached)) {
    TileSource source{name, (*own)->version(), (*own)->objects()};
    std::ranges::sort(source.objects);
    return source;
  }
  for (const PasteFormat* format : pasteFormatsOf(data)) {
    using Kind = PasteFormat::Kind;
    if (format->kind == Kind::text || format->kind == Kind::files ||
        format->kind >= Kind::embeddedFiles) {
      continue;
    }
    const std::optional<std::string> bytes = data.GetData(format->format);
    const auto file = TemporaryFile::create("");
    if (!bytes || !file || !replaceFile(file->path(), *bytes)) continue;
    if (auto source = read(file->path(), name)) return source;
  }
  return Result::failure(texts::tilesNothingCopied);
}
