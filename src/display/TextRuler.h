// The part of a ruler beside the text that is being edited: of the one along which its lines run.
// It measures from the edge of the column with the caret and shows the indents and tab stops of the
// paragraph: they are dragged along it, tab stops also off it, and a click beside them adds one.
#pragma once

#include <memory>
#include <optional>

#include "base/Each.h"
#include "base/Event.h"
#include "module/controls/RulerWnd.h"
#include "text/Attributes.h"
#include "windows/CWnd.h"

class CDC;
class ColumnGutters;
class PulledLines;
struct ShownColumns;
class TXT_Attributes;
class WVGView;

class TextRuler : public CWnd {
 public:
  /// It tells the rulers which parts of them it covers.
  TextRuler(WVGView& view, RulerWnd& acrossBelow, RulerWnd& downBelow);
  ~TextRuler() override;

  bool create(CWnd& parent);
  /// The places of the rulers in the parent and of the corner between them; empty while there are
  /// no rulers.
  void follow(const PixelRect& across, const PixelRect& down, const PixelRect& corner);

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnLButtonUp(WPARAM keys, LPARAM place);
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnCaptureChanged();
  void OnContextMenu(WPARAM window, LPARAM place);
  void OnToolTip(ToolTip& tip);

 private:
  class Corner;

  /// The column with the caret, in pixels of the parent along its ruler.
  struct Column {
    double start = 0;
    double pixelsPerUnit = 0;
    std::int32_t width = 0;
    /// Lines begin at its far end.
    bool isReversed = false;
    /// They run along the vertical ruler.
    bool isUpright = false;

    friend bool operator==(const Column&, const Column&) = default;
  };
  enum class Part { none, first, left, bothLeft, right, tab, bullet };
  struct Mark {
    Part part = Part::none;
    /// Of a tab stop.
    int index = 0;
  };

  /// Also where all columns lie.
  std::optional<Column> editedColumn(ShownColumns& all) const;
  void look();
  void tellCovered();
  PixelRect ruler() const { return column_ && column_->isUpright ? down_ : across_; }
  /// On the upright ruler the same lies across the diagonal.
  PixelPoint turned(PixelPoint place) const;
  PixelRect turned(const PixelRect& area) const;
  /// Where the window begins along the ruler, in pixels of the parent.
  int start() const;
  double pixelAt(double position) const;
  double positionAt(int pixel) const;
  std::int32_t markedPosition(Part part) const;
  Mark HitTest(PixelPoint place) const;
  RulerPlace place() const;
  std::int32_t roundedPosition(int pixel) const;
  void move(PixelPoint to);
  void apply(const Each<TXT_Attributes>& each);
  void putTabStop(std::optional<text::TabStop> former, std::optional<text::TabStop> next);
  text::TabStop stopBefore(int index) const;
  void applyIndents(Part moved);
  void AddTabStop(std::int32_t position);
  void paintTab(CDC& dc, text::TabAlignment kind, int x, int bottom) const;
  void paintTriangle(CDC& dc, int x, int base, int top) const;
  void paintMarks(CDC& dc) const;

  WVGView& view_;
  RulerWnd& acrossBelow_;
  RulerWnd& downBelow_;
  PixelRect across_, down_, corner_;
  std::optional<Column> column_;
  /// As the user sees it, also while he drags something.
  text::Indents indents_;
  text::Tabs tabs_;
  /// Only then there is a mark for its place.
  bool hasBullet_ = false;
  std::optional<Mark> pressed_;
  bool isDragged_ = false;
  /// A tab stop is being dragged off the ruler.
  bool isOff_ = false;
  PixelPoint pressedAt_;
  /// What the next one will be.
  text::TabAlignment kind_ = text::TabAlignment::left;
  std::unique_ptr<Corner> kindButton_;
  std::unique_ptr<PulledLines> line_;
  std::unique_ptr<ColumnGutters> gutters_;
  Subscription textChanged_;
};
