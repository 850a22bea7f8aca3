#include "module/web/TextMarkup.h"

#include <algorithm>

#include "base/Text.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "module/web/Markup.h"
#include "text/Layout.h"

namespace web {

namespace {

using document::Node;

/// An element around letters.
struct Tag {
  std::string name;
  std::string attributes;

  friend bool operator==(const Tag&, const Tag&) = default;
};

std::string pixels(double value) {
  return std::to_string(std::lround(value)) + "px";
}

class Writer {
 public:
  Writer(const Node& node, const PageLinks& links, const colour::Conversion& colours, double scale)
      : node_(node),
        layout_(*node.details->layout),
        lines_(layout_.lines(node.details->frame)),
        shown_(document::rangeOfFrame(node)),
        links_(links),
        colours_(colours),
        scale_(scale) {}

  std::string write() {
    const text::Story& story = *layout_.story();
    for (int i = 0; i < story.paragraphCount(); ++i) {
      const text::Paragraph& paragraph = story.paragraph(i);
      const int begin = story.position({i, 0}), end = begin + paragraph.length();
      if (end >= shown_.begin && begin <= shown_.end) write(paragraph, begin);
    }
    return std::move(all_);
  }

 private:
  void write(const text::Paragraph& paragraph, int begin) {
    const int first = std::max(shown_.begin - begin, 0);
    const int last = std::min(shown_.end - begin, paragraph.length());
    all_ += "<DIV STYLE=\"" + placeOf(paragraph, begin + first, begin + last) + "\">\r\n";
    if (first >= last) all_ += "&nbsp;";
    int from = 0;
    for (const text::Run& run : paragraph.runs) {
      const int start = std::max(from, first), stop = std::min(run.end, last);
      from = run.end;
      if (start >= stop) continue;
      turnTo(tagsOf(*run.format));
      addLetters(std::u32string_view(paragraph.characters)
                     .substr(std::size_t(start), std::size_t(stop - start)));
    }
    turnTo({});
    all_ += "</DIV>\r\n";
  }

  void addLetters(std::u32string_view letters) {
    while (!letters.empty()) {
      const std::size_t end = std::min(letters.find_first_of(U"\u2028\f"), letters.size());
      all_ += escapedLetters(letters.substr(0, end));
      if (end < letters.size()) all_ += "<BR>";
      letters.remove_prefix(std::min(end + 1, letters.size()));
    }
  }

  /// Closes what the next letters don't have, from the innermost element on, and opens what they
  /// have besides.
  void turnTo(std::vector<Tag> tags) {
    const auto same = std::size_t(std::ranges::mismatch(open_, tags).in2 - tags.begin());
    for (std::size_t i = open_.size(); i > same; --i) all_ += "</" + open_[i - 1].name + '>';
    for (std::size_t i = same; i < tags.size(); ++i)
      all_ += '<' + tags[i].name + tags[i].attributes + '>';
    open_ = std::move(tags);
  }

  std::vector<Tag> tagsOf(const text::CharacterFormat& format) const {
    std::vector<Tag> tags;
    if (const std::string address = links_.resolve(format.link); !address.empty())
      tags.push_back({"A", " HREF=\"" + escaped(address) + '"'});
    const text::Type& type = format.type(text::scriptGroup(format.language));
    const auto style = [&tags](const std::string& rule) {
      tags.push_back({"FONT", " STYLE=\"" + escaped(rule) + '"'});
    };
    style("font-family: '" + escapedInStyle(type.family) + '\'');
    const fills::FillPtr& fill = format.fill ? format.fill : node_.fill;
    if (const auto* uniform = fill ? fill->as<fills::Uniform>() : nullptr)
      style("color: " + colourText(colours_.rgb(uniform->colour)));
    const bool isSmall = type.elevation != text::Elevation::none;
    style("font-size: " + pixels(std::max(type.size * scale_ * (isSmall ? 0.7 : 1), 1.0)));
    if (type.capitals == text::Capitals::all) style("text-transform: uppercase");
    if (type.capitals == text::Capitals::small) style("font-variant: small-caps");
    constexpr int normal = 400;
    if (type.style.weight != normal)
      tags.push_back({"B", " STYLE=\"font-weight: " + std::to_string(type.style.weight) + '"'});
    if (type.style.italic) tags.push_back({"I", ""});
    if (type.underline != text::LineKind::none) tags.push_back({"U", ""});
    if (type.elevation == text::Elevation::subscript) tags.push_back({"SUB", ""});
    if (type.elevation == text::Elevation::superscript) tags.push_back({"SUP", ""});
    if (type.strikeout != text::LineKind::none) tags.push_back({"STRIKE", ""});
    return tags;
  }

