// Macros for all drawings, and what plug-ins add, as commands: on menus, bars and keys. Each has a
// number that it keeps between runs of the program, for the user's bars and keys go by it.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "module/app/AppCommands.h"
#include "names/commands.h"

class WVBAApp;

class MacroCommandTable {
 public:
  /// Up to the next number that stands for something else.
  static constexpr UINT last = cmd::firstBarItem - 1;
  static constexpr std::size_t size = last - cmd::firstMacro + 1;

  struct Entry {
    /// "GlobalMacros.Module1.Main", or the name of a plug-in's command.
    std::string name;
    std::string caption;
    std::string description = {};
    bool isOfPlugin = false;

    friend bool operator==(const Entry&, const Entry&) = default;
  };

  /// 0 when there is no room. One that is there keeps its number and gets the new words.
  UINT Add(const Entry& entry);
  /// False when there is one of that name already, but for one of the last run.
  bool addOfPlugin(Entry entry);
  bool Remove(UINT command);
  /// It keeps its number. Names that end with a full stop mean all macros below.
  void rename(std::string_view before, std::string_view now);

  const Entry* find(UINT command) const;
  UINT commandOf(std::string_view name) const;
  /// Also of one that may still come: a workspace of another machine has it. 0 when there is no
  /// room.
  UINT placeOf(std::string_view name);
  /// A workspace or the last run has it. Whether it is still there shows later.
  bool isAwaited(UINT command) const;
  /// Also of one that has gone. Empty for a number that nobody had.
  const std::string& nameOf(UINT command) const;

  /// Those of the last run. Nothing else is read for them. What plug-ins have added stands there
  /// too, before they are loaded, so that bars and keys know it.
  void read();
  /// When plug-ins had their chance to add them again: those of plug-ins that have gone.
  void removeAbsent();
  void write() const;

  friend bool operator==(const MacroCommandTable&, const MacroCommandTable&) = default;

 private:
  /// That which it had before, or one that nobody has or had, or any that is free. 0 for none.
  UINT freeNumberFor(std::string_view name) const;

  std::array<std::optional<Entry>, size> entries_;
  /// Whose number it was, or still is, until its plug-in adds it again. Bars and keys may have it,
  /// so that others get it last.
  std::array<std::string, size> former_;
};

MacroCommandTable& macroCommands();

/// Brings the table in line with the macros that there are now.
void offerMacros(WVBAApp& host);

/// "Caption: what it does" above a procedure gives both; without a colon it is what the macro does.
MacroCommandTable::Entry macroEntry(const std::string& name, std::string description);

void addMacroCommands(AppCommands& map);
/// Before workspaces are read.
void nameMacroCommands();
