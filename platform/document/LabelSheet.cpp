/*
 * Keeps a label sheet in the preferences twice: its layout as a LabelInfo, and all of it as text
 * in a preference of its own. Reading believes the text only if it parses completely and agrees
 * with the LabelInfo; otherwise a sheet with nothing but the layout comes back.
 */
#include "document/LabelSheet.h"

#include <sstream>

#include "document/preferences/OwnPreferences.h"
#include "document/preferences/WPrefsDoc.h"

namespace {

LabelInfo layoutOf(const LabelSheet& sheet) {
  return {sheet.columns, sheet.rows, sheet.gapAcross, sheet.gapDown};
}

template <class Sheet, class Take>
void forEachLength(Sheet& sheet, const Take& take) {
  for (auto* length :
       {&sheet.width, &sheet.height, &sheet.left, &sheet.top, &sheet.right, &sheet.bottom}) {
    take(*length);
  }
}

}  // namespace

LabelSheet labelSheetOf(const WPrefsDoc& preferences) {
  const LabelInfo layout = preferences.GetLabelInfo();
  const LabelSheet bare{layout.columns, layout.rows, layout.gapAcross, layout.gapDown};
  LabelSheet sheet;
  std::istringstream text(document::ownPreference(preferences, document::labelSheetPreference));
  text >> sheet.columns >> sheet.rows >> sheet.gapAcross >> sheet.gapDown;
  forEachLength(sheet, [&text](std::int32_t& length) {
    text >> length;
    if (length < 0) text.setstate(std::ios::failbit);
  });
  text >> sheet.isRounded;
  // Skips the line break after the flag, which getline would otherwise take for an empty maker.
  text.ignore();
  std::getline(text, sheet.maker);
  std::getline(text, sheet.name);
  // Who knows only the layout may have changed it since.
  return !text.fail() && layoutOf(sheet) == layout ? sheet : bare;
}

void setLabelSheet(WPrefsDoc& preferences, const LabelSheet& sheet) {
  if (labelSheetOf(preferences) == sheet) return;
  preferences.SetLabelInfo(layoutOf(sheet));
  std::ostringstream text;
  text << sheet.columns << ' ' << sheet.rows << ' ' << sheet.gapAcross << ' ' << sheet.gapDown;
  forEachLength(sheet, [&text](std::int32_t length) { text << ' ' << length; });
  // The closing line break matters: without it an empty name would make getline fail, and the
  // whole text would be refused.
  text << ' ' << sheet.isRounded << '\n' << sheet.maker << '\n' << sheet.name << '\n';
  document::setOwnPreference(preferences, document::labelSheetPreference, text.str());
}
