/*
 * Keeps a recorded macro as the text of one procedure in a module of a project. The static
 * functions propose and check names; StartMacro then takes the name apart, remembers the project
 * by its number and writes an empty procedure. Each later write replaces the whole procedure,
 * which it finds by looking for the exact text it wrote last, so written_ has to match the module
 * letter by letter. name_ can change on the way, when the user has edited the procedure meanwhile.
 */
#include "module/recording/RecordingTarget.h"

#include <algorithm>

#include "base/Text.h"
#include "com/Dispatch.h"
#include "macros/Lexer.h"
#include "module/macros/WVBAApp.h"
#include "module/recording/MacroLines.h"
#include "module/recording/ValueTexts.h"

using macros::HostedProject;
using macros::StoredModule;

namespace {

struct Name {
  std::string module;
  std::string macro;
  bool hasModule = false;
};

// Splits at the first dot: "Tools.Fix_Size" gives the module Tools and the macro Fix_Size. Without
// a dot, or with one in front, the whole text is the macro in the usual module; IsValidMacroName
// then turns the leading dot down.
Name splitName(std::string_view name) {
  name = trimmed(name);
  const std::size_t dot = name.find('.');
  if (dot == 0 || dot == name.npos) return {RecordingTarget::usualModule, std::string(name)};
  return {std::string(name.substr(0, dot)), std::string(name.substr(dot + 1)), true};
}

const StoredModule* find(const HostedProject& project, std::string_view module) {
  const auto& modules = project.content().modules;
  const auto found = std::ranges::find_if(
      modules, [&](const StoredModule& each) { return equalsIgnoringCase(each.name, module); });
  return found == modules.end() ? nullptr : &*found;
}

/// Of whatever kind.
std::vector<std::string> proceduresIn(const StoredModule& module) {
  constexpr std::string_view heads[] = {"Sub", "Function", "Get", "Let", "Set"};
  std::vector<std::string> names;
  bool isHead = false;
  // The token after one of the heads is taken as a name, so "Property Get Size" yields Size.
  for (const macros::Token& token : macros::tokensOf(module.text)) {
    if (isHead) names.emplace_back(token.name());
    isHead = std::ranges::any_of(heads, [&](std::string_view head) { return token.is(head); });
  }
  return names;
}

bool isAmong(const std::vector<std::string>& names, std::string_view name) {
  return std::ranges::any_of(names,
                             [&](const std::string& each) { return com::sameName(each, name); });
}

/// Whether others than these are letters, the language knows.
bool isLetter(char c) {
  constexpr unsigned char lastPlain = 0x7F;
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || std::uint8_t(c) > lastPlain;
}
bool isLetterOrDigit(char c) {
  return isLetter(c) || (c >= '0' && c <= '9');
}

/// Words of the language are none.
bool canBeProcedure(const std::string& name) {
  // Compiles an empty procedure of this name in a project of its own, which leaves the user's
  // alone. "Sub If()" fails there, and compile then returns something, hence the negation.
  const auto runtime = WVBAApp::instance().makeRuntime();
  macros::Project trial(*runtime);
  return !trial.compile({{.name = "Trial", .text = "Sub " + name + "()\nEnd Sub\n"}});
}

}  // namespace

std::string RecordingTarget::SuggestMacroName(const HostedProject& project) {
  const StoredModule* const module = find(project, usualModule);
  const auto taken = module ? proceduresIn(*module) : std::vector<std::string>();
  // Gaps are filled: with Macro1 and Macro3 taken, the answer is Macro2.
  for (int number = 1;; ++number) {
    const std::string name = "Macro" + std::to_string(number);
    if (!isAmong(taken, name)) return name;
  }
}

