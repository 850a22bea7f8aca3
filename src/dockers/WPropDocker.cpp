#include "module/dockers/WPropDocker.h"

#include "base/Strings.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyPages.h"
#include "names/dialogs/ObjectProperties.h"

namespace {

framework::Section sectionOf(const PropertyPage& page) {
  framework::Section section{.number = page.number, .caption = loadString(page.caption)};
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

void WPropDocker::Refresh() {
  const auto wanted = GetPropertyPages();
  const std::vector<int> shown = sections();
  if (std::ranges::equal(shown, wanted, {}, {}, &PropertyPage::number)) return;
  std::vector<framework::Section> all;
  for (const PropertyPage* page : wanted) all.push_back(sectionOf(*page));
  SetSections(all);
}

LRESULT WPropDocker::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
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
    return number >= propertiesOf::shape && number < propertiesOf::webPage;
  });
  return own != shown.end() && ShowSection(*own);
}
