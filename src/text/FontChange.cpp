/*
 * Looks for fonts that came or went, and names those that a drawing lacks. When something new is
 * found, the open drawings are set anew first; only then are listeners and the text dialog told,
 * so that they read the finished state.
 */
#include "module/text/FontChange.h"

#include <set>

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "fonts/CFM.h"
#include "fonts/Library.h"
#include "fonts/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "module/text/TextFormatDialog.h"
#include "names/texts/text.h"
#include "text/Survey.h"
#include "windows/CWaitCursor.h"

void noticeFontChange(bool isSure) {
  // The cheap question comes first, as this runs at each return to the program.
  if (!isSure && fonts::areUpToDate()) return;
  const CWaitCursor wait;
  if (!lookForNewFonts()) return;
  for (CDocument* each : g_pVGApp->documents()) {
    // Documents of another kind are passed over.
    if (auto* drawing = dynamic_cast<WVGDoc*>(each)) setAllTextsAnew(*drawing);
  }
  NotifyFontsChanged();
  if (TextFormatDialog* format = TextFormatDialog::shown()) format->refresh();
}

void tellOfMissingFonts(const WVGDoc& document) {
  // A set, so that a family used in many texts is named once.
  std::set<std::string> families;
  for (const document::Node* const text : document::everyText(document.version()))
    for (const auto& [family, styles] : text::fontsOf(*text->details->story))
      families.insert(family);
  std::string missing;
  for (const std::string& family : families)
    if (!family.empty() && fonts::Library::installed().find(family, {}).isSubstitute)
      missing += (missing.empty() ? "" : ", ") + family;
  if (!missing.empty()) StatusSetMessageText(filled(loadString(texts::fontsMissing), {missing}));
}
