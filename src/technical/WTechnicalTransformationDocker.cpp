/*
 * Moves, rotates, scales, flips, skews or projects the selection by typed values, each on a page
 * of its own. The fields write into one static Settings object, which all panels of this class
 * share and which outlives them. Refresh first works out axis_ and centre_ for the page shown,
 * because the fields read them, and then updates the controls. Apply checks the selection and
 * hands the settings to transform, or for scaling by hand starts a pick whose result is applied
 * later. Points are stored from the drawing's origin and turned into page points when they are
 * used.
 */
#include "module/technical/WTechnicalTransformationDocker.h"

#include <numbers>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Paper.h"
#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGView.h"
#include "module/selection/SelectionQuestions.h"
#include "module/technical/MeasureFields.h"
#include "names/texts/status.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/controls/CButton.h"

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;
namespace ui = dialogs::ExactTransformation;

namespace {

using Page = WTechnicalTransformationDocker::Page;
using technical::MoveAxis;

/// The button of each page, and the fields that it alone shows.
constexpr std::array pageButtons = {ui::moving,   ui::rotating, ui::scaling,
                                    ui::flipping, ui::skewing,  ui::projecting};
// Buttons, fields, icons and Settings::common are all indexed by the page's number, so a new page
// needs an entry at the same place in each.
constexpr std::array pageFields = {ui::moveFields, ui::rotateFields, ui::scaleFields,
                                   ui::flipFields, ui::skewFields,   ui::projectFields};

// The length of this array also sets the size of Settings::common and ends the loops over the
// pages.
constexpr std::array pageIcons = {"transform-move",
                                  "rotate",
                                  "transform-scale",
                                  "object-flip-horizontal",
                                  "transform-skew-horizontal",
                                  "project-onto-plane"};

/// From the upper left corner of the box row by row, by their numbers.
constexpr std::pair<int, TextId> references[] = {
    {9, texts::anchorCentre},     {3, texts::anchorTopLeft}, {2, texts::anchorTop},
    {1, texts::anchorTopRight},   {4, texts::anchorLeft},    {8, texts::anchorRight},
    {5, texts::anchorBottomLeft}, {6, texts::anchorBottom},  {7, texts::anchorBottomRight},
};
/// Beside these: a place of the user's own.
constexpr std::size_t ownPlace = std::size(references);

struct Settings {
  // 0: by typed distances; else along one of the axes.
  std::size_t way = 0;
  // Holds the movement only while way is 0. Along an axis it is left alone until the user types a
  // component, a direction or picks two points.
  RealPoint move;
  // In degrees. Remembered apart from the movement, because a movement of zero length has no
  // direction to read back.
  double direction = 0;
  // Turned into a true length by the axis, unless a distance has been typed.
  double spacing = 0;
  /// Along an axis, in place of the spacing.
  std::optional<double> distance;
  double angle = 0;
  bool staysUpright = false;
  // Factors, so 1 is the full size that the fields show as 100 percent.
  double width = 1, height = 1;
  bool isProportional = true;
  bool isScaledByHand = false;
  // 0 mirrors horizontally and 1 vertically, as in the list of the flip page.
  std::size_t flip = 0;
  double skewAcross = 0, skewUp = 0;
  std::size_t projection = 0, plane = 0;

