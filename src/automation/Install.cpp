// What macros can do with the program: the classes of its objects.

#include "module/app/Occasions.h"
#include "module/automation/ChoiceLists.h"
#include "module/automation/Collections.h"
#include "module/automation/Components.h"
#include "module/automation/ImportOptions.h"
#include "module/automation/coVGPatternCanvas.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGSnapPoint.h"
#include "module/automation/coVGWindow.h"
#include "module/automation/curves/CurveElements.h"
#include "module/automation/curves/CurveLists.h"
#include "module/automation/text/TextRecords.h"
#include "module/macros/Automation.h"

namespace automation {

namespace {

// Pairs a class description with a way to make an object of it. Type must be constructible without
// arguments, as makeCom gets none, and each call gives a new object.
template <class Type>
macros::Automation::MadeClass made() {
  // Hands over the address of type() and doesn't call it, so the description can be built when it
  // is first wanted.
  return {&Type::type, []() -> ComPtr<IDispatch> { return makeCom<Type>(); }};
}

}  // namespace

// Fills the one table through which the macro side reaches drawings, windows and nodes. The
// assignment replaces the whole table, so entries set elsewhere before this call are lost.
void install() {
  onOccasion([](const Announcement& told) {
    // A reverted document has new contents, so the objects bound to it have to read it again from
    // the file told. Other occasions pass by, and the answer is true for them too.
    if (told.occasion == Occasion::reverted) BoundDrawing::of(*told.document)->readAgain(told.file);
    return true;
  });
  // Designated initialisers must stand in the order in which the members are declared, so a new
  // entry can't go just anywhere.
  macros::automation() = {
      .application = []() -> ComPtr<IDispatch> { return coVGPeer::instance(); },
      .documentOf = [](WVGDoc& document) -> ComPtr<IDispatch> { return documentObject(document); },
      .windowOf = [](WVGView& view) -> ComPtr<IDispatch> { return windowObject(view); },
      .nodeOf = [](WVGDoc& document, WNodeHandle node) -> ComPtr<IDispatch> {
        return objectOf(BoundDrawing::of(document), node);
      },
      .records = {curveElementType()},
      .classes = {made<StructSaveAsOptions>(),
                  made<StructExportOptions>(),
                  made<StructPaletteOptions>(),
                  made<StructImportOptions>(),
                  made<coVGColor>(),
                  made<coVGShapeRange>(),
                  made<StructFontProperties>(),
                  made<StructAlignProperties>(),
                  made<StructSpaceProperties>(),
                  made<StructHyphenationSettings>(),
                  made<coVGCurve>(),
                  made<coVGNodeRange>(),
                  made<coVGSegmentRange>(),
                  made<coVGPatternCanvas>(),
                  // As the drawing measures in which it is to stand.
                  {&coVGSnapPoint::type,
                   []() -> ComPtr<IDispatch> {
                     // This class can't go through made(), which would build it bare; the
                     // application object makes the point instead, and it starts at 0, 0.
                     return coVGPeer::instance()->createSnapPoint(0, 0);
                   }}},
      .classesOfComponents = &classesOfComponents,
      .choices = &choiceLists,
  };
}

}  // namespace automation
