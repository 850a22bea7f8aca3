// The values of the text that is edited or selected, or of the text that will be written.

#include "framework/Commands.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/LetterShifts.h"
#include "module/text/PendingText.h"
#include "module/text/TextCommands.h"
#include "module/text/TextValues.h"
#include "module/text/TextWrapMenu.h"
#include "tools/base/Creation.h"

void registerTextFields(WCmnUI_FrameWrkMgr& frame) {
  using namespace text_values;
  // Numbers are told apart by the icons of their commands.
  const auto add = [&](UINT command, NumberField field) {
    const framework::Command* const row = framework::Commands::all().find(command);
    if (row) field.label.icon = row->icon;
    frame.registerFields(command, {std::move(field)});
  };
  const auto addPending = [&](UINT command, ChoiceField field) {
    field.settle = [](bool isTaken) {
      WVGDoc* const document = GetActiveVGDoc();
      isTaken&& document ? tools::report(PendingText::apply(*document)) : PendingText::drop();
    };
    frame.registerFields(command, {std::move(field)});
  };
  addPending(33680, family(pendingLetters()));
  addPending(33682, size(pendingLetters()));
  addPending(33684, style(pendingLetters()));
  addPending(33717, webSize(pendingLetters()));
  add(35634, lineSpacing());
  add(35636, spaceBefore());
  add(35638, characterSpacing());
  add(35640, wordSpacing());
  add(35642, followingDraggedLetters(horizontalShift(), &RealPoint::x));
  add(35644, followingDraggedLetters(verticalShift(), &RealPoint::y));
  add(35646, angle());

  frame.registerFields(35709, {sideOfPath()});
  frame.registerFields(35711, {placement()});
  add(35713, distanceFromPath());
  add(35715, offsetAlongPath());
  frame.registerFields(35717, {orientation()});

  frame.registerFields(34236, {framework::DropDown{&showTextWrapMenu}});
}