bool RecordingTarget::IsValidMacroName(const HostedProject& project, std::string_view whole) {
  const auto [module, name, hasModule] = splitName(whole);
  if (name.empty() || !isLetter(name.front()) || !isLetterOrDigit(name.back())) return false;
  // The ends have been checked already, so both neighbours exist. An underscore has to stand alone
  // between letters or digits: Fix_Size passes, Fix__Size does not.
  for (std::size_t i = 1; i + 1 < name.size(); ++i) {
    if (isLetterOrDigit(name[i])) continue;
    if (name[i] != '_' || !isLetterOrDigit(name[i - 1]) || !isLetterOrDigit(name[i + 1]))
      return false;
  }
  const StoredModule* const existing = find(project, module);
  // A module named by the user has to exist. The usual one may be missing, since write creates it.
  if (hasModule && (!existing || existing->kind == StoredModule::Kind::classModule)) return false;
  return canBeProcedure(name);
}

bool RecordingTarget::MacroExists(const HostedProject& project, std::string_view whole) {
  const Name name = splitName(whole);
  const StoredModule* const module = find(project, name.module);
  return module && isAmong(proceduresIn(*module), name.macro);
}

bool RecordingTarget::StartMacro(HostedProject& project, std::string_view whole,
                                 std::string description) {
  const Name name = splitName(whole);
  project_ = project.number();
  module_ = name.module;
  name_ = name.macro;
  description_ = std::move(description);
  // The description becomes part of a single Attribute line, which a line break would cut in two.
  // Bytes above 0x7F are kept, also where char is signed.
  std::ranges::replace_if(
      description_, [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; }, ' ');
  // Makes write append a new procedure instead of replacing the one recorded before.
  written_.clear();
  return write({});
}

bool RecordingTarget::isMacro(const HostedProject& project, std::string_view module,
                              std::string_view name) const {
  return isIn(project) && equalsIgnoringCase(module, module_) && equalsIgnoringCase(name, name_);
}

bool RecordingTarget::write(const std::vector<std::string>& lines) {
  WVBAApp::instance().keepTyped();
  const auto projects = WVBAApp::instance().projects();
  // Looked up by number each time, as the project may have been closed since the last write.
  const auto found = std::ranges::find_if(
      projects, [&](const HostedProject* each) { return each->number() == project_; });
  if (found == projects.end() || (*found)->isLocked()) return false;
  HostedProject& project = **found;

  // Works on a copy, which the project takes over as a whole in change.
  std::vector<StoredModule> modules = project.content().modules;
  auto module = std::ranges::find_if(
      modules, [&](const StoredModule& each) { return equalsIgnoringCase(each.name, module_); });
  if (module == modules.end()) module = modules.insert(module, StoredModule{.name = module_});
  // What the user has written around it stays, and so does the procedure once he has changed it:
  // the recorded one goes on under another name, since no project runs with two of the same.
  const std::size_t place = written_.empty() ? std::string::npos : module->text.find(written_);
  // Something was written but is no longer there as it was. If the user has edited Macro1,
  // recording goes on as Macro1_2, or Macro1_3 if that is taken too; if he has deleted it, the
  // name is free and stays.
  if (place == std::string::npos && !written_.empty()) {
    const std::string first = name_;
    const std::vector<std::string> taken = proceduresIn(*module);
    for (int number = 2; isAmong(taken, name_); ++number)
      name_ = first + "_" + std::to_string(number);
  }

  std::string text = "Sub " + name_ + "()\n";
  if (!description_.empty()) {
    text += joined("Attribute ", name_, ".VB_Description = ", textLiteral(description_), "\n");
  }
  for (const std::string& line : lines) text += line + "\n";
  text += "End Sub\n";

  if (place != std::string::npos) {
    module->text.replace(place, written_.size(), text);
  } else {
    // Leaves one blank line between the procedure and what stands before it.
    if (!module->text.empty()) module->text += module->text.ends_with('\n') ? "\n" : "\n\n";
    module->text += text;
  }
  const std::string whole = module->text;
  project.change(std::move(modules));
  WVBAApp::instance().projectsChanged();
  const StoredModule* const kept = find(project, module_);
  // Unless the module holds exactly this text, the write has failed, and written_ keeps the
  // earlier one.
  if (!kept || kept->text != whole) return false;
  const auto begin = whole.begin() + std::ptrdiff_t(whole.find(text));
  WVBAApp::instance().worksOn(project, module_, int(std::count(whole.begin(), begin, '\n')) + 1);
  written_ = std::move(text);
  return true;
}
