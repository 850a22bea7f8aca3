// The frame around what is selected.
#pragma once

#include "base/Event.h"
#include "tools/base/HandleBox.h"

namespace tools {

/// Follows the selection of the view's document for as long as it lives.
class SelectionBox : public HandleBox {
 public:
  explicit SelectionBox(CZozivorView& view);
  ~SelectionBox() override;

  /// Shows the selected objects as they would be after a transformation.
  void preview(const Matrix& change);
  void endPreview() { preview({}); }

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  void refresh();
  void drawObjects(Tarmis::IDrawingSurface& surface) const;

  Matrix change_;
  Subscription selectionChanged_;
  Subscription documentChanged_;
};

}  // namespace tools
