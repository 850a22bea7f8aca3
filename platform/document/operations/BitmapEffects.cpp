/*
 * Runs bitmap effects named in a text and changes the canvas of bitmaps. applyBitmapEffect takes
 * the parts of the text one by one: for a part that the catalogue knows, makeRest works out the
 * pixels still lacking, and change puts them into the draft and recolours drawn objects if the
 * effect is one for colours. Any other part goes to a handler that setOtherEffects can replace.
 * The pixels travel between these steps in a map from node to result, which must hold results of
 * the current part alone. Long computing goes through runLongWork, whose runner can be replaced as
 * well.
 */
#include "document/operations/BitmapEffects.h"

#include <unordered_map>
#include <utility>

#include "base/Text.h"
#include "document/ColourMasks.h"
#include "document/CutOff.h"
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/Looks.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/Reach.h"
#include "document/Repainting.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/preferences/WPrefsDoc.h"
#include "names/texts/operations.h"
#include "raster/Transform.h"
#include "raster/effects/Catalogue.h"
#include "raster/effects/Scans.h"

Result LogBmpFx(const document::Subject& bitmaps, IDrawBitmapEffectData data) {
  return document::log(bitmaps, document::Operation::bitmapEffect, data);
}

Result LogBitmapInflate(const document::Subject& bitmaps, IDrawBitmapInflateData data) {
  return document::log(bitmaps, document::Operation::resizeCanvas, data);
}

namespace document::operations {

namespace {

/// What is cut off must not move the rest.
Outcome<NewPixels> croppedPage(const raster::Image& image, const Outcome<raster::ImagePtr>& turned,
                               const raster::effects::Run& run) {
  if (!turned) return turned.result();
  const auto content = drawnArea(**turned, run);
  const auto kept = content ? raster::cropped(**turned, *content) : content.result();
  if (!kept) return kept.result();
  // The turned picture counts as centred on the old one, so half the difference in size is where
  // the old corner lies in it. With 100 pixels before and 140 after, left is 20, and content that
  // starts at 30 in the turned picture starts at 10 in the old one.
  const int left = ((*turned)->width() - image.width()) / 2;
  const int top = ((*turned)->height() - image.height()) / 2;
  return NewPixels{*kept, (*kept)->area(), content->moved(-left, -top)};
}

}  // namespace

Outcome<NewPixels> withEffect(const raster::Image& image, const raster::effects::Settings& settings,
                              bool makesRoom, const raster::effects::Run& run, bool keepsHidden) {
  const auto* const straighten = settings.as<raster::effects::Straighten>();
  const bool crops = straighten && straighten->cropsToContent;
  // Straightening with a crop is handled before the room is looked at, so it adds none.
  const int room = makesRoom ? settings.reach() : 0;
  // Hidden pixels lose their colours only where neighbours are mixed or moved.
  keepsHidden = keepsHidden && !isByPixel(settings.effect());
  // One share of the run is for the effect itself, one more for finding what to crop, and one more
  // for keeping hidden colours. With both extras each share is a third.
  const raster::effects::Run part = run.part(std::size_t(1 + crops + keepsHidden));
  const auto change = [&](const raster::Image& before) -> Outcome<raster::ImagePtr> {
    // The angle alone is handed on, because croppedPage does the cropping: it needs the whole
    // turned picture to tell where the rest lay in the old one.
    if (crops) return straightened(before, {straighten->angle}, part);
    if (room == 0) return settings.apply(before, part);
    // The room has to be there before the effect runs, or what spreads over the edge would have no
    // pixels to land on. A failure to extend is returned as it is.
    const auto wide = raster::extended(before, before.area().grown(room), run.conversion, true);
    return wide ? settings.apply(**wide, part) : wide;
  };
  const auto changed = keepsHidden ? raster::changedWithHidden(image, change) : change(image);
  return crops ? croppedPage(image, changed, part) : NewPixels::around(image, changed);
}

namespace {

/// What an effect makes of the colours of drawn objects, one after the other.
class ChangedColours {
 public:
  ChangedColours(const raster::effects::Settings& settings, const colour::Conversion& conversion)
      : settings_(settings), conversion_(conversion) {}

