#include "filters/foreign/svg/Style.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Text.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

enum class Property {
  clip,
  clipRule,
  colour,
  dashes,
  dashOffset,
  display,
  endMarker,
  family,
  fill,
  fillOpacity,
  fillRule,
  filter,
  fontSize,
  fontStyle,
  fontWeight,
  lineCap,
  lineJoin,
  marker,
  mask,
  mergeMode,
  middleMarker,
  mitreLimit,
  opacity,
  startMarker,
  stopColour,
  stopOpacity,
  stroke,
  strokeOpacity,
  strokeWidth,
  textAnchor,
  visibility,
  whiteSpace
};

const std::unordered_map<std::string_view, Property>& properties() {
  static const std::unordered_map<std::string_view, Property> names = {
      {"clip-path", Property::clip},
      {"clip-rule", Property::clipRule},
      {"color", Property::colour},
      {"display", Property::display},
      {"fill", Property::fill},
      {"fill-opacity", Property::fillOpacity},
      {"fill-rule", Property::fillRule},
      {"filter", Property::filter},
      {"font-family", Property::family},
      {"font-size", Property::fontSize},
      {"font-style", Property::fontStyle},
      {"font-weight", Property::fontWeight},
      {"marker", Property::marker},
      {"marker-end", Property::endMarker},
      {"marker-mid", Property::middleMarker},
      {"marker-start", Property::startMarker},
      {"mask", Property::mask},
      {"mix-blend-mode", Property::mergeMode},
      {"opacity", Property::opacity},
      {"space", Property::whiteSpace},
      {"stop-color", Property::stopColour},
      {"stop-opacity", Property::stopOpacity},
      {"stroke", Property::stroke},
      {"stroke-dasharray", Property::dashes},
      {"stroke-dashoffset", Property::dashOffset},
      {"stroke-linecap", Property::lineCap},
      {"stroke-linejoin", Property::lineJoin},
      {"stroke-miterlimit", Property::mitreLimit},
      {"stroke-opacity", Property::strokeOpacity},
      {"stroke-width", Property::strokeWidth},
      {"text-anchor", Property::textAnchor},
      {"visibility", Property::visibility},
      {"white-space", Property::whiteSpace}};
  return names;
}

constexpr std::array<std::string_view, 16> blendNames = {
    "normal",      "multiply",   "screen",     "overlay",    "darken",     "lighten",
    "color-dodge", "color-burn", "hard-light", "soft-light", "difference", "exclusion",
    "hue",         "saturation", "color",      "luminosity"};

/// The name in url(#name); empty for anything else.
std::string_view reference(std::string_view value) {
  if (!value.starts_with("url(")) return {};
  value = value.substr(4, value.find(')') - 4);
  while (!value.empty() && (value.front() == '"' || value.front() == '\'')) value.remove_prefix(1);
  while (!value.empty() && (value.back() == '"' || value.back() == '\'')) value.remove_suffix(1);
  return value;
}

double ratio(std::string_view value, double usual) {
  Scanner scanner(value);
  const auto number = scanner.number();
  if (!number) return usual;
  return std::clamp(scanner.peek() == '%' ? *number / 100 : *number, 0.0, 1.0);
}

void setPaint(PaintSource& paint, std::string_view value, const colour::Colour& current) {
  if (const std::string_view name = reference(value); !name.empty()) {
    const std::string_view behind = trimmed(value.substr(value.find(')') + 1));
    paint = {colour(behind).value_or(colour::Colour()), name};
  } else if (value == "currentColor") {
    paint = {current, {}};
  } else if (const auto known = colour(value)) {
    paint = {*known, {}};
  }
}

template <class See>
void forEachDeclaration(std::string_view text, See&& see) {
  while (!text.empty()) {
    // An address may hold semicolons within its quotes or brackets.
    std::size_t end = 0;
    for (int depth = 0; end < text.size() && (text[end] != ';' || depth > 0); ++end) {
      depth += text[end] == '(' ? 1 : text[end] == ')' ? -1 : 0;
    }
    const std::string_view declaration = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    const std::size_t colon = declaration.find(':');
    if (colon == std::string_view::npos) continue;
    std::string_view value = trimmed(declaration.substr(colon + 1));
    if (const std::size_t mark = value.find('!'); mark != std::string_view::npos) {
      value = trimmed(value.substr(0, mark));
    }
    see(trimmed(declaration.substr(0, colon)), value);
  }
}

}  // namespace

StyleSheet::StyleSheet(const Tree& tree, double diagonal) : diagonal_(diagonal) {
  for (const Element* sheet : tree.styleSheets()) {
    for (const Element* text : sheet->children) add(text->text);
  }
}

