/*
 * Carries the links of document pages over to PDF in two halves that meet by name. Rooms are
 * clipped to what a sheet shows and then written as annotations; a link to "#name" notes the name
 * in wanted_, while addPlaces notes in places_ where names lie. A link may come before its place,
 * so finish joins the two and has to run after the last page.
 */
#include "filters/foreign/pdf/Links.h"

#include "filters/foreign/pdf/Content.h"

namespace foreign::pdf {

namespace {

/// Such addresses know nothing but ASCII; readers take each byte beyond for a letter of its own.
std::string plainAddress(const std::string& address) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string plain;
  for (const unsigned char byte : address) {
    // A space (0x20) becomes %20 and the byte 0xC3 becomes %C3. A percent sign stays, so that
    // escapes already in the address aren't escaped twice.
    if (byte > ' ' && byte < 0x7F)
      plain += char(byte);
    else
      plain += {'%', digits[byte >> 4], digits[byte & 15]};
  }
  return plain;
}

}  // namespace

void PageLinks::addFrom(const PageLinks& page, const PrintSheet::Place& place) {
  const auto add = [&place](const Rooms& rooms, Rooms& to) {
    for (const auto& [room, text] : rooms) {
      const Rect seen = place.toSheet.mapBox(room).intersected(place.window);
      if (!seen.isEmpty()) to.emplace_back(seen, text);
    }
  };
  add(page.links, links);
  add(page.places, places);
}

std::string Links::annotations(const PageLinks& page, const Matrix& toPaper) {
  std::string all;
  for (const auto& [room, address] : page.links) {
    const RealPoint from = toPaper.map(RealPoint{double(room.left), double(room.bottom)});
    const RealPoint to = toPaper.map(RealPoint{double(room.right), double(room.top)});
    all += "<</Type/Annot/Subtype/Link/Border[0 0 0]/Rect[";
    for (const double number : {from.x, from.y, to.x, to.y}) all += numberText(number) + ' ';
    if (address.starts_with('#')) {
      const std::string& place = *wanted_.insert(address.substr(1)).first;
      all += "]/Dest" + stringText(place) + ">>";
    } else {
      all += "]/A<</S/URI/URI" + stringText(plainAddress(address)) + ">>>>";
    }
  }
  return all.empty() ? all : "/Annots[" + all + ']';
}

void Links::addPlaces(const PageLinks& of, Reference page, const Matrix& toPaper) {
  for (const auto& [room, name] : of.places) {
    const RealPoint corner = toPaper.map(RealPoint{double(room.left), double(room.top)});
    // Of places with the same name the first one added stays, since emplace leaves an existing
    // entry alone.
    places_.emplace(name, '[' + page.text() + "/XYZ " + numberText(corner.x) + ' ' +
                              numberText(corner.y) + " null]");
  }
}

void Links::finish(File& file) const {
  std::string names;
  // In order, as readers look them up.
  for (const std::string& name : wanted_) {
    const auto place = places_.find(name);
    // A name that no page has as a place gets no entry.
    if (place != places_.end()) names += stringText(name) + place->second;
  }
  if (!names.empty()) file.add(file.root(), "/Names<</Dests<</Names[" + names + "]>>>>");
}

}  // namespace foreign::pdf
