// Lists of the nodes or the segments of a curve, and sets of some of them that are changed
// together.
#pragma once

#include <algorithm>

#include "geometry/Nodes.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/CurvePart.h"
#include "names/texts/curves.h"

/// All nodes, or segments, of a curve or of one of its subpaths. Nothing is kept: each call looks
/// at what is there now. `Part` tells its kind, `Range` is the class of sets of them.
template <class Part, class Range>
class CurveParts : public CurveBound {
 public:
  int count() const;
  ComPtr<Part> item(int index) const;
  ComPtr<com::Items> each() const;
  ComPtr<Range> all() const { return setOf({}, true); }
  /// Counted from 1, or from -1 at the end. The first index that names none ends the list.
  ComPtr<Range> range(const std::vector<int>& indexes) const { return setOf(indexes, false); }
  ComPtr<Range> allExcluding(const std::vector<int>& indexes) const { return setOf(indexes, true); }

 protected:
  CurveParts(const com::Class& type, ComPtr<coVGCurve> curve, int subpath)
      : CurveBound(type, std::move(curve)), subpath_(subpath) {}

  static std::vector<com::Row> rows();

 private:
  /// The listed ones, or all others.
  ComPtr<Range> setOf(const std::vector<int>& indexes, bool isOthers) const;

  int subpath_;
};

/// Some nodes, or segments, of one curve in order. They are known by their numbers, and what has
/// none of these numbers any more is passed over. An empty set belongs to no curve.
template <class Part, class Range>
class CurveRange : public CurveBound {
 public:
  int count() const { return int(members_.size()); }
  ComPtr<Part> item(int index) const;
  ComPtr<com::Items> each() const;
  void add(ComPtr<Part> part);
  void remove(int index);
  void clear();
  void addRange(ComPtr<Range> other);
  void removeRange(ComPtr<Range> other);

  void add(PartNumber number);

 protected:
  CurveRange(const com::Class& type, ComPtr<coVGCurve> curve)
      : CurveBound(type, std::move(curve)) {}

  static std::vector<com::Row> rows();

  bool isEmpty() const { return members_.empty(); }
  const std::vector<PartNumber>& members() const { return members_; }
  /// Those that are there, each once.
  std::vector<std::size_t> points(const NumberedPath& path) const;
  /// The path of the curve with only these enabled. Segments are chosen by their last point.
  geometry::Path marked(coVGCurve::Use use) const;
  /// Keeps a changed path; those enabled in it are the members from now on.
  void keepAndFollow(const geometry::Path& path);

 private:
  void bindTo(const coVGCurve& curve);

  std::vector<PartNumber> members_;
};

// ---- All of a curve

template <class Part, class Range>
int CurveParts<Part, Range>::count() const {
  const auto path = this->path();
  if (subpath_ > int(path->subpaths().size()))
    com::fail(E_INVALIDARG, texts::curveNoSubpath, {std::to_string(subpath_)});
  return ((*path).*Part::kind)().count(subpath_);
}

template <class Part, class Range>
ComPtr<Part> CurveParts<Part, Range>::item(int index) const {
  needWithin("Index", index, 1, count());
  const auto path = this->path();
  const Numbering& parts = ((*path).*Part::kind)();
  return makeCom<Part>(parent(), parts.numberOf(*parts.find({subpath_, index})));
}

template <class Part, class Range>
ComPtr<com::Items> CurveParts<Part, Range>::each() const {
  std::vector<VARIANT> items;
  const int all = count();
  items.reserve(std::size_t(all));
  const auto path = this->path();
  const Numbering& parts = ((*path).*Part::kind)();
  for (int i = 1; i <= all; ++i) {
    items.push_back(
        ComPtr<IDispatch>(makeCom<Part>(parent(), parts.numberOf(*parts.find({subpath_, i})))));
  }
  return makeCom<com::Items>(std::move(items));
}

template <class Part, class Range>
ComPtr<Range> CurveParts<Part, Range>::setOf(const std::vector<int>& indexes, bool isOthers) const {
  const int all = count();
  std::vector<bool> isIn(std::size_t(all), isOthers);
  for (const int index : indexes) {
    const int place = index < 0 ? all + 1 + index : index;
    if (place < 1 || place > all) break;
    isIn[std::size_t(place - 1)] = !isOthers;
  }
  auto range = makeCom<Range>(parent());
  for (int i = 1; i <= all; ++i) {
    if (isIn[std::size_t(i - 1)]) range->add(PartNumber{subpath_, i});
  }
  return range;
}

template <class Part, class Range>
std::vector<com::Row> CurveParts<Part, Range>::rows() {
  using P = CurveParts;
  return {com::property("Application", &P::application, "", com::unchecked),
          com::property("Parent", &P::parent, "", com::unchecked),
          com::property("Item", &P::item, "Index", com::isDefault),
          com::property("_NewEnum", &P::each),
          com::property("Count", &P::count),
          question("Range", &P::range, "IndexArray"),
          question("All", &P::all),
          question("AllExcluding", &P::allExcluding, "IndexArray")};
}

