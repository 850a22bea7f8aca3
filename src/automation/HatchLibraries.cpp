/*
 * Gives macros the hatch libraries of the program, and lets a hatch be stored in one or loaded
 * from one. All lookups work on the one list held by the program: objects for libraries keep only
 * a place in it and fetch the library again when needed. Hatches are handed out as copies, so only
 * addToLibrary() changes a library here, and it then saves the user's library. The library chosen
 * by makeCurrent() is shared by all drawings, as it is kept once for the program.
 */
#include "module/automation/HatchLibraries.h"

#include "base/Text.h"
#include "fills/Library.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGHatchFill.h"
#include "names/texts/macros.h"
#include "panels/UserLibrary.h"

using fills::Hatch;
using fills::HatchLibrary;

namespace {

// A reference to the live list, not a copy, so what is added through it is seen by the next
// lookup.
std::vector<HatchLibrary>& libraries() {
  return fills::Library::ofProgram().hatchLibraries();
}

constexpr const char* technical = "NubixDefaultID_10983";

/// What comes with the program has fixed names in files. Macros may use either.
std::string captionOf(const std::string& name) {
  if (equalsIgnoringCase(name, technical)) return "Technical";
  return equalsIgnoringCase(name, "NubixDefaultID_10985") ? "Custom" : name;
}
/// Behind the last one when there is none.
std::size_t placeOf(const std::string& name) {
  const auto isCalled = [&](const HatchLibrary& library) {
    // Both names are turned into captions first. A macro may therefore pass the fixed name or the
    // caption, in upper or lower case, and reach the same library.
    return equalsIgnoringCase(captionOf(name), captionOf(library.name));
  };
  return std::size_t(std::ranges::find_if(libraries(), isCalled) - libraries().begin());
}
// For callers that cannot go on without the library: where placeOf() answers with the size of the
// list, this fails with E_INVALIDARG. The reference points into the list itself.
HatchLibrary& libraryCalled(const std::string& name) {
  const std::size_t place = placeOf(name);
  if (place == libraries().size()) com::fail(E_INVALIDARG, texts::automationNoHatch, {name});
  return libraries()[place];
}

// Text is looked up as a name, and anything else is converted to a number counted from 1, so 1
// gives hatches[0]. The result lies in the library and has to be copied before it is changed.
const fills::Fill& hatchOf(const HatchLibrary& library, const VARIANT& index) {
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    const fills::Fill* const hatch = library.find(name);
    if (!hatch) com::fail(E_INVALIDARG, texts::automationNoHatch, {name});
    return *hatch;
  }
  const auto place = index.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, int(library.hatches.size()));
  return library.hatches[std::size_t(place - 1)];
}

/// What comes with the program stays as everybody knows it.
bool isDelivered(const HatchLibrary& library, const std::string& hatch) {
  // Compares with a newly made Library instead of the one of the program, so hatches added by the
  // user are not taken for delivered ones.
  return std::ranges::any_of(fills::Library().hatchLibraries(), [&](const HatchLibrary& each) {
    return each.name == library.name && each.find(hatch);
  });
}

/// Chosen by macros, for macros.
std::size_t currentLibrary = 0;

}  // namespace

const fills::Fill& hatchInLibrary(const std::string& library, const VARIANT& hatch) {
  // Without a library name the current one is meant. The bound is checked because currentLibrary
  // is only a number and the list may be shorter.
  const bool isCurrent = library.empty() && currentLibrary < libraries().size();
  return hatchOf(isCurrent ? libraries()[currentLibrary] : libraryCalled(library), hatch);
}

std::string hatchList() {
  std::string list;
  for (const HatchLibrary& library : libraries()) {
    if (library.hatches.empty()) continue;
    list += "- **" + captionOf(library.name) + "**: ";
    // Comparing addresses finds the first hatch, which gets no comma before it. Each fill in a
    // library has to hold a Hatch, as the pointer is used unchecked.
    for (const fills::Fill& fill : library.hatches)
      list += (&fill == &library.hatches.front() ? "" : ", ") + fill.as<Hatch>()->name;
    list += "\n";
  }
  return list;
}

