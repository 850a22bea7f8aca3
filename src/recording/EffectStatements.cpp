// Live effects: given to objects, and changed. What is made gets a variable, by which the macro
// speaks of it later.
#include <functional>
#include <map>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/operations/Effects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/shadow/Shadow.h"
#include "geometry/Ruler.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

using document::NodeId;
using document::noNode;

namespace {

// The lock is looked up in the version that the macro holds, not in one of the two versions of
// Done.
bool isLocked(const VBARecord& macro, NodeId object) {
  return !isFree(macro.version(), macro.node(object), {document::Bar::locked});
}

std::string way(const VBARecord& macro, fills::FountainBlend way) {
  return macro.Constant("kvtFountainFillBlendType", int(way));
}

/// The changed properties of an effect: others keep the rest of their own.
class Changes {
 public:
  explicit Changes(VBARecord& macro) : macro_(macro) {}

  // The text is made only if the values differ, so a property that stayed alike costs no call of
  // the macro. The type of the value needs nothing but ==.
  template <class Value, class Text>
  void add(const char* name, const Value& before, const Value& now, Text&& text) {
    if (!(before == now)) set(name, text(now));
  }
  // The text brings its own link to the name: " = " for a property, a blank for a method with
  // arguments. The name may be empty when the text already begins with the member.
  void set(const char* name, const std::string& text) { lines_.push_back(name + text); }
  // Lines come out in the order in which they were added. Callers use this where one property has
  // to be set before another.
  void write(const std::string& effect) const { macro_.WriteMembers(effect, lines_); }

