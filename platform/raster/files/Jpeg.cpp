#include <csetjmp>
#include <cstdio>
#include <cstdlib>

// The library's header needs the two above.
#include <jpeglib.h>

#include <jerror.h>

#include "raster/files/Exif.h"
#include "raster/files/Formats.h"

namespace raster::files {

namespace {

/// Errors come as jumps, which must pass no object that needs its destructor: all calls stand in
/// functions given to run().
struct Errors : jpeg_error_mgr {
  std::jmp_buf place;

  Errors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr jpeg) { std::longjmp(of(jpeg).place, 1); };
    emit_message = [](j_common_ptr jpeg, int level) {
      if (level >= 0 || !jpeg->is_decompressor || jpeg->err->msg_code != JWRN_JPEG_EOF) return;
      const auto& reader = *reinterpret_cast<j_decompress_ptr>(jpeg);
      // The file has ended before the picture did. Many lack nothing but their end mark.
      if (reader.input_iMCU_row + 1 < reader.total_iMCU_rows) std::longjmp(of(jpeg).place, 1);
    };
  }

  static Errors& of(j_common_ptr jpeg) { return *static_cast<Errors*>(jpeg->err); }

  template <class Work>
  [[gnu::noinline]] bool run(Work work) {
    if (setjmp(place)) return false;
    work();
    return true;
  }
};

/// A small file can ask for the same picture to be refined for hours.
struct Watch : jpeg_progress_mgr {
  Watch() {
    progress_monitor = [](j_common_ptr jpeg) {
      constexpr int mostScans = 200;
      if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > mostScans) {
        std::longjmp(Errors::of(jpeg).place, 1);
      }
    };
  }
};

class Reader {
 public:
  Reader() {
    jpeg_.err = &errors_;
    isOpen_ = errors_.run([this] { jpeg_create_decompress(&jpeg_); });
    jpeg_.progress = &watch_;
  }
  Reader(const Reader&) = delete;
  Reader& operator=(const Reader&) = delete;
  ~Reader() {
    if (isOpen_) jpeg_destroy_decompress(&jpeg_);
  }

  Outcome<FileHeader> readStart(std::string_view bytes) {
    const bool isWhole = isOpen_ && errors_.run([&] {
      jpeg_mem_src(&jpeg_, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
      jpeg_save_markers(&jpeg_, JPEG_APP0 + 1, 0xFFFF);
      jpeg_save_markers(&jpeg_, JPEG_APP0 + 2, 0xFFFF);
      jpeg_read_header(&jpeg_, TRUE);
    });
    if (!isWhole) return damaged();

    FileHeader header;
    header.size = {int(jpeg_.image_width), int(jpeg_.image_height)};
    if (jpeg_.num_components == 1) {
      header.kind = Kind::grey;
      jpeg_.out_color_space = JCS_GRAYSCALE;
    } else if (jpeg_.num_components == 3) {
      header.kind = Kind::rgb;
      jpeg_.out_color_space = JCS_EXT_BGR;
    } else if (jpeg_.num_components == 4) {
      header.kind = Kind::cmyk;
      jpeg_.out_color_space = JCS_CMYK;
    } else {
      return unknownKind();
    }
    exif_ = findExif();
    if (exif_.horizontal > 0 && exif_.vertical > 0) {
      header.horizontal = Resolution::perMetre(exif_.horizontal);
      header.vertical = Resolution::perMetre(exif_.vertical);
    }
    const double unit = jpeg_.density_unit == 1 ? 1 / 0.0254 : jpeg_.density_unit == 2 ? 100 : 0;
    if (jpeg_.saw_JFIF_marker && unit > 0 && jpeg_.X_density > 0 && jpeg_.Y_density > 0) {
      header.horizontal = Resolution::perMetre(jpeg_.X_density * unit);
      header.vertical = Resolution::perMetre(jpeg_.Y_density * unit);
    }
    return header;
  }

  /// Halves, quarters and eighths take a part of the time. Answers how large the picture comes.
  PixelSize reduce(PixelSize size, int enough) {
    constexpr int smallest = 8;
    int part = 1;
    while (enough > 0 && part < smallest &&
           std::max(size.width, size.height) / (2 * part) >= enough) {
      part *= 2;
    }
    jpeg_.scale_num = 1;
    jpeg_.scale_denom = unsigned(part);
    return {(size.width + part - 1) / part, (size.height + part - 1) / part};
  }

  Result readPixels(Builder& image) {
    image.properties.profile = findProfile();
    const bool isWhole = errors_.run([&] {
      jpeg_.mem->max_memory_to_use = long(largestImage);
      jpeg_start_decompress(&jpeg_);
      while (jpeg_.output_scanline < jpeg_.output_height) {
        JSAMPROW row = image.row(int(jpeg_.output_scanline));
        jpeg_read_scanlines(&jpeg_, &row, 1);
      }
    });
    if (!isWhole) return damaged();
    // Inks were once written upside down, and everybody has kept to it.
    if (image.kind() == Kind::cmyk && jpeg_.saw_Adobe_marker) {
      for (int y = 0; y < image.size().height; ++y) {
        std::uint8_t* row = image.row(y);
        for (std::size_t i = 0; i < image.rowBytes(); ++i) row[i] = std::uint8_t(255 - row[i]);
      }
    }
    return {};
  }

  int orientation() const { return exif_.orientation; }

 private:
  Exif findExif() const {
    for (auto* marker = jpeg_.marker_list; marker; marker = marker->next) {
      if (marker->marker != JPEG_APP0 + 1) continue;
      const Exif exif = readExif({marker->data, marker->data_length});
      if (exif.orientation != 1 || exif.horizontal > 0) return exif;
    }
    return {};
  }

  colour::ProfilePtr findProfile() {
    JOCTET* data = nullptr;
    unsigned size = 0;
    if (!errors_.run([&] { jpeg_read_icc_profile(&jpeg_, &data, &size); }) || !data) return nullptr;
    const std::unique_ptr<JOCTET, decltype(&std::free)> owned(data, std::free);
    const auto profile = colour::Profile::read({data, data + size});
    return profile.ok() ? *profile : nullptr;
  }

  Errors errors_;
  Watch watch_;
  jpeg_decompress_struct jpeg_{};
  bool isOpen_ = false;
  Exif exif_;
};

}  // namespace

