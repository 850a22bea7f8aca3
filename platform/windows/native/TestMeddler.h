// Somebody who tries whatever he finds in a window, for tests: he presses, ticks, chooses, drags
// and types what nobody expects there.
#pragma once

#include <optional>
#include <random>

#include "windows/CWnd.h"

class QWidget;

namespace test_input {

class Meddler {
 public:
  explicit Meddler(unsigned seed) : random_(seed) {}

  /// Tries one thing in the window, but does not end it.
  void meddle(CWnd& window);
  /// Clicks OK, or what else ends a dialog well. False when it is grey.
  static bool agree(CWnd& dialog);
  /// A window beside the main one for which nobody waits; null when there is none.
  static CWnd* otherWindow();

  /// Whether a menu or a list is open, which has to be answered first.
  static bool isListOpen();
  /// Chooses something there, or nothing.
  void answerList();
  /// Presses any button of the message that is open.
  void answerMessage();

  unsigned upTo(unsigned most) { return random_() % (most + 1); }
  template <class Range>
  decltype(auto) oneOf(const Range& range) {
    return range[random_() % std::size(range)];
  }

 private:
  /// None where nothing of the widget can be seen.
  std::optional<PixelPoint> somewhereIn(const QWidget& widget, const CWnd& window);
  void typeSomethingOdd(CWnd& window);

  std::mt19937 random_;
};

}  // namespace test_input
