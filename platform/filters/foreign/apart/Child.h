// Another process that works for this one, and ends with it.
#pragma once

#include <sys/types.h>

#include <optional>
#include <string>
#include <vector>

namespace foreign::apart {

class Child {
 public:
  /// The program and its arguments. The two files become its standard input and output; what it
  /// complains about goes to the third, or is not shown. `settings` such as "TMPDIR=..." are all of
  /// its environment; without any it gets this program's.
  Child(const std::vector<std::string>& command, int input, int output,
        const std::vector<std::string>& settings = {}, int complaints = -1);
  /// Stops it if it still runs.
  ~Child();
  Child(const Child&) = delete;
  Child& operator=(const Child&) = delete;

  bool hasStarted() const { return id_ != 0; }
  /// Whether it has ended, and then whether it said that all went well.
  std::optional<bool> end();
  /// For one that has something to put in order first. It gets a moment for that.
  void askToEnd();
  /// How much memory, and as much in any file, and how much computing time it may take.
  void limit(std::uint64_t bytes, std::uint64_t seconds) const;

 private:
  pid_t id_ = 0;
};

}  // namespace foreign::apart
