// Both kinds of image plug-ins in one library: a filter that turns a drawing on paper into a
// blueprint, and the format of portable pixmaps, on paper of any colour.
#include <ImagePlugin.h>
#include <unistd.h>

#include <cstring>
#include <string>
#include <vector>

// Recolours drawings as white lines on blue, and reads and writes pixmaps row by row. The text
// names the functions blueprint and pixmap, which are called again and again with a selector for
// the step to take. The filter and the writer handle the pixels at hand and then set the area they
// want next, an empty one when nothing is left. The filter keeps its place in filter.output alone,
// and the writer in format.pixels; reading keeps a Pixmap behind the data pointer.
IMAGE_PLUGINS(
    "[Blueprint]\n"
    "Kind=filter\n"
    "Category=Line art\n"
    "Modes=rgb\n"
    "Entry=blueprint\n"
    "[Portable pixmap]\n"
    "Kind=format\n"
    "Modes=rgb grey\n"
    "Entry=pixmap\n"
    "Read=.ppm .pgm\n"
    "Write=.ppm\n"
    "Starts=P5 P6\n");

// ---- The filter: white lines on blue, strip by strip.

namespace {

constexpr int stripe = 64;

// From row 0 of 150 the strips are 0 to 64, 64 to 128 and 128 to 150; after that the area stays
// empty.
void askForRows(PluginFilter& filter, int top) {
  const int bottom = top + stripe < filter.area.bottom ? top + stripe : filter.area.bottom;
  filter.output = {};
  if (top < bottom) filter.output.area = {filter.area.left, top, filter.area.right, bottom};
  filter.output.lastPlane = 2;
}

void turnBlue(const PluginPixels& pixels) {
  constexpr int paper[] = {24, 68, 138};
  for (int y = 0; y < pixels.area.bottom - pixels.area.top; ++y) {
    for (int x = 0; x < pixels.area.right - pixels.area.left; ++x) {
      std::uint8_t* const pixel = pixels.data + y * pixels.rowBytes + x * pixels.columnBytes;
      // The weights 3, 6 and 1 add up to 10, so white gives 255.
      const int light = (3 * pixel[0] + 6 * pixel[1] + pixel[2]) / 10;
      for (int i = 0; i < 3; ++i) {
        // Blends from white to the paper: light 255 gives 24, 68, 138, light 0 gives 255 three
        // times, and light 128 gives 139 for red.
        pixel[i] = std::uint8_t((paper[i] * light + 255 * (255 - light)) / 255);
      }
    }
  }
}

}  // namespace

extern "C" [[gnu::visibility("default")]] void blueprint(int selector, void* block, void**,
                                                         int* result) {
  auto& filter = *static_cast<PluginFilter*>(block);
  if (selector == filterStart) {
    askForRows(filter, filter.area.top);
  } else if (selector == filterContinue) {
    turnBlue(filter.output);
    filter.host->setProgress(filter.host, filter.output.area.bottom, filter.area.bottom);
    if (filter.host->isAborted(filter.host)) *result = pluginCancelled;
    // Comes last, because it overwrites filter.output, which the lines above still need.
    askForRows(filter, filter.output.area.bottom);
  }
}

// ---- The format: a head of words, then the samples of all pixels.

