// The values of the text that is edited or selected, or of the text that will be written.

#include "framework/Commands.h"
#include "framework/TriedChoices.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/LetterShifts.h"
#include "module/selection/text/PendingText.h"
#include "module/text/TextCommands.h"
#include "module/text/TextValues.h"
#include "module/text/TextWrap.h"
#include "names/commands.h"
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
  addPending(cmd::font, family(pendingLetters()));
  addPending(cmd::fontSize, size(pendingLetters()));
  addPending(cmd::fontStyle, style(pendingLetters()));
  addPending(cmd::webFontSize, webSize(pendingLetters()));
  add(cmd::lineSpacing, lineSpacing());
  NumberField before = spaceBefore();
  before.label.icon = "format-line-spacing-triple";
  frame.registerFields(cmd::paragraphSpacing, {std::move(before), spaceAfter()});
  add(cmd::characterSpacing, characterSpacing());
  add(cmd::wordSpacing, wordSpacing());
  add(cmd::horizontalCharacterShift, followingDraggedLetters(horizontalShift(), &RealPoint::x));
  add(cmd::verticalCharacterShift, followingDraggedLetters(verticalShift(), &RealPoint::y));
  add(cmd::characterRotation, angle());

  for (const UINT list : {cmd::sideOfPath, cmd::positionAlongPath, cmd::letterDirectionOnPath})
    framework::triedChoices().insert(list);
  frame.registerFields(cmd::sideOfPath, {sideOfPath()});
  frame.registerFields(cmd::positionAlongPath, {placement()});
  add(cmd::distanceFromPath, distanceFromPath());
  add(cmd::offsetAlongPath, offsetAlongPath());
  frame.registerFields(cmd::letterDirectionOnPath, {orientation()});

  frame.registerFields(cmd::textWrap, {framework::DropDown{&showTextWrap}});
}
