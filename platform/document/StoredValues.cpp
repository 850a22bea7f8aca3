#include "document/StoredValues.h"

#include <algorithm>
#include <span>

#include "document/Bends.h"
#include "document/DataFields.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "document/StoredPages.h"
#include "document/TextShapes.h"
#include "document/snapping/SnapPoint.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "styles/StoredStory.h"

namespace document {

using fills::readInside;
using fills::readRow;
using fills::writeRow;

// Numbers of the fields. One that was ever written keeps its meaning for good.
namespace detail {
enum : std::uint32_t {
  name = firstDetail,
  image,
  imageBox,
  transparency,
  lens,
  text,
  frame,
  recipe,
  style,
  link,
  ownOfClone,
  property,
  page,
  layer,
  wrap,
  centre,
  bends,
  datum,
  plane,
  apart,
  away,
};
}
namespace ofText {
enum : std::uint32_t { story = 1, frame };
}
namespace ofDatum {
enum : std::uint32_t { field = 1, kind, number, text };
}
namespace ofProperty {
enum : std::uint32_t { number = 1, whole, real, text, bytes };
}

namespace {

std::string_view textOf(std::span<const std::byte> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void writeProperty(wire::Writer& out, int key, const Property& value) {
  out.message(detail::property, [&] {
    out.integer(ofProperty::number, key);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) {
      out.integer(ofProperty::whole, *whole);
    } else if (const auto* real = std::get_if<double>(&value)) {
      out.real(ofProperty::real, *real);
    } else if (const auto* text = std::get_if<std::string>(&value)) {
      out.text(ofProperty::text, *text);
    } else {
      out.text(ofProperty::bytes, textOf(std::get<std::vector<std::byte>>(value)));
    }
  });
}

void readProperty(wire::Reader& in, std::map<int, Property>& properties) {
  int key = 0;
  Property value;
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofProperty::number:
        key = part.integer<int>();
        break;
      case ofProperty::whole:
        value = part.integer();
        break;
      case ofProperty::real:
        value = part.real();
        break;
      case ofProperty::text:
        // Paths lead to their files byte by byte.
        value = key == linkedFileProperty || key == symbolLinkProperty ? std::string(part.bytes())
                                                                       : part.text();
        break;
      case ofProperty::bytes: {
        const auto bytes = std::as_bytes(std::span(part.bytes()));
        value = std::vector<std::byte>(bytes.begin(), bytes.end());
        break;
      }
    }
  });
  properties.insert_or_assign(key, std::move(value));
}

void write(wire::Writer& out, const Datum& datum) {
  out.message(detail::datum, [&] {
    out.text(ofDatum::field, datum.field);
    out.integer(ofDatum::kind, int(datum.value.kind));
    if (datum.value.number != 0) out.real(ofDatum::number, datum.value.number);
    if (!datum.value.text.empty()) out.text(ofDatum::text, datum.value.text);
  });
}

Datum readDatum(wire::Reader& in) {
  Datum datum;
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofDatum::field:
        datum.field = part.text();
        break;
      case ofDatum::kind: {
        const auto kind = part.integer<int>();
        if (kind < 0 || kind > int(DataValue::Kind::text)) return part.fail();
        datum.value.kind = DataValue::Kind(kind);
        break;
      }
      case ofDatum::number:
        datum.value.number = part.real();
        break;
      case ofDatum::text:
        datum.value.text = part.text();
        break;
    }
  });
  return datum;
}

/// A row of exactly so many numbers.
template <std::size_t count>
std::array<std::int64_t, count> readNumbers(wire::Reader& in) {
  std::array<std::int64_t, count> numbers{};
  std::size_t i = 0;
  readRow(in, [&](std::int64_t number) {
    if (i < count) numbers[i] = number;
    ++i;
  });
  if (i != count) in.fail();
  return numbers;
}

std::int32_t narrowed(wire::Reader& in, std::int64_t number) {
  if (number != std::int32_t(number)) in.fail();
  return std::int32_t(number);
}

