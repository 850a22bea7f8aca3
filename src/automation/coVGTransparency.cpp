/*
 * Reads and changes the transparency of shapes for macros. Reads go through now(), which prefers a
 * value already given in the running pass over the one in the document. Changes start from a copy
 * of the present transparency and end in set(), which hands the copy to that pass or logs it for
 * the carriers at once. forEachPart() runs such a change for several shapes in turn and writes the
 * results together where it can. Greys are edited as an ordinary fill, with Levels translating
 * between fill colours and percentages.
 */
#include "module/automation/coVGTransparency.h"

#include "colour/WAppColorInfo.h"
#include "display/Play.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "effects/lens/Lens.h"
#include "module/app/WVGApp.h"
#include "module/automation/coVGFountainFill.h"
#include "module/automation/coVGPatternFill.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"
#include "module/automation/coVGTextureFill.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using colour::Colour;
using fills::Fountain;
using fills::Transparency;

namespace {

constexpr int white = 255;

// 0 percent becomes white (255) and 100 percent black (0). Whole-number division cuts the level,
// so 50 percent gives 12750 / 100 = 127.
Colour greyOf(int percent) {
  return Colour(colour::Model::grey, {(100 - percent) * white / 100, 0, 0, 0});
}
// Undoes greyOf(): level 127 gives 100 - 49.8 = 50.2, rounded to 50. The cut in greyOf() costs
// less than one level, or 0.4 percent, so rounding finds the same percentage again. A colour of
// another model is converted to grey first.
int percentOf(const Colour& colour) {
  const int level =
      g_pVGApp->GetAppColorInfo().conversion()->convert(colour, colour::Model::grey)[0];
  return int(std::lround(100 - level * 100.0 / white));
}
void needPercent(std::string_view name, int value) {
  needWithin(name, value, 0, 100);
}

}  // namespace

/// Lets the objects for fills change the greys. One grey for all is a fill of one colour.
class coVGTransparency::Levels : public FillSource {
 public:
  // Without ends, a change of the greys leaves start and end of each shape as they were.
  Levels(ComPtr<coVGTransparency> transparency, std::optional<Ends> ends)
      : transparency_(std::move(transparency)), ends_(ends) {}

  const DocumentBound& owner() const override { return *transparency_->shape_; }
  // Three answers: the greys themselves, one grey worked out from start when there are none, or an
  // empty fill when there is no transparency at all.
  fills::FillPtr fill() const override {
    const auto now = transparency_->now();
    if (now && now->levels) return now->levels;
    return std::make_shared<const fills::Fill>(now ? fills::Fill(greyOf(int(now->start)))
                                                   : fills::Fill());
  }
  // An empty fill takes the transparency away. Any other one is stored shape by shape, with one
  // immutable copy of the greys shared by them all.
  void set(fills::Fill fill) const override {
    if (fill.isNone()) return transparency_->clear();
    const auto greys = std::make_shared<const fills::Fill>(std::move(fill));
    const auto* const uniform = greys->as<fills::Uniform>();
    forEachPart([&] {
      // Each shape starts from its own transparency, so merge mode and the part it applies to
      // survive a change of the greys.
      const auto before = transparency_->now();
      Transparency changed = before ? *before : Transparency();
      if (ends_) {
        changed.start = ends_->start;
        changed.end = ends_->end;
      }
      // Comes after the ends, so that the grey of a uniform fill decides start even when ends were
      // given.
      if (uniform) changed.start = percentOf(uniform->colour);
      // Null levels are the mark of a uniform transparency; kind() and fill() rely on it.
      changed.levels = uniform ? nullptr : greys;
      transparency_->set(changed);
    });
  }
  // Fill objects must use the same pass as the transparency itself; otherwise now() and set()
  // would not know which shape is in hand.
  void forEachPart(const std::function<void()>& call) const override {
    transparency_->forEachPart(call);
  }
  fills::Frame frame() const override {
    return display::frameOf(transparency_->shape_->document().version(), transparency_->wearer());
  }
  bool canBe(fills::FillKind kind) const override { return effects::canBeLevels(kind); }

