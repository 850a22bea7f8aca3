/*
 * Keeps an ordered list of objects of one drawing for macros, without duplicates, and builds other
 * ranges from it. members_ holds the ids in order and known_ the same ids for quick lookup, so
 * whatever changes one must change the other. Ids become node handles only when they are used,
 * which is why a member may meanwhile have gone from the drawing. An empty range takes on the
 * drawing of what is added first; after that, shapes of another drawing are refused.
 */
#include "module/automation/coVGShapeRange.h"

#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::NodeId;

coVGShapeRange::coVGShapeRange(std::shared_ptr<BoundDrawing> drawing, std::vector<NodeId> members,
                               bool isSelection)
    : ShapeMembers(type(), nullptr) {
  // Without a drawing the range stays unbound and empty until the first add() binds it.
  if (!drawing) return;
  bindTo(drawing);
  add(drawing, members);
  // Has to come after add(), which clears the flag.
  isSelection_ = isSelection;
}

// Takes the ids as they are now; a later change of the selection does not alter the range.
ComPtr<coVGShapeRange> selectedShapes(const std::shared_ptr<BoundDrawing>& drawing) {
  return makeCom<coVGShapeRange>(drawing, drawing->document->selection().ids(), true);
}

ComPtr<coVGShapeRange> listedShapes(const std::shared_ptr<BoundDrawing>& drawing,
                                    const com::Rest& list) {
  auto shapes = makeCom<coVGShapeRange>(drawing);
  const document::Version& version = drawing->document->version();
  const auto add = [&](const ShapeSearch& search) {
    shapes->addRange(
        makeCom<coVGShapeRange>(drawing, search.among(version, {version.data().activePage})));
  };
  for (const VARIANT& item : flattened(list)) {
    // Text is searched as a name and a number as a static id, both on the active page, and empty
    // text and 0 are skipped. So "Logo", 12, 0 adds the shapes named Logo and the one with id 12.
    // In item(), by contrast, a number is a place in the list.
    if (item.type() == VT_BSTR) {
      if (const std::string name = item.toText(); !name.empty()) add({.name = name});
    } else if (!item.isObject()) {
      // Each class has one type object, so comparing addresses is enough to tell a range from a
      // shape.
      if (const int number = int(item.toInteger()); number != 0) add({.staticId = number});
    } else if (item.object() && &item.object()->GetTypeInfo() == &coVGShapeRange::type()) {
      shapes->addRange(com::Crossing<ComPtr<coVGShapeRange>>::from(*shapes, item));
    } else {
      shapes->add(com::Crossing<ComPtr<coVGShape>>::from(*shapes, item));
    }
  }
  return shapes;
}

// Members that are gone are left out, so the result can be shorter than members_ and its places
// need not match those of item().
document::Nodes coVGShapeRange::subject() const {
  document::Nodes objects;
  objects.reserve(members_.size());
  for (const NodeId member : members_) {
    const WNodeHandle object = document().handle(member);
    if (object) objects.push_back(object);
  }
  return objects;
}

// A member without extent keeps its size by the factor 1, where a single shape would fail.
double coVGShapeRange::factorOf(std::int64_t wanted, std::int64_t present) const {
  return present == 0 ? 1 : double(wanted) / double(present);
}

ComPtr<coVGPeer> coVGShapeRange::application() const {
  return coVGPeer::instance();
}

// ---- The list

ComPtr<coVGShape> coVGShapeRange::item(const VARIANT& index) const {
  // The first member of that name in the order of the range; null when there is none.
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    for (const WNodeHandle& object : subject())
      if (object.GetName() == name) return coVGShape::reached(drawing(), object, wayToEach());
    return nullptr;
  }
  const std::int64_t place = index.toInteger();
  // Places count from 1. One outside the range gives null, but a place whose object is gone fails.
  if (place < 1 || place > count()) return nullptr;
  const WNodeHandle object = document().handle(members_[std::size_t(place - 1)]);
  if (!object) failAsGone();
  return coVGShape::reached(drawing(), object, wayToEach());
}
ComPtr<com::Items> coVGShapeRange::each() const {
  const document::Nodes objects = subject();
  return com::itemsOf(objects, [&](const WNodeHandle& object) {
    return coVGShape::reached(drawing(), object, wayToEach());
  });
}

