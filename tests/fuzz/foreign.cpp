// The formats of other programs, but for PostScript. Any of their files can be put into the folder.
#include "filters/foreign/DxfWriter.h"
#include "filters/foreign/EmfWriter.h"
#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/SvgWriter.h"
#include "filters/foreign/apart/Records.h"
#include "filters/foreign/emf/WindowsMetafile.h"
#include "fuzz/Fuzz.h"
#include "fuzz/Import.h"
#include "platform/filters/foreign/Samples.h"

using foreign::Format;

namespace {

constexpr std::string_view recordsMark = "RECORDS";

Format formatOf(std::string_view file) {
  const auto has = [&](std::string_view word) {
    return file.substr(0, 400).find(word) != file.npos;
  };
  if (raster::formatOf(file)) return Format::picture;
  if (has("%PDF")) return Format::pdf;
  if (has(" EMF") || foreign::emf::isWindowsMetafile(file)) return Format::emf;
  if (has("SECTION")) return Format::dxf;
  if (has("\\rtf")) return Format::rtf;
  return has("<svg") || has("<?xml") || has("\x1F\x8B") ? Format::svg : Format::text;
}

}  // namespace

std::vector<std::string> fuzz::examples() {
  std::vector<std::string> files = exampleFiles(false);
  for (const auto& writer : {foreign::makeSvgWriter(), foreign::makePdfWriter(),
                             foreign::makeDxfWriter(), foreign::makeEmfWriter()}) {
    foreign::drawSample(*writer);
    files.push_back(fileOf(*writer));
  }
  using enum raster::FileFormat;
  for (const raster::FileFormat format : {png, jpeg, tiff, gif, bmp}) {
    files.push_back(
        *toBytes(*foreign::colouredSquares(true), format, *colour::Conversion::plain()));
  }
  files.push_back(
      "Gr\xF6\xDF"
      "e\r\n\tM8");
  std::string& records = files.emplace_back(recordsMark);
  foreign::apart::RecordWriter writer([&](std::string_view bytes) { records += bytes; });
  foreign::drawSample(writer);
  writer.finish({});
  return files;
}

void fuzz::read(std::string_view input) {
  if (input.starts_with(recordsMark)) return importRecords(input.substr(recordsMark.size()));
  importFile(formatOf(input), input);
}
