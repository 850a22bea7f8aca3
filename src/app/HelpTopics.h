// Where the manual tells of what the user sees. resources/help.tsv names the page and its heading
// for dialogs, panels and pages of the options by the files in which these are drawn, for commands
// and other topics by their numbers, and for what is going on by the state of the tool ("state 38")
// or by the kind of what is selected ("kind 2").
#pragma once

#include <filesystem>
#include <optional>
#include <string>

struct PlaceInManual {
  std::filesystem::path page;
  /// Empty for the beginning of the page.
  std::string heading;

  friend bool operator==(const PlaceInManual&, const PlaceInManual&) = default;
};

/// Topics that are no dialogs and no commands.
namespace helpTopics {
constexpr int rulerMenu = 35270, navigator = 35271, rulers = 35272, scrollBars = 35273;
constexpr int whatsNew = 11061, support = 11062;
}  // namespace helpTopics

/// By the number of a dialog, a command or another topic; 0 stands for the whole manual. A command
/// without a row of its own is told of where its name stands out in the text.
std::optional<PlaceInManual> manualOn(int topic);

/// On the tool in use, what it is doing, or what is selected with it.
PlaceInManual manualOnWork();

/// The innermost of the dialogs and panels around the keyboard, or behind a tab that was just
/// clicked, of which the manual tells; or 0.
int helpTopicAtFocus();
