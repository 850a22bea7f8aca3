#include "filters/foreign/pdf/Links.h"

#include "filters/foreign/pdf/Content.h"

namespace foreign::pdf {

void PageLinks::addFrom(const PageLinks& page, const PrintSheet::Place& place) {
  const auto add = [&place](const Rooms& rooms, Rooms& to) {
    for (const auto& [room, text] : rooms) {
      const Rect seen = place.toSheet.mapBox(room).intersected(place.window);
      if (!seen.isEmpty()) to.emplace_back(seen, text);
    }
  };
  add(page.links, links);
  if (!place.isBeside) add(page.places, places);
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
      all += "]/Dest" + Object::newString(place).unparse() + ">>";
    } else {
      all += "]/A<</S/URI/URI" + Object::newString(address).unparse() + ">>>>";
    }
  }
  return all.empty() ? all : "/Annots[" + all + ']';
}

void Links::addPlaces(const PageLinks& of, Object page, const Matrix& toPaper) {
  for (const auto& [room, name] : of.places) {
    const RealPoint corner = toPaper.map(RealPoint{double(room.left), double(room.top)});
    Object place =
        File::parsed("[/XYZ " + numberText(corner.x) + ' ' + numberText(corner.y) + " null]");
    place.insertItem(0, page);
    places_.emplace(name, place);
  }
}

void Links::finish(File& file) const {
  Object names = Object::newArray();
  // In order, as readers look them up.
  for (const std::string& name : wanted_) {
    const auto place = places_.find(name);
    if (place == places_.end()) continue;
    names.appendItem(Object::newString(name));
    names.appendItem(place->second);
  }
  if (names.getArrayNItems() == 0) return;
  Object tree = File::parsed("<</Dests<<>>>>");
  tree.getKey("/Dests").replaceKey("/Names", names);
  file.structure().getRoot().replaceKey("/Names", tree);
}

}  // namespace foreign::pdf
