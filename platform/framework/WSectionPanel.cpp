/*
 * Builds a column of sections and keeps the user's place in it while sections come, go or change
 * their height. SetSections notes what is in sight, reuses or makes the parts, aligns their
 * labels, settles the layout and scrolls back. The members inSight_ and movedTo_ carry that place
 * from one call to the next, and idle messages correct it again until the user scrolls. Messages
 * go to the panel first, then to the pages of its sections.
 */
#include "framework/WSectionPanel.h"

#include <QApplication>
#include <QScrollArea>
#include <QScrollBar>
#include <QVBoxLayout>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/SectionPart.h"
#include "windows/native/Window.h"

using framework::Section;
using framework::SectionPart;

/// Longer ones take two lines.
constexpr int widestLabel = 88;

namespace {

/// The nearest one: the panel may keep other things in sight beside it.
QScrollArea* areaAround(const CWnd& panel) {
  QWidget* const widget = native::widgetOf(&panel);
  QWidget* const place = widget ? widget->findChild<QWidget*>("sections") : nullptr;
  for (QWidget* each = place; each; each = each->parentWidget()) {
    if (auto* const area = qobject_cast<QScrollArea*>(each)) return area;
  }
  return nullptr;
}

}  // namespace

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
  // Has to come before the parts are exchanged, as it measures the old ones where they stand.
  noteSight();
  widget->setUpdatesEnabled(false);
  std::vector<std::unique_ptr<SectionPart>> before = std::exchange(parts_, {});
  for (const Section& section : sections) {
    // A part is known by its number alone and keeps its rows and page, whatever the new Section
    // says. Moving it out leaves null in the old list, hence the test of part; a second section of
    // the same number gets a part of its own.
    const auto same = std::ranges::find_if(
        before, [&](const auto& part) { return part && part->number() == section.number; });
    parts_.push_back(same != before.end()
                         ? std::move(*same)
                         : std::make_unique<SectionPart>(section, *this, *place, *actions_));
    // Taking a kept frame out and adding it at the end gives the layout the order of the new list.
    place->layout()->removeWidget(&parts_.back()->frame());
    place->layout()->addWidget(&parts_.back()->frame());
    parts_.back()->frame().show();
    parts_.back()->refresh();
  }
  // The fields of all sections stand in one column.
  int widest = 0;
  for (const auto& part : parts_) {
    for (const QLabel* label : part->labels()) {
      // Texts of 40 and 70 pixels give 42 and 72, so all labels become 72 wide. With a third of
      // 120 the limit applies, and all become 88.
      const int width = label->fontMetrics().horizontalAdvance(label->text()) + 2;
      widest = std::max(widest, std::min(width, widestLabel));
    }
  }
  for (const auto& part : parts_) {
    for (QLabel* label : part->labels()) label->setFixedWidth(widest);
  }
  // Sections that are no longer listed go before the layouts are worked out.
  before.clear();
  // At once: nobody sees them on their way.
  for (QWidget* each : {place, widget}) {
    if (each->layout()) each->layout()->activate();
  }
  keepSight();
  widget->setUpdatesEnabled(true);
}

void WSectionPanel::noteSight() {
  const QScrollArea* const area = areaAround(*this);
  // A bar that still stands at movedTo_ was not moved by the user. The older notes are then kept,
  // so that several changes in a row do not add up to a drift.
  if (!area || area->verticalScrollBar()->value() == movedTo_) return;
  inSight_.clear();
  for (const auto& part : parts_) {
    const int top = part->frame().mapTo(area->viewport(), QPoint()).y();
    // Partly visible is enough. In a view 400 high, a section at -50 with a height of 200 ends at
    // 150 and counts, while one that begins at 400 does not.
    const bool isInSight = top < area->viewport()->height() && top + part->frame().height() > 0;
    if (isInSight) inSight_.emplace_back(part->number(), top);
  }
  // One that begins further up may be longer for other objects.
  std::ranges::stable_partition(inSight_, [](const auto& place) { return place.second >= 0; });
}

void WSectionPanel::keepSight() {
  QScrollArea* const area = areaAround(*this);
  if (!area) return;
  // It learns now how long the panel has become.
  QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
  QScrollBar& bar = *area->verticalScrollBar();
  for (const auto& [section, top] : inSight_) {
    const SectionPart* const part = find(section);
    if (!part) continue;
    // Scrolls by as much as the section has shifted: noted at 30 and now at 90, it needs 60 more.
    // The first noted section that still exists decides.
    bar.setValue(bar.value() + part->frame().mapTo(area->viewport(), QPoint()).y() - top);
    break;
  }
  // Read back from the bar, which limits values to its range; the wanted value might never match
  // in later comparisons.
  movedTo_ = bar.value();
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

std::function<void()> WSectionPanel::letWait(const WDrawDockPPage& page,
                                             std::function<void()> apply) {
  // WaitingChanges wraps only fields, so the change is dressed up as a text field whose text
  // nobody reads.
  framework::TextField field{
      .change = [window = page.GetSafeHwnd(), apply = std::move(apply)](const std::string&) {
        // The change may run long after the call. It holds the window's handle instead of the page
        // and does nothing when no window has that handle any more.
        if (CWnd::FromHandle(window)) apply();
      }};
  for (CWnd* each = page.GetParent(); each; each = each->GetParent()) {
    if (auto* const panel = dynamic_cast<WSectionPanel*>(each))
      field = std::get<framework::TextField>(panel->waiting().letWait(field));
  }
  return [change = field.change] { change(""); };
}

bool WSectionPanel::ShowSection(int section) {
  const SectionPart* const found = find(section);
  if (!found) return false;
  QWidget& frame = found->frame();
  for (QWidget* each = frame.parentWidget(); each; each = each->parentWidget()) {
    // Goes on to the outermost area, since a section may lie in several, one within another.
    if (auto* area = qobject_cast<QScrollArea*>(each)) area->ensureWidgetVisible(&frame, 0, 0);
  }
  return true;
}

void WSectionPanel::OnOK() {
  const QWidget* const focused = QApplication::focusWidget();
  // Sections of rows have no page and are passed over. With the focus outside all pages, Enter
  // does nothing.
  for (const auto& part : parts_) {
    WDrawDockPPage* const page = part->page();
    if (page && focused && native::widgetOf(page)->isAncestorOf(focused))
      return void(page->SendMessage(WM_COMMAND, IDOK));
  }
}

LRESULT WSectionPanel::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  // Comes first because a Refresh in it may set other sections; parts_ is read only afterwards.
  const LRESULT answer = WDrawDockPPage::WindowProc(message, wParam, lParam);
  switch (message) {
    case WM_IDLEUPDATECMDUI:
      // The parts are brought up to date before their pages hear of the idle turn.
      for (const auto& part : parts_) part->refresh();
      [[fallthrough]];
    case WM_DOCKEREVENT:
    case WM_DOCKERSETTINGS:
    case WM_DOCKERRELOAD:
      for (const auto& part : parts_) {
        if (WDrawDockPPage* page = part->page()) page->SendMessage(message, wParam, lParam);
      }
      // New pages find their length in the next turns. Then the user may have moved on.
      if (message == WM_IDLEUPDATECMDUI && !inSight_.empty()) {
        const QScrollArea* const area = areaAround(*this);
        if (area && area->verticalScrollBar()->value() == movedTo_) keepSight();
      }
  }
  return answer;
}
