// Fits objects into a frame of four bent sides.
#pragma once

#include "base/Each.h"
#include "document/Framing.h"
#include "document/Operation.h"
#include "document/operations/Bending.h"

namespace effects {

struct Envelope {
  /// In which directions places follow the frame. The numbers stand in files and macros.
  enum class Mode : std::uint8_t { horizontal, vertical, both };

  Mode mode = Mode::both;
  /// Straight lines stay straight between the images of their ends.
  bool keepsLines = false;
  /// Of the objects before.
  Rect box{0, 0, 0, 0};
  /// Open paths, from left to right and from bottom to top. Neighbours share their corner.
  geometry::Path bottom, top, left, right;

  friend bool operator==(const Envelope&, const Envelope&) = default;
  friend constexpr Mode lastValue(Mode) { return Mode::both; }

  /// A frame that changes nothing: its sides are curves that can be pulled.
  static Envelope of(const Rect& box);
  /// One of the delivered forms, from 1.
  static constexpr int presets = 8;
  static Envelope preset(int number, const Rect& box);
  /// The outline itself, cut where it comes nearest to the corners of its box; none for one that
  /// does not run around them.
  static std::optional<Envelope> along(const geometry::Path& outline);
  /// The same form around another box.
  Envelope fitted(const Rect& other) const;
  bool isPossible() const;
};

template <class Record, class Visit>
requires std::is_same_v<std::remove_const_t<Record>, Envelope>
void visitFields(Record& r, Visit visit) {
  visit(1, r.mode);
  visit(2, r.keepsLines);
  visit(3, r.box.left);
  visit(4, r.box.top);
  visit(5, r.box.right);
  visit(6, r.box.bottom);
  visit(7, r.bottom);
  visit(8, r.top);
  visit(9, r.left);
  visit(10, r.right);
}
Envelope bounded(Envelope envelope);
/// Another form of the sides comes around the envelope's own box.
void takeOver(Envelope& own, const Envelope& shown, const Envelope& wanted);

class EnvelopeEffect final
    : public document::EffectOf<Envelope, document::EffectKind::envelope, document::BendEffect>,
      public document::Framing {
 public:
  using EffectOf::EffectOf;
  geometry::Path bend(const geometry::Path& path, double tolerance) const override;
  document::EffectPtr filledBy(const Rect& now, const Rect& before) const override;
};

/// Of an object, or of the first one in a group.
std::optional<Envelope> envelopeOf(const document::Version& version, const document::Node& node);

}  // namespace effects

struct IDrawEnvelopeData {
  static constexpr IID iid = "{FB1BC648-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::envelope};
  Each<effects::Envelope> each = Each<effects::Envelope>();
  /// Another one on top of the last, for all: `each` makes it of the frame that fits the objects.
  bool isNew = false;
  /// Of that frame, from 1; 0 for plain sides.
  int preset = 0;
  double tolerance = 0;
};

/// Puts one frame around all objects. With a preset, or without a box, only its mode is taken from
/// `envelope`.
Result LogEnvelopeAdd(const document::Subject& objects, const effects::Envelope& envelope = {},
                      int preset = 0);
Result LogEnvelopeEdit(const document::Subject& objects, const Each<effects::Envelope>& each,
                       double tolerance = 0);
Result LogEnvelopeClear(const document::Subject& objects);

/// Makes the effect known. Once, before any drawing is read.
void InitializeEnvelopeEffect();
