/*
 * Counts, keeps and fetches versions of drawings through a library named in the settings. Nothing
 * is loaded until isLoaded is first asked; it tries once and remembers that. versionsOf goes
 * through isLoaded, and RetrieveDocumentVersion through versionsOf, so neither calls into a
 * library that is not there.
 */
#include "module/archive/VersionArchive.h"

#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/Opening.h"
#include "names/texts/archive.h"

namespace {

constexpr int firstUsableVersion = 8;

std::string listedLibrary() {
  return Settings(g_pVGApp->settingsFile()).text("Version archive", "InprocServer32").value_or("");
}

}  // namespace

VersionArchive& VersionArchive::instance() {
  static VersionArchive archive;
  return archive;
}

bool VersionArchive::isListed() {
  return !listedLibrary().empty();
}

bool VersionArchive::isLoaded() {
  // Set before loading, so that a failed attempt is not repeated, nor its warning.
  if (!std::exchange(wasTried_, true)) {
    load();
    // It is asked while menus are made, when no message can come.
    if (!library_ && isListed()) {
      whenAtRest(
          [] { ShowWarningText(filled(loadString(texts::archiveUnusable), {listedLibrary()})); });
    }
  }
  return library_.has_value();
}

void VersionArchive::load() {
  auto library = com::PluginLibrary::open(listedLibrary());
  if (!library) return logWarning(library.reason());
  auto* const version = library->find<decltype(HxVersion)>("HxVersion");
  if (!version || version() < firstUsableVersion) {
    return logWarning("The library for versions of drawings is too old, or none.");
  }
  info_ = library->find<decltype(HxInfo)>("HxInfo");
  archive_ = library->find<decltype(HxArchive)>("HxArchive");
  retrieve_ = library->find<decltype(HxRetrieveEx)>("HxRetrieveEx");
  // Stored last, so a library that is too old leaves library_ empty. Functions it lacks stay null,
  // which versionsOf tests before calling.
  library_ = *std::move(library);
}

int VersionArchive::versionsOf(const std::string& drawing) {
  // isLoaded must come first, since it fills the pointers. Without retrieve_ the answer is 0, even
  // if versions could be counted.
  return isLoaded() && info_ && retrieve_ ? info_(drawing.c_str()) : 0;
}

Result VersionArchive::archive(const std::string& drawing) {
  if (canArchive() && archive_(drawing.c_str()) == 1) return {};
  return Result::failure(filled(loadString(texts::archiveFailed), {drawing}));
}

Outcome<std::string> VersionArchive::RetrieveDocumentVersion(const std::string& drawing) {
  // Any count but 0 also shows that retrieve_ is set.
  if (versionsOf(drawing) == 0)
    return Result::failure(filled(loadString(texts::archiveHasNone), {drawing}));
  const std::string target = MakeUniqueDocumentPath(drawing);
  std::error_code none;
  // Success counts only if the file is there too; the error code keeps exists from throwing.
  if (retrieve_(drawing.c_str(), target.c_str()) == 1 && std::filesystem::exists(target, none))
    return target;
  return Result::failure(filled(loadString(texts::archiveNotRetrieved), {drawing}));
}