  /// Where the lines of a paragraph stand, from those that the drawing shows.
  std::string placeOf(const text::Paragraph& paragraph, int begin, int end) {
    std::vector<const text::Line*> own;
    for (const text::Line& line : lines_) {
      if (line.range.begin >= begin && line.range.begin <= end) own.push_back(&line);
    }
    const text::ParagraphFormat& format = *paragraph.format;
    std::string rules;
    if (!own.empty()) {
      const text::Line& first = *own.front();
      const double letters = first.ascent - first.descent;
      const double height = std::max(
          1.0, std::round(scale_ *
                          (own.size() > 1 ? std::abs(first.start.y - own[1]->start.y) : letters)));
      // A browser puts half of what is left above the letters.
      const double top =
          -first.start.y * scale_ - first.ascent * scale_ - (height - letters * scale_) / 2;
      rules += "margin-top: " + pixels(top - bottom_) + "; line-height: " + pixels(height) + ';';
      bottom_ = std::round(top - bottom_) + bottom_ + height * double(own.size());
    }
    switch (format.alignment) {
      case text::Alignment::centre:
        rules += " text-align: center;";
        break;
      case text::Alignment::right:
        rules += " text-align: right;";
        break;
      case text::Alignment::full:
      case text::Alignment::forced:
        rules += " text-align: justify;";
        break;
      default:
        break;
    }
    const text::Indents& indents = format.indents;
    if (indents.left != 0) rules += " margin-left: " + pixels(indents.left * scale_) + ';';
    if (indents.right != 0) rules += " margin-right: " + pixels(indents.right * scale_) + ';';
    if (indents.first != indents.left &&
        begin == layout_.story()->position({layout_.story()->place(begin).paragraph, 0}))
      rules += " text-indent: " + pixels((indents.first - indents.left) * scale_) + ';';
    if (format.isRightToLeft) rules += " direction: rtl;";
    if (format.bullet.isOn) {
      rules += " display: list-item; list-style-position: inside; list-style-type: '" +
               escapedInStyle(toUtf8(std::u32string(1, format.bullet.character))) + "  ';";
    }
    return rules;
  }

  const Node& node_;
  const text::Layout& layout_;
  const std::vector<text::Line> lines_;
  const text::Range shown_;
  const PageLinks& links_;
  const colour::Conversion& colours_;
  const double scale_;
  std::vector<Tag> open_;
  /// Of the paragraphs so far, in pixels below the top of the frame.
  double bottom_ = 0;
  std::string all_;
};

bool isPlain(const fills::FillPtr& fill) {
  return !fill || fill->as<fills::Uniform>();
}

bool isPlain(const fills::OutlinePtr& outline) {
  return !outline || outline->isNone();
}

}  // namespace

bool canStayText(const Node& node) {
  if (node.pathType != document::PathType::paragraphText || !document::isText(node)) return false;
  const text::Frame& frame = document::frameOf(node);
  const text::Story& story = *node.details->layout->story();
  if (frame.kind != text::Frame::Kind::box || frame.slant != 0 || !frame.obstacles.empty() ||
      frame.columns.columns.size() > 1 || story.isVertical() ||
      !node.transformation.isTranslation() || node.details->transparency || node.details->lens) {
    return false;
  }
  for (int i = 0; i < story.paragraphCount(); ++i) {
    for (const text::Run& run : story.paragraph(i).runs) {
      if (!isPlain(run.format->fill ? run.format->fill : node.fill) ||
          !isPlain(run.format->outline ? run.format->outline : node.outline)) {
        return false;
      }
    }
  }
  return true;
}

std::string textMarkup(const Node& text, const PageLinks& links, const colour::Conversion& colours,
                       double pixelsPerUnit) {
  return Writer(text, links, colours, pixelsPerUnit).write();
}

}  // namespace web
