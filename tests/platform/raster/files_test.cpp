/*
 * Checks that pictures survive being turned into the bytes of a file and read again, and that the
 * reader copes with files that other programs write or that are broken. A typical test builds a
 * picture, passes it through written() and raster::read(), and compares the two by their
 * difference, a colour or a property. Files with features the writer isn't asked for are put
 * together by hand or made by patching written bytes. Those patches rely on fixed offsets and byte
 * patterns, so a change in the layout of written files can break them without any fault in the
 * reader.
 */
#include "raster/Files.h"

#include <gtest/gtest.h>

#include <bit>
#include <chrono>

#include "base/LittleEndian.h"
#include "platform/colour/InkProfile.h"
#include "platform/raster/Samples.h"
#include "raster/Transform.h"

namespace raster {

using namespace test;

namespace {

// The tests that cut and damage files go through this list, so a format that is missing here isn't
// covered by them.
constexpr FileFormat allFormats[] = {FileFormat::png, FileFormat::jpeg, FileFormat::tiff,
                                     FileFormat::gif, FileFormat::bmp};

/// A picture of a kind, with a resolution of its own.
ImagePtr sample(Kind kind, bool hasAlpha = false) {
  Properties properties;
  ImagePtr image = gradient(70, 50);
  if (kind == Kind::deviceN) {
    const std::pair<const char*, colour::Colour> inks[] = {
        {"Black", colour::Colour::black()},
        {"Cyan", colour::Colour::cmyk(100, 0, 0, 0)},
        {"Yellow", colour::Colour::cmyk(0, 0, 100, 0)},
        {"Magenta", colour::Colour::cmyk(0, 100, 0, 0)},
        {"Varnish", colour::Colour::cmyk(0, 0, 0, 50)}};
    // Five inks a pixel make rows of 70 * 5 = 350 bytes.
    Builder made = builder(kind, 70, 50, 5);
    for (const auto& [name, look] : inks)
      made.properties.inks.push_back(colour::Colour::ofInk(name, look));
    for (int y = 0; y < 50; ++y) {
      // Odd places hold their column cut to 8 bits, so place 349 holds 93, and even ones a level
      // that grows by 5 a row. As five is odd, the same ink changes between the two from pixel to
      // pixel, and mixed-up inks or rows show.
      for (int x = 0; x < 350; ++x) made.row(y)[x] = std::uint8_t(x % 2 ? x : y * 5);
    }
    image = made.finish();
    // The new properties start empty and replace those of the picture, so inks, or below the
    // palette, have to be carried over.
    properties.inks = image->properties().inks;
  } else {
    image = *converted(*image, kind, plain());
    properties.palette = image->properties().palette;
  }
  // The two directions differ so that a reader or writer that swaps them is found out.
  properties.horizontal = Resolution::perInch(300);
  properties.vertical = Resolution::perInch(150);
  if (hasAlpha) properties.alpha = fading(70, 50);
  return image->with(properties);
}

// A failed write is reported but doesn't end the test, because ASSERT can't be used in a function
// that returns a value. The caller then gets an empty string, which fails again when it is read.
std::string written(const Image& image, FileFormat format, const WriteOptions& options = {}) {
  const auto bytes = toBytes(image, format, plain(), options);
  EXPECT_TRUE(bytes.ok()) << bytes.reason();
  return bytes ? *bytes : std::string();
}

}  // namespace

TEST(Files, PicturesComeBackAsTheyWere) {
  const struct {
    FileFormat format;
    Kind kind;
    // What the reader must give. It differs from the kind written where the file can't hold that:
    // a PNG has no cmyk, and a palette with an alpha of its own comes back as rgb.
    Kind back;
    bool hasAlpha = false;
    // The greatest difference allowed. JPEG loses a little even at its best, so its cases have 2;
    // the others must match exactly.
    double far = 0;
  } cases[] = {
      {FileFormat::png, Kind::blackWhite, Kind::blackWhite},
      {FileFormat::png, Kind::grey, Kind::grey, true},
      {FileFormat::png, Kind::grey16, Kind::grey16},
      {FileFormat::png, Kind::palette, Kind::palette},
      {FileFormat::png, Kind::palette, Kind::rgb, true},
      {FileFormat::png, Kind::rgb, Kind::rgb, true},
      {FileFormat::png, Kind::rgb16, Kind::rgb16, true},
      {FileFormat::png, Kind::cmyk, Kind::rgb, true},
      {FileFormat::jpeg, Kind::grey, Kind::grey, false, 2},
      {FileFormat::jpeg, Kind::rgb, Kind::rgb, false, 2},
      {FileFormat::jpeg, Kind::cmyk, Kind::cmyk, false, 2},
      {FileFormat::tiff, Kind::blackWhite, Kind::blackWhite},
      {FileFormat::tiff, Kind::grey, Kind::grey, true},
      {FileFormat::tiff, Kind::grey16, Kind::grey16},
      {FileFormat::tiff, Kind::palette, Kind::palette},
      {FileFormat::tiff, Kind::rgb, Kind::rgb, true},
      {FileFormat::tiff, Kind::rgb16, Kind::rgb16, true},
      {FileFormat::tiff, Kind::cmyk, Kind::cmyk, true},
      {FileFormat::tiff, Kind::lab, Kind::lab},
      {FileFormat::tiff, Kind::deviceN, Kind::deviceN, true},
      {FileFormat::gif, Kind::palette, Kind::palette},
      {FileFormat::bmp, Kind::blackWhite, Kind::blackWhite},
      {FileFormat::bmp, Kind::grey, Kind::grey},
      {FileFormat::bmp, Kind::palette, Kind::palette},
      {FileFormat::bmp, Kind::rgb, Kind::rgb},
  };
  for (const auto& [format, kind, back, hasAlpha, far] : cases) {
    for (const bool isCompact : {false, true}) {
      SCOPED_TRACE(testing::Message() << "format " << int(format) << " kind " << int(kind));
      const ImagePtr image = sample(kind, hasAlpha);
      // Both switches change together, so a mix of the two isn't tried here.
      const std::string bytes = written(*image, format, {100, isCompact, isCompact});
      EXPECT_EQ(formatOf(bytes), format);
      const auto read = raster::read(bytes);
      ASSERT_TRUE(read.ok()) << read.reason();
      EXPECT_EQ((*read)->kind(), back);
      EXPECT_LE(difference(*image, **read), far);

      // The header alone must promise the same kind and size that reading the pixels gives, which
      // is the kind that comes back and not the one written.
      const auto header = readHeader(bytes);
      ASSERT_TRUE(header.ok());
      EXPECT_EQ(header->kind, back);
      EXPECT_EQ(header->size, image->size());
      // A GIF has no place for dots per inch.
      if (format == FileFormat::gif) continue;
      // PNG and BMP count whole pixels per metre, so 300 dots per inch become 11811 and come back
      // as 299.9994. Exact equality would fail.
      EXPECT_NEAR(header->horizontal.perInch(), 300, 0.1);
      EXPECT_NEAR((*read)->properties().vertical.perInch(), 150, 0.1);
    }
  }
}

/// PNG files are made in pieces, and interlaced ones have up to seven parts.
TEST(Files, PngHasEverySize) {
  // In the small sizes some parts of an interlaced file are empty: 1 by 1 has the first part alone
  // and 3 by 2 has four of the seven, while 5 by 9 has them all. The last size is there for the
  // pieces.
  for (const PixelSize size : {PixelSize{1, 1}, {3, 2}, {5, 9}, {450, 401}}) {
    const ImagePtr rgb = grainy(size.width, size.height);
    for (const Kind kind : {Kind::rgb, Kind::rgb16, Kind::blackWhite}) {
      Properties properties;
      // PNG has no alpha channel beside samples of one bit, so black and white goes without.
      if (kind != Kind::blackWhite) properties.alpha = fading(size.width, size.height);
      const ImagePtr image = (*converted(*rgb, kind, plain()))->with(properties);
      for (const bool isInterlaced : {false, true}) {
        const auto read =
            raster::read(written(*image, FileFormat::png, {.interlaced = isInterlaced}));
        ASSERT_TRUE(read) << read.reason();
        EXPECT_EQ(difference(*image, **read), 0) << int(kind) << ' ' << size.width;
      }
    }
  }
}

TEST(Files, WhoReducesAPictureReadsLessOfIt) {
  const auto image = resized(*sample(Kind::rgb), {701, 500});
  ASSERT_TRUE(image);
  const auto read = raster::read(written(**image, FileFormat::jpeg), 0, 150);
  ASSERT_TRUE(read) << read.reason();
  // A quarter of the size: 701 / 4 = 175.25 is rounded up to 176, and 500 / 4 is 125. An eighth
  // would be 88 by 63, below the 150 passed to read() in both directions.
  EXPECT_EQ((*read)->size(), PixelSize(176, 125));
  const auto inches = [](const ImagePtr& each) {
    return each->width() / each->properties().horizontal.perInch();
  };
  // The resolution must shrink with the pixels. Because the width is rounded up, a resolution that
  // is simply divided by four is off by about 0.001 inch, which the tolerance allows.
  EXPECT_NEAR(inches(*read), inches(*image), 0.002);
}

TEST(Files, TransparencyBecomesPaperOrAFreePlaceWhereAFormatHasNone) {
  Builder alpha = builder(Kind::mask, 70, 50);
  // The left half is opaque; the right one keeps the zeros of a fresh mask and is hidden.
  alpha.fill({0, 0, 35, 50}, colour::Colour::white(), plain());
  Properties properties;
  properties.alpha = alpha.finish();
  const ImagePtr image = gradient(70, 50)->with(properties);
  for (const FileFormat format : {FileFormat::jpeg, FileFormat::bmp}) {
    const auto read = raster::read(written(*image, format));
    // The pixel is compared as one number with alpha on top, so it must be opaque and nearly
    // white. The 3 levels below 255 are for the losses of JPEG.
    EXPECT_GE((*read)->picture(0, plain())->row(20)[60], 0xFFFCFCFC);
  }
  const auto read = raster::read(written(*image, FileFormat::gif));
  // A GIF can mark one entry of its palette as transparent, so the hidden half comes back as 0 and
  // the other as 255, with nothing in between.
  EXPECT_EQ((*read)->alpha()->row(20)[60], 0);
  EXPECT_EQ((*read)->alpha()->row(20)[10], 255);
  EXPECT_LE(difference(*image, **read), 3);
}

TEST(Files, AlphaThatHidesNothingIsNone) {
  for (const bool hidesOne : {false, true}) {
    Builder image = builder(Kind::cmyk, 3, 2);
    Builder alpha = builder(Kind::mask, 3, 2);
    alpha.fill({0, 0, 3, 2}, colour::Colour::white(), plain());
    // The smallest step away from opaque, in a single pixel, is enough to keep the alpha; without
    // it the mask hides nothing and is left out.
    if (hidesOne) alpha.row(1)[2] = 254;
    image.properties.alpha = alpha.finish();
    const auto bytes = toBytes(*image.finish(), FileFormat::tiff, plain());
    ASSERT_TRUE(bytes);
    const auto back = read(*bytes);
    ASSERT_TRUE(back);
    EXPECT_EQ(bool((*back)->alpha()), hidesOne);
  }
}

TEST(Files, ColoursThatWereStoredDarkenedByTheirAlphaAreSeenAsTheyWere) {
  Builder half = builder(Kind::mask, 4, 4);
  half.fill({0, 0, 4, 4}, colour::Colour::grey(128), plain());
  const ImagePtr alpha = half.finish();
  for (const Kind kind : {Kind::rgb, Kind::grey, Kind::rgb16, Kind::grey16}) {
    Builder dark = builder(kind, 4, 4);
    dark.fill({0, 0, 4, 4}, colour::Colour::grey(100), plain());
    dark.properties.alpha = alpha;
    std::string bytes = written(*dark.finish(), FileFormat::tiff);
    // The tag that tells what the last sample is.
    const std::string extra("\x52\x01\x03\0\x01\0\0\0", 8);
    // The value 1 declares that the colours are already multiplied by their alpha, while the
    // samples stay as written. The reader must divide them again: 100 * 255 / 128 is 199. The
    // search relies on the writer storing the tag in just this form.
    bytes[bytes.find(extra) + extra.size()] = 1;
    const auto read = raster::read(bytes);
    ASSERT_TRUE(read) << read.reason();
    EXPECT_EQ(plain().rgb((*read)->colourAt({1, 1})), (colour::Rgb{199, 199, 199})) << int(kind);
  }
}

/// Some programs write the colours of a table with 16 bits of which the lower 8 are zeros.
TEST(Files, WhiteOfAnyTableIsWhite) {
  Builder white = builder(Kind::palette, 4, 4);
  white.properties.palette = std::make_shared<const Palette>(std::vector{Rgb{255, 255, 255}});
  std::string bytes = written(*white.finish(), FileFormat::tiff);
  const std::string full("\xFF\xFF", 2);
  // Without a full value in the file the loop below would change nothing and the test would prove
  // nothing.
  ASSERT_NE(bytes.find(full), std::string::npos);
  // Numbers are stored with the low byte first, so clearing the first byte of a pair turns 0xFFFF
  // into 0xFF00. A reader that divides by 257 would get 254 from that, not 255. The search goes on
  // from the cleared byte, which can't match again, so the loop ends.
  for (std::size_t at = 0; (at = bytes.find(full, at)) != std::string::npos;) bytes[at] = 0;
  const auto read = raster::read(bytes);
  ASSERT_TRUE(read) << read.reason();
  EXPECT_EQ(plain().rgb((*read)->colourAt({1, 1})), (Rgb{255, 255, 255}));
}

/// As programs that render or measure write them: black, a middle grey and more than white.
TEST(Files, SamplesOf32BitsAreRead) {
  for (const bool isReal : {false, true}) {
    std::string file("II*\0", 4);
    // The directory starts at 20: 8 bytes of header and three samples of 4 bytes come before it.
    // The 8 and the 12 among the tags are the place and the length of those samples.
    appendNumber(file, 20u);
    // Whole numbers can't go beyond full white, so 2 is held at 1 and the middle becomes
    // 0x7FFF0000. Real numbers are stored bit for bit, and the reader has to limit the 2 itself.
    for (const float part : {0.0F, 0.5F, 2.0F})
      appendNumber(file, isReal ? std::bit_cast<std::uint32_t>(part)
                                : std::uint32_t(std::min(part, 1.0F) * 0xFFFF) << 16);
    const std::pair<std::uint32_t, std::uint32_t> tags[] = {
        {256, 3}, {257, 1}, {258, 32}, {259, 1},  {262, 1},
        {273, 8}, {277, 1}, {278, 1},  {279, 12}, {339, isReal ? 3 : 1}};
    file += {char(std::size(tags)), 0};
    // An entry is 12 bytes: the tag in the low half of the first number with the type, 4 for 32
    // bits, above it, then a count of one and the value. TIFF wants the tags in rising order.
    for (const auto& [tag, value] : tags)
      for (const std::uint32_t number : {tag | 4 << 16, 1u, value}) appendNumber(file, number);
    // No further directory follows.
    appendNumber(file, 0u);
    const auto read = raster::read(file);
    ASSERT_TRUE(read) << read.reason();
    for (const auto& [x, level] : {std::pair(0, 0), {1, 128}, {2, 255}})
      EXPECT_NEAR(plain().rgb((*read)->colourAt({x, 0})).red, level, 1) << isReal;
  }
}

/// Programs of Windows write a place for alpha, and often nothing into it.
TEST(Files, BitmapsWhoseAlphaIsEmptyAreSeen) {
  std::string file("BM");
  // The pixels start at 122, behind 14 bytes of file header and 108 of picture header, and two
  // pixels of 4 bytes make 130 in all. The last four numbers are the masks of red, green, blue and
  // alpha.
  for (const std::uint32_t number : {130u, 0u, 122u, 108u, 2u, 1u, 32u << 16 | 1, 3u, 8u, 0u, 0u,
                                     0u, 0u, 0xFF0000u, 0xFF00u, 0xFFu, 0xFF000000u})
    appendNumber(file, number);
  // The rest of the header is filled with zeros.
  file.resize(122);
  for (const int alpha : {0, 200}) {
    std::string bytes = file;
    for (const int each : {0, alpha}) appendNumber(bytes, 0x0000FFu | std::uint32_t(each) << 24);
    const auto read = raster::read(bytes);
    ASSERT_TRUE(read) << read.reason();
    // The first pixel is the same in both files. When both alphas are 0 the channel counts as
    // empty and the blue is shown opaque; when the second pixel has 200 the channel is real, and
    // the first is truly transparent.
    EXPECT_EQ((*read)->picture(0, plain())->row(0)[0], alpha ? 0 : 0xFF0000FF);
  }
}

TEST(Files, ProfilesStayWithThePicture) {
  Properties properties;
  properties.profile = colour::test::InkProfile::make();
  const ImagePtr ink = sample(Kind::cmyk)->with(properties);
  for (const FileFormat format : {FileFormat::jpeg, FileFormat::tiff}) {
    const auto read = raster::read(written(*ink, format));
    ASSERT_TRUE((*read)->properties().profile);
    // Compared byte by byte, so a profile that merely looks alike isn't enough.
    EXPECT_EQ((*read)->properties().profile->bytes(), properties.profile->bytes());
  }
  properties.profile = colour::Profile::sRgb();
  const auto read = raster::read(written(*sample(Kind::rgb)->with(properties), FileFormat::png));
  EXPECT_EQ((*read)->properties().profile->bytes(), properties.profile->bytes());
}

TEST(Files, PicturesAreWrittenWhateverProfileTheyCameWith) {
  // Many greys are made of photographs whose profile nobody took off.
  Properties properties;
  properties.profile = colour::Profile::sRgb();
  const ImagePtr grey = sample(Kind::grey)->with(properties);
  // A profile for three channels doesn't fit a picture of one, so with() leaves it out.
  EXPECT_FALSE(grey->properties().profile);
  // Others have some bytes too many.
  std::vector<std::uint8_t> longer = properties.profile->bytes();
  longer.resize(longer.size() + 3);
  properties.profile = *colour::Profile::read(longer);
  for (const ImagePtr& image : {grey, sample(Kind::rgb)->with(properties)}) {
    const auto read = raster::read(written(*image, FileFormat::png));
    ASSERT_TRUE(read);
    // The rgb picture must keep a profile in spite of the extra bytes; whether they are kept too
    // isn't asked.
    EXPECT_EQ((*read)->properties().profile != nullptr, image != grey);
  }
}

TEST(Files, InksStayInksOnPaper) {
  Builder image = *Builder::make(Kind::cmyk, {2, 1});
  image.fill({0, 0, 2, 1}, colour::Colour::cmyk(0, 0, 0, 100), plain());
  Builder alpha = *Builder::make(Kind::mask, {2, 1});
  // The left pixel is opaque and the right one hidden. JPEG has no alpha, so the hidden one must
  // become bare paper.
  alpha.row(0)[0] = 255;
  image.properties.alpha = alpha.finish();
  const auto read = raster::read(written(*image.finish(), FileFormat::jpeg, {100}));
  ASSERT_EQ((*read)->kind(), Kind::cmyk);
  // Bytes 3 and 7 are the black ink of the two pixels: full under the opaque one, none where paper
  // is seen.
  EXPECT_NEAR((*read)->row(0)[3], 255, 3);
  EXPECT_NEAR((*read)->row(0)[7], 0, 3);
}

TEST(Files, PicturesOfCamerasStandUpright) {
  const ImagePtr image = gradient(70, 50);
  // Nothing but the orientation.
  const std::string exif(
      "MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0"
      "\0\0\0\0",
      26);
  const auto with = [&](FileFormat format, std::size_t place, const std::string& block) {
    return written(*image, format, {100}).insert(place, block);
  };
  // The lengths are octal. 42 is 34: 2 for the length itself, 6 for the name with its zeros and 26
  // for the block; 32 is 26, as PNG counts the block alone. The four bytes added at the end for
  // PNG are the checksum, so a change to the block needs a new one.
  const std::string inJpeg("\xFF\xE1\0\042Exif\0\0", 10), inPng("\0\0\0\032eXIf", 8);
  // Behind the first mark, and behind the size.
  const std::string files[] = {with(FileFormat::jpeg, 2, inJpeg + exif),
                               with(FileFormat::png, 33, inPng + exif + "\xD6gKi")};
  for (const std::string& bytes : files) {
    const auto read = raster::read(bytes);
    ASSERT_TRUE(read.ok());
    EXPECT_LE(difference(**turned(*image, 1), **read), 2);
    // The header must give the size after turning, or callers would lay out the picture on its
    // side.
    EXPECT_EQ(readHeader(bytes)->size, (PixelSize{50, 70}));
  }
}

TEST(Files, PngFilesWhoseNumbersCountLightAreAsBrightAsTheySay) {
  // A whole chunk with its checksum. It goes in at 33, behind 8 bytes of signature and the 25 of
  // the first chunk, because PNG wants it before the palette and the pixels.
  const std::string countsLight("\0\0\0\4gAMA\0\x01\x86\xA0\x31\xE8\x96\x5F", 16);
  // So much of the light is half as bright.
  constexpr std::uint8_t light = 55;
  for (const Kind kind : {Kind::rgb, Kind::grey, Kind::rgb16, Kind::palette}) {
    Builder even = builder(Kind::rgb, 4, 4);
    even.fill({0, 0, 4, 4}, colour::Colour::rgb(light, light, light), plain());
    const ImagePtr image = *converted(*even.finish(), kind, plain());
    const auto read = raster::read(written(*image, FileFormat::png).insert(33, countsLight));
    ASSERT_TRUE(read) << read.reason();
    EXPECT_NEAR(plain().rgb((*read)->colourAt({1, 1})).green, 128, 2) << int(kind);
  }
}

TEST(Files, CutFilesAreFailures) {
  for (const FileFormat format : allFormats) {
    const std::string bytes = written(*gradient(200, 150), format);
    // The first part gives empty input. A cut file must fail with a reason, even when much of the
    // picture could still be read.
    for (const double part : {0.0, 0.01, 0.1, 0.5, 0.8}) {
      const auto length = static_cast<std::size_t>(part * double(bytes.size()));
      const auto read = raster::read(std::string_view(bytes).substr(0, length));
      EXPECT_FALSE(read.ok()) << int(format) << " cut at " << part;
      EXPECT_FALSE(read.reason().empty());
    }
  }
}

TEST(Files, DamagedAndLyingFilesNeitherCrashNorHang) {
  std::uint32_t state = 1;
  // The fixed start makes each run do the same damage, so a failure can be repeated. The low bits
  // are dropped because they repeat soonest in such a generator.
  const auto random = [&state] { return (state = state * 1664525 + 1013904223) >> 8; };
  const auto start = std::chrono::steady_clock::now();
  for (const FileFormat format : allFormats) {
    for (const Kind kind : {Kind::rgb, Kind::palette, Kind::cmyk}) {
      const std::string whole = written(*sample(kind, true), format, {80, true, true});
      for (int round = 0; round < 150; ++round) {
        std::string bytes = whole;
        // Half of the damage hits the header, where sizes stand.
        for (int i = 0; i < 4; ++i) {
          const std::size_t reach = i % 2 ? bytes.size() : std::min<std::size_t>(bytes.size(), 64);
          // The first 8 bytes stay whole so that the format can still be recognised and its reader
          // is reached. One value in three is 0xFF, which makes for huge sizes and lengths.
          bytes[8 + random() % (reach - 8)] = static_cast<char>(random() % 3 ? random() : 0xFF);
        }
        (void)readHeader(bytes);
        const auto read = raster::read(bytes);
        // A damaged file may still be read, but then the picture has to be usable as well.
        EXPECT_TRUE(!read || (*read)->picture(6, plain()));
      }
    }
  }
  // This covers 2250 files together. It catches readers that work far too long over a false size;
  // a true hang wouldn't get this far.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::minutes(2));
}

}  // namespace raster
