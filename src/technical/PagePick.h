// Asks the user to show a way, a place or a size in the drawing, for a field of a panel.
#pragma once

#include <functional>

#include "document/MeasuringGround.h"

class CZozivorView;

namespace technical {

struct PagePick {
  enum class What { way, axis, place, scale };
  What what = What::way;
  /// The panel's button that shows whether the pick is running.
  int control = 0;
  /// The panel that asks, if one does.
  const void* panel = nullptr;
  /// Of a size: both directions change alike.
  bool isProportional = false;
  /// Of a size: where the selection is scaled.
  document::MeasuringGround ground{};
  /// What was shown: from one place to another, which are one for a place. Of a size the second
  /// holds the factors.
  std::function<void(RealPoint, RealPoint)> done;
};

/// Ends the one that is running.
void startPagePick(PagePick pick);
/// Answers the control of the pick that was running; 0 for none.
int endPagePick();
int runningPagePick();
/// Ends the one that is running, if this panel has started it.
void endPagePickOf(const void* panel);

/// Once, before any view is made.
void initializePagePick();

}  // namespace technical
