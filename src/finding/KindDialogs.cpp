/*
 * Lets the user set what a search asks of one kind of object, such as the corners of a polygon or
 * the font of a text. editDetails picks the dialog for the kind and hands it that kind's part of
 * the search. In each dialog, bind ties the controls to the fields of test, and where conditions
 * depend on each other showRest settles them and brings the controls into line. Bitmaps and
 * embedded files have a single value, so they share a general dialog for one value instead of a
 * class here.
 */
#include <algorithm>

#include "document/EmbeddedFiles.h"
#include "document/Reach.h"
#include "document/Recipe.h"
#include "document/operations/Properties.h"
#include "module/controls/PathPreview.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/DetailDialog.h"
#include "module/finding/DetailDialogs.h"
#include "module/finding/ObjectTest.h"
#include "module/selection/ObjectKinds.h"
#include "names/dialogs/FindAngularDimensions.h"
#include "names/dialogs/FindCallouts.h"
#include "names/dialogs/FindCurves.h"
#include "names/dialogs/FindEllipses.h"
#include "names/dialogs/FindLetters.h"
#include "names/dialogs/FindLinearDimensions.h"
#include "names/dialogs/FindPolygons.h"
#include "names/dialogs/FindRectangles.h"
#include "names/texts/finding.h"
#include "names/texts/text.h"

namespace finding {

namespace {

// The texts keep the order of the ids. The lists below depend on that, since the place of a text
// stands for the value it sets.
std::vector<std::string> textsOf(std::initializer_list<TextId> ids) {
  std::vector<std::string> all;
  for (const TextId id : ids) all.push_back(loadString(id));
  return all;
}

class CFRWDlgCurve : public DetailDialog<CurveTest> {
 public:
  explicit CFRWDlgCurve(const CurveTest& shown) : DetailDialog(dialogs::findCurves, shown) {}

 protected:
  using enum dialogs::FindCurves::Control;

  void bind() override {
    // Node counts go up to the largest 32-bit number, 4,294,967,295, which a double holds exactly.
    constexpr double most = std::numeric_limits<std::uint32_t>::max();
    bindCondition(hasNodes, test.nodes.isOn, {comparison, nodes});
    bindComparison(comparison, test.nodes.comparison);
    // The count starts at 2, the fewest nodes that can be asked for.
    bindCount(nodes, 2, most, test.nodes.value);
  }
};

class CFRWDlgRectangle : public DetailDialog<RectangleTest> {
 public:
  explicit CFRWDlgRectangle(const RectangleTest& shown)
      : DetailDialog(dialogs::findRectangles, shown) {}

 protected:
  using enum dialogs::FindRectangles::Control;

  void bind() override {
    bindCondition(hasRoundness, test.roundness.isOn,
                  {comparison, roundness, allCorners, anyCorner});
    bindComparison(comparison, test.roundness.comparison);
    bindPercent(
        roundness, 0, 100, [this] { return test.roundness.value; },
        [this](int percent) { test.roundness.value = percent; });
    // Two boxes share one flag, and each is the opposite of the other. Ticking anyCorner gives
    // false == true, so isForAllCorners becomes false; clearing it gives false == false, so it
    // becomes true and allCorners is ticked instead.
    for (const bool isAll : {true, false}) {
      bindCheck(
          isAll ? allCorners : anyCorner, [=, this] { return test.isForAllCorners == isAll; },
          [=, this](bool on) { test.isForAllCorners = isAll == on; });
    }
    bindSize(test.size, {hasWidth, width, hasHeight, height});
    bindClear(clear);
  }
};

class CFRWDlgEllipse : public DetailDialog<EllipseTest> {
 public:
  explicit CFRWDlgEllipse(const EllipseTest& shown) : DetailDialog(dialogs::findEllipses, shown) {}

 protected:
  using enum dialogs::FindEllipses::Control;

  void bind() override {
    bindCondition(hasShape, test.shape.isOn, {shape});
    bindList(shape, numberedTexts("search.ellipse-", 3), test.shape.value);
    // No controls are named here because the angles depend on the shape as well; showRest enables
    // them.
    bindCondition(hasAngles, test.hasAngles, {});
    bindAngle(start, 0, 360, test.start);
    bindAngle(end, 0, 360, test.end);
    bindList(direction, textsOf({texts::searchAnticlockwise, texts::searchClockwise}),
             test.isClockwise);
    bindSize(test.size, {hasWidth, width, hasHeight, height});
    bindClear(clear);
  }