 private:
  ComPtr<coVGTransparency> transparency_;
  std::optional<Ends> ends_;
};

// Holding the shape keeps that object in memory, but not its drawing; checkAlive() passes that
// question on to the shape.
coVGTransparency::coVGTransparency(ComPtr<coVGShape> shape)
    : Object(type()), shape_(std::move(shape)) {}
coVGTransparency::~coVGTransparency() = default;

void coVGTransparency::checkAlive() const {
  shape_->checkAlive();
}
com::Units coVGTransparency::units() const {
  return shape_->units();
}
std::shared_ptr<com::Steps> coVGTransparency::steps() const {
  return shape_->steps();
}
ComPtr<coVGPeer> coVGTransparency::application() const {
  return coVGPeer::instance();
}

// Null means no transparency. A value given earlier in the pass comes first, since the document
// still holds the old one until the pass is over; two changes in one call therefore build on each
// other.
std::shared_ptr<const Transparency> coVGTransparency::now() const {
  if (const Change* const given = each_.given())
    return std::make_shared<const Transparency>(given->transparency);
  return effects::transparencyOf(shape_->document().version(), wearer());
}
// During a pass this is the object in hand. Otherwise it is the first control meant by the shape,
// or the shape itself when none is found.
const document::Node& coVGTransparency::wearer() const {
  const document::Version& version = shape_->document().version();
  if (const document::Node* const one = version.find(each_.object())) return *one;
  const document::Node& shape = shape_->data();
  const auto meant = nodesMeant(version, {shape.id}, {}, document::Partners::controls);
  return meant.empty() ? shape : *version.find(meant.front());
}
// Returns a copy that callers may alter freely; nothing changes until they pass it to set(). Fails
// when there is no transparency.
Transparency coVGTransparency::needed() const {
  const auto transparency = now();
  if (!transparency) com::fail(E_FAIL, texts::automationOpaque);
  return *transparency;
}
// Keeps the frozen state. now() has to be asked first, because isFrozen() fails without a
// transparency; a new one starts unfrozen.
void coVGTransparency::set(const Transparency& transparency) const {
  set(transparency, now() && isFrozen());
}
void coVGTransparency::set(const Transparency& transparency, bool isFrozen) const {
  // Within a pass the change is only noted; forEachPart() writes it to the document afterwards.
  if (each_.object()) return each_.give({transparency, isFrozen});
  // Such a shape is passed over without a failure, here as in forEachPart().
  if (shape_->hasFromOthers(Given::look)) return;
  need(LogTransparency({shape_->document(), carriers()}, Each<Transparency>::alike(transparency),
                       isFrozen));
}
// Runs the call once for each object, so that each keeps what the call doesn't touch, then writes
// what was given. With fewer than two carriers the call runs once and set() writes directly.
void coVGTransparency::forEachPart(const std::function<void()>& call) {
  // A call from inside a pass must not start another one; it works on the object already in hand.
  if (each_.object()) return call();
  if (shape_->hasFromOthers(Given::look)) return;
  std::vector<document::NodeId> objects = document::idsOf(carriers());
  if (objects.size() < 2) return call();
  WVGDoc& document = shape_->document();
  objects =
      nodesMeant(document.version(), objects, document::toChange, document::Partners::controls);
  if (objects.empty()) return call();
  // Each gift pairs an object with the last change noted for it. A call that only reads gives
  // nothing, and the document stays untouched.
  auto gifts = each_.run(objects, call);
  if (gifts.empty()) return;
  const auto set = [&](const document::Nodes& nodes, const Change& change) {
    need(LogTransparency({document, nodes}, Each<Transparency>::alike(change.transparency),
                         change.isFrozen));
  };
  // Only this can be repeated.
  if (std::ranges::all_of(gifts, [&](const auto& gift) { return gift.value == gifts[0].value; }))
    return set(receiversOf(document, gifts), gifts[0].value);
  // Plain means neither frozen now nor to be frozen. The shared step below writes only the details
  // of an object and has no way to pass on a frozen state, so the others need LogTransparency.
  const auto isPlain = [&](const auto& gift) {
    return !gift.value.isFrozen &&
           !effects::isFrozenTransparency(*document.version().find(gift.object));
  };
  // Moves the plain gifts to the front and returns the rest: of plain, frozen, plain, the two
  // plain ones stay in gifts and the frozen one is written by itself and erased.
  const auto frozen = std::ranges::partition(gifts, isPlain);
  for (const auto& gift : frozen) set({document.handle(gift.object)}, gift.value);
  gifts.erase(frozen.begin(), frozen.end());
  if (gifts.empty()) return;
  SharedLooks<Transparency> looks;
  // The plain gifts differ in value but go to the document in a single operation.
  need(handOut(document, document::Operation::lens, gifts,
               [&](document::Draft& draft, document::NodeId id, const Change& change) {
                 draft.changeDetails(id, [&](document::Details& own) {
                   // An object carries its new transparency in place of any other lens.
                   own.lens = nullptr;
                   own.transparency = looks(own.transparency, change.transparency);
                 });
               }));
}
// In a pass this is the one object in hand. Otherwise it is the shape's subject, with each handle
// exchanged in the copied list for what frozenWith() names.
document::Nodes coVGTransparency::carriers() const {
  if (each_.object()) return {shape_->document().handle(each_.object())};
  const document::Version& version = shape_->document().version();
  document::Nodes carriers = shape_->subject();
  for (WNodeHandle& shape : carriers) {
    const document::Node& object = *version.find(shape.GetStaticID());
    shape = shape_->document().handle(effects::frozenWith(version, object));
  }
  return carriers;
}
// The fill object has no greys of its own; it asks Levels, which reads now() afresh. The
// const_cast is needed because Levels also changes the transparency.
ComPtr<coVGFill> coVGTransparency::levels(std::optional<Ends> ends) const {
  const ComPtr<coVGTransparency> self(const_cast<coVGTransparency*>(this));
  return makeCom<coVGFill>(std::make_shared<Levels>(self, ends));
}