  /// What several pages have, each for itself.
  struct Common {
    // An index into references and not the number stored there; ownPlace, one past the last index,
    // means the centre below.
    std::size_t reference = 0;
    /// The user's own place, from the drawing's origin.
    RealPoint centre;
    // Kept as a double for the number field, but whole, since the field rounds what is typed.
    double copies = 0;
  };
  std::array<Common, pageIcons.size()> common;
  Common& of(Page page) { return common[std::size_t(page)]; }
};
Settings settings;

/// The others know the points of the selection alone.
bool takesOwnPlace(Page page) {
  return page == Page::rotate || page == Page::project;
}

/// Things are mirrored about their middle or an edge, and not about a corner.
std::vector<std::size_t> referencesFor(Page page) {
  // The result holds indices into references. A horizontal flip gets 0, 4 and 5, which are centre,
  // left and right; a vertical one gets 0, 2 and 7, which are centre, top and bottom. Other pages
  // get all nine.
  std::vector<std::size_t> fitting;
  for (std::size_t i = 0; i < std::size(references); ++i) {
    const int number = references[i].first;
    const bool isBeside = number == 4 || number == 8, isAboveOrBelow = number == 2 || number == 6;
    if (page != Page::flip || i == 0 || (settings.flip == 0 ? isBeside : isAboveOrBelow))
      fitting.push_back(i);
  }
  if (takesOwnPlace(page)) fitting.push_back(ownPlace);
  return fitting;
}

int referencePoint(Page page) {
  const std::size_t reference = settings.of(page).reference;
  // ownPlace lies past the end of references, so it must be caught before the table is read.
  return reference == ownPlace ? document::centreOfBox : references[reference].first;
}

document::MeasuringGround ground() {
  const WVGView* view = GetActiveVGView();
  if (!view) return {};
  const WVGDoc& document = *view->GetDocument();
  // Measures the selection in the view's active plane, so that sizes and angles follow that plane
  // and not the page.
  return document::MeasuringGround::byHand(document.version(), document::selectedNow(document),
                                           view->activePlane());
}

/// On the page: the user's own place, or that of the selection in its plane.
Point centre(Page page) {
  // Needs an active document; shownCentre checks for one before it calls this.
  WVGDoc& document = *GetActiveVGDoc();
  const Settings::Common& common = settings.of(page);
  // With the origin at (100, 50) on the page, an own place of (10, 5) is the page point (110, 55).
  // shownCentre takes the origin off again.
  if (common.reference == ownPlace)
    return rounded(common.centre + RealPoint(zeroOf(document.version())));
  const WSelectionInfo& info = document.GetSelectionInfo();
  const bool turnsAboutCentre = page == Page::rotate && common.reference == 0;
  // Who has moved the centre of rotation means that.
  if (turnsAboutCentre && info.GetSelectionCentre() != rounded(info.facts().box.centre())) {
    return info.GetSelectionCentre();
  }
  const document::MeasuringGround own = ground();
  // The box is measured along the plane's own axes and its reference point then mapped to the
  // page. An empty box gives the page's zero point.
  const Rect box = own.wholeBoxOf(document.version(), document::selectedNow(document));
  return box.isEmpty() ? Point()
                       : rounded(own.plane().GetMatrix().map(
                             RealPoint(document::referencePoint(box, referencePoint(page)))));
}

/// From the drawing's origin.
RealPoint shownCentre(Page page) {
  const WVGDoc* document = GetActiveVGDoc();
  // With no document there is no origin to subtract, so the stored place is shown as it is.
  if (!document) return settings.of(page).centre;
  return RealPoint(centre(page)) - RealPoint(zeroOf(document->version()));
}

// The field keeps references to both factors, so they must outlive it, as the members of the
// static settings do.
NumberField percentField(double& value, double& other) {
  return {{},
          84,
          [] {
            return NumberFormat{.range = {-300, 300}, .text = {.decimals = 1}, .scale = 100};
          },
          [&value] { return std::optional(value); },
          [&](double typed) {
            // Reported, and the old factor stays: a size of zero would leave nothing of the shape.
            if (typed == 0) return tools::report(Result::failure(texts::transformNoSize));
            // To mirror is the work of another page.
            value = std::abs(typed);
            // The other side takes the same factor, not the same ratio as before: with 50 and 80
            // percent, typing 60 gives 60 and 60.
            if (settings.isProportional) other = value;
          }};
}

std::optional<technical::AlongAxis> chosenAxis() {
  const WVGView* view = GetActiveVGView();
  if (settings.way == 0 || !view) return std::nullopt;
  // The list begins with the typed distances, so the axes are one place later in it than in
  // MoveAxis: way 3 is MoveAxis 2.
  return technical::along(*view->GetDocument(), view->activePlane(), MoveAxis(settings.way - 1));
}

/// On the page, or the true length along the chosen axis.
double moveDistance(const std::optional<technical::AlongAxis>& axis) {
  if (!axis) return length(settings.move);
  // A typed distance wins over the spacing until a new spacing is typed.
  return settings.distance.value_or(axis->distance(settings.spacing));
}

/// On the page.
RealPoint moveWay(const std::optional<technical::AlongAxis>& axis) {
  return axis ? axis->unit * moveDistance(axis) : settings.move;
}

Result transform(WVGDoc& document, Page page) {
  const document::MeasuringGround own = ground();
  // The field has already rounded the number, so the cast cuts nothing off.
  const int copies = static_cast<int>(settings.of(page).copies);
  switch (page) {
    case Page::move: {
      // Asked anew, as axis_ belongs to the panel and dates from its last Refresh.
      const auto axis = chosenAxis();
      return technical::moveExactly(document, rounded(moveWay(axis)), copies,
                                    axis ? axis->plane : std::nullopt);
    }
    case Page::rotate:
      // Rotation and projection take a point on the page, since the user may have set a place of
      // his own. Scaling, flipping and skewing take the number of a reference point and find it on
      // the ground they are given.
      return technical::rotateExactly(document, own, toAngle(settings.angle), centre(page),
                                      settings.staysUpright, copies);
    case Page::scale:
      return technical::scaleExactly(document, own, settings.width, settings.height,
                                     referencePoint(page), copies);
    case Page::flip:
      return technical::flipExactly(document, own, settings.flip == 0, referencePoint(page),
                                    copies);
    case Page::skew:
      return technical::skewExactly(document, own, toAngle(settings.skewAcross),
                                    toAngle(settings.skewUp), referencePoint(page), copies);
    default:
      break;
  }
  // What is left is projection. The list of planes counts from 0 and the enum's values used here
  // from 1, so the first entry, XY, is sent as 1.
  const auto target = static_cast<EDrawingPlane>(settings.plane + 1);
  return technical::projectExactly(document,
                                   document.version().data().drawingProfile.planeOf(target),
                                   centre(page), settings.projection == 1, copies);
}

/// Whether a page has anything to do with what is selected.
bool canTransform(const WVGDoc& document, Page page) {
  // Comes before the general test, so that a floating dimension can be moved even where that test
  // would refuse the selection.
  if (page == Page::move && technical::floatingDimension(document)) return true;
  if (!selection::canTransformByValue(document)) return false;
  const WSelectionInfo& info = document.GetSelectionInfo();
  const bool isFlatOnly = page == Page::rotate || page == Page::scale || page == Page::skew;
  // A 3D object refuses these pages even when it is nested deep inside the selection.
  if (isFlatOnly && info.Has3DObjectDeep()) return false;
  const bool isForGuidelines = page == Page::move || page == Page::rotate || page == Page::project;
  // Guidelines can be moved, rotated and projected; a single one in the selection rules out
  // scaling, flipping and skewing.
  return isForGuidelines || !info.HasGuideline();
}

}  // namespace

