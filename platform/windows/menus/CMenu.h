// Menus that open at a place: context menus and those below buttons. The menus and bars of the main
// window belong to the framework.
//
//   CMenu menu;
//   menu.AppendMenu(36801);
//   menu.AppendSeparator();
//   menu.AppendMenu(36802, "Check links");
//   menu.TrackPopupMenu(*this, at);
//
// Captions, icons and keys of commands come from the program's own table. Whether a command is
// enabled and checked, the owner's update handlers say.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "windows/CWnd.h"

/// How a command looks in menus.
struct CommandLook {
  std::string caption;
  std::string icon;
  /// As in "Ctrl+Shift+S".
  std::string keys;
};

/// Where menus ask how a command looks.
void setCommandLooks(std::function<CommandLook(UINT command)> find);

class CMenu {
 public:
  struct Item {
    /// 0 for a gap and for a menu within this one.
    UINT command = 0;
    std::string text;
    std::string icon;
    std::string keys;
    std::vector<Item> items;
    /// Where the owner's handlers say nothing.
    bool enabled = true;
    bool checked = false;

    bool isGap() const { return command == 0 && items.empty(); }
  };

  /// With an empty text the entry looks as the program's table says.
  Item& AppendMenu(UINT command, std::string text = {}, std::string icon = {});
  Item& AppendPopup(std::string text, CMenu menu);
  void AppendSeparator() { items.emplace_back(); }

  /// Opens the menu at a place on the screen and waits. The answer is the chosen command, or 0; the
  /// owner gets it as WM_COMMAND.
  UINT TrackPopupMenu(CWnd& owner, PixelPoint at) const;
  /// Only answers what was chosen.
  UINT choose(CWnd& owner, PixelPoint at) const;

  std::vector<Item> items;
};
