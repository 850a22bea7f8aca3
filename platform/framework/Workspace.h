// What the menus and bars hold, in which order: resources/workspace.txt, or the user's own.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "com/Guid.h"
#include "windows/Message.h"

namespace framework {

/// An entry of a menu or a bar, or a whole menu or bar by its name.
struct Item {
  /// The command that it shows; 0 for a menu, a bar and a gap.
  UINT command = 0;
  /// Above 0: a list that grows and shrinks, of the commands from the first to this one. Those are
  /// shown to which a handler gives a text.
  UINT last = 0;
  std::string name;
  /// Of a menu or a bar: by which the program calls it.
  std::vector<GUID> ids;
  std::vector<Item> items;

  bool isGap() const { return command == 0 && name.empty(); }
  friend bool operator==(const Item&, const Item&) = default;
};

struct Workspace {
  std::vector<Item> menus;
  std::vector<Item> toolbars;
  std::vector<Item> toolbox;
  std::vector<Item> propertyBars;
  std::vector<Item> contextMenus;
  std::vector<Item> statusBar;
  std::vector<Item> panels;
  /// Of commands that have other keys than the table of commands says; empty for none at all.
  std::map<UINT, std::string> keys;

  /// A failure names the line.
  static Outcome<Workspace> read(std::string_view text);
  std::string write() const;
  /// What was not changed here since it was as `before` stays as somebody else has made it.
  void takeNewOf(const Workspace& theirs, const Workspace& before);
  /// Fails for one that would not be read again as it is.
  Result check() const;

  friend bool operator==(const Workspace&, const Workspace&) = default;
};

const Item* findItem(const std::vector<Item>& items, std::string_view name);
const Item* findItem(const std::vector<Item>& items, const GUID& id);

}  // namespace framework
