#include "module/text/FontChange.h"

#include "document/TUSR.h"
#include "fonts/CFM.h"
#include "fonts/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "module/text/TextFormatDialog.h"
#include "windows/CWaitCursor.h"

void noticeFontChange(bool isSure) {
  if (!isSure && fonts::areUpToDate()) return;
  const CWaitCursor wait;
  if (!lookForNewFonts()) return;
  for (CDocument* each : g_pVGApp->documents()) {
    if (auto* drawing = dynamic_cast<WVGDoc*>(each)) setAllTextsAnew(*drawing);
  }
  NotifyFontsChanged();
  if (TextFormatDialog* format = TextFormatDialog::shown()) format->refresh();
}
