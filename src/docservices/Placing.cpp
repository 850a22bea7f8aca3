/*
 * Inserts the objects of another drawing into the open one and selects them, and reads files into
 * drawings that can be inserted so. Insertion and the shift to the wanted place happen inside a
 * single edit, so they count as one step. Selecting and logging follow once that edit has
 * succeeded.
 */
#include "module/docservices/Placing.h"

#include <cerrno>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Insertion.h"
#include "document/PageTree.h"
#include "document/operations/Objects.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/dialogs/Busy.h"
#include "module/docservices/Losses.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

// With no active view the answer is a default Point.
Point middleOfView() {
  const WVGView* view = GetActiveVGView();
  return view ? rounded(view->zoom().GetCurrentZoomRect().centre()) : Point();
}

namespace {

using Placed = std::vector<document::NodeId>;

Result place(WVGDoc& document, const document::Version& other,
             const std::function<void(document::Draft&, const Placed&)>& move) {
  // Checked before the edit begins, so a refusing layer leaves drawing and selection as they were.
  if (Result open = checkActiveLayer(document.version()); !open) return open;
  Placed placed;
  Result result = document.edit([&](document::Draft& draft) {
    placed = document::insertObjects(draft, other);
    if (placed.empty()) return Result::failure(loadString("import.nothing"));
    move(draft, placed);
    return Result();
  });
  if (!result) return result;
  document.TreeMgr()->ClearSel();
  for (const document::NodeId id : placed) document.TreeMgr()->SelectNode(document.handle(id));
  return LogPaste(document);
}

}  // namespace

Result placeObjects(WVGDoc& document, const document::Version& other, std::optional<Point> at) {
  return place(document, other, [&](document::Draft& draft, const Placed& placed) {
    if (!at) return;
    Rect box;
    for (const document::NodeId id : placed) box.include(draft.version().box(*draft.find(id)));
    // One shift serves all objects, which keeps their distances: with the common box centred on
    // (30, 20) and the place (100, 50), each moves by (70, 30).
    const RealPoint way = RealPoint(*at) - box.centre();
    for (const document::NodeId id : placed) draft.shift(id, toUnit(way.x), toUnit(way.y));
  });
}

Outcome<filters::Drawing> readStoppable(const std::string& path) {
  return answerStoppable<Outcome<filters::Drawing>>(
      filled(loadString("busy.reading"), {std::filesystem::path(path).filename().string()}),
      [&path](Progress& progress) { return filters::readDrawing(path, progress); });
}