 private:
  VBARecord& macro_;
  std::vector<std::string> lines_;
};

// These helpers turn a value into what follows a member's name in an assignment, so 5 becomes " =
// 5". They are passed to Changes::add as its last argument.
const auto whole = [](int number) { return " = " + std::to_string(number); };
const auto flag = [](bool on) { return " = " + boolText(on); };
// The result keeps a reference to the macro, so it must not outlive it. The name of the
// enumeration is kept as a pointer, for which the callers pass literals.
auto chosen(const VBARecord& macro, const char* enumeration) {
  return [=, &macro](auto value) { return " = " + macro.Constant(enumeration, int(value)); };
}
auto wide(const VBARecord& macro) {
  return [&](std::int32_t value) { return " = " + macro.Width(value); };
}
// No " = " is added here, unlike in the helpers above: the text of ColourAssign follows the name
// as it is.
auto coloured(const VBARecord& macro) {
  return [&](const colour::Colour& value) { return macro.ColourAssign(value); };
}

/// How macros give an object an effect: the member, what it takes for a group, and what is told of
/// the effect then.
struct Making {
  // The method of a shape that creates the effect. It is called as a statement or as a function
  // whose result is kept, depending on how forEachGroup can write it.
  const char* member;
  // Gives the arguments separated by commas but without parentheses, since only one of the two
  // forms of the call has them.
  std::function<std::string(NodeId group)> values;
  // May be left empty; forEachGroup tests it before the call. It runs right after the line that
  // creates the effect, with the text by which that effect can be addressed.
  std::function<void(NodeId group, const std::string& effect)> complete = {};
};

/// Gives objects new effects, and calls `change(group, control)` for those that were there. What is
/// alike for all that is selected is so for others, however many there are by then.
template <class Change>
void forEachGroup(VBARecord& macro, const Done& done, const Objects& groups, const Making& making,
                  Change&& change) {
  // Each pair holds a group and its first control, the object through which the macro reaches the
  // effect.
  std::vector<std::pair<NodeId, NodeId>> all;
  Objects controls;
  for (const NodeId group : groups) {
    const document::Node* const node = done.after.find(group);
    const auto of = node ? document::controlsOf(*node) : Objects();
    // A group that is gone or has no controls makes the command unrecordable. This is found out
    // before a line is written, and later code may therefore take each group to exist in the
    // version after.
    if (of.empty()) throw Unrecordable();
    all.emplace_back(group, of.front());
    controls.push_back(of.front());
  }
  macro.Need(controls);
  // From the hindmost on: each effect puts a group behind what comes next, or into it.
  const Objects order = document::inStackingOrder(done.before, controls);
  // The key is the position in the stacking order. If that order is 7, 3, the pair with control 7
  // comes first, whatever the order of the groups. A control that is missing there would get the
  // position past the end.
  std::ranges::sort(all, {}, [&](const auto& each) {
    return std::ranges::find(order, each.second) - order.begin();
  });
  // A new group does not count as changed, because it has no earlier details to compare.
  const auto isChanged = [&](NodeId group) {
    const document::Node* const before = done.before.find(group);
    return before && before->details != done.after.find(group)->details;
  };
  // Nobody changes what is locked; macros say so by an error.
  if (std::ranges::any_of(all, [&](const auto& each) {
        const bool isNew = !done.before.find(each.first);
        return (isNew || isChanged(each.first)) && isLocked(macro, each.second);
      }))
    throw Unrecordable();
  // The maps lead from a control back to its group, as RecordAlike hands over controls. They are
  // sorted by id, so the stacking order is kept separately in the two lists below.
  std::map<NodeId, NodeId> made, changed;
  Objects controlsOfMade, controlsOfChanged;
  for (const auto& [group, control] : all) {
    const bool isNew = !done.before.find(group);
    // A group whose details stayed the same gets no line and enters none of the lists.
    if (!isNew && !isChanged(group)) continue;
    if (!isNew) macro.NeedEffect(group);
    (isNew ? made : changed)[control] = group;
    (isNew ? controlsOfMade : controlsOfChanged).push_back(control);
  }
  // Changes to effects that were there are written before new effects are created.
  if (!changed.empty()) {
    // One changed group can stand for the others, since a caller passes groups of one kind of
    // effect. Only its type matters for finding that effect on other shapes.
    const document::Node& any = *done.before.find(changed.begin()->second);
    // The kind has two halves that must agree: a test of nodes while recording, and the same
    // question as a VBA condition for the shapes that the macro meets when it runs.
    const VBARecord::Kind hasOne{[&](const document::Node& node) {
                                   return effectFor(done.before, node, any.pathType) != noNode;
                                 },
                                 [&](const std::string& shape) {
                                   return joined("Not ", VBARecord::EffectOf(shape, any),
                                                 " Is Nothing");
                                 }};
    const auto write = [&](NodeId control) { change(changed.at(control), control); };
    // When RecordAlike answers false, the same writer is called for each control in turn, in
    // stacking order.
    if (!macro.RecordAlike(controlsOfChanged, hasOne, write))
      std::ranges::for_each(controlsOfChanged, write);
  }
  const auto complete = [&](NodeId group, const std::string& effect) {
    if (making.complete) making.complete(group, effect);
  };
  // Objects whose effect was merely changed are kept out, or the macro would give them a second
  // one.
  VBARecord::Kind hasNone{[&](const document::Node& node) { return !changed.contains(node.id); }};
  // The condition is needed only if some objects had the effect already. With three selected and
  // one contour among them, the macro asks each shape whether its effect "Is Nothing" and creates
  // just the two that lack it. The first group serves only to tell the kind of effect.
  if (!changed.empty()) {
    hasNone.condition = [&](const std::string& shape) {
      return VBARecord::EffectOf(shape, *done.after.find(groups.front())) + " Is Nothing";
    };
  }
  // In this form the call is a statement without parentheses and its result is not kept, so the
  // effect is addressed through the shape.
  if (macro.RecordAlike(controlsOfMade, hasNone, [&](NodeId control) {
        const NodeId group = made.at(control);
        const std::string shape = macro.GetShapePath(control);
        macro.WriteLine(shape, ".", making.member, " ", making.values(group));
        complete(group, VBARecord::EffectOf(shape, *done.after.find(group)));
      })) {
    // No variable was declared for these effects, so each is looked up by its control, once the
    // shared lines are written.
    for (const auto& [control, group] : made) macro.FindEffect(*done.after.find(group), control);
    return;
  }
  // Written singly, each effect is kept in a variable. The result is used here, so VBA needs Set
  // and parentheses around the arguments.
  for (const NodeId control : controlsOfMade) {
    const NodeId group = made.at(control);
    const std::string effect = macro.DeclareEffectVariable(group);
    macro.WriteLine("Set ", effect, " = ", macro.GetShapePath(control), ".", making.member, "(",
                    making.values(group), ")");
    complete(group, effect);
  }
}

}  // namespace

