// How PageWriter writes what stands apart from the page's picture.

#include <algorithm>
#include <cstdio>

#include "base/Files.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PictureLinks.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/web/ActiveObject.h"
#include "module/web/FormField.h"
#include "module/web/Markup.h"
#include "module/web/PageWriter.h"
#include "module/web/Rollovers.h"
#include "raster/Convert.h"
#include "raster/Files.h"
#include "raster/Transform.h"

namespace web {

namespace {

using document::Node;

std::string sizeOf(const PixelRect& place) {
  return " HEIGHT=" + std::to_string(place.height()) + " WIDTH=" + std::to_string(place.width());
}

/// Of the A element: where a link opens, and what is said of it.
std::string openingAttributes(const Node& node) {
  // An empty frame or comment leaves its attribute out altogether, so a plain link carries neither
  // TARGET nor TITLE.
  const TARGETFRAMEINFO target = document::targetFrameOf(node);
  return (target.frame.empty() ? "" : attribute("TARGET", target.frame)) +
         (target.comment.empty() ? "" : attribute("TITLE", target.comment));
}

/// A rollover without an address leads where that leads which it normally shows.
const Node& linkedPartOf(const document::Version& version, const Node& rollover) {
  // The rollover itself comes back when it has an address, when it has no normal state, or when
  // nothing in that state has an address. There is thus always a node to hand to linkAround.
  const Node* found = &rollover;
  const Node* const shown = document::stateOf(version, rollover, document::MouseState::normal);
  if (!document::webAddressOf(rollover).address.empty() || !shown) return *found;
  document::forEachBelow(version, *shown, [&found, &rollover](const Node& part) {
    // The first part with an address wins. Once found has moved away from the rollover, later
    // parts leave it alone and the callback returns false.
    if (found == &rollover && !document::webAddressOf(part).address.empty()) found = &part;
    return found == &rollover;
  });
  return *found;
}

}  // namespace

// Gathers the addresses for the report, each one once. They are compared without regard to case,
// so the spelling that came first is the one that stays; an empty address is dropped.
void PageWriter::noteLink(const std::string& address) {
  const bool isKnown = std::ranges::any_of(report_.links, [&address](const std::string& link) {
    return equalsIgnoringCase(link, address);
  });
  if (!address.empty() && !isKnown) report_.links.push_back(address);
}

std::string PageWriter::linkAttributes(const Node& node) {
  // What lies in a group leads where the group does.
  const Node* linked = &node;
  // Reads linked anew at each call, so after the loop it gives the address of the node that the
  // climb ended on. The resolved address is tested, not the stored one: a link that resolves to
  // nothing lets the search go on to the parent.
  const auto address = [&] { return links_.resolve(document::webAddressOf(*linked).address); };
  while (linked && !isStructural(linked->treeNodeType) && address().empty())
    linked = version_.parent(*linked);
  // The climb ends at structural nodes, whose own addresses are not considered. Running out of
  // parents also means that there is no link.
  if (!linked || isStructural(linked->treeNodeType)) return {};
  noteLink(address());
  // Target and title come from the node that has the address, which may be a group around the
  // given one.
  return attribute("HREF", address()) + openingAttributes(*linked);
}

std::string PageWriter::linkAround(const Node& node, const std::string& markup) {
  const std::string attributes = linkAttributes(node);
  return attributes.empty() ? markup : "<A" + attributes + '>' + markup + "</A>";
}

Outcome<std::string> PageWriter::bitmapMarkup(const ApartObject& object) {
  const Node& node = *object.node;
  const raster::ImagePtr& image = node.details->image;
  std::string address;
  const auto file = document::pictureLinkOf(node);
  // A linked file is published as it is, without resizing or conversion. If it cannot be read or
  // has another format, address stays empty and the picture held in the drawing is written below
  // instead. A failure to keep the copy, however, is passed on.
  if (file && settings_.keepsLinkedFiles) {
    constexpr std::uint64_t largest = 64 << 20;
    const auto bytes = readFile(file->file, largest);
    const auto format = bytes ? raster::formatOf(*bytes) : std::nullopt;
    // Browsers show no others.
    if (format == raster::FileFormat::png || format == raster::FileFormat::jpeg ||
        format == raster::FileFormat::gif) {
      auto kept = keepCopy(file->file, *bytes);
      if (!kept) return kept;
      address = *std::move(kept);
    }
  }
  if (address.empty()) {
    // One side that is too large is enough, and then both take the size of the box. With a box of
    // 400 by 300, an image of 800 by 600 is reduced, while one of 200 by 150 keeps its pixels and
    // is stretched by the browser through the HEIGHT and WIDTH of the element.
    const bool isLarger =
        image->width() > object.box.width() || image->height() > object.box.height();
    const PixelSize size =
        settings_.resamplesBitmaps && isLarger ? object.box.size() : image->size();
    // An empty entry means that the file has not been made yet, so a failure further down leaves
    // nothing wrong behind. References into a map stay valid when others are added, which lets
    // known be filled in at the end.
    std::string& known = bitmaps_[{image, size.width, size.height}];
    if (known.empty()) {
      const auto sized = size == image->size() ? image : raster::resized(*image, size);
      if (!sized) return sized.result();
      // With the drawing's own colours, as in the page's picture.
      const auto seen = (*sized)->kind() == raster::Kind::cmyk
                            ? raster::converted(**sized, raster::Kind::rgb, *publication_.colours)
                            : sized;
      const auto kept = seen ? keepPicture(*seen, object.box, true) : seen.result();
      if (!kept) return kept;
      known = *kept;
    }
    address = known;
  }
  return linkAround(node, "<IMG SRC=\"" + address + "\" ALT=\"" +
                              escaped(document::alternativeTextOf(node)) + "\" BORDER=0" +
                              sizeOf(object.box) + " ALIGN=TOP STYLE=\"display: block\">");
}

Outcome<std::string> PageWriter::activeMarkup(const ApartObject& object) {
  const auto active = activeObjectOf(*object.node);
  // An object without usable data gives empty markup, not a failure, so the rest of the page is
  // still written.
  if (!active) return std::string();
  std::string address;
  // A relative name without a colon, such as "films/a b.mpg", is a path and gets encoded; one with
  // a colon is taken as an address and resolved like a link. An absolute path is copied if
  // browsers can use the file, otherwise the markup is made with an empty address.
  if (!std::filesystem::path(active->file).is_absolute()) {
    address = active->file.find(':') == std::string::npos ? encodedPath(active->file)
                                                          : links_.resolve(active->file);
  } else if (isForBrowsers(active->file)) {
    constexpr std::uint64_t largest = std::uint64_t(1) << 30;
    const auto bytes = readFile(active->file, largest);
    // This ends the writing of the page, unlike in bitmapMarkup, which has the drawing's own
    // picture to fall back on.
    if (!bytes) return bytes.result();
    auto kept = keepCopy(active->file, *bytes);
    if (!kept) return kept;
    address = *std::move(kept);
  }
  return markupOf(*active, address, object.box.size());
}

// Has to run before rolloverMarkup, which cuts its pictures out of states_. Rollovers whose boxes
// do not overlap share one set of drawings. If C overlaps A but B touches neither, A and B form
// the first group and C the second: two drawings for each state instead of three.
void PageWriter::renderStates() {
  std::vector<document::NodeId> others;
  for (const ApartObject& object : objects_.apart) {
    if (object.kind != ApartObject::Kind::rollover) {
      others.push_back(object.node->id);
      continue;
    }
    // The first picture that shows no other one where this one changes.
    const auto shared = std::ranges::find_if(states_, [&](const States& states) {
      return std::ranges::none_of(states.places, [&](const PixelRect& place) {
        return !place.intersected(object.box).isEmpty();
      });
    });
    // The reference is used up before the next round, in which states_ may grow and move its
    // elements.
    States& states = shared == states_.end() ? states_.emplace_back() : *shared;
    states.rollovers.push_back(object.node->id);
    states.places.push_back(object.box);
  }
  std::ranges::sort(others);
  for (States& states : states_) {
    // The images follow the order of document::mouseStates. rolloverMarkup relies on it when it
    // takes the first three addresses as normal, over and down.
    for (const document::MouseState state : document::mouseStates)
      states.images.push_back(render(publication_.seen.inState(state, states.rollovers), others));
  }
}

Outcome<std::string> PageWriter::rolloverMarkup(const ApartObject& object,
                                                const std::vector<ClickArea>& areas) {
  std::vector<raster::ImagePtr> images;
  // renderStates has put each rollover into exactly one group, so this finds it and is not
  // checked.
  const auto states = std::ranges::find_if(states_, [&](const States& each) {
    return std::ranges::count(each.rollovers, object.node->id) > 0;
  });
  for (const PageImage& state : states->images) {
    const auto image = state.cut(object.box);
    if (!image) return image.result();
    images.push_back(*image);
  }
  const auto kept = keepStates(images, object.box);
  if (!kept) return kept.result();
  const std::vector<std::string>& addresses = *kept;
  // DATA-OVER in the markup is dataset.over in the script, as HTML turns attribute names into
  // lower case. The names given here must therefore be lower case too.
  const auto source = [](const char* state) {
    return "this.src=this.dataset." + std::string(state);
  };
  // The rollover's picture covers the page's own, and with it the click areas there. Those that
  // have an address and lie in front of the rollover are carried over to a map of its own; those
  // behind it are hidden by it and dropped.
  std::vector<ClickArea> inFront = clipped(areas, object.box);
  std::erase_if(inFront, [&](const ClickArea& area) {
    return area.address.empty() || !version_.isBehind(*object.node, *version_.find(area.object));
  });
  std::string map;
  if (settings_.hasClientMaps && !inFront.empty()) {
    // The map is named after the last picture in the report, without its ending, so keepStates has
    // to come first.
    const std::string name = std::filesystem::path(report_.pictures.back().name).stem().string();
    maps_ += mapMarkup(inFront, name);
    map = " USEMAP=\"#" + escaped(name) + '"';
  }
  const Node& linked = linkedPartOf(version_, *object.node);
  std::string words = document::alternativeTextOf(*object.node);
  // The words are looked for in three places: the rollover itself, the part that gives the link,
  // and at last the texts within the normal state.
  if (words.empty()) words = document::alternativeTextOf(linked);
  const Node* const normal =
      document::stateOf(version_, *object.node, document::MouseState::normal);
  if (words.empty() && normal) {
    forEachWithin(version_, *normal, [&words](const Node& part) {
      if (document::isText(part)) addWords(part, words);
    });
  }
  // Letting go of the button leads back to the "over" picture, not the normal one, because the
  // pointer is still on the rollover.
  return linkAround(linked, "<IMG SRC=\"" + addresses[0] + "\" DATA-NORMAL=\"" + addresses[0] +
                                "\" DATA-OVER=\"" + addresses[1] + "\" DATA-DOWN=\"" +
                                addresses[2] + "\" ONMOUSEOVER=\"" + source("over") +
                                "\" ONMOUSEOUT=\"" + source("normal") + "\" ONMOUSEDOWN=\"" +
                                source("down") + "\" ONMOUSEUP=\"" + source("over") +
                                // So that they are there when the pointer comes.
                                "\" ONLOAD=\"new Image().src=this.dataset.over;new "
                                "Image().src=this.dataset.down\" ALT=\"" +
                                escaped(words) + "\" BORDER=0" + sizeOf(object.box) + map +
                                " ALIGN=TOP STYLE=\"display: block\">");
}

/// Lines without a frame count from where the first one begins.
std::string PageWriter::fromOrigin(const Node& text, const PixelRect& box,
                                   const std::string& markup) const {
  // The block is placed at the corner of the box, so the origin is given relative to that. An
  // origin at 120.5, 80 and a box that starts at 100, 70 give "left: 20.50px; top: 10.00px".
  // Either number may be negative.
  const RealPoint origin = toPixels_.map(RealPoint{text.transformation.c, text.transformation.f});
  char place[64];
  std::snprintf(place, sizeof place, "left: %.2fpx; top: %.2fpx", origin.x - box.left,
                origin.y - box.top);
  return std::string("<DIV STYLE=\"position: relative; ") + place + "\">" + markup + "</DIV>";
}

bool PageWriter::leavesPointer(const ApartObject& object, const std::vector<ClickArea>& areas) {
  // Form fields, active objects and rollovers need the pointer themselves, so only texts and
  // bitmaps can let it through.
  const bool isOnlySeen =
      object.kind == ApartObject::Kind::text || object.kind == ApartObject::Kind::bitmap;
  // The link may also come from a group around the object. Single letters with a link of their own
  // keep the whole text answering.
  if (!isOnlySeen || !linkAttributes(*object.node).empty() ||
      !linkedLettersOf(*object.node).empty())
    return false;
  // For a rollover the overlap alone counts, without asking which of the two lies in front. It
  // needs the pointer even if it leads nowhere.
  return isAbove(object, areas) ||
         std::ranges::any_of(objects_.apart, [&object](const ApartObject& other) {
           return other.kind == ApartObject::Kind::rollover &&
                  !other.box.intersected(object.box).isEmpty();
         });
}

// Adds one block for each apart object, in their order. Expects renderStates to have run if there
// are rollovers. The first failure ends it, with the blocks made so far left in blocks_.
Result PageWriter::writeObjects(const PageImage& image, const std::vector<ClickArea>& areas) {
  const bool isExact = settings_.layout != Layout::table;
  for (const ApartObject& object : objects_.apart) {
    std::string markup;
    PixelRect place = object.box;
    switch (object.kind) {
      case ApartObject::Kind::text:
        // Besides returning the markup, this gathers in texts_ what the texts need. The loops
        // below and writeFonts read it from there, so they have to come after all texts.
        markup = textMarkup(*object.node,
                            {.links = links_,
                             .styles = *version_.data().styles,
                             .colours = *publication_.colours,
                             .pixelsPerUnit = toPixels_.a,
                             .isExact = isExact,
                             .link = linkAttributes(*object.node),
                             .opening = openingAttributes(*object.node),
                             .hasLinkColour = settings_.link.has_value()},
                            texts_);
        if (hasOwnLines(*object.node)) markup = fromOrigin(*object.node, object.box, markup);
        break;
      case ApartObject::Kind::formField:
        // Without a field the markup stays empty, but the block is still added.
        if (const auto field = formFieldOf(*object.node))
          markup = markupOf(*field, object.box.size());
        break;
      case ApartObject::Kind::active:
      case ApartObject::Kind::rollover:
      case ApartObject::Kind::bitmap: {
        auto made = object.kind == ApartObject::Kind::bitmap   ? bitmapMarkup(object)
                    : object.kind == ApartObject::Kind::active ? activeMarkup(object)
                                                               : rolloverMarkup(object, areas);
        if (!made) return made.result();
        markup = *std::move(made);
        break;
      }
    }
    // Asked only for layouts other than the table, since cells do not lie over one another.
    const bool leaves = isExact && leavesPointer(object, areas);
    if (leaves) markup = "<DIV STYLE=\"pointer-events: none\">" + markup + "</DIV>";
    // The room around it would answer the pointer. Of a text that is all but its lines.
    if (leaves || (isExact && object.kind == ApartObject::Kind::text))
      place = {place.left, place.top, place.left, place.top};
    // In a table nothing lies behind a cell: it shows its part of the picture itself.
    const bool showsThrough = object.mustStay() || object.kind == ApartObject::Kind::text;
    // Where the picture is blank behind the object, no file is made for it.
    if (!isExact && showsThrough && !image.isBlank(object.box)) {
      const auto behind = image.cut(object.box);
      const auto address = behind ? keepPicture(*behind, object.box) : behind.result();
      if (!address) return address.result();
      markup = "<DIV STYLE=\"background: url('" + *address +
               "') no-repeat; width: " + std::to_string(object.box.width()) +
               "px; height: " + std::to_string(object.box.height()) + "px\">" + markup + "</DIV>";
    }
    // Comes after all wrapping, so the anchor stands at the very front, outside the link and the
    // DIV elements.
    if (!object.anchor.empty()) markup.insert(0, "<A NAME=\"" + escaped(object.anchor) + "\"></A>");
    blocks_.push_back({place, std::move(markup), object.kind == ApartObject::Kind::text});
  }
  for (const std::string& address : texts_.links) noteLink(address);
  for (const auto& [style, common] : texts_.classes) {
    // A style without a name has no class that a rule could be written for. One named "a" with the
    // rules "color: red" and "margin: 0" becomes "SPAN.a { color: red; margin: 0; }".
    if (common.name.empty()) continue;
    styles_ += "\tSPAN." + common.name + " {";
    for (const std::string& rule : common.rules) styles_ += ' ' + rule + ';';
    styles_ += " }\r\n";
  }
  return {};
}

Result PageWriter::writeFonts() {
  // Has to follow writeObjects, as the fonts are known only when the texts have been written.
  if (!settings_.embedsFonts) return {};
  int number = 0;
  for (const PageFonts::File& font : texts_.fonts.files()) {
    // No other page has fonts of this name.
    const std::string name = pictureFolder_ +
                             std::filesystem::path(page_.fileName).stem().string() + "-font" +
                             std::to_string(++number) + ".woff2";
    if (Result kept = keepFile(name, font.bytes); !kept) return kept;
    // The file keeps its plain name, while the style rule gets the encoded one. For a page
    // "index.html" the first name ends in "index-font1.woff2".
    styles_ += filled(font.rule, {encodedPath(name)});
  }
  return {};
}

}  // namespace web
