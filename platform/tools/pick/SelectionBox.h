// The frame with its handles around what is selected.
#pragma once

#include "application/transient/TransientObject.h"
#include "base/Event.h"

class CZozivorView;

namespace tools {

/// Follows the selection of the view's document for as long as it lives.
class SelectionBox : public Tarmis::CBaseTransientObject {
 public:
  explicit SelectionBox(CZozivorView& view);
  ~SelectionBox() override;

  /// Shows the selected objects at another place, as they would lie after a move.
  void showMoved(Point move);

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  void refresh();

  CZozivorView& view_;
  Rect box_;
  Point move_;
  Subscription selectionChanged_;
  Subscription documentChanged_;
};

}  // namespace tools
