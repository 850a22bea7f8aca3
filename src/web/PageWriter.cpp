#include "module/web/PageWriter.h"

#include <algorithm>
#include <ctime>

#include "base/Files.h"
#include "display/PageBackground.h"
#include "display/Painting.h"
#include "document/PageData.h"
#include "document/PictureLinks.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "document/preferences/WPrefsDoc.h"
#include "filters/PagePicture.h"
#include "module/web/ActiveObject.h"
#include "module/web/FormField.h"
#include "module/web/Markup.h"
#include "module/web/Rollovers.h"
#include "module/web/TableLayout.h"
#include "module/web/TextMarkup.h"
#include "raster/Files.h"
#include "raster/Transform.h"

namespace web {

namespace {

using document::Node;

std::string stemOf(const std::string& fileName) {
  return std::filesystem::path(fileName).stem().string();
}

std::string sizeOf(const PixelRect& place) {
  return " HEIGHT=" + std::to_string(place.height()) + " WIDTH=" + std::to_string(place.width());
}

/// The colour of the paper; nothing where an image covers it.
std::optional<colour::Rgb> paperOf(const Publication& publication, const Node& page) {
  const auto background = [](const Node& of) { return of.details->page->background; };
  auto own = background(page);
  if (!own) own = background(publication.version.masterPage());
  using Kind = document::PageBackground::Kind;
  if (!own || own->kind == Kind::none) return colour::Rgb{255, 255, 255};
  if (own->kind == Kind::colour) return publication.colours->rgb(own->colour);
  return {};
}

std::string today() {
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  ::localtime_r(&now, &parts);
  char text[16];
  return {text, std::strftime(text, sizeof text, "%m/%d/%Y", &parts)};
}

}  // namespace

PageWriter::PageWriter(const Publication& publication, const PageLinks& links,
                       const PageToPublish& page, OutputFolder& folder)
    : publication_(publication),
      settings_(publication.settings),
      links_(links),
      page_(page),
      node_(*publication.version.find(page.page)),
      folder_(folder),
      area_(publication.only.empty() ? node_.details->page->area()
                                     : filters::roomOf(publication.version, publication.only)),
      background_(paperOf(publication, node_)),
      report_{.fileName = page.fileName,
              .title = page.title,
              .files = {},
              .links = {},
              .pictures = {}} {
  const double scale = double(settings_.dotsPerInch) / unitsPerInch;
  size_ = {std::max(1, int(std::lround(double(area_.width()) * scale))),
           std::max(1, int(std::lround(double(area_.height()) * scale)))};
  toPixels_ = {scale, 0, -scale * area_.left, 0, -scale, scale * area_.top};
  if (settings_.hasFolderForEachPage) {
    pictureFolder_ = stemOf(page.fileName) + '/';
  } else if (!settings_.pictureFolder.empty()) {
    pictureFolder_ = settings_.pictureFolder + '/';
  }
}

PageImage PageWriter::render(const document::Version& version,
                             const std::vector<document::NodeId>& apart) const {
  display::Scene scene{.version = version, .pages = {{node_.id, {}}}};
  scene.hidden = apart;
  scene.only = publication_.only;
  std::ranges::sort(scene.only);
  scene.onlyPrintable = true;
  scene.look.antialiased = settings_.isSmooth;
  scene.look.widensThinLines = false;
  scene.look.colours = publication_.colours;
  scene.look.fillsOpenPaths = publication_.version.preferences().GetFillOpenCurve();
  if (background_) {
    scene.background = display::pixel(background_->red, background_->green, background_->blue);
  } else if (auto image = display::paintedBackground(publication_.version, node_, {},
                                                     publication_.colours)) {
    scene.decorations.push_back(std::move(*image));
  }
  const display::Pixel background = scene.background;
  return {display::pictureOf(std::move(scene), toPixels_, size_), background};
}

std::vector<PixelRect> PageWriter::partsOf(const PageImage& image) const {
  if (settings_.layout == Layout::picture) return {image.area()};
  if (settings_.layout != Layout::table)
    return image.partsOf(image.area(), settings_.splittingSpace, settings_.edgeSpace);
  std::vector<PixelRect> taken;
  for (const ApartObject& object : objects_.apart) taken.push_back(object.box);
  std::vector<PixelRect> parts;
  for (const PixelRect& area : freeAreas(size_, taken)) {
    const auto more = image.partsOf(area, settings_.splittingSpace, settings_.edgeSpace);
    parts.insert(parts.end(), more.begin(), more.end());
  }
  return parts;
}

Outcome<PageReport> PageWriter::write() {
  objects_ = objectsOn(publication_, node_, toPixels_, size_);
  const auto areas = clickAreasOf(publication_.version, node_, links_, toPixels_, objects_.ids());
  PageImage image = render(publication_.version, objects_.ids());
  // What would hide something of the picture becomes a part of it.
  const std::size_t before = objects_.apart.size();
  objects_.giveUp([&](const ApartObject& object) {
    const bool mayLieAbove =
        settings_.layout != Layout::table && object.kind != ApartObject::Kind::bitmap;
    return !mayLieAbove && object.kind != ApartObject::Kind::rollover && !image.isBlank(object.box);
  });
  if (objects_.apart.size() != before) image = render(publication_.version, objects_.ids());
  renderStates();

  if (Result written = writeParts(image, partsOf(image), areas); !written) return written;
  if (Result written = writeObjects(); !written) return written;
  for (const ClickArea& area : areas) {
    if (!area.address.empty() && std::ranges::count(report_.links, area.address) == 0)
      report_.links.push_back(area.address);
  }
  const std::string content = body();
  if (settings_.hasStyleFile && !styles_.empty()) {
    if (Result written = keepFile(stemOf(page_.fileName) + ".css", styles_); !written)
      return written;
  }
  const std::string whole = head() + anchors() + content + "</BODY>\r\n</HTML>\r\n";
  if (Result written = keepFile(page_.fileName, whole); !written) return written;
  return std::move(report_);
}

Result PageWriter::keepFile(const std::string& name, std::string_view bytes) {
  report_.files.push_back({name, bytes.size()});
  return folder_.add(name, bytes);
}

PageWriter::NewPicture PageWriter::namedPicture(raster::ImagePtr image) {
  NewPicture picture{
      .image = std::move(image), .bytes = {}, .choice = settings_.pictures, .name = {}};
  const auto chosen = [&](const std::string& stem) {
    const auto own = std::ranges::find(publication_.ownFormats, stem,
                                       &std::pair<std::string, PictureChoice>::first);
    return own != publication_.ownFormats.end() ? own->second : settings_.pictures;
  };
  // In a folder of its own the page's pictures take the places of those from the last time. In one
  // that others use too each gets a new name.
  do {
    const std::string stem = pictureFolder_ + "hex" + std::to_string(++pictureNumber_);
    picture.choice = chosen(stem);
    picture.name = stem + endingOf(picture.choice.format);
  } while (!settings_.hasFolderForEachPage && folder_.has(picture.name));
  return picture;
}

Outcome<std::string> PageWriter::keep(NewPicture picture) {
  if (Result kept = keepFile(picture.name, picture.bytes); !kept) return kept;
  report_.pictures.push_back({picture.name, picture.choice, std::move(picture.image)});
  return addressOf(picture.name);
}

Outcome<std::string> PageWriter::keepPicture(const raster::ImagePtr& image) {
  NewPicture picture = namedPicture(image);
  auto bytes = bytesOf(*image, picture.choice);
  if (!bytes) return bytes.result();
  picture.bytes = *std::move(bytes);
  return keep(std::move(picture));
}

Result PageWriter::writeParts(const PageImage& image, const std::vector<PixelRect>& parts,
                              const std::vector<ClickArea>& areas) {
  std::vector<NewPicture> pictures;
  for (std::size_t i = 0; i < parts.size(); ++i) pictures.push_back(namedPicture(nullptr));
  std::vector<Result> results(parts.size());
  parallelFor(parts.size(), [&](std::size_t i) {
    const auto piece = image.cut(parts[i]);
    if (!piece) return void(results[i] = piece.result());
    pictures[i].image = *piece;
    auto bytes = bytesOf(**piece, pictures[i].choice);
    if (!bytes) return void(results[i] = bytes.result());
    pictures[i].bytes = *std::move(bytes);
  });
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (!results[i]) return results[i];
    const std::string name = stemOf(pictures[i].name);
    const auto address = keep(std::move(pictures[i]));
    if (!address) return address.result();
    const auto here = clipped(areas, parts[i]);
    const bool hasMap = settings_.hasClientMaps && !here.empty();
    const bool hasServerMap = settings_.hasServerMaps && !here.empty();
    std::string tag = "<IMG SRC=\"" + *address + '"' + sizeOf(parts[i]) +
                      " ALT=\"\" BORDER=0 ALIGN=TOP STYLE=\"display: block\"";
    if (hasMap) {
      tag += " USEMAP=\"#" + escaped(name) + '"';
      maps_ += mapMarkup(here, name);
    }
    tag += hasServerMap ? " ISMAP>" : ">";
    if (hasServerMap) {
      const std::string file = pictureFolder_ + name + ".map";
      if (Result kept = keepFile(file, serverMap(here, settings_.areServerMapsCern)); !kept)
        return kept;
      tag = "<A HREF=\"" + addressOf(file) + "\">" + tag + "</A>";
    }
    blocks_.push_back({parts[i], std::move(tag)});
  }
  return {};
}

