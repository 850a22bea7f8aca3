/*
 * Holds the lists of arrowheads, line styles, dot patterns and hatches, finds entries by number,
 * name or look, and keeps the lists in a file. save() writes line styles and dots inside outlines
 * and fills that serve only as carriers. load() unpacks them into a second library, which replaces
 * this one only when the whole file was good. addNewOf() merges what another copy has gained, and
 * tells known entries by numberOf(), styleOf() and the names of hatches.
 */
#include "fills/Library.h"

#include <algorithm>
#include <utility>

#include "base/Files.h"
#include "base/Strings.h"
#include "fills/DeliveredPens.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "names/texts/fills.h"

namespace fills {
namespace {

constexpr std::uint64_t largestFile = 64 << 20;

/// A pen that can show the style: several lines need room beside each other.
std::int32_t narrowest(const WideLine& line) {
  // Only the number of strands and the width of the pen count: two strands at a pen width of 10
  // need 10 * (2 * 2 + 3) = 70.
  return line.penWidth * (2 * static_cast<std::int32_t>(line.strands.size()) + 3);
}

}  // namespace

DashPattern LineStyle::dashes() const {
  const auto* dashes = std::get_if<DashPattern>(&style_);
  return dashes ? *dashes : DashPattern();
}

void LineStyle::applyTo(Outline& outline) const {
  if (isEnhanced()) {
    outline.kind = OutlineKind::enhanced;
    outline.wideLine = std::get<1>(style_);
    // A width that is large enough stays; a smaller one is raised.
    outline.width = std::max(outline.width, narrowest(*outline.wideLine));
    return;
  }
  outline.dashes = std::get<0>(style_);
  outline.kind = outline.dashes.isEmpty() ? OutlineKind::solid : OutlineKind::dashed;
}

bool LineStyle::isStyleOf(const Outline& outline) const {
  if (outline.isNone() || isEnhanced() != (outline.kind == OutlineKind::enhanced)) return false;
  if (!isEnhanced()) {
    // Dashes count only while the kind is dashed; a solid outline matches the empty pattern,
    // whatever its `dashes` hold.
    return dashes() == (outline.kind == OutlineKind::dashed ? outline.dashes : DashPattern());
  }
  // The user may have changed the width of the lines since.
  const auto& line = std::get<1>(style_);
  return outline.wideLine && line->strands == outline.wideLine->strands;
}

const Fill* HatchLibrary::find(std::string_view hatch) const {
  // Each fill here has to be a hatch, as the result of as<Hatch>() is used untested; load()
  // refuses others. The pointer returned lasts until `hatches` changes.
  const auto place =
      std::ranges::find_if(hatches, [&](const Fill& f) { return f.as<Hatch>()->name == hatch; });
  return place == hatches.end() ? nullptr : &*place;
}

Library::Library()
    : arrowheads_(deliveredArrowheads()),
      standardStyles_(deliveredStandardStyles()),
      enhancedStyles_(deliveredEnhancedStyles()),
      dotPatterns_(deliveredDotPatterns()),
      hatchLibraries_(deliveredHatches()) {}

Library& Library::ofProgram() {
  static Library library;
  return library;
}

std::shared_ptr<const Arrowhead> Library::arrowhead(int number) const {
  return number >= 1 && number <= arrowheadCount() ? arrowheads_[number - 1] : nullptr;
}

int Library::numberOf(const std::shared_ptr<const Arrowhead>& arrowhead) const {
  // The search below reads through the pointer, so null has to leave here.
  if (!arrowhead) return 0;
  // One that was read from a file is another object with the same shape.
  const auto place = std::ranges::find_if(
      arrowheads_, [&](const auto& a) { return a == arrowhead || *a == *arrowhead; });
  return place == arrowheads_.end() ? 0 : static_cast<int>(place - arrowheads_.begin()) + 1;
}

int Library::addArrowhead(std::shared_ptr<const Arrowhead> arrowhead) {
  if (!arrowhead || arrowheadCount() >= mostArrowheads) return 0;
  arrowheads_.push_back(std::move(arrowhead));
  return arrowheadCount();
}

bool Library::removeArrowhead(int number) {
  if (!arrowhead(number)) return false;
  arrowheads_.erase(arrowheads_.begin() + number - 1);
  return true;
}

int Library::styleOf(const Outline& outline) const {
  // The number counts within the list that the outline's kind selects, so 0 may mean the first
  // style of either.
  const auto& styles = outline.kind == OutlineKind::enhanced ? enhancedStyles_ : standardStyles_;
  const auto style =
      std::ranges::find_if(styles, [&](const LineStyle& s) { return s.isStyleOf(outline); });
  return style == styles.end() ? -1 : static_cast<int>(style - styles.begin());
}

Result Library::save(const std::filesystem::path& file) const {
  wire::Writer out;
  for (const auto& arrowhead : arrowheads_) write(out, 1, *arrowhead);
  for (const auto* styles : {&standardStyles_, &enhancedStyles_}) {
    for (const LineStyle& style : *styles) {
      // Both lists share field 2; load() tells them apart by the kind that applyTo() sets here.
      Outline outline;
      style.applyTo(outline);
      write(out, 2, outline);
    }
  }
  for (const DotPattern::Dots& dots : dotPatterns_) {
    Fill fill;
    fill.content.emplace<DotPattern>().dots = dots;
    write(out, 3, fill);
  }
  for (const HatchLibrary& library : hatchLibraries_) {
    out.message(4, [&] {
      out.text(1, library.name);
      out.text(2, library.description);
      for (const Fill& hatch : library.hatches) write(out, 3, hatch);
    });
  }
  return replaceFile(file, out.bytes());
}

Result Library::load(const std::filesystem::path& file) {
  const auto bytes = readFile(file, largestFile);
  if (!bytes) return bytes.result();

  // A new Library starts with the delivered lists, which would otherwise mix with those of the
  // file.
  Library read;
  read.arrowheads_.clear();
  read.standardStyles_.clear();
  read.enhancedStyles_.clear();
  read.dotPatterns_.clear();
  read.hatchLibraries_.clear();
  wire::Reader in(*bytes);
  while (in.next()) {
    if (in.field() == 1) {
      auto arrowhead = std::make_shared<Arrowhead>();
      fills::read(in, *arrowhead);
      // More than `mostArrowheads` make the whole file fail instead of being cut off.
      if (!read.addArrowhead(std::move(arrowhead))) in.fail();
    } else if (in.field() == 2) {
      Outline outline;
      fills::read(in, outline);
      if (outline.kind != OutlineKind::enhanced) {
        read.standardStyles_.emplace_back(outline.dashes);
      } else if (outline.wideLine) {
        read.enhancedStyles_.emplace_back(outline.wideLine);
      }
    } else if (in.field() == 3) {
      Fill fill;
      fills::read(in, fill);
      if (const auto* pattern = fill.as<DotPattern>()) read.dotPatterns_.push_back(pattern->dots);
    } else if (in.field() == 4) {
      HatchLibrary& library = read.hatchLibraries_.emplace_back();
      readInside(in, [&](wire::Reader& field) {
        if (field.field() == 1) library.name = field.text();
        if (field.field() == 2) library.description = field.text();
        if (field.field() != 3) return;
        fills::read(field, library.hatches.emplace_back());
        if (!library.hatches.back().as<Hatch>()) field.fail();
      });
    }
  }
  // Arrowheads, dot patterns and hatches may be missing, but both style lists must have at least
  // one entry.
  if (!in.ok() || read.standardStyles_.empty() || read.enhancedStyles_.empty()) {
    return Result::failure(texts::pensDamaged);
  }
  *this = std::move(read);
  return {};
}

// An entry is added only if it is neither in `before` nor here. One that `before` has and this
// library lacks was removed here, and so stays away.
void Library::addNewOf(Library theirs, const Library& before) {
  for (const auto& arrowhead : theirs.arrowheads_)
    if (!before.numberOf(arrowhead) && !numberOf(arrowhead)) addArrowhead(arrowhead);
  for (const auto styles : {&Library::standardStyles_, &Library::enhancedStyles_}) {
    for (const LineStyle& style : theirs.*styles) {
      // isStyleOf() finds no style for an outline that isNone(), hence the width.
      Outline outline(unitsPerMillimetre);
      style.applyTo(outline);
      if (before.styleOf(outline) < 0 && styleOf(outline) < 0) (this->*styles).push_back(style);
    }
  }
  for (const DotPattern::Dots& dots : theirs.dotPatterns_)
    if (!std::ranges::count(before.dotPatterns_, dots) && !std::ranges::count(dotPatterns_, dots))
      dotPatterns_.push_back(dots);
  for (HatchLibrary& library : theirs.hatchLibraries_) {
    const auto known = std::ranges::find(before.hatchLibraries_, library.name, &HatchLibrary::name);
    const auto own = std::ranges::find(hatchLibraries_, library.name, &HatchLibrary::name);
    const bool isNew = known == before.hatchLibraries_.end();
    if (own == hatchLibraries_.end()) {
      // The last one stays that of the user's own hatches.
      const auto last = hatchLibraries_.end() - std::ptrdiff_t(!hatchLibraries_.empty());
      // A library that `before` knew was removed here meanwhile, and is not brought back.
      if (isNew) hatchLibraries_.insert(last, std::move(library));
      continue;
    }
    for (const Fill& hatch : library.hatches) {
      const std::string& name = hatch.as<Hatch>()->name;
      // `known` may be read only when the library is not new, since it is the end iterator
      // otherwise.
      if ((isNew || !known->find(name)) && !own->find(name)) own->hatches.push_back(hatch);
    }
  }
}

Outline presetPen(int number) {
  // Hundredths of a millimetre, as drawing pens have them.
  constexpr int widths[presetPens] = {0, 0, 18, 25, 35, 50, 70, 100, 140, 200, 400};
  if (number <= 0 || number >= presetPens) return Outline::none();
  // Multiplying first keeps the fraction: pen 2 is 18 * unitsPerMillimetre / 100, while 18 / 100
  // alone would be 0 in whole numbers.
  return Outline(number == 1 ? Outline::hairline : widths[number] * unitsPerMillimetre / 100);
}

}  // namespace fills
