#include "fonts/WebFont.h"
#include "base/Destroy.h"

#include <hb-subset.h>
#include <hb.h>
#include <woff2/encode.h>

#include <cerrno>
#include <cstring>
#include <memory>

namespace fonts {

namespace {

using Blob = std::unique_ptr<hb_blob_t, Destroy<&hb_blob_destroy>>;

std::string_view bytesOf(const Blob& blob) {
  unsigned size = 0;
  const char* const bytes = hb_blob_get_data(blob.get(), &size);
  return {bytes, size};
}

/// What the font's maker says beside Face::embedding().
struct Terms {
  bool forbidsParts = false;
  bool onlyPictures = false;
};

Terms termsOf(const Face& face) {
  const Blob table(
      hb_face_reference_table(hb_font_get_face(face.shaper()), HB_TAG('O', 'S', '/', '2')));
  const std::string_view bytes = bytesOf(table);
  constexpr std::size_t place = 8;
  const int flags = bytes.size() > place ? static_cast<unsigned char>(bytes[place]) : 0;
  return {.forbidsParts = (flags & 0x01) != 0, .onlyPictures = (flags & 0x02) != 0};
}

}  // namespace

Outcome<std::string> webFont(const Face& face, const std::u32string& letters) {
  const Terms terms = termsOf(face);
  if (face.embedding() == Embedding::forbidden || terms.onlyPictures)
    return Result::failure(std::strerror(EPERM), EPERM);
  const Result failure = Result::failure(std::strerror(EIO), EIO);
  const std::unique_ptr<hb_subset_input_t, Destroy<&hb_subset_input_destroy>> input(
      hb_subset_input_create_or_fail());
  if (!input) return failure;
  hb_set_t* const wanted = hb_subset_input_unicode_set(input.get());
  if (terms.forbidsParts) {
    hb_set_invert(wanted);
  } else {
    for (const char32_t letter : letters) hb_set_add(wanted, letter);
  }
  const std::unique_ptr<hb_face_t, Destroy<&hb_face_destroy>> subset(
      hb_subset_or_fail(hb_font_get_face(face.shaper()), input.get()));
  if (!subset) return failure;
  const Blob blob(hb_face_reference_blob(subset.get()));
  const std::string_view font = bytesOf(blob);
  const auto* const data = reinterpret_cast<const std::uint8_t*>(font.data());
  std::string packed(woff2::MaxWOFF2CompressedSize(data, font.size()), '\0');
  std::size_t size = packed.size();
  if (!woff2::ConvertTTFToWOFF2(data, font.size(), reinterpret_cast<std::uint8_t*>(packed.data()),
                                &size))
    return failure;
  packed.resize(size);
  return packed;
}

}  // namespace fonts
