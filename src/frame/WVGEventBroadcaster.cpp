#include "module/frame/WVGEventBroadcaster.h"

#include "document/DocumentData.h"
#include "document/TransactionTable.h"
#include "document/operations/Transforms.h"
#include "module/app/News.h"
#include "panels/Palettes.h"
#include "styles/WStyleList.h"

namespace {

bool isAboutFills(const document::StepNews& step) {
  // Fills are stretched and turned with their objects.
  return std::ranges::any_of(step.transactions, [](const auto& each) {
    return each->operation() == document::Operation::fill || each->template data<IDrawMatrixData>();
  });
}

}  // namespace

WVGEventBroadcaster::WVGEventBroadcaster() {
  const auto hear = [this](auto& event, const char* name) {
    heard_.push_back(event.listen([this, name](auto&&...) { BroadcastEvent(name); }));
  };
  News& all = news();
  hear(all.documentOpened, "NewDocument");
  hear(all.documentClosed, "CloseDocument");
  hear(all.selectionChanged, "SelectionChange");
  hear(all.toolChanged, "BaseStateChange");
  hear(all.nodeSelectionChanged, "NodeSelectionChanged");
  hear(all.unitsChanged, "DocUnitChange");
  hear(all.activeDocumentChanged, "DocUnitChange");
  hear(all.editedTextChanged, "TextAttributeChange");
  hear(panels::palettesChanged(), "ColourPaletteChange");
  heard_.push_back(all.stepDone.listen(
      [this](WVGDoc&, const document::StepNews& step) { BroadcastChangesOf(step); }));
}

void WVGEventBroadcaster::BroadcastChangesOf(const document::StepNews& step) {
  if (isAboutFills(step)) BroadcastEvent("FillAttributeChange");
  const WStyleList& before = *step.before.data().styles;
  const WStyleList& after = *step.after.data().styles;
  if (&before == &after) return;
  bool fill = false, outline = false, text = false;
  for (const auto kind :
       {styles::Kind::graphic, styles::Kind::artisticText, styles::Kind::paragraphText}) {
    const WStyle& old = *before.defaultOf(kind);
    const WStyle& now = *after.defaultOf(kind);
    fill |= old.fill() != now.fill();
    outline |= old.outline() != now.outline();
    text |= kind != styles::Kind::graphic && !(old == now);
  }
  if (fill) BroadcastEvent("FillStyleChange");
  if (outline) BroadcastEvent("OutlineStyleChange");
  if (text) BroadcastEvent("TextStyleChange");
}

void WVGEventBroadcaster::BroadcastEvent(const std::string& event) {
  const auto found = suspended_.find(event);
  if (found == suspended_.end()) return UpdateListeners(event);
  found->second.isPending = true;
}

void WVGEventBroadcaster::ResumeEvent(const std::string& event, bool fire) {
  const auto found = suspended_.find(event);
  if (found == suspended_.end() || --found->second.count > 0) return;
  const bool isPending = found->second.isPending;
  suspended_.erase(found);
  if (isPending && fire) UpdateListeners(event);
}

WVGEventBroadcaster& GetEventBroadcaster() {
  static WVGEventBroadcaster broadcaster;
  return broadcaster;
}
