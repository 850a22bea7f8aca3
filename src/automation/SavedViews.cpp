/*
 * Lets macros list, add, change, go to and delete the named views of a drawing. A view object
 * keeps only the name and looks it up in a fresh list from CViewMgr on every call, so it still
 * finds its view after others were added or removed before it. Edits go through change(), which
 * works on a copy and then puts it in place of the old entry. Renaming also has to update the name
 * kept here, or the object would lose its view.
 */
#include "module/automation/SavedViews.h"

#include "base/Text.h"
#include "module/automation/coVGPeer.h"
#include "module/display/CViewMgr.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/texts/macros.h"

using document::SavedView;

// The document has to be checked first, as the list is read from it.
void coVGView::checkAlive() const {
  DocumentBound::checkAlive();
  if (place() >= CViewMgr(document()).views().size()) failAsGone();
}
// Gives the size of the list when the name is missing, which checkAlive relies on. Others use the
// result as an index, so they need a living view. Case counts here.
std::size_t coVGView::place() const {
  const CViewMgr::Views views = CViewMgr(document()).views();
  return std::size_t(std::ranges::find(views, name_, &SavedView::name) - views.begin());
}
SavedView coVGView::view() const {
  return CViewMgr(document()).views()[place()];
}
// If the function throws, the list is still untouched, since it only got a copy.
void coVGView::change(const std::function<void(SavedView&)>& change) {
  const SavedView old = view();
  SavedView changed = old;
  change(changed);
  // The list may hold others besides, whose pages are deleted.
  CViewMgr(document()).change([&](CViewMgr::Views& views) {
    // Searched by value because place() counts in the shorter list: if a view with a deleted page
    // comes first, place 0 there is place 1 here. If the old entry is not found, nothing changes.
    const auto found = std::ranges::find(views, old);
    if (found != views.end()) *found = changed;
  });
}

ComPtr<coVGPeer> coVGView::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGViews> coVGView::parent() const {
  return makeCom<coVGViews>(drawing());
}
void coVGView::setName(const std::string& name) {
  if (!CViewMgr(document()).RenameView(place(), name))
    com::fail(E_INVALIDARG, texts::automationExists, {name});
  // Only after the manager has agreed, so a refused name leaves the object bound to its view.
  name_ = name;
}
com::X coVGView::originX() const {
  return rounded(view().area.centre()).x;
}
// Moves both sides by the same way and so keeps the width: an area from 100 to 300 set to 250
// becomes 150 to 350.
void coVGView::setOriginX(com::X x) {
  change([x](SavedView& view) {
    const std::int32_t way = x - rounded(view.area.centre()).x;
    view.area.left += way, view.area.right += way;
  });
}
com::Y coVGView::originY() const {
  return rounded(view().area.centre()).y;
}
void coVGView::setOriginY(com::Y y) {
  change([y](SavedView& view) {
    const std::int32_t way = y - rounded(view.area.centre()).y;
    view.area.bottom += way, view.area.top += way;
  });
}
ComPtr<coVGPage> coVGView::page() const {
  return boundTo<coVGPage>(drawing(), document().handle(view().page));
}
// Pages of other drawings are refused because only the page's id is stored, and it is looked up in
// this drawing. Setting a page also turns on UsePage.
void coVGView::setPage(ComPtr<coVGPage> page) {
  if (!page || page->drawing() != drawing()) com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  change([&](SavedView& view) {
    view.page = page->node().GetStaticID();
    view.restoresPage = true;
  });
}
double coVGView::zoom() const {
  return view().percent;
}
/// The middle of the area stays where it is.
void coVGView::setZoom(double percent) {
  // Written with a negation so that NaN is refused too.
  if (!(percent >= 1)) com::fail(E_INVALIDARG, texts::automationNotPositive, {"Zoom"});
  change([percent](SavedView& view) {
    // Gives half the new size: 400 wide at 100 percent and set to 200 makes 0.25, so 100 to each
    // side of the middle. The lower bound of 1 keeps a stored 0 from shrinking the area to
    // nothing.
    const double factor = std::max(view.percent, 1.0) / percent / 2;
    const Point middle = rounded(view.area.centre());
    const double width = double(view.area.width()) * factor;
    const double height = double(view.area.height()) * factor;
    // Has to come before the casts, since converting a double that does not fit an int32 is
    // undefined.
    if (std::max(width, height) > INT32_MAX / 4) throw com::Error(DISP_E_OVERFLOW);
    view.area = Rect::between({middle.x - std::int32_t(width), middle.y - std::int32_t(height)},
                              {middle.x + std::int32_t(width), middle.y + std::int32_t(height)});
    view.percent = percent;
    view.restoresArea = true;
  });
}
void coVGView::activate() {
  documentObject(document())->activate();
  CViewMgr(document()).GoToView(view());
}
// Afterwards the name is no longer found, so checkAlive fails for this object.
void coVGView::remove() {
  CViewMgr(document()).DeleteBookMarkSet({place()});
}

