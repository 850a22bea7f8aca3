/*
 * Brings 3D models into a drawing as projected views. The user picks files and options in a
 * dialog, orderOf makes a ModelOrder of them, and ImportModels either draws it while the user
 * waits or leaves it to a window of the converter. Both ways end in place, which hands the drawn
 * file over to be placed by hand. A model turned by hand comes back later: its task posts a
 * message with a number, and takeTurned fetches the entry with that number from turned. Files
 * opened by the general import go through drawFile instead, without the dialog.
 */
#include "module/technical/W3DImport.h"

#include <filesystem>

#include "application/text/OnscreenText.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/display/RulerUnits.h"
#include "module/docview/WVGView.h"
#include "module/filters/ImportPlacing.h"
#include "module/technical/FieldPanel.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/ModelConverter.h"
#include "module/technical/Profiles.h"
#include "names/commands.h"
#include "names/dialogs/Import3D.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"
#include "windows/ScreenNumber.h"
#include "windows/dialogs/CFileDialog.h"

namespace technical {

namespace {

constexpr const char* settingsKey = "3D Import";
// The place in this list is what is kept in the settings, so another order would change the
// meaning of stored values. The number of entries is repeated as a limit in choose, and drawFile
// takes the first.
constexpr TextId views[] = {texts::frontView, texts::backView, texts::leftView,
                            texts::rightView, texts::topView,  texts::bottomView};

/// How models are drawn, besides the profiles that are known.
enum Axes : std::size_t { ofDrawing, byHand, flat, firstProfile };

// Places in the lists of the dialog. From firstProfile on, axes counts through the known profiles:
// 3 is the first of them and 4 the second.
struct Choices {
  std::size_t unit = 0;
  std::size_t axes = ofDrawing;
  std::size_t view = 0;
};

/// Stands beside the files.
class ModelOptions : public FieldPanel {
 public:
  static constexpr int layout = dialogs::import3D;

  explicit ModelOptions(Choices& choices) : FieldPanel(layout), choices_(choices) {}

 protected:
  bool OnInitDialog() override {
    fields_.bind(dialogs::Import3D::unit,
                 listField({texts::modelUnitStored, texts::modelUnitInches, texts::modelUnitMm},
                           choices_.unit));
    fields_.bind(
        dialogs::Import3D::preset,
        framework::ChoiceField{{},
                               120,
                               &axesChoices,
                               [this] {
                                 const auto choices = axesChoices();
                                 // The list can have become shorter since the place was chosen, so
                                 // a place beyond the end shows the last entry.
                                 return choices[std::min(choices_.axes, choices.size() - 1)];
                               },
                               [this](std::size_t place) { choices_.axes = place; }});
    fields_.bind(dialogs::Import3D::view,
                 listField({std::begin(views), std::end(views)}, choices_.view));
    fields_.show();
    return CDialog::OnInitDialog();
  }

 private:
  // The three fixed names must stand in the order of Axes, with the known profiles behind them,
  // because the place in this list is stored as the value of axes.
  static std::vector<framework::Choice> axesChoices() {
    std::vector<framework::Choice> choices;
    for (const TextId name : {texts::modelDrawingAxes, texts::modelByHand, texts::modelFlat})
      choices.push_back({loadString(name), ""});
    for (const KnownProfile& known : knownProfiles()) choices.push_back({known.profile.name, ""});
    return choices;
  }

