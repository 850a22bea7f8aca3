/*
 * Turns one page of a drawing into an HTML file with its pictures, styles and maps. write()
 * renders the page without the objects that stand apart, cuts the picture into parts, and gathers
 * their markup in blocks_, which body() then arranges as a table, a plain picture or positioned
 * boxes. Along the way styles_, maps_ and report_ fill up, so the head is put together after the
 * body. Files go through the shared output folder, whose names decide which picture names are
 * still free.
 */
#include "module/web/PageWriter.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "display/PageBackground.h"
#include "display/Painting.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/PageData.h"
#include "document/TextFrames.h"
#include "document/operations/WebAddresses.h"
#include "document/preferences/WPrefsDoc.h"
#include "module/web/FormField.h"
#include "module/web/Markup.h"
#include "module/web/TableLayout.h"
#include "names/texts/web.h"
#include "raster/Convert.h"

namespace web {

namespace {

using document::Node;

// Drops folders as well as the ending: "pages/index.html" gives "index".
std::string stemOf(const std::string& fileName) {
  return std::filesystem::path(fileName).stem().string();
}

std::string sizeOf(const PixelRect& place) {
  return " HEIGHT=" + std::to_string(place.height()) + " WIDTH=" + std::to_string(place.width());
}

/// The colour of the paper; nothing where an image covers it.
std::optional<colour::Rgb> paperOf(const Publication& publication, const Node& page) {
  constexpr colour::Rgb white{255, 255, 255};
  if (!publication.seen.version().preferences().GetPrintAndExportPageBackground()) return white;
  const auto background = [](const Node& of) { return of.details->page->background; };
  auto own = background(page);
  // The master page counts only where the page has no setting at all; a page set to no background
  // stays white.
  if (!own) own = background(publication.seen.version().masterPage());
  using Kind = document::PageBackground::Kind;
  if (!own || own->kind == Kind::none) return white;
  if (own->kind == Kind::colour) return publication.colours->rgb(own->colour);
  return {};
}

}  // namespace

// hasOwnBackground_ is computed from background_, and that from publication_ and node_, so the
// class has to declare them in this order. When it is true the background becomes a picture of its
// own behind the page; otherwise an image is painted into the page's picture. The page must exist
// in the version, as the result of find() is dereferenced at once.
PageWriter::PageWriter(const Publication& publication, const PageLinks& links,
                       const PageToPublish& page, OutputFolder& folder, const Progress& progress)
    : publication_(publication),
      settings_(publication.settings),
      links_(links),
      page_(page),
      version_(publication.seen.version()),
      node_(*version_.find(page.page)),
      folder_(folder),
      progress_(progress),
      background_(paperOf(publication, node_)),
      // A JPEG can't let it shine through.
      hasOwnBackground_(!background_ && settings_.layout != Layout::picture &&
                        settings_.pictures.format != PictureFormat::jpeg),
      report_{.fileName = page.fileName,
              .title = page.title,
              .files = {},
              .links = {},
              .pictures = {}} {
  const PagePixels pixels = pixelsOf(publication, node_);
  size_ = pixels.size;
  toPixels_ = pixels.toPixels;
  if (settings_.hasFolderForEachPage) {
    pictureFolder_ = stemOf(page.fileName) + '/';
  } else if (!settings_.pictureFolder.empty()) {
    pictureFolder_ = settings_.pictureFolder + '/';
  }
  // 64 << 20 is 67,108,864 bytes. If the page's earlier file can't be read, before_ stays empty
  // and hadBefore() finds nothing in it.
  constexpr std::uint64_t largest = 64 << 20;
  if (const auto known = readFile(folder_.folder() / page.fileName, largest)) before_ = *known;
}

// Empty as well when the paper has a plain colour, which render() sets as the scene's background
// instead.
std::optional<display::Decoration> PageWriter::backgroundPicture() const {
  if (background_) return {};
  return display::paintedBackground(version_, node_, {}, publication_.colours);
}

PageImage PageWriter::render(const filters::Seen& seen,
                             const std::vector<document::NodeId>& apart) const {
  display::Scene scene = seen.scene(node_.id, {.antialiased = settings_.isSmooth,
                                               .widensThinLines = false,
                                               .sharpestMitre = publication_.sharpestMitre,
                                               .colours = publication_.colours});
  // What reaches over from the page that faces it.
  if (const document::FacingPage other = facing(version_, node_); other.page && scene.only.empty())
    scene.pages.push_back({other.page->id, {other.distance, 0}});
  scene.hidden = apart;
  // The background is put in again below in one of three ways: as a plain colour, as clear pixels
  // where it gets a file of its own, or as a painted decoration.
  scene.decorations.clear();
  if (background_) {
    scene.background = display::pixel(background_->red, background_->green, background_->blue);
  } else if (hasOwnBackground_) {
    scene.background = display::clearPixel;
  } else if (auto image = backgroundPicture()) {
    scene.decorations.push_back(std::move(*image));
  }
  // Read before the scene is moved away. PageImage needs this value to tell empty pixels from
  // drawn ones.
  const display::Pixel background = scene.background;
  return {display::pictureOf(std::move(scene), toPixels_, size_), background};
}

Result PageWriter::writeBackground() {
  // Where the background has a file of its own, render() left its pixels clear, so that this
  // picture can show between and through the parts.
  auto image = hasOwnBackground_ ? backgroundPicture() : std::nullopt;
  if (!image) return {};
  display::Scene scene{.version = version_, .pages = {{node_.id, {}}}};
  // Nothing has this number, so nothing else is seen.
  scene.only = {document::noNode};
  scene.decorations.push_back(std::move(*image));
  const auto picture = raster::imageOf(display::pictureOf(std::move(scene), toPixels_, size_));
  if (!picture) return picture.result();
  const auto address = keepPicture(*picture, {0, 0, size_.width, size_.height});
  if (address) backgroundAddress_ = *address;
  return address.result();
}

std::vector<PixelRect> PageWriter::partsOf(const PageImage& image) const {
  if (settings_.layout == Layout::picture) return {image.area()};
  // Without a table, parts may lie behind objects that stand apart, so the whole page is searched
  // for content.
  if (settings_.layout != Layout::table)
    return image.partsOf(image.area(), settings_.splittingSpace, settings_.edgeSpace);
  std::vector<PixelRect> taken;
  for (const ApartObject& object : objects_.apart) taken.push_back(object.box);
  std::vector<PixelRect> parts;
  // Cells of a table can't overlap, so parts are sought only in the areas that the objects
  // standing apart leave free.
  for (const PixelRect& area : freeAreas(size_, taken)) {
    const auto more = image.partsOf(area, settings_.splittingSpace, settings_.edgeSpace);
    parts.insert(parts.end(), more.begin(), more.end());
  }
  return parts;
}

Outcome<PageReport> PageWriter::write() {
  constexpr std::int64_t mostPixels = 100'000'000;
  // Multiplied in 64 bits, as the product of two large sides may not fit an int. A page of 10,000
  // by 10,000 pixels just passes.
  if (std::int64_t(size_.width) * size_.height > mostPixels)
    return Result::failure(
        filled(loadString(texts::htmlPageTooLarge), {std::to_string(page_.number)}));
  objects_ = objectsOn(publication_, node_, toPixels_, size_);
  // Objects that stand apart are hidden here, since writeObjects() adds them separately and they
  // would otherwise show twice.
  const PageImage image = render(publication_.seen, objects_.hidden());
  const auto areas = clickAreasOf(publication_, node_, links_, toPixels_, objects_.hidden());
  // Has to follow the rendering, because the test handed over looks into the picture, and precede
  // partsOf(), which reads the boxes of these objects.
  if (settings_.layout == Layout::table && settings_.tolerance > 0)
    objects_.snapEdges(settings_.tolerance,
                       [&image](const PixelRect& box) { return image.isBlank(box); });
  renderStates();

  if (Result written = writeBackground(); !written) return written;
  if (Result written = writeParts(image, partsOf(image), areas); !written) return written;
  if (Result written = writeObjects(image, areas); !written) return written;
  if (Result written = writeFonts(); !written) return written;
  if (progress_.isCancelled()) return Result::cancelled();
  for (const ClickArea& area : areas) noteLink(area.address);
  // Before head() and before the style file: body() may still add rules to styles_, and both of
  // them use the finished text.
  const std::string content = body();
  if (settings_.hasStyleFile && !styles_.empty()) {
    if (Result written = keepFile(stemOf(page_.fileName) + ".css", styles_); !written)
      return written;
  }
  const std::string whole = head() + anchors() + content + "</BODY>\r\n</HTML>\r\n";
  if (Result written = keepFile(page_.fileName, whole); !written) return written;
  // Moves the report out, so write() is good for one call.
  return std::move(report_);
}

Result PageWriter::keepFile(const std::string& name, std::string_view bytes) {
  report_.files.push_back({name, bytes.size()});
  return folder_.add(name, bytes);
}

Outcome<std::string> PageWriter::keepCopy(const std::string& file, std::string_view bytes) {
  const auto name = folder_.addCopy(pictureFolder_, file, bytes);
  if (!name) return name;
  // addCopy() answers the same name for a file used twice, and the report is to list it once.
  if (std::ranges::count(report_.files, *name, &PageReport::File::name) == 0)
    report_.files.push_back({*name, bytes.size()});
  return encodedPath(*name);
}

// Takes a name without its ending and tries the endings in turn, because writeBytes() and
// keepStates() may still change the format. With "hex1.gif" there from this export, "hex1" is
// taken for a PNG, too.
bool PageWriter::isTaken(const std::string& name) const {
  // The page's pictures take the places of those from the last time. In a folder that others use,
  // too, these keep theirs.
  const auto isThere = [&](const char* ending) {
    const std::string file = name + ending;
    return folder_.hasNew(file) ||
           (!settings_.hasFolderForEachPage && folder_.has(file) && !hadBefore(file));
  };
  // Maps for the server are named after their pictures.
  return givenNames_.contains(name) ||
         std::ranges::any_of(std::initializer_list<const char*>{".png", ".gif", ".jpg", ".map"},
                             isThere);
}

bool PageWriter::hadBefore(const std::string& name) const {
  const auto isNamedIn = [&](char quote) {
    // The quotes on both sides keep "hex1.png" from being found within "myhex1.png".
    return before_.find(quote + encodedPath(name) + quote) != std::string::npos;
  };
  // Rules of styles have other quotes than elements.
  if (!isNamedIn('"') && !isNamedIn('\'')) return false;
  // What was written after the page is somebody else's.
  std::error_code none;
  const auto writtenAt = [&](const std::string& file) {
    return std::filesystem::last_write_time(folder_.folder() / file, none);
  };
  return writtenAt(name) <= writtenAt(page_.fileName);
}

PageWriter::NewPicture PageWriter::namedPicture(raster::ImagePtr image, const PixelRect& place) {
  PictureId id{page_.page, place.left, place.top, place.right, place.bottom, 0};
  // The right side is evaluated first, so the count is looked up while the last element is still
  // 0. The first picture at a place gets 0, the next one 1, which keeps several pictures of the
  // same place apart.
  std::get<int(std::tuple_size_v<PictureId>) - 1>(id) = pictureCounts_[id]++;
  const auto known = publication_.ownPictures.find(id);
  auto own = known != publication_.ownPictures.end() ? known->second : Publication::OwnPicture();
  // The picture of a whole page is called like that.
  if (own.name.empty() && settings_.layout == Layout::picture) own.name = stemOf(page_.fileName);
  // One with a name of its own has a number too: the others keep theirs when it gets that.
  ++lastNameNumber_;
  const auto usualName = [this] {
    return pictureFolder_ + "hex" + std::to_string(lastNameNumber_);
  };
  while (own.name.empty() && isTaken(usualName())) ++lastNameNumber_;
  std::string name = own.name.empty() ? usualName() : pictureFolder_ + own.name;
  // Usual names are free by now, so this loop turns only for names of their own: a second "logo"
  // becomes "logo-2", then "logo-3".
  for (int next = 2; isTaken(name); ++next)
    name = pictureFolder_ + own.name + '-' + std::to_string(next);
  // Reserved at once, as writeParts() names all its pictures before the first of them reaches the
  // folder.
  givenNames_.insert(name);
  const PictureChoice choice = own.choice.value_or(settings_.pictures);
  return {.image = std::move(image),
          .bytes = {},
          .choice = choice,
          .isChosen = own.choice.has_value(),
          .name = name + endingOf(choice.format),
          .id = id};
}

Outcome<std::string> PageWriter::keep(NewPicture picture) {
  if (Result kept = keepFile(picture.name, picture.bytes); !kept) return kept;
  // The name is needed again below, so only the image is moved into the report.
  report_.pictures.push_back({picture.name, picture.id, picture.choice, std::move(picture.image)});
  return encodedPath(picture.name);
}

// Called from several threads by writeParts(), so it changes nothing but the picture passed in.
// That includes its choice and name, which have to fit the bytes that were kept.
Result PageWriter::writeBytes(NewPicture& picture, bool mayBePhotograph) const {
  auto bytes = bytesOf(picture.image, picture.choice, *publication_.colours);
  if (!bytes) return bytes.result();
  picture.bytes = *std::move(bytes);
  const bool isPng = picture.choice.format == PictureFormat::png;
  // A JPEG can't let the page's background shine through.
  if (!mayBePhotograph || !isPng || picture.isChosen || !settings_.photographs ||
      picture.image->alpha())
    return {};
  // Of drawings and screens a JPEG is no smaller, and blurred.
  auto smaller = bytesOf(picture.image, *settings_.photographs, *publication_.colours);
  // The second format has to take less than half the bytes: against 100,000 it wins with 49,999
  // but not with 50,000. If it can't be made, the PNG simply stays.
  if (smaller && smaller->size() * 2 < picture.bytes.size()) {
    picture.bytes = *std::move(smaller);
    picture.choice = *settings_.photographs;
    picture.name =
        picture.name.substr(0, picture.name.rfind('.')) + endingOf(picture.choice.format);
  }
  return {};
}

Outcome<std::string> PageWriter::keepPicture(const raster::ImagePtr& image, const PixelRect& place,
                                             bool mayBePhotograph) {
  NewPicture picture = namedPicture(image, place);
  if (Result written = writeBytes(picture, mayBePhotograph); !written) return written;
  return keep(std::move(picture));
}

Outcome<std::vector<std::string>> PageWriter::keepStates(
    const std::vector<raster::ImagePtr>& images, const PixelRect& place) {
  std::vector<std::string> addresses;
  PictureChoice choice;
  for (const raster::ImagePtr& image : images) {
    NewPicture picture = namedPicture(image, place);
    // The first state decides the format for the others, whatever choices were stored for them,
    // and their names get the matching ending.
    if (addresses.empty()) choice = picture.choice;
    picture.choice = choice;
    picture.name = picture.name.substr(0, picture.name.rfind('.')) + endingOf(choice.format);
    auto bytes = bytesOf(image, choice, *publication_.colours);
    if (!bytes) return bytes.result();
    picture.bytes = *std::move(bytes);
    const auto address = keep(std::move(picture));
    if (!address) return address.result();
    // keep() has just noted this picture; the entry is taken back so that the report shows the
    // first state alone. The files of the others remain listed.
    if (!addresses.empty()) report_.pictures.pop_back();
    addresses.push_back(*address);
  }
  return addresses;
}

void PageWriter::addWords(const Node& text, std::string& known) {
  std::string words = document::alternativeTextOf(text);
  if (words.empty()) words = text.details->story->text(document::rangeOfFrame(text));
  // Line ends and tabs would otherwise land in an attribute. The letter is taken as unsigned
  // because bytes of UTF-8 above 127 could be negative as char and would be blanked, too.
  std::ranges::replace_if(
      words, [](unsigned char letter) { return letter < ' '; }, ' ');
  known += (known.empty() ? "" : " ") + words;
}

std::vector<std::string> PageWriter::wordsIn(const std::vector<PixelRect>& parts) const {
  const std::vector<document::NodeId> apart = objects_.ids();
  std::vector<const Node*> pictured;
  publication_.seen.forEachOn(node_.id, [&](const Node& node) {
    // What leads somewhere is told by its area.
    const bool isTold = document::isText(node) || (!document::alternativeTextOf(node).empty() &&
                                                   document::webAddressOf(node).address.empty());
    if (isTold && !isIn(version_, node, apart)) pictured.push_back(&node);
  });
  // As they are read.
  std::ranges::stable_sort(pictured, std::greater(),
                           [&](const Node* node) { return version_.box(*node).top; });
  std::vector<std::string> all(parts.size());
  for (const Node* node : pictured) {
    const PixelRect box = pixelsOf(version_.box(*node), toPixels_);
    const auto shared = [&box](const PixelRect& part) {
      const PixelRect both = part.intersected(box);
      return both.isEmpty() ? 0 : std::int64_t(both.width()) * both.height();
    };
    // Words go to the one part that shows the largest piece of the object, so that they aren't
    // read out twice. An object sharing 200 pixels with one part and 300 with another goes to the
    // second; on a tie the earlier part gets it.
    const auto most = std::ranges::max_element(parts, {}, shared);
    // There may be no parts at all, or the object may lie outside them, for example beside the
    // paper.
    if (most == parts.end() || shared(*most) == 0) continue;
    addWords(*node, all[std::size_t(most - parts.begin())]);
  }
  return all;
}

// Places of the bitmaps that are seen in the page's own picture. Those standing apart and those
// directly in an effect group don't count.
std::vector<PixelRect> PageWriter::photographs() const {
  const std::vector<document::NodeId> apart = objects_.ids();
  std::vector<PixelRect> places;
  publication_.seen.forEachOn(node_.id, [&](const Node& node) {
    if (node.pathType == document::PathType::bitmap && !isIn(version_, node, apart) &&
        !isEffectGroup(*version_.parent(node)))
      places.push_back(pixelsOf(version_.box(node), toPixels_));
  });
  return places;
}

Result PageWriter::writeParts(const PageImage& image, const std::vector<PixelRect>& parts,
                              const std::vector<ClickArea>& areas) {
  std::vector<NewPicture> pictures;
  // Names are given one after another before the parallel work, because namedPicture() changes
  // counters and the set of given names. This also keeps the numbering in the order of the parts.
  for (const PixelRect& part : parts) pictures.push_back(namedPicture(nullptr, part));
  // One slot for each part, so that the threads never write to the same place.
  std::vector<Result> results(parts.size());
  const std::vector<PixelRect> photographs = this->photographs();
  const auto showsPhotographs = [&](const PixelRect& part) {
    std::int64_t room = 0;
    for (const PixelRect& place : photographs) {
      const PixelRect seen = part.intersected(place);
      if (!seen.isEmpty()) room += std::int64_t(seen.width()) * seen.height();
    }
    // More than half of the part has to be bitmap: of 100 by 100 pixels, more than 5,000. Bitmaps
    // that overlap are counted separately.
    return room * 2 > std::int64_t(part.width()) * part.height();
  };
  parallelFor(parts.size(), [&](std::size_t i) {
    if (progress_.isCancelled()) {
      results[i] = Result::cancelled();
      return;
    }
    // Whoever gives the page another colour later sees it there, too.
    const bool isClear = pictures[i].choice.format == PictureFormat::gif;
    const auto piece = image.cut(parts[i], isClear);
    if (!piece) {
      results[i] = piece.result();
      return;
    }
    pictures[i].image = *piece;
    results[i] = writeBytes(pictures[i], showsPhotographs(parts[i]));
  });
  const std::vector<std::string> words = wordsIn(parts);
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // Looked at in the order of the parts, so the failure reported doesn't depend on which thread
    // was first.
    if (!results[i]) return results[i];
    // Taken before the picture is moved away. It has neither folder nor ending and serves for the
    // client map as well as the server's map file.
    const std::string name = stemOf(pictures[i].name);
    const auto address = keep(std::move(pictures[i]));
    if (!address) return address.result();
    const auto here = clipped(areas, parts[i]);
    const bool hasMap = settings_.hasClientMaps && !here.empty();
    const bool hasServerMap = settings_.hasServerMaps && !here.empty();
    std::string tag = "<IMG SRC=\"" + *address + '"' + sizeOf(parts[i]) + " ALT=\"" +
                      escaped(words[i]) + "\" BORDER=0 ALIGN=TOP STYLE=\"display: block\"";
    if (hasMap) {
      tag += " USEMAP=\"#" + escaped(name) + '"';
      maps_ += mapMarkup(here, name);
    }
    tag += hasServerMap ? " ISMAP>" : ">";
    if (hasServerMap) {
      const std::string file = pictureFolder_ + name + ".map";
      if (Result kept = keepFile(file, serverMap(here, settings_.areServerMapsCern)); !kept)
        return kept;
      // A browser adds the clicked position to the address of a link around an ISMAP image, so the
      // link leads to the map file. USEMAP may be in the same tag, too.
      tag = "<A HREF=\"" + encodedPath(file) + "\">" + tag + "</A>";
    }
    blocks_.push_back({parts[i], std::move(tag)});
  }
  return {};
}

