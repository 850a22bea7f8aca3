// The frames that a text runs through, and one of them.
#pragma once

#include "module/automation/text/TextBound.h"

class coVGShape;
class coVGTextFrame;
class coVGTextRange;

/// Those that show a stretch of the text, or all of it.
class coVGTextFrames : public TextStretch {
 public:
  explicit coVGTextFrames(const TextStretch& of) : TextStretch(type(), of, of.range()) {}
  explicit coVGTextFrames(const TextBound& text)
      : TextStretch(type(), text, {0, 0}), areAll_(true) {}
  static const com::Class& type();

  int count() const { return int(list().size()); }
  ComPtr<coVGTextFrame> item(int index) const;
  ComPtr<com::Items> each() const;
  /// What several of them show, from one on; all others for a negative count.
  ComPtr<coVGTextRange> rangeOf(int index, int count) const;
  ComPtr<coVGTextRange> all() const { return rangeOf(1, -1); }
  ComPtr<coVGTextFrame> first() const { return item(1); }
  ComPtr<coVGTextFrame> last() const { return item(count()); }

 private:
  document::Nodes list() const;

  bool areAll_ = false;
};

enum class kvtVerticalJustification : std::int32_t { top, centre, bottom, full };
constexpr com::Enumeration::Constant verticalJustificationNames[] = {{"kvtTopJustification", 0},
                                                                     {"kvtCenterJustification", 1},
                                                                     {"kvtBottomJustification", 2},
                                                                     {"kvtFullJustification", 3}};
constexpr com::Enumeration verticalJustificationEnumeration{"kvtVerticalJustification",
                                                            verticalJustificationNames};
constexpr const com::Enumeration* enumerationOf(kvtVerticalJustification) {
  return &verticalJustificationEnumeration;
}

class coVGTextFrame : public TextBound {
 public:
  explicit coVGTextFrame(const TextBound& text) : coVGTextFrame(text.drawing(), text.node()) {}
  coVGTextFrame(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : TextBound(type(), std::move(drawing), node) {}
  static const com::Class& type();

  /// What it shows; null when that is nothing.
  ComPtr<coVGTextRange> range() const;
  ComPtr<coVGTextFrame> next() const { return frameOf(stream().NextFrame(node())); }
  ComPtr<coVGTextFrame> previous() const { return frameOf(stream().PrevFrame(node())); }
  /// Among all of the text, from 1.
  int index() const;
  bool isEmpty() const { return !stream().FrameHasText(node()); }
  bool isFirst() const { return stream().FirstFrame() == node(); }
  bool isLast() const { return stream().GetLastFrame() == node(); }

  kvtVerticalJustification verticalJustification() const;
  void setVerticalJustification(kvtVerticalJustification place) const;
  bool canSetColumns() const;
  int columnCount() const { return int(columns().size()); }
  com::Width columnWidth(int index) const;
  /// To the next one.
  com::Width columnGutter(int index) const;
  /// Of each a width and then the gutter, which the last one has not. One pair is enough for equal
  /// ones.
  void setColumns(int count, bool areEqual, const std::optional<std::vector<double>>& given) const;

  /// Lets the text go on in another frame.
  void linkTo(ComPtr<coVGShape> target) const;
  /// From the frame before it.
  void unlink() const;

  /// The object that the text fills, and that whose outline it follows; null for others.
  ComPtr<coVGShape> container() const;
  ComPtr<coVGShape> path() const;
  bool isInsidePath() const;
  bool isOnPath() const;

 private:
  ComPtr<coVGTextFrame> frameOf(WNodeHandle frame) const;
  std::vector<text::Columns::Column> columns() const;
};
