// Reads files of other programs and tells what they draw, each in a process of its own: the file
// comes as the standard input, the records go to the standard output. See ReadApart.h,
// apart/Herd.h.
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

#include "base/Memory.h"
#include "base/Strings.h"
#include "filters/foreign/Readers.h"
#include "filters/foreign/apart/Herd.h"
#include "filters/foreign/apart/Records.h"
#include "filters/foreign/reader/Lock.h"
#include "names/texts/drawing.h"

namespace {

/// The bytes of a file, in large pages: the system would map it in small ones, each of which
/// interrupts who reads it. Empty where that does not work.
std::string_view readWhole(int file, std::size_t size) {
  const std::size_t room = (size + 2 * largePage) / largePage * largePage;
  void* const block = mmap(nullptr, room + largePage, PROT_READ | PROT_WRITE,
                           MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
  if (block == MAP_FAILED) return {};
  const auto start = reinterpret_cast<std::uintptr_t>(block);
  char* const bytes = static_cast<char*>(block) + (largePage - start % largePage) % largePage;
  useLargePages(bytes, room);
  for (std::size_t done = 0; done < size;) {
    const ssize_t got = pread(file, bytes + done, size - done, static_cast<off_t>(done));
    if (got <= 0) return {};
    done += static_cast<std::size_t>(got);
  }
  return {bytes, size};
}

/// Empty where it is no file.
std::string_view standardInput(foreign::Format format) {
  struct stat state {};
  if (fstat(STDIN_FILENO, &state) != 0 || state.st_size <= 0) return {};
  const auto size = static_cast<std::size_t>(state.st_size);
  // Of pictures often only the beginning is wanted.
  constexpr std::size_t largest = std::size_t(256) << 20;
  if (format != foreign::Format::picture && size <= largest) {
    if (const std::string_view whole = readWhole(STDIN_FILENO, size); !whole.empty()) return whole;
  }
  void* const bytes = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, STDIN_FILENO, 0);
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
