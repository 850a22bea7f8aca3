#include "filters/foreign/svg/Selector.h"

#include <algorithm>

#include "base/Text.h"

namespace foreign::svg {

std::vector<std::string_view> classesOf(const Element& element) {
  std::vector<std::string_view> classes;
  for (std::string_view names = element.attribute("class"); !(names = trimmed(names)).empty();) {
    const std::size_t end = std::min(names.find_first_of(" \t\n"), names.size());
    classes.push_back(names.substr(0, end));
    names.remove_prefix(end);
  }
  return classes;
}

std::optional<Selector> Selector::read(std::string_view text) {
  constexpr std::size_t longest = 1000;
  if (text.size() > longest || text.find_first_of("+~:[@") != text.npos) return std::nullopt;
  Selector selector;
  constexpr std::string_view between = " \t\r\n>";
  for (std::size_t begin; (begin = text.find_first_not_of(between)) != text.npos;) {
    Step& step = selector.steps_.emplace_back();
    step.isChild = text.substr(0, begin).find('>') != text.npos;
    text.remove_prefix(begin);
    while (!text.empty() && between.find(text.front()) == text.npos) {
      const std::string_view part = text.substr(0, text.find_first_of(".# \t\r\n>", 1));
      text.remove_prefix(part.size());
      if (part.front() == '.') {
        step.classes.push_back(part.substr(1));
        selector.weight_ += 100;
      } else if (part.front() == '#') {
        step.id = part.substr(1);
        selector.weight_ += 10'000;
      } else if (part != "*") {
        step.tag = part;
        selector.weight_ += 1;
      }
    }
  }
  if (selector.steps_.empty()) return std::nullopt;
  return selector;
}

std::string_view Selector::key() const {
  const Step& step = steps_.back();
  return !step.id.empty() ? step.id : !step.classes.empty() ? step.classes.front() : step.tag;
}

bool Selector::Step::fits(const Element& element) const {
  if ((!tag.empty() && tag != element.name) || (!id.empty() && id != element.attribute("id"))) {
    return false;
  }
  const std::vector<std::string_view> own = classesOf(element);
  return std::ranges::all_of(classes, [&](auto name) { return std::ranges::count(own, name) > 0; });
}

bool Selector::fits(const Element& element) const {
  if (!steps_.back().fits(element)) return false;
  const Element* at = &element;
  for (std::size_t i = steps_.size() - 1; i > 0; --i) {
    for (at = at->parent; at && !steps_[i - 1].fits(*at); at = at->parent) {
      if (steps_[i].isChild) return false;
    }
    if (!at) return false;
  }
  return true;
}

}  // namespace foreign::svg
