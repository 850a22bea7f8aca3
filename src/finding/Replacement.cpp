/*
 * Replaces colours, colour models, outlines or letter formats in objects, and tells beforehand
 * which objects would alter. A replacement becomes one `Change`, which hands back the same fill or
 * outline pointer where nothing alters, so callers compare pointers to learn whether there is
 * work. The test from `changes` and the run in `ApplyReplacement` put the same questions to it.
 * When several objects are recoloured, `recolourStyles` has to come first: it settles which colour
 * styles turn with their followers and tells the change so through `keep`. Objects are judged as
 * they stood when the run began, while results go into the draft.
 */
#include "module/finding/Replacement.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "base/Strings.h"
#include "colour/Black.h"
#include "colour/WAppColorInfo.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/operations/ColourStyles.h"
#include "fills/Relaying.h"
#include "module/app/WVGApp.h"
#include "module/finding/LetterSearch.h"
#include "module/finding/LookTest.h"
#include "module/selection/NodeTests.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/finding.h"
#include "panels/ColourNames.h"
#include "styles/ColourStyles.h"
#include "text/AlikeLetters.h"
#include "text/Sizes.h"

using document::Draft;
using document::Node;
using document::PathType;
using document::Version;

namespace finding {

namespace {

/// What comes of fills, outlines and formats; the same as before where nothing is to be replaced.
class Change {
 public:
  virtual ~Change() = default;
  virtual bool concerns(const Node&) const { return true; }
  virtual fills::FillPtr now(const fills::FillPtr& fill) { return fill; }
  virtual fills::OutlinePtr now(const fills::OutlinePtr& outline, const Matrix&) { return outline; }
  /// Those that were made from an object, or from a group, and are others then.
  virtual document::Effects effectsOn(const Version&, const Node&) const { return {}; }
  virtual bool concerns(const Node& /*text*/, const text::Paragraph&) const { return true; }
  // Writes into the format it is given and says whether that made a difference, so a caller that
  // merely asks must pass a copy.
  virtual bool reformat(text::CharacterFormat&, const Matrix&) { return false; }
  /// Nothing for a paragraph that stays as it is.
  virtual std::optional<text::Alignment> realign(const Node& /*text*/,
                                                 const text::Paragraph&) const {
    return std::nullopt;
  }
};

/// Gives colours their successors. Each fill and each outline is looked at once.
class Recolouring : public Change {
 public:
  using Next = std::function<colour::Colour(const colour::Colour&)>;
  /// A shadow is printed with all else, but doesn't take over the colour of what throws it.
  Recolouring(const ColourPlaces& places, bool inShadows, Next next)
      : places_(places), inShadows_(inShadows), next_(std::move(next)) {}

  // Lets `recolourStyles` give a style the same successor that its followers get.
  colour::Colour next(const colour::Colour& colour) const { return next_(colour); }
  /// These get the new colour themselves, so that what follows them goes on doing so.
  void keep(std::unordered_set<styles::ColourStyleId> styles) {
    kept_ = std::move(styles);
    // What `followersAfter` put into the caches was worked out while no style was kept, so its
    // links to styles are cut. Those entries have to go, or followers of the kept styles would
    // lose them after all.
    fills_.clear();
    outlines_.clear();
  }

  bool concerns(const Node& object) const override {
    return selection::showsOutline(object) &&
           (object.pathType != PathType::bitmap || places_.inBitmaps);
  }