// Serves both the contour command and recolouring. The record is read without a test, which holds
// because forEachGroup has already refused groups that are missing from the version after.
static void writeContours(VBARecord& macro, const Done& done, const Objects& groups) {
  const auto recordOf = [&](NodeId group) {
    return *effects::contourOf(done.after, *done.after.find(group));
  };
  const auto direction = [&](auto value) {
    return macro.Constant("kvtContourDirection", int(value));
  };
  forEachGroup(
      macro, done, groups,
      {"CreateContour",
       [&](NodeId group) {
         // CreateContour takes its arguments by position, so their order here is part of the call.
         const effects::Contour now = recordOf(group);
         return joined(direction(now.direction), ", ", macro.Width(now.offset), ", ",
                       std::to_string(now.steps), ", ", way(macro, now.colourWay), ", ",
                       macro.Colour(now.outlineColour), ", ", macro.Colour(now.fillColour), ", ",
                       macro.Colour(now.fillColourTo), ", ",
                       std::to_string(now.spacingAcceleration), ", ",
                       std::to_string(now.colourAcceleration));
       }},
      [&](NodeId group, NodeId control) {
        const effects::Contour now = recordOf(group);
        const auto before = effects::contourOf(done.before, *done.before.find(group));
        // Without an earlier record the default contour takes its place, and whatever differs from
        // the defaults is written.
        const effects::Contour old = before.value_or(effects::Contour());
        Changes changes(macro);
        changes.add("Direction", old.direction, now.direction,
                    chosen(macro, "kvtContourDirection"));
        changes.add("Offset", old.offset, now.offset, wide(macro));
        // Towards the centre the number of steps is not told, even if it differs.
        if (now.direction != effects::Contour::Direction::toCentre)
          changes.add("Steps", old.steps, now.steps, whole);
        changes.add("ColorBlendType", old.colourWay, now.colourWay,
                    [&](auto value) { return " = " + way(macro, value); });
        changes.add("OutlineColor", old.outlineColour, now.outlineColour, coloured(macro));
        changes.add("FillColor", old.fillColour, now.fillColour, coloured(macro));
        changes.add("FillColorTo", old.fillColourTo, now.fillColourTo, coloured(macro));
        changes.add("SpacingAcceleration", old.spacingAcceleration, now.spacingAcceleration, whole);
        changes.add("ColorAcceleration", old.colourAcceleration, now.colourAcceleration, whole);
        changes.write(macro.GetEffectPath(group, control) + ".Contour");
      });
}

void writeContour(VBARecord& macro, const Done& done, const char*) {
  writeContours(macro, done, idsOf(done.as<IDrawContourData>().groups));
}

namespace {

// Measures the path as it lies on the page, so transformations of the object count.
double pathLength(const document::Version& version, NodeId path) {
  return geometry::Ruler(document::pathOnPage(version, *version.find(path))).length();
}

/// Macros put the ends of a blend on its path. Who draws may leave them beside it.
void keepEndsBeside(VBARecord& macro, const document::Version& after, const Objects& controls) {
  // The controls are ordered: start, end and then the path, if there is one. With fewer than three
  // there is no path to lie beside.
  if (controls.size() < 3) return;
  const geometry::Ruler ruler(document::pathOnPage(after, *after.find(controls[2])));
  const auto middleOf = [&](NodeId end) { return after.box(*after.find(end)).centre(); };
  const auto isBeside = [&](NodeId end) {
    const RealPoint middle = middleOf(end);
    // An end counts as beside the path when its centre is more than a millimetre from the nearest
    // point of the path. Smaller gaps are left to the macro's own placing.
    return length(ruler.at(ruler.nearestDistance(middle)).point - middle) > unitsPerMillimetre;
  };
  // One end beside the path is enough for both to be placed again.
  if (!isBeside(controls[0]) && !isBeside(controls[1])) return;
  // The positions below are centres of boxes, so the reference point has to be set first; with
  // another one SetPosition would put the shapes elsewhere.
  macro.RecordReferencePoint(document::centreOfBox);
  for (const NodeId end : {controls[0], controls[1]}) {
    const RealPoint middle = middleOf(end);
    macro.WriteLine(macro.GetShapePath(end), ".SetPosition ", macro.X(middle.x), ", ",
                    macro.Y(middle.y));
  }
}

/// They could not be laid beside it again.
void needFreeEnds(const VBARecord& macro, const Objects& controls) {
  // Asks only whether there is a path and whether an end is locked, not whether an end really lies
  // beside. Callers ask before their first line, so that no half of a blend is recorded.
  if (controls.size() > 2 && (isLocked(macro, controls[0]) || isLocked(macro, controls[1])))
    throw Unrecordable();
}

}  // namespace

