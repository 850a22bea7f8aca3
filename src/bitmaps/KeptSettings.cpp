#include "module/bitmaps/KeptSettings.h"

#include <charconv>

#include "base/Folders.h"
#include "base/Text.h"

namespace {

constexpr const char* section = "Effects";

}  // namespace

KeptSettings::KeptSettings(std::string_view dialog)
    : dialog_(dialog), file_(folders::settings() / "effects.ini") {}

std::optional<std::string> KeptSettings::get() const {
  if (file_.value("IUI_Misc", "Prefill") == "0") return {};
  return file_.value(section, dialog_);
}

void KeptSettings::set(const std::string& text) {
  file_.set(section, dialog_, text);
  // Without them the next dialog begins with the usual values.
  (void)file_.save();
}

void KeptSettings::read(std::initializer_list<int*> numbers) const {
  const auto parts = split(get().value_or(""), ' ');
  if (parts.size() != numbers.size()) return;
  std::size_t i = 0;
  for (int* const number : numbers) {
    const std::string_view part = parts[i++];
    std::from_chars(part.data(), part.data() + part.size(), *number);
  }
}

void KeptSettings::write(std::initializer_list<int> numbers) {
  std::string text;
  for (const int number : numbers) text += (text.empty() ? "" : " ") + std::to_string(number);
  set(text);
}
