#include "document/StoredValues.h"

#include <span>

#include "colour/Profile.h"
#include "document/Bends.h"
#include "document/DataFields.h"
#include "document/Recipe.h"
#include "document/TextShapes.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "styles/ColourStyles.h"
#include "styles/StoredStory.h"
#include "styles/WStyleList.h"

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
};
}
namespace ofPage {
enum : std::uint32_t { width = 1, height, paperType, hasOwnSize, background };
}
namespace ofBackground {
enum : std::uint32_t { kind = 1, colour, image, file, width, height };
}
namespace ofLayer {
enum : std::uint32_t { onMasterPage = 1, colour, overridesColours };
}
namespace ofDocument {
enum : std::uint32_t {
  activePage = 1,
  activeLayer,
  newPage,
  styles,
  colourStyles,
  profile,
  editsOneLayer,
  drawingProfile = 12,
  dataField,
  frames,
  frameNote,
};
}
namespace ofNote {
enum : std::uint32_t { frame = 1, label, actions };
}
namespace ofProfile {
enum : std::uint32_t { name = 1, xAxis, yAxis, zAxis, xScale, yScale, zScale };
}
namespace ofText {
enum : std::uint32_t { story = 1, frame };
}
namespace ofField {
enum : std::uint32_t {
  name = 1,
  format,
  defaultValue,
  constraint,
  target,
  type,
  switches,
  width,
};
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
        value = part.text();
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

/// Its bits, in the order in which the file has them.
constexpr bool DataField::*fieldSwitches[] = {&DataField::isUsual, &DataField::isForAll,
                                              &DataField::sumsMembers, &DataField::hasTotal,
                                              &DataField::isIndented};

void write(wire::Writer& out, const DataField& field) {
  out.message(ofDocument::dataField, [&] {
    out.text(ofField::name, field.name);
    if (!field.format.empty()) out.text(ofField::format, field.format);
    if (!field.defaultValue.empty()) out.text(ofField::defaultValue, field.defaultValue);
    if (!field.constraint.empty()) out.text(ofField::constraint, field.constraint);
    if (!field.target.empty()) out.text(ofField::target, field.target);
    if (field.type != 0) out.integer(ofField::type, field.type);
    int switches = 0;
    for (std::size_t i = 0; i < std::size(fieldSwitches); ++i) {
      if (field.*fieldSwitches[i]) switches |= 1 << i;
    }
    out.integer(ofField::switches, switches);
    if (field.width != 0) out.integer(ofField::width, field.width);
  });
}

DataField readDataField(wire::Reader& in) {
  DataField field;
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofField::name:
        field.name = part.text();
        break;
      case ofField::format:
        field.format = part.text();
        break;
      case ofField::defaultValue:
        field.defaultValue = part.text();
        break;
      case ofField::constraint:
        field.constraint = part.text();
        break;
      case ofField::target:
        field.target = part.text();
        break;
      case ofField::type:
        field.type = part.integer<int>();
        break;
      case ofField::switches: {
        const int switches = part.integer<int>();
        for (std::size_t i = 0; i < std::size(fieldSwitches); ++i) {
          field.*fieldSwitches[i] = (switches & 1 << i) != 0;
        }
        break;
      }
      case ofField::width:
        field.width = std::clamp(part.integer<int>(), 0, 255);
        break;
    }
  });
  return field;
}

void writeProfile(wire::Writer& out, const CDrawingProfile& profile) {
  out.message(ofDocument::drawingProfile, [&] {
    out.text(ofProfile::name, profile.name);
    out.integer(ofProfile::xAxis, profile.xAxis);
    out.integer(ofProfile::yAxis, profile.yAxis);
    out.integer(ofProfile::zAxis, profile.zAxis);
    out.real(ofProfile::xScale, profile.xScale);
    out.real(ofProfile::yScale, profile.yScale);
    out.real(ofProfile::zScale, profile.zScale);
  });
}

void readProfile(wire::Reader& in, CDrawingProfile& profile) {
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofProfile::name:
        profile.name = part.text();
        break;
      case ofProfile::xAxis:
        profile.xAxis = part.integer<Angle>();
        break;
      case ofProfile::yAxis:
        profile.yAxis = part.integer<Angle>();
        break;
      case ofProfile::zAxis:
        profile.zAxis = part.integer<Angle>();
        break;
      case ofProfile::xScale:
        profile.xScale = part.real();
        break;
      case ofProfile::yScale:
        profile.yScale = part.real();
        break;
      case ofProfile::zScale:
        profile.zScale = part.real();
        break;
    }
  });
  if (!profile.isValid()) in.fail();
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
  for (const auto& [role, node, point] : to) {
    writeRow(out, detail::link,
             std::initializer_list<std::int64_t>{int(role), std::int64_t(node), point});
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

OwnOfClone ownOfClone(int flags) {
  return {(flags & 1) != 0, (flags & 2) != 0, (flags & 4) != 0, (flags & 8) != 0,
          (flags & 16) != 0};
}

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
        background.file = part.text();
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
               style, links, wrap, centre, properties, data, page, layer, unknown] = details;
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