namespace {

// A group that was not there before is created with its full record; one that was there gets only
// its differences. Either way the ends are laid back last, once the macro has put them on the
// path.
void writeBlendOf(VBARecord& macro, const Done& done, NodeId group) {
  const document::Node& node = *done.after.find(group);
  const effects::Blend now = *effects::blendOf(done.after, node);
  const Objects controls = document::controlsOf(node);
  // The flag itself is the number of the constant: 0 for a blend that is not spaced, 1 for one
  // that is.
  const auto mode = [&](bool isSpaced) { return macro.Constant("kvtBlendMode", isSpaced); };
  const auto degrees = [](Angle angle) { return numberText(toDegrees(angle)); };
  // A node of 0 stands for none chosen, but snap points are written from 1 on. When the start node
  // goes from 4 to 0, the line therefore names SnapPoints(1).
  const auto nodeOf = [&](NodeId control, int node) {
    return joined(macro.GetShapePath(control), ".SnapPoints(", std::to_string(std::max(node, 1)),
                  ")");
  };
  if (!done.before.find(group)) {
    needFreeEnds(macro, controls);
    // The arguments go by position. A blend without a path still has to fill that place, with
    // Nothing.
    const std::string call = joined(
        macro.GetShapePath(controls[0]), ".CreateBlend(", macro.GetShapePath(controls[1]), ", ",
        std::to_string(now.steps), ", ", way(macro, now.colourWay), ", ", mode(now.isSpaced), ", ",
        macro.Width(now.spacing), ", ", degrees(now.angle), ", ", boolText(now.isLoop), ", ",
        controls.size() > 2 ? macro.GetShapePath(controls[2]) : "Nothing", ", ",
        boolText(now.turnsWithPath), ", ", std::to_string(now.spacingAcceleration), ", ",
        std::to_string(now.colourAcceleration), ", ", boolText(now.acceleratesShapes), ")");
    const std::string effect = macro.DeclareEffectVariable(group);
    macro.WriteLine("Set ", effect, " = ", call);
    // The With block adds what the call has no argument for. The link of the accelerations is
    // written in either state, the others only when they are set.
    macro.BeginWith(effect + ".Blend");
    macro.WriteLine(".LinkAcceleration = ", boolText(now.areAccelerationsLinked));
    if (now.acceleratesShapes) macro.WriteLine(".AccelerateSize = True");
    if (now.usesFullPath) macro.WriteLine(".FullPath = True");
    if (now.startNode > 0) macro.WriteLine(".StartPoint = ", nodeOf(controls[0], now.startNode));
    if (now.endNode > 0) macro.WriteLine(".EndPoint = ", nodeOf(controls[1], now.endNode));
    macro.EndWith();
    return keepEndsBeside(macro, done.after, controls);
  }
  // The controls of the earlier version are needed as well, because the effect is addressed
  // through its old start shape and the controls may have been exchanged.
  const Objects before = document::controlsOf(*done.before.find(group));
  macro.Need(before);
  const effects::Blend old =
      effects::blendOf(done.before, *done.before.find(group)).value_or(effects::Blend());
  Changes changes(macro);
  const auto shape = [&](NodeId control) {
    return " = " + (control == noNode ? std::string("Nothing") : macro.GetShapePath(control));
  };
  // Having noNode for a missing path lets one comparison cover a path that was added, removed or
  // exchanged. For a removed one the text becomes Nothing.
  const auto pathOf = [](const Objects& all) { return all.size() > 2 ? all[2] : noNode; };
  // The ends matter only if the path is another one, as only then are they laid beside it again.
  if (pathOf(before) != pathOf(controls)) needFreeEnds(macro, controls);
  // The shapes come before the properties. StartPoint and EndPoint further down name nodes of the
  // new controls, which must belong to the blend by then.
  changes.add("StartShape", before[0], controls[0], shape);
  changes.add("EndShape", before[1], controls[1], shape);
  changes.add("Path", pathOf(before), pathOf(controls), shape);
  changes.add("Steps", old.steps, now.steps, whole);
  changes.add("ColorBlendType", old.colourWay, now.colourWay,
              [&](auto value) { return " = " + way(macro, value); });
  changes.add("Mode", old.isSpaced, now.isSpaced, [&](bool on) { return " = " + mode(on); });
  changes.add("Spacing", old.spacing, now.spacing, wide(macro));
  changes.add("Angle", old.angle, now.angle, [&](auto value) { return " = " + degrees(value); });
  changes.add("Loop", old.isLoop, now.isLoop, flag);
  changes.add("RotateShapes", old.turnsWithPath, now.turnsWithPath, flag);
  changes.add("SpacingAcceleration", old.spacingAcceleration, now.spacingAcceleration, whole);
  changes.add("ColorAcceleration", old.colourAcceleration, now.colourAcceleration, whole);
  changes.add("AccelerateSize", old.acceleratesShapes, now.acceleratesShapes, flag);
  changes.add("LinkAcceleration", old.areAccelerationsLinked, now.areAccelerationsLinked, flag);
  changes.add("FullPath", old.usesFullPath, now.usesFullPath, flag);
  changes.add("StartPoint", old.startNode, now.startNode,
              [&](int node) { return " = " + nodeOf(controls[0], node); });
  changes.add("EndPoint", old.endNode, now.endNode,
              [&](int node) { return " = " + nodeOf(controls[1], node); });
  // The effect is reached through the start shape it had before, since the line that replaces that
  // shape has not run yet.
  changes.write(macro.GetEffectPath(group, before[0]) + ".Blend");
  if (pathOf(before) != pathOf(controls)) keepEndsBeside(macro, done.after, controls);
}

}  // namespace