  // Belongs to the caller, who reads it after the dialog has closed; it must outlive the panel.
  Choices& choices_;
};

/// A profile is known by its name: others may come and go.
std::size_t axesOfProfile(const std::string& name) {
  const auto& known = knownProfiles();
  const auto place = std::ranges::find(
      known, name, [](const KnownProfile& each) -> const auto& { return each.profile.name; });
  // A name that is no longer known falls back to the axes of the drawing.
  return place == known.end() ? ofDrawing : firstProfile + std::size_t(place - known.begin());
}

/// What one millimetre on the page stands for.
double scaleOf(const WVGDoc& document) {
  return document.version().preferences().GetWorldScale();
}

ModelOrder orderOf(const WVGDoc& document, const Choices& choices,
                   const std::vector<std::string>& files) {
  ModelOrder order{.files = files,
                   .unit = choices.unit,
                   .isTurnedByHand = choices.axes == byHand,
                   .scale = scaleOf(document)};
  order.view = loadString(views[choices.view]);
  const auto& known = knownProfiles();
  // Three cases: a known profile is taken from the list, flat leaves the order without a profile,
  // and the rest take that of the drawing. The rest are ofDrawing, byHand and a place that the
  // list no longer has.
  if (choices.axes >= firstProfile && choices.axes - firstProfile < known.size()) {
    order.profile = known[choices.axes - firstProfile].profile;
  } else if (choices.axes != flat) {
    order.profile = document.version().data().drawingProfile;
  }
  return order;
}

/// False when the user has chosen nothing.
bool choose(std::vector<std::string>& files, Choices& choices) {
  Settings settings(g_pVGApp->settingsFile());
  // A number that is missing, negative or not below the end becomes 0. With an end of 6, 5 is kept
  // and 6 is not.
  const auto kept = [&](const char* name, std::size_t end) {
    const auto value = settings.number(settingsKey, name).value_or(0);
    return value >= 0 && value < std::int64_t(end) ? std::size_t(value) : 0;
  };
  // Axes is limited to the fixed entries, since the place of a profile may have shifted. A stored
  // 4 becomes 0 here, and the name kept beside it then finds the present place.
  choices = {kept("Unit", 3), kept("Axes", firstProfile), kept("View", 6)};
  if (const auto profile = settings.text(settingsKey, "Profile"); profile && !profile->empty())
    choices.axes = axesOfProfile(*profile);
  ModelOptions page(choices);
  CFileDialog dialog(CFileDialog::For::openingSeveral);
  dialog.title = loadString(texts::modelImport);
  dialog.folder = settings.text(settingsKey, "Folder").value_or("");
  dialog.types = {{loadString(texts::modelAll), "*.step;*.stp;*.iges;*.igs;*.dxf"},
                  {"STEP", "*.step;*.stp"},
                  {"IGES", "*.iges;*.igs"},
                  {"DXF", "*.dxf"}};
  // Set after the types, whose number is the limit for the stored value.
  dialog.type = int(kept("Type", dialog.types.size()));
  dialog.options = &page;
  dialog.optionsTemplate = ModelOptions::layout;
  // Leaving the dialog without a choice keeps the settings as they were.
  if (dialog.DoModal() != IDOK) return false;
  files = dialog.GetPathNames();
  settings.set(settingsKey, "Folder", std::filesystem::path(files.front()).parent_path().string());
  settings.set(settingsKey, "Unit", std::int64_t(choices.unit));
  settings.set(settingsKey, "Type", std::int64_t(dialog.type));
  const std::size_t profile = choices.axes - firstProfile;
  // The list may have been read anew while the dialog was open, so the place is checked before a
  // name is taken from it.
  const bool isProfile = choices.axes >= firstProfile && profile < knownProfiles().size();
  settings.set(settingsKey, "Axes", std::int64_t(choices.axes));
  settings.set(settingsKey, "Profile", isProfile ? knownProfiles()[profile].profile.name : "");
  settings.set(settingsKey, "View", std::int64_t(choices.view));
  (void)settings.save();
  return true;
}

void importModel(WVGDoc& document) {
  // Asked before the dialog, so that the user does not choose files for which there is no place.
  if (const auto place = placeOfNewObjects(document.version()); !place)
    return tools::report(place.result());
  std::vector<std::string> files;
  Choices choices;
  if (choose(files, choices)) ImportModels(orderOf(document, choices, files));
}

using Drawn = Outcome<std::optional<TemporaryFile>>;

/// For a model whose drawing was closed while the user turned it.
void openDrawingFor(const ModelOrder& order) {
  // SendMessage returns only when the command has been handled, so the new drawing can be asked
  // for right after it. If none was made, the caller finds no view and reports that.
  AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::newDrawing);
  WVGDoc* const made = GetActiveVGDoc();
  if (!made) return;
  // The new drawing takes over the projection and scale that the model was ordered with. An order
  // without a profile leaves the drawing the one it has.
  if (order.profile) tools::report(useProfile(*made, *order.profile));
  tools::report(setDrawingScale(*made, order.scale));
}

// Takes the three possible answers of the converter: a failure is reported, success without a file
// ends quietly, and a file goes on to be placed.
void place(const ModelOrder& order, const Drawn& drawn) {
  if (!drawn) return tools::report(drawn.result());
  if (!*drawn) return;
  if (!GetActiveVGView()) openDrawingFor(order);
  // Asked again, since opening a drawing can have failed.
  if (!GetActiveVGView()) return tools::report(Result::failure(texts::modelWithoutDrawing));
  // A text without letters ends when the file is read, and would take along what waits above it.
  if (OnscreenText::of(*GetActiveVGDoc())) AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::pickTool);
  // The model was drawn at the scale of its order, but the active drawing may have another by now.
  // Ordered at 100 and placed in a drawing at 50, it gets the factor 2.
  placeByHand({(*drawn)->path().string()},
              {.isModel = true,
               .scale = order.scale / scaleOf(*GetActiveVGDoc()),
               .title = std::filesystem::path(order.files.front()).filename().string()},
              **drawn);
}

