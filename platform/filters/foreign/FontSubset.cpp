#include "filters/foreign/FontSubset.h"

#include <hb-ot.h>
#include <hb-subset.h>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/drawing.h"

namespace foreign {

namespace {

hb_tag_t tagOf(const char* table) {
  return hb_tag_from_string(table, 4);
}

}  // namespace

bool hasTable(const fonts::Face& face, const char* table) {
  hb_blob_t* content = hb_face_reference_table(hb_font_get_face(face.shaper()), tagOf(table));
  const bool isThere = hb_blob_get_length(content) > 0;
  hb_blob_destroy(content);
  return isThere;
}

bool canEmbed(const fonts::Face& face) {
  const bool isInstance = face.index() >> 16 != 0;
  return !isInstance && face.embedding() != fonts::Embedding::forbidden &&
         (hasTable(face, "glyf") || hasTable(face, "CFF "));
}

Outcome<std::string> fontSubset(const fonts::Face& face, const std::vector<fonts::GlyphId>& glyphs,
                                const char* only) {
  const Result failure =
      Result::failure(filled(loadString(texts::exportFont), {std::string_view(face.family())}));
  hb_subset_input_t* input = hb_subset_input_create_or_fail();
  if (!input) return failure;
  for (const fonts::GlyphId glyph : glyphs) hb_set_add(hb_subset_input_glyph_set(input), glyph);
  hb_subset_input_set_flags(input, HB_SUBSET_FLAGS_RETAIN_GIDS | HB_SUBSET_FLAGS_NO_HINTING |
                                       HB_SUBSET_FLAGS_NOTDEF_OUTLINE);
  for (const char* table : {"GSUB", "GPOS", "GDEF", "name", "fvar", "gvar", "avar", "STAT", "HVAR",
                            "MVAR", "cvar", "DSIG"}) {
    hb_set_add(hb_subset_input_set(input, HB_SUBSET_SETS_DROP_TABLE_TAG), tagOf(table));
  }
  hb_face_t* subset = hb_subset_or_fail(hb_font_get_face(face.shaper()), input);
  hb_subset_input_destroy(input);
  if (!subset) return failure;
  hb_blob_t* blob =
      only ? hb_face_reference_table(subset, tagOf(only)) : hb_face_reference_blob(subset);
  unsigned size = 0;
  const char* bytes = hb_blob_get_data(blob, &size);
  std::string result(bytes, size);
  hb_blob_destroy(blob);
  hb_face_destroy(subset);
  return result;
}

}  // namespace foreign
