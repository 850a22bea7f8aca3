// The options: pages in a tree, to which every feature adds its own.
//
//   registerOptionPage({.number = 9, .parent = optionsOf::workspace, .caption = texts::myPage,
//                       .make = [] { return std::make_unique<BackupPage>(); }});
//
// A page is made when the user first looks at it. What he has set counts when he says OK or Apply:
// the page takes its values in OnOK().
#pragma once

#include "base/TextId.h"
#include "windows/dialogs/CPropertySheet.h"

/// The groups of the tree.
namespace optionsOf {
constexpr int workspace = 0;  ///< The program
constexpr int document = 22;  ///< The active drawing
constexpr int global = 43;    ///< What the programs of the family share
// Pages of one feature that others lead to, or add theirs to.
constexpr int fonts = 14;
constexpr int saving = 37;
constexpr int webLayout = 38;
constexpr int webImages = 39;
constexpr int toolbox = 49;
/// Below it stand the pages that components bring, too.
constexpr int firstOfComponents = 52, lastOfComponents = 65;
}  // namespace optionsOf

struct OptionPage {
  /// Names the page. Pages stand in the order of their numbers.
  int number = 0;
  /// The number of the group or the page that it stands below; none for a group.
  std::optional<int> parent = {};
  TextId caption;
  /// Without it choosing the entry shows the first page below.
  std::function<std::unique_ptr<CPropertyPage>()> make = {};
  /// Asked when the options open; always offered without it.
  std::function<bool()> isOffered = {};
  /// In place of the caption, for pages that are not the program's.
  std::string title = {};
};

void registerOptionPage(OptionPage page);
void withdrawOptionPage(int number);
/// What choosing a group itself shows; without it, the first page below.
void giveGroupPage(int group, std::function<std::unique_ptr<CPropertyPage>()> make);

/// From one of its pages: the sheet turns to another one. False when it can't.
bool ShowOptionPage(const CPropertyPage& from, int page);

/// Adds the key of a command, if it has one, to the caption of the box that does the same.
void ShowKeyOf(UINT command, CPropertyPage& page, int box);

/// Opens the options at a page, or at the one that was seen last. True after OK.
bool ShowOptionsSheet(std::optional<int> page = {});
