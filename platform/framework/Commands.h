// What every command is called and looks like. The table stands in resources/commands.tsv; what a
// command does stands in the message maps.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Result.h"
#include "windows/CFrameWnd.h"

namespace framework {

struct Command {
  enum class Kind {
    action,
    toggle,  ///< Is on or off
    choice,  ///< One of several, of which one is on
    flyout,  ///< Opens further commands
    box      ///< A field or a display in a bar
  };

  UINT id = 0;
  Kind kind = Kind::action;
  std::string caption;
  /// As in "Ctrl+Shift+S"; empty for none.
  std::string keys;
  std::string icon;
  /// A sentence for the status bar and the tip of a button.
  std::string tip;
};

class Commands {
 public:
  static Outcome<Commands> read(std::string_view table);
  /// The program's own.
  static const Commands& all() { return program(); }
  /// Gives commands of the program other keys than the table does: all others get theirs back.
  static void changeKeys(const std::map<UINT, std::string>& keys) { program().setKeys(keys); }
  /// Adds a command that no table knows, such as a macro, or gives it other words. It can then
  /// stand on bars and have keys as all others.
  static void offer(Command command);
  /// It is not offered any more. Where it stands it shows nothing.
  static void withdraw(UINT id);

  const Command* find(UINT id) const;
  const std::vector<Command>& list() const { return list_; }
  /// Those with the words in their captions, in the order of these.
  std::vector<const Command*> named(std::string_view words) const;
  std::vector<Accelerator> accelerators() const;
  /// Those of the table, whatever the user has made of them.
  const std::string& factoryKeysOf(const Command& command) const;

 private:
  static Commands& program();
  void setKeys(const std::map<UINT, std::string>& keys);

  std::vector<Command> list_;
  std::unordered_map<UINT, size_t> places_;
  /// The keys of the table, where they were changed.
  std::map<UINT, std::string> factoryKeys_;
  /// By the user, also to commands that are not there now.
  std::map<UINT, std::string> givenKeys_;
};

/// Reads "Ctrl+Shift+S". Keys without Ctrl, Alt or a function key act only while no text is typed.
/// None for what names no key.
std::optional<Accelerator> acceleratorOf(std::string_view keys, UINT command);
/// The reverse; empty for a key that cannot start commands, such as Shift alone.
std::string textOf(const Accelerator& accelerator);

}  // namespace framework
