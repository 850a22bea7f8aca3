#include "document/Paper.h"

#include "document/DocumentData.h"
#include "document/PageData.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

namespace {

/// A drawing that is just being made has no page yet.
Rect areaOf(const Version& version, const Node* page) {
  const bool isKnown = page && page->details && page->details->page;
  return (isKnown ? *page->details->page : version.data().newPage).area();
}

Point zeroOn(const Rect& paper, const WPrefsDoc& preferences) {
  const Point way = preferences.GetDrawingOrigin();
  return {paper.left + way.x, paper.bottom + way.y};
}

}  // namespace

Rect paperOf(const Version& version, const Node& object) {
  const Node* const page = version.pageOf(object);
  return areaOf(version,
                page && !page->flags.master ? page : version.find(version.data().activePage));
}

Point zeroOf(const Version& version, const Node& page) {
  return zeroOn(areaOf(version, &page), version.preferences());
}

Point zeroOf(const Version& version) {
  return zeroOn(areaOf(version, version.find(version.data().activePage)), version.preferences());
}

void setZero(WPrefsDoc& preferences, const Version& version, Point place) {
  const Rect paper = areaOf(version, version.find(version.data().activePage));
  preferences.SetDrawingOrigin({place.x - paper.left, place.y - paper.bottom});
}

}  // namespace document
