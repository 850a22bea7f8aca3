/*
 * Supplies the names that media folders use and finds files whose names differ from the wanted
 * ones in capitals. The names are read once per run, while the two searches look at the disk at
 * each call.
 */
#include "medialibrary/CatalogueNames.h"

#include <QLocale>

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace medialibrary {

const CatalogueNames& CatalogueNames::ofThisCountry() {
  static const CatalogueNames names = [] {
    CatalogueNames made;
    const IniFile file(folders::program() / "COUNTRY.INI");
    const QLocale::Territory here = QLocale().territory();
    const bool isInAmerica = here == QLocale::UnitedStates || here == QLocale::Canada;
    // The values from the struct are passed along as defaults for entries that the file lacks.
    made.folderFile = file.value("Catalog Options", "FolderCFG", made.folderFile);
    made.longNameFile = file.value("Catalog Options", "longname", made.longNameFile);
    made.samplesFolder =
        file.value("CD Dir Architecture", isInAmerica ? "SamplesCDDir" : "IntSamplesCDDir",
                   made.samplesFolder);
    return made;
  }();
  return names;
}

fs::path inAnyCase(const fs::path& folder, const std::string& name) {
  // Tries three spellings without listing the folder, so a file in mixed case is found only if
  // name is spelled just so.
  for (const std::string& each : {name, toLower(name), toUpper(name)}) {
    std::error_code none;
    if (fs::is_regular_file(folder / each, none)) return folder / each;
  }
  return {};
}

fs::path placeInAnyCase(const fs::path& path) {
  std::error_code none;
  // The second condition ends the recursion at a root, which is its own parent and would otherwise
  // call itself for ever.
  if (fs::exists(path, none) || !path.has_relative_path()) return path;
  // The parent is put right first, so the listing below reads a folder by its real name. If that
  // folder is missing, the listing is empty and the wanted name is kept.
  const fs::path folder = placeInAnyCase(path.parent_path());
  const std::string name = path.filename().string();
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (equalsIgnoringCase(entry.path().filename().string(), name)) return entry.path();
  }
  return folder / name;
}

}  // namespace medialibrary