std::string PageWriter::linkAround(const Node& node, const std::string& markup) {
  const std::string address = links_.resolve(document::webAddressOf(node).address);
  if (address.empty()) return markup;
  if (std::ranges::count(report_.links, address) == 0) report_.links.push_back(address);
  const TARGETFRAMEINFO target = document::targetFrameOf(node);
  std::string tag = "<A HREF=\"" + escaped(address) + '"';
  if (!target.frame.empty()) tag += " TARGET=\"" + escaped(target.frame) + '"';
  if (!target.comment.empty()) tag += " TITLE=\"" + escaped(target.comment) + '"';
  return tag + '>' + markup + "</A>";
}

Outcome<std::string> PageWriter::bitmapMarkup(const ApartObject& object) {
  const Node& node = *object.node;
  raster::ImagePtr image = node.details->image;
  std::string address;
  const auto file = document::pictureLinkOf(node);
  if (file && settings_.keepsLinkedFiles) {
    constexpr std::uint64_t largest = 64 << 20;
    const auto bytes = readFile(file->file, largest);
    const auto format = bytes ? raster::formatOf(*bytes) : std::nullopt;
    // Browsers show no others.
    if (format == raster::FileFormat::png || format == raster::FileFormat::jpeg ||
        format == raster::FileFormat::gif) {
      const std::string name =
          pictureFolder_ + std::filesystem::path(file->file).filename().string();
      if (Result kept = keepFile(name, *bytes); !kept) return kept;
      address = addressOf(name);
    }
  }
  if (address.empty()) {
    const bool isLarger =
        image->width() > object.box.width() || image->height() > object.box.height();
    if (settings_.resamplesBitmaps && isLarger) {
      const auto smaller = raster::resized(*image, object.box.size());
      if (!smaller) return smaller.result();
      image = *smaller;
    }
    const auto kept = keepPicture(image);
    if (!kept) return kept.result();
    address = *kept;
  }
  return linkAround(node, "<IMG SRC=\"" + address + "\" ALT=\"" +
                              escaped(document::alternativeTextOf(node)) + "\" BORDER=0" +
                              sizeOf(object.box) + " ALIGN=TOP STYLE=\"display: block\">");
}

