// Where the manual tells of a dialog, a panel or a page of the options: resources/help.tsv names
// the page and its heading for each.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

struct PlaceInManual {
  std::filesystem::path page;
  /// Empty for the beginning of the page.
  std::string heading;
};

/// By the number of a dialog; 0 stands for the whole manual.
std::optional<PlaceInManual> manualOn(int dialog);

/// The innermost of the dialogs and panels around the keyboard of which the manual tells, or 0.
int helpTopicAtFocus();
