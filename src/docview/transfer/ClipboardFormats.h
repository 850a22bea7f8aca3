// The formats in which drawings leave and enter the program by the clipboard and by dragging.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/TextId.h"
#include "windows/transfer/COleDataObject.h"

namespace formats {

/// Both hold a whole file of this program's format.
constexpr std::string_view drawing = "NubixDrawFile";
constexpr std::string_view embedSource = "Embed Source";

constexpr std::string_view pdf = "application/pdf";
constexpr std::string_view metafile = "image/x-emf";
/// The same, as office programs name it here.
constexpr std::string_view officeMetafile =
    "application/x-openoffice-emf;windows_formatname=\"Image EMF\"";
constexpr std::string_view png = "image/png";
constexpr std::string_view bmp = "image/bmp";

/// Names of files in UTF-16, each ended by a zero: a list that an empty name ends, a list behind a
/// 16-bit count, and a single one.
constexpr std::string_view downloadedFiles = "Tesmavore Internet File Data";
constexpr std::string_view clipArtFiles = "NubixQuiltor File Transfer";
constexpr std::string_view fileName = "FileName";

}  // namespace formats

struct PasteFormat {
  enum class Kind {
    native,
    files,
    objects,
    text,
    picture,
    // Files that stay what they are.
    embeddedFiles,
    fileIcons,
    linkedFiles
  };

  std::string_view format;
  Kind kind;
  /// The text that tells the user what it is.
  TextId name;
  /// The filter that reads and writes objects and texts.
  int filter = 0;
};

/// Null for a format that can't be pasted.
const PasteFormat* findPasteFormat(std::string_view format);
/// Those of the offered formats that can be pasted, the best first.
std::vector<const PasteFormat*> pasteFormatsOf(const COleDataObject& data);

/// The files that a format of the kind `files` names.
std::vector<std::string> GetDroppedFileList(const COleDataObject& data, std::string_view format);
