/*
 * Lets the user set the angles and scales of three projected axes and puts them into the active
 * drawing. profile_ is what the fields and the preview show, ofDrawing_ is the drawing's profile
 * as last seen, and typed_ keeps typed axes that the drawing has not taken yet. A typed value or a
 * shown edge changes profile_ and ends in typed(), which goes on to changed(); that repaints the
 * preview and, with appliesAtOnce_ set, calls apply(). Refresh() works the other way and takes
 * over a profile that was changed elsewhere.
 */
#include "module/technical/CProjectedAxesDockWnd.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/DrawingProfilePreset.h"
#include "module/app/WVGApp.h"
#include "module/controls/DialogItems.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/Profiles.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"
#include "windows/controls/CButton.h"
#include "windows/dialogs/CFileDialog.h"

using technical::knownProfiles;
namespace ui = dialogs::ProjectedAxes;

namespace {

// Keeps the reference, so the number has to live as long as the field. Writing goes through change
// instead, because a typed scale has effects beyond the number itself.
framework::NumberField scaleField(double& scale, std::function<void(double)> change) {
  return {{},
          84,
          [] {
            return NumberFormat{.range = {0.1, 5}, .text = {.decimals = 2}, .scale = 100};
          },
          [&scale] { return std::optional(scale); },
          std::move(change)};
}

/// As exactly as the fields show them.
bool hasTrueScales(const DrawingProfileParams& profile) {
  // Some angles have no true scales, and then the answer is no. Otherwise 0.8165 passes for a
  // computed 0.81653, being 0.00003 away, while 0.8167 does not.
  const auto scales = ComputeTrueScales(ShownAxes::of(profile));
  const auto isSame = [](double a, double b) { return std::abs(a - b) < 0.0001; };
  return scales && isSame(scales->x, profile.xScale) && isSame(scales->y, profile.yScale) &&
         isSame(scales->z, profile.zScale);
}

}  // namespace

bool CProjectedAxesDockWnd::OnInitDialog() {
  preview_.SubclassDlgItem(ui::preview, *this);
  GetDlgItem<CButton>(ui::save)->SetIcon("document-save");
  GetDlgItem<CButton>(ui::remove)->SetIcon("edit-delete");
  fields_.bind(ui::profile,
               framework::ChoiceField{{},
                                      120,
                                      [this] {
                                        std::vector<framework::Choice> choices;
                                        for (const auto& each : listed())
                                          choices.push_back({technical::describe(each), ""});
                                        return choices;
                                      },
                                      [this] {
                                        return framework::Choice{technical::describe(profile_), ""};
                                      },
                                      [this](std::size_t place) {
                                        // The place counts in listed(), so the choices above must
                                        // keep its order and leave no entry out.
                                        show(listed()[place]);
                                        changed();
                                      }});
  for (const int axis : {ui::xShow, ui::yShow, ui::zShow}) showPick(axis, "draw-line");
  bindAxis(ui::xAngle, &ShownAxes::x, ui::xScale, &DrawingProfileParams::xScale);
  bindAxis(ui::yAngle, &ShownAxes::y, ui::yScale, &DrawingProfileParams::yScale);
  bindAxis(ui::zAngle, &ShownAxes::z, ui::zScale, &DrawingProfileParams::zScale);
  // On while the scales are meant to follow and are the true ones now. Angles without true scales
  // show it off although scalesFollow_ stays set.
  fields_.bind(ui::lock,
               panels::SwitchField{
                   [this] { return std::optional(scalesFollow_ && hasTrueScales(profile_)); },
                   [this](bool on) {
                     scalesFollow_ = on;
                     followAngles();
                     changed();
                   }});
  fields_.bind(ui::atOnce, panels::SwitchField{[this] { return std::optional(appliesAtOnce_); },
                                               [this](bool on) {
                                                 appliesAtOnce_ = on;
                                                 // What was set while the switch was off goes into
                                                 // the drawing now.
                                                 if (on) apply();
                                               }});
  // After the binding, since it shows the bound fields, and takes over the drawing's profile
  // before it does.
  Refresh();
  return CDialog::OnInitDialog();
}

