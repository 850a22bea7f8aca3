// Commands that set what tools draw, and how dimensions and callouts are written.

#include "document/Reach.h"
#include "document/Step.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/DimensionDialog.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/dimension/Dimension.h"

namespace {

using document::DimensionRecipe;

void setDimension(WVGDoc& document) {
  const auto shown = shownMeasures<DimensionRecipe>();
  if (!shown) return;
  const document::Node* only = tools::onlySelected(document);
  const bool isSelected =
      only && tools::dimensionOf(*only) && isFree(document.version(), *only, document::toChange);
  const auto words =
      isSelected ? std::optional(tools::wordsOf(document.version(), *only)) : std::nullopt;
  const bool areSeveral = document.selection().size() > 1;
  DimensionDialog dialog(
      *shown, words, areSeveral ? allShownMeasures<DimensionRecipe>() : DimensionDialog::Recipes());
  if (dialog.DoModal() != IDOK) return;
  if (dialog.words == words) {
    return changeShownMeasures<DimensionRecipe>([&](DimensionRecipe& one) { dialog.applyTo(one); });
  }
  tools::report(document::changeEach(document, document::Operation::editDimensionText,
                                     [&](document::Draft& draft, document::NodeId id) {
                                       tools::changeDimension(draft, id, dialog.recipe,
                                                              dialog.words);
                                     }));
}

/// Lengths, angles and callouts have other settings.
bool areAlike() {
  using enum DimensionRecipe::Kind;
  return inCommon<DimensionRecipe>([](const DimensionRecipe& each) {
           return each.kind == angular || each.kind == leader ? each.kind : slanted;
         })
      .has_value();
}

void updateSetDimension(WVGDoc& document, CCmdUI& ui) {
  const auto shown = shownMeasures<DimensionRecipe>();
  ui.Enable(shown && (document.selection().size() <= 1 || areAlike()) &&
            (ui.m_nID == cmd::dimensionSettings || shown->kind == DimensionRecipe::Kind::angular));
}

/// Whether the field stands for anything: a whole ellipse has no ends, for example. While it does
/// not, it is empty.
template <class Measures>
void updateField(DocumentCommands& map, UINT command, bool (*isOfUse)(const Measures&)) {
  map.update(command, [isOfUse](WVGDoc&, CCmdUI& ui) {
    const auto shown = shownMeasures<Measures>();
    ui.Enable(shown && isOfUse(*shown));
  });
}

}  // namespace

void addToolSettingCommands(DocumentCommands& map) {
  updateField<document::EllipseRecipe>(
      map, cmd::startAndEndAngle, [](const auto& ellipse) { return ellipse.start != ellipse.end; });
  updateField<document::PolygonRecipe>(map, cmd::sharpness,
                                       [](const auto& polygon) { return polygon.step > 1; });
  updateField<DimensionRecipe>(map, cmd::dimensionUnits, [](const auto& dimension) {
    return dimension.kind != DimensionRecipe::Kind::angular;
  });
  for (const UINT command : {cmd::angularDimensionSettings, cmd::dimensionSettings}) {
    map.command(command, &setDimension).update(command, &updateSetDimension);
  }
}