const com::Class& coVGView::type() {
  using V = coVGView;
  using S = SavedView;
  using com::method;
  using com::property;
  static const com::Class type(
      "View", {
                  property("Application", &V::application, "", com::unchecked),
                  property("Parent", &V::parent),
                  property("Name", &V::name, &V::setName, "", com::isDefault),
                  property("OriginX", &V::originX, &V::setOriginX),
                  property("OriginY", &V::originY, &V::setOriginY),
                  property("UsePage", &V::flag<&S::restoresPage>, &V::setFlag<&S::restoresPage>),
                  property("Page", &V::page, &V::setPage),
                  property("UseZoom", &V::flag<&S::restoresArea>, &V::setFlag<&S::restoresArea>),
                  property("Zoom", &V::zoom, &V::setZoom),
                  method("Activate", &V::activate),
                  method("Delete", &V::remove),
              });
  return type;
}

ComPtr<coVGPeer> coVGViews::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGDocument> coVGViews::parent() const {
  return documentObject(document());
}
int coVGViews::count() const {
  return int(CViewMgr(document()).views().size());
}
ComPtr<coVGView> coVGViews::bound(std::size_t place) const {
  return makeCom<coVGView>(drawing(), CViewMgr(document()).views()[place].name);
}
// Anything but text counts as a number starting at 1, so 1 gives place 0. Text is taken as a name,
// even "2", and case does not matter.
ComPtr<coVGView> coVGViews::item(const VARIANT& index) const {
  if (index.type() != VT_BSTR) {
    needWithin("Index", index.toInteger(), 1, count());
    return bound(std::size_t(index.toInteger()) - 1);
  }
  const std::string name = index.toText();
  const CViewMgr::Views views = CViewMgr(document()).views();
  const auto found = std::ranges::find_if(
      views, [&](const SavedView& view) { return equalsIgnoringCase(view.name, name); });
  if (found == views.end()) com::fail(E_INVALIDARG, texts::automationNoView, {name});
  // Takes the stored spelling, not the macro's: place() compares exactly, and a view "Front" asked
  // for as "front" would otherwise seem gone at once.
  return makeCom<coVGView>(drawing(), found->name);
}
ComPtr<com::Items> coVGViews::each() const {
  return com::itemsOf(CViewMgr(document()).views(), [&](const SavedView& view) {
    return makeCom<coVGView>(drawing(), view.name);
  });
}
// The drawing is activated first, so adding a view to one in the background brings it forward.
ComPtr<coVGView> coVGViews::add(const std::string& name) {
  documentObject(document())->activate();
  const auto place = CViewMgr(document()).AddNamedView(name);
  if (!place) throw com::Error(E_FAIL);
  return bound(*place);
}

const com::Class& coVGViews::type() {
  using V = coVGViews;
  using com::property;
  static const com::Class type("Views",
                               {
                                   property("Application", &V::application, "", com::unchecked),
                                   property("Parent", &V::parent),
                                   property("Item", &V::item, "Index", com::isDefault),
                                   property("_NewEnum", &V::each),
                                   property("Count", &V::count),
                                   com::method("AddActiveView", &V::add, "Name"),
                               });
  return type;
}
