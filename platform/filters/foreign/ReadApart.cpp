/*
 * Has a separate reader turn a foreign file into records, and plays these into the caller's port
 * as they come through a pipe. Both entry points end in readRecords(), which needs an open
 * descriptor: PostScript is first made into a temporary PDF file, and bytes in memory are put into
 * a file that has no path. playRecords() then watches the pipe until the records bring a result,
 * or until cancelling, silence, too many bytes or a broken stream ends it. On failure the port may
 * already have got part of the drawing.
 */
#include "filters/foreign/ReadApart.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/mman.h>
#include <unistd.h>

#include <chrono>

#include "base/Strings.h"
#include "filters/foreign/PostScript.h"
#include "filters/foreign/apart/Herd.h"
#include "filters/foreign/apart/Records.h"
#include "names/texts/drawing.h"

namespace foreign {

namespace {

using Clock = std::chrono::steady_clock;

/// A reader that has been silent for so long won't say anything any more.
constexpr auto longestSilence = std::chrono::seconds(60);
/// All that a reader may send: a small file must not fill this program's memory either.
constexpr std::uint64_t mostBytes = std::uint64_t(3) << 30;

class Pipe {
 public:
  Pipe() { isOpen_ = pipe2(ends_, O_CLOEXEC) == 0; }
  ~Pipe() {
    if (!isOpen_) return;
    close(ends_[0]);
    closeWriting();
  }
  Pipe(const Pipe&) = delete;
  Pipe& operator=(const Pipe&) = delete;

  bool isOpen() const { return isOpen_; }
  int reading() const { return ends_[0]; }
  int writing() const { return ends_[1]; }
  // The -1 marks the end as closed, so that the destructor doesn't close a number that may by then
  // belong to another file.
  void closeWriting() {
    if (ends_[1] >= 0) close(ends_[1]);
    ends_[1] = -1;
  }

 private:
  int ends_[2] = {-1, -1};
  bool isOpen_ = false;
};

}  // namespace

// `start` gets the writing end and returns what keeps the reader, held here until the function
// returns; null means that none could be started.
Result playRecords(const std::function<std::shared_ptr<void>(int output)>& start, Port& port,
                   Progress& progress) {
  Pipe pipe;
  if (!pipe.isOpen()) return Result::failure(texts::importFailed, errno);
  const std::shared_ptr<void> reader = start(pipe.writing());
  if (!reader) return Result::failure(texts::importNoReader);
  // While this copy stayed open, read() could never report the end of the stream, and a reader
  // that died would only be noticed as silence.
  pipe.closeWriting();
  fcntl(pipe.reading(), F_SETPIPE_SZ, 1 << 20);

  apart::RecordReader records(port);
  std::string bytes(1 << 20, '\0');
  std::uint64_t taken = 0;
  Clock::time_point heard = Clock::now();
  while (!records.result()) {
    if (progress.isCancelled()) {
      return Result::cancelled();
    }
    pollfd wait{pipe.reading(), POLLIN, 0};
    // Waiting for at most 100 ms lets cancelling be noticed soon. Silence counts from the last
    // bytes, not from the start, so long work may go on while something arrives.
    if (poll(&wait, 1, 100) <= 0) {
      if (Clock::now() - heard < longestSilence) continue;
      return Result::failure(texts::importTooLong);
    }
    const auto got = ::read(pipe.reading(), bytes.data(), bytes.size());
    if (got < 0 && errno == EINTR) continue;
    // Zero bytes mean that the stream ended before its result came, which is a failure too.
    if (got <= 0 || !records.take({bytes.data(), static_cast<std::size_t>(got)})) {
      return Result::failure(texts::importFailed);
    }
    taken += static_cast<std::uint64_t>(got);
    if (taken > mostBytes) return Result::failure(texts::importTooLarge);
    heard = Clock::now();
    progress.advance();
  }
  return *records.result();
}

namespace {

Result readRecords(Format format, int file, Port& port, Progress& progress, Wanted wanted) {
  const apart::Order order{static_cast<int>(format), wanted.image, wanted.longestSide,
                           wanted.worldScale};
  const auto start = [&](int output) -> std::shared_ptr<void> {
    auto reader = std::make_shared<apart::HerdReader>(order, file, output);
    return reader->hasStarted() ? reader : nullptr;
  };
  return playRecords(start, port, progress);
}

}  // namespace

Result readApart(Format format, const InputFile& file, Port& port, Progress& progress,
                 Wanted wanted) {
  if (format != Format::eps) {
    return readRecords(format, file.descriptor(), port, progress, wanted);
  }
  // Held until the records are read, as the temporary file belongs to it.
  const auto pdf = pdfOfPostScript(file, port, progress);
  if (!pdf) return pdf.result();
  const auto converted = InputFile::open(pdf->path());
  return converted ? readRecords(Format::pdf, converted->descriptor(), port, progress, wanted)
                   : converted.result();
}

Result readPictureApart(std::string_view bytes, Port& port, Progress& progress, Wanted wanted) {
  const int file = memfd_create("picture", MFD_CLOEXEC);
  if (file < 0) return Result::failure(texts::importFailed, errno);
  // One write may take fewer bytes than it was given; what is left over afterwards shows that
  // writing failed.
  while (!bytes.empty()) {
    const auto written = ::write(file, bytes.data(), bytes.size());
    if (written <= 0 && errno != EINTR) break;
    if (written > 0) bytes.remove_prefix(static_cast<std::size_t>(written));
  }
  const Result read = bytes.empty() ? readRecords(Format::picture, file, port, progress, wanted)
                                    : Result::failure(texts::importFailed, errno);
  close(file);
  return read;
}

}  // namespace foreign
