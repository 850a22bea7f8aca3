// Where the dialog for fills gets the drawings and pictures that it makes tiles of.
#pragma once

#include "panels/TileMaking.h"

/// A file of any format that can be read.
Outcome<panels::TileSource> askForTileFile();
/// Objects that were copied here or elsewhere, or a picture.
Outcome<panels::TileSource> tileOnClipboard();