void writeBlend(VBARecord& macro, const Done& done, const char*) {
  const Objects groups = idsOf(done.as<IDrawBlendData>().groups);
  // The first pass checks each group for both ends and asks for its controls. Lines are written
  // only after that, so an unrecordable group does not leave the others half told.
  for (const NodeId group : groups) {
    const document::Node* const node = done.after.find(group);
    const Objects controls = node ? document::controlsOf(*node) : Objects();
    if (controls.size() < 2) throw Unrecordable();
    macro.Need(controls);
  }
  for (const NodeId group : groups) writeBlendOf(macro, done, group);
}

void writeBlendEnds(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawMoveControlData>();
  const NodeId group =
      document::effectMeantBy(done.before, done.objects, document::PathType::blend);
  const document::Node* const node = done.before.find(group);
  const Objects controls = node ? document::controlsOf(*node) : Objects();
  // Offsets along a path make sense only with a third control, the path.
  if (controls.size() < 3) throw Unrecordable();
  macro.Need(controls);
  // The data hold the offsets as parts of the length of the path, while the macro takes distances.
  // On a path 2000 units long, a start of 0.25 is written as the width of 500 units.
  const double length = pathLength(done.before, controls[2]);
  macro.BeginWith(macro.GetEffectPath(group, controls[0]) + ".Blend");
  // An end that was not moved has no value and gets no line.
  if (data.start) macro.WriteLine(".StartShapeOffset = ", macro.Width(*data.start * length));
  if (data.end) macro.WriteLine(".EndShapeOffset = ", macro.Width(*data.end * length));
  macro.EndWith();
}

void writeBlendSplit(VBARecord& macro, const Done& done, const char*) {
  const NodeId step = done.as<IDrawBlendSplitData>().step.GetStaticID();
  const document::Node& group = *done.before.parent(*done.before.find(step));
  const Objects controls = document::controlsOf(group);
  macro.Need(controls);
  // Blend.Split takes the number of the step, counted from the front, beginning with 1 and leaving
  // out the controls. With the children start, a, b, c, end, a split at b counts a and b and gives
  // 2.
  int index = 0;
  bool isFound = false;
  group.children.fromFront([&](NodeId child) {
    // The walk goes on to the last child, so the flag stops the counting once the step itself has
    // been counted.
    if (!isFound && std::ranges::count(controls, child) == 0) ++index;
    isFound |= child == step;
  });
  macro.WriteLine(macro.GetEffectPath(group.id, controls.front()), ".Blend.Split ",
                  std::to_string(index));
}

static void writeShadows(VBARecord& macro, const Done& done, const Objects& groups) {
  // Macros measure the angle of a shadow from the upright, the record from the other axis. An
  // angle of 30 degrees is written as 60, both in the call and in a change.
  constexpr double upright = 90;
  const auto recordOf = [&](NodeId group) {
    return *effects::shadowOf(done.after, *done.after.find(group));
  };
  const auto opacityOf = [](const effects::Shadow& shadow) {
    return std::to_string(shadow.opacityInPercent());
  };
  const auto constant = [&](const char* name, auto value) {
    return macro.Constant(name, int(value));
  };
  forEachGroup(
      macro, done, groups,
      {"CreateDropShadow",
       [&](NodeId group) {
         // CreateDropShadow takes the whole record by position, so nothing has to be completed
         // afterwards.
         const effects::Shadow now = recordOf(group);
         return joined(
             constant("kvtDropShadowType", now.type), ", ", opacityOf(now), ", ",
             std::to_string(now.feather), ", ", macro.Width(now.offset.x), ", ",
             macro.Height(now.offset.y), ", ", macro.Colour(now.colour), ", ",
             constant("kvtFeatherType", now.featherType), ", ", constant("kvtEdgeType", now.edge),
             ", ", numberText(upright - toDegrees(now.angle)), ", ", numberText(now.stretch), ", ",
             std::to_string(now.fade), ", ", constant("kvtMergeMode", now.mergeMode));
       }},
      [&](NodeId group, NodeId control) {
        const effects::Shadow now = recordOf(group);
        const auto before = effects::shadowOf(done.before, *done.before.find(group));
        const effects::Shadow old = before.value_or(effects::Shadow());
        Changes changes(macro);
        changes.add("Type", old.type, now.type, chosen(macro, "kvtDropShadowType"));
        // The two parts of the offset are compared apart: a shadow moved only sideways keeps its
        // OffsetY, also on other objects for which the macro runs.
        changes.add("OffsetX", old.offset.x, now.offset.x, wide(macro));
        changes.add("OffsetY", old.offset.y, now.offset.y,
                    [&](auto value) { return " = " + macro.Height(value); });
        // Opacity is compared in the percentage that is written, so a difference that does not
        // show there gives no line.
        changes.add("Opacity", old.opacityInPercent(), now.opacityInPercent(), whole);
        changes.add("Feather", old.feather, now.feather, whole);
        changes.add("FeatherType", old.featherType, now.featherType,
                    chosen(macro, "kvtFeatherType"));
        changes.add("EdgeType", old.edge, now.edge, chosen(macro, "kvtEdgeType"));
        changes.add("Angle", old.angle, now.angle,
                    [](auto angle) { return " = " + numberText(upright - toDegrees(angle)); });
        changes.add("Stretch", old.stretch, now.stretch,
                    [](double value) { return " = " + numberText(value); });
        changes.add("Fade", old.fade, now.fade, whole);
        changes.add("Color", old.colour, now.colour, coloured(macro));
        changes.add("MergeMode", old.mergeMode, now.mergeMode, chosen(macro, "kvtMergeMode"));
        changes.write(macro.GetEffectPath(group, control) + ".DropShadow");
      });
}

