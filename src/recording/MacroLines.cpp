#include "module/recording/MacroLines.h"

#include <algorithm>

void MacroLines::take(std::string_view line) {
  lines_.push_back(std::string(std::size_t(indentation_), '\t').append(line));
}

void MacroLines::BeginWith(std::string_view object) {
  WriteLine("With ", object);
  Indent();
}

void MacroLines::EndWith() {
  Outdent();
  WriteLine("End With");
}

void MacroLines::WriteMembers(std::string_view object, const std::vector<std::string>& lines) {
  if (lines.size() == 1) WriteLine(object, ".", lines.front());
  if (lines.size() < 2) return;
  BeginWith(object);
  for (const std::string& line : lines) WriteLine(".", line);
  EndWith();
}

void MacroLines::WriteComment(std::string_view text) {
  while (!text.empty()) {
    const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
    // A line that ends with an underscore would go on in the next one.
    WriteLine("' ", text.substr(0, end), text.substr(0, end).ends_with('_') ? " " : "");
    text.remove_prefix(end);
    if (text.starts_with("\r\n"))
      text.remove_prefix(2);
    else if (!text.empty())
      text.remove_prefix(1);
  }
}

void MacroLines::WriteUnsupported(std::string_view command) {
  std::string text = "Recording of this command is not supported";
  if (!command.empty()) text.append(": ").append(command);
  if (lines_.empty() || !lines_.back().ends_with("' " + text)) WriteComment(text);
  const std::string name = step_.empty() ? std::string(command) : step_;
  if (!name.empty() && std::ranges::count(omissions_, name) == 0) omissions_.push_back(name);
}

void MacroLines::DeclareVariable(std::string_view name, std::string_view type) {
  if (declared_.emplace(name).second) take(joined("Dim ", name, " As ", type));
}

void MacroLines::SetVariableBefore(std::size_t line, std::string_view name, std::string_view type,
                                   std::string_view value) {
  const std::size_t end = lines_.size();
  DeclareVariable(name, type);
  take(joined("Set ", name, " = ", value));
  std::rotate(lines_.begin() + std::ptrdiff_t(line), lines_.begin() + std::ptrdiff_t(end),
              lines_.end());
}

std::vector<std::string> MacroLines::TakeBack(std::size_t from) {
  const auto begin = lines_.begin() + std::ptrdiff_t(from);
  std::vector<std::string> taken(std::move_iterator(begin), std::move_iterator(lines_.end()));
  lines_.erase(begin, lines_.end());
  for (std::string& line : taken) line.erase(0, std::size_t(indentation_));
  return taken;
}
