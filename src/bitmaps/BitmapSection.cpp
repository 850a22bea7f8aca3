// What the properties say about a selected bitmap.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PictureLinks.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/ObjectKinds.h"
#include "names/commands.h"
#include "names/texts/dockers.h"
#include "names/texts/status.h"
#include "raster/Image.h"

namespace {

// Makes the single field of a row. The describing function is a template argument, so the address
// of each instance can stand in the table below. The lambda captures nothing and looks up document
// and selection whenever it is asked, so no pointer to a node is kept.
template <auto describe>
std::vector<framework::Field> shown() {
  return {framework::Display{[] {
    const WVGDoc* const document = GetActiveVGDoc();
    const document::Node* const node = document ? document->GetSelectionInfo().single() : nullptr;
    // The describing functions use details and image without a test of their own, so this check
    // has to come before them. Anything else gives an empty text.
    const bool isBitmap = node && node->details && node->details->image;
    return framework::Choice{isBitmap ? describe(*document, *node) : std::string(), ""};
  }}};
}

std::string sizeText(const WVGDoc&, const document::Node& node) {
  const PixelSize size = document::pixelsOf(node);
  return filled(loadString(texts::pixelsOfBitmap),
                {std::to_string(size.width), std::to_string(size.height)});
}

/// "RGB bitmap, 24 bits", and of a palette how many colours it has.
std::string coloursText(const WVGDoc& document, const document::Node& node) {
  const raster::Image& image = *node.details->image;
  // Its file is told elsewhere.
  const std::string kind = document::isLinkedPicture(node)
                               ? FormatBitmapColorModeText(image)
                               : withCapital(kindText(document.version(), node));
  // A palette of 16 colours is told as 16 colours. A duotone is told by its bits per pixel, even
  // if it has a palette.
  if (image.palette() && !image.isDuotone()) {
    return filled(loadString(texts::coloursOfBitmap),
                  {kind, std::to_string(image.palette()->size())});
  }
  return filled(loadString(texts::bitsOfBitmap), {kind, std::to_string(image.bitsPerPixel())});
}

std::string resolutionText(const WVGDoc&, const document::Node& node) {
  return FormatBitmapResolutionText(node);
}

}  // namespace

void registerBitmapSection() {
  registerPropertyPage(
      {.number = propertiesOf::bitmap,
       .caption = texts::barBitmap,
       .suits =
           [](const WSelectionInfo& info) {
             // Goes by the path type and not by selectedBitmap, so that linked bitmaps, which
             // coloursText has a case for, are described too.
             return info.single() && info.single()->pathType == document::PathType::bitmap;
           },
       .rows = {{.label = texts::sizeOfBitmap, .fields = &shown<&sizeText>},
                {.label = texts::kindOfBitmap, .fields = &shown<&coloursText>},
                {.label = texts::resolutionOfBitmap, .fields = &shown<&resolutionText>},
                {cmd::editBitmap,
                 texts::workOnBitmap,
                 {cmd::cropBitmap, cmd::resample, cmd::traceBitmap, cmd::colourMask}}}});
}
