/*
 * Gives macros and commands of plug-ins the numbers from cmd::firstMacro to last, so that menus,
 * bars and keys can use them. An entry is what a number runs now; the former name beside it says
 * for whom the number is kept, or that the entry still waits for its owner. The settings fill the
 * table through read(), then offerMacros() and addOfPlugin() match it with what is really there.
 * Changes are written back with the numbers, so that a macro tends to keep its own from one run to
 * the next.
 */
#include "module/macros/MacroCommands.h"

#include <set>

#include "application/Status.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "framework/ItemIds.h"
#include "framework/WorkspaceFolders.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "module/macros/MacrosDialog.h"
#include "module/macros/OptionsPage.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/macros.h"

namespace {

// Each number has one line here: name, caption and description with tabs between them, and a
// fourth word for plug-ins. A line with a name alone keeps the number for that name.
constexpr auto key = "Macros/Commands";
/// Stands behind the words of a plug-in's command.
constexpr auto ofPlugin = "plug-in";

void offerCommand(UINT command, const MacroCommandTable::Entry& entry) {
  framework::Commands::offer({.id = command,
                              .caption = entry.caption,
                              .tip = entry.description.empty()
                                         ? filled(loadString(texts::macrosRunTip), {entry.name})
                                         : entry.description});
}

// A plug-in's command is only announced as an event. A macro's name is taken apart to find its
// project, module and procedure.
void runMacro(UINT command) {
  // The table may change while the macro runs.
  const MacroCommandTable::Entry* const entry = macroCommands().find(command);
  if (!entry) return;
  const std::string name = entry->name;
  WVBAApp& host = WVBAApp::instance();
  if (entry->isOfPlugin) {
    host.FireEvent(macros::pluginCommand, {name});
    return;
  }
  if (!host.needVBA()) return;
  // The names of files may hold dots too.
  const std::size_t macro = name.rfind('.');
  // Searched from the end, as only the last two dots separate: "Plan.v2.Module1.Draw" has them at
  // 7 and 15, which gives project "Plan.v2", module "Module1" and procedure "Draw". With fewer
  // than two dots nothing runs.
  const std::size_t module = name.rfind('.', macro - 1);
  if (macro == name.npos || module == name.npos) return;
  coVGGlobalDocument* const project = host.globals().findCalled(name.substr(0, module));
  if (!project) return;
  // One that waits for a click would wait twice when its key is pressed again.
  static std::set<std::string> running;
  if (!running.insert(name).second) return StatusSetMessageText(loadString(texts::macrosRunning));
  host.runForUser(*project, name.substr(module + 1, macro - module - 1), name.substr(macro + 1));
  running.erase(name);
}

void updateMacro(CCmdUI& ui) {
  WVBAApp& host = WVBAApp::instance();
  // A menu that lists them begins with the first number. Those that came with the program are
  // looked for when somebody wants to see them.
  const bool isKnown = macroCommands().find(ui.m_nID) && !macroCommands().isAwaited(ui.m_nID);
  if (ui.m_nID == cmd::firstMacro && !isKnown) host.InitVBA(true);
  const MacroCommandTable::Entry* const entry = macroCommands().find(ui.m_nID);
  if (!entry) return ui.Enable(false);
  ui.SetText(entry->caption);
  if (!entry->isOfPlugin) return ui.Enable(host.GetVBAState() != WVBAApp::State::unavailable);
  // The plug-in is asked each time. The event starts with false for enabled and with the present
  // check mark, and its second and third values decide what is shown.
  const auto answer =
      host.FireEvent(macros::updatePluginCommand, {entry->name, false, std::int32_t(ui.check())});
  ui.Enable(answer[1].toBool());
  const std::int32_t check = answer[2].toInteger();
  // Only 0, 1 and 2 are states of a check mark; other answers count as 0.
  ui.SetCheck(check >= 0 && check <= 2 ? check : 0);
}

void updateAvailable(WVGApp&, CCmdUI& ui) {
  ui.Enable(WVBAApp::instance().GetVBAState() != WVBAApp::State::unavailable);
}

}  // namespace