  fills::FillPtr now(const fills::FillPtr& fill) override {
    if (places_.inOutlines || !fill || !isMeant(fill->kind())) return fill;
    // The fill is entered as its own successor first, so one that doesn't change is also looked up
    // from then on. Objects that shared a fill share the new one too. The key holds on to the old
    // fill, so its address can't come to stand for another while the entry lasts.
    const auto [known, isNew] = fills_.try_emplace(fill, fill);
    if (!isNew) return known->second;
    auto after = std::make_shared<fills::Fill>(*fill);
    for (std::size_t slot = 0; colour::Colour* const colour = after->colour(slot); ++slot) {
      const colour::Colour next = next_(*colour);
      // A colour that stays keeps its link to a style as well.
      if (next == *colour) continue;
      *colour = next;
      // Style 0 means none. A slot that follows style 7 goes on following it if 7 was given to
      // `keep`; otherwise it gets the new colour and 0, as the style still has the old one.
      if (!kept_.contains(after->styleOf(slot))) after->setStyleOf(slot, 0);
    }
    // If no slot changed, the copy is dropped and the original pointer stands, which tells callers
    // that there is nothing to do.
    if (!(*after == *fill)) known->second = std::move(after);
    return known->second;
  }

  fills::OutlinePtr now(const fills::OutlinePtr& outline, const Matrix&) override {
    if (!places_.inOutlines || !outline || outline->isNone()) return outline;
    const auto [known, isNew] = outlines_.try_emplace(outline, outline);
    if (!isNew) return known->second;
    const colour::Colour next = next_(outline->colour);
    // The entry made above already maps the outline to itself, so it is right for later calls too.
    if (next == outline->colour) return outline;
    auto after = std::make_shared<fills::Outline>(*outline);
    after->colour = next;
    if (!kept_.contains(after->colourStyle)) after->colourStyle = 0;
    return known->second = std::move(after);
  }

  document::Effects effectsOn(const Version& version, const Node& node) const override {
    using document::ColourFor;
    // Lines are meant when outlines are recoloured, and the rest when fills are. With `inOutlines`
    // off, a colour for lines gives false == true and stays; one for a shadow gives false == false
    // and then depends on `inShadows_`. With `inOutlines` on, shadows are left alone whatever that
    // says.
    return recoloured(version, node, [this](const colour::Colour& colour, ColourFor what) {
      const bool isMeant = places_.inOutlines == (what == ColourFor::lines) &&
                           (what != ColourFor::shadow || inShadows_);
      return isMeant ? next_(colour) : colour;
    });
  }

 private:
  bool isMeant(fills::FillKind kind) const {
    // Kinds other than these two pass whatever the settings.
    return (kind != fills::FillKind::fountain || places_.inFountains) &&
           (kind != fills::FillKind::dotPattern || places_.inPatterns);
  }

  const ColourPlaces places_;
  const bool inShadows_;
  const Next next_;
  // Empty until `keep` is called, and then each changed colour is cut off from its style.
  std::unordered_set<styles::ColourStyleId> kept_;
  std::unordered_map<fills::FillPtr, fills::FillPtr> fills_;
  std::unordered_map<fills::OutlinePtr, fills::OutlinePtr> outlines_;
};

class NewOutline : public Change {
 public:
  NewOutline(const OutlineReplacement& what, const Version& version)
      : what_(what), tolerance_(outlineTolerance(version)) {}

  bool concerns(const Node& object) const override { return selection::showsOutline(object); }

  fills::OutlinePtr now(const fills::OutlinePtr& outline, const Matrix& transformation) override {
    if (!outline || outline->isNone()) return outline;
    // The cache knows an outline by its pointer alone, so it serves only where the transformation
    // of the object has no say. A pen that scales, or a replacement that sets scaling, is worked
    // out afresh for each object.
    const bool isFree = !outline->scalesWithObject && !what_.to.scalesWithObject.isOn;
    if (!isFree) return changed(outline, transformation);
    const auto [known, isNew] = outlines_.try_emplace(outline);
    if (isNew) known->second = changed(outline, transformation);
    return known->second;
  }

