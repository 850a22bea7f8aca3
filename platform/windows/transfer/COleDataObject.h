// Data that somebody offers, on the clipboard or in a drag.
#pragma once

#include <any>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "surface/Bitmap.h"

namespace native {
struct OfferedData;
}

/// Names of formats. Those that other programs know are MIME types; a format of our own has any
/// name, such as "NubixDrawFile".
namespace formats {
constexpr std::string_view text = "text/plain";
constexpr std::string_view richText = "text/rtf";
constexpr std::string_view html = "text/html";
constexpr std::string_view svg = "image/svg+xml";
/// A picture in whatever format the other side likes: see COleDataObject::bitmap().
constexpr std::string_view bitmap = "application/x-qt-image";
/// Paths: see COleDataObject::files().
constexpr std::string_view files = "text/uri-list";
}  // namespace formats

/// In a drag valid until its handler returns. Data of other programs can be anything: check it.
class COleDataObject {
 public:
  explicit COleDataObject(std::shared_ptr<const native::OfferedData> offered)
      : offered_(std::move(offered)) {}
  static COleDataObject clipboard();

  /// In the order of who offers them: the best comes first.
  std::vector<std::string> formats() const;
  bool IsDataAvailable(std::string_view format) const;
  /// None when it is not offered, or the other program does not deliver it.
  std::optional<std::string> GetData(std::string_view format) const;
  std::string text() const;
  CBitmap bitmap() const;
  /// Of files on this machine. Those that lie elsewhere are fetched now, and their copies stay no
  /// longer than the program runs.
  std::vector<std::string> files() const;
  /// Whether they are to vanish where they are.
  bool areFilesCut() const;
  /// The addresses of those that lie elsewhere. Who only looks at what is offered asks here first,
  /// and fetches none.
  std::vector<std::string> filesElsewhere() const;
  /// See COleDataSource::Attach(). Empty when the data come from another program.
  std::any attached() const;

 private:
  std::shared_ptr<const native::OfferedData> offered_;
};