MacroCommandTable& macroCommands() {
  static MacroCommandTable table;
  return table;
}

// Names are compared without regard to case. 0 means that no entry has this name.
UINT MacroCommandTable::commandOf(std::string_view name) const {
  for (std::size_t i = 0; i < size; ++i) {
    if (entries_[i] && equalsIgnoringCase(entries_[i]->name, name))
      return cmd::firstMacro + UINT(i);
  }
  return 0;
}

// Tries three times among the numbers without an entry: one kept for this name, then one kept for
// nobody, then any, which takes it from its former owner. Gives 0 when every number has an entry.
// If the first number is in use, the second kept for "Plan.Module1.Draw" and the third blank, that
// macro gets the second and a new one the third.
UINT MacroCommandTable::freeNumberFor(std::string_view name) const {
  const Settings settings(g_pVGApp->settingsFile());
  const auto findFree = [&](auto suits) {
    for (UINT command = cmd::firstMacro; command <= last; ++command) {
      if (find(command)) continue;
      // Another run of the program may have given it to a macro of its own.
      std::string owner = former_[command - cmd::firstMacro];
      // What this run knows goes before what the settings say.
      if (owner.empty())
        owner = split(settings.text(key, std::to_string(command)).value_or(""), '\t').front();
      if (suits(owner)) return command;
    }
    return 0u;
  };
  UINT found = findFree([&](const std::string& owner) { return equalsIgnoringCase(owner, name); });
  if (found == 0) found = findFree([](const std::string& owner) { return owner.empty(); });
  return found != 0 ? found : findFree([](const std::string&) { return true; });
}

// Finds or reserves a number for a name that may not have been seen yet. A macro deleted in this
// run gets its old number back, but no entry, so the command stays without effect.
UINT MacroCommandTable::placeOf(std::string_view name) {
  if (const UINT known = commandOf(name)) return known;
  const UINT command = freeNumberFor(name);
  if (command == 0) return 0;
  std::string& former = former_[command - cmd::firstMacro];
  // Bars and keys have it before anybody looks at the macros, but for one that was deleted here.
  if (!equalsIgnoringCase(former, name)) Add(macroEntry(std::string(name), {}));
  // Must follow Add(), which clears the former name. Entry and former name together make the
  // command awaited.
  former = name;
  return command;
}

// Such an entry is known from the settings or by its name alone. Add() ends the waiting when the
// macro or plug-in turns up.
bool MacroCommandTable::isAwaited(UINT command) const {
  return find(command) && !former_[command - cmd::firstMacro].empty();
}

// Without an entry the former name is read directly by index, so the number must lie between
// cmd::firstMacro and last.
const std::string& MacroCommandTable::nameOf(UINT command) const {
  const Entry* const entry = find(command);
  return entry ? entry->name : former_[command - cmd::firstMacro];
}

// A known name has its entry replaced under the same number; another gets a free one. Returns 0,
// with nothing changed, when the table is full.
UINT MacroCommandTable::Add(const Entry& entry) {
  UINT command = commandOf(entry.name);
  if (command == 0) command = freeNumberFor(entry.name);
  if (command == 0) return 0;
  former_[command - cmd::firstMacro].clear();
  entries_[command - cmd::firstMacro] = entry;
  offerCommand(command, entry);
  return command;
}

bool MacroCommandTable::addOfPlugin(Entry entry) {
  entry.isOfPlugin = true;
  // They stand in a line of the settings.
  for (std::string* const words : {&entry.name, &entry.caption, &entry.description})
    std::ranges::replace_if(
        *words, [](char c) { return c == '\t' || c == '\n' || c == '\r'; }, ' ');
  const UINT known = commandOf(entry.name);
  // A name that is already taken in this run is refused. One that is only awaited is accepted, as
  // this is how a plug-in gets back its number from the last run.
  if (entry.name.empty() || (known != 0 && !isAwaited(known))) return false;
  // Must be compared before Add() overwrites the old entry. Otherwise the settings would not be
  // written when only the caption or description differs.
  const bool isNew = known == 0 || *find(known) != entry;
  if (Add(entry) == 0) return false;
  if (isNew) write();
  return true;
}

