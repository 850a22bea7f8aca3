// The formats of other programs for drawings: files become drawings, and drawings become files.
#pragma once

#include <functional>

#include "filters/Filter.h"
#include "filters/foreign/Features.h"
#include "filters/foreign/Readers.h"

namespace filters {

class DrawingFilter : public Filter {
 public:
  struct Parts {
    /// Whether a file that begins so is of this format.
    bool (*isStart)(std::string_view bytes) = nullptr;
    /// Count for formats that are only written.
    foreign::Format reader = foreign::Format::count;
    /// Null for formats that are only read.
    std::unique_ptr<foreign::Writer> (*writer)(const WriteRequest& request) = nullptr;
    /// Its files are printed.
    bool isForPress = false;
    /// Whether they hold nothing but inks; null for never.
    bool (*hasOnlyInks)(const WriteRequest& request) = nullptr;
    /// Whether a profile says there what the colours of the drawing mean; null for never.
    bool (*holdsProfile)(const WriteRequest& request) = nullptr;
    /// Of files that are packed; null where none are.
    const char* packedEnding = nullptr;
    /// Each object can have a name there, not only groups.
    bool namesObjects = false;
    /// What it cannot keep.
    foreign::Features lacks = {};
    ComPtr<IDispatch> (*options)() = nullptr;
    /// Its bytes may stand for the characters of any country.
    bool hasCodePage = false;
    /// Which one a file says that it has; null for formats that never do.
    int (*codePageOf)(std::string_view start) = nullptr;
  };

  DrawingFilter(Format format, const Parts& parts) : Filter(std::move(format)), parts_(parts) {}

  bool recognises(const InputFile& file) const override;
  Outcome<Header> readHeader(const InputFile& file) const override;
  Outcome<Content> read(const InputFile& file, const ReadRequest& request,
                        Progress& progress) const override;
  Result write(const std::filesystem::path& path, const WriteRequest& request,
               Progress& progress) const override;
  std::vector<std::string> losses(const WriteRequest& request, Progress& progress) const override;
  ComPtr<IDispatch> options() const override;

 private:
  Outcome<Content> readAsItIs(const InputFile& file, const ReadRequest& request,
                              Progress& progress) const;

  Parts parts_;
};

/// All of them.
std::vector<std::unique_ptr<const Filter>> drawingFilters();

}  // namespace filters
