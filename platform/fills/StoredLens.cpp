/*
 * Stores transparencies and lenses as numbered wire fields and reads them back. Neither reader
 * clears its target first, so a missing field leaves what the caller's value held. Fields with
 * numbers not known here are kept in unknown and written again after the others, so that they
 * outlast a round of reading and writing.
 */
#include <algorithm>

#include "fills/Stored.h"
#include "fills/StoredParts.h"

namespace fills {

void write(wire::Writer& out, std::uint32_t field, const Transparency& t) {
  out.message(field, [&] {
    if (t.levels) write(out, 1, *t.levels);
    out.real(2, t.start);
    out.real(3, t.end);
    out.integer(4, int(t.mergeMode));
    out.integer(5, int(t.part));
    out.kept(t.unknown);
  });
}

void read(wire::Reader& in, Transparency& t) {
  // Percentages out of range are moved to the nearer end, not refused: 130 becomes 100.
  const auto percent = [](wire::Reader& field) { return std::clamp(field.real(), 0.0, 100.0); };
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1: {
        // A fresh fill, so nothing of earlier levels mixes with it. If reading it fails, the
        // reader tells so, not the pointer.
        auto levels = std::make_shared<Fill>();
        read(field, *levels);
        t.levels = std::move(levels);
        break;
      }
      case 2:
        t.start = percent(field);
        break;
      case 3:
        t.end = percent(field);
        break;
      case 4:
        t.mergeMode = readEnumeration(field, MergeMode::normal, MergeMode::luminosity);
        break;
      case 5:
        t.part = readEnumeration(field, Transparency::Part::all, Transparency::Part::outline);
        break;
      default:
        field.keep(t.unknown);
    }
  });
}

void write(wire::Writer& out, std::uint32_t field, const Lens& lens) {
  out.message(field, [&] {
    out.integer(1, int(lens.kind));
    out.real(2, lens.rate);
    write(out, 3, lens.first);
    write(out, 4, lens.second);
    out.integer(5, int(lens.way));
    if (lens.viewPoint) {
      writeRow(out, 6, std::initializer_list<std::int64_t>{lens.viewPoint->x, lens.viewPoint->y});
    }
    out.integer(7, lens.changesPage);
    if (!lens.firstAgain.isNone()) write(out, 8, lens.firstAgain);
    if (!lens.secondAgain.isNone()) write(out, 9, lens.secondAgain);
    out.kept(lens.unknown);
  });
}

void read(wire::Reader& in, Lens& lens) {
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1:
        lens.kind = readEnumeration(field, LensKind::magnify, LensKind::mapColours);
        break;
      case 2:
        lens.rate = field.real();
        break;
      case 3:
        read(field, lens.first);
        break;
      case 4:
        read(field, lens.second);
        break;
      case 5:
        lens.way = readEnumeration(field, FountainBlend::straight, FountainBlend::stops);
        break;
      case 6: {
        std::vector<std::int64_t> place;
        readRow(field, [&](std::int64_t number) {
          // A number too large for 32 bits changes in the cast and fails, as 2147483648 would.
          // Numbers after the second are checked too, then dropped: 120, -40, 7 gives 120, -40.
          if (number != std::int32_t(number)) field.fail();
          if (place.size() < 2) place.push_back(number);
        });
        // One number alone makes no point and fails, whereas a lens without this field leaves
        // viewPoint alone.
        if (place.size() < 2) return field.fail();
        lens.viewPoint = Point{std::int32_t(place[0]), std::int32_t(place[1])};
        break;
      }
      case 7:
        lens.changesPage = field.integer() != 0;
        break;
      case 8:
        read(field, lens.firstAgain);
        break;
      case 9:
        read(field, lens.secondAgain);
        break;
      default:
        field.keep(lens.unknown);
    }
  });
}

}  // namespace fills
