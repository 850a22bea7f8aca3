// Names of files and folders that media collections have in one country or another.
#pragma once

#include <filesystem>
#include <string>

namespace medialibrary {

struct CatalogueNames {
  /// Tells about the folder that it lies in.
  std::string folderFile = "folder.cfg";
  /// Gives the files of its folder longer names.
  std::string longNameFile = "longname.cfg";
  std::string samplesFolder = "Samples";

  /// As the program's file COUNTRY.INI has them.
  static const CatalogueNames& ofThisCountry();
};

/// A file of a disc whose names came out in small letters or capitals; empty where there is none.
std::filesystem::path inAnyCase(const std::filesystem::path& folder, const std::string& name);
/// The same for a whole path, of which any part may be called so. What is not there keeps its name.
std::filesystem::path placeInAnyCase(const std::filesystem::path& path);

}  // namespace medialibrary