void CProjectedAxesDockWnd::bindAxis(int angle, double ShownAxes::*part, int scale,
                                     double DrawingProfileParams::*length) {
  fields_.bind(angle,
               technical::angleField([this, part] { return ShownAxes::of(profile_).*part; },
                                     [this, part](double degrees) { setAngle(part, degrees); }));
  fields_.bind(scale, scaleField(profile_.*length, [this, length](double value) {
                 profile_.*length = value;
                 // Cleared before typed(), since that can end in show(), which sets the flag anew
                 // for the drawing's profile.
                 scalesFollow_ = false;
                 typed();
               }));
}

// The scales have to follow before typed() runs: it may copy profile_ into typed_ and apply it,
// and scales computed later would miss both.
void CProjectedAxesDockWnd::setAngle(double ShownAxes::*part, double degrees) {
  ShownAxes axes = ShownAxes::of(profile_);
  axes.*part = degrees;
  axes.applyTo(profile_);
  followAngles();
  typed();
}

// Leaves typed_ and the drawing as they are. A caller that wants the profile applied calls
// changed() next, as the list of profiles does.
void CProjectedAxesDockWnd::show(DrawingProfileParams profile) {
  profile_ = std::move(profile);
  // The next typed angle must not overwrite scales that somebody has chosen.
  scalesFollow_ = hasTrueScales(profile_);
  preview_.Invalidate();
}

void CProjectedAxesDockWnd::typed() {
  profile_.name = loadString(texts::axesOwn);
  // Kept where apply() cannot use the values now: the user applies them himself, or no drawing is
  // idle. This comes before changed(), as apply() drops typed_ once the drawing has the same
  // values.
  if (!appliesAtOnce_ || !GetActiveVGDocIfIdle()) typed_ = profile_;
  changed();
}

std::vector<DrawingProfileParams> CProjectedAxesDockWnd::listed() const {
  std::vector<DrawingProfileParams> profiles;
  const auto& known = knownProfiles();
  // A drawing whose profile equals a known one gets no entry of its own, or it would be listed
  // twice. With two known profiles, an unnamed one in the drawing and typed axes, place 0 is the
  // drawing's, 1 and 2 are the known ones and 3 is what was typed.
  const bool isNamed = std::ranges::count(known, ofDrawing_, &technical::KnownProfile::profile) > 0;
  if (GetActiveVGDoc() && !isNamed) profiles.push_back(ofDrawing_);
  for (const technical::KnownProfile& each : known) profiles.push_back(each.profile);
  if (typed_) profiles.push_back(*typed_);
  return profiles;
}

/// Edges of a cube are shown from its front corner on, as in the picture above the fields. Each
/// lies where it was shown, whichever come before and after it.
void CProjectedAxesDockWnd::showAxis(int control) {
  // The function may use the panel because FieldPanel::pick() calls it only while the panel's
  // window still exists.
  pick({.what = technical::PagePick::What::axis,
        .control = control,
        .done = [this, control](RealPoint from, RealPoint to) {
          // Equal places have no direction; directionOf() would make 0 degrees of them.
          if (from == to) return;
          const auto along = [](RealPoint way) { return toAngle(technical::directionOf(way)); };
          // The x and z edges run from the front corner against their axes, so their way is turned
          // round; y is taken as shown. A z edge from (0, 0) to (0, -10) gives the way (0, 10) and
          // thus 90 degrees.
          if (control == ui::xShow) profile_.xAxis = along(from - to);
          if (control == ui::yShow) profile_.yAxis = along(to - from);
          if (control == ui::zShow) profile_.zAxis = along(from - to);
          followAngles();
          typed();
        }});
}

void CProjectedAxesDockWnd::followAngles() {
  const auto scales = ComputeTrueScales(ShownAxes::of(profile_));
  // They follow again once the other angles fit.
  if (!scalesFollow_ || !scales) return;
  profile_.xScale = scales->x;
  profile_.yScale = scales->y;
  profile_.zScale = scales->z;
}

void CProjectedAxesDockWnd::changed() {
  preview_.Invalidate();
  if (appliesAtOnce_) apply();
}