  // The angles matter for a pie or an arc, not for a whole ellipse or while the shape is not asked
  // for. The flag itself is kept, so the angles are back when the user returns to a pie. The base
  // class goes first, so that this has the last word on what is enabled.
  void showRest() override {
    ConditionPage::showRest();
    const bool canHaveAngles = test.shape.isOn && test.shape.value != EllipseTest::Shape::whole;
    enableItem(hasAngles, canHaveAngles);
    for (const int id : {start, end, direction}) enableItem(id, canHaveAngles && test.hasAngles);
  }
};

class CFRWDlgPolygon : public DetailDialog<PolygonTest> {
 public:
  explicit CFRWDlgPolygon(const PolygonTest& shown) : DetailDialog(dialogs::findPolygons, shown) {}

 protected:
  using enum dialogs::FindPolygons::Control;

  void bind() override {
    bindCondition(hasShape, test.shape.isOn, {shape});
    bindList(shape, numberedTexts("search.polygon-", 2), test.shape.value);
    bindCondition(hasCorners, test.corners.isOn, {corners});
    bindCount(corners, 3, 500, test.corners.value);
    bindSize(test.size, {hasWidth, width, hasHeight, height});
    bindClear(clear);
    // Ties the preview to the picture control, which has to happen before showRest draws in it.
    preview_.SubclassDlgItem(picture, *this);
  }

  void showRest() override {
    // Lines that pass over corners need five of them.
    constexpr int fewestOfStar = 5;
    // With four corners or fewer a star turns into a plain polygon. This is done before the base
    // class shows the values, so that the list shows the corrected shape.
    if (test.corners.isOn && test.corners.value < fewestOfStar)
      test.shape.value = PolygonTest::Shape::polygon;
    ConditionPage::showRest();
    const bool isStar = test.shape.isOn && test.shape.value == PolygonTest::Shape::star;
    constexpr std::int32_t size = 10'000;
    // The picture follows the corner count even while that is not asked for. A step of 2 draws the
    // star: five corners are joined in the order 1, 3, 5, 2, 4. Equal width and height keep the
    // shape regular.
    preview_.show(document::outlineOf(
        document::Recipe(document::PolygonRecipe{size, size, test.corners.value, isStar ? 2 : 1})));
  }

 private:
  // It is attached to a control of this dialog, so it is a member and lives as long as the dialog
  // object.
  PathPreview preview_;
};

// The place in the list is the precision itself, from 0 to 10. For style 1 it is the power of two
// below the line, so place 3 reads "1/8" and place 10 "1/1024"; for the other styles place 3 reads
// "3".
std::vector<std::string> precisions(int style) {
  constexpr int most = 10;
  std::vector<std::string> all;
  for (int places = 0; places <= most; ++places) {
    all.push_back(style == 1 ? "1/" + std::to_string(1 << places) : std::to_string(places));
  }
  return all;
}

class CFRWDlgLinear : public DetailDialog<LinearDimensionTest> {
 public:
  explicit CFRWDlgLinear(const LinearDimensionTest& shown)
      : DetailDialog(dialogs::findLinearDimensions, shown) {}

 protected:
  using enum dialogs::FindLinearDimensions::Control;

  void bind() override {
    bindCondition(hasDistance, test.distance.isOn, {comparison, distance});
    bindComparison(comparison, test.distance.comparison);
    bindLength(distance, test.distance);
    // The precision can be asked for only together with a style, so its box belongs to this
    // condition.
    bindCondition(hasStyle, test.style.isOn, {style, hasPrecision});
    bindList(style, numberedTexts("search.number-style-", numberStyles), test.style.value);
    // The list of precisions is left out here, as showRest enables it after checking the style
    // too.
    bindCondition(hasPrecision, test.precision.isOn, {});
    bindList(precision, precisions(test.style.value), test.precision.value);
    bindCondition(hasPrefix, test.prefix.isOn, {prefix});
    bindWords(prefix, test.prefix.value);
    bindCondition(hasSuffix, test.suffix.isOn, {suffix});
    bindWords(suffix, test.suffix.value);
    bindClear(clear);
  }

  void showRest() override {
    ConditionPage::showRest();
    // Decimal places and fractions are counted alike, but mean something else.
    if (!test.style.isOn) test.precision.isOn = false;
    CheckDlgButton(hasPrecision, test.precision.isOn);
    enableItem(precision, test.precision.isOn);
    // The exchange notes the present style and gives the one shown before, so the list is refilled
    // just when the style has changed. The place stays the same: 3 decimal places become "1/8".
    if (std::exchange(shownStyle_, test.style.value) == test.style.value) return;
    auto& list = *GetDlgItem<CComboBox>(precision);
    list.SetStrings(precisions(test.style.value));
    list.SetCurSel(test.precision.value);
  }

