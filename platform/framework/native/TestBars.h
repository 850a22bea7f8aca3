// The menus and bars of a main window as a person finds and uses them, for tests.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "windows/CWnd.h"

namespace test_input {

struct ShownItem {
  UINT command = 0;
  /// The name of its bar; empty in menus.
  std::string bar;
  /// Its place in each menu on the way to it; or on its bar, and in the flyout there.
  std::vector<int> way;
  bool isField = false;
};

class BarUser {
 public:
  enum class Means { mouse, keyboard };
  enum class Use { done, grey, outOfReach };

  /// `settle` lets everything happen that waits to happen.
  BarUser(CWnd& frame, std::function<void()> settle) : frame_(frame), settle_(std::move(settle)) {}

  /// All of the menus, and of the bars that can be seen.
  std::vector<ShownItem> items() const;
  /// Starts a command; of a field, visits each box.
  Use use(const ShownItem& item, Means means);
  /// Enters a text in each numeric box of a field. False when one of them shows something else
  /// afterwards.
  bool isRefusedBy(const ShownItem& field, const std::string& text);
  /// Types a text into the first numeric box of a field, without entering it. False when there is
  /// none.
  bool typeInto(const ShownItem& field, const std::string& text);

 private:
  class Hands;

  CWnd& frame_;
  std::function<void()> settle_;
};

}  // namespace test_input
