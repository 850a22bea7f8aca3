// The options for the panel with all links.

#include "module/frame/OptionPages.h"
#include "module/frame/PreferencePage.h"
#include "module/links/LinkCommands.h"
#include "names/dialogs/LinksPage.h"
#include "names/texts/links.h"

namespace links {

void registerLinksPage() {
  constexpr int ownPage = 73;
  registerOptionPage(
      {.number = ownPage, .parent = optionsOf::workspace, .caption = texts::linksTitle, .make = [] {
         using enum dialogs::LinksPage::Control;
         return std::make_unique<PreferencePage>(
             dialogs::linksPage,
             std::vector<PreferencePage::Switch>{{asksServers, &WPrefsApp::GetELMEnableUrlChecking,
                                                  &WPrefsApp::SetELMEnableUrlChecking}},
             std::vector<PreferencePage::Number>{{interval,
                                                  &WPrefsApp::GetELMTimeInterval,
                                                  &WPrefsApp::SetELMTimeInterval,
                                                  {1, 100'000}}});
       }});
}

}  // namespace links
