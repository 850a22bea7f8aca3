// The colour styles of a drawing while they are being changed: with their names, their shades and
// what may not stand twice. A change that is refused has changed nothing.
//
//   ColourStyleDraft draft(document);
//   if (draft.recolour(steel, colour)) LogColorStylesUpdate(document, draft.take());
#pragma once

#include "document/operations/ColourStyles.h"
#include "module/docview/WVGDoc.h"

using styles::ColourStyle;
using styles::ColourStyleId;

/// Which way the shades of a colour go.
enum class ShadeWay { lighter = 0, darker = 1, both = 2 };

struct ShadeSeries {
  ShadeWay way = ShadeWay::lighter;
  /// How much of the range is left out, in percent: 100 for shades that hardly differ.
  int similarity = 0;
  int number = 1;
};

/// From the darkest of them on, without the colour itself.
std::vector<colour::Colour> shadesOf(const colour::Colour& colour, const ShadeSeries& series,
                                     const colour::Conversion& conversion);

class ColourStyleDraft {
 public:
  explicit ColourStyleDraft(const WVGDoc& document);

  const styles::ColourStyles& all() const { return styles_; }
  const ColourStyle* find(ColourStyleId id) const { return styles_.find(id); }
  /// The changed styles, for an operation.
  document::ColourStylesData take() const;

  /// Without a name it is called after its colour. 0 where a style with this colour and this name
  /// stands there already: see twin().
  ColourStyleId add(const colour::Colour& colour, std::string name = {}, ColourStyleId parent = 0);
  /// One of another drawing, with its shades. 0 where its twin stands here.
  ColourStyleId copy(const ColourStyle& style);
  /// One of this drawing, under another name.
  ColourStyleId duplicate(ColourStyle style);
  /// Those that are there already are passed over.
  void addShades(ColourStyleId parent, const std::vector<colour::Colour>& colours);
  /// Shades follow. A name that was made from the colour is made again, unless another one comes.
  bool recolour(ColourStyleId id, const colour::Colour& colour, const std::string& name = {});
  /// An empty name, and the colour's own in its palette, stand for one that is made.
  bool rename(ColourStyleId id, const std::string& name);
  /// It becomes a shade of another style, with its own shades beside it, and takes over the hue.
  /// Without a parent it becomes a style of its own.
  bool move(ColourStyleId id, ColourStyleId parent, ColourStyleId before = 0);
  bool remove(ColourStyleId id) { return styles_.remove(id); }

  using Before = bool (*)(const ColourStyle& a, const ColourStyle& b);
  /// The shades of a style, or all styles for 0.
  void sort(ColourStyleId parent, Before isBefore);

  /// What stood in the way of the last change that was refused.
  ColourStyleId twin() const { return twin_; }

 private:
  void nameAnew(ColourStyleId id);
  bool hasTwin(ColourStyleId id);

  styles::ColourStyles styles_;
  const colour::Conversion& conversion_;
  ColourStyleId twin_ = 0;
};
