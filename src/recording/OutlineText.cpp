#include <map>

#include "document/operations/Properties.h"
#include "fills/Halftone.h"
#include "fills/Library.h"
#include "fills/WideLine.h"
#include "module/automation/coVGOutline.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

using fills::Outline;
using fills::OutlineKind;

std::string outlineStyleText(const Outline& outline) {
  const int place = fills::Library::ofProgram().styleOf(outline);
  if (outline.kind == OutlineKind::enhanced)
    return joined("EnhancedOutlines(", std::to_string(std::max(place, 0) + 1), ")");
  if (outline.kind != OutlineKind::dashed || place >= 0 || outline.dashes.size() < 2)
    return joined("OutlineStyles(", std::to_string(std::max(place, 0)), ")");
  const auto elements = outline.dashes.elements();
  const std::vector<int> lengths(elements.begin(), elements.end() - elements.size() % 2);
  return joined("CreateOutlineStyle(", std::to_string(lengths.size() / 2), ", ", arrayText(lengths),
                ")");
}

std::string screenText(const fills::Screen& screen) {
  const fills::DotShape* const shape = fills::shapeOf(screen);
  return joined("SetProperties ", textLiteral(shape ? shape->name : "Default"), ", ",
                numberText(toDegrees(screen.angle)), ", ", std::to_string(screen.frequency));
}

namespace {

struct Argument {
  const char* name;
  std::string value;  // empty: stays as it is
};

/// Few are named; many stand at their places, with gaps for those that stay as they are.
std::string listOf(const std::vector<Argument>& arguments) {
  const auto count =
      std::ranges::count_if(arguments, [](const Argument& each) { return !each.value.empty(); });
  constexpr int mostNamed = 3;
  std::string list;
  int written = 0;
  for (std::size_t place = 0; place < arguments.size() && written < count; ++place) {
    const auto& [name, value] = arguments[place];
    if (count > mostNamed) {
      list += joined(place > 0 ? ", " : "", value);
    } else if (!value.empty()) {
      list += joined(written > 0 ? ", " : "", std::size_t(written) < place ? name : "",
                     std::size_t(written) < place ? ":=" : "", value);
    }
    written += !value.empty();
  }
  return list;
}

std::string arrowText(int number) {
  return joined("ArrowHeads(", std::to_string(number), ")");
}

}  // namespace

std::string outlineArguments(const VBARecord& macro, const Outline& outline, WOutlineFlags parts) {
  using F = WOutlineFlags;
  const bool hasKind = parts.has(F::type);
  std::vector<Argument> arguments;
  if (hasKind && outline.isNone()) {
    arguments = {{"Width", "0"}};
  } else {
    const WOutlineHandle pen(outline);
    const auto add = [&](const char* name, bool isSet, auto&& text) {
      arguments.push_back({name, isSet ? text() : std::string()});
    };
    const auto dotLength = outline.dotLength ? outline.dotLength : outline.width;
    add("Width", parts.has(F::width), [&] { return macro.Width(outline.width); });
    add("Style", hasKind, [&] { return outlineStyleText(outline); });
    add("Color", parts.has(F::colour), [&] { return macro.Colour(outline.colour); });
    add("StartArrow", parts.has(F::startArrow), [&] { return arrowText(pen.GetLeftArrowStyle()); });
    add("EndArrow", parts.has(F::endArrow), [&] { return arrowText(pen.GetRightArrowStyle()); });
    add("BehindFill", parts.has(F::behindFill), [&] { return boolText(outline.behindFill); });
    add("ScaleWithShape", parts.has(F::scaleWithObject),
        [&] { return boolText(outline.scalesWithObject); });
    add("LineCaps", parts.has(F::caps),
        [&] { return macro.Constant("kvtOutlineLineCaps", int(outline.cap)); });
    add("LineJoin", parts.has(F::join),
        [&] { return macro.Constant("kvtOutlineLineJoin", int(outline.join)); });
    add("NibAngle", parts.has(F::nibAngle),
        [&] { return numberText(toDegrees(outline.nibAngle)); });
    add("NibStretch", parts.has(F::nibStretch), [&] { return std::to_string(outline.nibStretch); });
    add("DashDotLength",
        parts.has(F::dotLength) && (!hasKind || outline.kind == OutlineKind::dashed),
        [&] { return macro.Width(double(dotLength) * outline.dashes.sum()); });
    add("PenWidth",
        parts.has(F::penWidth) && (!hasKind || outline.kind == OutlineKind::enhanced) &&
            outline.wideLine,
        [&] { return macro.Width(outline.wideLine->penWidth); });
  }
  return listOf(arguments);
}

void RecordOutline(VBARecord& macro, const Objects& objects, const Outline& outline,
                   WOutlineFlags parts, unsigned how) {
  if (const std::string list = outlineArguments(macro, outline, parts); !list.empty()) {
    macro.RecordSelectionCall(objects, "Outline.SetProperties " + list,
                              "SetOutlineProperties " + list, how);
  }
  if (parts.has(WOutlineFlags::screen) && outline.colour.isSpot() && !outline.isNone()) {
    macro.RecordSelectionCall(objects, "Outline.PSScreen." + screenText(outline.screen), {},
                              VBARecord::noRange);
  }
}