Outcome<std::string> PageWriter::activeMarkup(const ApartObject& object) {
  const auto active = activeObjectOf(*object.node);
  if (!active) return std::string();
  std::string address;
  if (!std::filesystem::path(active->file).is_absolute()) {
    address = active->file.find(':') == std::string::npos ? addressOf(active->file)
                                                          : links_.resolve(active->file);
  } else if (isForBrowsers(active->file)) {
    constexpr std::uint64_t largest = std::uint64_t(1) << 30;
    const auto bytes = readFile(active->file, largest);
    if (!bytes) return bytes.result();
    const std::string name =
        pictureFolder_ + std::filesystem::path(active->file).filename().string();
    if (Result kept = keepFile(name, *bytes); !kept) return kept;
    address = addressOf(name);
  }
  return markupOf(*active, address, object.box.size());
}

void PageWriter::renderStates() {
  std::vector<document::NodeId> others;
  bool hasRollovers = false;
  for (const ApartObject& object : objects_.apart) {
    const bool isRollover = object.kind == ApartObject::Kind::rollover;
    hasRollovers = hasRollovers || isRollover;
    if (!isRollover) others.push_back(object.node->id);
  }
  if (!hasRollovers) return;
  std::ranges::sort(others);
  for (const document::MouseState state : document::mouseStates)
    states_.push_back(render(withStates(publication_.version, state), others));
}

