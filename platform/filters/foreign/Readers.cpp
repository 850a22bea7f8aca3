/*
 * Turns the bytes of a foreign file into calls on a port. read() picks the reader by format and
 * hands back its Result; pictures are handled here, where the header is looked at first, so that
 * one too large is refused before its pixels are read.
 */
#include "filters/foreign/Readers.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/DxfReader.h"
#include "filters/foreign/EmfReader.h"
#include "filters/foreign/PdfReader.h"
#include "filters/foreign/SvgReader.h"
#include "filters/foreign/TextReader.h"
#include "names/texts/drawing.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "raster/Transform.h"

namespace foreign {

namespace {

/// Of all the pixels of a picture, which lie in the memory of two processes for a moment.
constexpr std::uint64_t mostPixelBytes = 1'000'000'000;

Result readPicture(std::string_view file, Port& port, Wanted wanted) {
  if (wanted.image == noImage) {
    const auto header = raster::readHeader(file);
    if (header) port.header(*header);
    return header.result();
  }
  if (const auto header = raster::readHeader(file); header && wanted.longestSide == 0) {
    const PixelSize size = header->size;
    // A single pixel is built just to learn how many planes the builder gives this kind; if that
    // fails, the header's count is used.
    const auto pixel = raster::Builder::make(header->kind, {1, 1}, header->planes);
    const std::uint64_t row =
        raster::rowBytes(header->kind, size.width, pixel ? pixel->planes() : header->planes);
    // How many pixels fit: where a row of 1000 takes 4000 bytes, this is 250 million, and the
    // message names 250. The lower bound of 1 keeps an empty row from dividing by zero.
    const std::uint64_t most =
        mostPixelBytes * std::uint64_t(size.width) / std::max<std::uint64_t>(row, 1);
    if (std::uint64_t(size.width) * std::uint64_t(size.height) > most) {
      return Result::failure(filled(loadString(texts::importPictureTooLarge),
                                    {std::to_string(size.width), std::to_string(size.height),
                                     std::to_string(most / 1'000'000)}));
    }
  }
  const auto read = raster::read(file, wanted.image, wanted.longestSide);
  if (!read) return read.result();
  // Begun only once the picture is read, so that a failure leaves no open page in the port.
  port.beginPage({Rect{0, 1, 1, 0}});
  port.picture({wanted.longestSide > 0 ? raster::reducedTo(*read, wanted.longestSide) : *read, {}});
  port.endPage();
  return {};
}

}  // namespace

Result read(Format format, std::string_view file, Port& port, Wanted wanted) {
  switch (format) {
    case Format::svg:
      return readSvg(file, port, wanted.worldScale > 0);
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
  // EPS asked for as itself ends here too, as does a value outside the enum.
  return Result::failure(texts::importDamaged);
}

}  // namespace foreign
