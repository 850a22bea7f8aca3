// Distortions, envelopes and perspectives: what bends the outline of an object itself.
#include "document/Reach.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/perspective/Perspective.h"
#include "module/recording/Statements.h"

using document::NodeId;

namespace {

/// Those of the objects that have got another bend. Macros want all to take one.
Objects bentBy(const Done& done) {
  const auto bendsOf = [](const document::Node* node) {
    return node && node->details ? node->details->bends : nullptr;
  };
  Objects bent;
  for (const NodeId object : done.objects) {
    // A group counts as bent as soon as one of its parts is, and it is then the group that is
    // listed.
    const Objects parts = objectsMeant(done.before, {object}, {});
    if (std::ranges::any_of(parts, [&](NodeId id) {
          return bendsOf(done.before.find(id)) != bendsOf(done.after.find(id));
        }))
      bent.push_back(object);
  }
  // Callers rely on this: they take the first object without asking whether there is one.
  if (bent.empty()) throw Unrecordable();
  return bent;
}

/// Of each object as it is now: the centre is kept in the coordinates of its object.
void writeChangedDistortions(VBARecord& macro, const Done& done) {
  using Kind = effects::Distortion::Kind;
  const Objects objects = bentBy(done);
  macro.NeedContent(objects);
  const auto place = [&](NodeId id) {
    return placeOfBend(done.after, *done.after.find(id), document::EffectKind::distortion);
  };
  // Each object must have had a distortion before and have a place for it now, as both are
  // dereferenced below without another test.
  const bool hadAll = std::ranges::all_of(objects, [&](NodeId id) {
    return effects::distortionOf(done.before, *done.before.find(id)) && place(id);
  });
  if (!hadAll) throw Unrecordable();
  for (const NodeId id : objects) {
    const auto before = effects::distortionOf(done.before, *done.before.find(id));
    const auto now = effects::distortionOf(done.after, *done.after.find(id));
    std::vector<std::string> changes;
    // Others keep what nobody has changed.
    const auto add = [&](const char* name, auto own, const auto& text) {
      // A new kind makes every property of that kind worth telling, even one with an equal value.
      // An amplitude that goes from 20 to 35 in the same kind gives one line; a change from push
      // to zigzag gives the type and all five of Zipper.
      if (before->kind != now->kind || *before.*own != *now.*own)
        changes.push_back(joined(name, " = ", text(*now.*own)));
    };
    const auto whole = [](int value) { return std::to_string(value); };
    using Own = effects::Distortion;
    // Macros count the kinds from one less than the program does, so kind 1 is looked up as 0.
    if (before->kind != now->kind)
      changes.push_back("Type = " + macro.Constant("kvtDistortionType", int(now->kind) - 1));
    if (before->centre != now->centre) {
      const RealPoint centre = place(id)->map(RealPoint(now->centre));
      changes.push_back("OriginX = " + macro.X(centre.x));
      changes.push_back("OriginY = " + macro.Y(centre.y));
    }
    if (now->kind == Kind::push) {
      add("PushPull.Amplitude", &Own::amplitude, whole);
    } else if (now->kind == Kind::twist) {
      // Macros get whole degrees; what is left of a degree is dropped.
      add("Twister.Angle", &Own::angle,
          [&](Angle angle) { return whole(int(angle / angleUnitsPerDegree)); });
    } else {
      add("Zipper.Amplitude", &Own::amplitude, whole);
      add("Zipper.Frequency", &Own::frequency, whole);
      add("Zipper.Local", &Own::isLocal, &boolText);
      add("Zipper.Random", &Own::isRandom, &boolText);
      add("Zipper.Smooth", &Own::isSmooth, &boolText);
    }
    macro.WriteMembers(macro.GetShapePath(id) + ".Effects.DistortionEffects(0).Distortion",
                       changes);
  }
}

}  // namespace

