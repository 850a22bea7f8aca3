// Reads files of other programs and tells what they draw, each in a process of its own: the file
// comes as the standard input, the records go to the standard output. See ReadApart.h,
// apart/Herd.h.
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>

#include "base/Strings.h"
#include "filters/foreign/Readers.h"
#include "filters/foreign/apart/Herd.h"
#include "filters/foreign/apart/Records.h"
#include "filters/foreign/reader/Lock.h"
#include "names/texts/drawing.h"

namespace {

/// Empty where it is no file.
std::string_view standardInput(foreign::Format format) {
  struct stat state {};
  if (fstat(STDIN_FILENO, &state) != 0 || state.st_size <= 0) return {};
  const auto size = static_cast<std::size_t>(state.st_size);
  // All at once: otherwise each few pages interrupt who reads them. But of pictures often only the
  // beginning is wanted.
  constexpr std::size_t largest = std::size_t(256) << 20;
  const bool isWhole = format != foreign::Format::picture && size <= largest;
  void* const bytes =
      mmap(nullptr, size, PROT_READ, MAP_PRIVATE | (isWhole ? MAP_POPULATE : 0), STDIN_FILENO, 0);
  return bytes == MAP_FAILED ? std::string_view()
                             : std::string_view(static_cast<const char*>(bytes), size);
}

}  // namespace

int main() {
  // Texts are loaded while files can still be opened.
  loadString(texts::importDamaged);
  const foreign::apart::Order order = foreign::apart::keepHerd();
  if (!foreign::apart::lockUp()) return EXIT_FAILURE;
  if (order.format < 0 || order.format >= static_cast<int>(foreign::Format::count))
    return EXIT_FAILURE;
  foreign::apart::RecordWriter port(&foreign::apart::sendToOutput);
  const auto format = static_cast<foreign::Format>(order.format);
  port.finish(foreign::read(format, standardInput(format), port,
                            {order.image, order.longestSide, order.worldScale}));
  // Nothing is left to be cleaned up, and large drawings take their time.
  _exit(EXIT_SUCCESS);
}