Rect readRect(wire::Reader& in) {
  const auto [left, top, right, bottom] = readNumbers<4>(in);
  return {narrowed(in, left), narrowed(in, top), narrowed(in, right), narrowed(in, bottom)};
}

void write(wire::Writer& out, const Links& links) {
  // Followers are found again by the links that lead to them.
  const auto& [to, followers, own] = links;
  for (const auto& [role, node, point, isApart, away] : to) {
    const auto write = [&](std::uint32_t field, std::int32_t on) {
      writeRow(out, field, std::initializer_list<std::int64_t>{int(role), std::int64_t(node), on});
    };
    // Older versions know no ends that lie apart from their point: there they have none.
    write(detail::link, isApart ? snapIndex::none : point);
    if (isApart) write(detail::apart, point);
    if (away != Point())
      writeRow(out, detail::away,
               std::initializer_list<std::int64_t>{int(role), std::int64_t(node), away.x, away.y});
  }
  const auto [fill, outline, shape, transformation, colourMask] = own;
  const int flags = fill | outline << 1 | shape << 2 | transformation << 3 | colourMask << 4;
  if (flags != 0) out.integer(detail::ownOfClone, flags);
}

Link readLink(wire::Reader& in) {
  const auto [role, node, point] = readNumbers<3>(in);
  if (role < 0 || role > 255 || node < 0) in.fail();
  return {LinkRole(role), NodeId(node), narrowed(in, point)};
}

/// An older version may have tied it to something else since.
void readApart(wire::Reader& in, std::vector<Link>& links) {
  const Link apart = readLink(in);
  const auto link = std::ranges::find(links, Link{apart.role, apart.node});
  if (link != links.end()) *link = {apart.role, apart.node, apart.point, true};
}

OwnOfClone ownOfClone(int flags) {
  return {(flags & 1) != 0, (flags & 2) != 0, (flags & 4) != 0, (flags & 8) != 0,
          (flags & 16) != 0};
}

void readAway(wire::Reader& in, std::vector<Link>& links) {
  const auto [role, node, x, y] = readNumbers<4>(in);
  for (Link& link : links)
    if (link.isApart && int(link.role) == role && std::int64_t(link.node) == node)
      link.away = {narrowed(in, x), narrowed(in, y)};
}

template <class Value>
std::shared_ptr<const Value> readShared(wire::Reader& in) {
  auto value = std::make_shared<Value>();
  read(in, *value);
  return value;
}

/// Objects that are frames of one text share its layout.
const void* identityOf(const Details& details) {
  return details.layout ? static_cast<const void*>(details.layout.get()) : details.story.get();
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const StoredText& text) {
  out.message(field, [&] {
    styles::write(out, ofText::story, *text.story);
    if (!text.layout) return;
    for (const text::Frame& frame : text.layout->frames()) styles::write(out, ofText::frame, frame);
  });
}

void read(wire::Reader& in, StoredText& text) {
  std::vector<text::Frame> frames;
  readInside(in, [&](wire::Reader& part) {
    if (part.field() == ofText::story) text.story = styles::readStory(part);
    if (part.field() == ofText::frame) styles::read(part, frames.emplace_back());
  });
  if (!text.story) in.fail();
  if (!in.ok() || frames.empty()) return;
  text.layout = text::Layout::of(text.story, std::move(frames));
}

void TextNumbers::add(const Details& details) {
  if (!identityOf(details)) return;
  const auto next = static_cast<std::uint32_t>(texts_.size());
  if (!numbers_.try_emplace(identityOf(details), next).second) return;
  texts_.push_back({details.layout ? details.layout->story() : details.story, details.layout});
}

std::uint32_t TextNumbers::of(const Details& details) const {
  return numbers_.at(identityOf(details));
}

