/*
 * Reads and changes the web link, target frame and bookmark of an object, for macros. Getters read
 * the bound node, while setters act on the subject through logged or web operations. The second
 * half offers address, bookmark and region directly on a shape, by making a short-lived link
 * object for each access; address and region are then set on every object of the shape's subject,
 * the bookmark on its target alone.
 */
#include "module/automation/special/coVGURL.h"

#include "document/operations/WebObjects.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"
#include "module/web/LinkProperties.h"

// The test accepts every node, since an object without a link must still be reachable in order to
// be given one.
coVGURL::coVGURL(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node&) { return true; }) {}

std::string coVGURL::address() const {
  return document::webAddressOf(data()).address;
}
void coVGURL::setAddress(const std::string& address) {
  // Starts from the present values, so that changing the address keeps the region.
  URLINFO url = document::webAddressOf(data());
  url.address = address;
  need(web::applyAddress(subject(), url));
}
std::string coVGURL::targetFrame() const {
  return document::targetFrameOf(data()).frame;
}
void coVGURL::setTargetFrame(const std::string& frame) {
  need(web::applyTargetFrame(subject(), {.frame = frame}));
}
std::string coVGURL::comment() const {
  return document::targetFrameOf(data()).comment;
}
void coVGURL::setComment(const std::string& comment) {
  need(web::applyTargetFrame(subject(), {.comment = comment}));
}
std::string coVGURL::bookmark() const {
  return document::bookmarkOf(data());
}
void coVGURL::setBookmark(const std::string& name) {
  need(LogAnchorNameUpdate(subject(), name));
}
kvtURLRegion coVGURL::region() const {
  return kvtURLRegion(document::webAddressOf(data()).region);
}
void coVGURL::setRegion(kvtURLRegion region) {
  // A macro can pass any number for the enumeration, so it is checked before the cast below: 2
  // passes, 3 does not.
  needWithin("Region", int(region), 0, 2);
  // As with the address, the whole record is read first, so only the region differs when it is
  // written back.
  URLINFO url = document::webAddressOf(data());
  url.region = URLINFO::Region(region);
  need(LogUrlUpdate(subject(), Each<URLINFO>::alike(url)));
}

const com::Class& coVGURL::type() {
  using U = coVGURL;
  using com::property;
  static const com::Class type(
      "URL", {property("Application", &U::application, "", com::unchecked),
              property("Parent", &U::shape), property("Address", &U::address, &U::setAddress),
              property("TargetFrame", &U::targetFrame, &U::setTargetFrame),
              property("AltComment", &U::comment, &U::setComment),
              property("Bookmark", &U::bookmark, &U::setBookmark),
              property("Region", &U::region, &U::setRegion)});
  return type;
}

// The same as members of the shape itself.

namespace {

// Bound to the shape's target, so the getters below tell of that one object even where the setters
// change several.
ComPtr<coVGURL> linkOf(const coVGShape& shape) {
  return makeCom<coVGURL>(shape.drawing(), shape.target());
}

}  // namespace

std::string coVGShape::linkAddress() const {
  return linkOf(*this)->address();
}
// Each object gets a link of its own, so a change of address keeps that object's own region
// instead of copying one from its neighbour. The changes run inside together, and with no objects
// nothing is begun at all.
void coVGShape::changeLinks(const std::function<void(coVGURL&)>& change) {
  if (hasNothing()) return;
  together([&] {
    for (const WNodeHandle& object : subject()) change(*makeCom<coVGURL>(drawing(), object));
  });
}
void coVGShape::setLinkAddress(const std::string& address) {
  changeLinks([&](coVGURL& link) { link.setAddress(address); });
}
std::string coVGShape::linkBookmark() const {
  return linkOf(*this)->bookmark();
}
/// No two objects can have the same.
void coVGShape::setLinkBookmark(const std::string& name) {
  linkOf(*this)->setBookmark(name);
}
kvtURLRegion coVGShape::linkRegion() const {
  return linkOf(*this)->region();
}
void coVGShape::setLinkRegion(kvtURLRegion region) {
  changeLinks([&](coVGURL& link) { link.setRegion(region); });
}

// Only rows, not a class of their own, so that they can be joined to the other members of a shape.
std::vector<com::Row> coVGShape::linkRows() {
  using S = coVGShape;
  using com::property;
  return {property("URLAddress", &S::linkAddress, &S::setLinkAddress),
          property("URLBookmark", &S::linkBookmark, &S::setLinkBookmark),
          property("URLRegion", &S::linkRegion, &S::setLinkRegion)};
}
