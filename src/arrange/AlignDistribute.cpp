#include "module/arrange/AlignDistribute.h"

#include "application/Status.h"
#include "document/OneStep.h"
#include "document/snapping/SnapPreferences.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/technical/PagePick.h"

namespace {

using Info = AlignDistributeInfo;

/// That the objects stand in line already is not worth a window.
void mention(const Result& result) {
  if (!result) StatusSetMessageText(result.reason());
}

IDrawAlignDistributeData dataOf(const WVGDoc& document, const Info& info, Point point) {
  IDrawAlignDistributeData data;
  data.overPage = info.overPage;
  data.target = info.target;
  data.textOrigin = info.textOrigin;
  data.point = point;
  if (info.target == Info::Target::grid) {
    const document::DocumentGrid grid = document::gridOf(document.version());
    data.point = rounded(grid.origin);
    data.gridStep = rounded(grid.step);
    data.plane = matrixOfPlaneInUse(document);
  }
  return data;
}

Result align(WVGDoc& document, const Info& info, IDrawAlignDistributeData data) {
  data.isHorizontal = info.horizontal.aligns();
  data.isVertical = info.vertical.aligns();
  data.horizontal = info.horizontal.side;
  data.vertical = info.vertical.side;
  return LogAlign(document, data);
}

Result distribute(WVGDoc& document, const Info& info, IDrawAlignDistributeData data) {
  data.horizontal = info.horizontal.isDistributing ? info.horizontal.side : Info::Side::none;
  data.vertical = info.vertical.isDistributing ? info.vertical.side : Info::Side::none;
  return LogDistribute(document, data);
}

/// Both are one step. One of them may find everything in its place already.
void carryOut(WVGDoc& document, const Info& info, Point point) {
  const IDrawAlignDistributeData data = dataOf(document, info, point);
  const bool aligns = info.horizontal.aligns() || info.vertical.aligns();
  const bool distributes = info.horizontal.distributes() || info.vertical.distributes();
  if (!aligns || !distributes) {
    return mention(aligns ? align(document, info, data) : distribute(document, info, data));
  }
  mention(document::allOrNothing(document, [&] {
    const Result aligned = align(document, info, data);
    const Result distributed = distribute(document, info, data);
    return aligned ? aligned : distributed;
  }));
}

}  // namespace

Info& Info::ofProgram() {
  static Info info;
  return info;
}

bool CanAlignDistribute(const WVGDoc& document, const Info& info) {
  const WSelectionInfo& selection = document.GetSelectionInfo();
  const std::size_t count = selection.GetNumSelected();
  if (count == 0 || selection.IsSnapConnectLinkSelected()) return false;
  const bool aligns = info.horizontal.aligns() || info.vertical.aligns();
  if (count == 1) return aligns && info.target != Info::Target::object;
  return aligns || info.horizontal.distributes() || info.vertical.distributes();
}

void ApplyAlignDistribute(WVGDoc& document, Info info) {
  if (!CanAlignDistribute(document, info)) return;
  if (document.GetSelectionInfo().GetNumSelected() == 1) {
    for (Info::Direction* each : {&info.horizontal, &info.vertical}) {
      if (each->isDistributing) *each = {};
    }
  }
  const bool aligns = info.horizontal.aligns() || info.vertical.aligns();
  if (!aligns || info.target != Info::Target::point) return carryOut(document, info, {});
  technical::startPagePick(
      {.what = technical::PagePick::What::place, .done = [info](RealPoint place, RealPoint) {
         WVGDoc* const picked = GetActiveVGDocIfIdle();
         if (picked) carryOut(*picked, info, rounded(place));
       }});
}
