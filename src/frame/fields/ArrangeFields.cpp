// Where the selected objects lie, how large they are and how they are turned.

#include <algorithm>
#include <numbers>
#include <tuple>

#include "application/Measures.h"
#include "application/RulerFormat.h"
#include "application/Status.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/MeasuringPlane.h"
#include "document/PageData.h"
#include "document/Paper.h"
#include "document/Recipe.h"
#include "document/SharedPlane.h"
#include "document/StandingBodies.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/frame/fields/OneCopy.h"
#include "module/selection/Anchors.h"
#include "module/selection/SelectionRecords.h"
#include "module/selection/text/PendingText.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using framework::NumberField;

constexpr double farthest = 1e9;

/// Whether the fields change a copy.
bool transformsCopy() {
  return g_pVGApp->GetAppPrefs().GetApplyToDup();
}

/// Whether there is one already. Only changes that belong together ask.
std::optional<bool> hasCopied;

void carryOut(const std::function<Result(WVGDoc& document, bool makesCopy)>& change) {
  WVGDoc& document = *GetActiveVGDoc();
  const bool makesCopy = transformsCopy() && !hasCopied.value_or(false);
  const Result done = placeWithinReach(document, [&] { return change(document, makesCopy); });
  if (done && makesCopy && hasCopied) hasCopied = true;
  tools::report(done);
}

/// Whether places are told as ways from the middle of the selected objects.
bool isRelative() {
  return g_pVGApp->GetAppPrefs().GetRelativity() == 0;
}

/// A length along one of the axes, in the drawing's unit and scale.
struct Axis {
  double RealPoint::*part;
  std::int64_t (Rect::*size)() const;
};

constexpr Axis across{&RealPoint::x, &Rect::width};
constexpr Axis up{&RealPoint::y, &Rect::height};

NumberFormat lengthAlong(const Axis& axis, double lowest) {
  NumberFormat format{.range = {lowest, farthest}};
  if (const WVGDoc* document = GetActiveVGDoc())
    format = drawnLength(document->version().preferences(), format.range, &axis == &up);
  format.text = {.decimals = decimalsInFields(format.unit, format.scale), .padded = true};
  return format;
}

/// Null when there is nothing that could be moved.
const Rect* selectedBox() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return nullptr;
  const Rect& box = document->GetSelectionInfo().facts().box;
  return box.isEmpty() ? nullptr : &box;
}

/// While objects are dragged, the fields say what would become of them. Letters move in their text.
Matrix previewed() {
  constexpr int movingLetters = 18;
  const SelectionPreview* preview = SMGetPreview();
  const bool isOfObjects =
      preview && SMGetCurrentStateID(SMGetActiveStateMachine()) != movingLetters;
  return isOfObjects ? preview->change : Matrix();
}

/// That of objects which are being turned or skewed is only known afterwards.
std::optional<Rect> shownBox(const Rect* box = selectedBox()) {
  const Matrix change = previewed();
  if (!box || change.b != 0 || change.d != 0) return std::nullopt;
  const RealPoint centre = box->centre();
  const double growth = PendingText::growth(*GetActiveVGDoc());
  return then(Matrix::scaling(growth, growth, centre), change).mapBox(*box);
}

/// Position and size refer to one place of the box, turning to one of the nine or to a centre of
/// its own.
int anchor() {
  return g_pVGApp->GetAppPrefs().GetAnchor();
}

/// From where places are counted.
template <const Axis& axis>
double zero(const Rect& box = *selectedBox()) {
  const RealPoint place = isRelative() ? box.centre() : zeroOf(GetActiveVGDoc()->version());
  return place.*axis.part;
}

/// Null for all else.
const document::GuidelineRecipe* guideOf(const document::Node& node) {
  return node.details && node.details->recipe
             ? node.details->recipe->as<document::GuidelineRecipe>()
             : nullptr;
}
/// Null unless it is all that is selected.
const document::GuidelineRecipe* selectedGuide() {
  const WVGDoc* const document = GetActiveVGDoc();
  const document::Node* const node = document ? document->GetSelectionInfo().single() : nullptr;
  return node ? guideOf(*node) : nullptr;
}