kvtTransparencyType coVGTransparency::kind() const {
  using enum kvtTransparencyType;
  const auto transparency = now();
  if (!transparency) return none;
  // Missing greys count as uniform, and so does any fill kind without a case of its own.
  switch (transparency->levels ? fillTypeOf(transparency->levels->kind()) : kvtFillType::uniform) {
    case kvtFillType::fountain:
      return fountain;
    case kvtFillType::pattern:
      return pattern;
    case kvtFillType::texture:
      return texture;
    default:
      return uniform;
  }
}

// ---- How much

int coVGTransparency::uniform() const {
  const Transparency now = needed();
  // needed() has already dealt with a missing transparency, so this fails just for fountains,
  // patterns and textures.
  if (kind() != kvtTransparencyType::uniform) com::fail(E_FAIL, texts::automationOtherFill);
  return int(now.start);
}
void coVGTransparency::setUniform(int percent) {
  needPercent("Transparency", percent);
  // Called for its failure alone: applyUniform() would otherwise replace a fountain, pattern or
  // texture that the macro only meant to adjust.
  uniform();
  applyUniform(percent);
}
template <class Part, kvtFillType wanted>
ComPtr<Part> coVGTransparency::part() const {
  // Without this check levels() would offer an empty fill in place of a missing transparency.
  needed();
  return levels()->part<Part, wanted>();
}
template <class Part, kvtFillType wanted>
void coVGTransparency::setPart(ComPtr<Part> other) {
  needed();
  levels()->setPart<Part, wanted>(std::move(other));
}