// ---- Some of them

template <class Part, class Range>
ComPtr<Part> CurveRange<Part, Range>::item(int index) const {
  needWithin("Index", index, 1, count());
  return makeCom<Part>(parent(), members_[std::size_t(index - 1)]);
}

template <class Part, class Range>
ComPtr<com::Items> CurveRange<Part, Range>::each() const {
  return com::itemsOf(members_,
                      [&](const PartNumber& member) { return makeCom<Part>(parent(), member); });
}

template <class Part, class Range>
void CurveRange<Part, Range>::add(PartNumber number) {
  const auto place = std::ranges::lower_bound(members_, number);
  if (place == members_.end() || *place != number) members_.insert(place, number);
}

template <class Part, class Range>
void CurveRange<Part, Range>::bindTo(const coVGCurve& curve) {
  if (curve_ && !curve_->isSameAs(curve)) failAsOtherCurve();
}

template <class Part, class Range>
void CurveRange<Part, Range>::add(ComPtr<Part> part) {
  if (!part) throw com::Error(E_INVALIDARG);
  bindTo(part->curve());
  const PartNumber number = part->numberNow();
  if (!curve_) curve_ = part->parent();
  add(number);
}

template <class Part, class Range>
void CurveRange<Part, Range>::remove(int index) {
  needWithin("Index", index, 1, count());
  members_.erase(members_.begin() + index - 1);
  if (isEmpty()) curve_.reset();
}

template <class Part, class Range>
void CurveRange<Part, Range>::clear() {
  members_.clear();
  curve_.reset();
}

template <class Part, class Range>
void CurveRange<Part, Range>::addRange(ComPtr<Range> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  if (!other->curve_) return;
  bindTo(*other->curve_);
  if (!curve_) curve_ = other->curve_;
  const std::vector<PartNumber> added = other->members_;
  for (const PartNumber& member : added) add(member);
}

template <class Part, class Range>
void CurveRange<Part, Range>::removeRange(ComPtr<Range> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  if (!curve_ || !other->curve_) return;
  bindTo(*other->curve_);
  const auto path = this->path();
  const Numbering& parts = ((*path).*Part::kind)();
  // Each takes one of those that mean the same point away, whatever subpath they are counted in.
  const std::vector<PartNumber> removed = other->members_;
  for (const PartNumber& member : removed) {
    const auto point = parts.find(member);
    if (!point) continue;
    const auto same = std::ranges::find_if(
        members_, [&](const PartNumber& own) { return parts.find(own) == point; });
    if (same != members_.end()) members_.erase(same);
  }
  if (isEmpty()) curve_.reset();
}

template <class Part, class Range>
std::vector<std::size_t> CurveRange<Part, Range>::points(const NumberedPath& path) const {
  std::vector<std::size_t> points;
  for (const PartNumber& member : members_) {
    if (const auto point = (path.*Part::kind)().find(member)) points.push_back(*point);
  }
  std::ranges::sort(points);
  points.erase(std::ranges::unique(points).begin(), points.end());
  return points;
}

template <class Part, class Range>
geometry::Path CurveRange<Part, Range>::marked(coVGCurve::Use use) const {
  geometry::Path path = curve_->pathToChange(use);
  for (const std::size_t point : points(*this->path())) geometry::setEnabled(path, point);
  return path;
}

template <class Part, class Range>
void CurveRange<Part, Range>::keepAndFollow(const geometry::Path& path) {
  const NumberedPath numbered(std::make_shared<const geometry::Path>(path), {});
  const Numbering& parts = (numbered.*Part::kind)();
  std::vector<PartNumber> enabled;
  for (int i = 1; i <= parts.count(); ++i) {
    const std::size_t point = *parts.find({0, i});
    if (path.types[point].isEnabled()) enabled.push_back(parts.numberOf(point));
  }
  curve_->keep(path);
  members_ = std::move(enabled);
  if (isEmpty()) curve_.reset();
}

template <class Part, class Range>
std::vector<com::Row> CurveRange<Part, Range>::rows() {
  using R = CurveRange;
  constexpr void (R::*addPart)(ComPtr<Part>) = &R::add;
  return {com::property("Application", &R::application, "", com::unchecked),
          com::property("Parent", &R::parent, "", com::unchecked),
          com::property("Item", &R::item, "Index", com::isDefault),
          com::property("_NewEnum", &R::each),
          com::property("Count", &R::count),
          question("Add", addPart, Part::type().name().data()),
          question("Remove", &R::remove, "Index"),
          com::method("Clear", &R::clear, "", com::ungrouped | com::unchecked),
          question("AddRange", &R::addRange, "Range"),
          question("RemoveRange", &R::removeRange, "Range")};
}
