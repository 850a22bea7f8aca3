// The live effects that a search asks for.

#include <algorithm>
#include <cmath>

#include "application/Measures.h"
#include "document/Bends.h"
#include "document/ColourMasks.h"
#include "document/EffectGroups.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "module/finding/LensParts.h"
#include "module/finding/ObjectTest.h"

using document::EffectKind;
using document::Node;
using document::Version;

namespace finding {

namespace {

// Wraps a value as a condition that is switched on. The testFor functions build on this, so a
// search taken from an object asks for the values that the object has.
template <class Value>
Condition<Value> is(Value value) {
  return {std::move(value), true};
}

// The ways round the colour circle are not told apart. For those the value is false but the
// condition is still on, so it asks for a blend that is not straight.
Condition<bool> isStraight(fills::FountainBlend way) {
  return is(way == fills::FountainBlend::straight);
}

// Each effect as the test that asks for exactly that.

BlendTest testFor(const effects::Blend& blend) {
  return {is<int>(blend.steps), is(blend.angle), is(blend.isLoop), isStraight(blend.colourWay)};
}

// The offset is given as a bare number without a unit, so the suits function for contours compares
// it with the wanted offset as it stands.
ContourTest testFor(const effects::Contour& contour) {
  using From = effects::Contour::Direction;
  using To = ContourTest::Direction;
  // The two enumerations are matched name by name, so neither depends on the order of the other.
  // What is neither toCentre nor inside counts as outside.
  const To direction = contour.direction == From::toCentre ? To::toCentre
                       : contour.direction == From::inside ? To::inside
                                                           : To::outside;
  return {is(direction),
          {is<double>(contour.offset)},
          is<int>(contour.steps),
          isStraight(contour.colourWay)};
}

ExtrusionTest testFor(const effects::Extrusion& extrusion) {
  // A light with no strength counts as absent: strengths of 50, 0 and 80 give two lights.
  const auto lights =
      std::ranges::count_if(extrusion.lights, [](const auto& light) { return light.strength > 0; });
  return {is<int>(extrusion.depth), is(int(extrusion.type)), is(int(extrusion.pointKind)),
          is(int(lights)), is(extrusion.hasBevel)};
}

// The rate and the two colours are switched on just where this kind of lens has them. A search
// taken from a lens thus does not ask for a value that means nothing to it.
LensTest testFor(const fills::Lens& lens, bool isFrozen) {
  const LensParts& parts = partsOf(lens.kind);
  return {is(lens.kind),
          is(isFrozen),
          {int(lens.rate), parts.hasRate()},
          {lens.first, parts.hasFirst},
          {lens.second, parts.hasSecond}};
}

// Here and in the overloads below, own is the object's effect as testFor gives it. Its values are
// read but not its switches: what is asked for depends on test alone.
bool suits(const BlendTest& test, const BlendTest& own) {
  return holds(test.steps, own.steps.value) && holds(test.angle, own.angle.value) &&
         holds(test.isLoop, own.isLoop.value) && holds(test.isStraight, own.isStraight.value);
}

// The offset is a measured length, so it may differ by the tolerance, limits included: with a
// tolerance of 10, a search for 100 takes 90 to 110. The other values must be equal.
bool suits(const ContourTest& test, const ContourTest& own, double tolerance) {
  return holds(test.direction, own.direction.value) && holds(test.steps, own.steps.value) &&
         holds(test.isStraight, own.isStraight.value) &&
         (!test.offset.isOn || std::abs(own.offset.value - test.offset.value) <= tolerance);
}

bool suits(const ExtrusionTest& test, const ExtrusionTest& own) {
  return holds(test.depth, own.depth.value) && holds(test.type, own.type.value) &&
         holds(test.pointKind, own.pointKind.value) && holds(test.lights, own.lights.value) &&
         holds(test.hasBevel, own.hasBevel.value);
}

// Rate and colours have a meaning for a given kind only, so they are passed over while the kind is
// not asked for. Being frozen is tested apart from that: a search for frozen lenses with the kind
// switched off takes every kind.
bool suits(const LensTest& test, const LensTest& own) {
  const auto isSame = [](const Condition<colour::Colour>& wanted,
                         const Condition<colour::Colour>& present) {
    return !wanted.isOn || colour::isSame(wanted.value, present.value);
  };
  return holds(test.isFrozen, own.isFrozen.value) &&
         (!test.kind.isOn ||
          (holds(test.kind, own.kind.value) && holds(test.rate, own.rate.value) &&
           isSame(test.first, own.first) && isSame(test.second, own.second)));
}

// Sums up all distortions of an object in one record, as it can have several on top of each other.
// A push followed by a random zigzag sets isPush, isZigzag and isRandom. Without bends the record
// stays as it was created.
DistortionTest distortionsOf(const Node& object) {
  using Kind = effects::Distortion::Kind;
  DistortionTest all;
  if (!object.details || !object.details->bends) return all;
  for (const document::Bend& bend : object.details->bends->all) {
    // The same list also holds envelopes and other bends, for which the cast gives null.
    const auto* const effect = dynamic_cast<const effects::DistortionEffect*>(bend.effect.get());
    if (!effect) continue;
    const effects::Distortion& distortion = effect->record();
    all.isPush = all.isPush || distortion.kind == Kind::push;
    all.isTwist = all.isTwist || distortion.kind == Kind::twist;
    // The three finer settings are taken from zigzags alone. A push or twist that happens to carry
    // one of these flags does not change the result.
    if (distortion.kind != Kind::zigzag) continue;
    all.isZigzag = true;
    all.isRandom = all.isRandom || distortion.isRandom;
    all.isSmooth = all.isSmooth || distortion.isSmooth;
    all.isLocal = all.isLocal || distortion.isLocal;
  }
  return all;
}

// When several envelopes lie on top of each other, the last one speaks for the object.
std::optional<effects::Envelope> envelopeOf(const Node& node) {
  const document::Bend* const bend = document::lastBend(node, EffectKind::envelope);
  const auto* const effect =
      bend ? dynamic_cast<const effects::EnvelopeEffect*>(bend->effect.get()) : nullptr;
  return effect ? std::optional(effect->record()) : std::nullopt;
}

/// Whether the object has an effect, and that is as the search asks for.
bool hasEffect(Effect effect, const CFindInfo& info, const Version& version, const Node& node) {
  // What is asked of an effect that is found here, when anything is.
  const auto test = [&](const auto& record, auto&& suits) {
    // The record may be an optional or a pointer, as both can be tested and dereferenced. Without
    // details in the search it is enough that the effect exists; suits is called for a record that
    // is there, never for an empty one.
    return record && (!info.hasDetails(effect) || suits(*record));
  };
  switch (effect) {
    case Effect::envelope:
      return test(envelopeOf(node), [&](const effects::Envelope& each) {
        // The isOn of the mode is not read here, because the test above gets this far just when
        // the search has details for envelopes.
        return int(each.mode) == info.envelopeMode.value;
      });
    case Effect::perspective:
      return document::lastBend(node, EffectKind::perspective) != nullptr;
    case Effect::blend:
      return test(effects::blendOf(version, node),
                  [&](const effects::Blend& each) { return suits(info.blend, testFor(each)); });
    case Effect::extrusion:
      return test(effects::extrusionOf(version, node), [&](const effects::Extrusion& each) {
        return suits(info.extrusion, testFor(each));
      });
    case Effect::contour:
      return test(effects::contourOf(version, node), [&](const effects::Contour& each) {
        // The tolerance comes from the measures of this drawing, so the same search can be
        // stricter in one drawing than in another.
        return suits(info.contour, testFor(each), Measures(version).smallestStep());
      });
    case Effect::lens:
      return test(node.details ? node.details->lens : nullptr, [&](const fills::Lens& each) {
        return suits(info.lens, testFor(each, effects::isFrozenLens(node)));
      });
    case Effect::container:
      // An object that shows a mouse state falls to the rollover case below, so no object counts
      // as both a container and a rollover.
      return document::contentsOf(version, node) &&
             document::shownStateOf(node) == document::MouseState::none;
    case Effect::colourMask:
      return document::colourMaskOf(node).has_value();
    case Effect::transparency:
      return test(effects::transparencyOf(version, node), [&](const fills::Transparency& each) {
        // For a fill that typeOf has no name for, the empty optional equals no type, so such an
        // object fails when a type is asked for.
        return typeOf(each) == info.transparency.value;
      });
    case Effect::distortion:
      // The distortions are compared as a whole: an object with a push and a twist does not match
      // a search for a push alone.
      return document::lastBend(node, EffectKind::distortion) &&
             (!info.distortion.isOn() || distortionsOf(node) == info.distortion);
    case Effect::shadow:
      return effects::shadowOf(version, node).has_value();
    case Effect::rollover:
      return document::shownStateOf(node) != document::MouseState::none;
    default:
      return false;
  }
}

}  // namespace

std::optional<TransparencyType> typeOf(const fills::Transparency& transparency) {
  using fills::FillKind;
  // Without levels of its own, or with an empty fill below, the transparency is the same
  // everywhere and so counts as uniform.
  if (!transparency.levels) return TransparencyType::uniform;
  switch (transparency.levels->kind()) {
    case FillKind::none:
    case FillKind::uniform:
      return TransparencyType::uniform;
    case FillKind::fountain: {
      const auto type = transparency.levels->as<fills::Fountain>()->type;
      // Carries the distance from linear over to the other enumeration: the type two places after
      // FountainType::linear becomes the one two places after TransparencyType::linear. Both must
      // keep their fountain types in the same order.
      return TransparencyType(int(TransparencyType::linear) + int(type) -
                              int(fills::FountainType::linear));
    }
    case FillKind::dotPattern:
      return TransparencyType::dots;
    case FillKind::drawingPattern:
      return TransparencyType::drawing;
    case FillKind::imagePattern:
      return TransparencyType::image;
    case FillKind::texture:
      return TransparencyType::texture;
    default:
      return std::nullopt;
  }
}

bool matchesEffects(const CFindInfo& info, const Version& version, const Node& node) {
  // The groups that show effects are made from the objects that have them.
  if (document::isEffectGroup(node)) return false;
  const bool oneIsEnough = info.oneEffectIsEnough;
  for (int i = 0; i < int(Effect::count); ++i) {
    const Effect effect = Effect(i);
    // One comparison serves both modes. If one effect is enough, the first that is present answers
    // true; if all are needed, the first that is missing answers false. Asked for blend and lens,
    // an object with just a lens passes in the first mode and fails in the second.
    if (has(info.effects, effect) && hasEffect(effect, info, version, node) == oneIsEnough)
      return oneIsEnough;
  }
  // No effect has settled it. A search that names no effects therefore accepts the object when all
  // are needed and refuses it when one is enough.
  return !oneIsEnough;
}

// Describes the effects of one object as a search. All of them are required, so that what is found
// has at least the same effects.
void takeEffects(const Version& version, const Node& node, CFindInfo& info) {
  info.oneEffectIsEnough = false;
  // The question is put with a separate search, so that details already in info have no say in
  // which effects are noted.
  const CFindInfo any;
  for (int i = 0; i < int(Effect::count); ++i)
    info.effects.set(std::size_t(i), hasEffect(Effect(i), any, version, node));
  if (const auto blend = effects::blendOf(version, node)) info.blend = testFor(*blend);
  if (const auto contour = effects::contourOf(version, node)) info.contour = testFor(*contour);
  if (const auto extrusion = effects::extrusionOf(version, node))
    info.extrusion = testFor(*extrusion);
  // The transparency is looked at just where there is no lens; otherwise info.transparency keeps
  // what it had.
  if (node.details && node.details->lens) {
    info.lens = testFor(*node.details->lens, effects::isFrozenLens(node));
  } else if (const auto transparency = effects::transparencyOf(version, node)) {
    const auto type = typeOf(*transparency);
    // A type without a name leaves the condition off, and uniform merely fills the place of the
    // value.
    info.transparency = {type.value_or(TransparencyType::uniform), type.has_value()};
  }
  if (const auto envelope = envelopeOf(node)) info.envelopeMode = is(int(envelope->mode));
  // Set for every object, so one without distortions clears what info held. The details above stay
  // as they were when their effect is absent.
  info.distortion = distortionsOf(node);
}

}  // namespace finding
