// A dialog or a page whose controls work right on a value. Each control is told once where its
// part comes from and what a change does; after every change all of them show the value anew. What
// the user does not touch stays exactly as it was.
#pragma once

#include <functional>
#include <map>

#include "base/Result.h"
#include "colour/Colour.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

class CComboBox;

namespace panels {

class BoundPage : public CPropertyPage {
 public:
  using CPropertyPage::CPropertyPage;

  /// After each change by the user, and when the page comes to the front.
  std::function<void()> onChange;

  bool OnSetActive() override;

 protected:
  template <class Value>
  using Get = std::function<Value()>;
  template <class Value>
  using Set = std::function<void(Value)>;

  /// Binds the controls, before they are first shown.
  virtual void bind() = 0;
  /// Shows what no control is bound to: previews, and what is enabled.
  virtual void showRest() {}
  void show();
  /// The arrow of a number is held down, and the last value has not come yet.
  bool isStepping() const { return isStepping_; }

  void bindNumber(int id, NumberFormat format, Get<double> get, Set<double> set);
  /// Straight to a whole number, which has to live as long as the page.
  void bindWhole(int id, int least, int most, int& value);
  void bindPercent(int id, int lowest, int highest, Get<int> get, Set<int> set);
  void bindCheck(int id, Get<bool> get, Set<bool> set);
  /// The place of the chosen entry of a combo box or a list; -1 for none.
  void bindChoice(int id, Get<int> get, Set<int> set);
  /// The same for a combo box, which is filled with these texts.
  void bindChoice(int id, std::initializer_list<TextId> names, Get<int> get, Set<int> set);
  /// A combo box that opens a palette.
  void bindColour(int id, bool offersNone, Get<colour::Colour> get, Set<colour::Colour> set);
  /// While the user types, his text stays as it is.
  void bindText(int id, Get<std::string> get, Set<std::string> set);
  void bindButton(int id, std::function<void()> click);
  /// One that shows an icon.
  void bindButton(int id, const char* icon, std::function<void()> click);

  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;

 private:
  struct Binding {
    std::function<void()> show;
    /// Takes what the control tells; false for what is no change.
    std::function<bool(int code)> take;
  };

  std::map<int, Binding> bindings_;
  bool isShowing_ = false;
  bool isStepping_ = false;
};

// How numbers of the usual kinds are shown.
NumberFormat wholeNumbers(int lowest, int highest);
/// Of a value that counts from 0 to 1.
NumberFormat percents(double lowest, double highest);
NumberFormat degrees(double lowest = -180, double highest = 180);
NumberFormat lengths(Unit unit, double lowest, double highest, Resolution resolution = {});

}  // namespace panels
