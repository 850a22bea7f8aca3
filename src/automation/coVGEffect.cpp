/*
 * Gives macros the live effects of a shape: to find, read, clear and take apart. effectsOf gathers
 * them, both from the link groups the object takes part in and from how the object itself is bent,
 * covered or fitted, as EffectPlace records of kind, node and controls. coVGEffects works out such
 * a list anew for each request and wraps its entries in coVGEffect objects, which bring their
 * place up to date as the document changes. For grouped kinds the node is the link group, for
 * others the object itself; isGroup tells the two apart, and most methods branch on it.
 */
#include "module/automation/coVGEffect.h"

#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/operations/Effects.h"
#include "document/operations/Separating.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/lens/Lens.h"
#include "effects/perspective/Perspective.h"
#include "module/automation/BendEffects.h"
#include "module/automation/CustomObjects.h"
#include "module/automation/ExtrudeEffect.h"
#include "module/automation/LensEffect.h"
#include "module/automation/StepEffects.h"
#include "module/automation/TextOnPathEffect.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"
#include "names/texts/macros.h"

using document::Node;
using document::NodeId;
using document::PathType;
using enum kvtEffectType;

// A component's effect is its own node and its own sole control. For other nodes the path type
// picks the kind; extrude and bevel both give extrude, so macros see one kind for either half of
// an extrusion.
std::optional<EffectPlace> effectShownBy(const WVGDoc& document, const Node& group) {
  if (ofComponents::is(ofComponents::Kind::effect, group))
    return EffectPlace{kvtEffectType::custom, document.handle(group), {document.handle(group)}};
  const auto type = [&]() -> std::optional<kvtEffectType> {
    switch (group.pathType) {
      case PathType::blend:
        return blend;
      case PathType::extrude:
      case PathType::bevel:
        return extrude;
      case PathType::contour:
        return contour;
      case PathType::dropShadow:
        return dropShadow;
      case PathType::componentEffect:
        return custom;
      default:
        return {};
    }
  }();
  // The path type alone does not decide: a node that is no link group shows no effect, even with a
  // path type named above.
  if (!type || group.treeNodeType != document::TreeNodeType::linkGroup) return {};
  return EffectPlace{*type, document.handle(group), document.handles(controlsOf(group))};
}

// The object's own effects come first, in the order of effectsOf, so of several blends the first
// listed is taken. Failing that, the node is tried as the group that shows the effect: a contour
// group with no contour on itself gives the one it shows. The handle must still lead to a node, as
// the result of the lookup is used unasked.
std::optional<EffectPlace> findEffect(const WVGDoc& document, WNodeHandle object,
                                      kvtEffectType type) {
  const document::Node& node = *document.version().find(object.GetStaticID());
  auto effects = effectsOf(document, node);
  const auto found = std::ranges::find(effects, type, &EffectPlace::type);
  if (found != effects.end()) return std::move(*found);
  auto shown = effectShownBy(document, node);
  return shown && shown->type == type ? std::move(shown) : std::nullopt;
}

