// What the program does beside the user.

#include "module/printing/PrintingPage.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PreferencePage.h"
#include "names/dialogs/PrintingPage.h"
#include "names/texts/options.h"

void registerPrintingPage() {
  using enum dialogs::PrintingPage::Control;
  // Only a way to make the page is handed over here, and the page itself is built when `make` is
  // called. Its one switch reads and writes the preference through the two member functions beside
  // it.
  registerOptionPage(
      {.number = 44, .parent = optionsOf::global, .caption = texts::printingPage, .make = [] {
         return std::make_unique<PreferencePage>(
             dialogs::printingPage,
             std::vector<PreferencePage::Switch>{
                 {background, &WPrefsApp::GetMultiThreading, &WPrefsApp::SetMultiThreading}});
       }});
}
