// The panel that makes new shapes of the selected ones: welds, trims, outlines regions, divides.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/technical/FieldPanel.h"
#include "names/dialogs/Shaping.h"

class WPelitrexTrimIntersectWeldDockWnd : public FieldPanel {
 public:
  WPelitrexTrimIntersectWeldDockWnd() : FieldPanel(dialogs::shaping) {}
  enum class Operation { trim, intersect, weld, trimHidden, trimFront, trimBack, boundary, divide };

  /// The one that was used last.
  static Operation GetOperation();
  static void SetOperation(Operation operation);

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;
};

namespace technical {

/// Those that the panel sends.
void addShapingCommands(DocumentCommands& map);

}  // namespace technical