// Link groups are gathered first, then what is done to the object itself, then all is sorted.
// Entries of the second step have the object both as node and as sole control.
std::vector<EffectPlace> effectsOf(const WVGDoc& document, const Node& object) {
  const document::Version& version = document.version();
  const WNodeHandle handle = document.handle(object);
  std::vector<EffectPlace> found;
  // Two sources can make the object a path: text on it, and blends met in the loop. They meet in
  // one flag, so a shape with a text and two blends along it still gets a single controlPath
  // entry.
  bool isPath = selection::carriesText(version, object);
  for (const NodeId id : effectsOn(version, object)) {
    const Node& group = *version.find(id);
    auto effect = effectShownBy(document, group);
    // A body and its bevel are one effect.
    if (!effect || (group.pathType == PathType::bevel &&
                    effectFor(version, object, PathType::extrude) != document::noNode)) {
      continue;
    }
    // The path of a blend comes third.
    if (effect->type == blend && effect->controls.size() > 2 && effect->controls[2] == handle)
      isPath = true;
    else
      found.push_back(std::move(*effect));
  }
  const auto add = [&](kvtEffectType type, bool isThere) {
    if (isThere) found.push_back({type, handle, {handle}});
  };
  add(envelope, isBentBy(version, object, document::EffectKind::envelope));
  const Node& frozen = effects::frozenWith(version, object);
  add(lens, effects::lensOf(version, effects::isFrozenLens(frozen) ? frozen : object) != nullptr);
  add(perspective, isBentBy(version, object, document::EffectKind::perspective));
  add(distortion, isBentBy(version, object, document::EffectKind::distortion));
  add(textOnPath, selection::isFittedText(object));
  add(controlPath, isPath);
  add(kvtEffectType::custom, ofComponents::is(ofComponents::Kind::effect, object));
  constexpr kvtEffectType order[] = {dropShadow, blend,       extrude, envelope,
                                     lens,       perspective, contour, distortion,
                                     textOnPath, controlPath, custom};
  // Sorts by place in the table above: contour, lens and drop shadow have places 6, 4 and 0 and
  // come out as drop shadow, lens, contour. The sort is stable, so several blends keep the order
  // in which effectsOn gave them, and numbers counted by macros rest on that.
  std::ranges::stable_sort(found, {}, [&](const EffectPlace& each) {
    return std::ranges::find(order, each.type) - order;
  });
  return found;
}

// ---- One

void coVGEffect::followExtrusion() const {
  // Acts when the node of an extrusion has gone: the first control that still has a body, or else
  // a bevel, gives the new node. It reads place_.controls directly, because place() calls this
  // method and the two would call each other without end. place_ is mutable so that const methods
  // can rebind it.
  if (place_.type != extrude || place_.node) return;
  for (const WNodeHandle& control : place_.controls) {
    const Node* const shape = document().version().find(control.GetStaticID());
    for (const PathType kind : {PathType::extrude, PathType::bevel}) {
      const NodeId group = shape ? effectFor(document().version(), *shape, kind) : document::noNode;
      if (group != document::noNode) {
        place_.node = document().handle(group);
        return;
      }
    }
  }
}
// The extrusion is followed before the node is tested. The other way round, an effect whose body
// has given way to its bevel would count as gone.
void coVGEffect::checkAlive() const {
  DocumentBound::checkAlive();
  followExtrusion();
  // Nothing can be set for one that has lost the shape that rules it.
  if (!place_.node || (isGroup() && (place().controls.empty() || !place().controls.front())))
    failAsGone();
}
// Controls are read afresh from the group on each call, so a reference from an earlier call
// changes with the next one; copy what must outlast it. When the group is gone the last known
// controls stay, and followExtrusion needs them to find what took its place.
const EffectPlace& coVGEffect::place() const {
  followExtrusion();
  const Node* const group =
      isGroup() ? document().version().find(place_.node.GetStaticID()) : nullptr;
  if (group) place_.controls = document().handles(controlsOf(*group));
  return place_;
}
// Empty for grouped kinds, for anything but a plain group, and for a frozen lens, which belongs to
// the group as a whole. A caller that gets an empty list has to deal with the effect itself.
std::vector<ComPtr<coVGEffect>> coVGEffect::members() const {
  const document::Version& version = document().version();
  const Node& node = *version.find(place_.node.GetStaticID());
  std::vector<ComPtr<coVGEffect>> all;
  if (isGroup() || node.treeNodeType != document::TreeNodeType::group ||
      effects::isFrozenLens(node))
    return all;
  for (const NodeId id : objectsMeant(version, {node.id}, document::toChange)) {
    // Objects in the group without an effect of this kind are left out, so the result can be
    // shorter than the group.
    if (auto own = findEffect(document(), document().handle(id), place_.type))
      all.push_back(makeCom<coVGEffect>(drawing(), std::move(*own)));
  }
  return all;
}
ComPtr<coVGPeer> coVGEffect::application() const {
  return coVGPeer::instance();
}
// The list is made without a kind, so it holds the other effects of the first control as well.
// With no controls known, the node itself takes its place.
ComPtr<coVGEffects> coVGEffect::parent() const {
  return makeCom<coVGEffects>(drawing(),
                              place_.controls.empty() ? place_.node : place_.controls.front());
}
// A custom effect counts as a group unless a component made it, since effectShownBy then gives the
// component's own node and there is no link group to read controls from.
bool coVGEffect::isGroup() const {
  return place_.type == blend || place_.type == extrude || place_.type == dropShadow ||
         place_.type == contour || (place_.type == custom && !isOfComponent());
}
ComPtr<coVGEffects> coVGEffect::clones() const {
  if (!isGroup() || place_.type == custom) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  return makeCom<coVGEffects>(drawing(), place_.node, std::nullopt, coVGEffects::Which::ofClones);
}
// Fails in two cases alike: the node has no master, or its master shows no effect.
ComPtr<coVGEffect> coVGEffect::cloneParent() const {
  const document::Version& version = document().version();
  const Node* const master = version.find(masterOf(*version.find(place_.node.GetStaticID())));
  auto effect = master ? effectShownBy(document(), *master) : std::nullopt;
  if (!effect) com::fail(E_NOINTERFACE, texts::automationNotClones);
  return makeCom<coVGEffect>(drawing(), std::move(*effect));
}

