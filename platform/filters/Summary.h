// What a file tells about itself to whoever does not open it: file managers, the open dialog.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "com/Storage.h"

namespace filters {

struct Summary {
  std::string title;
  std::string subject;
  std::string author;
  std::string keywords;
  std::string notes;
  /// Name and version of the program that wrote the file.
  std::string program;
  com::FileTime created{};
  com::FileTime saved{};
  /// The version of the program in which the drawing was begun, such as 1250.
  std::int32_t createdVersion = 0;
  /// Objects of other programs that are edited in place: while there are any, the file is read
  /// by the user's own thread.
  std::int32_t inPlaceObjects = 0;

  friend bool operator==(const Summary&, const Summary&) = default;
};

/// For a drawing that is about to be saved: by which program, and when.
void sign(Summary& summary);

/// As the stream "\5SummaryInformation" of a compound file, which other programs know too.
std::string toBytes(const Summary& summary);
/// What is damaged or of another kind stays empty: nobody is kept from a drawing by its summary.
Summary summaryFrom(std::string_view bytes);

}  // namespace filters
