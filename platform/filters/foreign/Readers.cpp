#include "filters/foreign/Readers.h"

#include "base/Strings.h"
#include "filters/foreign/DxfReader.h"
#include "filters/foreign/EmfReader.h"
#include "filters/foreign/PdfReader.h"
#include "filters/foreign/SvgReader.h"
#include "filters/foreign/TextReader.h"
#include "names/texts/drawing.h"
#include "raster/Files.h"
#include "raster/Transform.h"

namespace foreign {

namespace {

Result readPicture(std::string_view file, Port& port, Wanted wanted) {
  if (wanted.image == noImage) {
    const auto header = raster::readHeader(file);
    if (header) port.header(*header);
    return header.result();
  }
  const auto read = raster::read(file, wanted.image, wanted.longestSide);
  if (!read) return read.result();
  port.beginPage({Rect{0, 1, 1, 0}});
  port.picture({wanted.longestSide > 0 ? raster::reducedTo(*read, wanted.longestSide) : *read, {}});
  port.endPage();
  return {};
}

}  // namespace

Result read(Format format, std::string_view file, Port& port, Wanted wanted) {
  switch (format) {
    case Format::svg:
      return readSvg(file, port);
    case Format::pdf:
      return readPdf(file, port);
    case Format::dxf:
      return readDxf(file, port, wanted.worldScale);
    case Format::emf:
      return readEmf(file, port);
    case Format::text:
      return readPlainText(file, port);
    case Format::rtf:
      return readRtf(file, port);
    case Format::picture:
      return readPicture(file, port, wanted);
    case Format::eps:
    case Format::count:
      break;
  }
  return Result::failure(texts::importDamaged);
}

}  // namespace foreign
