/*
 * Tells whether an element is one that a rule of a style sheet is meant for. Reading cuts the text
 * of a selector into steps and adds up its weight; fitting tests the last step on the element
 * itself and then climbs through its parents for the earlier ones. Steps hold views into the text
 * they were read from, so that text must outlive the selector. Kinds that aren't known, such as
 * those with + or ~, give no selector at all.
 */
#include "filters/foreign/svg/Selector.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "base/Text.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

static std::vector<std::string_view> wordsOf(std::string_view text) {
  std::vector<std::string_view> words;
  while (!(text = trimmed(text)).empty()) {
    const std::size_t end = std::min(text.find_first_of(" \t\n"), text.size());
    words.push_back(text.substr(0, end));
    text.remove_prefix(end);
  }
  return words;
}

std::vector<std::string_view> classesOf(const Element& element) {
  return wordsOf(element.attribute("class"));
}

/// 0 where they aren't closed.
static std::size_t endOfBrackets(std::string_view text) {
  // The depth keeps inner brackets from ending the part early: ":not(.a):is(.b)" gives 8, just
  // behind the first closed pair.
  int depth = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0;
    if (text[i] == ')' && depth == 0) return i + 1;
  }
  return 0;
}

std::optional<Selector> Selector::readList(std::string_view text) {
  Selector list;
  while (!text.empty()) {
    const std::string_view first = firstArgument(text);
    text.remove_prefix(std::min(first.size() + 1, text.size()));
    const auto each = read(first);
    // A choice of several steps would need the climb through the parents that Selector::fits makes
    // and Step::fits doesn't, so the whole list is refused.
    if (!each || each->steps_.size() > 1) return std::nullopt;
    list.steps_.push_back(each->steps_.front());
    list.weight_ = std::max(list.weight_, each->weight_);
  }
  return list;
}