 private:
  // Starts with a number that is no style, so that the first call fills the list.
  int shownStyle_ = -1;
};

class CFRWDlgAngular : public DetailDialog<AngularDimensionTest> {
 public:
  explicit CFRWDlgAngular(const AngularDimensionTest& shown)
      : DetailDialog(dialogs::findAngularDimensions, shown) {}

 protected:
  using enum dialogs::FindAngularDimensions::Control;

  void bind() override {
    bindCondition(hasAngle, test.angle.isOn, {comparison, angle, measure});
    bindComparison(comparison, test.angle.comparison);
    // The angle is kept in degrees whatever the measure; the format converts it for the box. A
    // value of 90 shows as 100 grads or as 1.571 radians.
    bindValue(angle, formatFor(test.measure), test.angle.value);
    bindList(measure, numberedTexts("search.measure-", 3), test.measure);
    bindCondition(hasPrecision, test.precision.isOn, {precision});
    // Angles have decimal places but no fractions, so any style other than 1 would do here.
    bindList(precision, precisions(0), test.precision.value);
    bindCondition(hasPrefix, test.prefix.isOn, {prefix});
    bindWords(prefix, test.prefix.value);
    bindCondition(hasSuffix, test.suffix.isOn, {suffix});
    bindWords(suffix, test.suffix.value);
    bindClear(clear);
  }

  void showRest() override {
    ConditionPage::showRest();
    auto& box = *GetDlgItem<WNumbox>(angle);
    // The format is replaced just when another measure was chosen, and the box is otherwise left
    // in peace while the user types.
    if (box.format() != formatFor(test.measure)) box.SetFormat(formatFor(test.measure));
  }

 private:
  // The range is in degrees and the scale turns degrees into what is shown. Radians need finer
  // handling, with three decimals and steps of 0.1, since the full circle is only about 6.283.
  static NumberFormat formatFor(AngularDimensionTest::Measure measure) {
    using Measure = AngularDimensionTest::Measure;
    NumberFormat format{.range = {0, 360}, .text = {.decimals = 1}};
    if (measure == Measure::degrees) format.unit = Unit::degree;
    if (measure == Measure::grads) format.scale = 10.0 / 9;
    if (measure == Measure::radians) {
      format.scale = std::numbers::pi / 180;
      format.text.decimals = 3;
      format.increment = 0.1;
    }
    return format;
  }
};

// Serves artistic text, paragraph text and text on a path.
class CFRWDlgText : public DetailDialog<LetterTest> {
 public:
  CFRWDlgText(const LetterTest& shown, Kind kind)
      : DetailDialog(dialogs::findLetters, shown), kind_(kind) {}

 protected:
  using enum dialogs::FindLetters::Control;

  void bind() override {
    // The texts for the kinds are numbered like the enumeration, so a new kind in its middle would
    // shift the titles.
    SetWindowText(withCapital(loadString("search.kind-" + std::to_string(int(kind_)))));
    bindWords(test, {hasWords, words, matchesCase});
    bindCondition(hasFont, test.family.isOn, {font});
    bindFont(font, test.family.value);
    bindCondition(hasSize, test.size.isOn, {size});
    bindTypeSize(size, test.size);
    bindCondition(hasStyle, test.style.isOn, {style});
    // The styles on offer depend on the font, so the list is given the family condition too.
    bindStyle(style, test.family, test.style.value);
    bindCondition(hasAlignment, test.alignment.isOn, {alignment});
    bindList(alignment,
             textsOf({texts::textNone, texts::textLeft, texts::textCentre, texts::textRight,
                      texts::textJustified, texts::textAllJustified}),
             test.alignment.value);
    bindLine(hasUnderline, underline, test.underline);
    bindLine(hasStrikeout, strikeout, test.strikeout);
    bindLine(hasOverline, overline, test.overline);
    bindCondition(hasCapitals, test.capitals.isOn, {capitals});
    bindList(capitals,
             textsOf({texts::textAsTyped, texts::textSmallCapitals, texts::textAllCapitals}),
             test.capitals.value);
    bindCondition(hasElevation, test.elevation.isOn, {elevation});
    bindList(elevation, textsOf({texts::textOnLine, texts::textSuperscript, texts::textSubscript}),
             test.elevation.value);
    bindClear(clear);
  }