template <bool isStart>
int coVGTransparency::end() const {
  // In a fountain the outermost stops hold the ends, and the fields start and end are not
  // consulted. Elsewhere the fields count.
  const Transparency now = needed();
  const Fountain* const fountain = now.levels ? now.levels->as<Fountain>() : nullptr;
  if (fountain)
    return percentOf((isStart ? fountain->stops.front() : fountain->stops.back()).colour);
  return int(isStart ? now.start : now.end);
}
template <bool isStart>
void coVGTransparency::setEnd(int percent) {
  needPercent(isStart ? "Start" : "End", percent);
  Transparency changed = needed();
  if (changed.levels && changed.levels->as<Fountain>()) {
    // The stored greys are shared and const, so the fill is copied, one stop recoloured and the
    // copy put in their place. An End of 100 makes the last stop black.
    fills::Fill fill = *changed.levels;
    auto& stops = fill.as<Fountain>()->stops;
    (isStart ? stops.front() : stops.back()).colour = greyOf(percent);
    changed.levels = std::make_shared<const fills::Fill>(std::move(fill));
  } else {
    (isStart ? changed.start : changed.end) = percent;
  }
  set(changed);
}

// Fails without a transparency. A value noted in the pass comes first; otherwise the first carrier
// speaks for them all, and no carrier means not frozen.
bool coVGTransparency::isFrozen() const {
  needed();
  if (const Change* const given = each_.given()) return given->isFrozen;
  const document::Version& version = shape_->document().version();
  const document::Nodes carriers = this->carriers();
  return !carriers.empty() &&
         effects::isFrozenTransparency(*version.find(carriers.front().GetStaticID()));
}
void coVGTransparency::freeze() {
  forEachPart([&] {
    if (!isFrozen()) set(needed(), true);
  });
  // Looks again afterwards, because set() can return without having changed anything.
  if (!isFrozen()) com::fail(E_FAIL, texts::automationWrongKind);
}
void coVGTransparency::unfreeze() {
  // now() guards isFrozen(), so a shape without transparency is left alone here, whereas freeze()
  // fails for it.
  if (now() && isFrozen()) set(needed(), false);
}
kvtMergeMode coVGTransparency::mergeMode() const {
  return kvtMergeMode(needed().mergeMode);
}
void coVGTransparency::setMergeMode(kvtMergeMode mode) {
  // The number is cast to the fill's own enumeration next, so one out of range has to be stopped
  // here. The same goes for applyTo().
  needWithin("MergeMode", int(mode), 0, int(fills::MergeMode::luminosity));
  Transparency changed = needed();
  changed.mergeMode = fills::MergeMode(mode);
  set(changed);
}
kvtTransparencyAppliedTo coVGTransparency::appliedTo() const {
  return kvtTransparencyAppliedTo(needed().part);
}
void coVGTransparency::applyTo(kvtTransparencyAppliedTo part) {
  needWithin("AppliedTo", int(part), 0, int(Transparency::Part::outline));
  Transparency changed = needed();
  changed.part = Transparency::Part(part);
  set(changed);
}

// ---- Another one