void writeShadow(VBARecord& macro, const Done& done, const char*) {
  writeShadows(macro, done, idsOf(done.as<IDrawDropShadowData>().groups));
}

namespace {

// Lights count from 0 here and from 1 in macros. Index 0 with place 3 and strength 50 gives
// "SetLight 1, 3, 50"; index 1 without strength gives "LightPresent(2) = False". The text starts
// with the member, and callers add the dot where they need one.
std::string lightText(std::size_t index, const effects::Extrusion::Light& light) {
  const std::string number = std::to_string(index + 1);
  return light.strength > 0 ? joined("SetLight ", number, ", ", std::to_string(light.place), ", ",
                                     std::to_string(light.strength))
                            : joined("LightPresent(", number, ") = False");
}
/// In the parts that the object takes, which turn the other way.
std::string turnText(const effects::Turn& turn) {
  // A part of 0.25 is written as -25. Subtracting from 0 instead of changing the sign keeps a part
  // of 0 from becoming a negative zero.
  const auto part = [](double value) { return numberText(0 - value * 100); };
  return joined(" ", part(turn.x), ", ", part(turn.y), ", ", part(turn.z));
}
// The kind of point decides what its numbers mean: places on the page for onPage, otherwise
// distances. The text must therefore go together with the same VanishingPoint.Type.
std::pair<std::string, std::string> pointOf(const VBARecord& macro, const effects::Extrusion& now) {
  return now.pointKind == effects::Extrusion::PointKind::onPage
             ? std::pair(macro.X(now.point.x), macro.Y(now.point.y))
             : std::pair(macro.Width(now.point.x), macro.Height(now.point.y));
}

/// A body whose length was typed keeps its own direction, and so do others for which the macro
/// runs. Along other axes the same length may be seen shorter or longer.
void writeLengthOfBody(VBARecord& macro, const std::string& point, const effects::Extrusion& now,
                       double typed) {
  constexpr std::string_view growth = "growth";
  const double seen = length(RealPoint(now.point));
  macro.BeginWith(point);
  // The macro divides the wanted length by the one it finds. A point at 30, 40 has length 50, so
  // for a wanted 100 growth is 2 and the point goes to 60, 80 in its own direction.
  macro.WriteLine(growth, " = ", macro.Typed(seen), " / Sqr(.PositionX ^ 2 + .PositionY ^ 2)");
  const auto axes = macro.version().data().drawingProfile.axes();
  // Tells whether the recorded body ran along an axis of the drawing and was seen at just the
  // scale of that axis, within a thousandth. Only then are there lines for other axes; a turned
  // body gets none.
  const bool isAlongAxis = !now.isTurned() && std::ranges::any_of(axes, [&](RealPoint axis) {
    return isAlong(now.point, axis) && std::abs(seen / typed - length(axis)) < 1e-3;
  });
  for (const RealPoint axis : axes) {
    // The factor between the other axis and the recorded one. If 100 was typed and seen as 100, an
    // axis of length 0.5 gives 0.5, and bodies along it get half the growth. Axes with a factor of
    // 1 need no line, the recorded one among them.
    const double other = length(axis) * typed / seen;
    if (!isAlongAxis || std::abs(other - 1) < 1e-3) continue;
    const RealPoint way = unit(axis);
    // The products give the distance of the point from the line of the axis, and growth scales it
    // to the new length. Below a tenth of that length, or about 6 degrees, the body counts as
    // lying along the axis. Abs admits both directions.
    macro.WriteLine("If Abs(.PositionX * ", numberText(way.y), " - .PositionY * ",
                    numberText(way.x), ") * ", growth, " < ", macro.Typed(seen / 10), " Then ",
                    growth, " = ", growth, " * ", numberText(other));
  }
  // Both parts use the growth worked out above, not a fresh quotient, which would already see the
  // changed PositionX.
  macro.WriteLine(".PositionX = .PositionX * ", growth);
  macro.WriteLine(".PositionY = .PositionY * ", growth);
  macro.EndWith();
}

void writeChangedExtrusion(VBARecord& macro, const std::string& effect,
                           const effects::Extrusion& old, const effects::Extrusion& now,
                           double typedLength) {
  Changes changes(macro);
  // A typed length is written as a rule for each body instead of a fixed point, and goes out at
  // once, ahead of the changes collected below. It applies only to a point on the object.
  if (typedLength > 0 && now.pointKind == effects::Extrusion::PointKind::onObject) {
    writeLengthOfBody(macro, effect + ".VanishingPoint", now, typedLength);
  } else if (old.pointKind != now.pointKind || old.point != now.point) {
    const auto [x, y] = pointOf(macro, now);
    // The type goes first because the positions are read by it. Both positions are set even if one
    // stayed the same, as the numbers of the old type would not fit the new one.
    changes.add("VanishingPoint.Type", old.pointKind, now.pointKind,
                chosen(macro, "kvtExtrudeVPType"));
    changes.set("VanishingPoint.PositionX", " = " + x);
    changes.set("VanishingPoint.PositionY", " = " + y);
  }
  changes.add("Type", old.type, now.type, chosen(macro, "kvtExtrudeType"));
  changes.add("Depth", old.depth, now.depth, whole);
  changes.add("BaseColor", old.colour, now.colour, coloured(macro));
  changes.add("ShadingColor", old.shade, now.shade, coloured(macro));
  changes.add("BevelDepth", old.bevelDepth, now.bevelDepth, wide(macro));
  changes.add("BevelAngle", old.bevelAngle, now.bevelAngle,
              [](Angle angle) { return " = " + numberText(toDegrees(angle)); });
  changes.add("BevelColor", old.bevelColour, now.bevelColour, coloured(macro));
  // The record says the opposite of the property, so both values are turned round before they are
  // compared.
  changes.add("BevelWithExtrusion", !old.isOnlyBevel, !now.isOnlyBevel, flag);
  // Others change these, too.
  const bool isColoured =
      old.colour != now.colour || old.shade != now.shade || old.bevelColour != now.bevelColour;
  // A new shade alone thus gives ShadingColor and then Shading with the value it already had. The
  // order matters: set before the colours, it could be lost again.
  if (isColoured || old.shading != now.shading)
    changes.set("Shading", chosen(macro, "kvtExtrudeShading")(now.shading));
  if (old.bevelColour != now.bevelColour || old.bevelsAsBody != now.bevelsAsBody)
    changes.set("UseExtrudeColorForBevel", flag(now.bevelsAsBody));
  // Follows BevelWithExtrusion for the same reason, and states the final value even if only that
  // one changed.
  if (old.isOnlyBevel != now.isOnlyBevel || old.hasBevel != now.hasBevel)
    changes.set("UseBevel", flag(now.hasBevel));
  changes.add("UseFullColorRange", old.usesFullRange, now.usesFullRange, flag);
  // Rotate is a method, so its text begins with a blank and not with an equals sign.
  changes.add("Rotate", old.turn, now.turn, &turnText);
  for (std::size_t i = 0; i < now.lights.size(); ++i)
    if (old.lights[i] != now.lights[i]) changes.set("", lightText(i, now.lights[i]));
  changes.write(effect);
}

}  // namespace