std::string PageWriter::head() const {
  const std::string title = page_.title.empty() ? stemOf(page_.fileName) : page_.title;
  std::string head = "<HTML>\r\n<HEAD>\r\n\t<TITLE>" + escaped(title) +
                     "</TITLE>\r\n"
                     "\t<META http-equiv=\"Content-Type\" Content=\"text/html; charset=utf-8\">\r\n"
                     "\t<META NAME=\"Generator\" CONTENT=\"" +
                     escaped(settings_.generator) + "\">\r\n\t<META NAME=\"Date\" CONTENT=\"" +
                     today() + "\">\r\n";
  for (const auto& [name, content] : page_.entries) {
    if (name.empty()) continue;
    head += "\t<META NAME=\"" + escaped(name) + "\" CONTENT=\"" + escaped(content) + "\">\r\n";
  }
  // The same condition as in write(), so that the link appears exactly when the style file is
  // written.
  if (settings_.hasStyleFile && !styles_.empty()) {
    head += "<LINK REL=\"STYLESHEET\" HREF=\"" + encodedPath(stemOf(page_.fileName) + ".css") +
            "\" TYPE=\"text/css\">\r\n";
  } else if (!styles_.empty()) {
    head += "<STYLE type=\"text/css\">\r\n" + styles_ + "</STYLE>\r\n";
  }
  head += "\r\n</HEAD>\r\n<BODY STYLE=\"margin: 0";
  if (!backgroundAddress_.empty()) {
    // The first row and column of a table hold its measures.
    const char* const place = settings_.layout == Layout::table ? "1px 1px" : "0 0";
    head += "; background: url('" + backgroundAddress_ + "') no-repeat " + place;
  }
  // White stands in where the paper is an image, for the places it doesn't cover.
  head += "\" BGCOLOR=\"" +
          colourText(background_.value_or(colour::Rgb{255, 255, 255}), *publication_.colours) + '"';
  const auto add = [&](const char* name, const std::optional<colour::Rgb>& colour) {
    if (colour)
      head += std::string(" ") + name + "=\"" + colourText(*colour, *publication_.colours) + '"';
  };
  add("LINK", settings_.link);
  add("ALINK", settings_.activeLink);
  add("VLINK", settings_.visitedLink);
  return head + ">\r\n";
}