Outcome<std::string> PageWriter::rolloverMarkup(const ApartObject& object) {
  std::vector<std::string> addresses;
  for (const PageImage& state : states_) {
    const auto image = state.cut(object.box);
    if (!image) return image.result();
    const auto address = keepPicture(*image);
    if (!address) return address.result();
    addresses.push_back(*address);
  }
  const auto source = [](const char* state) {
    return "this.src=this.dataset." + std::string(state);
  };
  return linkAround(*object.node,
                    "<IMG SRC=\"" + addresses[0] + "\" DATA-NORMAL=\"" + addresses[0] +
                        "\" DATA-OVER=\"" + addresses[1] + "\" DATA-DOWN=\"" + addresses[2] +
                        "\" ONMOUSEOVER=\"" + source("over") + "\" ONMOUSEOUT=\"" +
                        source("normal") + "\" ONMOUSEDOWN=\"" + source("down") +
                        "\" ONMOUSEUP=\"" + source("over") +
                        // So that they are there when the pointer comes.
                        "\" ONLOAD=\"new Image().src=this.dataset.over;new "
                        "Image().src=this.dataset.down\" ALT=\"" +
                        escaped(document::alternativeTextOf(*object.node)) + "\" BORDER=0" +
                        sizeOf(object.box) + " ALIGN=TOP STYLE=\"display: block\">");
}

Result PageWriter::writeObjects() {
  for (const ApartObject& object : objects_.apart) {
    std::string markup;
    switch (object.kind) {
      case ApartObject::Kind::text:
        markup = textMarkup(*object.node, links_, *publication_.colours, toPixels_.a);
        break;
      case ApartObject::Kind::formField:
        if (const auto field = formFieldOf(*object.node))
          markup = markupOf(*field, object.box.size());
        break;
      case ApartObject::Kind::active:
      case ApartObject::Kind::rollover:
      case ApartObject::Kind::bitmap: {
        auto made = object.kind == ApartObject::Kind::bitmap   ? bitmapMarkup(object)
                    : object.kind == ApartObject::Kind::active ? activeMarkup(object)
                                                               : rolloverMarkup(object);
        if (!made) return made.result();
        markup = *std::move(made);
        break;
      }
    }
    if (!object.anchor.empty()) markup.insert(0, "<A NAME=\"" + escaped(object.anchor) + "\"></A>");
    blocks_.push_back({object.box, std::move(markup)});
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
  if (settings_.hasStyleFile && !styles_.empty()) {
    head += "<LINK REL=\"STYLESHEET\" HREF=\"" + addressOf(stemOf(page_.fileName) + ".css") +
            "\" TYPE=\"text/css\">\r\n";
  } else if (!styles_.empty()) {
    head += "<STYLE type=\"text/css\">\r\n" + styles_ + "</STYLE>\r\n";
  }
  head += "\r\n</HEAD>\r\n<BODY STYLE=\"margin: 0\" BGCOLOR=\"" +
          colourText(background_.value_or(colour::Rgb{255, 255, 255})) + '"';
  const auto add = [&head](const char* name, const std::optional<colour::Rgb>& colour) {
    if (colour) head += std::string(" ") + name + "=\"" + colourText(*colour) + '"';
  };
  add("LINK", settings_.link);
  add("ALINK", settings_.activeLink);
  add("VLINK", settings_.visitedLink);
  return head + ">\r\n";
}

std::string PageWriter::anchors() const {
  std::string all;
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
    std::vector<PixelRect> places;
    for (const Block& block : blocks_) places.push_back(block.place);
    all = tableMarkup(size_, places, [this](std::size_t i) { return blocks_[i].markup; });
  } else if (settings_.layout == Layout::picture) {
    for (const Block& block : blocks_) all += block.markup + "\r\n";
  } else {
    all = styledBody();
  }
  if (!objects_.hasFields()) return all + maps_;
  const FormTarget target = formTargetOf(node_);
  std::string form = "<FORM ACTION=\"" + escaped(target.action) + '"';
  if (!target.method.empty()) form += " METHOD=\"" + escaped(target.method) + '"';
  if (!target.frame.empty()) form += " TARGET=\"" + escaped(target.frame) + '"';
  return form + " STYLE=\"margin: 0\">\r\n" + all + "</FORM>\r\n" + maps_;
}

}  // namespace web