std::optional<Selector> Selector::read(std::string_view text) {
  constexpr std::size_t longest = 1000;
  if (text.size() > longest || text.find('@') != text.npos) return std::nullopt;
  Selector selector;
  constexpr std::string_view between = " \t\r\n>";
  for (std::size_t begin; (begin = text.find_first_not_of(between)) != text.npos;) {
    Step& step = selector.steps_.emplace_back();
    // What was skipped in front of a step tells how it is tied to the one before: "g > a" has the
    // sign there, "g a" just a blank.
    step.isChild = text.substr(0, begin).find('>') != text.npos;
    text.remove_prefix(begin);
    while (!text.empty() && between.find(text.front()) == text.npos) {
      // The search begins at 1, or the sign that opens a part would also end it.
      std::size_t end = text.find_first_of(".#:[+~ \t\r\n>", 1);
      if (text.front() == ':' && text.find('(') < end) end = endOfBrackets(text);
      // Without a closing bracket this is npos + 1, which is 0, and the empty part is refused
      // below.
      if (text.front() == '[') end = text.find(']') + 1;
      const std::string_view part = text.substr(0, end);
      text.remove_prefix(part.size());
      // An empty part must not get past here: it would never shorten the text, and the loop would
      // not end.
      if (part.empty() || part.front() == '+' || part.front() == '~') return std::nullopt;
      const std::string_view kind = part.substr(0, part.find('(') + 1);
      if (kind == ":not(" || kind == ":is(" || kind == ":where(") {
        const auto list = readList(part.substr(kind.size(), part.size() - kind.size() - 1));
        if (!list) return std::nullopt;
        (kind == ":not(" ? step.others : step.choices).push_back(list->steps_);
        // A list weighs as much as its heaviest entry, inside ":where(" nothing. So
        // "rect.big:first-child" has 1 + 100 + 100 = 201.
        selector.weight_ += kind == ":where(" ? 0 : list->weight_;
      } else if (part.front() == ':') {
        if (!step.readNumber(part.substr(1))) return std::nullopt;
        selector.weight_ += 100;
      } else if (part.front() == '[') {
        step.readAttribute(part.substr(1, part.size() - 2));
        selector.weight_ += 100;
      } else if (part.front() == '.') {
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

// Taken from the last step, since that is the one the element itself must fit. It is empty for
// selectors such as "*" or "[width]".
std::string_view Selector::key() const {
  const Step& step = steps_.back();
  return !step.id.empty() ? step.id : !step.classes.empty() ? step.classes.front() : step.tag;
}

void Selector::Step::readAttribute(std::string_view text) {
  const std::size_t equals = text.find('=');
  Attribute attribute{trimmed(text.substr(0, equals)), {}};
  if (equals != text.npos) {
    attribute.value = trimmed(text.substr(equals + 1));
    attribute.comparison = '=';
    // For "class^='big'" the name is "class^" at first; letters becomes 5, the sign there is the
    // comparison, and "class" is left.
    const std::size_t letters = attribute.name.find_last_not_of("^$*~|") + 1;
    if (letters < attribute.name.size()) attribute.comparison = attribute.name[letters];
    attribute.name = trimmed(attribute.name.substr(0, letters));
  }
  if (attribute.value.size() > 1 && (attribute.value[0] == '"' || attribute.value[0] == '\''))
    attribute.value = attribute.value.substr(1, attribute.value.size() - 2);
  attributes.push_back(attribute);
}

static bool fits(std::string_view own, std::string_view value, char comparison) {
  switch (comparison) {
    case '\0':
      return true;
    case '^':
      return own.starts_with(value);
    case '$':
      return own.ends_with(value);
    case '*':
      return own.find(value) != own.npos;
    case '~':
      // Looks for a whole word: "big" is in "big red", but not in "bigger".
      return std::ranges::count(wordsOf(own), value) > 0;
    default:
      return own == value;
  }
}

bool Selector::Step::readNumber(std::string_view text) {
  if (text == "last-child") return isLast = true;
  constexpr std::string_view start = "nth-child(";
  if (text == "first-child") text = "nth-child(1)";
  if (!text.starts_with(start) || !text.ends_with(')')) return false;
  std::string rule(text.substr(start.size(), text.size() - start.size() - 1));
  std::erase(rule, ' ');
  if (rule == "odd") rule = "2n+1";
  if (rule == "even") rule = "2n";
  const auto numberIn = [](std::string_view digits, int& number) {
    // from_chars takes a minus but no plus, so "+1" would fail without this.
    if (digits.starts_with('+')) digits.remove_prefix(1);
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return error == std::errc() && end == digits.data() + digits.size();
  };
  const std::size_t n = rule.find('n');
  // A plain number must be above 0, since first and step both at 0 mean that any place will do.
  if (n == rule.npos) return numberIn(rule, first) && first > 0;
  const std::string factor = rule.substr(0, n), rest = rule.substr(n + 1);
  if (factor.empty() || factor == "+" || factor == "-") {
    step = factor == "-" ? -1 : 1;
  } else if (!numberIn(factor, step)) {
    return false;
  }
  return step != 0 && (rest.empty() || numberIn(rest, first));
}

bool Selector::Step::fits(const Element& element) const {
  if (step != 0 || first != 0) {
    // With "2n+1" the fifth element is 4 away, which is 2 steps on, so it fits. With "-n+3" the
    // second fits, as -1 / -1 is 1, but the fourth doesn't, as 1 / -1 is below 0.
    const int way = element.number - first;
    if (step == 0 ? way != 0 : way % step != 0 || way / step < 0) return false;
  }
  if ((!tag.empty() && tag != element.name) || (!id.empty() && id != element.attribute("id"))) {
    return false;
  }
  if (isLast && element.parent) {
    const auto& all = element.parent->children;
    // Children without a name are passed over. The search relies on the element being named and
    // among its parent's children.
    const auto isElement = [](const Element* each) { return !each->name.empty(); };
    if (*std::ranges::find_if(all.rbegin(), all.rend(), isElement) != &element) return false;
  }
  const auto hasAttribute = [&](const Attribute& wanted) {
    return element.has(wanted.name) &&
           svg::fits(element.attribute(wanted.name), wanted.value, wanted.comparison);
  };
  if (!std::ranges::all_of(attributes, hasAttribute)) return false;
  const auto fitsAny = [&](const std::vector<Step>& list) {
    return std::ranges::any_of(list, [&](const Step& each) { return each.fits(element); });
  };
  // One fitting list in others is enough to refuse the element, while each list in choices needs a
  // fit of its own.
  if (std::ranges::any_of(others, fitsAny) || !std::ranges::all_of(choices, fitsAny)) return false;
  const std::vector<std::string_view> own = classesOf(element);
  return std::ranges::all_of(classes, [&](auto name) { return std::ranges::count(own, name) > 0; });
}

bool Selector::fits(const Element& element) const {
  if (!steps_.back().fits(element)) return false;
  const Element* at = &element;
  for (std::size_t i = steps_.size() - 1; i > 0; --i) {
    // Climbs until an ancestor fits the step before. Where step i must lie right inside it, the
    // first parent that doesn't fit ends the search.
    for (at = at->parent; at && !steps_[i - 1].fits(*at); at = at->parent) {
      if (steps_[i].isChild) return false;
    }
    if (!at) return false;
  }
  return true;
}

}  // namespace foreign::svg
