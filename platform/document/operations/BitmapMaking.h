// Turns objects into one bitmap.
#pragma once

#include <optional>

#include "base/Threads.h"
#include "colour/Conversion.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/Version.h"
#include "raster/Image.h"

namespace document {

struct PaintedObjects {
  raster::ImagePtr image;
  Rect area;  ///< on the page
};

}  // namespace document

struct IDrawConvertToBitmapData {
  static constexpr IID iid = "{72577C0F-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::convertToBitmap};
  /// 1 for black and white, 4 and 8 for a palette, 24 for RGB, 32 for CMYK.
  int bitsPerPixel = 24;
  /// Greys in place of the palette of 8 bits.
  bool isGrey = false;
  /// Makes up lacking colours from others.
  bool dithers = false;
  /// Without white paper behind the objects.
  bool isTransparent = false;
  int dotsPerInch = 300;
  bool antialiased = true;
  /// The picture says what its numbers look like.
  bool hasProfile = false;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  /// Corners of fewer degrees are bevelled.
  double sharpestMitre = 5;
};

Outcome<document::Nodes> LogConvertToBitmap(const document::Subject& objects,
                                            IDrawConvertToBitmapData data);

namespace document {
struct Work;

constexpr int fewestDots = 60;
constexpr int mostDots = 10'000;

/// How many pixels an area gets, and roughly how many bytes they take.
PixelSize pixelsIn(const Rect& area, int dotsPerInch);
std::uint64_t bytesOfBitmap(PixelSize size, int bitsPerPixel);
/// What it takes for a moment to make it.
std::uint64_t bytesToMake(PixelSize size, int bitsPerPixel);

using PaintObjects = Outcome<PaintedObjects> (*)(const Version& version,
                                                 const std::vector<NodeId>& objects,
                                                 const IDrawConvertToBitmapData& wanted,
                                                 const Progress* progress);
/// Registers who can paint. Called once at the start of the program, by the room that does.
void setPainter(PaintObjects painter);

}  // namespace document
namespace document::operations {

Result convertToBitmap(Work& work, IDrawConvertToBitmapData& data);

}  // namespace document::operations
