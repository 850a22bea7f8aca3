/*
 * Gives macros the dash patterns and arrowheads of the program's library and those of single
 * outlines. A style or arrowhead object either has a source, whose outline it reads afresh each
 * time, or holds a number in the library. A style can also carry dashes of its own that belong to
 * neither. The collections hand out numbered objects, and edits to the library are followed by
 * saving it, so they affect more than the object at hand.
 */
#include "module/automation/LineStyles.h"

#include "module/automation/coVGPeer.h"
#include "names/texts/macros.h"
#include "panels/UserLibrary.h"

using fills::DashPattern;
using fills::LineStyle;
using fills::Outline;
using fills::OutlineKind;

namespace {

// One library shared by the whole program: a reference, so what is changed through it is seen by
// everyone who uses it.
fills::Library& library() {
  return fills::Library::ofProgram();
}

}  // namespace

// ---- Dashes

void coVGOutlineStyle::checkAlive() const {
  // Numbered and own styles have no owner that could vanish; a missing library entry is noticed in
  // preset() instead.
  if (source_) source_->owner().checkAlive();
}
bool coVGOutlineStyle::isEnhanced() const {
  return source_ ? source_->outline().kind == OutlineKind::enhanced : isEnhanced_;
}
int coVGOutlineStyle::index() const {
  if (!source_) return index_;
  const Outline now = source_->outline();
  // Enhanced styles are numbered from 1, standard ones from 0, hence the added 1. A negative
  // result, for a pattern without a number, is given as 0.
  return now.isNone() ? 0 : std::max(0, library().styleOf(now) + (isEnhanced() ? 1 : 0));
}
LineStyle coVGOutlineStyle::preset() const {
  const auto& styles = isEnhanced_ ? library().enhancedStyles() : library().standardStyles();
  // Enhanced style 1 lies at place 0. A number of 0 there wraps to a huge unsigned place and is
  // caught by the size test below.
  const std::size_t place = isEnhanced_ ? index_ - 1 : index_;
  if (place >= styles.size()) failAsGone();
  return styles[place];
}

// Lengths in pairs of dash and gap. An outline that isn't dashed gives an empty pattern; an
// enhanced one fails, as it can't be put into such pairs.
DashPattern coVGOutlineStyle::dashes() const {
  if (isEnhanced()) com::fail(E_FAIL, texts::automationEnhanced);
  if (!source_) return index_ == own ? dashes_ : preset().dashes();
  const Outline now = source_->outline();
  return now.kind == OutlineKind::dashed ? now.dashes : DashPattern();
}
void coVGOutlineStyle::setDashes(const DashPattern& dashes) {
  if (source_) {
    // Works on a copy of the outline, and the flags limit what is written back to the type and the
    // dashes, so width or colour aren't touched.
    Outline changed = source_->outline();
    LineStyle(dashes).applyTo(changed);
    source_->set(changed, WOutlineFlags::type | WOutlineFlags::dashes);
  } else if (index_ == own) {
    // Belongs to this object alone, so nothing has to be saved.
    dashes_ = dashes;
  } else if (index_ > 0) {
    // Called for its check that the entry still exists, since the next line writes to that place
    // without looking. Style 0 doesn't get here and can't be changed.
    preset();
    library().standardStyles()[index_] = dashes;
    need(panels::saveUserLibrary());
  }
}
void coVGOutlineStyle::applyTo(Outline& outline) const {
  if (!source_) return (index_ == own ? LineStyle(dashes_) : preset()).applyTo(outline);
  const Outline from = source_->outline();
  // Has to come before dashes(), which fails for enhanced outlines.
  if (from.kind == OutlineKind::enhanced) return LineStyle(from.wideLine).applyTo(outline);
  LineStyle(dashes()).applyTo(outline);
  // Applying a pattern would give the target a visible line, so an outline without one is carried
  // over separately.
  if (from.isNone()) outline.kind = OutlineKind::none;
}

void coVGOutlineStyle::setDashCount(int count) {
  DashPattern changed = dashes();
  needWithin("DashCount", count, 1, DashPattern::mostElements / 2);
  // Each dash has its gap: a count of 3 makes 6 elements.
  changed.resize(2 * count);
  setDashes(changed);
}
template <int side>
int coVGOutlineStyle::length(int index) const {
  const DashPattern now = dashes();
  needWithin("Index", index, 1, now.size() / 2);
  // `side` is 0 for the dash and 1 for the gap; the gap of pair 2 is element 3. For a solid line
  // the pattern is empty, so every index has already failed.
  return now[2 * (index - 1) + side];
}
template <int side>
void coVGOutlineStyle::setLength(int index, int length) {
  DashPattern changed = dashes();
  needWithin("Index", index, 1, changed.size() / 2);
  // The pattern is a copy, so a length that it refuses leaves the outline or the library as it
  // was.
  if (!changed.set(2 * (index - 1) + side, length))
    com::fail(E_INVALIDARG, texts::automationDashes);
  setDashes(changed);
}