void RecordKeptOutline(VBARecord& macro, const Objects& objects, const Outline& outline,
                       WOutlineFlags parts, unsigned how) {
  using F = WOutlineFlags;
  const bool changesScale = parts.has(F::scaleWithObject);
  const bool changesWidth = parts.has(F::width) || changesScale;
  const bool changesAngle = parts.has(F::nibAngle) || changesScale;
  Objects outlined;
  if (!outline.isNone() && (changesWidth || changesAngle)) {
    macro.Need(objects);
    outlined = document::outlinesMeant(macro.version(), objects, outline, parts);
  }
  WOutlineFlags told = parts;
  std::map<std::pair<std::int32_t, Angle>, Objects> alike;
  for (const document::NodeId id : outlined) {
    const document::Node& object = macro.node(id);
    Outline own = object.outline ? *object.outline : Outline::none();
    const Outline before = outlineOnPage(own, object);
    update(own, outline, parts);
    if (own.isNone()) continue;
    const Outline now = outlineOnPage(std::move(own), object);
    // In a macro a line looks as before when it begins to scale with its object.
    if (changesScale && before.width != now.width) told.add(F::width);
    if (changesScale && before.nibAngle != now.nibAngle) told.add(F::nibAngle);
    alike[{changesWidth ? now.width : 0, changesAngle ? now.nibAngle : 0}].push_back(id);
  }

  Outline shown = outline;
  if (shown.dotLength == 0) shown.dotLength = outline.width;
  if (alike.empty()) RecordOutline(macro, objects, shown, told, how);
  for (const auto& [nib, own] : alike) {
    std::tie(shown.width, shown.nibAngle) = nib;
    RecordOutline(macro, alike.size() > 1 ? own : objects, shown, told, how);
  }
}

// ---- Operations

namespace {

bool hasOutline(const document::Node* node) {
  return node && document::hasOutline(*node);
}

/// Another pen may take the place of one that was printed over all.
void recordOverprint(VBARecord& macro, const Done& done) {
  Objects changed;
  const Objects objects = document::objectsBelow(done.before, done.objects);
  for (const document::NodeId id : objects) {
    const auto &before = done.before.find(id)->outline, &after = done.after.find(id)->outline;
    if (before && after && before->overprints && !after->overprints) changed.push_back(id);
  }
  if (changed.empty()) return;
  if (changed.size() == objects.size()) changed = done.objects;
  macro.RecordSelectionCall(changed, "OverprintOutline = False", {}, VBARecord::noRange);
}

/// Where only some have an outline, a range would give all its shapes one.
unsigned howToCall(const Done& done) {
  const Objects objects = document::objectsBelow(done.before, done.objects);
  const auto lines = std::ranges::count_if(
      objects, [&](document::NodeId id) { return hasOutline(done.before.find(id)); });
  return lines == 0 || std::size_t(lines) == objects.size() ? VBARecord::anyhow
                                                            : VBARecord::noRange;
}

/// Objects that had no outline, and have one now. What has none that had one is told as a whole.
Objects appeared(const Done& done) {
  Objects all;
  for (const document::NodeId id : done.objects) {
    const Objects below = document::objectsBelow(done.before, {id});
    Objects bare;
    std::ranges::copy_if(below, std::back_inserter(bare), [&](document::NodeId each) {
      return !hasOutline(done.before.find(each)) && hasOutline(done.after.find(each));
    });
    const bool isWhole = std::ranges::none_of(
        below, [&](document::NodeId each) { return hasOutline(done.before.find(each)); });
    if (isWhole && !bare.empty()) bare = {id};
    all.insert(all.end(), bare.begin(), bare.end());
  }
  return all;
}

/// Where no object had an outline, they get one with all that belongs to it. False for others.
bool recordAppearance(VBARecord& macro, const Done& done) {
  if (appeared(done).empty()) return false;
  const Objects objects = document::objectsBelow(done.after, done.objects);
  const auto first = std::ranges::find_if(
      objects, [&](document::NodeId id) { return hasOutline(done.after.find(id)); });
  RecordKeptOutline(macro, done.objects, *done.after.find(*first)->outline, WOutlineFlags::all());
  recordOverprint(macro, done);
  return true;
}

}  // namespace

void writeOutline(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPenOutlineData>();
  WOutlineFlags parts = data.parts;
  // Where no object has an outline, a macro that sets the width would give them one.
  const auto isOutlined = [&](document::NodeId id) { return hasOutline(done.after.find(id)); };
  if (std::ranges::none_of(document::objectsBelow(done.after, done.objects), isOutlined) &&
      !parts.has(WOutlineFlags::type))
    parts.remove(WOutlineFlags::width);
  RecordKeptOutline(macro, done.objects, data.outline.GetCGEOutline(), parts, howToCall(done));
  // Of what is selected, macros change those alone that have an outline.
  const Objects others = howToCall(done) == VBARecord::noRange ? appeared(done) : Objects();
  if (!others.empty())
    RecordKeptOutline(macro, others, data.outline.GetCGEOutline(), WOutlineFlags::all());
  recordOverprint(macro, done);
}

void writeOutlineColour(VBARecord& macro, const Done& done, const char*) {
  if (recordAppearance(macro, done)) return;
  const colour::Colour& colour = done.as<IDrawOutlineData>().colour;
  const bool isNone = colour.isNone();
  macro.RecordSelectionCall(
      done.objects,
      isNone ? "Outline.Type = kvtNoOutline" : "Outline.Color" + macro.ColourAssign(colour),
      "SetOutlineProperties " + (isNone ? "0" : "Color:=" + macro.Colour(colour)), howToCall(done));
}

void writePen(VBARecord& macro, const Done& done, const char*) {
  if (recordAppearance(macro, done)) return;
  const Outline pen = fills::presetPen(done.as<IDrawPenData>().presetIndex);
  RecordKeptOutline(macro, done.objects, pen,
                    pen.isNone() ? WOutlineFlags::type : WOutlineFlags::width, howToCall(done));
}

void writeOverprint(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawOverprintData>();
  macro.RecordSelectionCall(
      done.objects,
      joined(data.isFill ? "OverprintFill" : "OverprintOutline", " = ", boolText(data.overprints)),
      {}, VBARecord::noRange);
}
