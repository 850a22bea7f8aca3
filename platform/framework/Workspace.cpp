#include "framework/Workspace.h"

#include <array>
#include <charconv>

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "framework/ItemIds.h"
#include "names/texts/customise.h"

namespace framework {

namespace {

struct Section {
  std::string_view title;
  std::vector<Item> Workspace::*items;
};

constexpr std::array sections{Section{"MENUS", &Workspace::menus},
                              Section{"TOOLBARS", &Workspace::toolbars},
                              Section{"TOOLBOX", &Workspace::toolbox},
                              Section{"PROPERTY BARS", &Workspace::propertyBars},
                              Section{"CONTEXT MENUS", &Workspace::contextMenus},
                              Section{"STATUS BAR", &Workspace::statusBar},
                              Section{"PANELS", &Workspace::panels}};

constexpr std::string_view keysTitle = "KEYS";
constexpr std::string_view noKeys = "none";
constexpr size_t deepest = 16;
constexpr UINT longestList = 1000;

/// "35130=GlobalMacros.Prices.Main" for a command that may have another number elsewhere; empty for
/// all others.
std::string nameOfCommand(UINT command) {
  const NamedCommands* const named = findNamedCommands(command);
  const std::string name(named ? trimmed(named->nameOf(command)) : "");
  const bool isFound = !name.empty() && named->commandCalled(name) == command;
  return isFound ? std::to_string(command) + "=" + name : "";
}

/// Reads "32854  New", "57616-57631  Recent files", what nameOfCommand gives, the identifier of an
/// item or a name.
Item itemOf(std::string_view text) {
  if (text == "---") return {};
  Item item;
  if (const auto id = parseGuid(text.substr(0, text.find(' ')))) {
    // One that nobody knows leaves no more than a gap.
    item.command = commandOfItem(*id).value_or(0);
    return item;
  }
  const char* const end = text.data() + text.size();
  auto read = std::from_chars(text.data(), end, item.command);
  const NamedCommands* const named = findNamedCommands(item.command);
  if (named && read.ptr != end && *read.ptr == '=') {
    item.command = named->commandCalled({read.ptr + 1, end});
    return item;
  }
  const bool isList = read.ec == std::errc() && read.ptr != end && *read.ptr == '-';
  if (isList) read = std::from_chars(read.ptr + 1, end, item.last);
  if (read.ec != std::errc() || (read.ptr != end && *read.ptr != ' ')) {
    item = {};
    item.name = text;
  }
  return item;
}

/// Reads "= 83d62464-9728-49c9-ac8a-68e60cc757c7".
std::optional<GUID> identifierIn(std::string_view text) {
  return text.starts_with("= ") ? parseGuid(text.substr(2)) : std::nullopt;
}

/// Reads "Ctrl+Shift+K  33583".
bool readKeys(std::string_view line, std::map<UINT, std::string>& keys) {
  const size_t space = line.find(' ');
  if (space == line.npos) return false;
  const std::string_view name = line.substr(0, space);
  const Item item = itemOf(trimmed(line.substr(space)));
  if (item.isGap()) return true;  // of a component that is not here
  if (item.command == 0 || (name != noKeys && !acceleratorOf(name, item.command))) return false;
  keys[item.command] = name == noKeys ? std::string_view() : name;
  return true;
}

void writeItems(std::string& text, const std::vector<Item>& items, size_t depth) {
  for (const Item& item : items) {
    text.append(depth * 2, ' ');
    if (item.isGap()) {
      text += "---";
    } else if (item.command == 0) {
      text += item.name;
    } else if (const std::string name = nameOfCommand(item.command);
               !name.empty() && item.last == 0) {
      text += name;
    } else {
      text += std::to_string(item.command);
      if (item.last > 0) text += "-" + std::to_string(item.last);
      const Command* command = Commands::all().find(item.command);
      if (command) text += "  " + command->caption;
    }
    text += '\n';
    for (const GUID& id : item.ids) text.append(depth * 2 + 2, ' ') += "= " + toText(id) + "\n";
    writeItems(text, item.items, depth + 1);
  }
}

/// See Workspace::takeNewOf().
void takeNewItems(std::vector<Item>& ours, const std::vector<Item>& theirs,
                  const std::vector<Item>& before) {
  if (ours == before) ours = theirs;
  if (theirs == before || ours == theirs) return;
  const auto in = [](auto& items, const Item& wanted) {
    return std::ranges::find_if(items, [&wanted](const Item& each) {
      return !each.isGap() && each.command == wanted.command && each.last == wanted.last &&
             each.name == wanted.name;
    });
  };
  std::erase_if(ours, [&](const Item& item) {
    const auto former = in(before, item);
    return former != before.end() && *former == item && in(theirs, item) == theirs.end();
  });
  auto place = ours.begin();
  for (const Item& item : theirs) {
    const auto own = in(ours, item);
    const auto former = in(before, item);
    if (own != ours.end()) {
      if (former != before.end()) takeNewItems(own->items, item.items, former->items);
      own->ids = item.ids;
      place = own + 1;
    } else if (former == before.end() && !item.isGap()) {
      place = ours.insert(place, item) + 1;
    }
  }
}

}  // namespace

Outcome<Workspace> Workspace::read(std::string_view text) {
  Workspace workspace;
  // The lists into which a line of each depth goes.
  std::vector<std::vector<Item>*> lists;
  bool readsKeys = false;
  size_t number = 0;
  for (const std::string& line : split(text, '\n')) {
    ++number;
    const auto wrong = [&](const std::string& what) {
      return Result::failure("Line " + std::to_string(number) + " of the workspace: " + what);
    };
    const std::string_view words = trimmed(line);
    if (words.empty() || words.front() == '#') continue;
    if (!isUtf8(words)) return wrong("this is no text.");
    if (words == keysTitle) {
      lists.clear();
      readsKeys = true;
      continue;
    }
    const auto section =
        std::find_if(sections.begin(), sections.end(),
                     [&line](const Section& each) { return each.title == trimmed(line); });
    if (section != sections.end()) {
      lists = {&(workspace.*section->items)};
      readsKeys = false;
      continue;
    }
    if (readsKeys) {
      if (!readKeys(words, workspace.keys)) return wrong("this names no keys of a command.");
      continue;
    }
    const size_t indent = line.find_first_not_of(' ');
    const size_t depth = indent / 2;
    if (lists.empty()) return wrong("it must begin with the name of a section.");
    if (indent % 2 != 0 || depth >= lists.size() || depth > deepest) {
      return wrong("it is indented too far.");
    }
    lists.resize(depth + 1);
    if (const auto id = identifierIn(words)) {
      if (depth == 0) return wrong("nothing stands above to which the identifier belongs.");
      lists[depth - 1]->back().ids.push_back(*id);
      continue;
    }
    std::vector<Item>& list = *lists.back();
    list.push_back(itemOf(words));
    if (const Item& item = list.back(); item.last > 0 && item.last - item.command > longestList) {
      return wrong("this is no list of commands.");
    }
    if (!list.back().isGap()) lists.push_back(&list.back().items);
  }
  if (workspace.menus.empty()) return Result::failure("The workspace has no menus.");
  return workspace;
}

std::string Workspace::write() const {
  std::string text;
  for (const Section& section : sections) {
    text += std::string(section.title) + "\n";
    writeItems(text, this->*section.items, 0);
    text += '\n';
  }
  text += std::string(keysTitle) + "\n";
  for (const auto& [command, keys] : keys) {
    const std::string name = nameOfCommand(command);
    text += (keys.empty() ? std::string(noKeys) : keys) + "  " +
            (name.empty() ? std::to_string(command) : name) + "\n";
  }
  return text;
}

void Workspace::takeNewOf(const Workspace& theirs, const Workspace& before) {
  for (const auto& [title, items] : sections)
    takeNewItems(this->*items, theirs.*items, before.*items);
  const auto keysOf = [](const Workspace& workspace, UINT command) {
    const auto own = workspace.keys.find(command);
    return own == workspace.keys.end() ? std::nullopt : std::optional(own->second);
  };
  std::map<UINT, std::string> all = before.keys;
  all.insert(theirs.keys.begin(), theirs.keys.end());
  for (const auto& [command, any] : all) {
    if (keysOf(*this, command) != keysOf(before, command)) continue;
    keys.erase(command);
    if (const auto its = keysOf(theirs, command)) keys[command] = *its;
  }
}

Result Workspace::check() const {
  if (menus.empty()) return Result::failure(texts::workspaceNoMenus);
  const Outcome<Workspace> again = read(write());
  return again && *again == *this ? Result() : Result::failure(texts::workspaceWrongName);
}

const Item* findItem(const std::vector<Item>& items, std::string_view name) {
  const auto found = std::find_if(items.begin(), items.end(),
                                  [name](const Item& item) { return item.name == name; });
  return found == items.end() ? nullptr : &*found;
}

const Item* findItem(const std::vector<Item>& items, const GUID& id) {
  const auto found = std::find_if(items.begin(), items.end(), [&id](const Item& item) {
    return std::find(item.ids.begin(), item.ids.end(), id) != item.ids.end();
  });
  return found == items.end() ? nullptr : &*found;
}

}  // namespace framework
