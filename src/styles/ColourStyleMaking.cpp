#include "module/styles/ColourStyleMaking.h"

#include <algorithm>
#include <unordered_set>

#include "base/Strings.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "names/texts/styles.h"
#include "panels/Swatch.h"

using colour::Colour;
using colour::Model;
using styles::ColourUse;

namespace {

/// A shade that differs no more than that from its style is no other colour.
constexpr int sameShade = 10;
/// Weaker hues are taken for greys. Of 255.
constexpr int weakestHue = 50;

class Maker {
 public:
  Maker(const WVGDoc& document, const AutoCreateOptions& options)
      : draft_(document), options_(options) {}

  void run(styles::ColourUses uses) {
    if (options_.convertsPaletteColours) {
      for (ColourUse& use : uses.process) use.colour = use.colour.inPalette(colour::noPalette);
    }
    if (options_.groupsShades) {
      groupGreys(uses.process);
      groupHues(uses.process);
      groupInks(uses.spot);
    } else {
      for (const ColourUse& use : uses.process) link(use, styleFor(use.colour));
      for (const ColourUse& use : uses.spot) link(use, styleFor(use.colour));
    }
  }

  MadeColourStyles take() {
    MadeColourStyles made{draft_.take(), std::move(styles_)};
    if (options_.fills) made.data.fills = document::fillsFollowing(made.data.styles, followed_);
    if (options_.outlines)
      made.data.outlines = document::outlinesFollowing(made.data.styles, followed_);
    return made;
  }

 private:
  /// The style of that colour, which may be there already.
  ColourStyleId styleFor(const Colour& colour, ColourStyleId parent = 0, std::string name = {}) {
    ColourStyleId id = draft_.add(colour, std::move(name), parent);
    if (id == 0) id = draft_.twin();
    if (std::ranges::count(styles_, id) == 0) styles_.push_back(id);
    return id;
  }

  void link(const ColourUse& use, ColourStyleId style) { followed_[use.used] = style; }

  /// A colour that hardly differs from the style's is that of the style itself.
  void addShade(const ColourUse& use, ColourStyleId parent) {
    const Colour& above = draft_.find(parent)->colour;
    const bool isSame =
        use.colour == above || (!above.isSpot() && styles::isHueWithin(use.hue, hueOf(above), 0) &&
                                styles::isShadeWithin(use.colour, above, sameShade, conversion_));
    link(use, isSame ? parent : styleFor(use.colour, parent));
  }

  int hueOf(const Colour& colour) const { return conversion_.convert(colour, Model::hsb)[0]; }

  void groupGreys(std::vector<ColourUse>& uses) {
    const auto rest = std::ranges::stable_partition(uses, [&](const ColourUse& use) {
      return conversion_.convert(use.colour, Model::hsb)[1] > weakestHue;
    });
    if (rest.empty()) return;
    const ColourStyleId greys =
        styleFor(Colour::cmyk(0, 0, 0, 50), 0, loadString(texts::colourStyleGreys));
    for (const ColourUse& use : rest) addShade(use, greys);
    sortShades(greys);
    uses.erase(rest.begin(), rest.end());
  }

  /// The colour with the most neighbours leads a group.
  void groupHues(std::vector<ColourUse>& uses) {
    while (!uses.empty()) {
      const auto neighbours = [&](const ColourUse& use) {
        return styles::neighboursOf(use, uses, options_.tolerance);
      };
      const ColourUse leader = *std::ranges::max_element(uses, {}, neighbours);
      const auto group = std::ranges::stable_partition(uses, [&](const ColourUse& use) {
        return !styles::isHueWithin(use.hue, leader.hue, options_.tolerance);
      });
      if (group.size() == 1) {
        link(leader, styleFor(leader.colour));
      } else {
        // At its strongest and brightest.
        const Colour pure{Model::hsb, {leader.hue, 255, 255, 0}};
        const ColourStyleId parent = styleFor(conversion_.convert(pure, leader.colour.model()));
        for (const ColourUse& use : group) addShade(use, parent);
        sortShades(parent);
      }
      uses.erase(group.begin(), group.end());
    }
  }

  void groupInks(const std::vector<ColourUse>& uses) {
    for (const ColourUse& use : uses) addShade(use, styleFor(use.colour.withTint(100)));
  }

  void sortShades(ColourStyleId parent) {
    draft_.sort(parent, [](const ColourStyle& a, const ColourStyle& b) {
      const colour::Conversion& conversion = swatches::conversion();
      return conversion.convert(a.colour, Model::grey)[0] <
             conversion.convert(b.colour, Model::grey)[0];
    });
  }

  ColourStyleDraft draft_;
  const AutoCreateOptions& options_;
  const colour::Conversion& conversion_ = swatches::conversion();
  std::vector<ColourStyleId> styles_;
  document::StyledColours followed_;
};

}  // namespace

styles::ColourUses coloursOfSelection(const WVGDoc& document, const AutoCreateOptions& options) {
  std::vector<fills::FillPtr> fills;
  std::vector<fills::OutlinePtr> outlines;
  std::unordered_set<const void*> seen;
  const auto note = [&](const fills::FillPtr& fill, const fills::OutlinePtr& outline) {
    if (options.fills && fill && seen.insert(fill.get()).second) fills.push_back(fill);
    if (options.outlines && outline && seen.insert(outline.get()).second)
      outlines.push_back(outline);
  };
  const document::Version& version = document.version();
  for (const document::NodeId id :
       objectsMeant(version, document::selectedNow(document), document::toChange)) {
    const document::Node& object = *version.find(id);
    note(object.fill, object.outline);
    if (!document::isText(object)) continue;
    const text::Story& story = *object.details->story;
    for (int i = 0; i < story.paragraphCount(); ++i) {
      for (const text::Run& run : story.paragraph(i).runs) {
        note(run.format->fill, run.format->outline);
      }
    }
  }
  return styles::colourUses(fills, outlines, swatches::conversion());
}

MadeColourStyles makeColourStyles(const WVGDoc& document, const styles::ColourUses& uses,
                                  const AutoCreateOptions& options) {
  Maker maker(document, options);
  maker.run(uses);
  return maker.take();
}
