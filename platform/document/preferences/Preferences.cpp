#include "document/preferences/OwnPreferences.h"
#include "document/preferences/WPrefsApp.h"
#include "document/preferences/WPrefsDoc.h"

WPrefsDoc::WPrefsDoc() {
  DOCUMENT_PREFERENCES(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
  for (const char* const name : {document::savedViewsPreference, document::labelSheetPreference,
                                 document::presetGridPreference, document::printSettingsPreference,
                                 document::customUnitsPreference}) {
    add<std::string>(name, "");
  }
  // In new drawings. A line for each millimetre would hide the page.
  SetHFrequencyForGuidelines(0.1);
  SetVFrequencyForGuidelines(0.1);
}

WPrefsApp0::WPrefsApp0() {
  APPLICATION_PREFERENCES_0(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
  for (const char* const name :
       {document::screenResolutionPreference, document::firstDiskPreference,
        document::secondDiskPreference, document::formatsLeftOutPreference,
        document::pluginsLeftOutPreference, document::customUnitsPreference}) {
    add<std::string>(name, "");
  }
}

WPrefsApp1::WPrefsApp1(){APPLICATION_PREFERENCES_1(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)}

WPrefsApp2::WPrefsApp2() {
  APPLICATION_PREFERENCES_2(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
}
