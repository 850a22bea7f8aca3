// Fonts that are not installed, and those that are installed or removed while the program runs.
#pragma once

class WVGDoc;

/// Sets the texts of all drawings anew if there were any. No desktop tells of it, so this is for
/// when the user comes back from another program. `isSure`: the program itself has written one.
void noticeFontChange(bool isSure = false);

/// Others stand in for those that a drawing names and this machine lacks.
void tellOfMissingFonts(const WVGDoc& document);
