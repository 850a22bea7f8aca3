// What the desktop knows of kinds of files.
#pragma once

#include <string>

struct FileType {
  /// As in "text/plain".
  std::string id;
  /// For the user: "plain text document".
  std::string name;
};
/// By the name of a file alone.
FileType fileTypeOf(const std::string& fileName);

/// The name of the program in which the user opens files of a type; empty for none.
std::string programForType(const std::string& id);
