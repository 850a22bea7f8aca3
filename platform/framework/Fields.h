// Values that the user sees and changes on a bar, beyond what buttons can do. The program describes
// each by where it comes from and what a change does; it is asked again whenever the bar is brought
// up to date, so nobody has to tell that a value changed.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "surface/Bitmap.h"
#include "windows/controls/ListSample.h"
#include "windows/controls/WNumbox.h"

namespace framework {

/// What stands in front of a field: a word or an icon.
struct Label {
  std::string text;
  std::string icon;
};

/// A number or a length. It is typed in any unit and as a sum.
struct NumberField {
  Label label;
  int width = 84;
  std::function<NumberFormat()> format;
  /// None where the selected objects differ, or nothing has such a value.
  std::function<std::optional<double>()> value;
  std::function<void(double)> change;
};

/// A line of a list, or what a list shows while it is closed.
struct Choice {
  std::string text;
  std::string icon;
  CBitmap picture{};  ///< Instead of an icon, such as a colour

  friend bool operator==(const Choice& a, const Choice& b) {
    return a.text == b.text && a.icon == b.icon &&
           a.picture.picture().target() == b.picture.picture().target();
  }
};

/// One of several values, from a list that opens.
struct ChoiceField {
  Label label;
  int width = 92;
  std::function<std::vector<Choice>()> choices;
  /// It need not stand in the list.
  std::function<Choice()> shown;
  std::function<void(std::size_t place)> choose;
  /// Where other values can be typed: takes one, or says why not.
  std::function<Result(const std::string& text)> type{};
  /// What is typed is completed to a line of the list.
  bool completes = false;
  ListSample sample{};
  /// Where a value waits for those of the fields beside it, so that all make one step: called when
  /// the keyboard leaves the bar, and with false after Escape.
  std::function<void(bool isTaken)> settle{};
  /// Opens something else in the place of the list; the arrow keys still step through that. `box`
  /// lies on the screen.
  std::function<void(const PixelRect& box)> open{};
  /// Instead of a list each value has a button with its icon; the one that holds stays down.
  bool isSpread = false;
};

struct TextField {
  Label label;
  int width = 120;
  std::function<std::string()> text;
  std::function<void(const std::string&)> change;
};

/// Something of the program's own that opens below a button, such as a list of steps or a small
/// dialog. Holding the button down opens it, a click starts the command; a button whose command is
/// a flyout opens it at once.
struct DropDown {
  /// `button` lies on the screen.
  std::function<void(CWnd& frame, const PixelRect& button)> open;
};

/// Something that is only shown.
struct Display {
  std::function<Choice()> shown;
  // The status bar alone knows these.
  /// The command that a click starts.
  UINT click = 0;
  bool isFaint = false;
  /// From 0 to 1 while a meter stands in front of the text.
  std::function<std::optional<double>()> progress{};
};

/// A whole number from 0 to 100, slid or typed.
struct SliderField {
  enum class Step {
    slid,
    /// The slider is held, and has not moved for a moment.
    rested,
    released,
    typed
  };

  Label label;
  /// Not asked while the slider is held.
  std::function<int()> value;
  std::function<void(Step step, int value)> follow;
};

using Field = std::variant<NumberField, ChoiceField, TextField, DropDown, Display, SliderField>;

}  // namespace framework