Outcome<FileHeader> readJpegHeader(std::string_view bytes) {
  Reader reader;
  auto header = reader.readStart(bytes);
  if (header && liesOnItsSide(reader.orientation())) {
    std::swap(header->size.width, header->size.height);
    std::swap(header->horizontal, header->vertical);
  }
  return header;
}

Outcome<ImagePtr> readJpeg(std::string_view bytes, int enough) {
  Reader reader;
  const auto header = reader.readStart(bytes);
  if (!header) return header.result();
  const PixelSize whole = header->size;
  const PixelSize size = reader.reduce(whole, enough);
  auto image = Builder::make(header->kind, size);
  if (!image) return image.result();
  // As large on the page as the whole picture.
  image->properties.horizontal =
      Resolution::perMetre(header->horizontal.perMetre() * size.width / whole.width);
  image->properties.vertical =
      Resolution::perMetre(header->vertical.perMetre() * size.height / whole.height);
  if (const Result read = reader.readPixels(*image); !read) return read;
  return upright(image->finish(), reader.orientation());
}

Outcome<std::string> writeJpeg(const Image& image, const WriteOptions& options) {
  Errors errors;
  jpeg_compress_struct jpeg{};
  jpeg.err = &errors;
  unsigned char* data = nullptr;
  unsigned long size = 0;
  const colour::Profile* profile = image.properties().profile.get();
  const bool isCmyk = image.kind() == Kind::cmyk;
  std::vector<std::uint8_t> inverted(isCmyk ? image.rowBytes() : 0);
  const auto perInch = [](Resolution resolution) {
    return static_cast<UINT16>(std::clamp(resolution.perInch() + 0.5, 1.0, 65535.0));
  };

  const bool isWhole = errors.run([&] {
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, &data, &size);
    jpeg.image_width = JDIMENSION(image.width());
    jpeg.image_height = JDIMENSION(image.height());
    jpeg.input_components = image.planes();
    jpeg.in_color_space = isCmyk ? JCS_CMYK : image.planes() == 3 ? JCS_EXT_BGR : JCS_GRAYSCALE;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, std::clamp(options.quality, 1, 100), TRUE);
    // Fine coloured lines fray when colours are kept at half the resolution.
    if (options.quality >= 90)
      jpeg.comp_info[0].h_samp_factor = jpeg.comp_info[0].v_samp_factor = 1;
    if (options.interlaced) jpeg_simple_progression(&jpeg);
    jpeg.density_unit = 1;
    jpeg.X_density = perInch(image.properties().horizontal);
    jpeg.Y_density = perInch(image.properties().vertical);
    // Files of inks need both marks: one for the resolution, the other for how ink is counted.
    jpeg.write_JFIF_header = TRUE;
    jpeg_start_compress(&jpeg, TRUE);
    if (profile) {
      jpeg_write_icc_profile(&jpeg, profile->bytes().data(), unsigned(profile->bytes().size()));
    }
    for (int y = 0; y < image.height(); ++y) {
      auto* row = const_cast<JSAMPROW>(image.row(y));
      if (isCmyk) {
        for (std::size_t i = 0; i < inverted.size(); ++i) inverted[i] = std::uint8_t(255 - row[i]);
        row = inverted.data();
      }
      jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
  });
  jpeg_destroy_compress(&jpeg);
  const std::unique_ptr<unsigned char, decltype(&std::free)> owned(data, std::free);
  if (!isWhole) return Result::failure("The picture could not be written as JPEG.");
  return std::string(reinterpret_cast<const char*>(data), size);
}

}  // namespace raster::files
