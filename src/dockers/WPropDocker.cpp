#include "module/dockers/WPropDocker.h"

#include "base/Strings.h"
#include "document/OneStep.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyPages.h"
#include "module/frame/fields/OneCopy.h"
#include "module/selection/text/EditedText.h"
#include "names/dialogs/ObjectProperties.h"
#include "tools/base/Creation.h"

namespace {

using dialogs::ObjectProperties::atOnce;

framework::Section sectionOf(const PropertyPage& page) {
  framework::Section section{.number = page.number,
                             .caption = page.title.empty() ? loadString(page.caption) : page.title};
  for (const PropertyRow& row : page.rows) {
    framework::SectionRow made{.label = *row.label.id ? loadString(row.label) : std::string(),
                               .commands = row.more};
    if (row.command != 0) made.commands.insert(made.commands.begin(), row.command);
    if (row.fields) made.fields = row.fields();
    section.rows.push_back(std::move(made));
  }
  section.make = page.make;
  return section;
}

}  // namespace

WPropDocker::WPropDocker() : WSectionPanel(dialogs::objectProperties) {}

const MessageMap& WPropDocker::GetMessageMap() const {
  static const auto map = MessageMapOf<WPropDocker>(WSectionPanel::GetMessageMap())
                              .command(dialogs::ObjectProperties::apply, &WPropDocker::apply)
                              .command(atOnce, [](WPropDocker& panel) {
                                const bool isAtOnce = panel.IsDlgButtonChecked(atOnce);
                                g_pVGApp->GetAppPrefs().SetAutoApplyObjProp(isAtOnce);
                                if (isAtOnce) panel.apply();
                                panel.waiting().isOn = !isAtOnce;
                              });
  return map;
}

bool WPropDocker::OnInitDialog() {
  const bool isAtOnce = g_pVGApp->GetAppPrefs().GetAutoApplyObjProp();
  CheckDlgButton(atOnce, isAtOnce);
  waiting().isOn = !isAtOnce;
  return WSectionPanel::OnInitDialog();
}

/// What is set for some objects does not go to others.
void WPropDocker::dropForOthers() {
  ChangeTarget now = ChangeTarget::now();
  if (now == target_) return;
  target_ = std::move(now);
  waiting().drop();
}

void WPropDocker::apply() {
  dropForOthers();
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document && !waiting().isEmpty()) {
    // A new text may get its look before its first letter.
    tools::report(withEditedText(*document, [&] {
      return document::allOrNothing(*document, [this] {
        const OneCopy together;
        waiting().apply();
        return Result();
      });
    }));
  }
  enableButton();
}

void WPropDocker::enableButton() {
  enableItem(dialogs::ObjectProperties::apply, !waiting().isEmpty());
}

void WPropDocker::Refresh() {
  dropForOthers();
  const auto wanted = GetPropertyPages();
  const std::vector<int> shown = sections();
  if (std::ranges::equal(shown, wanted, {}, {}, &PropertyPage::number)) return;
  std::vector<framework::Section> all;
  for (const PropertyPage* page : wanted) all.push_back(sectionOf(*page));
  SetSections(all);
}

LRESULT WPropDocker::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_IDLEUPDATECMDUI) {
    dropForOthers();
    enableButton();
  }
  if (message != WM_SHOWPROPERTIES) return WSectionPanel::WindowProc(message, wParam, lParam);
  // It may have been opened just now.
  Refresh();
  switch (PropertiesCode(wParam.low())) {
    case PropertiesCode::fill:
      return ShowSection(propertiesOf::fill);
    case PropertiesCode::outline:
      return ShowSection(propertiesOf::outline);
    case PropertiesCode::shape:
      break;
  }
  const std::vector<int> shown = sections();
  const auto own = std::ranges::find_if(shown, [](int number) {
    return number >= propertiesOf::firstOfComponents && number < propertiesOf::webPage;
  });
  return own != shown.end() && ShowSection(*own);
}