/// A guide has no place along itself.
template <const Axis& axis>
bool isEndless() {
  const auto* const guide = selectedGuide();
  return guide && directionOf(*guide) == (&axis == &across ? 0 : toAngle(90));
}

/// Where a slanted guide enters the page.
std::optional<RealPoint> entranceOfGuide() {
  const auto* const guide = selectedGuide();
  if (!guide || directionOf(*guide) % toAngle(90) == 0) return std::nullopt;
  const document::Version& version = GetActiveVGDoc()->version();
  const Rect page = version.find(version.data().activePage)->details->page->area();
  return previewed().map(RealPoint(IntersectGuidelineWithPaper(page, *guide).front()));
}

template <const Axis& axis>
std::optional<double> place() {
  if (const auto entrance = entranceOfGuide()) return (*entrance).*axis.part - zero<axis>();
  if (!selectedBox() || isEndless<axis>()) return std::nullopt;
  const Rect moving = GetPositionedBox(*GetActiveVGDoc());
  const std::optional<Rect> box = shownBox(&moving);
  if (!box) return std::nullopt;
  return RealPoint(GetAnchorPointOfRect(anchor(), *box)).*axis.part - zero<axis>(moving);
}

template <const Axis& axis>
void moveTo(double value) {
  const std::optional<double> now = place<axis>();
  if (!now) return;
  RealPoint way;
  way.*axis.part = value - *now;
  carryOut([&](WVGDoc& document, bool makesCopy) {
    if (selectedGuide() || isRelative()) return LogDistortMove(document, rounded(way), makesCopy);
    return LogDistortMoveAbsolute(document, rounded(way), makesCopy,
                                  MapAnchorToReferencePoint(anchor()));
  });
}

/// The selection seen flat on its plane: there things have their true size and angle.
struct FlatSelection {
  document::MeasuringGround ground;
  Rect box;
  /// Of parts that lie on several planes, and are turned together on the page.
  std::optional<document::PlaneChange> change;
  /// One of these, where all are turned alike.
  std::optional<document::Node> turned;
};

/// Since it was drawn, on the plane on which all is measured.
Matrix changeOnItsPlane(const document::Node& object, const document::MeasuringGround& ground) {
  return changeSinceDrawn(object, ground.plane().GetMatrix(),
                          GetActiveVGDoc()->version().data().drawingProfile);
}

/// Whether two objects surely tell the same, so that nobody need ask.
bool lieAlike(const document::Node& one, const document::Node& other) {
  const Matrix &a = one.transformation, &b = other.transformation;
  const auto kindOf = [](const document::Node& node) {
    return std::tuple(node.treeNodeType, node.pathType, node.details && node.details->recipe,
                      node.details ? node.details->plane : std::nullopt);
  };
  return a.a == b.a && a.b == b.b && a.d == b.d && a.e == b.e && kindOf(one) == kindOf(other);
}

/// Bodies and dimensions go along with the parts that are selected with them.
std::optional<document::Node> turnedLikeAll(const std::vector<document::NodeId>& selected,
                                            const document::MeasuringGround& ground) {
  const document::Version& version = GetActiveVGDoc()->version();
  const auto isPart = [&](document::NodeId id) {
    return version.find(id)->treeNodeType != document::TreeNodeType::linkGroup;
  };
  const bool hasParts = std::ranges::any_of(selected, isPart);
  std::optional<document::Node> first;
  const document::Node* last = nullptr;
  double angle = 0;
  for (const document::NodeId id : selected) {
    if (hasParts && !isPart(id)) continue;
    const document::Node& node = *version.find(id);
    const auto* const guide = guideOf(node);
    if (!guide && last && lieAlike(node, *last)) continue;
    last = guide ? nullptr : &node;
    document::Node each = node;
    // A guide is told by its direction, not by how it was turned.
    if (guide) each.transformation = Matrix::rotation(toDegrees(directionOf(*guide)));
    const double turn = document::turnOf(changeOnItsPlane(each, ground));
    if (!first) {
      first = std::move(each);
      angle = turn;
    } else if (std::abs(std::remainder(turn - angle, 360)) > 0.01) {
      return std::nullopt;
    }
  }
  return first;
}