std::string PageWriter::anchors() const {
  std::string all;
  // A table has its own.
  if (settings_.layout == Layout::table) return all;
  for (const Anchor& anchor : objects_.anchors) {
    all += "<A NAME=\"" + escaped(anchor.name) +
           "\" STYLE=\"position: absolute; left: 0px; top: " + std::to_string(anchor.top) +
           "px\"></A>\r\n";
  }
  return all;
}

std::string PageWriter::styledBody() {
  std::string all;
  for (std::size_t i = 0; i < blocks_.size(); ++i) {
    const PixelRect& place = blocks_[i].place;
    const std::string rules = "position: absolute; left: " + std::to_string(place.left) +
                              "px; top: " + std::to_string(place.top) +
                              "px; width: " + std::to_string(place.width()) +
                              "px; height: " + std::to_string(place.height()) + "px;";
    if (settings_.hasNamedRules) {
      // The index makes the name unique within the page, and the rule in styles_ has to carry the
      // same one as the element.
      const std::string name = "ZOD" + std::to_string(i);
      styles_ += "\t#" + name + " { " + rules + " }\r\n";
      all += "<DIV ID=\"" + name + "\">\r\n";
    } else {
      all += "<DIV STYLE=\"" + rules + "\">\r\n";
    }
    all += blocks_[i].markup + "</DIV>\r\n";
  }
  return all;
}