Page WTechnicalTransformationDocker::page() {
  // Kept in the preferences and not in the settings, so beginAnew leaves the page as it is.
  return Page(g_pVGApp->GetAppPrefs().GetLastTransformationRollupPageUsed());
}

void WTechnicalTransformationDocker::setPage(Page page) {
  g_pVGApp->GetAppPrefs().SetLastTransformationRollupPageUsed(static_cast<int>(page));
}

void WTechnicalTransformationDocker::beginAnew() {
  // Assigns new values to the same object, so the references held by bound fields stay valid.
  settings = {};
}

bool WTechnicalTransformationDocker::OnInitDialog() {
  for (std::size_t i = 0; i < pageIcons.size(); ++i)
    GetDlgItem<CButton>(pageButtons[i])->SetIcon(pageIcons[i]);
  if (only_) showItem(ui::pageButtons, false);
  showPick(ui::showWay, "draw-line");
  showPick(ui::showAngle, "draw-line");
  showPick(ui::showCentre, "crosshairs");
  bindMove();
  bindChanges();
  bindProjection();
  bindCentre();
  // Comes after the binding, so that the first update finds the fields in place.
  Refresh();
  return CDialog::OnInitDialog();
}

void WTechnicalTransformationDocker::bindMove() {
  using technical::lengthField;
  fields_.bind(
      ui::way,
      technical::listField({texts::transformByDistances, texts::transformVertically,
                            texts::transformHorizontally, texts::axesX, texts::axesY, texts::axesZ},
                           settings.way));
  // Uses the axis_ of the last Refresh, so that all fields of the page show one and the same
  // movement.
  const auto way = [this] { return moveWay(axis_); };
  // Turns a movement along an axis into typed distances before one component is replaced. Along 30
  // degrees with distance 10 the movement is about (8.66, 5); typing 4 across then gives (4, 5).
  // Run after the new component was stored, it would overwrite it.
  const auto own = [=] { settings.move = way(), settings.way = 0; };
  fields_.bind(ui::across,
               lengthField([=] { return way().x; }, [=](double x) { own(), settings.move.x = x; }));
  fields_.bind(ui::up, technical::heightField([=] { return way().y; },
                                              [=](double y) { own(), settings.move.y = y; }));
  // A movement of zero has no direction, so the remembered one is shown instead.
  const auto direction = [=] {
    return way() == RealPoint() ? settings.direction : technical::directionOf(way());
  };
  // Sets the movement from length and direction: 10 at 30 degrees becomes about (8.66, 5). The
  // direction is stored as well, so that typing 0 and then 10 leads the same way again.
  const auto lead = [](double distance, double degrees) {
    settings.way = 0;
    settings.direction = degrees;
    const double radians = degrees * std::numbers::pi / 180;
    settings.move = RealPoint{std::cos(radians), std::sin(radians)} * distance;
  };
  const auto distance = [this] { return moveDistance(axis_); };
  fields_.bind(ui::distance, lengthField(distance, [=](double typed) {
                 // Without an axis the direction is kept and only the length changes. Along an
                 // axis the movement stays on it, and the typed length replaces the one from the
                 // spacing.
                 if (settings.way == 0) return lead(typed, direction());
                 settings.distance = typed;
               }));
  fields_.bind(ui::direction, technical::angleField(direction, [=](double degrees) {
                 // Leaves the chosen axis but keeps the length, which is worked out before lead
                 // changes the settings.
                 lead(length(way()), degrees);
               }));
  NumberField spacing = lengthField([] { return settings.spacing; },
                                    [](double typed) {
                                      settings.spacing = typed;
                                      // Whichever of spacing and distance was typed last counts,
                                      // so the older distance has to go.
                                      settings.distance.reset();
                                    });
  // Shows nothing while a typed distance is in force, because the stored spacing then no longer
  // describes the movement.
  spacing.value = [] { return settings.distance ? std::nullopt : std::optional(settings.spacing); };
  fields_.bind(ui::spacing, std::move(spacing));
}