// The body stands in this file, so the rows of type() are what instantiates it; a use from another
// source file would find no definition. Each call makes a new object, which holds this effect and
// so keeps it alive.
template <class Details, kvtEffectType kind>
ComPtr<Details> coVGEffect::details() {
  if (place_.type != kind) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  return makeCom<Details>(ComPtr<coVGEffect>(this));
}

// Components clear their own effects and are asked first, as their kind would otherwise fall
// through to the default branch. Bent kinds are cleared on the object, grouped ones through
// ruledBy.
void coVGEffect::clear() {
  if (isOfComponent()) return maker().ClearEffect(*customShown());
  const document::Subject object(document(), {place_.node});
  switch (place_.type) {
    case envelope:
      return need(LogEnvelopeClear(object));
    case distortion:
      return need(LogDistortionClear(object));
    case perspective:
      return need(LogPerspectiveClear(object));
    case lens: {
      // A frozen one belongs to the group in which the object stands since then.
      const document::Version& version = document().version();
      const Node& shown = effects::frozenWith(version, *version.find(place_.node.GetStaticID()));
      return need(LogLens({document(), {document().handle(shown)}}, Each<fills::Lens>::gone()));
    }
    case textOnPath:
    case controlPath:
      // Both tell where something lies, not how the shape looks.
      return;
    default:
      // The path type is passed on, not the macro kind, because extrude and bevel share one kind
      // and could not be told apart by it.
      const PathType kind = place_.node.GetPathType();
      need(LogEffectClear({document(), {ruledBy()}}, kind));
  }
}
WNodeHandle coVGEffect::ruledBy() const {
  if (!place_.node.GetLocked()) return place_.node;
  // What it has made is locked: it is the object that is to be without it. That may be the end of
  // another one, too.
  const document::Version& version = document().version();
  // Example: B ends the blend A–B and starts B–C. If effectFor names A–B for B, then B is passed
  // over when B–C is to go, and C is tried next; otherwise the wrong blend would be removed.
  const auto isAlone = [&](const WNodeHandle& control) {
    return effectFor(version, *version.find(control.GetStaticID()), place_.node.GetPathType()) ==
           place_.node.GetStaticID();
  };
  // place() refreshes the controls once, here. Another call to it before the comparison below
  // would replace them and leave the iterator dangling. If no control fits, the group itself is
  // the answer.
  const auto control = std::ranges::find_if(place().controls, isAlone);
  return control == place_.controls.end() ? place_.node : *control;
}
ComPtr<coVGShapeRange> coVGEffect::separate() {
  if (isOfComponent()) return separateCustom();
  if (!isGroup()) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  // A copy, taken while the link still stands: once it is separated, the group can no longer tell
  // what it was made from.
  const document::Nodes controls = place().controls;
  // The range starts with the group's own node; the controls are added after it in their order,
  // start first.
  auto parts = makeCom<coVGShapeRange>(drawing(), std::vector{place_.node.GetStaticID()});
  need(LogSeparateLink({document(), {place_.node}}).result());
  for (const WNodeHandle& control : controls)
    parts->addRange(makeCom<coVGShapeRange>(drawing(), std::vector{control.GetStaticID()}));
  return parts;
}