void writeDistortion(VBARecord& macro, const Done& done, const char*) {
  using Kind = effects::Distortion::Kind;
  // An operation that only alters distortions already there is told as changes to their
  // properties; what follows creates new ones.
  if (!done.as<IDrawDistortionData>().isNew) return writeChangedDistortions(macro, done);
  const Objects objects = bentBy(done);
  // All have got the same, and it is told on the page as yet.
  const effects::Distortion now =
      *effects::distortionOf(done.after, *done.after.find(objects.front()));
  macro.Need(objects);
  // The recorded reference point is the same centre from which `middle` is taken below, so that
  // position and offset in the statement start from one point.
  macro.RecordReferencePoint(document::centreOfBox);
  const std::string bent = macro.RecordSelectionChange(objects, VBARecord::noRange).text;
  const std::string start = bent + ".Create";
  // Run on another object, it bends that about a point beside that.
  Rect box;
  // The boxes are those from before the operation, because the objects are not yet bent when the
  // macro comes to this statement.
  for (const NodeId id : objects) box.include(done.before.box(*done.before.find(id)));
  const Point middle = document::referencePoint(box, document::centreOfBox);
  // Writes the offset as a sum or a difference: "-3" after .PositionX becomes ".PositionX - 3",
  // and "3" becomes ".PositionX + 3".
  const auto from = [&](const char* place, const std::string& way) {
    return joined(bent, place, way.starts_with('-') ? " - " : " + ",
                  way.substr(way.starts_with('-')));
  };
  // Begins with the end of the method's name, which the kind completes: .Create, PushPull and
  // Distortion make .CreatePushPullDistortion. It ends with a comma, as each kind has at least one
  // more argument.
  const std::string centre =
      joined("Distortion ", from(".PositionX", macro.Width(now.centre.x - middle.x)), ", ",
             from(".PositionY", macro.Height(now.centre.y - middle.y)), ", ");
  if (now.kind == Kind::push) {
    macro.WriteLine(start, "PushPull", centre, std::to_string(now.amplitude));
  } else if (now.kind == Kind::zigzag) {
    macro.WriteLine(start, "Zipper", centre, std::to_string(now.amplitude), ", ",
                    std::to_string(now.frequency), ", ", boolText(now.isRandom), ", ",
                    boolText(now.isSmooth), ", ", boolText(now.isLocal));
  } else {
    macro.WriteLine(start, "Twister", centre, std::to_string(now.angle / angleUnitsPerDegree));
  }
}

void writeDistortionClearing(VBARecord& macro, const Done& done, const char*) {
  const Objects objects = bentBy(done);
  const bool areAllGone = std::ranges::none_of(objects, [&](NodeId id) {
    return isBentBy(done.after, *done.after.find(id), document::EffectKind::distortion);
  });
  // A single call for the selection takes every distortion away, so it is right only if no object
  // has one left. One object that keeps an earlier distortion sends all of them to the statements
  // below.
  if (areAllGone) {
    macro.RecordSelectionCall(objects, "ClearEffect kvtDistortion", {}, VBARecord::noRange);
    return;
  }
  // Only the last one of several.
  macro.NeedContent(objects);
  for (const NodeId id : objects)
    macro.WriteLine(macro.GetShapePath(id), ".Effects.DistortionEffects(0).Clear");
}

void writeEnvelope(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawEnvelopeData>();
  // Only the delivered forms have a number.
  if (data.preset < 1) return writeUnsupported(macro, done, "EnvelopeEdit");
  // One statement serves all the objects, with mode and lines read from the first of them.
  const Objects objects = bentBy(done);
  const effects::Envelope now = *effects::envelopeOf(done.after, *done.after.find(objects.front()));
  macro.WriteLine(macro.RecordSelectionChange(objects, VBARecord::noRange).text, ".CreateEnvelope ",
                  std::to_string(data.preset), ", ",
                  macro.Constant("kvtEnvelopeMode", int(now.mode)), ", ", boolText(now.keepsLines));
}

void writePerspective(VBARecord& macro, const Done& done, const char*) {
  constexpr int upright = 0, level = 1;
  const Objects objects = bentBy(done);
  // A perspective without a vanishing point in either direction needs no arguments, and so one
  // call can serve any number of objects.
  const auto straight = [&](NodeId id) {
    const auto now = effects::perspectiveOf(done.after, *done.after.find(id));
    return now && !now->vanishingPoint(level) && !now->vanishingPoint(upright);
  };
  if (std::ranges::all_of(objects, straight)) {
    macro.RecordSelectionCall(objects, "CreatePerspective", {}, VBARecord::noRange);
    return;
  }
  // There is a first object here, since `bentBy` throws when it finds none.
  const NodeId first = done.objects.front();
  const auto now = effects::perspectiveOf(done.after, *done.after.find(first));
  const auto place =
      placeOfBend(done.after, *done.after.find(first), document::EffectKind::perspective);
  // Vanishing points are written for one object alone, in page coordinates that come from its own
  // place.
  if (!now || !place || done.objects.size() != 1) throw Unrecordable();
  macro.Need(done.objects);
  const auto pointText = [&](int direction) {
    const auto point = now->vanishingPoint(direction);
    // A missing point leaves its two arguments blank but keeps their comma, so that the next pair
    // stays in its position. With only an upright point at 100, 300 the arguments read ", , 100,
    // 300"; with only a level one the second pair is left out.
    if (!point) return std::string(", ");
    const RealPoint onPage = place->map(*point);
    return joined(macro.X(onPage.x), ", ", macro.Y(onPage.y));
  };
  std::string points = pointText(level);
  if (now->vanishingPoint(upright)) points += ", " + pointText(upright);
  macro.WriteLine(macro.GetShapePath(first), ".CreatePerspective ", points);
}
