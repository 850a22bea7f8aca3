#include "document/StoredPages.h"

#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "raster/Image.h"

namespace document {

using fills::readInside;

// Numbers of the fields. One that was ever written keeps its meaning for good.
namespace ofPage {
enum : std::uint32_t { width = 1, height, paperType, hasOwnSize, background };
}
namespace ofBackground {
enum : std::uint32_t { kind = 1, colour, image, file, width, height };
}
namespace ofLayer {
enum : std::uint32_t { onMasterPage = 1, colour, overridesColours };
}

namespace {

void write(wire::Writer& out, std::uint32_t field, const PageBackground& background) {
  const auto& [kind, colour, image, file, width, height] = background;
  out.message(field, [&] {
    out.integer(ofBackground::kind, int(kind));
    fills::write(out, ofBackground::colour, colour);
    if (image) out.integer(ofBackground::image, out.attachments()->add(image));
    if (!file.empty()) out.text(ofBackground::file, file);
    out.integer(ofBackground::width, width);
    out.integer(ofBackground::height, height);
  });
}

void read(wire::Reader& in, PageBackground& background) {
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofBackground::kind:
        background.kind =
            fills::readEnumeration(part, PageBackground::Kind::none, PageBackground::Kind::image);
        break;
      case ofBackground::colour:
        fills::read(part, background.colour);
        break;
      case ofBackground::image:
        background.image = std::static_pointer_cast<const raster::Image>(part.attachment());
        break;
      case ofBackground::file:
        background.file = part.bytes();
        break;
      case ofBackground::width:
        background.width = static_cast<std::int32_t>(part.integerBetween(0, INT32_MAX));
        break;
      case ofBackground::height:
        background.height = static_cast<std::int32_t>(part.integerBetween(0, INT32_MAX));
        break;
    }
  });
}
}  // namespace

void write(wire::Writer& out, std::uint32_t field, const PageData& data) {
  const auto& [width, height, paperType, hasOwnSize, background, unknown] = data;
  out.message(field, [&] {
    out.integer(ofPage::width, width);
    out.integer(ofPage::height, height);
    if (paperType != 0) out.integer(ofPage::paperType, paperType);
    if (hasOwnSize) out.integer(ofPage::hasOwnSize, 1);
    if (background) write(out, ofPage::background, *background);
    out.kept(unknown);
  });
}

void read(wire::Reader& in, PageData& data) {
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofPage::width:
        data.width = static_cast<std::int32_t>(part.integerBetween(0, INT32_MAX));
        break;
      case ofPage::height:
        data.height = static_cast<std::int32_t>(part.integerBetween(0, INT32_MAX));
        break;
      case ofPage::paperType:
        data.paperType = static_cast<std::int32_t>(part.integerBetween(0, INT32_MAX));
        break;
      case ofPage::hasOwnSize:
        data.hasOwnSize = part.integer() != 0;
        break;
      case ofPage::background: {
        const auto background = std::make_shared<PageBackground>();
        read(part, *background);
        data.background = background;
        break;
      }
      default:
        part.keep(data.unknown);
    }
  });
}

void write(wire::Writer& out, std::uint32_t field, const LayerData& data) {
  const auto& [onMasterPage, colour, overridesColours, unknown] = data;
  out.message(field, [&] {
    out.integer(ofLayer::onMasterPage, static_cast<std::int64_t>(onMasterPage));
    fills::write(out, ofLayer::colour, colour);
    if (overridesColours) out.integer(ofLayer::overridesColours, 1);
    out.kept(unknown);
  });
}

void read(wire::Reader& in, LayerData& data) {
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofLayer::onMasterPage:
        data.onMasterPage = part.integer<std::uint64_t>();
        break;
      case ofLayer::colour:
        fills::read(part, data.colour);
        break;
      case ofLayer::overridesColours:
        data.overridesColours = part.integer() != 0;
        break;
      default:
        part.keep(data.unknown);
    }
  });
}
}  // namespace document
