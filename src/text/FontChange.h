// Fonts that are installed or removed while the program runs.
#pragma once

/// Sets the texts of all drawings anew if there were any. No desktop tells of it, so this is for
/// when the user comes back from another program. `isSure`: the program itself has written one.
void noticeFontChange(bool isSure = false);