std::string PageWriter::body() {
  if (!settings_.underlinesLinks) styles_ += "\tA { text-decoration: none }\r\n";
  std::string all;
  if (settings_.layout == Layout::table) {
    std::vector<TablePlace> places;
    // Places are listed in the order of blocks_, since the table asks for markup by index.
    for (const Block& block : blocks_) places.push_back({block.place, block.isText});
    std::vector<TableAnchor> anchors;
    for (const Anchor& anchor : objects_.anchors)
      anchors.push_back({anchor.top, "<A" + attribute("NAME", anchor.name) + "></A>"});
    all = tableMarkup(size_, places, anchors, [this](std::size_t i) { return blocks_[i].markup; });
  } else if (settings_.layout == Layout::picture) {
    for (const Block& block : blocks_) all += block.markup + "\r\n";
  } else {
    all = styledBody();
  }
  // The maps come after the form or the bare content; images refer to them by name, so their
  // position doesn't matter.
  if (!objects_.hasFields()) return all + maps_;
  const FormTarget target = formTargetOf(node_);
  // One form encloses the whole content, as fields may lie in different blocks. Method and frame
  // are left out when empty, which leaves the browser's defaults in force.
  std::string form = "<FORM ACTION=\"" + escaped(document::addressBeside(target.action)) + '"';
  if (!target.method.empty()) form += " METHOD=\"" + escaped(target.method) + '"';
  if (!target.frame.empty()) form += " TARGET=\"" + escaped(target.frame) + '"';
  return form + " STYLE=\"margin: 0\">\r\n" + all + "</FORM>\r\n" + maps_;
}

}  // namespace web