/// All outlines are looked at for it: once for each change.
const FlatSelection& flatSelection() {
  static std::tuple<const WVGDoc*, std::uint64_t, Matrix> known;
  static FlatSelection flat;
  const WVGDoc& document = *GetActiveVGDoc();
  const std::tuple now{&document, document.GetSelectionInfo().GetSelectionSerial(),
                       matrixOfPlaneInUse(document)};
  if (std::exchange(known, now) != now) {
    flat.ground = selectedGuide() ? document::MeasuringGround() : groundOfSelection(document);
    const auto& facts = document.GetSelectionInfo().facts();
    const std::vector<document::NodeId> selected = document::selectedNow(document);
    const bool isPicture = flat.ground.isPage() && selected.size() > 1;
    flat.box = flat.ground.isPage() && !facts.holdDimensions()
                   ? facts.box
                   : flat.ground.boxOfParts(document.version(), selected).outer();
    flat.change = isPicture ? changeSinceDrawn(document.version(), selected) : std::nullopt;
    flat.turned = turnedLikeAll(selected, flat.ground);
  }
  return flat;
}

std::optional<Rect> flatBox() {
  if (!selectedBox()) return std::nullopt;
  const FlatSelection& flat = flatSelection();
  if (flat.ground.isPage()) return shownBox(&flat.box);
  return previewed() != Matrix() ? shownBox() : flat.box;
}

template <const Axis& axis>
std::optional<double> size() {
  if (selectedGuide()) return std::nullopt;
  const std::optional<Rect> box = flatBox();
  return box ? std::optional(double((*box.*axis.size)())) : std::nullopt;
}

enum class Gets { size, scale };

template <const Axis& axis, Gets what>
void stretchTo(double value) {
  // A line has no height that could be stretched.
  if (size<axis>().value_or(0) == 0) return;
  constexpr double least = 3;
  const bool keepsRatio = g_pVGApp->GetAppPrefs().GetProportional();
  // A slanted line becomes upright or level, as far as anybody can see.
  const document::Node* const node = GetActiveVGDoc()->GetSelectionInfo().single();
  if (value == 0 && !keepsRatio && node && node->path && node->path->points.size() == 2)
    value = least;
  if (std::abs(value) < least) {
    MessageBeep();
    return StatusSetMessageText(loadString(texts::numbersRefused));
  }
  const document::MeasuringGround& ground = flatSelection().ground;
  const WVGDoc& drawing = *GetActiveVGDoc();
  const double now = ground.sizeOf(drawing.version(), document::selectedNow(drawing)).*axis.part;
  if (now == 0) return;
  const double factor = value / now;
  RealPoint factors{keepsRatio ? factor : 1, keepsRatio ? factor : 1};
  factors.*axis.part = factor;
  carryOut([&](WVGDoc& document, bool makesCopy) {
    const int fixed = MapAnchorToReferencePoint(anchor());
    if (what == Gets::size) return stretchToSize(document, ground, factors, fixed, makesCopy);
    return LogDistortProjectedStretch(document, ground, factors.x, factors.y, fixed, makesCopy);
  });
}

/// How far an object has been stretched along the axis since it was drawn, whatever way it is
/// turned. Letters have a size of their own.
template <const Axis& axis>
double ownScale() {
  const document::Node* const node = GetActiveVGDoc()->GetSelectionInfo().single();
  if (!node || node->pathType == document::PathType::artisticText) return 1;
  const Matrix change = changeOnItsPlane(*node, flatSelection().ground);
  const double scale =
      &axis == &across ? std::hypot(change.a, change.b) : std::hypot(change.d, change.e);
  return scale < 0.0001 ? 1 : scale;
}

/// With what the user is just pulling it to.
template <const Axis& axis>
std::optional<double> scale() {
  if (!selectedBox()) return std::nullopt;
  const Matrix change = previewed();
  const bool isStretched = change.b == 0 && change.d == 0;
  return ownScale<axis>() * (!isStretched ? 1 : &axis == &across ? change.a : change.e);
}

