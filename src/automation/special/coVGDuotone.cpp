/*
 * Lets macros read and change the inks, tone curves and overprint colours of a duotone. The
 * objects share a DuotoneSource and hold at most an index into it. A change takes a copy of the
 * whole duotone, alters it and hands it back with one set, so an error thrown on the way leaves
 * the source as it was. Since the number of inks can shrink while an ink or overprint object is
 * still held, those objects check their index again whenever they read or write. Overprints are
 * computed from the ink colours and must follow when those or the ink count change.
 */
#include "module/automation/special/coVGDuotone.h"

#include "base/Files.h"
#include "colour/DeliveredInks.h"
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "module/automation/FillSource.h"
#include "raster/DuotoneFile.h"

using raster::Duotone;

namespace {

// 1,048,576 bytes, the limit handed to readFile for duotone and curve files alike.
constexpr std::uint64_t largestFile = 1 << 20;
// The upper end of both axes of a curve, and of one ink in a CMYK colour.
constexpr int full = 255;

const colour::Conversion& conversion() {
  // Fetched anew at each call and dereferenced unchecked, so the application object and its
  // conversion must exist before any overprint is computed.
  return *g_pVGApp->GetAppColorInfo().conversion();
}

// Keeps the duotone by value. It inherits a checkAlive that does nothing and steps that are null,
// so changes to it are not recorded as steps.
class FreeDuotone : public DuotoneSource {
 public:
  explicit FreeDuotone(const Duotone& duotone) : duotone_(duotone) {}
  Duotone get() const override { return duotone_; }
  void set(const Duotone& duotone) override { duotone_ = duotone; }