  void showRest() override {
    // The only style of a font says nothing.
    const bool hasChoice = GetDlgItem<CComboBox>(style)->GetCount() > 1;
    // Choosing a font with a single style switches the condition off. This precedes the base
    // class, so that the list of styles is shown as not asked for; the box itself is disabled
    // afterwards, so that the base class cannot undo it.
    test.style.isOn = test.style.isOn && hasChoice;
    CheckDlgButton(hasStyle, test.style.isOn);
    ConditionPage::showRest();
    enableItem(hasStyle, hasChoice);
  }

 private:
  // Underline, strikeout and overline offer the same choices. Their order must be that of
  // text::LineKind.
  void bindLine(int box, int list, Condition<text::LineKind>& line) {
    bindCondition(box, line.isOn, {list});
    bindList(list,
             textsOf({texts::textNone, texts::textLineThin, texts::textLineThinWords,
                      texts::textLineThick, texts::textLineThickWords, texts::textLineDoubled,
                      texts::textLineDoubledWords}),
             line.value);
  }

  // Affects the title and nothing else in the dialog.
  const Kind kind_;
};

class CFRWDlgCallout : public DetailDialog<WordTest> {
 public:
  explicit CFRWDlgCallout(const WordTest& shown) : DetailDialog(dialogs::findCallouts, shown) {}

 protected:
  using enum dialogs::FindCallouts::Control;

  void bind() override { bindWords(test, {hasWords, words, matchesCase}); }
};

/// The types of the files that the drawing holds, in the order in which they are met.
std::vector<std::string> typesInDrawing() {
  std::vector<std::string> types;
  const WVGDoc* const document = GetActiveVGDoc();
  // Without an open drawing there is nothing to offer, and the list stays empty.
  if (!document) return types;
  const document::Version& version = document->version();
  for (const document::Node* const node : everything(version)) {
    if (!document::isEmbeddedFile(*node)) continue;
    const std::string type = typeOfEmbedded(*node);
    if (!type.empty() && std::ranges::count(types, type) == 0) types.push_back(type);
  }
  return types;
}

// The dialog works with places in a list while the search keeps the name of the type, so the name
// is turned into a place and back again.
void editType(Condition<std::string>& type) {
  std::vector<std::string> types = typesInDrawing();
  // A type that the drawing lacks, as in a search saved elsewhere, is added at the end so that it
  // survives editing. With "A" and "B" in the drawing and "C" wanted, the list is A, B, C and the
  // place is 2.
  if (!type.value.empty() && std::ranges::count(types, type.value) == 0)
    types.push_back(type.value);
  Condition<int> place{int(std::ranges::find(types, type.value) - types.begin()), type.isOn};
  // An empty type is not found and would point past the end, so the first one is shown instead.
  if (place.value == int(types.size())) place.value = 0;
  editOneValue(place, texts::searchEmbedded, texts::searchFileType, types);
  // With no types to choose from, the condition cannot be on, and the value is left as it was.
  type.isOn = place.isOn && !types.empty();
  if (!types.empty()) type.value = types[std::size_t(place.value)];
}

}  // namespace

// These two kinds have no dialog; editDetails does nothing for them. A kind that gains or loses a
// case there must be changed here too.
bool canEdit(Kind kind) {
  return kind != Kind::connector && kind != Kind::model;
}

void editDetails(CFindInfo& info, Kind kind) {
  switch (kind) {
    case Kind::curve:
      return editIn<CFRWDlgCurve>(info.curve);
    case Kind::rectangle:
      return editIn<CFRWDlgRectangle>(info.rectangle);
    case Kind::ellipse:
      return editIn<CFRWDlgEllipse>(info.ellipse);
    case Kind::polygon:
      return editIn<CFRWDlgPolygon>(info.polygon);
    case Kind::artisticText:
      // The three kinds of text share one dialog but keep separate conditions, so the kind goes
      // along to tell them apart in the title.
      return editIn<CFRWDlgText>(info.artisticText, kind);
    case Kind::paragraphText:
      return editIn<CFRWDlgText>(info.paragraphText, kind);
    case Kind::textOnPath:
      return editIn<CFRWDlgText>(info.textOnPath, kind);
    case Kind::linearDimension:
      return editIn<CFRWDlgLinear>(info.linearDimension);
    case Kind::angularDimension:
      return editIn<CFRWDlgAngular>(info.angularDimension);
    case Kind::callout:
      return editIn<CFRWDlgCallout>(info.callout);
    case Kind::bitmap:
      // The seven colour modes are offered by number, and their texts must follow the order of the
      // values.
      return editOneValue(info.bitmap, texts::searchBitmaps, texts::searchColourMode,
                          numberedTexts("search.mode-", 7));
    case Kind::embedded:
      return editType(info.embedded);
    default:
      return;
  }
}

}  // namespace finding
