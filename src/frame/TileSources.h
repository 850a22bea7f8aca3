// Where the dialog for fills gets the drawings and pictures that it makes tiles of, and what else
// it has to know.
#pragma once

#include "panels/FillDialog.h"

class WVGDoc;

/// A file of any format that can be read.
Outcome<panels::TileSource> tileOfFile(const std::filesystem::path& file);
Outcome<panels::TileSource> askForTileFile();
/// Objects that were copied here or elsewhere, or a picture.
Outcome<panels::TileSource> tileOnClipboard();

/// For the selected object, if it is the only one.
panels::FillSubject fillSubjectOf(const WVGDoc& document);