void StyleSheet::add(std::string_view sheet) {
  while (!sheet.empty()) {
    sheet = trimmed(sheet);
    if (sheet.starts_with("/*")) {
      const std::size_t end = sheet.find("*/");
      sheet = end == std::string_view::npos ? "" : sheet.substr(end + 2);
      continue;
    }
    const std::size_t open = sheet.find('{');
    const std::size_t close = sheet.find('}', open == std::string_view::npos ? 0 : open);
    if (open == std::string_view::npos || close == std::string_view::npos) return;
    std::vector<Declaration> declarations;
    forEachDeclaration(sheet.substr(open + 1, close - open - 1),
                       [&](std::string_view name, std::string_view value) {
                         declarations.emplace_back(name, value);
                       });
    std::string_view selectors = sheet.substr(0, open);
    sheet.remove_prefix(close + 1);
    while (!selectors.empty()) {
      const std::size_t comma = selectors.find(',');
      std::string_view selector = trimmed(selectors.substr(0, comma));
      selectors.remove_prefix(comma == std::string_view::npos ? selectors.size() : comma + 1);
      // Drawing programs write plain selectors only; others would need the whole of CSS.
      if (selector.empty() || selector.find_first_of(" >+~:[@") != std::string_view::npos) continue;
      Rule rule;
      rule.declarations = declarations;
      while (!selector.empty()) {
        const std::size_t next = std::min(selector.find_first_of(".#", 1), selector.size());
        const std::string_view part = selector.substr(0, next);
        selector.remove_prefix(next);
        if (part.front() == '.') {
          rule.classes.push_back(part.substr(1));
          rule.weight += 10;
        } else if (part.front() == '#') {
          rule.id = part.substr(1);
          rule.weight += 100;
        } else if (part != "*") {
          rule.tag = part;
          rule.weight += 1;
        }
      }
      const std::string_view key = !rule.id.empty()        ? rule.id
                                   : !rule.classes.empty() ? rule.classes.front()
                                                           : rule.tag;
      places_.emplace(key, rules_.size());
      rules_.push_back(std::move(rule));
    }
  }
}

Style StyleSheet::styleOf(const Element& element, const Style& parent) const {
  Style style = parent;
  static const Style usual;
  style.opacity = 1;
  style.isShown = true;
  style.clip = style.mask = style.filter = {};
  style.mergeMode = fills::MergeMode::normal;
  style.stopColour = usual.stopColour;
  style.stopOpacity = 1;

  // Other lengths may be told in parts of the type size, and paints in the current colour.
  const auto setFirst = [&](std::string_view name, std::string_view value) {
    if (name == "font-size" || name == "color") set(style, name, value);
  };
  const std::string_view own = element.attribute("style");
  for (const auto& [name, value] : element.attributes) setFirst(name, value);
  if (own.find("font-size") != own.npos || own.find("color") != own.npos) {
    forEachDeclaration(own, setFirst);
  }

  for (const auto& [name, value] : element.attributes) {
    if (name != "style" && name != "font-size" && name != "color") set(style, name, value);
  }
  if (!rules_.empty()) {
    const std::string_view id = element.attribute("id");
    std::vector<std::string_view> classes;
    std::string_view names = element.attribute("class");
    while (!(names = trimmed(names)).empty()) {
      const std::size_t end = std::min(names.find_first_of(" \t\n"), names.size());
      classes.push_back(names.substr(0, end));
      names.remove_prefix(end);
    }
    std::vector<const Rule*> fitting;
    const auto look = [&](std::string_view key) {
      const auto [first, last] = places_.equal_range(key);
      for (auto place = first; place != last; ++place) {
        const Rule& rule = rules_[place->second];
        const bool fits = (rule.tag.empty() || rule.tag == element.name) &&
                          (rule.id.empty() || rule.id == id) &&
                          std::ranges::all_of(rule.classes, [&](std::string_view name) {
                            return std::ranges::find(classes, name) != classes.end();
                          });
        if (fits && std::ranges::find(fitting, &rule) == fitting.end()) fitting.push_back(&rule);
      }
    };
    look("");
    look(element.name);
    if (!id.empty()) look(id);
    for (const std::string_view name : classes) look(name);
    std::ranges::sort(fitting, [](const Rule* a, const Rule* b) {
      return a->weight != b->weight ? a->weight < b->weight : a < b;
    });
    for (const Rule* rule : fitting) {
      for (const auto& [name, value] : rule->declarations) set(style, name, value);
    }
  }
  forEachDeclaration(own, [&](std::string_view name, std::string_view value) {
    if (name != "font-size") set(style, name, value);
  });
  return style;
}