void write(wire::Writer& out, const Details& details, const TextNumbers& texts) {
  const auto& [name, image, imageBox, transparency, lens, story, layout, frame, recipe, bends,
               style, links, wrap, centre, plane, properties, data, page, layer, unknown] = details;
  if (!name.empty()) out.text(detail::name, name);
  if (image) {
    out.integer(detail::image, out.attachments()->add(image));
    writeRow(out, detail::imageBox,
             std::initializer_list{imageBox.left, imageBox.top, imageBox.right, imageBox.bottom});
  }
  if (transparency) write(out, detail::transparency, *transparency);
  if (lens) write(out, detail::lens, *lens);
  if (story || layout) {
    out.integer(detail::text, texts.of(details));
    if (frame != 0) out.integer(detail::frame, frame);
  }
  if (recipe) write(out, detail::recipe, *recipe);
  if (bends) write(out, detail::bends, *bends);
  if (!style.empty()) out.text(detail::style, style);
  write(out, links);
  if (wrap) {
    writeRow(out, detail::wrap,
             std::initializer_list<std::int64_t>{int(wrap->style), wrap->offset});
  }
  if (centre) {
    writeRow(out, detail::centre, std::initializer_list<std::int64_t>{centre->x, centre->y});
  }
  if (plane) out.matrix(detail::plane, *plane);
  for (const auto& [key, value] : properties) writeProperty(out, key, value);
  if (data) {
    for (const Datum& each : *data) write(out, each);
  }
  if (page) write(out, detail::page, *page);
  if (layer) write(out, detail::layer, *layer);
  out.kept(unknown);
}

void readField(wire::Reader& in, Details& details, const std::vector<StoredText>& texts) {
  switch (in.field()) {
    case detail::name:
      details.name = in.text();
      break;
    case detail::image:
      details.image = std::static_pointer_cast<const raster::Image>(in.attachment());
      break;
    case detail::imageBox:
      details.imageBox = readRect(in);
      break;
    case detail::bends:
      details.bends = readShared<Bends>(in);
      break;
    case detail::transparency:
      details.transparency = readShared<fills::Transparency>(in);
      break;
    case detail::lens:
      details.lens = readShared<fills::Lens>(in);
      break;
    case detail::text: {
      const auto number = in.integer<std::uint32_t>();
      if (number >= texts.size()) return in.fail();
      details.story = texts[number].story;
      details.layout = texts[number].layout;
      break;
    }
    case detail::frame:
      details.frame = in.integer<int>();
      break;
    case detail::recipe:
      details.recipe = readShared<Recipe>(in);
      break;
    case detail::style:
      details.style = in.text();
      break;
    case detail::link:
      details.links.to.push_back(readLink(in));
      break;
    case detail::apart:
      readApart(in, details.links.to);
      break;
    case detail::away:
      readAway(in, details.links.to);
      break;
    case detail::ownOfClone:
      details.links.own = ownOfClone(in.integer<int>());
      break;
    case detail::wrap: {
      const auto [style, offset] = readNumbers<2>(in);
      if (style < 0 || style > int(text::Wrap::boxAboveAndBelow)) return in.fail();
      details.wrap =
          std::make_shared<CTxtRepelInfo>(CTxtRepelInfo{text::Wrap(style), narrowed(in, offset)});
      break;
    }
    case detail::centre: {
      const auto [x, y] = readNumbers<2>(in);
      details.centre = Point{narrowed(in, x), narrowed(in, y)};
      break;
    }
    case detail::plane:
      details.plane = in.matrix();
      break;
    case detail::property:
      readProperty(in, details.properties);
      break;
    case detail::datum: {
      // Drawings hold little of it each.
      ObjectData data = details.data ? *details.data : ObjectData();
      data.push_back(readDatum(in));
      details.data = std::make_shared<const ObjectData>(std::move(data));
      break;
    }
    case detail::page:
      details.page = readShared<PageData>(in);
      break;
    case detail::layer:
      details.layer = readShared<LayerData>(in);
      break;
    default:
      in.keep(details.unknown);
  }
}
}  // namespace document
