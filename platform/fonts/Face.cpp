#include "fonts/Face.h"

#include <hb-ot.h>
#include <hb.h>

#include <atomic>
#include <cmath>
#include <deque>
#include <mutex>
#include <utility>
#include <vector>

#include "base/Destroy.h"
#include "base/Text.h"

namespace fonts {

namespace {

using Blob = std::unique_ptr<hb_blob_t, Destroy<hb_blob_destroy>>;
using FaceTables = std::unique_ptr<hb_face_t, Destroy<hb_face_destroy>>;
using Shaper = std::unique_ptr<hb_font_t, Destroy<hb_font_destroy>>;
using DrawFunctions = std::unique_ptr<hb_draw_funcs_t, Destroy<hb_draw_funcs_destroy>>;

Point at(float x, float y) {
  return {toUnit(x), toUnit(y)};
}

/// Turns what HarfBuzz draws into a path.
const DrawFunctions& pathFunctions() {
  static const DrawFunctions functions = [] {
    DrawFunctions made(hb_draw_funcs_create());
    hb_draw_funcs_set_move_to_func(
        made.get(),
        [](hb_draw_funcs_t*, void* path, hb_draw_state_t*, float x, float y, void*) {
          static_cast<geometry::Path*>(path)->moveTo(at(x, y));
        },
        nullptr, nullptr);
    hb_draw_funcs_set_line_to_func(
        made.get(),
        [](hb_draw_funcs_t*, void* path, hb_draw_state_t*, float x, float y, void*) {
          static_cast<geometry::Path*>(path)->lineTo(at(x, y));
        },
        nullptr, nullptr);
    hb_draw_funcs_set_cubic_to_func(
        made.get(),
        [](hb_draw_funcs_t*, void* path, hb_draw_state_t*, float x1, float y1, float x2, float y2,
           float x3, float y3, void*) {
          static_cast<geometry::Path*>(path)->curveTo(at(x1, y1), at(x2, y2), at(x3, y3));
        },
        nullptr, nullptr);
    hb_draw_funcs_set_close_path_func(
        made.get(),
        [](hb_draw_funcs_t*, void* path, hb_draw_state_t*, void*) {
          static_cast<geometry::Path*>(path)->close();
        },
        nullptr, nullptr);
    hb_draw_funcs_make_immutable(made.get());
    return made;
  }();
  return functions;
}

/// Each outline once: made under a lock, read without one.
class Outlines {
 public:
  explicit Outlines(std::size_t count) : ready_(count) {}

  const Outline& of(hb_font_t* shaper, GlyphId glyph) {
    static const Outline nothing;
    if (glyph >= ready_.size()) return nothing;
    if (const Outline* outline = ready_[glyph].load(std::memory_order_acquire)) return *outline;

    Outline outline;
    hb_font_get_glyph_shape(shaper, glyph, pathFunctions().get(), &outline.path);
    outline.box = outline.path.pointBox();
    const std::lock_guard lock(mutex_);
    if (const Outline* other = ready_[glyph].load(std::memory_order_relaxed)) return *other;
    const Outline& kept = outlines_.emplace_back(std::move(outline));
    ready_[glyph].store(&kept, std::memory_order_release);
    return kept;
  }

