// What contact sheets show, beside a preview of them.
#pragma once

#include "module/albums/Album.h"
#include "module/albums/ContactSheets.h"
#include "module/printing/SheetPreviewDialog.h"

namespace albums {

/// Asks how they are to look, then where they are printed.
/// Cancelled when the user wants none.
Result askAndPrintSheets(Album album, bool waits);

}  // namespace albums