template <const Axis& axis>
void scaleTo(double value) {
  if (const std::optional<double> now = size<axis>())
    stretchTo<axis, Gets::scale>(*now * value / ownScale<axis>());
}

NumberFormat percentFormat() {
  // Less than nothing mirrors.
  return {.range = {-1000, 1000},
          .unit = Unit::plain,
          .increment = 0.05,
          .text = {.decimals = 1},
          .scale = 100};
}

template <bool isAcross>
std::optional<double> skewed() {
  if (!selectedBox()) return std::nullopt;
  const Matrix change = previewed();
  const bool skews = change.a == 1 && change.e == 1;
  return skews ? std::atan(isAcross ? change.b : change.d) * 180 / std::numbers::pi : 0;
}

template <bool isAcross>
void skewBy(double degrees) {
  if (!selectedBox()) return;
  carryOut([&](WVGDoc& document, bool makesCopy) {
    return LogDistortProjectedSkew(document, flatSelection().ground,
                                   isAcross ? toAngle(degrees) : 0, isAcross ? 0 : toAngle(degrees),
                                   MapAnchorToReferencePoint(anchor()), makesCopy);
  });
}

// The reference point, from the upper left corner row by row. Without one, objects turn about the
// centre that they have.

constexpr TextId anchors[] = {texts::anchorNone,       texts::anchorTopLeft,    texts::anchorTop,
                              texts::anchorTopRight,   texts::anchorLeft,       texts::anchorCentre,
                              texts::anchorRight,      texts::anchorBottomLeft, texts::anchorBottom,
                              texts::anchorBottomRight};

std::vector<framework::Choice> pointChoices() {
  std::vector<framework::Choice> choices;
  for (const TextId name : anchors) choices.push_back({loadString(name), ""});
  return choices;
}

framework::Choice shownPoint() {
  return {loadString(anchors[anchor()]), ""};
}

void choosePoint(std::size_t place) {
  g_pVGApp->GetAppPrefs().SetAnchor(int(place));
}

// The place around which the objects turn.

std::optional<RealPoint> centreOfRotation() {
  const Rect* const box = selectedBox();
  if (!box) return std::nullopt;
  if (SMGetPreview()) return SMGetPreview()->centre;
  const FlatSelection& flat = flatSelection();
  if (anchor() == 0) {
    const Point centre = GetActiveVGDoc()->GetSelectionInfo().GetSelectionCentre();
    // On a slanting plane the middle is that of the shape there, unless the user has moved it.
    if (flat.ground.isPage() || centre != rounded(box->centre())) return centre;
    return flat.ground.plane().GetMatrix().map(flat.box.centre());
  }
  if (flat.ground.isPage()) return GetAnchorPointOfRect(anchor(), *box);
  return flat.ground.plane().GetMatrix().map(RealPoint(GetAnchorPointOfRect(anchor(), flat.box)));
}

template <const Axis& axis>
std::optional<double> centre() {
  const std::optional<RealPoint> place = centreOfRotation();
  return place ? std::optional((*place).*axis.part - zero<axis>()) : std::nullopt;
}

/// That of a single object is a part of it.
template <const Axis& axis>
void moveCentreTo(double value) {
  std::optional<RealPoint> place = centreOfRotation();
  if (!place) return;
  (*place).*axis.part = value + zero<axis>();
  WVGDoc& document = *GetActiveVGDoc();
  tools::report(changeSelection(
      document, {.changed = WPropCommon::centreOfRotation, .centre = rounded(*place)}));
  g_pVGApp->GetAppPrefs().SetAnchor(0);
}

std::optional<double> angle() {
  if (!selectedBox()) return std::nullopt;
  const FlatSelection& flat = flatSelection();
  if (flat.change) return document::turnOf(then(flat.change->matrix, previewed()));
  if (!flat.turned) return std::nullopt;
  document::Node turned = *flat.turned;
  turned.transformation = then(turned.transformation, previewed());
  return document::turnOf(changeOnItsPlane(turned, flat.ground));
}