  // Works on a copy and takes the style off each slot whose colour changes. When nothing changes
  // it returns the very pointer it was given, which lets callers find out by comparing pointers.
  // The fill must not be null.
  fills::FillPtr now(const fills::FillPtr& before) {
    fills::Fill fill = *before;
    for (std::size_t slot = 0; slot < fill.colours().size(); ++slot) {
      colour::Colour& colour = *fill.colour(slot);
      if (const colour::Colour after = now(colour); after != colour) {
        colour = after;
        fill.setStyleOf(slot, 0);
      }
    }
    return fill == *before ? before : std::make_shared<const fills::Fill>(std::move(fill));
  }

  fills::OutlinePtr now(const fills::OutlinePtr& before) {
    if (before->isNone()) return before;
    fills::Outline outline = *before;
    const colour::Colour after = now(outline.colour);
    if (after == outline.colour) return before;
    outline.colour = after;
    outline.colourStyle = 0;
    return outline == *before ? before : std::make_shared<const fills::Outline>(outline);
  }

  // Tries the effect on a picture of a single pixel and remembers the answer, so that equal
  // colours in many objects are worked out once and come out equal.
  colour::Colour now(const colour::Colour& before) {
    if (before.isNone()) return before;
    // The colour is entered as its own result at first. The early returns below therefore leave it
    // remembered as unchanged, and an effect that failed for it isn't tried on it again.
    const auto [known, isNew] = known_.try_emplace(before, before);
    if (!isNew) return known->second;
    // Inks are counted as such, whatever a press would mix: black stays in the black ink.
    const bool isOfInks = before.isCmyk();
    const colour::Conversion& conversion = isOfInks ? *colour::Conversion::plain() : conversion_;
    auto pixel = raster::Builder::make(isOfInks ? raster::Kind::cmyk : raster::Kind::rgb, {1, 1});
    if (!pixel) return before;
    pixel->fill({0, 0, 1, 1}, before, conversion);
    const raster::ImagePtr old = pixel->finish();
    // Both sides of the comparison are read back from pixels. Compared with the colour as given, a
    // mere loss in the conversion to pixels would pass for a change.
    const auto changed = settings_.apply(*old, {conversion});
    // What looks as before stays what it was, such as black ink.
    if (!changed || (*changed)->colourAt({0, 0}) == old->colourAt({0, 0})) return before;
    known->second = (*changed)->colourAt({0, 0});
    // Inks go back to the model they came in; other colours stay as the RGB pixel gives them.
    if (isOfInks) known->second = conversion.convert(known->second, before.model());
    return known->second;
  }

