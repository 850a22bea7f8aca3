// What the user has chosen for an export to the web, and the export itself.
#pragma once

#include <filesystem>

#include "module/web/Publishing.h"
#include "transfer/FtpUpload.h"

class WVGDoc;

namespace web {

struct WebExport {
  /// With all pages of the drawing.
  Publication all;

  enum class Range { all, current, selection, some };
  Range range = Range::all;
  /// As in "1-3, 5".
  std::string numbers = "1";
  document::NodeId currentPage = document::noNode;
  std::vector<document::NodeId> selection;

  std::filesystem::path folder;
  bool replaces = false;
  bool opensBrowser = false;
  bool uploads = false;
  transfer::FtpServer server;

  /// With the pages that he wants; fails where his page range names none.
  Outcome<Publication> wanted() const;
};

/// Where pages may go: the folder of the last time, that for web sites, which is made, the one of
/// the drawing, and the user's documents.
std::vector<std::filesystem::path> usualFolders(const WVGDoc& document);

/// As the drawing and the program remember it.
WebExport exportOf(WVGDoc& document);
/// For the next time; without the password. Names and titles go into the drawing as one step.
Result remember(WVGDoc& document, const WebExport& choice);

/// Beside the user's work, unless that waits for it: he hears how it has ended.
void publish(WVGDoc& document, const WebExport& choice, bool isAwaited = false);

}  // namespace web
