// A colour on its way from a palette onto an object. The object shows at once what letting go would
// give: inside it the colour fills, on its line it colours the outline, and on the arrow of a
// gradient it becomes one of its colours.
#pragma once

#include <optional>

#include "document/Version.h"
#include "fills/Alike.h"
#include "module/frame/TryOut.h"
#include "panels/PaletteBar.h"

class WVGView;

/// What an object gets by a colour; it follows the colour's style, where that has one.
fills::Fill fillOf(const panels::ColourUse& use);
Each<fills::Outline> outlineOf(const panels::ColourUse& use);

/// The panel of colour styles is asked what it would make of the panels::ColourUse that lParam
/// lends, or gives when wParam says that it has been let go there. It tells the user. Without one,
/// the colour has left.
constexpr UINT WM_COLOURFORSTYLES = 0x4037;

class ColourDrop {
 public:
  ~ColourDrop();

  /// False where there is nothing to colour.
  bool moveTo(const panels::ColourUse& use);
  /// Makes a step of what is shown.
  void drop(const panels::ColourUse& use);

 private:
  struct Target {
    WVGDoc* document = nullptr;
    document::NodeId object = document::noNode;
    bool isOutline = false;
    /// The place in its gradient, in percent.
    std::optional<int> stop = {};

    friend bool operator==(const Target&, const Target&) = default;
  };

  void leaveStyles();
  Target targetOf(const panels::ColourUse& use) const;
  static Result colour(const Target& target, const panels::ColourUse& use);

  Target shown_;
  /// The drawing without what is tried out in it.
  document::Version before_;
  std::optional<TryOut> tryOut_;
  /// The panel over which the colour is.
  HWND styles_;
};