static void writeExtrusions(VBARecord& macro, const Done& done, const Objects& groups,
                            double length) {
  // The variable used by writeLengthOfBody is declared once for the command, ahead of the groups,
  // and only if a length was typed.
  if (length > 0) macro.DeclareVariable("growth", "Double");
  const auto recordOf = [&](NodeId group) {
    return *effects::extrusionOf(done.after, *done.after.find(group));
  };
  const auto constant = [&](const char* name, auto value) {
    return macro.Constant(name, int(value));
  };
  forEachGroup(macro, done, groups,
               {"CreateExtrude",
                [&](NodeId group) {
                  // Only what CreateExtrude takes by position stands here; the rest of the record
                  // is written by the function after it.
                  const effects::Extrusion now = recordOf(group);
                  const auto [pointX, pointY] = pointOf(macro, now);
                  return joined(
                      constant("kvtExtrudeType", now.type), ", ",
                      constant("kvtExtrudeVPType", now.pointKind), ", ", pointX, ", ", pointY, ", ",
                      numberText(now.depth), ", ", constant("kvtExtrudeShading", now.shading), ", ",
                      macro.Colour(now.colour), ", ", macro.Colour(now.shade), ", ",
                      macro.Width(now.bevelDepth), ", ", numberText(toDegrees(now.bevelAngle)),
                      ", ", macro.Colour(now.bevelColour), ", ", boolText(now.isOnlyBevel));
                },
                [&](NodeId group, const std::string& effect) {
                  // Completes a new body with what the call had no place for. The lights are
                  // written one and all, also those that are off, so that the result does not
                  // depend on the lights a new body starts with.
                  const effects::Extrusion now = recordOf(group);
                  macro.BeginWith(effect + ".Extrude");
                  macro.WriteLine(".UseBevel = ", boolText(now.hasBevel));
                  macro.WriteLine(".UseFullColorRange = ", boolText(now.usesFullRange));
                  macro.WriteLine(".UseExtrudeColorForBevel = ", boolText(now.bevelsAsBody));
                  if (!now.turn.isNone()) macro.WriteLine(".Rotate", turnText(now.turn));
                  for (std::size_t i = 0; i < now.lights.size(); ++i)
                    macro.WriteLine(".", lightText(i, now.lights[i]));
                  macro.EndWith();
                }},
               [&](NodeId group, NodeId control) {
                 const auto before = effects::extrusionOf(done.before, *done.before.find(group));
                 // The typed length reaches only bodies that were there before. New ones are
                 // created with the point from their record.
                 writeChangedExtrusion(macro, macro.GetEffectPath(group, control) + ".Extrude",
                                       before.value_or(effects::Extrusion()), recordOf(group),
                                       length);
               });
}