// Built once, on the first call. A new kind with settings needs a row here that pairs its class
// with its kind; details() then turns away effects of other kinds.
const com::Class& coVGEffect::type() {
  using E = coVGEffect;
  using com::method;
  using com::property;
  static const com::Class type(
      "Effect", {
                    property("Application", &E::application, "", com::unchecked),
                    property("Parent", &E::parent),
                    property("Type", &E::effectType),
                    property("Clones", &E::clones),
                    property("CloneParent", &E::cloneParent),
                    method("Clear", &E::clear),
                    property("Blend", &E::details<coVGEffectBlend, blend>),
                    property("Contour", &E::details<coVGEffectContour, contour>),
                    property("DropShadow", &E::details<coVGEffectDropShadow, dropShadow>),
                    property("Distortion", &E::details<coVGEffectDistortion, distortion>),
                    property("Envelope", &E::details<coVGEffectEnvelope, envelope>),
                    property("Perspective", &E::details<coVGEffectPerspective, perspective>),
                    property("Extrude", &E::details<coVGEffectExtrude, extrude>),
                    property("Lens", &E::details<coVGEffectLens, lens>),
                    property("TextOnPath", &E::details<coVGEffectTextOnPath, textOnPath>),
                    property("ControlPath", &E::details<coVGEffectControlPath, controlPath>),
                    method("Separate", &E::separate),
                    method("SetCustomEffectProperties", &E::setCustomProperties, "Parameters"),
                });
  return type;
}

// ---- The list

void coVGEffects::checkAlive() const {
  DocumentBound::checkAlive();
  if (!node_) failAsGone();
}
ComPtr<coVGPeer> coVGEffects::application() const {
  return coVGPeer::instance();
}
// Null for a list of one kind and for clones, followers or shared vanishing points; the full list
// of a shape's own effects is the one that has the shape as parent.
ComPtr<coVGShape> coVGEffects::parent() const {
  return only_ || which_ != Which::own ? nullptr : boundTo<coVGShape>(drawing(), node_);
}

