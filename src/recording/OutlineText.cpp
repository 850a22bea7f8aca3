/*
 * Turns the parts of an outline that a step has set into macro text. RecordOutline has
 * outlineArguments collect the values in the order in which SetProperties takes them, and listOf
 * joins them into one argument list. The style's text comes from outlineStyleText, which asks the
 * program's library first. The halftone screen is no argument and becomes a statement of its own
 * after that call.
 */
#include "fills/Halftone.h"
#include "fills/Library.h"
#include "fills/WOutlineHandle.h"
#include "fills/WideLine.h"
#include "module/recording/LookTexts.h"

using fills::Outline;
using fills::OutlineKind;

// The two collections count differently: place 0 in the library is EnhancedOutlines(1) but
// OutlineStyles(0). A negative place, for a style that the library lacks, is raised to 0 first.
std::string outlineStyleText(const Outline& outline) {
  const int place = fills::Library::ofProgram().styleOf(outline);
  if (outline.kind == OutlineKind::enhanced)
    return joined("EnhancedOutlines(", std::to_string(std::max(place, 0) + 1), ")");
  // Only a dashed outline that the library lacks, with at least two lengths, is spelled out below.
  if (outline.kind != OutlineKind::dashed || place >= 0 || outline.dashes.size() < 2)
    return joined("OutlineStyles(", std::to_string(std::max(place, 0)), ")");
  const auto elements = outline.dashes.elements();
  // Lengths count in pairs, so an odd last one is dropped: 3, 1, 2 gives the count 1 and the
  // lengths 3, 1.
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
  // Stops after the last value, so no commas trail behind it.
  for (std::size_t place = 0; place < arguments.size() && written < count; ++place) {
    const auto& [name, value] = arguments[place];
    // Here an empty value still gets its comma: Width, Color, StartArrow and EndArrow give "w, ,
    // c, s, e".
    if (count > mostNamed) {
      list += joined(place > 0 ? ", " : "", value);
    } else if (!value.empty()) {
      // A value needs no name while all before it were written. After a gap, written stays behind
      // place and the rest are named, as VBA takes no unnamed argument after a named one: Width
      // and Color give "w, Color:=c".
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
  // Without an outline the width 0 says it all, and the other parts are left out.
  if (hasKind && outline.isNone()) {
    arguments = {{"Width", "0"}};
  } else {
    const WOutlineHandle pen(outline);
    // The text is made only when isSet holds; PenWidth needs that, since it reads through
    // wideLine.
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
    // A dot length of 0 falls back to the width: width 10 and dashes that sum to 4 give 40. A step
    // that also sets the kind writes this for dashed outlines only.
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

void RecordOutline(VBARecord& macro, const Painted& painted, const Outline& outline,
                   WOutlineFlags parts, unsigned how) {
  if (const std::string list = outlineArguments(macro, outline, parts); !list.empty())
    painted.call(macro, "Outline.SetProperties " + list, "SetOutlineProperties " + list, how);
  // Only spot colours get a screen, and it is written even when the argument list was empty.
  if (parts.has(WOutlineFlags::screen) && outline.colour.isSpot() && !outline.isNone())
    painted.call(macro, "Outline.PSScreen." + screenText(outline.screen), {}, VBARecord::noRange);
}
