#include "framework/WSectionPanel.h"

#include <QFormLayout>
#include <QLabel>
#include <QScrollArea>
#include <QVBoxLayout>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/FieldControls.h"
#include "windows/native/Window.h"

using framework::Field;
using framework::Section;
using framework::SectionRow;

namespace {

WCmnUI_MDIFrameWnd* mainFrame() {
  return dynamic_cast<WCmnUI_MDIFrameWnd*>(AfxGetMainWnd());
}

/// The row says already what a single field is.
Field withoutLabel(Field field) {
  std::visit(
      [](auto& each) {
        if constexpr (requires { each.label; }) each.label = {};
      },
      field);
  return field;
}

bool hasWords(const Field& field) {
  return std::visit(
      [](const auto& each) {
        if constexpr (requires { each.label.text; }) return !each.label.text.empty();
        return false;
      },
      field);
}

/// On a bar fields are as narrow as they can be.
void widen(QWidget& control) {
  for (QWidget* box : control.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
    if (qobject_cast<QLabel*>(box)) continue;
    const int least = box->minimumWidth();
    box->setMaximumWidth(QWIDGETSIZE_MAX);
    box->setMinimumWidth(std::min(least, 64));
    box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  }
}

}  // namespace

class WSectionPanel::Part {
 public:
  Part(const Section& section, WSectionPanel& panel, QWidget& place)
      : number_(section.number), frame_(new QWidget(&place)) {
    auto* column = new QVBoxLayout(frame_);
    column->setContentsMargins(0, 0, 0, 8);
    auto* heading = new QLabel(native::toQt(section.caption));
    QFont bold = heading->font();
    bold.setBold(true);
    heading->setFont(bold);
    column->addWidget(heading);
    if (!section.rows.empty()) addRows(section.rows, *column);
    page_ = section.make ? section.make() : nullptr;
    if (page_ && page_->Create(page_->templateId(), &panel)) {
      QWidget& page = *native::widgetOf(page_.get());
      if (page.layout()) page.layout()->setContentsMargins(0, 0, 0, 0);
      column->addWidget(&page);
    }
  }
  ~Part() {
    page_.reset();
    delete frame_;
  }

  int number() const { return number_; }
  QWidget& frame() const { return *frame_; }
  WDrawDockPPage* page() const { return page_ && *page_ ? page_.get() : nullptr; }
  void refresh() const {
    for (const auto& control : controls_) control.refresh();
  }
  const std::vector<QLabel*>& labels() const { return labels_; }

 private:
  void addRows(const std::vector<SectionRow>& rows, QVBoxLayout& column) {
    WCmnUI_MDIFrameWnd* const frame = mainFrame();
    if (!frame) return;
    auto* form = new QFormLayout;
    form->setContentsMargins(0, 0, 0, 0);
    form->setFieldGrowthPolicy(QFormLayout::ExpandingFieldsGrow);
    for (const SectionRow& row : rows) {
      const framework::Command* const command = framework::Commands::all().find(row.command);
      const auto fields = frame->fieldsOf(row.command);
      if (!command || fields.empty()) continue;
      auto* together = new QGridLayout;
      together->setSpacing(4);
      // Beside words of their own, two numbers with their units would be cut off.
      const int columns = std::ranges::any_of(fields, &hasWords) ? 1 : 2;
      for (const Field& field : fields) {
        const int place = together->count();
        controls_.push_back(framework::makeControl(fields.size() == 1 ? withoutLabel(field) : field,
                                                   *command, *frame,
                                                   [frame] { frame->focusDrawing(); }));
        widen(*controls_.back().widget);
        together->addWidget(controls_.back().widget, place / columns, place % columns);
      }
      const std::string& says = row.label.empty() ? command->caption : row.label;
      auto* label = new QLabel(native::toQt(says.ends_with(':') ? says : says + ':'));
      label->setForegroundRole(QPalette::PlaceholderText);
      labels_.push_back(label);
      form->addRow(label, together);
    }
    column.addLayout(form);
  }

  int number_;
  QWidget* frame_;
  std::vector<framework::FieldControl> controls_;
  std::vector<QLabel*> labels_;
  std::unique_ptr<WDrawDockPPage> page_;
};

WSectionPanel::WSectionPanel(int templateId) : WDrawDockPPage(templateId) {}

WSectionPanel::~WSectionPanel() = default;

void WSectionPanel::SetSections(const std::vector<Section>& sections) {
  QWidget* const widget = native::widgetOf(this);
  auto* const place = widget ? widget->findChild<QWidget*>("sections") : nullptr;
  if (!place || !place->layout()) return;
  std::vector<std::unique_ptr<Part>> before = std::exchange(parts_, {});
  for (const Section& section : sections) {
    const auto same = std::ranges::find_if(
        before, [&](const auto& part) { return part && part->number() == section.number; });
    parts_.push_back(same != before.end() ? std::move(*same)
                                          : std::make_unique<Part>(section, *this, *place));
    place->layout()->removeWidget(&parts_.back()->frame());
    place->layout()->addWidget(&parts_.back()->frame());
    parts_.back()->refresh();
  }
  // The fields of all sections stand in one column.
  int widest = 0;
  for (const auto& part : parts_) {
    for (const QLabel* label : part->labels()) widest = std::max(widest, label->sizeHint().width());
  }
  for (const auto& part : parts_) {
    for (QLabel* label : part->labels()) label->setFixedWidth(widest);
  }
}

std::vector<int> WSectionPanel::sections() const {
  std::vector<int> numbers;
  for (const auto& part : parts_) numbers.push_back(part->number());
  return numbers;
}

WDrawDockPPage* WSectionPanel::page(int section) const {
  const auto found =
      std::ranges::find(parts_, section, [](const auto& part) { return part->number(); });
  return found == parts_.end() ? nullptr : (*found)->page();
}

bool WSectionPanel::ShowSection(int section) {
  const auto found =
      std::ranges::find(parts_, section, [](const auto& part) { return part->number(); });
  if (found == parts_.end()) return false;
  QWidget& frame = (*found)->frame();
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