namespace {

void writeNote(wire::Writer& out, int frame, const FrameNote& note) {
  out.message(ofDocument::frameNote, [&] {
    out.integer(ofNote::frame, frame);
    if (!note.label.empty()) out.text(ofNote::label, note.label);
    if (!note.actions.empty()) out.text(ofNote::actions, note.actions);
  });
}

void readNote(wire::Reader& in, DocumentData& data) {
  int frame = 0;
  FrameNote note;
  readInside(in, [&](wire::Reader& part) {
    if (part.field() == ofNote::frame) frame = int(part.integerBetween(1, mostFrames));
    if (part.field() == ofNote::label) note.label = part.text();
    if (part.field() == ofNote::actions) note.actions = part.bytes();
  });
  if (frame == 0 || note.isEmpty()) return;
  FrameNotes notes = data.frameNotes ? *data.frameNotes : FrameNotes();
  notes[frame] = std::move(note);
  data.frameNotes = std::make_shared<const FrameNotes>(std::move(notes));
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const DocumentData& data) {
  // A drawing opens with no container being edited, and its first frame in sight.
  const auto& [activePage, activeLayer, editsAllLayers, openContainers, newPage, styles,
               colourStyles, dataFields, profile, drawingProfile, shownFrames, frames, frameNotes,
               timeLineEnds, widestWrap, unknown] = data;
  out.message(field, [&] {
    out.integer(ofDocument::activePage, static_cast<std::int64_t>(activePage));
    out.integer(ofDocument::activeLayer, static_cast<std::int64_t>(activeLayer));
    if (!editsAllLayers) out.integer(ofDocument::editsOneLayer, 1);
    write(out, ofDocument::newPage, newPage);
    out.text(ofDocument::styles, toBytes(*styles));
    out.text(ofDocument::colourStyles, toBytes(*colourStyles));
    if (profile) {
      out.text(ofDocument::profile, textOf(std::as_bytes(std::span(profile->bytes()))));
    }
    if (drawingProfile != CDrawingProfile()) writeProfile(out, drawingProfile);
    for (const DataField& each : *dataFields) write(out, each);
    if (frames > 1) out.integer(ofDocument::frames, frames);
    if (frameNotes) {
      for (const auto& [frame, note] : *frameNotes) writeNote(out, frame, note);
    }
    out.kept(unknown);
  });
}

void read(wire::Reader& in, DocumentData& data) {
  const auto take = [&](auto& place, auto read) {
    using Value = std::remove_cvref_t<decltype(*read)>;
    if (!read) return in.fail();
    place = std::make_shared<const Value>(*std::move(read));
  };
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case ofDocument::activePage:
        data.activePage = part.integer<std::uint64_t>();
        break;
      case ofDocument::activeLayer:
        data.activeLayer = part.integer<std::uint64_t>();
        break;
      case ofDocument::editsOneLayer:
        data.editsAllLayers = part.integer() == 0;
        break;
      case ofDocument::newPage:
        read(part, data.newPage);
        break;
      case ofDocument::styles:
        take(data.styles, styleListFrom(part.bytes()));
        break;
      case ofDocument::colourStyles:
        take(data.colourStyles, styles::colourStylesFrom(part.bytes()));
        break;
      case ofDocument::drawingProfile:
        readProfile(part, data.drawingProfile);
        break;
      case ofDocument::dataField: {
        DataFields fields = data.dataFields ? *data.dataFields : DataFields();
        fields.push_back(readDataField(part));
        data.dataFields = std::make_shared<const DataFields>(std::move(fields));
        break;
      }
      case ofDocument::frames:
        data.frames = int(part.integerBetween(1, mostFrames));
        break;
      case ofDocument::frameNote:
        readNote(part, data);
        break;
      case ofDocument::profile: {
        const std::string_view stored = part.bytes();
        const auto profile = colour::Profile::read({stored.begin(), stored.end()});
        if (!profile) return part.fail();
        data.profile = *profile;
        break;
      }
      default:
        part.keep(data.unknown);
    }
  });
}

void write(wire::Writer& out, std::uint32_t field, const PreferenceSet& preferences) {
  PreferenceTexts stored;
  (void)preferences.write(stored);
  out.message(field, [&] {
    for (const auto& [name, text] : stored.texts) {
      out.text(1, name);
      out.text(2, text);
    }
  });
}

void read(wire::Reader& in, PreferenceSet& preferences) {
  PreferenceTexts stored;
  std::string name;
  readInside(in, [&](wire::Reader& part) {
    if (part.field() == 1) name = part.text();
    if (part.field() == 2) stored.writeRaw(name, part.text());
  });
  preferences.read(stored);
}

}  // namespace document
