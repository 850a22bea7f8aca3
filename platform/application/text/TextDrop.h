// Words that are dragged over a text of a view: a caret shows where they would go.
#pragma once

#include <functional>
#include <optional>

#include "application/transient/TransientObject.h"
#include "document/TEXT.h"

class CZozivorView;

class TextDrop : public Tarmis::CBaseTransientObject {
 public:
  explicit TextDrop(CZozivorView& view);
  ~TextDrop() override;

  /// False beside texts that can be edited. Those of the facing page are found too.
  bool pointAt(Point place);
  /// The text that is pointed at; null for none.
  TEXT* text() const;
  int position() const { return caret_.position; }

  /// Lets `insert` put the words in at the caret, and makes a step of it. In the text that is being
  /// edited they are selected afterwards.
  bool drop(const std::function<bool(TEXT&)>& insert);

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  CZozivorView& view_;
  WNodeHandle frame_;
  text::Caret caret_;
  /// Of the page on which the text lies, while that is shown beside the active one.
  Point aside_;
};

/// The text at a place of the view that can be edited; none beside texts.
WNodeHandle textAt(const CZozivorView& view, Point place);
/// Whether who points into the frame of a text means its words. Those of a lane or a cabinet are
/// its title, and leave the rest of it to what else is drawn there.
bool areWordsMeant(const CZozivorView& view, WNodeHandle text, Point place);
/// Also on the page that faces the active one: the place is one of that page then.
WNodeHandle textOnPapersAt(const CZozivorView& view, Point& place);