// ---- Of a hatch

std::string coVGHatchFill::libraryName() const {
  return captionOf(hatch().library);
}
bool coVGHatchFill::isFromLibrary() const {
  const Hatch now = hatch();
  // The flag alone is not enough: without both names the hatch could not be found in a library
  // again.
  return now.isFromLibrary && !now.library.empty() && !now.name.empty();
}
ComPtr<coVGHatchLibrary> coVGHatchFill::library() const {
  // The size of the list stands for "no library", the same answer that placeOf() gives for an
  // unknown name, so one test covers both cases.
  const std::size_t place = isFromLibrary() ? placeOf(hatch().library) : libraries().size();
  if (place == libraries().size()) return nullptr;
  return makeCom<coVGHatchLibrary>(source()->owner().drawing(), place);
}
int coVGHatchFill::libraryIndex() const {
  const auto from = library();
  if (!from) return 0;
  const auto& hatches = from->library().hatches;
  const fills::Fill* const found = from->library().find(hatch().name);
  // The found hatch lies in the vector, so its distance from the start is its place: the third one
  // gives 2 + 1 = 3. 0 means that the hatch is in no library, or no longer under that name.
  return found ? int(found - hatches.data()) + 1 : 0;
}
// Stores a copy of the hatch; the fill it comes from is not changed, and does not become one from
// the library. Everything that can be refused is checked before the library is touched.
void coVGHatchFill::addToLibrary(const std::string& library, const std::string& name) {
  Hatch kept = hatch();
  HatchLibrary& taken = libraryCalled(library);
  if (name.empty()) com::fail(E_INVALIDARG, texts::automationNoHatch, {name});
  if (isDelivered(taken, name)) com::fail(E_FAIL, texts::automationBuiltIn, {name});
  // The library's own name is stored, not the argument, which may be a caption or differ in case.
  kept.library = taken.name;
  kept.name = name;
  kept.isFromLibrary = true;
  fills::Fill fill = this->fill();
  fill.content = std::move(kept);
  // A hatch of the same name is replaced, and the new one goes to the end, so the indexes of those
  // behind the old one drop by one.
  std::erase_if(taken.hatches,
                [&](const fills::Fill& each) { return each.as<Hatch>()->name == name; });
  taken.hatches.push_back(std::move(fill));
  need(panels::saveUserLibrary());
}
void coVGHatchFill::loadFromLibrary(const std::string& library, const VARIANT& wanted,
                                    ComPtr<coVGColor> background, bool followsShape,
                                    bool linesFollowShape, bool scalesLineWidths, double scale,
                                    double lineWidthScale, double rotation, double skew) {
  // The result is not used; the call is here for its failure, which comes before anything is
  // looked up or set.
  hatch();
  // Has to be a copy, since the placement is applied to it next and must not reach the library.
  fills::Fill loaded = hatchInLibrary(library, wanted);
  // The placement is worked out for the frame of what is filled, so the same library hatch can
  // turn out differently on another object.
  HatchPlace{background, followsShape,   linesFollowShape, scalesLineWidths,
             scale,      lineWidthScale, rotation,         skew}
      .applyTo(loaded, source()->frame());
  source()->set(std::move(loaded));
}

std::vector<com::Row> coVGHatchFill::libraryRows() {
  using F = coVGHatchFill;
  using com::method;
  using com::property;
  return {
      property("LibraryName", &F::libraryName),
      property("Name", &F::name),
      property("IsLibraryHatch", &F::isFromLibrary),
      property("LibraryIndex", &F::libraryIndex),
      property("Library", &F::library),
      method("AddToLibrary", &F::addToLibrary, "LibraryName, Name", com::asOne),
      method("LoadFromLibrary", &F::loadFromLibrary, coVGFill::hatchParameters),
  };
}

// ---- The libraries

