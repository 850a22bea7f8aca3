#include "filters/foreign/svg/TextLines.h"

#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

class Collector {
 public:
  Collector(RealPoint view, const StyleSheet& sheet) : view_(view), sheet_(sheet) {}

  void collect(const Element& element, const Style& style) {
    place(element, style);
    for (const Element* child : element.children) {
      if (child->name.empty()) {
        add(child->text, style, element.children.size() == 1 ? widthOf(element, style) : 0);
      } else if (child->name == "tspan" || child->name == "a" || child->name == "textPath") {
        const Style own = sheet_.styleOf(*child, style);
        if (own.isShown) collect(*child, own);
      }
    }
  }

  std::vector<TextLine> finish() {
    endLine();
    return std::move(lines_);
  }

 private:
  /// A line ends where an element has a place. A shift alone is kept only where a line begins.
  void place(const Element& element, const Style& style) {
    const auto measure = [&](std::string_view name, double whole, double usual) {
      return length(element.attribute(name), {whole, style.fontSize}).value_or(usual);
    };
    const bool hasPlace = element.has("x") || element.has("y");
    if (!hasPlace && !line_.runs.empty()) return;
    const RealPoint last = line_.place;
    if (hasPlace) endLine();
    line_.place = {measure("x", view_.x, last.x) + measure("dx", view_.x, 0),
                   measure("y", view_.y, last.y) + measure("dy", view_.y, 0)};
  }

  static double widthOf(const Element& element, const Style& style) {
    // With a place for each letter, the text is as long in another font all the same.
    const std::vector<double> x = numbers(element.attribute("x"));
    const auto letters = static_cast<double>(x.size());
    if (letters > 2) return (x.back() - x.front()) * letters / (letters - 1);
    return length(element.attribute("textLength"), {0, style.fontSize}).value_or(0);
  }

  void add(std::string_view text, const Style& style, double width) {
    TextLine::Run run{{}, style, width};
    for (const char c : text) {
      const bool isBlank = c == ' ' || c == '\n' || c == '\t' || c == '\r';
      if (isBlank && !style.keepsBlanks && endsWithBlank_) continue;
      run.characters += isBlank ? ' ' : c;
      endsWithBlank_ = isBlank;
    }
    if (!run.characters.empty() && style.isVisible) line_.runs.push_back(std::move(run));
  }

  void endLine() {
    // Blanks at its end mean nothing.
    auto& runs = line_.runs;
    while (!runs.empty() && !runs.back().style.keepsBlanks) {
      std::string& characters = runs.back().characters;
      while (characters.ends_with(' ')) characters.pop_back();
      if (!characters.empty()) break;
      runs.pop_back();
    }
    if (!runs.empty()) lines_.push_back(std::move(line_));
    line_ = {};
    endsWithBlank_ = true;
  }

  RealPoint view_;
  const StyleSheet& sheet_;
  std::vector<TextLine> lines_;
  TextLine line_;
  bool endsWithBlank_ = true;
};

}  // namespace

std::vector<TextLine> linesOf(const Element& text, const Style& style, RealPoint view,
                              const StyleSheet& sheet) {
  Collector collector(view, sheet);
  collector.collect(text, style);
  return collector.finish();
}

}  // namespace foreign::svg