void coVGTransparency::clear() {
  // The first shape may have none while others do.
  need(LogTransparency({shape_->document(), carriers()}, Each<Transparency>::gone()));
}
// Works from any state, even without a transparency. A fountain set to 30 loses its greys and gets
// start 30, while merge mode, part and end stay.
void coVGTransparency::applyUniform(int percent) {
  needPercent("Transparency", percent);
  const auto before = now();
  Transparency changed = before ? *before : Transparency();
  changed.levels = nullptr;
  changed.start = percent;
  set(changed);
}
ComPtr<coVGFountainFill> coVGTransparency::applyFountain(int start, int end,
                                                         kvtFountainFillType type, double angle,
                                                         int steps, int edgePad, int midPoint,
                                                         double centreX, double centreY) {
  // Both percentages are checked before anything changes, so a bad second one can't leave half a
  // change behind.
  needPercent("Start", start);
  needPercent("End", end);
  // Start 0 and End 100 become a run from white to black. No ends are passed along, since end()
  // reads them from the stops.
  levels()->applyFountain(makeCom<coVGColor>(greyOf(start)), makeCom<coVGColor>(greyOf(end)), type,
                          angle, steps, edgePad, midPoint, kvtFountainFillBlendType(), centreX,
                          centreY);
  return part<coVGFountainFill, kvtFillType::fountain>();
}
ComPtr<coVGPatternFill> coVGTransparency::applyPattern(kvtPatternFillType type,
                                                       const std::string& file, int canvas,
                                                       int front, int back, bool followsShape) {
  needPercent("Front", front);
  needPercent("Back", back);
  // Front and back travel as ends, not as colours: Levels::set() puts them into start and end
  // together with the pattern. Textures are done the same way.
  levels(Ends{double(front), double(back)})->applyPattern(type, file, canvas, {}, {}, followsShape);
  return part<coVGPatternFill, kvtFillType::pattern>();
}
ComPtr<coVGTextureFill> coVGTransparency::applyTexture(const std::string& texture,
                                                       const std::string& library, int front,
                                                       int back) {
  needPercent("Front", front);
  needPercent("Back", back);
  levels(Ends{double(front), double(back)})->applyTexture(texture, library);
  return part<coVGTextureFill, kvtFillType::texture>();
}

bool coVGTransparency::userAssign(kvtTransparencyType type, kvtPatternFillType pattern,
                                  int window) {
  // Indexed by kvtTransparencyType, so the order must follow that enumeration: type 2 picks the
  // fountain.
  constexpr kvtFillType kinds[] = {kvtFillType::none, kvtFillType::uniform, kvtFillType::fountain,
                                   kvtFillType::pattern, kvtFillType::texture};
  needWithin("Type", int(type), 0, int(std::size(kinds)) - 1);
  return levels()->userAssign(kinds[int(type)], pattern, window);
}

const com::Class& coVGTransparency::type() {
  using T = coVGTransparency;
  using com::method;
  using com::property;
  using enum kvtFillType;
  // Built at the first call and kept. The argument names and defaults stand in the order of each
  // method's parameters and must be moved along with them.
  static const com::Class type(
      "Transparency",
      {
          property("Application", &T::application, "", com::unchecked),
          property("Parent", &T::parent),
          property("Type", &T::kind),
          property("Uniform", &T::uniform, &T::setUniform),
          property("Fountain", &T::part<coVGFountainFill, fountain>,
                   &T::setPart<coVGFountainFill, fountain>),
          property("Pattern", &T::part<coVGPatternFill, pattern>,
                   &T::setPart<coVGPatternFill, pattern>),
          property("Texture", &T::part<coVGTextureFill, texture>,
                   &T::setPart<coVGTextureFill, texture>),
          property("Start", &T::end<true>, &T::setEnd<true>),
          property("End", &T::end<false>, &T::setEnd<false>),
          property("Frozen", &T::isFrozen),
          method("Freeze", &T::freeze, "", com::asOne),
          method("Unfreeze", &T::unfreeze),
          property("MergeMode", &T::mergeMode, &T::setMergeMode),
          property("AppliedTo", &T::appliedTo, &T::applyTo),
          method("ApplyNoTransparency", &T::clear, "", com::asOne),
          method("ApplyUniformTransparency", &T::applyUniform, "Transparency"),
          method("ApplyFountainTransparency", &T::applyFountain,
                 "Start=0, End=100, Type=kvtLinearFountainFill, Angle=0, Steps=0, EdgePad=0, "
                 "MidPoint=50, CenterOffsetX=0, CenterOffsetY=0"),
          method("ApplyPatternTransparency", &T::applyPattern,
                 "Type=kvtTwoColorPattern, FileName=\"\", CanvasIndex=0, Front=0, Back=100, "
                 "TransformWithShape=False"),
          method("ApplyTextureTransparency", &T::applyTexture,
                 "TextureName, LibraryName=\"\", Front=0, Back=100"),
          method("UserAssign", &T::userAssign,
                 "Type=0, PatternType=kvtTwoColorPattern, ParentWindow=0"),
      });
  return type;
}
