// Small steps, mirror images, and what objects hold.

#include "document/operations/Containers.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/text/EditedText.h"
#include "tools/base/Creation.h"

namespace {

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

// Nudging: four directions in plain, far and small steps.

constexpr UINT nudges[] = {34732, 34737, 34741};

void nudge(WVGDoc& document, UINT command) {
  const WPrefsDoc& preferences = *document.GetDocPrefs();
  std::int32_t distance = preferences.GetNudgeOffset();
  UINT first = nudges[0];
  if (command >= nudges[2]) {
    first = nudges[2];
    distance /= preferences.GetMicroNudgeDivisor();
  } else if (command >= nudges[1]) {
    first = nudges[1];
    distance *= preferences.GetSuperNudgeMultiple();
  }
  const Point ways[] = {{-distance, 0}, {distance, 0}, {0, distance}, {0, -distance}};
  tools::report(LogDistortMove(document, ways[command - first]));
}

void mirror(WVGDoc& document, UINT command) {
  const bool isAcross = command == 35951;
  tools::report(LogDistortStretch(document, isAcross ? -1 : 1, isAcross ? 1 : -1));
}

// Outlines and fills.

/// Whether all objects print on top of others.
bool overprints(const WVGDoc& document, UINT command) {
  if (const auto letters = GetEditedTextOverprint(document)) {
    return command == 33740 ? letters->fill : letters->outline;
  }
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  const fills::FillPtr* fill = facts.fill.common();
  const fills::OutlinePtr* outline = facts.outline.common();
  return command == 33740 ? fill && (*fill)->overprints : outline && (*outline)->overprints;
}

void toggleOverprint(WVGDoc& document, UINT command) {
  const bool on = !overprints(document, command);
  tools::report(command == 33740 ? LogOverprintFill(document, on)
                                 : LogOverprintOutline(document, on));
}

void updateOverprint(WVGDoc& document, CCmdUI& ui) {
  updateWithSelection(document, ui);
  ui.SetCheck(overprints(document, ui.m_nID));
}

// Containers.

const document::Node* selectedContainer(const WVGDoc& document) {
  const document::Node* node = document.GetSelectionInfo().single();
  return node && document::contentsOf(document.version(), *node) ? node : nullptr;
}

void editContents(WVGDoc& document) {
  tools::report(LogInsetraStartEdit(document, document.handle(*selectedContainer(document))));
}

void takeOutContents(WVGDoc& document) {
  tools::report(LogInsetraExtract(document, document.handle(*selectedContainer(document))));
}

void finishEditing(WVGDoc& document) {
  tools::report(LogInsetraStopEdit(document));
}

void updateWithContainer(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(selectedContainer(document) != nullptr);
}

void updateFinishEditing(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(CTN_GetEditStackLevel(document) >= 0);
}

}  // namespace

void addTransformCommands(DocumentCommands& map) {
  for (const UINT first : nudges) {
    for (UINT command = first; command < first + 4; ++command) {
      map.command(command, &nudge).update(command, &updateWithSelection);
    }
  }
  for (const UINT command : {35951u, 35952u}) {
    map.command(command, &mirror).update(command, &updateWithSelection);
  }
  for (const UINT command : {33739u, 33740u}) {
    map.command(command, &toggleOverprint).update(command, &updateOverprint);
  }
  map.command(33605, &editContents)
      .update(33605, &updateWithContainer)
      .command(33604, &takeOutContents)
      .update(33604, &updateWithContainer)
      .command(33606, &finishEditing)
      .update(33606, &updateFinishEditing);
}