void WTechnicalTransformationDocker::bindChanges() {
  using technical::angleField;
  fields_.bind(ui::angle, angleField([] { return settings.angle; },
                                     [](double angle) { settings.angle = angle; }));
  fields_.bind(ui::eachObject, technical::switchField(settings.staysUpright));
  // Each field names the other's factor as its partner, so that proportional scaling works from
  // either side.
  fields_.bind(ui::horizontal, percentField(settings.width, settings.height));
  fields_.bind(ui::vertical, percentField(settings.height, settings.width));
  fields_.bind(ui::proportional, technical::switchField(settings.isProportional));
  fields_.bind(ui::byHand, technical::switchField(settings.isScaledByHand));
  ChoiceField flipWay = technical::listField(
      {texts::transformHorizontally, texts::transformVertically}, settings.flip);
  flipWay.choose = [](std::size_t way) {
    // An edge that suits one way is missing from the other's list: left, index 4, is not among 0,
    // 2 and 7. The comparison has to come before the new way is stored, or it would never find a
    // change.
    if (settings.flip != way) settings.of(Page::flip).reference = 0;
    settings.flip = way;
  };
  fields_.bind(ui::flipWay, std::move(flipWay));
  // The tangent of the angle grows without limit towards 90 degrees; at 75 it is about 3.7.
  constexpr double steepest = 75;
  fields_.bind(ui::skewAcross,
               angleField([] { return settings.skewAcross; },
                          [](double angle) { settings.skewAcross = angle; }, steepest));
  fields_.bind(ui::skewUp, angleField([] { return settings.skewUp; },
                                      [](double angle) { settings.skewUp = angle; }, steepest));
}