 private:
  fills::OutlinePtr changed(const fills::OutlinePtr& outline, const Matrix& toPage) const {
    // The width is compared as it appears on the page, since a scaling pen of one stored width
    // looks different in objects of different scale.
    const bool isMeant = (!what_.from.width.isOn || compares(fills::widthOnPage(outline, toPage),
                                                             what_.from.width, tolerance_)) &&
                         holds(what_.from.scalesWithObject, outline->scalesWithObject) &&
                         holds(what_.from.overprints, outline->overprints);
    if (!isMeant) return outline;
    // The wanted width is one on the page too, so the pen is taken into page terms, changed there
    // and taken back into those of the object.
    fills::Outline now = fills::penOnPage(*outline, toPage);
    // Where the transformation has a scale of zero, the pen is set not to scale even if scaling
    // was asked for.
    if (what_.to.scalesWithObject.isOn)
      now.scalesWithObject = what_.to.scalesWithObject.value && toPage.meanScale() > 0;
    if (what_.to.overprints.isOn) now.overprints = what_.to.overprints.value;
    if (what_.to.width.isOn) now.width = what_.to.width.value;
    now = fills::penInObject(now, *outline, toPage);
    // A pen that comes out equal goes back as the old pointer, or the object would count as
    // changed.
    return now == *outline ? outline : std::make_shared<const fills::Outline>(std::move(now));
  }

  const OutlineReplacement what_;
  const double tolerance_;
  std::unordered_map<fills::OutlinePtr, fills::OutlinePtr> outlines_;
};

class NewLetters : public Change {
 public:
  explicit NewLetters(const LetterReplacement& what) : what_(what) {}

  bool concerns(const Node& object) const override { return document::isText(object); }

  bool concerns(const Node& text, const text::Paragraph& paragraph) const override {
    // Without a wish for the alignment, paragraphs of any alignment will do.
    return !what_.from.alignment.isOn || alignmentOf(text, paragraph) == what_.from.alignment.value;
  }

  bool reformat(text::CharacterFormat& letters, const Matrix& transformation) override {
    // Types are compared before and after because a type may suit and yet have all that is asked
    // for already. Setting 12 points where there are 12 is no change.
    const auto before = letters.types;
    // Words of another script have a type of their own, whatever language was chosen for them.
    for (text::Type& type : letters.types)
      if (suits(what_.from, type, transformation)) reset(type, transformation);
    return letters.types != before;
  }

  // Alignment belongs to the whole paragraph, so one run that suits is enough: if a paragraph has
  // runs of 12 and 18 points and 12 is looked for, all of it is realigned. One that already has
  // the wanted alignment gives nothing.
  std::optional<text::Alignment> realign(const Node& text,
                                         const text::Paragraph& paragraph) const override {
    const text::Alignment wanted = what_.to.alignment.value;
    const auto isMeant = [&](const text::Run& run) {
      return suits(what_.from, *run.format, text.transformation);
    };
    if (!what_.to.alignment.isOn || alignmentOf(text, paragraph) == wanted ||
        std::ranges::none_of(paragraph.runs, isMeant)) {
      return std::nullopt;
    }
    return wanted;
  }

 private:
  // Touches just the attributes that are switched on in `to`; the others keep their values, even
  // where `from` asked for them.
  void reset(text::Type& type, const Matrix& transformation) const {
    if (what_.to.family.isOn) type.family = what_.to.family.value;
    if (what_.to.style.isOn) type.style = what_.to.style.value;
    // The size stored in the type is derived from the wanted one and the transformation of the
    // text, so the same wish may store different sizes in different texts.
    if (what_.to.size.isOn) type.size = sizeUnder(transformation, what_.to.size.value, false);
    if (what_.to.underline.isOn) type.underline = what_.to.underline.value;
    if (what_.to.strikeout.isOn) type.strikeout = what_.to.strikeout.value;
    if (what_.to.overline.isOn) type.overline = what_.to.overline.value;
    if (what_.to.capitals.isOn) type.capitals = what_.to.capitals.value;
    if (what_.to.elevation.isOn) type.elevation = what_.to.elevation.value;
  }

