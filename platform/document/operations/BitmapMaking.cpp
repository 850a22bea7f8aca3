/*
 * Paints objects into one bitmap and puts it in their place. convertToBitmap bounds the wishes and
 * finds out whether the nodes are the key frames of a single moving part; paintInPlace then runs
 * once for everything or once for each key frame. It paints through a registered function, reduces
 * the picture to the wanted colours, builds the new node and lets the old ones give way to it.
 * setPainter has to be called before, or the operation is refused.
 */
#include "document/operations/BitmapMaking.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Strings.h"
#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/FrameChains.h"
#include "document/KeyFrames.h"
#include "document/Making.h"
#include "document/NumberedProperties.h"
#include "document/SeenAsOne.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/TimeLines.h"
#include "fills/Lens.h"
#include "geometry/Shapes.h"
#include "names/texts/bitmap-effects.h"
#include "names/texts/operations.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Palettes.h"

Outcome<document::Nodes> LogConvertToBitmap(const document::Subject& objects,
                                            IDrawConvertToBitmapData data) {
  return document::make(objects, document::Operation::convertToBitmap, data);
}

namespace document {

namespace {

// Null until setPainter is called. convertToBitmap checks it, paintInPlace relies on that check.
PaintObjects paintObjects = nullptr;

// Greys count only with 8 bits: 4 bits always mean a palette. Any depth not listed, 24 among them,
// gives RGB.
raster::Kind kindFor(const IDrawConvertToBitmapData& data) {
  switch (data.bitsPerPixel) {
    case 1:
      return raster::Kind::blackWhite;
    case 4:
      return raster::Kind::palette;
    case 8:
      return data.isGrey ? raster::Kind::grey : raster::Kind::palette;
    case 32:
      return raster::Kind::cmyk;
    default:
      return raster::Kind::rgb;
  }
}

Outcome<raster::ImagePtr> inWantedColours(const raster::Image& image,
                                          const IDrawConvertToBitmapData& data) {
  const raster::Kind kind = kindFor(data);
  raster::Reduction reduction;
  if (data.dithers) reduction.dither = raster::Dither::floydSteinberg;
  // Four bits tell 16 colours apart, so the palette is made from the picture itself to spend them
  // well.
  if (data.bitsPerPixel == 4) reduction.palette = optimisedPalette(image, 16, *data.colours);
  const auto converted = raster::converted(image, kind, *data.colours, reduction);
  if (!converted) return converted;
  raster::Properties properties = (*converted)->properties();
  // Only RGB and CMYK pictures get a profile; greys, palettes and black and white go without, even
  // when one is wanted.
  if (data.hasProfile && kind == raster::Kind::rgb) properties.profile = data.colours->space().rgb;
  if (data.hasProfile && kind == raster::Kind::cmyk) {
    properties.profile = data.colours->space().cmyk;
  }
  return (*converted)->with(std::move(properties));
}

}  // namespace

PixelSize pixelsIn(const Rect& area, int dotsPerInch) {
  const auto pixels = [&](std::int64_t length) {
    // Half an inch at 300 dots gives 150 pixels. The count is bounded while it is still a double,
    // so that a huge area can't overflow the int, and an area without width still gets one pixel.
    const double count = std::round(double(length) * dotsPerInch / unitsPerInch);
    return static_cast<int>(std::clamp(count, 1.0, double(raster::longestSide)));
  };
  return {pixels(area.width()), pixels(area.height())};
}

std::uint64_t bytesOfBitmap(PixelSize size, int bitsPerPixel) {
  // Widened to 64 bits before multiplying, as big pictures exceed 32. 100 by 100 pixels of 1 bit
  // take 1250 bytes; rows aren't padded, and a broken byte is dropped.
  return std::uint64_t(size.width) * std::uint64_t(size.height) * std::uint64_t(bitsPerPixel) / 8;
}

std::uint64_t bytesToMake(PixelSize size, int bitsPerPixel) {
  // It is painted in RGB with transparency first.
  return bytesOfBitmap(size, 32 + bitsPerPixel);
}

void setPainter(PaintObjects painter) {
  paintObjects = painter;
}

/// The key frames of a part that flies, if no other is meant.
static std::vector<NodeId> onlySequence(const Work& work) {
  // One key frame among the nodes is enough to find its whole sequence, including key frames that
  // aren't among the nodes.
  const auto flying = std::ranges::find_if(
      work.nodes, [&](NodeId id) { return isKeyFrame(work.version(), work.node(id)); });
  if (flying == work.nodes.end()) return {};
  std::vector<NodeId> sequence = sequenceOf(work.version(), work.node(*flying));
  // Effect groups may come along, but any other object outside the sequence makes the answer
  // empty, and everything is painted as one picture of the active frame.
  const bool isAlone = std::ranges::all_of(work.nodes, [&](NodeId id) {
    return isEffectGroup(work.node(id)) || std::ranges::count(sequence, id) > 0;
  });
  return isAlone ? sequence : std::vector<NodeId>();
}

/// What the nodes of the work show in a frame becomes one picture.
static Result paintInPlace(Work& work, const IDrawConvertToBitmapData& data, int frame) {
  PaintedObjects painted;
  const Result done =
      operations::runLongWork(loadString(texts::bitmapPainting), [&](Progress& progress) -> Result {
        // Painted as the version stands at the given frame, which for a key frame need not be the
        // active one.
        const auto made = paintObjects(work.version().atFrame(frame), work.nodes, data, &progress);
        if (made) painted = *made;
        return made.result();
      });
  if (!done) return done;
  const auto image = inWantedColours(*painted.image, data);
  if (!image) return image.result();

  const Rect& area = painted.area;
  auto details = std::make_shared<Details>();
  details->image = *image;
  // The box starts at the origin, with its top at the height because y grows upwards. The
  // translation further down moves it to the painted area.
  details->imageBox = {0, toUnit(double(area.height())), toUnit(double(area.width())), 0};
  // One object stays the part that it was.
  NodeId alone = noNode;
  if (const Node* const only = onlyObject(work.version(), work.nodes)) {
    alone = only->id;
    details->name = only->name();
    if (const Details* const own = only->details.get()) {
      details->data = own->data;
      // How clear it is, it says itself by now; not how it meets what lies behind.
      const fills::Transparency* const clear = own->transparency.get();
      if (clear && clear->part == fills::Transparency::Part::all && data.isTransparent &&
          clear->mergeMode != fills::MergeMode::normal)
        details->transparency = std::make_shared<const fills::Transparency>(
            fills::Transparency{.start = 0, .mergeMode = clear->mergeMode});
      // Where it leads to, and how links find it.
      details->properties.insert(own->properties.lower_bound(webAddressProperty),
                                 own->properties.upper_bound(anchorNameProperty));
    }
  }
  // Text that made way for any part of it makes way for the whole.
  for (const NodeId id : work.nodes) {
    forEachWithin(work.version(), work.node(id), [&](const Node& each) {
      if (!details->wrap && each.details) details->wrap = each.details->wrap;
    });
  }
  // Place and times are read while the old objects are still there; afterwards they couldn't be
  // told any more.
  const NodeId beside = placeOfWhole(work.version(), work.stacked());
  setTimeLine(*details, timesOfAll(work.version(), work.nodes, beside));
  Node bitmap;
  bitmap.treeNodeType = TreeNodeType::object;
  bitmap.pathType = PathType::bitmap;
  bitmap.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  bitmap.transformation = Matrix::translation(area.left, area.bottom);
  bitmap.details = std::move(details);
  const NodeId made = work.draft.add(std::move(bitmap), Spot::directlyInFrontOf(work.node(beside)));
  // First what effects have made: it is painted, and isn't made once more of the picture.
  std::vector<NodeId> gone = work.nodes;
  std::ranges::stable_partition(gone, [&](NodeId id) { return isEffectGroup(work.node(id)); });
  takeWordsAlong(work.draft, gone, true);
  // Nor in clones, which show the picture, too.
  for (const NodeId id : gone) {
    if (alone == noNode || !isEffectGroup(work.node(id))) continue;
    for (const NodeId effect : clonesOf(work.version(), work.node(id))) {
      const std::vector<NodeId> shapes = controlsOf(work.node(effect));
      const Node* const shape = shapes.empty() ? nullptr : work.draft.find(shapes.front());
      // A clone's effect goes only if its shape still follows the object that is replaced. A clone
      // with a shape of its own won't show the picture and keeps its effect.
      if (shape && masterOf(*shape) == alone && !shape->details->links.own.shape)
        work.draft.remove(effect);
    }
  }
  for (const NodeId id : gone)
    giveWay(work.draft, id, made, id == alone ? Succession::replaced : Succession::joined);
  work.result = {made};
  return {};
}

Result operations::convertToBitmap(Work& work, IDrawConvertToBitmapData& data) {
  if (!paintObjects || work.nodes.empty()) return refused(texts::operationNothingToPaint);
  // Written back into the data, so that the painter sees the bounded value too.
  data.dotsPerInch = std::clamp(data.dotsPerInch, fewestDots, mostDots);
  // Black and white have nothing in between: nothing shines through, and pale lines would vanish.
  if (data.bitsPerPixel == 1) data.isTransparent = data.antialiased = false;
  const int now = work.version().data().shownFrames.active;
  const std::vector<NodeId> sequence = onlySequence(work);
  if (sequence.empty()) return paintInPlace(work, data, now);
  // It goes on flying.
  std::vector<NodeId> made;
  for (const NodeId keyFrame : sequence) {
    // paintInPlace works on the nodes of the work, so they are narrowed to this key frame and the
    // effects on it alone.
    work.nodes = effectsOnAlone(work.version(), work.node(keyFrame));
    work.nodes.push_back(keyFrame);
    const int frame = spanOf(work.version(), work.node(keyFrame)).first;
    if (const Result painted = paintInPlace(work, data, frame); !painted) return painted;
    // The result is the picture of the last key frame that starts no later than the active frame,
    // or the first if none does. With starts at 0, 10 and 20 and frame 12 active, it is the one
    // from 10.
    if (made.empty() || frame <= now) made = *work.result;
  }
  work.result = made;
  return {};
}

}  // namespace document
