/*
 * Makes, forgets and loads the user's media libraries, which are kept under home() and registered
 * in the settings file. Making runs as a LastingTask known by placeOf(), so that makeLibraryOf()
 * can refuse a second one and forgetLibrary() can stop one under way. Success of either is told
 * through librariesChanged(). loadLibraries() sees to the library of the program's templates
 * before it reads the registries.
 */
#include "module/mediasearch/MediaLibraries.h"

#include "application/Status.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/Places.h"
#include "medialibrary/Volumes.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/mediasearch/MediaDescriber.h"
#include "names/texts/media-search.h"

namespace fs = std::filesystem;

namespace mediasearch {

namespace {

fs::path home() {
  return ::folders::userData() / "Media libraries";
}

fs::path ownFolder() {
  return ::folders::program() / "templates";
}

constexpr const char* ownKey = "Media Search";
/// When its folder was changed last before it became a library.
constexpr const char* ownTime = "Templates";
// Stored in place of a change time once the user has forgotten the library; makeOwnLibrary() then
// returns before any work.
constexpr std::int64_t notWanted = -1;

void rememberOwn(const fs::path& settings, std::int64_t time) {
  Settings kept(settings);
  kept.set(ownKey, ownTime, time);
  if (const Result saved = kept.save(); !saved) logWarning(saved.reason());
}

/// What the program brings along can be searched without the user's doing anything for it, unless
/// he has removed that. It is made again after an update.
void makeOwnLibrary(const fs::path& settings, Progress& progress) {
  const fs::path own = ownFolder();
  std::error_code none;
  if (!fs::is_directory(own, none)) return;
  // Taken before the work starts, so a change during it makes the times differ and leads to
  // another making next time.
  const std::int64_t time = fs::last_write_time(own, none).time_since_epoch().count();
  const std::int64_t before = Settings(settings).number(ownKey, ownTime).value_or(0);
  if (before == notWanted || before == time) return;
  const auto made = medialibrary::makeLibrary(own, loadString(texts::mediaTemplates), &describe,
                                              home(), settings, progress);
  // Remembered after success alone: a cancelled or failed making is tried again at the next call.
  if (made) rememberOwn(settings, time);
  if (!made && !progress.isCancelled()) logWarning(made.reason());
}

void select(const std::string& library) {
  IniFile profile(g_pVGApp->settingsFile());
  medialibrary::selectNewLibrary(library, profile);
  if (const Result saved = profile.save(); !saved) logWarning(saved.reason());
}

}  // namespace

Event<>& librariesChanged() {
  static Event<> event;
  return event;
}

namespace {

/// By which the work for a library is known while it is under way.
fs::path placeOf(const std::string& id) {
  return home() / id;
}

}  // namespace

void makeLibraryOf(const fs::path& folder) {
  const fs::path place = placeOf(medialibrary::libraryIdOf(folder));
  if (LastingTask::at(place)) return StatusSetMessageText(loadString(texts::mediaIsMade));
  // "/" and paths that end in a slash have no file name, so the whole path serves as the name.
  const std::string name = (folder.has_filename() ? folder.filename() : folder).string();
  const fs::path settings = g_pVGApp->settingsFile();
  // The work can return only a Result, so the number of files left out reaches tell() through this
  // shared count.
  const auto leftOut = std::make_shared<std::size_t>(0);
  const auto make = [=](Progress& progress) {
    const auto made =
        medialibrary::makeLibrary(folder, name, &describe, home(), settings, progress);
    if (made) *leftOut = made->leftOut;
    return made.result();
  };
  // isNew is settled before the task starts, while the registry still shows the old state. Making
  // a known library anew thus doesn't call select(), and leaves the user's choice to him.
  const auto tell = [=, isNew = !isLibrary(folder)](const Result& made) {
    if (made.isCancelled()) return;
    if (!made) return ShowWarningText(made.reason());
    if (isNew) select(medialibrary::libraryIdOf(folder));
    StatusSetMessageText(filled(loadString(texts::mediaMade), {name}));
    librariesChanged().tell();
    if (*leftOut > 0)
      ShowWarningText(filled(loadString(texts::mediaLeftOut), {name, std::to_string(*leftOut)}));
  };
  LastingTask::start({}, {.name = filled(loadString(texts::mediaMaking), {name}), .work = make},
                     tell, place);
}

bool isLibrary(const fs::path& folder) {
  return medialibrary::isRegistered(g_pVGApp->settingsFile(), medialibrary::libraryIdOf(folder));
}

void forgetLibraryOf(const fs::path& folder) {
  forgetLibrary(medialibrary::libraryIdOf(folder), folder.filename().string());
}

void forgetLibrary(const std::string& id, const std::string& title) {
  // It would come back at its end.
  if (const auto making = LastingTask::at(placeOf(id))) {
    making->RequestInterrupt();
    // The work has to be over before removeLibrary() takes away the same library.
    making->wait();
    making->finish();
  }
  const Result done = medialibrary::removeLibrary(id, home(), g_pVGApp->settingsFile());
  if (!done) return ShowWarningText(done.reason());
  // Without this mark the library would be made again as soon as the templates folder changed.
  if (id == medialibrary::libraryIdOf(ownFolder()))
    rememberOwn(g_pVGApp->settingsFile(), notWanted);
  StatusSetMessageText(filled(loadString(texts::mediaForgotten), {title}));
  librariesChanged().tell();
}

medialibrary::Libraries loadLibraries(const fs::path& settings,
                                      const medialibrary::Libraries& before,
                                      const std::vector<fs::path>& searchPaths,
                                      Progress& progress) {
  // Comes before the registries are read, so that a library made just now is among those loaded.
  makeOwnLibrary(settings, progress);
  // Two registries are read: a file in the program's folder with the same name as the settings,
  // and the settings themselves.
  auto libraries = medialibrary::LoadLibraries(
      medialibrary::ReadLibraryRegistry({::folders::program() / settings.filename(), settings}),
      before);
  std::vector<fs::path> discs = searchPaths;
  for (const ::folders::Volume& volume : ::folders::volumes()) discs.push_back(volume.path);
  medialibrary::LocateVolumes(libraries, discs);
  return libraries;
}

}  // namespace mediasearch
