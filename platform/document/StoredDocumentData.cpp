// What the document itself holds, beside its nodes.
#include "colour/Profile.h"
#include "document/DataFields.h"
#include "document/StoredPages.h"
#include "document/StoredValues.h"
#include "fills/StoredParts.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace document {

using fills::readInside;

// Numbers of the fields. One that was ever written keeps its meaning for good.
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

namespace {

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
               colourStyles, dataFields, profile, drawingProfile, shownFrames, pageOfFrame, frames,
               frameNotes, timeLineEnds, widestWrap, keepsLines, unknown] = data;
  out.message(field, [&] {
    out.integer(ofDocument::activePage, static_cast<std::int64_t>(activePage));
    out.integer(ofDocument::activeLayer, static_cast<std::int64_t>(activeLayer));
    if (!editsAllLayers) out.integer(ofDocument::editsOneLayer, 1);
    write(out, ofDocument::newPage, newPage);
    out.text(ofDocument::styles, toBytes(*styles));
    out.text(ofDocument::colourStyles, toBytes(*colourStyles));
    if (profile) {
      const std::vector<std::uint8_t>& bytes = profile->bytes();
      out.text(ofDocument::profile, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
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
