#include "module/guides/WNewUnitDialog.h"

#include <charconv>

#include "base/Text.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"

namespace ui = dialogs::NewUnit;

namespace {

// A line for each unit, with its fields between tabs. The names come last.
constexpr char separator = '\t';

std::string textOf(const units::Custom& unit) {
  char amount[32];
  const char* const end = std::to_chars(amount, std::end(amount), unit.amount).ptr;
  return std::string(amount, std::size_t(end - amount)) + separator + std::to_string(int(unit.of)) +
         separator + unit.name + separator + unit.abbreviation + '\n';
}

std::optional<units::Custom> unitOf(const std::string& line) {
  const std::vector<std::string> fields = split(line, separator);
  if (fields.size() != 4) return std::nullopt;
  units::Custom unit{.name = fields[2], .abbreviation = fields[3]};
  int of = 0;
  const auto read = [](const std::string& text, auto& number) {
    const char* const end = text.data() + text.size();
    return std::from_chars(text.data(), end, number) == std::from_chars_result{end, std::errc()};
  };
  if (!read(fields[0], unit.amount) || !read(fields[1], of)) return std::nullopt;
  unit.of = Unit(of);
  return unit;
}

void keepCustomUnits() {
  std::string text;
  for (const units::Custom& unit : units::customUnits()) text += textOf(unit);
  document::setOwnPreference(g_pVGApp->GetAppPrefs(), document::customUnitsPreference, text);
}

/// Signs that part the fields of a line have no place in a name.
std::string nameIn(const CDialog& dialog, int control) {
  std::string name(trimmed(dialog.GetDlgItemText(control)));
  std::erase_if(name, [](char sign) { return sign >= 0 && sign < ' '; });
  return name;
}

}  // namespace

std::optional<Unit> askForNewUnit(Unit like) {
  WNewUnitDialog dialog(like);
  return dialog.DoModal() == IDOK ? dialog.made() : std::nullopt;
}

void readCustomUnits() {
  std::vector<units::Custom> all;
  for (const std::string& line :
       split(document::ownPreference(g_pVGApp->GetAppPrefs(), document::customUnitsPreference),
             '\n')) {
    if (auto unit = unitOf(line)) all.push_back(*std::move(unit));
  }
  (void)units::setCustomUnits(all);
}

bool WNewUnitDialog::OnInitDialog() {
  constexpr units::Range lengths{1, 1e13};
  GetDlgItem<WNumbox>(ui::length)
      ->Initialize({.range = lengths, .unit = like_, .units = units::lengths()},
                   units::toBase(1, like_));
  return CDialog::OnInitDialog();
}

void WNewUnitDialog::OnOK() {
  WNumbox& box = *GetDlgItem<WNumbox>(ui::length);
  const Unit of = box.format().unit;
  const auto made = units::define({.name = nameIn(*this, ui::name),
                                   .abbreviation = nameIn(*this, ui::abbreviation),
                                   .amount = units::fromBase(box.GetValue(), of),
                                   .of = of});
  if (!made) return tools::report(made.result());
  made_ = *made;
  keepCustomUnits();
  CDialog::OnOK();
}