const HatchLibrary& coVGHatchLibrary::library() const {
  // Only the place is kept, so it is checked at each call; if the list has become shorter, the
  // object fails as gone instead of reading past the end.
  if (place_ >= libraries().size()) failAsGone();
  return libraries()[place_];
}
std::string coVGHatchLibrary::name() const {
  return captionOf(library().name);
}
std::string coVGHatchLibrary::description() const {
  return library().description;
}
bool coVGHatchLibrary::isCurrent() const {
  return place_ == currentLibrary;
}
void coVGHatchLibrary::makeCurrent() {
  // Called for its check alone: a place that is gone fails here and the choice stays as it was.
  library();
  currentLibrary = place_;
}
ComPtr<coVGHatchFills> coVGHatchLibrary::hatches() {
  // The collection holds on to this object and asks it for the library each time, so it sees
  // hatches that are added later.
  return makeCom<coVGHatchFills>(ComPtr<coVGHatchLibrary>(this));
}

const com::Class& coVGHatchLibrary::type() {
  using L = coVGHatchLibrary;
  using com::property;
  static const com::Class type("HatchLibrary", {
                                                   property("Name", &L::name),
                                                   property("HatchFills", &L::hatches),
                                                   property("IsCurrent", &L::isCurrent),
                                                   property("Index", &L::index),
                                                   com::method("MakeCurrent", &L::makeCurrent),
                                                   property("InfoString", &L::description),
                                               });
  return type;
}

int coVGHatchFills::count() const {
  return int(library_->library().hatches.size());
}
ComPtr<coVGFill> coVGHatchFills::item(const VARIANT& index) const {
  // freeFill() takes the fill by value, so a macro may change what it gets without changing the
  // library.
  return makeCom<coVGFill>(freeFill(library_->document(), hatchOf(library_->library(), index)));
}
ComPtr<coVGFill> coVGHatchFills::find(const std::string& name) const {
  const fills::Fill* const hatch = library_->library().find(name);
  // An unknown name gives null here, while item() fails for it.
  return hatch ? makeCom<coVGFill>(freeFill(library_->document(), *hatch)) : nullptr;
}
ComPtr<com::Items> coVGHatchFills::each() const {
  return com::itemsOf(*this);
}
const com::Class& coVGHatchFills::type() {
  using F = coVGHatchFills;
  using com::property;
  static const com::Class type("HatchFills",
                               {
                                   property("Item", &F::item, "Index", com::isDefault),
                                   property("Count", &F::count),
                                   property("_NewEnum", &F::each),
                                   com::method("Find", &F::find, "Name"),
                               });
  return type;
}

int coVGHatchLibraries::count() const {
  return int(libraries().size());
}
ComPtr<coVGHatchLibrary> coVGHatchLibraries::item(const VARIANT& index) const {
  if (index.type() == VT_BSTR) {
    // find() would give null for an unknown name, so this call makes it fail instead.
    libraryCalled(index.toText());
    return find(index.toText());
  }
  const auto place = index.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, count());
  // Macros count from 1, the library object from 0.
  return makeCom<coVGHatchLibrary>(drawing(), std::size_t(place - 1));
}
ComPtr<coVGHatchLibrary> coVGHatchLibraries::find(const std::string& name) const {
  const std::size_t place = placeOf(name);
  return place < libraries().size() ? makeCom<coVGHatchLibrary>(drawing(), place) : nullptr;
}
ComPtr<coVGHatchLibrary> coVGHatchLibraries::current() const {
  // Made without a check of the place; library() does that once the object is used.
  return makeCom<coVGHatchLibrary>(drawing(), currentLibrary);
}
ComPtr<coVGHatchLibrary> coVGHatchLibraries::technical() const {
  // The `::` is needed, as the plain name would mean this method and not the constant above. Null
  // when the list has no such library.
  return find(::technical);
}
ComPtr<com::Items> coVGHatchLibraries::each() const {
  return com::itemsOf(*this);
}
const com::Class& coVGHatchLibraries::type() {
  using L = coVGHatchLibraries;
  using com::property;
  static const com::Class type("HatchLibraries",
                               {
                                   property("Item", &L::item, "Index", com::isDefault),
                                   property("Count", &L::count),
                                   com::method("Find", &L::find, "Name"),
                                   property("_NewEnum", &L::each),
                                   property("CurrentLibrary", &L::current),
                                   property("LegacyLibrary", &L::technical),
                               });
  return type;
}
