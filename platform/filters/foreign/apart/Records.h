// Drawings as records that pass through a pipe.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "filters/foreign/Port.h"

namespace foreign::apart {

class Packer;

/// The port of the process that reads.
class RecordWriter : public Port {
 public:
  /// `send` takes the bytes, some records at once.
  explicit RecordWriter(std::function<void(std::string_view)> send) : send_(std::move(send)) {}

  void beginPage(const Page& page) override;
  void endPage() override;
  void beginLayer(const Layer& layer) override;
  void endLayer() override;
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text& text) override;
  void flow(const Flow& flow) override;
  void header(const raster::FileHeader& header) override;
  void lost(Loss loss) override;

  /// The last record, which tells how it went.
  void finish(const Result& result);

 private:
  void record(char kind, const std::function<void(Packer&)>& pack);
  /// Each image is sent once. They count from 1; 0 is none.
  std::uint32_t numberOf(const raster::ImagePtr& image);

  std::function<void(std::string_view)> send_;
  std::string waiting_;
  std::map<raster::ImagePtr, std::uint32_t> pictures_;
};

/// Plays the records into a port.
class RecordReader {
 public:
  explicit RecordReader(Port& port) : port_(port) {}

  /// Takes bytes as they come. False when they are damaged.
  bool take(std::string_view bytes);
  /// How it went, once the last record was there.
  const std::optional<Result>& result() const { return result_; }

 private:
  bool play(std::string_view record);

  Port& port_;
  std::string waiting_;
  std::vector<raster::ImagePtr> pictures_{nullptr};
  /// Pages, layers and groups that have begun.
  std::string open_;
  std::optional<Result> result_;
};

}  // namespace foreign::apart