void writeExtrusion(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawExtrudeData>();
  writeExtrusions(macro, done, idsOf(data.groups), data.length);
}

// Recolouring names objects, not effects, so the groups are sought by kind. The writers then pass
// over those whose details stayed the same.
void writeRecolouredEffects(VBARecord& macro, const Done& done) {
  const auto groupsOf = [&](document::PathType kind) {
    Objects groups;
    for (const NodeId id : done.objects) {
      const NodeId group = effectFor(done.before, *done.before.find(id), kind);
      // Several of the objects may belong to one effect, which must be written only once.
      if (group != noNode && std::ranges::count(groups, group) == 0) groups.push_back(group);
    }
    return groups;
  };
  using document::PathType;
  writeContours(macro, done, groupsOf(PathType::contour));
  // A length of 0 means that none was typed, so the vanishing point is not rewritten by length.
  writeExtrusions(macro, done, groupsOf(PathType::extrude), 0);
  writeShadows(macro, done, groupsOf(PathType::dropShadow));
}

void writeEffectClearing(VBARecord& macro, const Done& done, const char*) {
  using document::PathType;
  // Pairs each kind with its number in kvtEffectType. Extrusions and bevels share the number 1.
  constexpr std::pair<PathType, int> types[] = {{PathType::blend, 0},
                                                {PathType::extrude, 1},
                                                {PathType::bevel, 1},
                                                {PathType::contour, 6},
                                                {PathType::dropShadow, 5}};
  const auto kind = done.as<IDrawEffectClearData>().kind;
  const auto type = std::ranges::find(types, kind, &std::pair<PathType, int>::first);
  // Kinds that are not in the table cannot be told to a macro.
  if (type == std::end(types)) throw Unrecordable();
  Objects controls;
  for (const NodeId id : done.objects) {
    const document::Node& node = *done.before.find(id);
    // The group of another effect does not mean this one.
    if (effectFor(done.before, node, kind) == noNode) continue;
    // ClearEffect is called on a shape that carries the effect. A chosen group is replaced by its
    // first control, while another object stands for itself.
    const Objects of = document::isEffectGroup(node) ? document::controlsOf(node) : Objects{id};
    // If both a group and its first control are chosen, they lead to the same shape, which is
    // listed once.
    if (!of.empty() && std::ranges::count(controls, of.front()) == 0)
      controls.push_back(of.front());
  }
  macro.RecordSelectionCall(controls,
                            "ClearEffect " + macro.Constant("kvtEffectType", type->second));
}