void WTechnicalTransformationDocker::bindProjection() {
  fields_.bind(ui::projection,
               technical::listField({texts::transformOntoPlane, texts::transformOffPlane},
                                    settings.projection));
  // The order matters: transform adds 1 to the chosen place to get the plane's number.
  fields_.bind(ui::plane, technical::listField({texts::planeXy, texts::planeZy, texts::planeXz},
                                               settings.plane));
}

void WTechnicalTransformationDocker::bindCentre() {
  const auto nameOf = [](std::size_t reference) {
    return Choice{
        loadString(reference == ownPlace ? texts::transformOwnPlace : references[reference].second),
        ""};
  };
  // Asked at each use and not once, since the page can change after the fields are bound.
  const auto page = [this] { return shown(); };
  fields_.bind(ui::reference, ChoiceField{{},
                                          120,
                                          [=] {
                                            std::vector<Choice> choices;
                                            for (const std::size_t each : referencesFor(page()))
                                              choices.push_back(nameOf(each));
                                            return choices;
                                          },
                                          [=] { return nameOf(settings.of(page()).reference); },
                                          [=](std::size_t place) {
                                            // The place counts within the filtered list and must
                                            // be translated back. For a horizontal flip the list
                                            // is 0, 4 and 5, so place 2 means index 5, the right
                                            // edge.
                                            settings.of(page()).reference =
                                                referencesFor(page())[place];
                                          }});
  // Makes the setter for one coordinate. The other keeps the value now shown, even if that came
  // from a reference point: with a corner at (20, 30), typing 25 for x gives the own place (25,
  // 30).
  const auto moveCentre = [this](double RealPoint::*part) {
    return [this, part](double value) {
      centre_.*part = value;
      settings.of(shown()).centre = centre_;
      settings.of(shown()).reference = ownPlace;
    };
  };
  fields_.bind(ui::centreX,
               technical::lengthField([this] { return centre_.x; }, moveCentre(&RealPoint::x)));
  fields_.bind(ui::centreY,
               technical::heightField([this] { return centre_.y; }, moveCentre(&RealPoint::y)));
  fields_.bind(
      ui::copies,
      NumberField{
          {},
          84,
          [=] {
            // A second flip would only bring the first one back.
            const double most = page() == Page::flip ? 1 : 999;
            return NumberFormat{.range = {0, most}, .increment = 1, .text = {.decimals = 0}};
          },
          [=] { return std::optional(settings.of(page()).copies); },
          [=](double copies) { settings.of(page()).copies = std::round(copies); }});
}

