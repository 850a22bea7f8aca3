#include "module/finding/Details.h"

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/LensParts.h"
#include "module/selection/ObjectKinds.h"
#include "names/texts/effects.h"
#include "names/texts/finding.h"
#include "names/texts/text.h"
#include "panels/ColourNames.h"
#include "tools/dimension/DimensionLines.h"

namespace finding {

namespace {

/// In the scale of the drawing.
auto lengthIn(Unit unit) {
  return [unit](double length) {
    const NumberFormat drawn = drawnLength(unitsInUse(), {});
    return units::format(length * drawn.scale, unit, {}, drawn.resolution);
  };
}

std::string angleText(double degrees) {
  return units::format(degrees, Unit::degree);
}

std::string numbered(const std::string& id, int number) {
  return loadString(id + std::to_string(number));
}

/// The name of an entry in a list, within a sentence.
std::string nameOf(TextId entry) {
  const std::u32string letters = toUtf32(loadString(entry));
  return toLower(toUtf8(letters.substr(0, 1))) + toUtf8(letters.substr(1));
}

class Phrases {
 public:
  template <class Value, class Words>
  Phrases& say(const Condition<Value>& condition, TextId pattern, Words&& words) {
    if (condition.isOn) add(filled(loadString(pattern), {words(condition.value)}));
    return *this;
  }
  Phrases& say(const Condition<std::string>& condition, TextId pattern) {
    return say(condition, pattern, [](const std::string& text) { return text; });
  }
  Phrases& say(const Condition<int>& condition, TextId pattern) {
    return say(condition, pattern, [](int number) { return std::to_string(number); });
  }
  Phrases& count(const Condition<int>& condition, TextId one, TextId several) {
    return say(condition, condition.value == 1 ? one : several);
  }
  Phrases& say(const Condition<colour::Colour>& condition, TextId pattern) {
    return say(condition, pattern, &panels::nameOf);
  }
  Phrases& say(const Condition<bool>& condition, TextId yes, TextId no) {
    if (condition.isOn) add(loadString(condition.value ? yes : no));
    return *this;
  }
  /// "more than 0.5 mm", or the value alone.
  template <class Value, class Words>
  Phrases& compare(const Compared<Value>& condition, TextId pattern, Words&& words) {
    return say(condition, pattern, [&](const Value& value) {
      const std::string text = words(value);
      return condition.comparison == Comparison::equal
                 ? text
                 : filled(
                       loadString(condition.comparison == Comparison::more ? texts::searchMoreThan
                                                                           : texts::searchLessThan),
                       {text});
    });
  }
  Phrases& size(const SizeTest& test) {
    return say(test.width, texts::searchSayWidth, lengthIn(test.width.unit))
        .say(test.height, texts::searchSayHeight, lengthIn(test.height.unit));
  }
  void add(std::string phrase) { all.push_back(std::move(phrase)); }

