// Image plug-ins: libraries that add filters for bitmaps and formats of image files. This header is
// all that one needs; samples/imageplugin shows both kinds.
//
// A library has the ending ".imageplugin" and lies in the folder "Plugins" of the program or of the
// user. What it brings it says in a text, which the program reads without running any of its code:
//
//   IMAGE_PLUGINS(
//     "[Blueprint]\n"              its name for users
//     "Kind=filter\n"              or format
//     "Category=Line art\n"        of filters: those of one category stand together
//     "Modes=grey rgb\n"           pictures that it can work on: black-white grey indexed rgb cmyk
//                                  lab grey16 rgb48
//     "Entry=blueprint\n"          its function
//     "Transparency=keeps\n"       or changes: then it gets transparency as one more plane
//     "[Portable pixmap]\n"
//     "Kind=format\n"
//     "Read=.ppm .pgm\n"           endings of names that it reads
//     "Write=.ppm\n"               the one for new files
//     "Starts=P5 P6\n"             how its files begin
//     ...
//   )
//
// Its function is called with one selector after the other, all with the same block, and puts what
// became of it into `result`. `data` is its own from the first call to the last.
//
//   extern "C" void blueprint(int selector, void* block, void** data, int* result);
#pragma once

#include <cstdint>

/// Programs run only plug-ins that were made for the same one.
constexpr int imagePluginVersion = 1;

#define IMAGE_PLUGINS(description)                       \
  extern "C" [[gnu::used, gnu::section("image_plugins"), \
               gnu::visibility("default")]] const char imagePlugins[] = "Version=1\n" description

using ImagePluginEntry = void (*)(int selector, void* block, void** data, int* result);

/// A positive one says that the plug-in has told the user itself.
enum PluginResult {
  pluginDone = 0,
  pluginOutOfMemory = -108,
  pluginCancelled = -128,
  pluginWrongMode = -30101,
  pluginFailed = -1,
};

enum PluginMode {
  pluginBlackWhite = 0,  ///< one bit, 1 is white
  pluginGrey = 1,
  pluginIndexed = 2,
  pluginRgb = 3,
  pluginCmyk = 4,  ///< 0 is full ink
  pluginLab = 9,
  pluginGrey16 = 10,  ///< 16 bits as the machine has them
  pluginRgb48 = 11,
};

/// How samples lie in memory: what comes last changes first.
enum PluginLayout {
  pluginUsual = 0,  ///< rows, columns, planes
  pluginRowsColumnsPlanes = 1,
  pluginRowsPlanesColumns = 2,
  pluginColumnsRowsPlanes = 3,
  pluginColumnsPlanesRows = 4,
  pluginPlanesRowsColumns = 5,
  pluginPlanesColumnsRows = 6,
};

/// In pixels from the picture's upper left corner; right and bottom lie outside.
struct PluginArea {
  std::int32_t left, top, right, bottom;
};

/// Pixels that one side wants or has.
struct PluginPixels {
  PluginArea area;
  std::int32_t firstPlane, lastPlane;
  std::int32_t layout;
  /// Of input and mask: 2 takes every other pixel, so that the area counts in these. 0 is 1.
  std::int32_t step;

  std::uint8_t* data;
  std::int32_t rowBytes, columnBytes, planeBytes;
};

struct PluginPicture {
  std::int32_t width, height;
  std::int32_t mode;
  std::int32_t planes;  ///< without transparency
  std::int32_t bitsPerSample;
  double horizontalResolution, verticalResolution;  ///< dots per inch
  /// Red, green and blue of indexed pictures.
  std::int32_t colours;
  std::uint8_t palette[256][3];
};

enum PluginColourSpace {
  pluginSpaceRgb = 0,
  pluginSpaceHsb = 1,   ///< hue in degrees
  pluginSpaceCmyk = 2,  ///< 0 is full ink
  pluginSpaceLab = 3,
  pluginSpaceGrey = 4,
  pluginSpaceHsl = 5,
};

/// What the program does for a plug-in. Every function takes this record first.
struct PluginHost {
  std::int32_t version;
  void* inside;

  /// Fetches what the block asks for, after it has taken what it gave out before.
  int (*advance)(const PluginHost* host);
  void (*setProgress)(const PluginHost* host, int done, int total);
  /// The user wants it to end: answer pluginCancelled.
  int (*isAborted)(const PluginHost* host);
  /// Cleared; null without memory. What is left after the last call goes by itself.
  void* (*allocate)(const PluginHost* host, std::uint64_t bytes);
  void (*release)(const PluginHost* host, void* memory);

  /// Pixels for a preview, as 0xFFRRGGBB, row after row.
  int (*showPixels)(const PluginHost* host, int mode, const PluginPixels* pixels,
                    std::uint32_t* picture);
  /// Up to four components from 0 to 255.
  int (*convertColour)(const PluginHost* host, int from, int to, std::uint16_t* components);
  /// The user chooses one: pluginCancelled when he thinks better of it. Only while the plug-in asks
  /// for its parameters.
  int (*chooseColour)(const PluginHost* host, const char* title, int space,
                      std::uint16_t* components);
};

enum FilterSelector {
  filterParameters = 1,  ///< Ask the user. Skipped when the filter is repeated.
  filterPrepare = 2,     ///< Is there enough memory for it?
  filterStart = 3,       ///< Ask for the first areas, or do everything by `advance`
  filterContinue = 4,    ///< As long as an area is asked for
  filterFinish = 5,
};

struct PluginFilter {
  const PluginHost* host;
  PluginPicture picture;
  PluginArea area;  ///< to be changed
  /// One plane more says how opaque each pixel is.
  std::int32_t hasTransparency;
  std::int32_t hasMask;

  /// What it wants next; an empty area for nothing. `output` begins with the pixels that are there.
  PluginPixels input, output, mask;

  /// Red, green and blue.
  std::uint8_t foreground[3], background[3];

  /// What the user has chosen. It is kept for the next time, when the filter fills it.
  std::uint8_t parameters[1024];
};

/// Files are recognised and read in a process that can do nothing else: it opens no other file.
enum FormatSelector {
  formatReadPrepare = 1,
  formatReadStart = 2,     ///< Fill in the picture
  formatReadContinue = 3,  ///< Give out pixels, until `pixels.data` is null
  formatReadFinish = 4,
  formatOptions = 5,  ///< Ask the user, who wants to write a file. Skipped when macros write one.
  formatWritePrepare = 13,
  formatWriteStart = 14,     ///< Ask for the first area
  formatWriteContinue = 15,  ///< As long as an area is asked for
  formatWriteFinish = 16,
  formatRecognise = 17,  ///< Is it a file of this format? pluginDone means yes.
};

struct PluginFormat {
  const PluginHost* host;
  /// Open, from its beginning.
  std::int32_t file;
  PluginPicture picture;
  PluginPixels pixels;

  /// What the user has chosen, zeros at first. It is kept for the next time.
  std::uint8_t parameters[1024];
};