void WTechnicalTransformationDocker::Refresh() {
  const Page now = shown();
  // Must be settled before the fields are filled, as those of the move page read it. On other
  // pages it is cleared.
  axis_ = now == Page::move ? chosenAxis() : std::nullopt;
  if (takesOwnPlace(now)) centre_ = shownCentre(now);
  for (UINT i = 0; i < pageIcons.size(); ++i) {
    CheckDlgButton(pageButtons[i], UINT(now) == i);
    showItem(pageFields[i], UINT(now) == i);
  }
  // Moving has no centre, and scaling by hand always works from the centre of the box, so neither
  // asks for one.
  showItem(ui::centreFields, now != Page::move && !(now == Page::scale && settings.isScaledByHand));
  showItem(ui::placeFields, takesOwnPlace(now));
  for (const int size : {ui::horizontal, ui::vertical}) enableItem(size, !settings.isScaledByHand);
  // Spacing has a meaning only along an axis.
  enableItem(ui::spacing, settings.way != 0);
  WVGDoc* document = GetActiveVGDocIfIdle();
  for (const int each : {ui::showWay, ui::showAngle, ui::showCentre})
    enableItem(each, document != nullptr);
  enableItem(ui::apply, document && canTransform(*document, now));
  // A dimension has one figure.
  enableItem(ui::copies,
             now != Page::move || !document || !technical::floatingDimension(*document));
  FieldPanel::Refresh();
}

void WTechnicalTransformationDocker::onButton(UINT control) {
  using What = technical::PagePick::What;
  if (control == ui::apply) return apply();
  if (control == ui::showWay) {
    pick({.control = ui::showWay, .done = [](RealPoint from, RealPoint to) {
            // Two picked points give a movement on the page, so a chosen axis is dropped.
            settings.way = 0;
            settings.move = to - from;
          }});
  } else if (control == ui::showAngle) {
    pick({.control = ui::showAngle, .done = [](RealPoint from, RealPoint to) {
            // Brought into the plane's own axes, because rotation measures the angle there. As a
            // vector it is turned but not shifted.
            const RealPoint way = ground().plane().GetInverseMatrix().mapVector(to - from);
            settings.angle = technical::directionOf(way);
          }});
  } else if (control == ui::showCentre) {
    // The page is captured when the button is pressed, so the place goes to that page even if
    // another is shown by the time the user clicks.
    pick({.what = What::place,
          .control = ui::showCentre,
          .done = [page = shown()](RealPoint place, RealPoint) {
            settings.of(page).reference = ownPlace;
            settings.of(page).centre = place - RealPoint(zeroOf(GetActiveVGDoc()->version()));
          }});
  }
  const auto button = std::ranges::find(pageButtons, int(control));
  // The position of the button is the number of its page; controls that are not page buttons
  // change nothing here.
  if (button != pageButtons.end()) setPage(Page(button - pageButtons.begin()));
}

void WTechnicalTransformationDocker::apply() {
  WVGDoc* document = GetActiveVGDocIfIdle();
  // The state of the button may be out of date, so the selection is tested again.
  if (!document || !canTransform(*document, shown())) return;
  if (shown() != Page::scale || !settings.isScaledByHand) {
    tools::report(transform(*document, shown()));
    return returnToDrawing();
  }
  // Nothing is scaled yet. The ground is captured now, so that the factors are applied to the one
  // in force when the pick began, while the number of copies is read at the end.
  pick({.what = technical::PagePick::What::scale,
        .isProportional = settings.isProportional,
        .ground = ground(),
        .done = [own = ground()](RealPoint, RealPoint factors) {
          WVGDoc* const scaled = GetActiveVGDocIfIdle();
          // The document is fetched again because it may be gone or busy when the pick ends.
          // Factors of exactly 1 and 1 change no size, so nothing is done and no copies are made.
          if (!scaled || factors == RealPoint{1, 1}) return;
          tools::report(technical::scaleExactly(*scaled, own, factors.x, factors.y,
                                                document::centreOfBox,
                                                int(settings.of(Page::scale).copies)));
        }});
}