  const LetterReplacement what_;
};

// The lambda takes a copy of the replacement, as it is called long after the argument may be gone.
std::unique_ptr<Change> makeChange(const ColourReplacement& what, const Version&) {
  return std::make_unique<Recolouring>(what.places, false, [what](const colour::Colour& colour) {
    return colour::isSame(colour, what.from) ? what.to : colour;
  });
}

std::unique_ptr<Change> makeChange(const ModelReplacement& what, const Version&) {
  return std::make_unique<Recolouring>(
      what.places, true,
      [what, conversion = g_pVGApp->GetAppColorInfo().conversion()](const colour::Colour& colour) {
        // An empty `from` lets all colours through.
        if (!what.from.isEmpty() && !what.from.has(colour)) return colour;
        const bool isThere = groupOf(colour.model()) == what.to;
        // Those of the palette that was asked for leave it all the same.
        if (isThere && what.from.palettes.empty()) return colour;
        const colour::Colour converted =
            isThere ? colour : colour::inModel(colour, what.to, *conversion);
        // A colour that can't be had in the wanted model, and so comes out as none, is left as it
        // was. A palette colour already in that model isn't converted, but loses its palette here.
        return converted.isNone() ? colour : converted.inPalette(colour::noPalette);
      });
}

std::unique_ptr<Change> makeChange(const OutlineReplacement& what, const Version& version) {
  return std::make_unique<NewOutline>(what, version);
}

std::unique_ptr<Change> makeChange(const LetterReplacement& what, const Version&) {
  return std::make_unique<NewLetters>(what);
}

// The alternative held by the variant picks the overload of `makeChange`. Ownership is shared so
// that copies of the test made in `changes` use one change and its caches.
std::shared_ptr<Change> changeFor(const Replacement& replacement, const Version& version) {
  return std::visit(
      [&](const auto& what) -> std::shared_ptr<Change> { return makeChange(what, version); },
      replacement);
}

/// A paragraph that runs on through several frames is aligned with the one in which it begins.
struct BegunParagraph {
  int position;
  text::Alignment alignment;
};
std::vector<BegunParagraph> realigned(const Change& change, const Node& text) {
  const text::Story& story = *text.details->story;
  const text::Range shown = rangeOfFrame(text);
  std::vector<BegunParagraph> all;
  for (int i = story.place(shown.begin).paragraph; i <= story.place(shown.end).paragraph; ++i) {
    const int position = story.position({i, 0});
    // A frame that shows 10 to 40 of a story whose paragraphs begin at 0, 15 and 30 answers for
    // those at 15 and 30. The first is left to the frame before it; otherwise linked frames would
    // settle the same paragraph twice.
    if (position < shown.begin || !change.concerns(text, story.paragraph(i))) continue;
    if (const auto alignment = change.realign(text, story.paragraph(i)))
      all.push_back({position, *alignment});
  }
  return all;
}

/// Of linked frames each has the letters that it shows.
bool changesLetters(Change& change, const Node& text) {
  bool does = !realigned(change, text).empty();
  eachStretch(
      *text.details->story, rangeOfFrame(text),
      [&](text::Range, const text::CharacterFormat& before, const text::Paragraph& paragraph) {
        // Once something has been found, the remaining stretches pass without work.
        if (does || !change.concerns(text, paragraph)) return;
        text::CharacterFormat after = before;
        does = change.now(before.fill) != before.fill ||
               change.now(before.outline, text.transformation) != before.outline ||
               change.reformat(after, text.transformation);
      });
  return does;
}

/// A text shows its own look where letters have none.
template <auto ofLetters>
bool showsOwn(const Node& object) {
  // Objects other than texts have no letters to hide their look, so theirs counts.
  if (!document::isText(object)) return true;
  const auto letters = text::alikeLettersOf(*object.details->story, rangeOfFrame(object));
  // One stretch without a fill or outline of its own is enough. If all letters have their own,
  // that of the text isn't seen, and `fillAfter` and `outlineAfter` leave it alone.
  return std::ranges::any_of(
      letters, [](const text::AlikeLetters& each) { return !((*each.format).*ofLetters); });
}

fills::FillPtr fillAfter(Change& change, const Node& object) {
  return showsOwn<&text::CharacterFormat::fill>(object) ? change.now(object.fill) : object.fill;
}
fills::OutlinePtr outlineAfter(Change& change, const Node& object) {
  return showsOwn<&text::CharacterFormat::outline>(object)
             ? change.now(object.outline, object.transformation)
             : object.outline;
}

// Asks the same as `apply` does, but writes nothing to a document.
bool changesObject(Change& change, const Node& object) {
  return change.concerns(object) && (fillAfter(change, object) != object.fill ||
                                     outlineAfter(change, object) != object.outline ||
                                     (document::isText(object) && changesLetters(change, object)));
}

/// Calls `see` for the object that is to be changed, or for each part of a dimension. Other groups
/// are followed by what they are made from.
template <class See>
void eachPart(const Version& version, const Node& node, See&& see) {
  // What `see` is given may be another node than the one passed in, so callers must go by the id
  // of the part.
  const Node& object = ResolveLensObject(version, node);
  if (object.treeNodeType == document::TreeNodeType::object) {
    see(object);
  } else if (object.pathType == PathType::dimension) {
    version.forEachChild(object, see);
  }
}

bool changesAnyPart(Change& change, const Version& version, const Node& node) {
  // A group other than a dimension has no parts here, but can still count through its effects.
  bool does = !change.effectsOn(version, node).empty();
  eachPart(version, node, [&](const Node& part) { does = does || changesObject(change, part); });
  return does;
}

/// Paragraphs in a row come as one range: so they go on sharing their formats.
std::vector<text::Range> lettersMeant(const Change& change, const Node& text) {
  const text::Story& story = *text.details->story;
  const text::Range shown = rangeOfFrame(text);
  std::vector<text::Range> ranges;
  for (int i = story.place(shown.begin).paragraph; i <= story.place(shown.end).paragraph; ++i) {
    if (!change.concerns(text, story.paragraph(i))) continue;
    const int start = story.position({i, 0});
    // Cuts the paragraph to what the frame shows, as the rest belongs to other frames.
    const int begin = std::max(start, shown.begin);
    const int end = std::min(start + story.paragraph(i).length(), shown.end);
    // Between two paragraphs lies one position. With lengths 4 and 6 the first is 0 to 4 and the
    // second begins at 5; 4 + 1 is 5, so they become 0 to 11. If a paragraph between two others
    // isn't meant, the gap is wider and a new range begins.
    const bool goesOn = !ranges.empty() && ranges.back().end + 1 == begin;
    if (goesOn)
      ranges.back().end = end;
    else
      ranges.push_back({begin, end});
  }
  return ranges;
}

/// Other frames may have changed their letters of the story already: it is as long as before.
void changeLetters(Change& change, Draft& draft, const Node& text) {
  // Taken from the draft, not from `text`: the story there would be the old one, and storing it
  // again would undo what linked frames have changed. The ranges still come from `text`, as
  // positions haven't moved.
  std::shared_ptr<const text::Story> story = draft.find(text.id)->details->story;
  for (const text::Range& letters : lettersMeant(change, text)) {
    const auto reformat = [&](text::CharacterFormat& format) {
      format.fill = change.now(format.fill);
      format.outline = change.now(format.outline, text.transformation);
      change.reformat(format, text.transformation);
    };
    story = story->reformat(letters, reformat).story;
  }
  TXT_SetAttributes aligned;
  // Asked of the text as it was. In the new story the letters may no longer suit `from`, say when
  // 12 points have just become 18, and the paragraph would be missed.
  for (const BegunParagraph& paragraph : realigned(change, text)) {
    aligned.set = {text::Field::alignment};
    aligned.paragraph.alignment = paragraph.alignment;
    // Fitted text leaves its paragraph formats alone. One alignment is enough, and it is passed on
    // to `align` below.
    if (selection::isFittedText(text)) break;
    // An empty range at the first letter stands for the whole paragraph.
    const text::Range place{paragraph.position, paragraph.position};
    const auto realign = [&](text::ParagraphFormat& format) {
      format.alignment = paragraph.alignment;
    };
    story = story->reformatParagraphs(place, realign).story;
  }
  setStory(draft, text.id, std::move(story));
  align(draft, text, aligned);
}

/// Whether anything has come of it. `object` is as it was before anything was replaced.
bool apply(Change& change, Draft& draft, const Node& object) {
  if (!change.concerns(object)) return false;
  // Both are worked out before the draft is touched, so that a node is changed only if one of them
  // differs.
  const fills::FillPtr fill = fillAfter(change, object);
  const fills::OutlinePtr outline = outlineAfter(change, object);
  const bool isChanged = fill != object.fill || outline != object.outline;
  if (isChanged) {
    draft.change(object.id, [&](Node& node) {
      node.fill = fill;
      node.outline = outline;
    });
  }
  // `object` is still the old node here, so the change made above doesn't blur the question.
  if (!document::isText(object) || !changesLetters(change, object)) return isChanged;
  changeLetters(change, draft, object);
  return true;
}

/// Which colour styles would lose followers, and which keep some.
struct Followers {
  // A style may be in both sets: if one follower turns and another doesn't, `leave` says no. A
  // style without followers is in neither and isn't left either.
  std::unordered_set<styles::ColourStyleId> leaving, staying;

