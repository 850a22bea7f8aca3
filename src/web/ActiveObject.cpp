#include "module/web/ActiveObject.h"

#include <algorithm>
#include <filesystem>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/NumberedProperties.h"
#include "document/WHTMLAttrList.h"
#include "module/docview/WVGDoc.h"
#include "module/web/Markup.h"
#include "names/texts/web.h"
#include "raster/Convert.h"
#include "raster/Files.h"
#include "surface/DeviceContext.h"
#include "surface/Palette.h"

namespace web {

using document::WHTMLAttrList;

namespace {

std::string endingOf(const std::string& file) {
  return toLower(std::filesystem::path(file).extension().string());
}

raster::ImagePtr placeholder(const ActiveObject& object) {
  constexpr PixelSize size{240, 180};
  const surface::Palette& colours = surface::Palette::light;
  CBitmap bitmap(size);
  CDC dc(bitmap);
  const PixelRect room{0, 0, size.width, size.height};
  dc.FillSolidRect(room, colours.window);
  dc.SetTextColor(colours.label);
  dc.SetBkMode(TRANSPARENT);
  const std::string name = object.kind == ActiveKind::applet
                               ? object.code
                               : std::filesystem::path(object.file).filename().string();
  dc.DrawText(name.empty() ? loadString(object.kind == ActiveKind::applet ? texts::htmlApplet
                                                                          : texts::htmlFile)
                           : name,
              room.grown(-8), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
  const auto pixels = bitmap.picture().pixels();
  const auto image = raster::imageOf({size.width, size.height, {pixels.begin(), pixels.end()}});
  return image ? *image : nullptr;
}

/// Null for what is no picture.
raster::ImagePtr pictureIn(const std::string& file) {
  constexpr std::uint64_t largest = 64 << 20;
  const auto bytes = readFile(file, largest);
  const auto image = bytes ? raster::read(*bytes) : Outcome<raster::ImagePtr>(bytes.result());
  return image ? *image : nullptr;
}

void keep(document::Draft& draft, document::NodeId id, const ActiveObject& object,
          std::int32_t width, std::int32_t height) {
  const raster::ImagePtr picture =
      object.kind != ActiveKind::applet ? pictureIn(object.file) : nullptr;
  if (picture) width = toUnit(double(height) * picture->width() / picture->height());
  draft.change(id, [&](document::Node& node) {
    auto details = std::make_shared<document::Details>(*node.details);
    details->properties[document::activeKindProperty] = std::int64_t(object.kind);
    WHTMLAttrList attributes;
    if (object.kind == ActiveKind::applet) {
      attributes.Add("CODE", object.code);
      attributes.Add("CODEBASE", object.codeFolder);
      attributes.Add("ALT", object.alternative);
    } else {
      attributes.Add("SRC", object.file);
    }
    attributes.SaveToNode(*details, document::webAttributesProperty);
    WHTMLAttrList parameters;
    for (const auto& [name, value] : object.parameters) parameters.Add(name, value);
    parameters.SaveToNode(*details, document::webContentProperty);
    node.details = std::move(details);
    setPicture(node, picture ? picture : placeholder(object), width, height);
  });
}

}  // namespace

std::optional<ActiveObject> activeObjectOf(const document::Node& node) {
  const auto* const kind = document::findProperty<std::int64_t>(node, document::activeKindProperty);
  if (node.pathType != document::PathType::activeObject || !kind) return {};
  const WHTMLAttrList list = WHTMLAttrList::LoadFromNode(node, document::webAttributesProperty);
  ActiveObject object{.kind = ActiveKind(*kind),
                      .file = list.GetAttr("SRC"),
                      .code = list.GetAttr("CODE"),
                      .codeFolder = list.GetAttr("CODEBASE"),
                      .alternative = list.GetAttr("ALT"),
                      .parameters = {}};
  // Old drawings have this sign for none.
  if (object.codeFolder.starts_with('>')) object.codeFolder.clear();
  for (const auto& [name, value] :
       WHTMLAttrList::LoadFromNode(node, document::webContentProperty).pairs)
    object.parameters.emplace_back(name.value_or(""), value.value_or(""));
  return object;
}

Result placeActiveObject(WVGDoc& document, const ActiveObject& object, Rect box) {
  const bool isClicked = box.width() == 0 && box.height() == 0;
  const std::int32_t usual = toUnit(unitsPerInch * (isClicked ? sizeOnPage(document) : 1));
  if (box.width() == 0) box.right = box.left + usual;
  if (box.height() == 0) box.bottom = box.top - usual;
  return placeOnWebLayer(document, document::PathType::activeObject, {box.left, box.top},
                         [&](document::Draft& draft, document::NodeId id) {
                           keep(draft, id, object, std::int32_t(box.width()),
                                std::int32_t(box.height()));
                         });
}

Result changeActiveObject(WVGDoc& document, const WNodeHandle& handle, ActiveObject object) {
  const document::Node* const node = document.version().find(handle.GetStaticID());
  if (object.kind != ActiveKind::applet) {
    constexpr const char* pictures[] = {".gif", ".jpg", ".jpeg", ".png"};
    object.kind = std::ranges::count(pictures, endingOf(object.file)) > 0 ? ActiveKind::picture
                                                                          : ActiveKind::file;
  }
  if (!node || activeObjectOf(*node) == object) return {};
  const Rect box = node->details->imageBox;
  return changeOnWebLayer(document, handle, [&](document::Draft& draft, document::NodeId id) {
    keep(draft, id, object, std::int32_t(std::abs(box.width())),
         std::int32_t(std::abs(box.height())));
  });
}

bool isForBrowsers(const std::string& file) {
  constexpr const char* endings[] = {
      ".gif", ".jpg", ".jpeg", ".png", ".webp", ".avif", ".bmp",  ".svg",  ".pdf", ".txt",
      ".csv", ".htm", ".html", ".mp4", ".m4v",  ".mov",  ".mpg",  ".mpeg", ".avi", ".webm",
      ".ogv", ".ogg", ".mp3",  ".m4a", ".aac",  ".flac", ".opus", ".wav",  ".mid", ".swf"};
  return std::ranges::count(endings, endingOf(file)) > 0;
}

bool hasSource(const ActiveObject& object) {
  if (object.kind == ActiveKind::applet) return !object.code.empty();
  std::error_code none;
  return !object.file.empty() &&
         (!std::filesystem::path(object.file).is_absolute() ||
          (isForBrowsers(object.file) && std::filesystem::is_regular_file(object.file, none)));
}

std::string markupOf(const ActiveObject& object, const std::string& address, PixelSize size) {
  const std::string room = " WIDTH=" + std::to_string(size.width) +
                           " HEIGHT=" + std::to_string(size.height) + " ALIGN=\"top\"";
  if (object.kind != ActiveKind::applet) {
    const char* const element = object.kind == ActiveKind::picture ? "<IMG" : "<EMBED";
    return element + room + attribute("SRC", address) + '>';
  }
  std::string markup = "<APPLET" + room + attribute("CODE", object.code);
  if (!object.codeFolder.empty()) markup += attribute("CODEBASE", object.codeFolder);
  markup += attribute("ALT", object.alternative) + '>';
  for (const auto& [name, value] : object.parameters)
    markup += "\r\n\t<PARAM" + attribute("NAME", name) + attribute("VALUE", value) + '>';
  return markup + "\r\n</APPLET>";
}

}  // namespace web
