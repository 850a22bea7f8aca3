// What a lens would do, as a small picture: with the selected object as the lens, or with a sample.
#pragma once

#include "document/Version.h"
#include "fills/Lens.h"
#include "surface/Bitmap.h"

/// `object` may be none; the sample then has this colour. Nothing is changed in the drawing.
CBitmap RenderLensPreviewImage(const document::Version& version, document::NodeId object,
                               const fills::Lens* lens, const colour::Colour& ofSample,
                               PixelSize size);
