// The lines of a macro while it is being written.
#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

template <class... Parts>
std::string joined(const Parts&... parts) {
  std::string all;
  (all.append(std::string_view(parts)), ...);
  return all;
}

class MacroLines {
 public:
  template <class... Parts>
  void WriteLine(const Parts&... parts) {
    take(joined(std::exchange(pending_, {}), parts...));
  }

  void Indent(int levels = 1) { indentation_ = std::max(0, indentation_ + levels); }
  void Outdent(int levels = 1) { Indent(-levels); }
  /// What is written until its end begins with a dot.
  void BeginWith(std::string_view object);
  void EndWith();
  /// "Copies = 2" and the like, which all belong to one object.
  void WriteMembers(std::string_view object, const std::vector<std::string>& lines);

  void WriteComment(std::string_view text);
  /// In place of what macros can't do. It is not said twice in a row.
  void WriteUnsupported(std::string_view command = {});
  /// As the user calls what the next lines do.
  void BeginStep(std::string name) { step_ = std::move(name); }
  /// The steps that the macro leaves out, or does in part. Each name comes once.
  const std::vector<std::string>& omissions() const { return omissions_; }

  /// Once for each name. It comes before text that is waiting for its line.
  void DeclareVariable(std::string_view name, std::string_view type);
  /// Sets one before a line that is there already.
  void SetVariableBefore(std::size_t line, std::string_view name, std::string_view type,
                         std::string_view value);

  const std::vector<std::string>& lines() const { return lines_; }
  /// The lines from there on, which are written otherwise then.
  std::vector<std::string> TakeBack(std::size_t from);

 private:
  void take(std::string_view line);

  std::vector<std::string> lines_;
  std::string pending_, step_;
  std::vector<std::string> omissions_;
  int indentation_ = 0;
  std::unordered_set<std::string> declared_;
};