bool MacroCommandTable::Remove(UINT command) {
  const Entry* const entry = find(command);
  if (!entry) return false;
  // Keeps the number for this name, should the macro come back. The name has to be copied first,
  // because entry points to what the next line destroys.
  former_[command - cmd::firstMacro] = entry->name;
  entries_[command - cmd::firstMacro].reset();
  framework::Commands::withdraw(command);
  return true;
}

// Drops commands of plug-ins that are still awaited, so it belongs after the plug-ins have started
// and added theirs. Their names stay behind as former ones.
void MacroCommandTable::removeAbsent() {
  const MacroCommandTable before = *this;
  for (std::size_t i = 0; i < size; ++i) {
    if (entries_[i] && entries_[i]->isOfPlugin && !former_[i].empty())
      Remove(cmd::firstMacro + UINT(i));
  }
  if (*this != before) write();
}

void MacroCommandTable::rename(std::string_view before, std::string_view now) {
  const auto change = [&] {
    for (auto& entry : entries_) {
      if (!entry || entry->isOfPlugin || !startsWithIgnoringCase(entry->name, before)) continue;
      // With a dot at its end, before is a project or module and everything inside it is renamed:
      // "Plan.Module1." to "Plan.Tools." makes "Plan.Tools.Draw" of "Plan.Module1.Draw". Without
      // it the whole name must match, so renaming "Plan.Module1.Draw" leaves
      // "Plan.Module1.DrawAll" alone.
      if (before.ends_with('.') || entry->name.size() == before.size())
        entry->name.replace(0, before.size(), now);
    }
  };
  auto* const frame = dynamic_cast<CMainFrame*>(AfxGetMainWnd());
  frame ? framework::changeNamesOfCommands(frame->GetWorkspaceManager(), change) : change();
  write();
}

// Takes any number and gives nullptr outside the range. The pointer leads into the table, so it
// must not be kept across calls that add or remove entries.
const MacroCommandTable::Entry* MacroCommandTable::find(UINT command) const {
  if (command < cmd::firstMacro || command > last) return nullptr;
  const auto& entry = entries_[command - cmd::firstMacro];
  return entry ? &*entry : nullptr;
}

void MacroCommandTable::read() {
  const Settings settings(g_pVGApp->settingsFile());
  for (std::size_t i = 0; i < size; ++i) {
    const UINT command = cmd::firstMacro + UINT(i);
    const auto words = settings.text(key, std::to_string(command));
    const auto parts = split(words.value_or(""), '\t');
    const bool isOfPlugin = parts.size() == 4 && parts[3] == ofPlugin;
    if (parts.size() == 3 || isOfPlugin) {
      entries_[i] = Entry{parts[0], parts[1], parts[2], isOfPlugin};
      // Plug-ins have not confirmed their commands yet, so these begin as awaited. Macros do not.
      former_[i] = isOfPlugin ? parts[0] : "";
      offerCommand(command, *entries_[i]);
    } else {
      Remove(command);
      // Must follow Remove(), which would put the name of the dropped entry here.
      former_[i] = parts.size() == 1 ? parts[0] : "";
    }
  }
}

