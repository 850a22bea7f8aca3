// Which numbers the commands of components have. Bars and keys go by them, so a component has the
// same ones at each start, whichever others there are then.
#pragma once

#include <map>
#include <string>
#include <string_view>

class CommandNumbers {
 public:
  struct Range {
    unsigned first = 0;
    unsigned count = 0;

    friend bool operator==(const Range&, const Range&) = default;
  };

  /// Those of earlier runs.
  CommandNumbers();
  /// For the next ones.
  void keep() const;

  /// For so many commands: where those of the component have been, if there is room for them. 0
  /// when there is none anywhere.
  unsigned placeFor(const std::string& component, unsigned count) const;
  void take(const std::string& component, Range numbers);
  bool isTaken(const std::string& component) const { return taken_.contains(component); }

  /// "Gears/0" for the first command that the component had in earlier runs; empty when none had
  /// it.
  std::string nameOf(unsigned command) const;
  /// 0 when there is none.
  unsigned commandCalled(std::string_view name) const;

 private:
  std::map<std::string, Range> earlier_, taken_;
};