  void note(styles::ColourStyleId style, bool stays) {
    if (style != 0) (stays ? staying : leaving).insert(style);
  }
  bool leave(const styles::ColourStyle& style) const {
    return leaving.contains(style.id) && !staying.contains(style.id);
  }
};
Followers followersAfter(Recolouring& change, const Version& version,
                         const std::vector<document::NodeId>& objects) {
  std::unordered_set<document::NodeId> meant;
  for (const document::NodeId id : objects) {
    const Node* const node = version.find(id);
    // Locked objects are not replaced, so what they follow counts as staying.
    if (!node || !isFree(version, *node, {document::Bar::locked})) continue;
    eachPart(version, *node, [&](const Node& part) {
      if (change.concerns(part)) meant.insert(part.id);
    });
  }
  Followers all;
  // Goes through the whole document, not just the objects to be changed, since a single follower
  // elsewhere is enough to hold a style.
  for (const Node* const node : everything(version)) {
    const bool isMeant = meant.contains(node->id);
    eachFill(*node, [&](const fills::FillPtr& fill) {
      if (fill->styledColours.empty()) return;
      // `after` must outlive the pointers in `now`, which point to colours inside it.
      const fills::FillPtr after = isMeant ? change.now(fill) : fill;
      const std::vector<const colour::Colour*> before = fill->colours(), now = after->colours();
      // A link for a slot that the fill has no colour for is passed over.
      for (const fills::StyledColour& each : fill->styledColours)
        if (each.slot < before.size()) all.note(each.style, *before[each.slot] == *now[each.slot]);
    });
    eachOutline(*node, [&](const fills::OutlinePtr& outline) {
      const auto after = isMeant ? change.now(outline, node->transformation) : outline;
      all.note(outline->colourStyle, after->colour == outline->colour);
    });
  }
  return all;
}

/// Styles that nothing would follow any more change in place of their followers.
Result recolourStyles(ZAdadTransDoc& document, Recolouring& change,
                      const std::vector<document::NodeId>& objects) {
  const Version version = document.latest();
  const styles::ColourStyles& before = *version.data().colourStyles;
  if (before.all().empty()) return {};
  const Followers followers = followersAfter(change, version, objects);
  auto now = std::make_shared<styles::ColourStyles>(before);
  std::unordered_set<styles::ColourStyleId> changed;
  const auto recolour = [&](const styles::ColourStyle& style) {
    // The successor is derived from the old colour in `before`, so it doesn't matter what turning
    // the parent has done to a shade in `now`.
    now->recolour(style.id, change.next(style.colour), *colour::Conversion::plain());
    changed.insert(style.id);
  };
  for (const styles::ColourStyle& style : before.all()) {
    // Its shades would turn with it.
    const bool isWhole =
        followers.leave(style) && std::ranges::none_of(style.shades, [&](const auto& shade) {
          return followers.staying.contains(shade.id);
        });
    // The parent goes first, because its shades turn with it; then each gets its exact successor.
    // If the parent has to stay, a shade that is left can still change alone. Say A has shades B
    // and C, and C keeps a follower: A stays, B may turn, and the changed followers of A lose
    // their link.
    if (isWhole) recolour(style);
    for (const styles::ColourStyle& shade : style.shades)
      if (isWhole || followers.leave(shade)) recolour(shade);
  }
  if (changed.empty()) return {};
  // Names are made only when all colours are final, as that of a shade is made with its parent at
  // hand. Names that weren't generated stay.
  for (const styles::ColourStyleId id : changed) {
    const styles::ColourStyle& style = *now->find(id);
    if (style.isNameGenerated)
      now->rename(id, panels::styleNameOf(style, now->parentOf(id), *now), true);
  }
  // Moves the set away, so it has to follow the loop above, and must come before the objects are
  // recoloured.
  change.keep(std::move(changed));
  document.GetTransactionMgr()->NameStep(loadString(texts::searchReplaceTitle));
  return LogColorStylesUpdate(document, {std::move(now)});
}

}  // namespace

ObjectTest changes(const Replacement& replacement, const Version& version) {
  // The version is kept along with the change because parts and effects are looked up in it
  // whenever a node is tested.
  return [change = changeFor(replacement, version), kept = version](const Node& node) {
    return changesAnyPart(*change, kept, node);
  };
}

Outcome<Replaced> ApplyReplacement(ZAdadTransDoc& document, const Replacement& replacement,
                                   const std::vector<document::NodeId>& objects) {
  Replaced replaced;
  const Version version = document.latest();
  const std::shared_ptr<Change> change = changeFor(replacement, version);
  const auto replace = [&] {
    // Null for outlines and letters, which have no styles to recolour.
    auto* const recolouring = dynamic_cast<Recolouring*>(change.get());
    // A single object leaves its style instead of turning it.
    if (recolouring && objects.size() > 1) {
      if (Result styled = recolourStyles(document, *recolouring, objects); !styled) return styled;
    }
    // They may be parts of others, so each is asked by itself.
    const auto changeAll = [&](document::Work& work) {
      document::Effects effects;
      for (const document::NodeId id : objects) {
        const Node* const node = version.find(id);
        if (!node) continue;
        if (!isFree(version, *node, {document::Bar::locked})) {
          // Adds one only if the locked object would have changed; others aren't worth reporting.
          replaced.locked += changesAnyPart(*change, version, *node);
          continue;
        }
        bool isChanged = false;
        eachPart(version, *node, [&](const Node& part) {
          if (!apply(*change, work.draft, part)) return;
          isChanged = true;
          work.given.push_back(part.id);
        });
        if (document::Effects made = change->effectsOn(version, *node); !made.empty()) {
          // Adds the object itself only if no part of it was given before. An object whose fill
          // and shadow both change is thus given once and counted once, while a dimension with
          // three changed parts gives three ids and counts as one.
          if (!std::exchange(isChanged, true)) work.given.push_back(id);
          effects.merge(made);
        }
        replaced.count += isChanged;
      }
      // The effects of all objects are gathered first and set together, after the fills and
      // outlines are in the draft.
      setEffects(work.draft, effects);
      return Result();
    };
    const auto operation = objects.size() == 1 ? document::Operation::replaceFound
                                               : document::Operation::replaceAllFound;
    return document.GetTransactionMgr()->Log(newTransaction(document, operation), {document, {}},
                                             changeAll);
  };
  const Result done =
      withEditedText(document, [&] { return document::allOrNothing(document, replace); });
  if (!done) return done;
  return replaced;
}

}  // namespace finding
