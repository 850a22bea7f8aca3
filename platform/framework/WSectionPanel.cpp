#include "framework/WSectionPanel.h"

#include <QScrollArea>
#include <QVBoxLayout>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/SectionPart.h"
#include "windows/native/Window.h"

using framework::Section;
using framework::SectionPart;

/// Longer ones take two lines.
constexpr int widestLabel = 88;

WSectionPanel::WSectionPanel(int templateId) : WDrawDockPPage(templateId) {}

WSectionPanel::~WSectionPanel() = default;

void WSectionPanel::SetSections(const std::vector<Section>& sections) {
  QWidget* const widget = native::widgetOf(this);
  auto* const place = widget ? widget->findChild<QWidget*>("sections") : nullptr;
  if (!place || !place->layout()) return;
  auto* const frame = dynamic_cast<WCmnUI_MDIFrameWnd*>(AfxGetMainWnd());
  if (!frame) return;
  if (!actions_) {
    actions_ = std::make_unique<framework::Actions>(*frame, frame->describeCommand);
    actions_->beforeCommand = [frame] { frame->focusDrawing(); };
  }
  widget->setUpdatesEnabled(false);
  std::vector<std::unique_ptr<SectionPart>> before = std::exchange(parts_, {});
  for (const Section& section : sections) {
    const auto same = std::ranges::find_if(
        before, [&](const auto& part) { return part && part->number() == section.number; });
    parts_.push_back(same != before.end()
                         ? std::move(*same)
                         : std::make_unique<SectionPart>(section, *this, *place, *actions_));
    place->layout()->removeWidget(&parts_.back()->frame());
    place->layout()->addWidget(&parts_.back()->frame());
    parts_.back()->frame().show();
    parts_.back()->refresh();
  }
  // The fields of all sections stand in one column.
  int widest = 0;
  for (const auto& part : parts_) {
    for (const QLabel* label : part->labels()) {
      const int width = label->fontMetrics().horizontalAdvance(label->text()) + 2;
      widest = std::max(widest, std::min(width, widestLabel));
    }
  }
  for (const auto& part : parts_) {
    for (QLabel* label : part->labels()) label->setFixedWidth(widest);
  }
  before.clear();
  // At once: nobody sees them on their way.
  for (QWidget* each : {place, widget}) {
    if (each->layout()) each->layout()->activate();
  }
  widget->setUpdatesEnabled(true);
}

std::vector<int> WSectionPanel::sections() const {
  std::vector<int> numbers;
  for (const auto& part : parts_) numbers.push_back(part->number());
  return numbers;
}

SectionPart* WSectionPanel::find(int section) const {
  const auto found =
      std::ranges::find(parts_, section, [](const auto& part) { return part->number(); });
  return found == parts_.end() ? nullptr : found->get();
}

WDrawDockPPage* WSectionPanel::page(int section) const {
  const SectionPart* const found = find(section);
  return found ? found->page() : nullptr;
}

bool WSectionPanel::ShowSection(int section) {
  const SectionPart* const found = find(section);
  if (!found) return false;
  QWidget& frame = found->frame();
  for (QWidget* each = frame.parentWidget(); each; each = each->parentWidget()) {
    if (auto* area = qobject_cast<QScrollArea*>(each)) area->ensureWidgetVisible(&frame, 0, 0);
  }
  return true;
}

LRESULT WSectionPanel::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  const LRESULT answer = WDrawDockPPage::WindowProc(message, wParam, lParam);
  switch (message) {
    case WM_IDLEUPDATECMDUI:
      for (const auto& part : parts_) part->refresh();
      [[fallthrough]];
    case WM_DOCKEREVENT:
    case WM_DOCKERSETTINGS:
    case WM_DOCKERRELOAD:
      for (const auto& part : parts_) {
        if (WDrawDockPPage* page = part->page()) page->SendMessage(message, wParam, lParam);
      }
  }
  return answer;
}
