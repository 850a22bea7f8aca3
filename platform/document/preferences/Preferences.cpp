/*
 * Fills the preference sets with their rows: the list macros turn a row into a call of add with
 * its name, default and limits. Texts that only one part of the program understands are added by
 * hand, since they have no accessors and are reached through ownPreference and setOwnPreference.
 */
#include "document/preferences/OwnPreferences.h"
#include "document/preferences/WPrefsApp.h"
#include "document/preferences/WPrefsDoc.h"

WPrefsDoc::WPrefsDoc() {
  // Added first, they keep this as their default: a line for each millimetre would hide the page.
  for (const char* const name : {"HFrequencyForGuidelines", "VFrequencyForGuidelines"})
    add<double>(name, 0.1, JnxPref::within(1e-6, 1e6));
  DOCUMENT_PREFERENCES(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
  for (const char* const name : {document::savedViewsPreference, document::labelSheetPreference,
                                 document::presetGridPreference, document::printSettingsPreference,
                                 document::customUnitsPreference}) {
    add<std::string>(name, "");
  }
}

WPrefsApp0::WPrefsApp0() {
  APPLICATION_PREFERENCES_0(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
  for (const char* const name :
       {document::screenResolutionPreference, document::firstDiskPreference,
        document::secondDiskPreference, document::formatsLeftOutPreference,
        document::pluginsLeftOutPreference, document::customUnitsPreference}) {
    // The custom units are added to the drawing's set too, and the two sets keep separate texts.
    add<std::string>(name, "");
  }
}

WPrefsApp1::WPrefsApp1(){APPLICATION_PREFERENCES_1(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)}

WPrefsApp2::WPrefsApp2() {
  APPLICATION_PREFERENCES_2(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE)
}