void turnTo(double value) {
  const Rect* box = selectedBox();
  if (!box) return;
  const double turn = value - angle().value_or(0);
  carryOut([&](WVGDoc& document, bool makesCopy) {
    const document::MeasuringGround& ground = flatSelection().ground;
    const Point pivot = onGround(document.version(), document::selectedNow(document), ground,
                                 rounded(*centreOfRotation()));
    return LogDistortProjectedRotate(document, ground, toAngle(turn), pivot, makesCopy,
                                     toAngle(value));
  });
}

template <const Axis& axis>
NumberField placeField(TextId name) {
  return {{loadString(name), ""},
          84,
          [] { return lengthAlong(axis, -farthest); },
          &place<axis>,
          &moveTo<axis>};
}

template <const Axis& axis>
NumberField sizeField(TextId name) {
  return {{loadString(name), ""},
          84,
          [] { return lengthAlong(axis, -farthest); },
          &size<axis>,
          &stretchTo<axis, Gets::size>};
}

template <const Axis& axis>
NumberField centreField(TextId name) {
  return {{loadString(name), ""},
          84,
          [] { return lengthAlong(axis, -farthest); },
          &centre<axis>,
          &moveCentreTo<axis>};
}

}  // namespace

OneCopy::OneCopy() {
  hasCopied = false;
}

OneCopy::~OneCopy() {
  hasCopied.reset();
}

void registerArrangeFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::objectPosition,
                       {placeField<across>(texts::barX), placeField<up>(texts::barY)});
  frame.registerFields(cmd::objectSize,
                       {sizeField<across>(texts::barWidth), sizeField<up>(texts::barHeight)});
  const auto degrees = [] {
    return NumberFormat{.range = {-360, 360},
                        .unit = Unit::degree,
                        .text = {.decimals = 1, .padded = true},
                        .wraps = true};
  };
  frame.registerFields(
      cmd::objectScale,
      {NumberField{{"", "transform-scale"}, 64, &percentFormat, &scale<across>, &scaleTo<across>},
       NumberField{{}, 64, &percentFormat, &scale<up>, &scaleTo<up>}});
  frame.registerFields(cmd::centreOfRotation,
                       {centreField<across>(texts::barX), centreField<up>(texts::barY)});
  const auto skew = [] { return NumberFormat{.range = {-75, 75}, .unit = Unit::degree}; };
  frame.registerFields(
      cmd::objectSkew,
      {NumberField{{"", "transform-skew-horizontal"}, 56, skew, &skewed<true>, &skewBy<true>},
       NumberField{{}, 56, skew, &skewed<false>, &skewBy<false>}});
  frame.registerFields(cmd::referencePoint,
                       {framework::ChoiceField{{}, 110, &pointChoices, &shownPoint, &choosePoint}});
  frame.registerFields(cmd::rotationAngle,
                       {NumberField{{"", "angle"}, 64, degrees, &angle, &turnTo}});
}

void addPropertyBarCommands(DocumentCommands& map) {
  map.command(cmd::transformCopy,
              [](WVGDoc&) { g_pVGApp->GetAppPrefs().SetApplyToDup(!transformsCopy()); })
      .update(cmd::transformCopy, [](WVGDoc&, CCmdUI& ui) { ui.SetCheck(transformsCopy()); })
      .command(cmd::measureFromObjectCentre,
               [](WVGDoc&) { g_pVGApp->GetAppPrefs().SetRelativity(isRelative() ? 1 : 0); })
      .update(cmd::measureFromObjectCentre, [](WVGDoc&, CCmdUI& ui) { ui.SetCheck(isRelative()); })
      .command(cmd::useAsDefaults,
               [](WVGDoc& document) {
                 if (document.GetSelectionInfo().single()) useMeasuresAsDefaults();
                 WTBItemsMgr().applyAsDefaults();
               })
      .update(cmd::useAsDefaults, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(document.GetSelectionInfo().single() || WTBItemsMgr().canApplyAsDefaults());
      });
}
