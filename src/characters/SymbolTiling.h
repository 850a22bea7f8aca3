// A character repeated over the page.
#pragma once

#include "document/operations/Objects.h"

class WVGDoc;

/// How far apart the copies stand.
struct SymbolTileOptions {
  std::int32_t across = 0;
  std::int32_t up = 0;
  /// Every other row is moved by half a step.
  bool isBrick = false;

  /// As the user has left them.
  static SymbolTileOptions ofUser();
};

struct IDrawSymbolCloneData {
  static constexpr IID iid = "{72577C07-DFEF-11D3-B6B6-009027575F64}"_guid;
  Rect area{};
  SymbolTileOptions tiles{};
};

/// Fills an area with copies of the object selected, which stands in its upper left corner.
Result LogSymbolClone(const document::Subject& object, const IDrawSymbolCloneData& data);

void registerSymbolTiling();

/// Lets the user set the options. False when he has cancelled that.
bool runSymbolTileDialog();