void StyleSheet::set(Style& style, std::string_view name, std::string_view value) const {
  const auto found = properties().find(name);
  if (found == properties().end() || value == "inherit") return;
  const Measures measures{diagonal_, style.fontSize};
  const auto rule = [&] {
    return value == "evenodd" ? geometry::FillRule::evenOdd : geometry::FillRule::nonZero;
  };
  switch (found->second) {
    case Property::clip:
      style.clip = reference(value);
      break;
    case Property::clipRule:
      style.clipRule = rule();
      break;
    case Property::colour:
      style.current = colour(value).value_or(style.current);
      break;
    case Property::dashes: {
      style.dashes.clear();
      double sum = 0;
      for (std::string_view rest = value; !(rest = trimmed(rest)).empty();) {
        const std::size_t end = std::min(rest.find_first_of(", \t\n"), rest.size());
        if (end > 0) {
          const auto dash = length(rest.substr(0, end), measures);
          if (!dash || *dash < 0) break;
          style.dashes.push_back(*dash);
          sum += *dash;
        }
        rest.remove_prefix(std::min(end + 1, rest.size()));
      }
      if (sum <= 0) style.dashes.clear();
      if (style.dashes.size() % 2 == 1) {
        const std::vector<double> once = style.dashes;
        style.dashes.insert(style.dashes.end(), once.begin(), once.end());
      }
      break;
    }
    case Property::dashOffset:
      style.dashOffset = length(value, measures).value_or(0);
      break;
    case Property::display:
      style.isShown = value != "none";
      break;
    case Property::startMarker:
      style.startMarker = reference(value);
      break;
    case Property::middleMarker:
      style.middleMarker = reference(value);
      break;
    case Property::endMarker:
      style.endMarker = reference(value);
      break;
    case Property::marker:
      style.startMarker = style.middleMarker = style.endMarker = reference(value);
      break;
    case Property::family: {
      value = trimmed(value.substr(0, value.find(',')));
      while (!value.empty() && (value.front() == '\'' || value.front() == '"')) {
        value.remove_prefix(1);
      }
      while (!value.empty() && (value.back() == '\'' || value.back() == '"')) {
        value.remove_suffix(1);
      }
      if (!value.empty()) style.family = value;
      break;
    }
    case Property::fill:
      setPaint(style.fill, value, style.current);
      break;
    case Property::fillOpacity:
      style.fillOpacity = ratio(value, 1);
      break;
    case Property::fillRule:
      style.fillRule = rule();
      break;
    case Property::filter:
      style.filter = reference(value);
      break;
    case Property::fontSize:
      if (const auto size = length(value, {style.fontSize, style.fontSize}); size && *size > 0) {
        style.fontSize = *size;
      }
      break;
    case Property::fontStyle:
      style.font.italic = value == "italic" || value.starts_with("oblique");
      break;
    case Property::fontWeight: {
      Scanner scanner(value);
      const double weight = scanner.number().value_or(value.starts_with("bold") ? 700 : 400);
      style.font.weight = static_cast<int>(std::clamp(std::round(weight / 100), 1.0, 9.0)) * 100;
      break;
    }
    case Property::lineCap:
      style.cap = value == "round"    ? geometry::Cap::round
                  : value == "square" ? geometry::Cap::square
                                      : geometry::Cap::flat;
      break;
    case Property::lineJoin:
      style.join = value == "round"   ? geometry::Join::round
                   : value == "bevel" ? geometry::Join::bevelled
                                      : geometry::Join::mitred;
      break;
    case Property::mask:
      style.mask = reference(value);
      break;
    case Property::mergeMode: {
      const auto mode = std::ranges::find(blendNames, value);
      if (mode != blendNames.end()) {
        style.mergeMode = static_cast<fills::MergeMode>(mode - blendNames.begin());
      }
      break;
    }
    case Property::mitreLimit:
      style.mitreLimit = std::max(1.0, length(value, measures).value_or(4));
      break;
    case Property::opacity:
      style.opacity = ratio(value, 1);
      break;
    case Property::stopColour:
      style.stopColour =
          value == "currentColor" ? style.current : colour(value).value_or(style.stopColour);
      break;
    case Property::stopOpacity:
      style.stopOpacity = ratio(value, 1);
      break;
    case Property::stroke:
      setPaint(style.stroke, value, style.current);
      break;
    case Property::strokeOpacity:
      style.strokeOpacity = ratio(value, 1);
      break;
    case Property::strokeWidth:
      style.strokeWidth = std::max(0.0, length(value, measures).value_or(style.strokeWidth));
      break;
    case Property::textAnchor:
      style.anchor = value == "middle" ? Text::Anchor::middle
                     : value == "end"  ? Text::Anchor::end
                                       : Text::Anchor::start;
      break;
    case Property::visibility:
      style.isVisible = value == "visible";
      break;
    case Property::whiteSpace:
      style.keepsBlanks = value == "preserve" || value.starts_with("pre");
      break;
  }
}

}  // namespace foreign::svg