void coVGShapeRange::add(const std::shared_ptr<BoundDrawing>& drawing,
                         const std::vector<NodeId>& shapes) {
  // Only the list decides, so a range that has been emptied can move on to another drawing. The
  // refusal comes before anything is changed.
  if (members_.empty()) {
    bindTo(drawing);
  } else if (drawing != this->drawing()) {
    com::fail(E_FAIL, texts::automationOtherDrawing);
  }
  isSelection_ = false;
  // insert() tells whether the id is new, and the first place of an id counts: 5, 7 with 7, 9, 9
  // added becomes 5, 7, 9.
  for (const NodeId shape : shapes)
    if (known_.insert(shape).second) members_.push_back(shape);
}
void coVGShapeRange::add(ComPtr<coVGShape> shape) {
  if (!shape) throw com::Error(E_INVALIDARG);
  // The node that stands for the selection is never listed itself; the ids of the selected objects
  // are added instead.
  if (!shape->isSelection()) return add(shape->drawing(), {shape->node().GetStaticID()});
  add(shape->drawing(), shape->document().selection().ids());
}
void coVGShapeRange::addRange(ComPtr<coVGShapeRange> other) {
  if (!other) throw com::Error(E_POINTER);
  // An empty range may have no drawing, which add() would bind to or refuse. Adding a range to
  // itself would bring nothing new, yet clear isSelection_.
  if (other->count() > 0 && other.get() != this) add(other->drawing(), other->members_);
}

void coVGShapeRange::remove(int index) {
  if (index < 1 || index > count()) throw com::Error(E_FAIL);
  const auto member = members_.begin() + index - 1;
  // The id leaves known_ first, because erasing from members_ makes the iterator invalid.
  known_.erase(*member);
  members_.erase(member);
}
void coVGShapeRange::removeRange(ComPtr<coVGShapeRange> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  if (other.get() == this) return removeAll();
  // Ids mean something only within their drawing; the same number in another one is a different
  // object.
  if (other->drawing() != drawing()) return;
  // The test also erases the id from known_, so both are brought in step in one pass. This relies
  // on each member being tested once.
  std::erase_if(members_, [&](NodeId member) {
    return other->known_.contains(member) && known_.erase(member) > 0;
  });
}
void coVGShapeRange::removeAll() {
  members_.clear();
  known_.clear();
}
// Replaces the members but keeps the drawing. Duplicates are not looked for, so each shape must be
// given once.
void coVGShapeRange::take(const document::Nodes& shapes) {
  removeAll();
  for (const WNodeHandle& shape : shapes) {
    members_.push_back(shape.GetStaticID());
    known_.insert(shape.GetStaticID());
  }
}
void coVGShapeRange::deleteItem(int index) {
  if (index < 1 || index > count()) throw com::Error(E_FAIL);
  const WNodeHandle object = document().handle(members_[std::size_t(index - 1)]);
  if (!object) failAsGone();
  // Deletes the object from the drawing, unlike remove(), which only takes it off the list. The id
  // goes last, so it stays listed if the deletion throws.
  boundTo<coVGShape>(drawing(), object)->remove();
  remove(index);
}
// Counted from 1, and 0 when the shape is not in the range. known_ is asked first, so the search
// that follows is sure to find it.
int coVGShapeRange::indexOf(ComPtr<coVGShape> shape) const {
  if (!shape) throw com::Error(E_INVALIDARG);
  if (shape->drawing() != drawing() || !known_.contains(shape->node().GetStaticID())) return 0;
  return int(std::ranges::find(members_, shape->node().GetStaticID()) - members_.begin()) + 1;
}

// ---- Other ranges made of it