void MacroCommandTable::write() const {
  Settings settings(g_pVGApp->settingsFile());
  // Numbers that this run knows nothing of belong to another one.
  for (std::size_t i = 0; i < size; ++i) {
    const auto& entry = entries_[i];
    // A number without an entry is saved with its former name alone, which read() takes as a
    // reservation.
    std::string words =
        entry ? entry->name + '\t' + entry->caption + '\t' + entry->description : former_[i];
    if (entry && entry->isOfPlugin) words += std::string("\t") + ofPlugin;
    if (!words.empty()) settings.set(key, std::to_string(cmd::firstMacro + i), words);
  }
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

MacroCommandTable::Entry macroEntry(const std::string& name, std::string description) {
  std::ranges::replace(description, '\t', ' ');
  // With its module: several may have a procedure of that name.
  const std::string short_ = name.substr(name.rfind('.', name.rfind('.') - 1) + 1);
  // Text before a colon becomes the caption: "Draw plan: Draws all walls" gives "Draw plan" and
  // "Draws all walls". The search starts at index 1, so that a colon in front can't make an empty
  // caption. Without a colon the caption is module and procedure, "Module1.Draw" for
  // "Plan.Module1.Draw".
  const std::size_t colon = description.find(':', 1);
  if (description.empty() || colon == std::string::npos) return {name, short_, description};
  return {name, description.substr(0, colon),
          std::string(trimmed(std::string_view(description).substr(colon + 1)))};
}

// Matches the table with the macros of all global projects: adds or renews those found, then
// removes entries that no project has. Settings are written only if the table differs in the end.
void offerMacros(WVBAApp& host) {
  MacroCommandTable& table = macroCommands();
  const MacroCommandTable before = table;
  std::vector<std::string> present;
  for (const auto& project : host.globals().all()) {
    const std::string owner = host.globals().callNameOf(*project);
    // Macros that can't be looked at now may come back.
    const bool isReadable = project->isOn();
    for (UINT id = cmd::firstMacro; !isReadable && id <= MacroCommandTable::last; ++id) {
      const auto* const entry = table.find(id);
      // The dot keeps a project "Plan" from claiming the macros of "Plan2".
      if (entry && startsWithIgnoringCase(entry->name, owner + ".")) present.push_back(entry->name);
    }
    for (const macros::Macro& macro : project->macros()) {
      present.push_back(owner + "." + macro.module + "." + macro.name);
      table.Add(macroEntry(present.back(), macro.description));
    }
  }
  for (UINT id = cmd::firstMacro; id <= MacroCommandTable::last; ++id) {
    const auto* const entry = table.find(id);
    // Plug-ins are left out, since their commands stand in no project; removeAbsent() deals with
    // them.
    if (entry && !entry->isOfPlugin && std::ranges::find(present, entry->name) == present.end())
      table.Remove(id);
  }
  if (table != before) table.write();
}

// Lets the framework turn numbers into names and back. Asking for an unknown name is no mere
// lookup: placeOf() reserves a number for it.
void nameMacroCommands() {
  framework::registerNamedCommands(
      {.first = cmd::firstMacro,
       .last = MacroCommandTable::last,
       .nameOf = [](UINT command) { return macroCommands().nameOf(command); },
       .commandCalled = [](std::string_view name) { return macroCommands().placeOf(name); }});
}

void addMacroCommands(AppCommands& map) {
  const auto host = []() -> WVBAApp& { return WVBAApp::instance(); };
  map.command(cmd::macros, [host](WVGApp&) { ShowMacrosDialog(host()); })
      .update(cmd::macros, &updateAvailable)
      .command(cmd::macroEditor, [host](WVGApp&) { host().ShowVBAEditor(); })
      .update(cmd::macroEditor, &updateAvailable)
      .command(cmd::macroSecurity, [](WVGApp&) { ShowOptionsSheet(macroOptionsPage); })
      .update(cmd::macroSecurity, &updateAvailable)
      .command(cmd::pauseMacroEvents, [host](WVGApp&) { host().ToggleDesignMode(); })
      .update(cmd::pauseMacroEvents,
              [host](WVGApp&, CCmdUI& ui) { ui.SetCheck(host().IsDesignMode()); });
  // The panel of the host is its editor.
  map.command(
         cmd::macroPanel,
         [host](WVGApp&) { host().isEditorOpen() ? host().closeEditor() : host().ShowVBAEditor(); })
      .update(cmd::macroPanel, [host](WVGApp&, CCmdUI& ui) { ui.SetCheck(host().isEditorOpen()); });
  // One pair of handlers serves the whole range and looks into the table at each call, so entries
  // can come and go without a change to this map.
  map.commands(cmd::firstMacro, MacroCommandTable::last, [](WVGApp&, UINT id) { runMacro(id); })
      .updates(cmd::firstMacro, MacroCommandTable::last,
               [](WVGApp&, CCmdUI& ui) { updateMacro(ui); });
}
