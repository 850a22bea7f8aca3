// Brings the selected objects into line, or spreads them evenly, as the panel says.
#pragma once

#include "document/operations/shapes/Alignment.h"

class WVGDoc;

/// For as long as the program runs.
struct AlignDistributeInfo {
  using Side = IDrawAlignDistributeData::Side;
  using Target = IDrawAlignDistributeData::Target;

  /// In each direction objects are either aligned or distributed.
  struct Direction {
    bool isDistributing = false;
    Side side = Side::none;

    bool aligns() const { return !isDistributing && side != Side::none; }
    bool distributes() const { return isDistributing && side != Side::none; }
  };
  Direction horizontal;
  Direction vertical;
  /// Distributes over the page, and not over the room that the objects take.
  bool overPage = false;
  Target target = Target::object;
  IDrawAlignDistributeData::TextOrigin textOrigin = IDrawAlignDistributeData::TextOrigin::box;

  static AlignDistributeInfo& ofProgram();
};

/// Whether there is anything that could be done with what is selected.
bool CanAlignDistribute(const WVGDoc& document, const AlignDistributeInfo& info);
/// With a point as the target the user is asked for it first.
void ApplyAlignDistribute(WVGDoc& document, AlignDistributeInfo info);