void CProjectedAxesDockWnd::apply() {
  // Without an idle drawing nothing is lost: typed values wait in typed_ and can be applied later.
  WVGDoc* document = GetActiveVGDocIfIdle();
  if (!document) return;
  const Result used = technical::useProfile(*document, profile_);
  tools::report(used);
  if (used) {
    // From now on they are the drawing's.
    if (typed_ == profile_) typed_.reset();
    return;
  }
  // What the drawing does not take is not left standing as if it did.
  show(document->version().data().drawingProfile.GetProfileParams());
}

void CProjectedAxesDockWnd::Refresh() {
  WVGDoc* document = GetActiveVGDocIfIdle();
  if (document) {
    // Undo, other drawings and the bars change it too.
    const auto now = document->version().data().drawingProfile.GetProfileParams();
    // Comparing with the profile last seen keeps values that are not applied yet. While the
    // drawing stays at A, a typed B remains on show; when an undo makes it C, C replaces B. A
    // profile equal to the shown one is skipped, as show() would set scalesFollow_ anew.
    if (now != ofDrawing_ && now != profile_) show(now);
    ofDrawing_ = now;
  }
  for (const int axis : {ui::xShow, ui::yShow, ui::zShow}) enableItem(axis, document != nullptr);
  enableItem(ui::apply, document && !appliesAtOnce_);
  enableItem(ui::lock, ComputeTrueScales(ShownAxes::of(profile_)).has_value());
  const auto place = chosen();
  // An empty typed_ equals no profile. The two cases are those that remove() deals with.
  EnableDlgItemKeepFocus(*this, ui::remove,
                         typed_ == profile_ || (place && knownProfiles()[*place].isOwn), ui::save);
  // Last, since the fields read the profile_ that may just have been taken over.
  FieldPanel::Refresh();
}

// Changed fields arrive here as well and match none of the numbers. FieldPanel::OnChange() calls
// Refresh() afterwards.
void CProjectedAxesDockWnd::onButton(UINT control) {
  if (control == ui::xShow || control == ui::yShow || control == ui::zShow) showAxis(int(control));
  if (control == ui::apply) apply();
  if (control == ui::save) save();
  if (control == ui::remove) remove();
}

// The place counts in knownProfiles(), not in listed(): where the drawing's unnamed profile comes
// first there, place 0 here is entry 1 of the list.
std::optional<std::size_t> CProjectedAxesDockWnd::chosen() const {
  const auto& known = knownProfiles();
  const auto place = std::ranges::find(known, profile_, &technical::KnownProfile::profile);
  if (place == known.end()) return std::nullopt;
  return std::size_t(place - known.begin());
}

void CProjectedAxesDockWnd::save() {
  std::error_code none;
  // The error code keeps a failure from throwing, and the dialog opens all the same.
  std::filesystem::create_directories(technical::ownProfiles(), none);
  CFileDialog dialog(CFileDialog::For::saving, this);
  dialog.title = loadString(texts::axesSave);
  dialog.folder = technical::ownProfiles().string();
  dialog.fileName = profile_.name;
  dialog.types = {{loadString(texts::axesFiles), "*.pst"}};
  if (dialog.DoModal() != IDOK) return;
  const Result saved = SaveDrawingProfilePreset(dialog.GetPathName(), profile_);
  if (!saved) return tools::report(saved);
  // Compared before profile_ gets its new name, while both still hold the same.
  if (typed_ == profile_) typed_.reset();
  profile_.name = std::filesystem::path(dialog.GetPathName()).stem().string();
  changed();
}

void CProjectedAxesDockWnd::remove() {
  if (typed_ == profile_) {
    // Nobody has kept them: there is nothing to ask, and the drawing's own ones are shown again.
    typed_.reset();
    return show(ofDrawing_);
  }
  const auto place = chosen();
  if (!place || !knownProfiles()[*place].isOwn) return;
  // A copy, so that the profile asked about and the file deleted belong together even if the list
  // changes while the question is open.
  const technical::KnownProfile gone = knownProfiles()[*place];
  const std::string question = filled(loadString(texts::axesDeleteQuestion), {gone.profile.name});
  if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return;
  std::error_code failed;
  std::filesystem::remove(gone.file, failed);
  // A file that had already gone sets no error, so nothing is reported then.
  if (failed) tools::report(Result::failure(texts::axesNotDeleted, failed.value()));
}
