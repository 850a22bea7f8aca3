// Fills and outlines that print on top of what lies below, instead of leaving it out.

#include "document/Reach.h"
#include "document/operations/Properties.h"
#include "module/docview/DocumentCommands.h"
#include "module/selection/text/EditedText.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

struct Overprinting {
  bool isPossible = false;
  /// Of all that have a fill, or an outline.
  bool isOn = false;

  void add(const auto& style) {
    if (!style || style->isNone()) return;
    isOn = style->overprints && (isOn || !isPossible);
    isPossible = true;
  }
};

struct OfSelection {
  std::uint64_t serial = 0;
  Overprinting fills{};
  Overprinting outlines{};
};

/// Bars ask at every idle turn, so the objects are looked at once for each change.
const OfSelection& ofObjects(const WVGDoc& document) {
  static OfSelection known;
  const std::uint64_t serial = document.GetSelectionInfo().GetSelectionSerial();
  if (known.serial == serial) return known;
  known = {serial};
  const document::Version& version = document.version();
  for (const document::NodeId id :
       objectsMeant(version, document.selection().ids(), document::toChange)) {
    const document::Node& object = *version.find(id);
    known.fills.add(object.fill);
    known.outlines.add(object.outline);
  }
  return known;
}

Overprinting overprinting(const WVGDoc& document, UINT command) {
  if (const auto letters = GetEditedTextOverprint(document)) {
    return {true, command == cmd::overprintFill ? letters->fill : letters->outline};
  }
  return command == cmd::overprintFill ? ofObjects(document).fills : ofObjects(document).outlines;
}

void toggle(WVGDoc& document, UINT command) {
  const bool on = !overprinting(document, command).isOn;
  tools::report(command == cmd::overprintFill ? LogOverprintFill(document, on)
                                              : LogOverprintOutline(document, on));
}

void update(WVGDoc& document, CCmdUI& ui) {
  const Overprinting state = overprinting(document, ui.m_nID);
  ui.Enable(state.isPossible);
  ui.SetCheck(state.isOn);
}

}  // namespace

void addOverprintCommands(DocumentCommands& map) {
  for (const UINT command : {cmd::overprintOutline, cmd::overprintFill}) {
    map.command(command, &toggle).update(command, &update);
  }
}
