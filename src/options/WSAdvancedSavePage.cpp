// How the active drawing is packed in its file.

#include "module/options/DrawingPreferencePage.h"
#include "module/options/Pages.h"
#include "names/dialogs/SavingPage.h"

// Builds the page as a plain table: two check boxes, each bound to a getter and a setter of
// WPrefsDoc, which DrawingPreferencePage reads and writes. Another switch needs only another row.
options::Page options::makeSavingPage() {
  using enum dialogs::SavingPage::Control;
  return std::make_unique<DrawingPreferencePage>(
      dialogs::savingPage,
      std::vector<DrawingPreferencePage::Switch>{
          {objects, &WPrefsDoc::GetUseGraphicObjCompression,
           &WPrefsDoc::SetUseGraphicObjCompression},
          {bitmaps, &WPrefsDoc::GetUseBitmapCompression, &WPrefsDoc::SetUseBitmapCompression}});
}
