#include "module/arrange/PlacePanel.h"

#include "module/docview/CommandSteps.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionQuestions.h"
#include "module/technical/MeasureFields.h"
#include "names/dialogs/PositionPanel.h"
#include "tools/base/Creation.h"

// Both panels have the same numbers for these.
namespace panel = dialogs::PositionPanel;

namespace {

bool canPlace(const WVGDoc& document) {
  return selection::canTransformByValue(document) && !document.GetSelectionInfo().HasGuideline();
}

/// A group would get a further member.
bool canCopy(const WVGDoc& document) {
  return !selection::isInGroup(document.version(), *document.GetSelectionInfo().first());
}

}  // namespace

void PlacePanel::bindAnchors(int& anchor, std::function<void()> whenChosen) {
  for (int place = 1; place <= 9; ++place) {
    fields_.bind(panel::topLeft + place - 1,
                 panels::SwitchField{[&anchor, place] { return anchor == place; },
                                     [&anchor, place, whenChosen](bool) {
                                       anchor = place;
                                       if (whenChosen) whenChosen();
                                     }});
  }
}

void PlacePanel::bindLength(int control, double RealPoint::*part, std::function<void()> whenTyped) {
  const auto present = [this, part] { return shown().*part; };
  const auto take = [=, this](double value) {
    RealPoint typed = shown();
    typed.*part = value;
    typed_ = typed;
    if (whenTyped) whenTyped();
  };
  fields_.bind(control, part == &RealPoint::y ? technical::heightField(present, take)
                                              : technical::lengthField(present, take));
}

RealPoint PlacePanel::shown() const {
  const WVGDoc* const document = GetActiveVGDoc();
  return typed_ || !document ? typed_.value_or(RealPoint()) : present(*document);
}

void PlacePanel::Refresh() {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  const std::uint64_t now = document ? document->GetSelectionInfo().GetSelectionSerial() : 0;
  if (std::exchange(selection_, now) != now) typed_.reset();
  const bool canApply = document && canPlace(*document);
  for (const int each : {panel::apply, panel::option}) enableItem(each, canApply);
  enableItem(panel::duplicate, canApply && canCopy(*document));
  for (int each = panel::topLeft; each <= panel::bottomRight; ++each) enableItem(each, canApply);
  FieldPanel::Refresh();
}

void PlacePanel::onButton(UINT control) {
  if (control == panel::apply || control == panel::duplicate) applyTo(control == panel::duplicate);
}

void PlacePanel::applyTo(bool copy) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || !canPlace(*document)) return;
  tools::report(placeWithinReach(*document, [&] { return carryOut(*document, shown(), copy); }));
  returnToDrawing();
}
