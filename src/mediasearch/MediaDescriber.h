// What the program can find out about a file without opening it in a drawing.
#pragma once

#include "medialibrary/Indexer.h"

namespace mediasearch {

/// Nothing for files that can't be put into a drawing, and for plain texts.
std::optional<medialibrary::MediaDescription> describe(const std::filesystem::path& path);

}  // namespace mediasearch