 private:
  // Both are held by reference, so the settings and the conversion must outlive this object.
  const raster::effects::Settings& settings_;
  const colour::Conversion& conversion_;
  std::unordered_map<colour::Colour, colour::Colour> known_;
};

/// Those that are marked, or all that a frame shows, and no others of its story.
void repaintLetters(Work& work, const Stretch& stretch, ChangedColours& colours) {
  // A copy, so that the fill, outline and story compared further down are those from before the
  // draft was changed.
  const Node text = work.node(stretch.object);
  const fills::FillPtr fill = text.fill ? colours.now(text.fill) : nullptr;
  const fills::OutlinePtr outline = text.outline ? colours.now(text.outline) : nullptr;
  // The object's own look changes only when the whole frame is meant. With marked letters it would
  // recolour the unmarked ones that take their look from it.
  if (!stretch.letters && (fill != text.fill || outline != text.outline)) {
    work.draft.change(text.id, [&](Node& node) {
      node.fill = fill;
      node.outline = outline;
    });
  }
  const text::Range range = stretch.letters.value_or(rangeOfFrame(text));
  const auto changed = text.details->story->reformat(range, [&](text::CharacterFormat& format) {
    if (format.fill) {
      format.fill = colours.now(format.fill);
    } else if (stretch.letters && fill != text.fill) {
      // A marked letter without a fill of its own gets the object's changed one as its own. In red
      // text with three letters marked, those three carry the new colour and the object stays red.
      // For a whole frame this isn't needed, as the object itself has changed.
      format.fill = fill;
    }
    if (format.outline) {
      format.outline = colours.now(format.outline);
    } else if (stretch.letters && outline != text.outline) {
      format.outline = outline;
    }
  });
  if (!(*changed.story == *text.details->story)) setStory(work.draft, text.id, changed.story);
  settleLook(work.draft, text.id);
}

/// Of objects and of groups as a whole. What light leaves of a shadow stays.
void repaintEffects(Work& work, ChangedColours& colours) {
  // Gathered first and set in one go after the loop, so that the walk over the nodes isn't
  // disturbed by its own changes.
  Effects all;
  for (const Node* const node : everythingIn(work.version(), work.nodes))
    if (node->pathType != PathType::bitmap && isFree(work.version(), *node, work.bars))
      all.merge(
          recoloured(work.version(), *node, [&](const colour::Colour& colour, ColourFor what) {
            return what == ColourFor::shadow ? colour : colours.now(colour);
          }));
  setEffects(work.draft, all);
}

using Make = std::function<Outcome<NewPixels>(const Node& bitmap)>;

// Replaces the pixels of bitmaps first, then recolours drawn objects if the effect is one for
// colours. replaceImages refuses when it finds no bitmap, so it is passed over when there are only
// drawn objects and the effect can change them. A lone rectangle is thus recoloured by a colour
// effect and refused for any other.
Result change(Work& work, const raster::effects::Settings& settings,
              const colour::Conversion& conversion, const Make& make) {
  const std::vector<NodeId> objects = work.objects();
  const bool hasBitmap =
      std::ranges::any_of(objects, [&](NodeId id) { return hasOwnPixels(work.node(id)); });
  const bool hasOthers = std::ranges::any_of(
      objects, [&](NodeId id) { return work.node(id).pathType != PathType::bitmap; });
  if (hasBitmap || !hasOthers || !isForColours(settings.effect())) {
    const Result done = replaceImages(work, make);
    if (!done || !isForColours(settings.effect())) return done;
  }

  ChangedColours colours(settings, conversion);
  // Generic, so that one callable serves fills and outlines alike: the type of the paint picks the
  // overload of now().
  const auto next = [&colours](const auto& paint) { return colours.now(paint); };
  const std::vector<Stretch> all = stretchesIn(work);
  // Effects belong to objects as a whole, so they keep their colours as soon as letters are marked
  // in one of the stretches.
  if (std::ranges::none_of(all, [](const Stretch& each) { return each.letters.has_value(); }))
    repaintEffects(work, colours);
  for (const Stretch& stretch : all) {
    const Node& object = work.node(stretch.object);
    if (isText(object)) {
      repaintLetters(work, stretch, colours);
    } else if (object.pathType != PathType::bitmap) {
      repaint(work.draft, object.id, {next, next});
    }
  }
  return {};
}

// Holds the runner in a static of a function, so that it exists at its first use, whether that
// sets it or calls it. The default runs the work at once, with a progress that nobody watches.
LongWork& longWork() {
  static LongWork run = [](const std::string&, const std::function<Result(Progress&)>& work) {
    Progress progress;
    return work(progress);
  };
  return run;
}

/// All bitmaps that are not made yet, in one go.
Result makeRest(Work& work, const raster::effects::Settings& settings,
                const IDrawBitmapEffectData& data, PixelsOfBitmaps& made) {
  // Nodes and preferences are looked up before the long work starts, which may touch nothing that
  // belongs to one thread. The pointers stay good because the draft isn't changed until all pixels
  // are made.
  std::vector<const Node*> rest;
  for (const NodeId id : work.objects()) {
    const Node& node = work.node(id);
    if (hasOwnPixels(node) && !made.contains(id)) rest.push_back(&node);
  }
  // When a caller has brought the pixels of every bitmap, no long work is started at all.
  if (rest.empty()) return {};
  const bool makesRoom = work.version().preferences().GetAutoInflateBitmapsForEffects();
  return runLongWork(data.title, [&](Progress& progress) -> Result {
    const raster::effects::Run run{*data.colours, &progress};
    progress.setTotal(run.steps);
    for (const Node* const node : rest) {
      const raster::ImagePtr& image = node->details->image;
      // What the outline cuts off says nothing of the picture, but comes back with a wider one.
      const raster::ImagePtr seen = isByPixel(settings.effect()) ? seenPicture(*node) : image;
      auto next = withEffect(*seen, settings, makesRoom, run.part(rest.size()),
                             colourMaskOf(*node).has_value());
      if (!next) return next.result();
      // These are pointers: they differ when the effect ran on a picture cut by the outline. The
      // alpha of the stored picture then goes back in, or the cut would become part of the pixels
      // for good.
      if (seen != image) {
        raster::Properties properties = next->image->properties();
        properties.alpha = image->properties().alpha;
        next->image = next->image->with(std::move(properties));
      }
      made.emplace(node->id, *next);
    }
    return {};
  });
}

OtherEffects& otherEffects() {
  static OtherEffects effects = [](const std::string&, const raster::Image&) {
    return refused(texts::operationUnknownEffect);
  };
  return effects;
}

}  // namespace

void setLongWork(LongWork run) {
  longWork() = std::move(run);
}

Result runLongWork(const std::string& title, const std::function<Result(Progress&)>& work) {
  return longWork()(title, work);
}

void setOtherEffects(OtherEffects effects) {
  otherEffects() = std::move(effects);
}

Result applyBitmapEffect(Work& work, IDrawBitmapEffectData& data) {
  // Taken out of the data, so that a repetition makes its own pixels. What was brought along
  // counts for the first part only.
  PixelsOfBitmaps made = std::exchange(data.made, {});
  for (const std::string& part : split(data.effect, ';')) {
    const std::string text(trimmed(part));
    const auto settings = raster::effects::Settings::fromText(text);
    // Parts that the catalogue doesn't know have nothing to prepare and go straight to the handler
    // below.
    if (const Result done = settings ? makeRest(work, *settings, data, made) : Result(); !done)
      return done;
    const auto make = [&](const Node& node) -> Outcome<NewPixels> {
      // For an effect of the catalogue makeRest has filled the map for the same bitmaps that are
      // asked for here, so the handler is reached only by other effects.
      const auto known = made.find(node.id);
      return known != made.end() ? known->second
                                 : otherEffects()(text, *inDotColours(node, *data.colours));
    };
    const Result done =
        settings ? change(work, *settings, *data.colours, make) : replaceImages(work, make);
    if (!done) return done;
    // These pixels belong to the part just done. Left in the map, they would count as the result
    // of the next part, which would then never run.
    made.clear();
  }
  return {};
}

Result inflateBitmaps(Work& work, IDrawBitmapInflateData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    const raster::Image& image = *node.details->image;
    const int across = data.size.width - image.width();
    const int down = data.size.height - image.height();
    // Spreads the difference over both sides. From 100 to 140 pixels, left is -20 and the new area
    // runs from -20 to 120; from 100 to 90 it runs from 5 to 95. An odd pixel falls to the right
    // or the bottom.
    const int left = -across / 2, top = -down / 2;
    const PixelRect all{left, top, left + data.size.width, top + data.size.height};
    return NewPixels::around(image, changedImage(node, [&](const raster::Image& before) {
                               return raster::extended(before, all, *colour::Conversion::plain(),
                                                       across > 0 || down > 0);
                             }));
  });
}

}  // namespace document::operations
