// What the user chose last in the dialogs for bitmaps, also in other runs of the program. It stands
// in "effects.ini", where "Prefill=0" below "IUI_Misc" makes all of them begin with the usual
// values.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "base/IniFile.h"

class KeptSettings {
 public:
  explicit KeptSettings(std::string_view dialog);

  std::optional<std::string> get() const;
  void set(const std::string& text);

  /// The same for a few numbers. What is not there leaves them as they are.
  void read(std::initializer_list<int*> numbers) const;
  void write(std::initializer_list<int> numbers);

 private:
  std::string dialog_;
  IniFile file_;
};
