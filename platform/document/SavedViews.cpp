#include "document/SavedViews.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "base/Text.h"
#include "document/preferences/OwnPreferences.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

namespace {

// A line for each view, with its fields between tabs. The name comes last.
constexpr char separator = '\t';
constexpr std::size_t fieldCount = 9;

template <class Number>
bool read(const std::string& text, Number& number) {
  const char* const end = text.data() + text.size();
  return std::from_chars(text.data(), end, number) == std::from_chars_result{end, std::errc()};
}

std::optional<SavedView> viewOf(const std::string& line) {
  const std::vector<std::string> fields = split(line, separator);
  if (fields.size() != fieldCount) return std::nullopt;
  SavedView view;
  int restoresPage = 0, restoresArea = 0;
  const bool isSound = read(fields[0], view.page) && read(fields[1], view.area.left) &&
                       read(fields[2], view.area.top) && read(fields[3], view.area.right) &&
                       read(fields[4], view.area.bottom) && read(fields[5], view.percent) &&
                       read(fields[6], restoresPage) && read(fields[7], restoresArea) &&
                       !view.area.isEmpty() && view.percent > 0;
  if (!isSound) return std::nullopt;
  view.restoresPage = restoresPage != 0;
  view.restoresArea = restoresArea != 0;
  view.name = fields[8];
  return view;
}

std::string textOf(const SavedView& view) {
  std::string text;
  const auto add = [&text](auto number) {
    char digits[32];
    text.append(digits, std::to_chars(digits, std::end(digits), number).ptr) += separator;
  };
  add(view.page);
  for (const std::int32_t side :
       {view.area.left, view.area.top, view.area.right, view.area.bottom}) {
    add(side);
  }
  add(view.percent);
  add(int(view.restoresPage));
  add(int(view.restoresArea));
  std::string name = view.name;
  std::ranges::replace_if(
      name, [](char sign) { return sign >= 0 && sign < ' '; }, ' ');
  return text + name;
}

}  // namespace

std::vector<SavedView> savedViewsOf(const WPrefsDoc& preferences) {
  std::vector<SavedView> views;
  for (const std::string& line : split(ownPreference(preferences, savedViewsPreference), '\n')) {
    if (auto view = viewOf(line)) views.push_back(*std::move(view));
  }
  return views;
}

void setSavedViews(WPrefsDoc& preferences, const std::vector<SavedView>& views) {
  std::string text;
  for (const SavedView& view : views) text += textOf(view) + '\n';
  setOwnPreference(preferences, savedViewsPreference, text);
}

}  // namespace document