 private:
  std::vector<std::atomic<const Outline*>> ready_;
  std::mutex mutex_;
  std::deque<Outline> outlines_;
};

std::string nameOf(hb_face_t* face, hb_ot_name_id_t id) {
  const hb_language_t english = hb_language_from_string("en", -1);
  const unsigned length = hb_ot_name_get_utf8(face, id, english, nullptr, nullptr);
  std::string name(length + 1, '\0');
  unsigned room = length + 1;
  hb_ot_name_get_utf8(face, id, english, &room, name.data());
  name.resize(length);
  return name;
}

/// The permissions stand in bits 1 to 3 of the fifth number of the font's "OS/2" table. Where
/// several are given the widest holds.
Embedding embeddingOf(hb_face_t* face) {
  const Blob table(hb_face_reference_table(face, HB_TAG('O', 'S', '/', '2')));
  unsigned size = 0;
  const char* bytes = hb_blob_get_data(table.get(), &size);
  if (size < 10) return Embedding::free;
  const int permissions = static_cast<unsigned char>(bytes[9]) & 0x0E;
  if (permissions == 0) return Embedding::free;
  if (permissions & 0x08) return Embedding::editing;
  return permissions & 0x04 ? Embedding::viewing : Embedding::forbidden;
}

Metrics metricsOf(hb_font_t* font) {
  const auto metric = [&](hb_ot_metrics_tag_t tag) {
    hb_position_t value = 0;
    hb_ot_metrics_get_position_with_fallback(font, tag, &value);
    return value;
  };
  return {.ascent = metric(HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER),
          .descent = metric(HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER),
          .lineGap = metric(HB_OT_METRICS_TAG_HORIZONTAL_LINE_GAP),
          .capitalHeight = metric(HB_OT_METRICS_TAG_CAP_HEIGHT),
          .xHeight = metric(HB_OT_METRICS_TAG_X_HEIGHT)};
}

Style styleOf(hb_font_t* font) {
  const float weight = hb_style_get_value(font, HB_STYLE_TAG_WEIGHT);
  return {.weight = std::clamp(int(std::lround(weight / 100)) * 100, 100, 900),
          .italic = hb_style_get_value(font, HB_STYLE_TAG_ITALIC) > 0 ||
                    hb_style_get_value(font, HB_STYLE_TAG_SLANT_ANGLE) != 0};
}

}  // namespace

struct Face::Parts {
  std::string file;
  std::uint32_t index;
  Blob blob;
  Shaper shaper;
  std::string family;
  std::string postScriptName;
  Style style;
  Embedding embedding;
  Metrics metrics;
  std::uint32_t glyphCount;
  Outlines outlines;
  std::once_flag verticalFormsChecked{};
  bool hasSoundVerticalForms = true;
};

Outcome<std::shared_ptr<const Face>> Face::open(const std::string& file, std::uint32_t index) {
  Blob blob(hb_blob_create_from_file_or_fail(file.c_str()));
  if (!blob) return Result::failure(filled("The font file %1 cannot be read.", {file}));
  const std::uint32_t member = index & 0xFFFF;
  if (member >= hb_face_count(blob.get())) {
    return Result::failure(filled("The file %1 holds no font that can be used.", {file}));
  }
  const FaceTables tables(hb_face_create(blob.get(), member));
  const std::uint32_t glyphCount = hb_face_get_glyph_count(tables.get());
  if (glyphCount == 0) return Result::failure(filled("The font %1 has no letters.", {file}));

  Shaper shaper(hb_font_create(tables.get()));
  hb_font_set_scale(shaper.get(), em, em);
  if (const std::uint32_t instance = index >> 16; instance > 0) {
    hb_font_set_var_named_instance(shaper.get(), instance - 1);
  }
  hb_font_make_immutable(shaper.get());

  std::string family = nameOf(tables.get(), HB_OT_NAME_ID_TYPOGRAPHIC_FAMILY);
  if (family.empty()) family = nameOf(tables.get(), HB_OT_NAME_ID_FONT_FAMILY);
  hb_font_t* const font = shaper.get();
  return std::shared_ptr<const Face>(new Face(std::unique_ptr<Parts>(
      new Parts{.file = file,
                .index = index,
                .blob = std::move(blob),
                .shaper = std::move(shaper),
                .family = std::move(family),
                .postScriptName = nameOf(tables.get(), HB_OT_NAME_ID_POSTSCRIPT_NAME),
                .style = styleOf(font),
                .embedding = embeddingOf(tables.get()),
                .metrics = metricsOf(font),
                .glyphCount = glyphCount,
                .outlines = Outlines(glyphCount)})));
}

Face::Face(std::unique_ptr<Parts> parts) : parts_(std::move(parts)) {}
Face::~Face() = default;

const std::string& Face::file() const {
  return parts_->file;
}
std::uint32_t Face::index() const {
  return parts_->index;
}

std::span<const char> Face::data() const {
  unsigned size = 0;
  const char* bytes = hb_blob_get_data(parts_->blob.get(), &size);
  return {bytes, size};
}

const std::string& Face::family() const {
  return parts_->family;
}
const std::string& Face::postScriptName() const {
  return parts_->postScriptName;
}
Style Face::style() const {
  return parts_->style;
}
Embedding Face::embedding() const {
  return parts_->embedding;
}
const Metrics& Face::metrics() const {
  return parts_->metrics;
}
std::uint32_t Face::glyphCount() const {
  return parts_->glyphCount;
}

GlyphId Face::glyph(char32_t character) const {
  hb_codepoint_t glyph = 0;
  hb_font_get_nominal_glyph(parts_->shaper.get(), character, &glyph);
  return glyph;
}

std::u32string Face::someCharacters(std::size_t most) const {
  const std::unique_ptr<hb_set_t, Destroy<hb_set_destroy>> all(hb_set_create());
  hb_face_collect_unicodes(hb_font_get_face(shaper()), all.get());
  // Most fonts of other scripts have some digits and marks of punctuation before their own.
  constexpr hb_codepoint_t beyondPunctuation = 0x2100;
  std::u32string letters, signs, others;
  for (hb_codepoint_t c = U' '; letters.size() < most && hb_set_next(all.get(), &c);) {
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    const bool isLetter = kind == HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER ||
                          kind == HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER ||
                          kind == HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER;
    std::u32string& found = isLetter ? letters : c >= beyondPunctuation ? signs : others;
    if (found.size() < most && advance(glyph(c)) > 0 && !outline(glyph(c)).path.isEmpty())
      found += c;
  }
  return (letters + signs + others).substr(0, most);
}

std::int32_t Face::advance(GlyphId glyph) const {
  return hb_font_get_glyph_h_advance(parts_->shaper.get(), glyph);
}

const Outline& Face::outline(GlyphId glyph) const {
  return parts_->outlines.of(parts_->shaper.get(), glyph);
}

bool Face::hasSoundVerticalForms() const {
  std::call_once(parts_->verticalFormsChecked, [this] {
    // A comma stays a small sign when lines run down.
    constexpr hb_codepoint_t comma = 0x3001;
    const GlyphId usual = glyph(comma);
    if (usual == 0) return;
    const std::unique_ptr<hb_buffer_t, Destroy<hb_buffer_destroy>> buffer(hb_buffer_create());
    hb_buffer_add_codepoints(buffer.get(), &comma, 1, 0, 1);
    hb_buffer_set_direction(buffer.get(), HB_DIRECTION_TTB);
    hb_buffer_set_script(buffer.get(), HB_SCRIPT_HAN);
    hb_shape(shaper(), buffer.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
    if (count != 1) return;
    const Rect small = outline(usual).box;
    const Rect vertical = outline(infos[0].codepoint).box;
    parts_->hasSoundVerticalForms =
        vertical.height() <= 2 * small.height() && vertical.width() <= 2 * small.width();
  });
  return parts_->hasSoundVerticalForms;
}

hb_font_t* Face::shaper() const {
  return parts_->shaper.get();
}

}  // namespace fonts