// Nothing is kept between calls, so clearing an effect moves up those behind it. A macro that
// clears by number should count down.
std::vector<EffectPlace> coVGEffects::list() const {
  const document::Version& version = document().version();
  const Node& node = *version.find(node_.GetStaticID());
  std::vector<EffectPlace> all;
  const auto add = [&](NodeId group) {
    // Nodes that show no effect drop out here, so the list can be shorter than the set of nodes it
    // was made from.
    if (auto effect = effectShownBy(document(), *version.find(group)))
      all.push_back(std::move(*effect));
  };
  switch (which_) {
    case Which::own:
      all = effectsOf(document(), node);
      // The kind narrows a shape's own effects; the other lists pay no heed to it.
      if (only_) std::erase_if(all, [&](const EffectPlace& each) { return each.type != *only_; });
      break;
    case Which::ofClones:
      std::ranges::for_each(clonesOf(version, node), add);
      break;
    case Which::alongIt:
      if (!node.details) break;
      for (const NodeId follower : node.details->links.followers) {
        const Node& each = *version.find(follower);
        // Followers can be linked in other roles, so a blend counts only if this shape is its
        // path. A fitted text has no group: it is its own node and control.
        if (each.details->links.find(document::LinkRole::path) == node.id) add(follower);
        if (selection::isFittedText(each)) {
          const WNodeHandle text = document().handle(each);
          all.push_back({textOnPath, text, {text}});
        }
      }
      break;
    case Which::withItsPoint:
      std::ranges::for_each(effects::sharingVanishingPoint(version, node), add);
      break;
  }
  return all;
}
ComPtr<coVGEffect> coVGEffects::item(int index) const {
  std::vector<EffectPlace> all = list();
  const int count = int(all.size());
  if (count == 0) com::fail(E_INVALIDARG, texts::automationNoEffect);
  // With three effects, 0 and -1 both give 3, -2 gives 2 and -3 gives 1. -4 is left as it is and
  // fails the range check below.
  if (index <= 0 && index >= -count) index = index == 0 ? count : index + count + 1;
  needWithin("Index", index, 1, count);
  return makeCom<coVGEffect>(drawing(), std::move(all[std::size_t(index - 1)]));
}
// The list is taken once, at the call, so effects cleared during a loop do not shift the ones
// still to come.
ComPtr<com::Items> coVGEffects::each() const {
  return com::itemsOf(
      list(), [&](EffectPlace& each) { return makeCom<coVGEffect>(drawing(), std::move(each)); });
}

// The place is put together by hand, not looked up in list(), which has a controlPath entry only
// for a shape that already serves as a path.
ComPtr<coVGEffect> coVGEffects::controlPath() const {
  return makeCom<coVGEffect>(drawing(), EffectPlace{kvtEffectType::controlPath, node_, {node_}});
}

// Plural names give a list, which may be empty; singular ones give one effect or null, save
// ControlPathEffect, which is there for any live shape.
const com::Class& coVGEffects::type() {
  using E = coVGEffects;
  using com::property;
  static const com::Class type("Effects",
                               {
                                   property("Application", &E::application, "", com::unchecked),
                                   property("Parent", &E::parent),
                                   property("Item", &E::item, "Index", com::isDefault),
                                   property("_NewEnum", &E::each),
                                   property("Count", &E::count),
                                   property("BlendEffects", &E::allOf<blend>),
                                   property("CustomEffects", &E::allOf<custom>),
                                   property("DistortionEffects", &E::allOf<distortion>),
                                   property("EnvelopeEffects", &E::allOf<envelope>),
                                   property("PerspectiveEffects", &E::allOf<perspective>),
                                   property("ContourEffect", &E::oneOf<contour>),
                                   property("ControlPathEffect", &E::controlPath),
                                   property("DropShadowEffect", &E::oneOf<dropShadow>),
                                   property("ExtrudeEffect", &E::oneOf<extrude>),
                                   property("LensEffect", &E::oneOf<lens>),
                                   property("TextOnPathEffect", &E::oneOf<textOnPath>),
                               });
  return type;
}

// ---- A path

ComPtr<coVGEffects> coVGEffectControlPath::effects() const {
  // For this kind the node is the shape itself, so the new list looks for what follows that shape.
  return makeCom<coVGEffects>(effect_->drawing(), effect_->place().node, std::nullopt,
                              coVGEffects::Which::alongIt);
}
ComPtr<coVGPeer> coVGEffectControlPath::application() const {
  return effect_->application();
}
const com::Class& coVGEffectControlPath::type() {
  using E = coVGEffectControlPath;
  using com::property;
  static const com::Class type("EffectControlPath", {
                                                        property("Application", &E::application),
                                                        property("Parent", &E::parent),
                                                        property("Effects", &E::effects),
                                                    });
  return type;
}
