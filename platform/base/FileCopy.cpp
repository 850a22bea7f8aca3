#include "base/FileCopy.h"

#include <algorithm>

Result readInPieces(const InputFile& file, const Sink& sink, const Progress& progress) {
  constexpr std::uint64_t piece = 1 << 20;
  for (std::uint64_t at = 0; at < file.size(); at += piece) {
    if (progress.isCancelled()) return Result::cancelled();
    const auto bytes = file.read(at, std::size_t(std::min(piece, file.size() - at)));
    if (!bytes) return bytes.result();
    if (Result taken = sink(*bytes); !taken) return taken;
  }
  return {};
}

Result copyFile(const std::filesystem::path& from, const std::filesystem::path& to,
                const Progress& progress) {
  const auto file = InputFile::open(from);
  if (!file) return file.result();
  return replaceFile(to, file->size(),
                     [&](const Sink& sink) { return readInPieces(*file, sink, progress); });
}
