// What macros say of commands that leave no step in a drawing: files, windows, printing, the
// clipboard. Each answers what writes the lines when their turn comes.
#pragma once

#include <filesystem>
#include <functional>
#include <vector>

#include "module/app/Occasions.h"
#include "module/recording/VBARecord.h"
#include "windows/Message.h"

using WriteLines = std::function<void(VBARecord&)>;

/// None for what no macro does.
WriteLines linesFor(const Announcement& announcement);
/// The same for a command that the user has chosen.
WriteLines linesFor(UINT command);
WriteLines copyLines(const WVGDoc& document);

/// The macro goes on in this drawing, and finds it as the user does.
void enterDrawing(VBARecord& macro, const document::DocumentKey& drawing,
                  const document::Version& version, Objects selection);

/// A file under the name that was offered is named after each drawing in which the macro runs.
class ExportedName {
 public:
  ExportedName(const WVGDoc& document, std::filesystem::path chosen);

  /// A drawing that was never saved has no place beside it.
  void writeNeeds(VBARecord& macro) const;
  std::string text(const VBARecord& macro) const;

 private:
  std::filesystem::path path_;
  bool isOffered_, isBesideDrawing_;
  std::filesystem::path endingOfDrawing_;
};