std::vector<NodeId> coVGShapeRange::named(const com::Rest& list) const {
  // A name brings in every member that bears it, not just the first as in item(). The result may
  // hold an id twice; the range built from it drops the second.
  std::vector<NodeId> named;
  for (const VARIANT& index : flattened(list)) {
    if (index.type() == VT_BSTR) {
      const std::string name = index.toText();
      for (const WNodeHandle& object : subject())
        if (object.GetName() == name) named.push_back(object.GetStaticID());
    } else if (const auto place = placeIn(members_.size(), index)) {
      named.push_back(members_[*place]);
    }
  }
  return named;
}
ComPtr<coVGShapeRange> coVGShapeRange::range(const com::Rest& list) const {
  return makeCom<coVGShapeRange>(drawing(), named(list));
}
ComPtr<coVGShapeRange> coVGShapeRange::all() const {
  return makeCom<coVGShapeRange>(drawing(), members_);
}
// Works on a copy, so this range stays as it is: 11, 22, 33 without 22 gives 11, 33.
ComPtr<coVGShapeRange> coVGShapeRange::allExcluding(const com::Rest& list) const {
  ComPtr<coVGShapeRange> rest = all();
  rest->removeRange(range(list));
  return rest;
}
ComPtr<coVGShapeRange> coVGShapeRange::reversed() const {
  return makeCom<coVGShapeRange>(drawing(), std::vector(members_.rbegin(), members_.rend()));
}

std::vector<com::Row> coVGShapeRange::listRows() {
  using R = coVGShapeRange;
  using com::method;
  using com::property;
  // add() is overloaded, and the type of the pointer picks the version for a single shape that
  // macros may call.
  constexpr void (R::*addShape)(ComPtr<coVGShape>) = &R::add;
  return {
      property("Application", &R::application, "", com::unchecked),
      property("Parent", &R::application, "", com::unchecked),
      property("Item", &R::item, "Index", com::isDefault),
      property("_NewEnum", &R::each),
      property("Count", &R::count),
      method("Add", addShape, "Shape"),
      method("AddRange", &R::addRange, "Range"),
      method("Remove", &R::remove, "Index"),
      method("RemoveRange", &R::removeRange, "Range"),
      method("RemoveAll", &R::removeAll, "", com::unchecked),
      method("DeleteItem", &R::deleteItem, "Index"),
      method("IndexOf", &R::indexOf, "Shape"),
      method("Range", &R::range, "IndexArray"),
      method("All", &R::all),
      method("AllExcluding", &R::allExcluding, "IndexArray"),
      method("ReverseRange", &R::reversed),
  };
}

const com::Class& coVGShapeRange::type() {
  using R = coVGShapeRange;
  using com::method;
  constexpr auto offset = "OffsetX=0, OffsetY=0";
  // Copies of a range are ranges too, so the plain names lead to the functions that on a shape are
  // called AsRange.
  const std::vector<com::Row> own = {
      method("Duplicate", &R::duplicateAsRange, offset),
      method("Clone", &R::cloneAsRange, offset),
      method("CopyToLayer", &R::copyToLayerAsRange, "Layer"),
      method("AddToInsetra", &R::placeInside, "Container, Center"),
      method("RemoveFromContainer", &R::removeFromContainer, "Level=0"),
      method("SetBoundingBox", &R::fitInto,
             "X, Y, Width, Height, KeepAspect=False, ReferencePoint=9"),
      method("SetSizeEx", &R::setSizeAbout, "CenterX, CenterY, Width, Height"),
      method("ApplyMatrix", &R::transformAbout, "D11, D12, D21, D22, CenterX, CenterY"),
      method("ProjectToPlane", &R::projectAllToPlane, "Plane, Kind=0, ApplyToDuplicate=False"),
  };
  // Made once; listedShapes() recognises ranges by the address of this object.
  static const com::Class type(
      "ShapeRange", joined({listRows(), own, rangeLookRows(), placeRows(), turningRows(),
                            orderRows(), selectionRows(), structureRows(), technicalRows(),
                            bitmapRows(), lookRows(), alignmentRows(), blockRows()}));
  return type;
}
