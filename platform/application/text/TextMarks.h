// What a view shows of texts beside their letters: frames, a sign at those that are too full, the
// way of selected texts from frame to frame, and marks for characters that are not printed.
#pragma once

#include <optional>
#include <set>

#include "application/transient/TransientObject.h"
#include "base/Event.h"
#include "document/Version.h"
#include "document/WNodeHandle.h"

class CZozivorView;
class WZoomManager;

class TextMarks : public Tarmis::CBaseTransientObject {
 public:
  explicit TextMarks(CZozivorView& view);
  ~TextMarks() override;

  /// In all views, after a preference has changed.
  static void showAnew();

  void Draw(Tarmis::IDrawingSurface& surface) override;
  bool IsDirty() const override;

 private:
  /// Takes in what has changed since the last look. Whether that changes any mark.
  bool follow() const;
  void update();
  /// Those of the active page. `selected` has the texts that are, in whichever of their frames.
  void drawPage(Tarmis::IDrawingSurface& surface, const document::Version& version,
                const std::set<const text::Layout*>& selected) const;
  void drawUnseen(Tarmis::IDrawingSurface& surface, const document::Version& version) const;

  CZozivorView& view_;
  /// Of all pages, so that a drawing without any costs nothing however large it is.
  mutable std::set<document::NodeId> frames_;
  /// The drawing at the last look; none while it is still the same.
  mutable std::optional<document::Version> before_;
  Subscription changed_;
  Subscription selectionChanged_;
  Subscription shownAnew_;
};

/// A plus in a box: there is more text than the frames have room for.
void drawOverflow(Tarmis::IDrawingSurface& surface, Point at);
/// The frame whose plus is seen there, unless the tool in use shows it among its handles.
WNodeHandle overflowAt(const CZozivorView& view, PixelPoint place);

/// A place on a text's box, or beside it. Across and up run from -1 at one edge of the box to 1 at
/// the other; what lies at an edge stands some pixels outside it.
RealPoint placeAtText(const document::Node& text, const WZoomManager& zoom, RealPoint side,
                      RealPoint pixelsFarther = {});
/// Its frame or, without one and when it is bent, what its letters cover, in its own coordinates.
Rect boxOfText(const document::Node& text);
/// The side through which the text flows on; it comes in through the opposite one.
RealPoint outletOf(const document::Node& text);