namespace {

// Lives from formatReadStart to formatReadFinish. While reading, format.pixels points into row, so
// each row read replaces the one before it.
struct Pixmap {
  std::vector<std::uint8_t> row;
  int next = 0;
  int planes = 3;
};

/// Words with blanks between them; a line from # on says nothing.
std::string word(int file) {
  std::string read;
  char c = 0;
  // Reads one byte at a time, so that the file stands right after the blank that ends the word;
  // after the last number of the head the samples begin there.
  while (::read(file, &c, 1) == 1) {
    if (c == '#') {
      while (::read(file, &c, 1) == 1 && c != '\n') {
      }
    }
    const bool isBlank = std::strchr(" \t\r\n", c) != nullptr;
    if (isBlank && !read.empty()) break;
    if (!isBlank) read += c;
    // Ends a word after ten characters, so that a file without blanks is not read as one endless
    // word.
    if (read.size() > 9) break;
  }
  return read;
}

// A missing word gives 0, which readHead refuses as a width and as the highest sample.
int number(int file) {
  return std::atoi(word(file).c_str());
}

bool readAll(int file, std::vector<std::uint8_t>& bytes) {
  std::size_t done = 0;
  while (done < bytes.size()) {
    // One call may deliver fewer bytes than asked for. A count of 0 is the end of the file, which
    // comes too early here.
    const ssize_t count = ::read(file, bytes.data() + done, bytes.size() - done);
    if (count <= 0) return false;
    done += std::size_t(count);
  }
  return true;
}

bool writeAll(int file, const void* bytes, std::size_t size) {
  const char* at = static_cast<const char*>(bytes);
  while (size > 0) {
    const ssize_t count = ::write(file, at, size);
    if (count <= 0) return false;
    at += count;
    size -= std::size_t(count);
  }
  return true;
}

int readHead(PluginFormat& format, Pixmap& pixmap) {
  const std::string kind = word(format.file);
  format.picture.width = number(format.file);
  format.picture.height = number(format.file);
  const int most = number(format.file);
  if ((kind != "P5" && kind != "P6") || most != 255) return pluginFailed;
  constexpr int longest = 100'000;
  if (format.picture.width < 1 || format.picture.width > longest) return pluginFailed;
  pixmap.planes = kind == "P6" ? 3 : 1;
  format.picture.mode = kind == "P6" ? pluginRgb : pluginGrey;
  // A row of 40 pixels needs 120 bytes for P6 and 40 for P5.
  pixmap.row.resize(std::size_t(format.picture.width) * std::size_t(pixmap.planes));
  return pluginDone;
}

int readRow(PluginFormat& format, Pixmap& pixmap) {
  const int y = pixmap.next++;
  // The call after the last row reads nothing.
  if (y == format.picture.height) return pluginDone;
  if (!readAll(format.file, pixmap.row)) return pluginFailed;
  format.pixels = {.area = {0, y, format.picture.width, y + 1},
                   .lastPlane = pixmap.planes - 1,
                   .data = pixmap.row.data(),
                   .rowBytes = std::int32_t(pixmap.row.size()),
                   .columnBytes = pixmap.planes,
                   .planeBytes = 1};
  return pluginDone;
}

void askForRow(PluginFormat& format, int y) {
  format.pixels = {};
  if (y < format.picture.height) format.pixels.area = {0, y, format.picture.width, y + 1};
  format.pixels.lastPlane = format.picture.planes - 1;
}

/// What is kept is how far the paper is from white, which is all that the user sees at first.
int choosePaper(PluginFormat& format) {
  std::uint16_t colour[4] = {};
  // A paper of 250, 240, 200 is kept as 5, 15, 55; parameters of 0 mean white.
  for (int i = 0; i < 3; ++i) colour[i] = std::uint16_t(255 - format.parameters[i]);
  const int result =
      format.host->chooseColour(format.host, "Colour of the paper", pluginSpaceRgb, colour);
  // Stores only if the choice succeeded, so that the paper chosen before survives otherwise.
  for (int i = 0; i < 3 && result == pluginDone; ++i) {
    format.parameters[i] = std::uint8_t(255 - colour[i]);
  }
  return result;
}

void layPaper(const PluginFormat& format) {
  const PluginPixels& row = format.pixels;
  for (int x = 0; x < format.picture.width && format.picture.mode == pluginRgb; ++x) {
    std::uint8_t* const pixel = row.data + x * row.columnBytes;
    // Only pure white counts as paper; a pixel with 254 in it stays as it is.
    const bool isPaper = pixel[0] == 255 && pixel[1] == 255 && pixel[2] == 255;
    for (int i = 0; i < 3 && isPaper; ++i) pixel[i] = std::uint8_t(255 - format.parameters[i]);
  }
}

int writeHead(PluginFormat& format) {
  const std::string head = (format.picture.mode == pluginRgb ? "P6\n" : "P5\n") +
                           std::to_string(format.picture.width) + ' ' +
                           std::to_string(format.picture.height) + "\n255\n";
  askForRow(format, 0);
  return writeAll(format.file, head.data(), head.size()) ? pluginDone : pluginFailed;
}

int writeRow(PluginFormat& format) {
  layPaper(format);
  // Copied, since askForRow clears format.pixels, with its pointer and size, before the row is
  // written.
  const PluginPixels row = format.pixels;
  askForRow(format, row.area.bottom);
  return writeAll(format.file, row.data, std::size_t(row.rowBytes)) ? pluginDone : pluginFailed;
}

}  // namespace

extern "C" [[gnu::visibility("default")]] void pixmap(int selector, void* block, void** data,
                                                      int* result) {
  auto& format = *static_cast<PluginFormat*>(block);
  // A reference to the caller's pointer, so that what formatReadStart stores is there at the next
  // call.
  auto*& state = reinterpret_cast<Pixmap*&>(*data);
  switch (selector) {
    case formatReadStart:
      state = new Pixmap;
      *result = readHead(format, *state);
      break;
    case formatReadContinue:
      *result = readRow(format, *state);
      break;
    case formatReadFinish:
      delete state;
      break;
    case formatOptions:
      *result = choosePaper(format);
      break;
    case formatWriteStart:
      *result = writeHead(format);
      break;
    case formatWriteContinue:
      *result = writeRow(format);
      break;
    default:
      break;
  }
}
