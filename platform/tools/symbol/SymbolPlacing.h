// Characters of fonts as curves: dragged into the drawing, once or all over the page.
#pragma once

#include <functional>

#include "document/operations/Tiling.h"
#include "fonts/Face.h"
#include "geometry/Path.h"
#include "tools/base/IDrawState.h"

class CZozivorView;

struct SYMBOLINFO {
  std::string family;
  fonts::Style style{};
  char32_t character = 0;
  /// Of the type.
  std::int32_t size = 508'000;
};

struct SymbolTileOptions {
  bool isOn = false;
  bool isProportional = false;
  std::int32_t width = 254'000;
  std::int32_t height = 254'000;
  IDrawSymbolCloneData::Placement placement = IDrawSymbolCloneData::straight;
};

/// With its middle at the origin; empty for a character that leaves no ink.
geometry::Path GetSymbolOutline(const SYMBOLINFO& symbol);

/// Puts the character with its middle at a place, on the drawing plane of the view. Tiles begin in
/// the upper left corner of the page. One step.
Result CreateSymbolCurve(CZozivorView& view, Point place, const SYMBOLINFO& symbol,
                         const SymbolTileOptions& tiles = {});

namespace tools {

/// Lent to symbolState with SM_START while the mouse button is held; the character follows the
/// pointer until that is let go.
struct SymbolPlacing {
  SYMBOLINFO symbol;
  SymbolTileOptions tiles{};
  /// Types it into the text that is being edited there, or answers false.
  std::function<bool(Point place)> type{};
};
constexpr GUID symbolState = stateClass(0xE7);

}  // namespace tools

/// Makes the state known. Once, before any view is made.
void InitializeSymbolPlacing();