 private:
  Duotone duotone_;
};

/// Where the colours of the inks' overprints stand that these many inks have.
std::span<const std::size_t> overprintsOf(int inks) {
  // With four inks, the pairs 1-2, 1-3, 1-4, 2-3, 2-4 and 3-4 take places 0 to 5, and inks 1-2-3
  // take place 6. Three inks lack the fourth, so 2, 4 and 5 are skipped.
  static constexpr std::size_t ofThree[] = {0, 1, 3, 6};
  static constexpr std::size_t ofFour[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
  // Indexed by the number of inks: none or one gives no overprint, two give 1, three give 4 and
  // four give 11.
  constexpr std::size_t counts[] = {0, 0, 1, std::size(ofThree), std::size(ofFour)};
  // Two inks use the first entry of ofFour, which is place 0. The arrays are static, so the span
  // stays valid after the return.
  return std::span(inks == 3 ? std::span<const std::size_t>(ofThree) : ofFour)
      .first(counts[std::clamp(inks, 0, 4)]);
}

}  // namespace

DuotoneSourcePtr freeDuotone(const Duotone& duotone) {
  return std::make_shared<FreeDuotone>(duotone);
}

Duotone usualDuotone() {
  constexpr int black = 18, cyan = 15, magenta = 16, yellow = 17;
  Duotone duotone;
  std::size_t ink = 0;
  // All four inks get their colours, even those beyond the ink count, so that raising the count
  // finds them ready. This must come before the overprints are computed from them.
  for (const int number : {black, cyan, magenta, yellow})
    duotone.inks[ink++].colour = colour::Colour::ofPalette(colour::inkPalette, number);
  computeOverprints(duotone, conversion());
  return duotone;
}

// ---- All inks

void coVGDuotone::setKind(kvtDuotoneType kind) {
  // The type is one less than the ink count: type 2 gives three inks and so four overprints.
  needWithin("Type", int(kind), 0, 3);
  Duotone changed = duotone();
  changed.inkCount = int(kind) + 1;
  // The same computation as in resetOverprints, so overprint colours set by hand do not outlive a
  // change of type.
  computeOverprints(changed, conversion());
  source()->set(changed);
}
ComPtr<coVGDuotoneInk> coVGDuotone::ink(int index) const {
  needWithin("Index", index, 1, inkCount());
  // Macros count from 1, the array from 0. The new object shares the source, so both see each
  // other's changes.
  return makeCom<coVGDuotoneInk>(source(), std::size_t(index - 1));
}
void coVGDuotone::useOverprints(bool on) {
  Duotone changed = duotone();
  changed.usesOverprints = on;
  source()->set(changed);
}
int coVGDuotone::overprintCount() const {
  return int(overprintsOf(inkCount()).size());
}
ComPtr<coVGDuotoneOverprint> coVGDuotone::overprint(int index) const {
  needWithin("Index", index, 1, overprintCount());
  // This is a position in overprintsOf, not yet a place in the array. With three inks, Index 3
  // becomes position 2, which stands for place 3, inks 2 and 3.
  return makeCom<coVGDuotoneOverprint>(source(), index - 1);
}
void coVGDuotone::resetOverprints() {
  Duotone changed = duotone();
  computeOverprints(changed, conversion());
  source()->set(changed);
}
ComPtr<coVGDuotone> coVGDuotone::copy() const {
  // The copy gets a source of its own, so later changes on either side don't reach the other.
  return makeCom<coVGDuotone>(freeDuotone(duotone()));
}
void coVGDuotone::copyAssign(ComPtr<coVGDuotone> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  source()->set(other->duotone());
}
bool coVGDuotone::load(const std::string& file) {
  const auto bytes = readFile(file, largestFile);
  // The present duotone goes to the reader along with the bytes. If reading or parsing fails, the
  // source is left alone and the caller gets false, not an error.
  const auto loaded =
      bytes ? raster::readDuotone(*bytes, duotone()) : Outcome<Duotone>(bytes.result());
  if (loaded) source()->set(*loaded);
  return bool(loaded);
}
bool coVGDuotone::save(const std::string& file) const {
  return bool(replaceFile(file, toBytes(duotone())));
}

// ---- One ink

namespace {

/// A darkness has one amount of ink: a handle that stands there already gives way.
void put(std::vector<Duotone::Handle>& curve, const Duotone::Handle& handle) {
  // Looks at the darkness alone, so a handle with another amount of ink is replaced too.
  const auto same = std::ranges::find(curve, handle.darkness, &Duotone::Handle::darkness);
  if (same != curve.end()) raster::removeHandle(curve, std::size_t(same - curve.begin()));
  // Callers pass the curve of a copy and store it only afterwards, so this error leaves the source
  // unchanged.
  if (!raster::addHandle(curve, handle)) throw com::Error(E_FAIL);
}

}  // namespace

Duotone::Ink coVGDuotoneInk::ink() const {
  const Duotone duotone = source()->get();
  // An object for the third ink fails here once the type has gone down to two inks, and works
  // again when the count goes back up.
  if (int(ink_) >= duotone.inkCount) failAsGone();
  return duotone.inks[ink_];
}
void coVGDuotoneInk::set(Duotone::Ink ink) {
  Duotone changed = source()->get();
  if (int(ink_) >= changed.inkCount) failAsGone();
  // Has to be compared before the new ink is moved in. Only another colour calls for new
  // overprints, and the ink's index is passed along for that. A change of the curve alone leaves
  // overprints set by hand as they are.
  const bool isOther = changed.inks[ink_].colour != ink.colour;
  changed.inks[ink_] = std::move(ink);
  if (isOther) computeOverprints(changed, conversion(), int(ink_));
  source()->set(changed);
}

ComPtr<coVGColor> coVGDuotoneInk::colour() {
  // Called for its check only: an ink that is gone fails here and not later, when the colour is
  // first used.
  ink();
  // Both live in the colour's object, which holds this one.
  return makeCom<coVGColor>(
      ComPtr<IDispatch>(this), [this] { return ink().colour; },
      [this](const colour::Colour& colour) {
        // Read again at this moment, so a curve changed since the colour object was handed out is
        // not overwritten with an old one.
        Duotone::Ink changed = ink();
        changed.colour = colour;
        set(std::move(changed));
      });
}
void coVGDuotoneInk::setColour(ComPtr<coVGColor> colour) {
  Duotone::Ink changed = ink();
  changed.colour = needColour(colour);
  set(std::move(changed));
}

void coVGDuotoneInk::needHandle(int index, int fromEnds) const {
  // fromEnds shuts out that many handles at both ends. With five handles and fromEnds 1, indices 2
  // to 4 pass; with two handles, none does.
  needWithin("Index", index, 1 + fromEnds, handleCount() - fromEnds);
}
template <int Duotone::Handle::*part>
int coVGDuotoneInk::handle(int index) const {
  needHandle(index);
  return ink().curve[std::size_t(index - 1)].*part;
}
void coVGDuotoneInk::setHandleX(int index, int x) {
  // 0 and 255 belong to the end handles, so an inner one can't be moved there.
  needWithin("X", x, 1, full - 1);
  needHandle(index);
  Duotone::Ink changed = ink();
  // The amount of ink is copied before the removal, which would shift the handles behind this
  // index.
  const Handle moved{x, changed.curve[std::size_t(index - 1)].ink};
  // When the removal is refused, nothing is stored and no error is raised.
  if (!raster::removeHandle(changed.curve, std::size_t(index - 1))) return;
  // Moving onto another handle's darkness replaces that one: with handles at 0, 64, 128 and 255,
  // moving the second to 128 leaves three. An index held by the caller may mean another handle
  // afterwards.
  put(changed.curve, moved);
  set(std::move(changed));
}
void coVGDuotoneInk::setHandleY(int index, int y) {
  needWithin("Y", y, 0, full);
  needHandle(index);
  Duotone::Ink changed = ink();
  // The darkness stays, so the order does too, and the end handles may be changed here as well.
  changed.curve[std::size_t(index - 1)].ink = y;
  set(std::move(changed));
}
int coVGDuotoneInk::addHandle(int x, int y) {
  needWithin("X", x, 1, full - 1);
  needWithin("Y", y, 0, full);
  Duotone::Ink changed = ink();
  put(changed.curve, {x, y});
  set(std::move(changed));
  // Searches the stored curve, because the new handle's index depends on the others.
  return findHandle(x, y);
}
bool coVGDuotoneInk::removeHandle(int index) {
  // The first and last handles can't be removed, as the curve needs both ends.
  needHandle(index, 1);
  Duotone::Ink changed = ink();
  raster::removeHandle(changed.curve, std::size_t(index - 1));
  set(std::move(changed));
  return true;
}
int coVGDuotoneInk::findHandle(int x, int y) const {
  const std::vector<Handle> curve = ink().curve;
  // Both numbers must match. The result counts from 1, which leaves 0 free for a handle that isn't
  // there.
  const auto found = std::ranges::find(curve, Handle{x, y});
  return found == curve.end() ? 0 : int(found - curve.begin()) + 1;
}
void coVGDuotoneInk::resetCurve() {
  Duotone::Ink changed = ink();
  // Takes the curve of a freshly made ink and keeps the colour.
  changed.curve = Duotone::Ink().curve;
  set(std::move(changed));
}
int coVGDuotoneInk::curveValue(int index) const {
  needWithin("Index", index, 1, full + 1);
  // Index 1 is darkness 0 and index 256 is darkness 255. The whole table is worked out for each
  // call, so curveTable is cheaper for reading many values.
  return raster::toneTable(ink().curve)[std::size_t(index - 1)];
}
std::vector<std::int32_t> coVGDuotoneInk::curveTable() const {
  const auto table = raster::toneTable(ink().curve);
  return {table.begin(), table.end()};
}

std::vector<std::int32_t> coVGDuotoneInk::handles() const {
  std::vector<std::int32_t> packed;
  // Darkness 128 with ink 64 becomes 128 * 65536 + 64 = 8388672. setHandles unpacks the same
  // layout.
  for (const Handle& handle : ink().curve) packed.push_back(handle.darkness << 16 | handle.ink);
  return packed;
}
void coVGDuotoneInk::setHandles(const std::vector<std::int32_t>& handles, int count) {
  // A negative count takes all handles, and one that is too large is cut to what was given.
  const auto given = std::span(handles).first(
      count < 0 ? handles.size() : std::min(handles.size(), std::size_t(count)));
  std::vector<Handle> curve;
  for (const std::int32_t packed : given) {
    // The shift keeps the sign, so a negative number shows up as a negative darkness and is
    // refused. The masked ink can't be negative and needs only the upper check.
    const Handle handle{packed >> 16, packed & 0xFFFF};
    if (handle.darkness < 0 || handle.darkness > full || handle.ink > full)
      throw com::Error(E_INVALIDARG);
    curve.push_back(handle);
  }
  // Being stable, the sort keeps handles of equal darkness in the order given, so the first of
  // them survives: of 64/10 and 64/20, 64/10 stays.
  std::ranges::stable_sort(curve, {}, &Handle::darkness);
  const auto same = std::ranges::unique(curve, {}, &Handle::darkness);
  curve.erase(same.begin(), same.end());
  // Tested after duplicates are gone, since the two ends need different handles.
  if (curve.size() < 2) throw com::Error(E_INVALIDARG);
  // The outermost handles are stretched to the ends: darknesses 10, 100 and 200 become 0, 100 and
  // 255. The inner ones lie strictly between, so no duplicates arise.
  curve.front().darkness = 0;
  curve.back().darkness = full;
  Duotone::Ink changed = ink();
  changed.curve = std::move(curve);
  set(std::move(changed));
}

bool coVGDuotoneInk::loadCurve(const std::string& file) {
  // Fails for an ink that is gone before the file is read.
  ink();
  const auto bytes = readFile(file, largestFile);
  const auto loaded = bytes ? raster::readInk(*bytes) : Outcome<Duotone::Ink>(bytes.result());
  // The file brings a whole ink, colour included, so the overprints are computed again if that
  // colour differs.
  if (loaded) set(*loaded);
  return bool(loaded);
}
bool coVGDuotoneInk::saveCurve(const std::string& file) const {
  return bool(replaceFile(file, toBytes(ink())));
}

// ---- Inks on each other

std::array<int, 4> coVGDuotoneOverprint::parts() const {
  const Duotone duotone = source()->get();
  // The position is translated with the present ink count. An object at position 2 means inks 2
  // and 3 while there are three inks, but inks 1 and 4 once there are four.
  const auto places = overprintsOf(duotone.inkCount);
  if (number_ >= int(places.size())) failAsGone();
  return duotone.overprints[places[std::size_t(number_)]];
}
void coVGDuotoneOverprint::set(const std::array<int, 4>& parts) {
  Duotone changed = source()->get();
  const auto places = overprintsOf(changed.inkCount);
  if (number_ >= int(places.size())) failAsGone();
  changed.overprints[places[std::size_t(number_)]] = parts;
  source()->set(changed);
}
template <std::size_t place>
void coVGDuotoneOverprint::setPart(int value) {
  std::array<int, 4> changed = parts();
  changed[place] = value;
  // Goes through setValues so that the range check applies here too.
  setValues(changed[0], changed[1], changed[2], changed[3]);
}
void coVGDuotoneOverprint::setValues(int cyan, int magenta, int yellow, int black) {
  // As much as all four inks together can give.
  for (const int value : {cyan, magenta, yellow, black}) needWithin("Ink", value, 0, 4 * full);
  set({cyan, magenta, yellow, black});
}
ComPtr<coVGColor> coVGDuotoneOverprint::colour() {
  // Fails at once if the overprint no longer exists, before a colour object is made.
  parts();
  return makeCom<coVGColor>(
      ComPtr<IDispatch>(this),
      [this] {
        std::array<int, 4> now = parts();
        // The colour model ends at 255, while a part may be up to 1020. A sum of 300 reads as 255
        // here, so writing the colour back loses the excess.
        for (int& ink : now) ink = std::min(ink, full);
        return colour::Colour(colour::Model::cmyk255, now);
      },
      [this](const colour::Colour& colour) { set(raster::inksOf(colour, conversion())); });
}
void coVGDuotoneOverprint::setColour(ComPtr<coVGColor> colour) {
  set(raster::inksOf(needColour(colour), conversion()));
}
void coVGDuotoneOverprint::reset() {
  // Checks the position, which is then used as an index below without another test.
  parts();
  Duotone computed = source()->get();
  // All overprints are computed, but in a copy from which just this one is taken, so the others
  // keep what was set by hand.
  computeOverprints(computed, conversion());
  set(computed.overprints[overprintsOf(computed.inkCount)[std::size_t(number_)]]);
}

// ---- Names

const com::Class& coVGDuotone::type() {
  using D = coVGDuotone;
  using com::method;
  using com::property;
  static const com::Class type(
      "Duotone", {property("Type", &D::kind, &D::setKind),
                  property("UseOverprints", &D::usesOverprints, &D::useOverprints),
                  property("OverprintCount", &D::overprintCount),
                  property("Overprints", &D::overprint, "Index"),
                  property("InkCount", &D::inkCount), property("Inks", &D::ink, "Index"),
                  method("GetCopy", &D::copy), method("CopyAssign", &D::copyAssign, "Duotone"),
                  method("ResetOverprints", &D::resetOverprints),
                  method("Load", &D::load, "FileName"), method("Save", &D::save, "FileName")});
  return type;
}

const com::Class& coVGDuotoneInk::type() {
  using I = coVGDuotoneInk;
  using com::method;
  using com::property;
  // These pick the field for the handle template, so HandleX and HandleY share one getter.
  constexpr auto x = &Handle::darkness, y = &Handle::ink;
  static const com::Class type(
      "DuotoneInk",
      {property("Color", &I::colour, &I::setColour), property("HandleCount", &I::handleCount),
       property("HandleX", &I::handle<x>, &I::setHandleX, "Index"),
       property("HandleY", &I::handle<y>, &I::setHandleY, "Index"),
       method("AddHandle", &I::addHandle, "X, Y"),
       method("RemoveHandle", &I::removeHandle, "Index"),
       method("FindHandle", &I::findHandle, "X, Y"), method("LoadCurve", &I::loadCurve, "FileName"),
       method("SaveCurve", &I::saveCurve, "FileName"),
       property("CurveValue", &I::curveValue, "Index"), method("ResetCurve", &I::resetCurve),
       property("CurveTable", &I::curveTable), method("GetHandles", &I::handles),
       method("PutHandles", &I::setHandles, "Handles, Count=-1")});
  return type;
}

const com::Class& coVGDuotoneOverprint::type() {
  using O = coVGDuotoneOverprint;
  using com::method;
  using com::property;
  static const com::Class type(
      "DuotoneOverprint", {property("Cyan", &O::part<0>, &O::setPart<0>),
                           property("Magenta", &O::part<1>, &O::setPart<1>),
                           property("Yellow", &O::part<2>, &O::setPart<2>),
                           property("Black", &O::part<3>, &O::setPart<3>),
                           property("Color", &O::colour, &O::setColour), method("Reset", &O::reset),
                           method("SetValues", &O::setValues, "Cyan, Magenta, Yellow, Black")});
  return type;
}