/// DXF files are drawings more often than models.
bool isModel(const std::string& path) {
  // Lower case first, so that an extension in capitals is recognised too.
  const std::string extension = toLower(std::filesystem::path(path).extension().string());
  constexpr const char* all[] = {".step", ".stp", ".iges", ".igs"};
  return std::ranges::count(all, extension) > 0;
}

// Returns only with the answer, so the order can be captured by reference. In turn the task
// outlives the call and needs a copy.
Drawn draw(const ModelOrder& order) {
  return answerStoppable<Drawn>(loadString(texts::modelDrawing),
                                [&](Progress& progress) { return drawModel(order, progress); });
}

/// In the projection of the drawing that it comes into.
Drawn drawFile(const std::string& path, const ImportOptions& options) {
  // There is no dialog on this way, so the view is fixed to the front one, and unit and turning by
  // hand keep their defaults.
  return draw({.files = {path},
               .profile = options.profile,
               .view = loadString(views[0]),
               .scale = options.worldScale});
}

/// Models in windows of the converter. The user goes on drawing until he has turned them as he
/// wants them.
struct Turned {
  // Kept because place needs the scale, profile and file name long after the import command has
  // ended.
  ModelOrder order;
  Task<Drawn> task;
};
// Waiting models by number. An entry owns its task and stays until takeTurned removes it or the
// program ends.
std::map<int, Turned>& turned() {
  static std::map<int, Turned> all;
  return all;
}

// Posted by turn and received through followTurnedModels. No other message to the main window may
// use this number.
constexpr UINT modelTurned = WM_USER + 0x72;

// Starts the converter and returns at once. Numbers are not used again, so a message that arrives
// late cannot fetch another model.
void turn(ModelOrder order) {
  static int last = 0;
  const int number = ++last;
  // The owner has to be set before the order is copied, once into the entry and once into the
  // task.
  order.owner = screenNumberOf(*AfxGetMainWnd());
  turned().try_emplace(
      number,
      Turned{order, Task<Drawn>([order](Progress& progress) { return drawModel(order, progress); },
                                [number, frame = AfxGetMainWnd()->GetSafeHwnd()] {
                                  // Only the number is posted. The entry is looked up when the
                                  // main window handles the message, so this function leaves the
                                  // map alone.
                                  PostMessage(frame, modelTurned, number);
                                })});
}

void takeTurned(CMainFrame& frame, WPARAM number) {
  // The message can arrive in the middle of other work, so placing waits for whenAtRest. The
  // number is captured by value, as this function has returned by then.
  whenAtRest([&frame, number] {
    // Taking the entry out of the map keeps its order and task alive until the end of this
    // function, and a second message with the same number finds nothing.
    auto model = turned().extract(int(number.number()));
    if (model.empty()) return;
    // Placing is done by hand in the drawing, so a minimised main window is restored first.
    if (frame.IsIconic()) frame.ShowWindow(SW_RESTORE);
    place(model.mapped().order, model.mapped().task.take());
  });
}

}  // namespace

// An order to be turned by hand returns here at once and reaches place later, through takeTurned.
void ImportModels(const ModelOrder& order) {
  if (order.isTurnedByHand) return turn(order);
  place(order, draw(order));
}

void addModelImport(DocumentCommands& map) {
  map.command(cmd::import3DModel, &importModel);
}

void takeModelFiles() {
  // From now on files that isModel accepts are drawn by drawFile when they are imported like other
  // files.
  addFileConverter({&isModel, &drawFile});
}

void followTurnedModels(FrameCommands& map) {
  map.message(modelTurned, &takeTurned);
  // Ends the tasks still waiting at a known moment, instead of leaving them to the destruction of
  // static objects.
  onMoment(Moment::ended, [] { turned().clear(); });
}

}  // namespace technical