const com::Class& coVGOutlineStyle::type() {
  using S = coVGOutlineStyle;
  using com::property;
  static const com::Class type("OutlineStyle",
                               {
                                   property("Index", &S::index),
                                   property("DashCount", &S::dashCount, &S::setDashCount),
                                   property("DashLength", &S::length<0>, &S::setLength<0>, "Index"),
                                   property("GapLength", &S::length<1>, &S::setLength<1>, "Index"),
                                   property("Enhanced", &S::isEnhanced),
                               });
  return type;
}

ComPtr<coVGPeer> coVGOutlineStyles::application() const {
  return coVGPeer::instance();
}
int coVGOutlineStyles::count() const {
  // Standard style 0 can be fetched but isn't counted: 5 entries give a count of 4, with numbers 0
  // to 4.
  return isEnhanced_ ? int(library().enhancedStyles().size())
                     : int(library().standardStyles().size()) - 1;
}
ComPtr<coVGOutlineStyle> coVGOutlineStyles::item(int index) const {
  needWithin("Index", index, isEnhanced_ ? 1 : 0, count());
  return makeCom<coVGOutlineStyle>(index, isEnhanced_);
}
ComPtr<com::Items> coVGOutlineStyles::each() const {
  return com::itemsOf(*this);
}
ComPtr<coVGOutlineStyle> coVGOutlineStyles::add(const DashPattern& dashes) {
  if (isEnhanced_) com::fail(E_FAIL, texts::automationEnhanced);
  library().standardStyles().emplace_back(dashes);
  need(panels::saveUserLibrary());
  // The new style is the last entry, and as counting leaves out entry 0, the count is also its
  // number.
  return item(count());
}
ComPtr<coVGOutlineStyle> coVGOutlineStyles::add() {
  return add(DashPattern{1, 1});
}
ComPtr<coVGOutlineStyle> coVGOutlineStyles::addStyle(ComPtr<coVGOutlineStyle> style) {
  if (!style) throw com::Error(E_INVALIDARG);
  // Copies the pattern, so the new entry doesn't follow later changes of `style`. An enhanced
  // style fails in dashes().
  return add(style->dashes());
}
void coVGOutlineStyles::remove(int) {
  com::fail(E_NOTIMPL, texts::automationKeepsStyles);
}

const com::Class& coVGOutlineStyles::type() {
  using S = coVGOutlineStyles;
  using com::method;
  using com::property;
  // `add` is overloaded, so the cast picks the version without arguments for macros; AddStyle is
  // their way to pass a pattern.
  static const com::Class type(
      "OutlineStyles", {
                           property("Application", &S::application),
                           property("Parent", &S::application),
                           property("Item", &S::item, "Index", com::isDefault),
                           property("_NewEnum", &S::each),
                           property("Count", &S::count),
                           method("Add", static_cast<ComPtr<coVGOutlineStyle> (S::*)()>(&S::add)),
                           method("Remove", &S::remove, "Index"),
                           method("Save", &S::save),
                           method("AddStyle", &S::addStyle, "Style"),
                       });
  return type;
}

// ---- Arrowheads

void coVGArrowHead::checkAlive() const {
  if (source_) source_->owner().checkAlive();
}
int coVGArrowHead::index() const {
  // With a source, the number is looked up from the arrowhead that the outline has at this moment.
  return source_ ? library().numberOf(arrowhead()) : index_;
}
std::shared_ptr<const fills::Arrowhead> coVGArrowHead::arrowhead() const {
  // Just the number is kept, so the library is asked each time and its present entry is what
  // counts.
  if (!source_) return library().arrowhead(index_);
  const Outline now = source_->outline();
  return isStart_ ? now.startArrow : now.endArrow;
}
const com::Class& coVGArrowHead::type() {
  static const com::Class type("ArrowHead", {com::property("Index", &coVGArrowHead::index)});
  return type;
}

ComPtr<coVGPeer> coVGArrowHeads::application() const {
  return coVGPeer::instance();
}
int coVGArrowHeads::count() const {
  return library().arrowheadCount();
}
ComPtr<coVGArrowHead> coVGArrowHeads::item(int index) const {
  // 0 is accepted beyond the counted ones, but remove() starts at 1, so that entry can't be taken
  // away.
  needWithin("Index", index, 0, count());
  return makeCom<coVGArrowHead>(index);
}
ComPtr<com::Items> coVGArrowHeads::each() const {
  return com::itemsOf(*this);
}
void coVGArrowHeads::remove(int index) {
  needWithin("Index", index, 1, count());
  library().removeArrowhead(index);
  need(panels::saveUserLibrary());
}

const com::Class& coVGArrowHeads::type() {
  using A = coVGArrowHeads;
  using com::property;
  static const com::Class type("ArrowHeads",
                               {
                                   property("Application", &A::application),
                                   property("Parent", &A::application),
                                   property("Item", &A::item, "Index", com::isDefault),
                                   property("_NewEnum", &A::each),
                                   property("Count", &A::count),
                                   com::method("Remove", &A::remove, "Index"),
                               });
  return type;
}
