// The frame around what is selected. A guideline has none, only arrows by which it is turned; a
// frame of text also shows where its text comes from and where it goes.
#pragma once

#include <array>
#include <optional>

#include "base/Event.h"
#include "document/Version.h"
#include "tools/base/HandleBox.h"

namespace tools {

/// Follows the selection of the view's document for as long as it lives. It is measured when it is
/// needed: ask it through current().
class SelectionBox : public HandleBox {
 public:
  /// Beside a tool that draws, the middle of an object stays free for that tool.
  /// Whoever only measures it shows none.
  enum class Use { picking, drawing, measuring };

  explicit SelectionBox(CZozivorView& view, Use use = Use::picking);
  ~SelectionBox() override;

  SelectionBox& current();

  /// Of all views: the drawing keeps it.
  void setMode(Mode mode);

  Handle handleAt(PixelPoint place, int reach = 5) const override;
  /// Whether the tab lies there through which the text of the selected frame flows on.
  bool isOutletAt(PixelPoint place) const;
  bool holdsGuideline() const { return isGuideline_; }
  /// By one of its arrows: until the preview ends it turns about its other end, unless the user has
  /// given it a centre.
  void holdGuideline(PixelPoint arrow);
  /// By how many degrees the guideline turns when its point `held` is pulled: it then leads through
  /// `to`, or at the nearest whole step of angles.
  double guidelineTurn(RealPoint held, RealPoint to, bool isInSteps) const;

  /// Of the selected objects. Empty when there are too many to be shown in time.
  geometry::Path outlines() const;

  /// Shows the selected objects as they would be after a transformation.
  void preview(const Matrix& change);
  void endPreview();

  bool IsDirty() const override;
  void Draw(Tarmis::IDrawingSurface& surface) override;

 protected:
  /// Also a corner of one of several objects, or of one that is turned.
  RealPoint nearestHold(RealPoint to) const override;

 private:
  void outdate();
  void followMode();
  bool hasHandles() const;
  void measure();
  void measureGuideline(const document::Node& guideline);
  /// Where the selected guideline enters and leaves the view.
  std::optional<std::array<RealPoint, 2>> guidelineEnds() const;
  /// Null unless a single frame of paragraph text is selected.
  const document::Node* textFrame() const;
  RealPoint tabOf(const document::Node& frame, bool isOutlet) const;

  void drawGuideline(Tarmis::IDrawingSurface& surface) const;
  void drawMarks(Tarmis::IDrawingSurface& surface) const;
  void drawTabs(Tarmis::IDrawingSurface& surface, const document::Node& frame) const;

  Use use_;
  bool isOutdated_ = true;
  bool isGuideline_ = false;
  /// The view's plane when it was measured.
  Matrix measuredOn_;
  std::optional<Matrix> change_;
  geometry::Path held_;
  Subscription handlesChanged_;
  Subscription documentChanged_;
};

/// What a press of the right button means: on the selection or its middle mark the object that
/// leads it, elsewhere the outermost one that lies there. Null beside all.
const document::Node* FindObjectUnderRightPress(CZozivorView& view, PixelPoint at);

}  // namespace tools
