// A drawing's content as the chunks of its file, made and read by several threads.
#pragma once

#include <vector>

#include "base/Threads.h"
#include "colour/Profile.h"
#include "document/Draft.h"
#include "filters/Chunks.h"

namespace filters {

Result damaged();

Outcome<std::vector<Chunk>> toChunks(const document::Drawing& drawing, Progress& progress);

/// Chunks that are not known here are added to `unknown`.
Outcome<document::Drawing> readChunks(const ChunkReader& chunks, Allowance& memory,
                                      Progress& progress, std::vector<Chunk>& unknown);

/// The one that was saved with the drawing; null for none.
colour::ProfilePtr profileIn(const ChunkReader& chunks, Allowance& memory);

}  // namespace filters