  std::vector<std::string> all;
};

template <class Number>
auto numberedFrom(const char* id) {
  return [id](Number number) { return numbered(id, int(number)); };
}

constexpr TextId lineNames[] = {texts::textNone,
                                texts::textLineThin,
                                texts::textLineThinWords,
                                texts::textLineThick,
                                texts::textLineThickWords,
                                texts::textLineDoubled,
                                texts::textLineDoubledWords};
constexpr TextId alignmentNames[] = {texts::textNone,      texts::textLeft,
                                     texts::textCentre,    texts::textRight,
                                     texts::textJustified, texts::textAllJustified};
constexpr TextId capitalNames[] = {texts::textAsTyped, texts::textSmallCapitals,
                                   texts::textAllCapitals};
constexpr TextId elevationNames[] = {texts::textOnLine, texts::textSuperscript,
                                     texts::textSubscript};
constexpr TextId envelopeNames[] = {texts::envelopeHorizontal, texts::envelopeVertical,
                                    texts::envelopeBoth};

template <std::size_t count>
auto namedBy(const TextId (&names)[count]) {
  return [&names](auto value) { return nameOf(names[std::size_t(value)]); };
}

void addLine(Phrases& phrases, const Condition<text::LineKind>& line, TextId pattern, TextId none) {
  if (line.isOn && line.value == text::LineKind::none) return phrases.add(loadString(none));
  phrases.say(line, pattern, namedBy(lineNames));
}

void addWords(Phrases& phrases, const WordTest& test) {
  phrases.say(test.words, texts::searchSayWords);
  if (test.words.isOn && test.matchesCase) phrases.add(loadString(texts::searchWithCase));
}

void addLetters(Phrases& phrases, const LetterTest& test) {
  addWords(phrases, test);
  phrases.say(test.family, texts::searchSayFont)
      .say(test.size, texts::searchSaySize,
           [&](std::int32_t size) { return units::format(size, test.size.unit); })
      .say(test.style, texts::searchSayFontStyle, &fontStyleName)
      .say(test.alignment, texts::searchSayAlignment, namedBy(alignmentNames));
  addLine(phrases, test.underline, texts::searchSayUnderline, texts::searchSayNoUnderline);
  addLine(phrases, test.strikeout, texts::searchSayStrikeout, texts::searchSayNoStrikeout);
  addLine(phrases, test.overline, texts::searchSayOverline, texts::searchSayNoOverline);
  if (test.capitals.isOn) phrases.add(namedBy(capitalNames)(test.capitals.value));
  if (test.elevation.isOn) phrases.add(namedBy(elevationNames)(test.elevation.value));
}

void addDecimals(Phrases& phrases, const Condition<int>& precision) {
  phrases.count(precision, texts::searchSayOneDecimal, texts::searchSayPrecision);
}

void addStyle(Phrases& phrases, const LinearDimensionTest& test) {
  phrases.say(test.style, texts::searchSayNumberStyle, numberedFrom<int>("search.number-style-"));
  if (!test.style.isOn || test.style.value != tools::fractionStyle)
    return addDecimals(phrases, test.precision);
  phrases.say(test.precision, texts::searchSayFractions,
              [](int power) { return std::to_string(1 << power); });
}

void addAngles(Phrases& phrases, const EllipseTest& test) {
  if (!test.shape.isOn || test.shape.value == EllipseTest::Shape::whole || !test.hasAngles) return;
  phrases.add(filled(loadString(texts::searchSayAngles),
                     {angleText(toDegrees(test.start)), angleText(toDegrees(test.end))}));
  phrases.add(loadString(test.isClockwise ? texts::searchClockwise : texts::searchAnticlockwise));
}

}  // namespace

const WPrefsDoc& unitsInUse() {
  static const WPrefsDoc usual;
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? document->version().preferences() : usual;
}

std::vector<std::string> detailsOf(const CFindInfo& info, Kind kind) {
  Phrases phrases;
  switch (kind) {
    case Kind::curve:
      phrases.compare(info.curve.nodes,
                      info.curve.nodes.value == 1 ? texts::searchSayOneNode : texts::searchSayNodes,
                      [](std::uint32_t count) { return std::to_string(count); });
      break;
    case Kind::rectangle:
      phrases
          .compare(info.rectangle.roundness,
                   info.rectangle.isForAllCorners ? texts::searchSayAllCorners
                                                  : texts::searchSayAnyCorner,
                   [](int percent) { return std::to_string(percent); })
          .size(info.rectangle.size);
      break;
    case Kind::ellipse:
      if (info.ellipse.shape.isOn)
        phrases.add(numbered("search.ellipse-", int(info.ellipse.shape.value)));
      addAngles(phrases, info.ellipse);
      phrases.size(info.ellipse.size);
      break;
    case Kind::polygon:
      if (info.polygon.shape.isOn)
        phrases.add(numbered("search.polygon-", int(info.polygon.shape.value)));
      phrases.say(info.polygon.corners, texts::searchSayPoints)
          .say(info.polygon.sharpness, texts::searchSaySharpness)
          .size(info.polygon.size);
      break;
    case Kind::artisticText:
      addLetters(phrases, info.artisticText);
      break;
    case Kind::paragraphText:
      addLetters(phrases, info.paragraphText);
      break;
    case Kind::textOnPath:
      addLetters(phrases, info.textOnPath);
      break;
    case Kind::linearDimension:
      phrases.compare(info.linearDimension.distance, texts::searchSayDistance,
                      lengthIn(info.linearDimension.distance.unit));
      addStyle(phrases, info.linearDimension);
      phrases.say(info.linearDimension.prefix, texts::searchSayPrefix)
          .say(info.linearDimension.suffix, texts::searchSaySuffix);
      break;
    case Kind::angularDimension:
      phrases.compare(info.angularDimension.angle, texts::searchSayAngle, &angleText);
      addDecimals(phrases, info.angularDimension.precision);
      phrases.say(info.angularDimension.prefix, texts::searchSayPrefix)
          .say(info.angularDimension.suffix, texts::searchSaySuffix);
      break;
    case Kind::callout:
      addWords(phrases, info.callout);
      break;
    case Kind::bitmap:
      if (info.bitmap.isOn) phrases.add(numbered("search.mode-", int(info.bitmap.value)));
      break;
    case Kind::embedded:
      if (info.embedded.isOn) phrases.add(info.embedded.value);
      break;
    default:
      break;
  }
  return std::move(phrases.all);
}

std::vector<std::string> detailsOf(const CFindInfo& info, Effect effect) {
  Phrases phrases;
  switch (effect) {
    case Effect::envelope:
      phrases.say(info.envelopeMode, texts::searchSayEnvelopeMode, namedBy(envelopeNames));
      break;
    case Effect::blend:
      phrases.count(info.blend.steps, texts::searchSayOneStep, texts::searchSaySteps)
          .say(info.blend.angle, texts::searchSayRotation,
               [](Angle angle) { return angleText(toDegrees(angle)); })
          .say(info.blend.isLoop, texts::searchSayLoop, texts::searchSayNoLoop)
          .say(info.blend.isStraight, texts::searchSayDirect, texts::searchSayRound);
      break;
    case Effect::extrusion:
      if (info.extrusion.type.isOn)
        phrases.add(numbered("search.extrusion-", info.extrusion.type.value));
      phrases.say(info.extrusion.depth, texts::searchSayDepth)
          .say(info.extrusion.pointKind, texts::searchSayPoint, numberedFrom<int>("search.point-"))
          .count(info.extrusion.lights, texts::searchSayOneLight, texts::searchSayLights)
          .say(info.extrusion.hasBevel, texts::searchSayBevel, texts::searchSayNoBevel);
      break;
    case Effect::contour:
      if (info.contour.direction.isOn)
        phrases.add(numbered("search.contour-", int(info.contour.direction.value)));
      phrases.say(info.contour.offset, texts::searchSayOffset, lengthIn(info.contour.offset.unit))
          .count(info.contour.steps, texts::searchSayOneStep, texts::searchSaySteps)
          .say(info.contour.isStraight, texts::searchSayDirect, texts::searchSayRound);
      break;
    case Effect::lens:
      if (info.lens.kind.isOn) {
        phrases
            .say(info.lens.kind, texts::searchSayType,
                 [](fills::LensKind kind) { return nameOf(partsOf(kind).name); })
            .say(info.lens.rate, texts::searchSayAmount)
            .say(info.lens.first, texts::searchSayFirstColour)
            .say(info.lens.second, texts::searchSaySecondColour);
      }
      phrases.say(info.lens.isFrozen, texts::searchSayFrozen, texts::searchSayNotFrozen);
      break;
    case Effect::transparency:
      if (info.transparency.isOn)
        phrases.add(numbered("search.transparency-", int(info.transparency.value)));
      break;
    case Effect::distortion: {
      const std::pair<bool, TextId> parts[] = {{info.distortion.isPush, texts::searchSayPush},
                                               {info.distortion.isZigzag, texts::searchSayZigzag},
                                               {info.distortion.isRandom, texts::searchSayRandom},
                                               {info.distortion.isSmooth, texts::searchSaySmooth},
                                               {info.distortion.isLocal, texts::searchSayLocal},
                                               {info.distortion.isTwist, texts::searchSayTwist}};
      for (const auto& [isThere, name] : parts) {
        if (isThere) phrases.add(loadString(name));
      }
      break;
    }
    default:
      break;
  }
  return std::move(phrases.all);
}

std::vector<std::string> detailsOf(const UniformTest& test) {
  Phrases phrases;
  phrases.say(test.colour, texts::searchSayColour)
      .say(test.overprints, texts::searchSayOverprints, texts::searchSayKnocksOut);
  return std::move(phrases.all);
}

std::vector<std::string> detailsOf(const OutlineTest& test) {
  Phrases phrases;
  phrases
      .compare(test.width, texts::searchSayWidth,
               [&](std::int32_t width) {
                 return units::format(width, test.width.unit, {}, rulerResolution(unitsInUse()));
               })
      .say(test.colour, texts::searchSayColour)
      .say(test.isBehindFill, texts::searchSayBehind, texts::searchSayFront)
      .say(test.scalesWithObject, texts::searchSayScales, texts::searchSayFixed)
      .say(test.overprints, texts::searchSayOverprints, texts::searchSayKnocksOut)
      .say(test.cap, texts::searchSayCaps, numberedFrom<geometry::Cap>("search.cap-"));
  return std::move(phrases.all);
}

}  // namespace finding
