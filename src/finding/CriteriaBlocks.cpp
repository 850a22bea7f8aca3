/*
 * Lays a whole search out as a fixed sequence of blocks, and runs through the same sequence to
 * read one back. Lists of rows with the states 0, 1 or 2 say which kinds, fills, outlines and
 * effects are meant, and other blocks hold the details. The states are carried along while
 * reading, because a state of 1 discards details that come later. Blocks have no names, so their
 * order, their sizes and the checks of the version are the format itself. Absent blocks change
 * nothing and colours are added to those already there, which is why reading needs a fresh search.
 */
#include "module/finding/CriteriaBlocks.h"

#include <algorithm>
#include <array>
#include <limits>
#include <span>

#include "fills/Stored.h"

namespace finding {

namespace {

/// The numbers of rows in the lists that the format knows, and those of its oldest versions.
constexpr std::size_t kindRows = 18;
// Nine models from row 10 take rows 10 to 18, and 34 palettes from row 20 take rows 20 to 53,
// which makes 54. For outlines the same two runs start at 3 and 13, and the last row is 46.
constexpr std::size_t fillRows = 54;
constexpr std::size_t outlineRows = 47;
constexpr int firstFillModel = 10;
constexpr int firstFillPalette = 20;
constexpr int firstOutlineModel = 3;
constexpr int firstOutlinePalette = 13;

constexpr colour::Model models[] = {
    colour::Model::cmy, colour::Model::cmyk, colour::Model::rgb,
    colour::Model::hsb, colour::Model::hls,  colour::Model::lab,
    colour::Model::yiq, colour::Model::grey, colour::Model::registration};
constexpr std::array palettes{7,  23, 29, 26, 27, 28, 8,  36, 37, 35, 2,  33, 34, 30, 31, 32, 1,
                              14, 15, 9,  10, 11, 13, 17, 18, 3,  12, 24, 21, 22, 20, 38, 39, 40};

/// The lists of outlines have three of them in another order.
constexpr auto outlinePalettes = [] {
  auto all = palettes;
  // Moves the entry at 13 behind the next two: 30, 31, 32 becomes 31, 32, 30. Each entry has to
  // stand at the place of its row in the file.
  std::rotate(all.begin() + 13, all.begin() + 14, all.begin() + 16);
  return all;
}();

/// Which of the rows of today the rows of the oldest lists are; -1 for those that are gone.
constexpr int oldFillRows[] = {0,  1,  2,  3,  4,  5,  6,  7,  9,  10, 11, 12, 13, 14, 15, 16,
                               17, 18, 19, 20, 26, 45, 30, 46, 36, 39, 40, 41, 42, -1, -1};
constexpr int oldOutlineRows[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                                  13, 19, 38, 23, 39, 29, 32, 33, 34, 35, -1, -1};

/// 0 for what is not asked for, 1 for all of it, 2 where more is said of it.
using States = std::vector<int>;

// An empty `old` stands for the order of today, in which a state outside 0 to 2 is damage.
// Otherwise the words are read in the old order and each goes to the row that its entry names;
// rows without an entry keep their state.
void rows(CriteriaBlock& block, States& states, std::span<const int> old) {
  if (old.empty()) {
    for (int& state : states) block.number(state, 0, 2);
    return;
  }
  for (const int row : old) {
    int state = 0;
    block.number(state, std::numeric_limits<std::int32_t>::min(),
                 std::numeric_limits<std::int32_t>::max());
    // In the old fills the word at place 8 goes to row 9, and a 5 in it counts as 2. A word with
    // -1 has been read all the same, to keep the place in the file.
    if (row >= 0) states[std::size_t(row)] = std::clamp(state, 0, 2);
  }
}

// `count` may be larger than `chosen`, which leaves the further rows at 0, but not smaller, since
// rows are set without a check.
template <class Number>
States statesOf(const CFindInfo& info, const Chosen<Number>& chosen, std::size_t count) {
  States states(count);
  for (std::size_t i = 0; i < chosen.size(); ++i) {
    if (chosen[i]) states[i] = info.hasDetails(Number(i)) ? 2 : 1;
  }
  return states;
}

// Colours have no details, so their states are 0 or 1. Rows outside the two runs stay 0 for the
// caller to fill, such as those before the first model.
States statesOf(const ColourGroups& colours, int firstModel, int firstPalette,
                std::span<const int> palettes, std::size_t count) {
  States states(count);
  for (std::size_t i = 0; i < std::size(models); ++i)
    states[firstModel + i] = colours.models.contains(models[i]);
  for (std::size_t i = 0; i < std::size(palettes); ++i)
    states[firstPalette + i] = colours.palettes.contains(palettes[i]);
  return states;
}

// Adds what has a state other than 0 and removes nothing. On writing the states come from the same
// sets, so nothing changes.
void take(ColourGroups& colours, const States& states, int firstModel, int firstPalette,
          std::span<const int> palettes) {
  for (std::size_t i = 0; i < std::size(models); ++i) {
    if (states[firstModel + i] != 0) colours.models.insert(models[i]);
  }
  for (std::size_t i = 0; i < std::size(palettes); ++i) {
    if (states[firstPalette + i] != 0) colours.palettes.insert(palettes[i]);
  }
}

States storeKinds(CriteriaBlock& block, CFindInfo& info) {
  States states = statesOf(info, info.kinds, kindRows);
  const bool hasConnectors = !block.isBefore(Format::v9);
  const bool hasModels = !block.isBefore(Format::v8);
  // One word for `allKinds` and one for each row that is there: 76 bytes from version 9 on, 72 in
  // version 8 and 68 before it. This sum has to agree with `isThere`, or the next block is sought
  // at a wrong place.
  block.item(4 * (kindRows + hasConnectors - (hasModels ? 0 : 1)), [&] {
    block.flag(info.allKinds);
    for (std::size_t i = 0; i < kindRows; ++i) {
      const bool isThere = (i != std::size_t(Kind::connector) || hasConnectors) &&
                           (i != std::size_t(Kind::model) || hasModels);
      if (isThere) block.number(states[i], 0, 2);
    }
  });
  for (std::size_t i = 0; i < info.kinds.size(); ++i) info.kinds.set(i, states[i] != 0);
  // These rows of the list are headings and no kinds, so they are cleared whatever the file says.
  // The returned states still hold them.
  for (const std::size_t heading : {5, 9, 13, 14}) info.kinds.reset(heading);
  return states;
}

States storeFills(CriteriaBlock& block, CFindInfo& info) {
  States states = statesOf(info.fillColours, firstFillModel, firstFillPalette, palettes, fillRows);
  for (std::size_t i = 0; i < info.fills.size(); ++i) {
    // The details of a uniform fill are in a test of its own, beside the samples.
    const bool isDetailed =
        info.samples[i].isOn || (FillType(i) == FillType::uniform && info.uniform.isOn());
    if (info.fills[i]) states[i] = isDetailed ? 2 : 1;
  }
  const bool isOld = block.isBefore(Format::v9);
  // The 31 old words make 124 bytes. The 54 rows of today take 216 of the 220; item() passes over
  // the last four, or writes them as zeros.
  block.item(isOld ? 124 : 220, [&] {
    rows(block, states, isOld ? std::span<const int>(oldFillRows) : std::span<const int>());
  });
  for (std::size_t i = 0; i < info.fills.size(); ++i) info.fills.set(i, states[i] != 0);
  take(info.fillColours, states, firstFillModel, firstFillPalette, palettes);
  return states;
}

void storeUniform(CriteriaBlock& block, UniformTest& test) {
  // No item() here, because the stored fill makes the size of the block vary.
  if (!block.isPresent()) return;
  // The file keeps the opposite of the condition: 1 if the colour does not matter.
  bool isAny = !test.colour.isOn;
  block.flag(isAny);
  block.flag(test.overprints.isOn);
  block.yesNo(test.overprints.value);
  constexpr std::size_t oldFill = 1'668;
  if (block.isBefore(Format::now)) {
    // The colour of an older file is not read, so its condition is left as it was, whatever
    // `isAny` says.
    block.gap(oldFill);
  } else {
    std::string fill = fills::toBytes(fills::Fill(test.colour.value));
    block.counted(fill);
    const auto read = fills::fillFrom(fill);
    // Writing passes here too and reads back the bytes just made. On reading, bytes that give no
    // fill, or one that is not uniform, are damage.
    if (!read || !read->as<fills::Uniform>()) return block.fail();
    test.colour.value = read->as<fills::Uniform>()->colour;
    test.colour.isOn = !isAny;
  }
  // Writing puts down these five numbers. On reading any number is accepted and forgotten, since
  // `option` is a copy.
  for (int option : {0, 1, 1, 1, 0}) {
    block.number(option, std::numeric_limits<std::int32_t>::min(),
                 std::numeric_limits<std::int32_t>::max());
  }
}

void storeOutlines(CriteriaBlock& block, CFindInfo& info) {
  States states = statesOf(info.outlineColours, firstOutlineModel, firstOutlinePalette,
                           outlinePalettes, outlineRows);
  // Rows 0 and 1 stand before the colours. Of all rows of outlines, row 1 alone is written with
  // state 2.
  states[0] = info.noOutline;
  if (info.anyOutline) states[1] = info.outline.isOn() ? 2 : 1;
  const bool isOld = block.isBefore(Format::v9);
  // The 25 old words make 100 bytes; the 47 rows of today take 188 of the 192.
  block.item(isOld ? 100 : 192, [&] {
    rows(block, states, isOld ? std::span<const int>(oldOutlineRows) : std::span<const int>());
  });
  info.noOutline = states[0] != 0;
  info.anyOutline = states[1] != 0;
  take(info.outlineColours, states, firstOutlineModel, firstOutlinePalette, outlinePalettes);

  if (!block.isPresent()) return;
  OutlineTest& test = info.outline;
  block.gap(4);
  block.flag(test.isBehindFill.isOn);
  block.flag(test.colour.isOn);
  block.flag(test.scalesWithObject.isOn);
  block.flag(test.width.isOn);
  block.gap(4);
  block.flag(test.cap.isOn);
  block.flag(test.overprints.isOn);
  storeUnit(block, test.width.unit);
  block.choice(test.width.comparison, 3);
  block.yesNo(test.overprints.value);
  block.yesNo(test.isBehindFill.value);
  block.yesNo(test.scalesWithObject.value);
  block.choice(test.cap.value, 3);
  if (block.isBefore(Format::now)) {
    constexpr std::size_t oldOutline = 136;
    block.gap(oldOutline);
    // Both values lie in the part passed over, so their conditions are taken back although their
    // switches were read above.
    test.width.isOn = test.colour.isOn = false;
  } else {
    std::string outline = fills::toBytes(fills::Outline(test.width.value, test.colour.value));
    block.counted(outline);
    const auto read = fills::outlineFrom(outline);
    if (!read) return block.fail();
    test.width.value = read->width;
    test.colour.value = read->colour;
  }
  // State 1 asks for outlines of whatever sort, so the details go. This also happens on writing,
  // once the bytes are out, and is one reason to pass in a copy.
  if (states[1] == 1) test = {};
}

void storeName(CriteriaBlock& block, NameTest& test) {
  using By = NameTest::StyleBy;
  // Two flags carry three choices: with neither set the style is meant by name, and if a file sets
  // both, the type wins.
  bool isByType = test.style.value == By::type;
  bool isByColour = test.style.value == By::colourStyle;
  block.flag(test.name.isOn);
  block.flag(test.matchesCase);
  block.flag(test.style.isOn);
  block.flag(isByType);
  // A place in a list of the drawing, and a reference that meant something to one run alone.
  block.gap(8);
  block.flag(isByColour);
  block.choice(test.styleType, 4);
  block.text(test.name.value, 256);
  block.text(test.colourStyle, 256);
  // Keeps at most 31 units of the name. The whole name is stored once more behind the blocks.
  block.text(test.styleName, 32);
  test.style.value = isByType ? By::type : isByColour ? By::colourStyle : By::name;
}

/// Fills that others have to be like, in the order of the file.
constexpr FillType sampleTypes[] = {FillType::fountain, FillType::texture,
                                    FillType::dots,     FillType::image,
                                    FillType::drawing,  FillType::printerTexture};

void storeSamples(CriteriaBlock& block, CFindInfo& info, const States& fillStates) {
  for (const FillType type : sampleTypes) {
    if (!block.isPresent()) continue;
    Condition<fills::FillPtr>& sample = info.samples[std::size_t(type)];
    // A sample that is on must have its fill, as the pointer is followed without a check.
    std::string fill = sample.isOn ? fills::toBytes(*sample.value) : "";
    // Comes before the tests below, so that the next block is found even if this fill is ignored.
    block.counted(fill);
    if (!block.isReading() || fill.empty() || fillStates[std::size_t(type)] != 2) continue;
    const auto read = fills::fillFrom(fill);
    // The place in the file decides the type; a fill of another type there is damage.
    if (!read || fillTypeOf(read->kind()) != type) return block.fail();
    sample = {std::make_shared<const fills::Fill>(*read), true};
  }
}

/// What is meant as a whole says no more, whatever stands in its block.
template <class Number>
void dropUnmeant(const CFindInfo& info, const States& states, Number number, auto& test) {
  // State 2 keeps the test, and so does state 0: details of what is not asked for stay as they
  // were read.
  if (states[std::size_t(number)] == 1 && info.hasDetails(number)) test = {};
}

}  // namespace

void storeCriteria(CriteriaBlock& block, CFindInfo& info) {
  const bool isNarrow = block.isBefore(Format::v12);
  const States kinds = storeKinds(block, info);
  const States fills = storeFills(block, info);
  storeUniform(block, info.uniform);
  storeOutlines(block, info);
  States effects = statesOf(info, info.effects, std::size_t(Effect::count));
  // Files before version 8 list ten effects. After the block the list gets its full length back,
  // and the added zeros mean that those effects are not asked for.
  if (block.isBefore(Format::v8)) effects.resize(10);
  // From version 10 on one more word follows the states, so the comparison adds 1 to their number.
  // Before version 8 it is ten words, or 40 bytes.
  block.item(4 * (effects.size() + !block.isBefore(Format::v10)), [&] {
    for (int& state : effects) block.number(state, 0, 2);
    if (!block.isBefore(Format::v10)) block.flag(info.oneEffectIsEnough);
  });
  effects.resize(std::size_t(Effect::count));
  for (std::size_t i = 0; i < effects.size(); ++i) info.effects.set(i, effects[i] != 0);
  block.item(4, [&] { block.flag(info.byNameOnly); });
  // Eight words make 32 bytes. Texts of 256, 256 and 32 characters add 544 bytes, or 1088 if they
  // are wide, which gives 576 or 1120.
  block.item(isNarrow ? 576 : 1'120, [&] { storeName(block, info.name); });
  block.item(72, [&] { store(block, info.ellipse); });
  block.item(20, [&] { store(block, info.curve); });
  block.item(block.isBefore(Format::v9) ? 56 : 72, [&] { store(block, info.rectangle); });
  block.item(8, [&] {
    block.flag(info.bitmap.isOn);
    block.choice(info.bitmap.value, 7);
  });
  // One word and 256 characters: 4 + 256 or 4 + 512 bytes.
  block.item(isNarrow ? 260 : 516, [&] {
    block.flag(info.embedded.isOn);
    block.text(info.embedded.value, 256);
  });
  block.item(80, [&] { store(block, info.polygon); });
  block.item(isNarrow ? 560 : 1'072, [&] { store(block, info.linearDimension); });
  block.item(isNarrow ? 568 : 1'080, [&] { store(block, info.angularDimension); });
  block.item(isNarrow ? 264 : 520, [&] {
    block.flag(info.callout.words.isOn);
    block.flag(info.callout.matchesCase);
    block.text(info.callout.words.value, 256);
  });
  for (LetterTest* test : {&info.artisticText, &info.paragraphText, &info.textOnPath})
    storeLetters(block, *test);
  block.item(8, [&] {
    block.flag(info.envelopeMode.isOn);
    block.choice(info.envelopeMode.value, 4);
    // Frames that bend freely and those without limits are one here.
    info.envelopeMode.value = std::min(info.envelopeMode.value, 2);
  });
  block.item(64, [&] { store(block, info.contour); });
  block.item(32, [&] { store(block, info.blend); });
  block.item(40, [&] { store(block, info.extrusion); });
  block.item(56, [&] { store(block, info.lens); });
  block.item(8, [&] {
    block.flag(info.transparency.isOn);
    block.choice(info.transparency.value, 9);
  });
  if (!block.isBefore(Format::v8)) block.item(24, [&] { store(block, info.distortion); });
  // Those of old files are in a form of their own, behind all the rest.
  if (!block.isBefore(Format::now)) storeSamples(block, info, fills);
  // Writing is done here. The rest compares details with states that came from a file.
  if (!block.isReading()) return;

  // The state of this fill stands in the list of fills, not in that of the kinds, so it is treated
  // apart.
  if (fills[std::size_t(FillType::uniform)] == 1) info.uniform = {};
  const auto kind = [&](Kind number, auto& test) { dropUnmeant(info, kinds, number, test); };
  kind(Kind::curve, info.curve);
  kind(Kind::rectangle, info.rectangle);
  kind(Kind::ellipse, info.ellipse);
  kind(Kind::polygon, info.polygon);
  kind(Kind::artisticText, info.artisticText);
  kind(Kind::paragraphText, info.paragraphText);
  kind(Kind::textOnPath, info.textOnPath);
  kind(Kind::linearDimension, info.linearDimension);
  kind(Kind::angularDimension, info.angularDimension);
  kind(Kind::callout, info.callout);
  kind(Kind::bitmap, info.bitmap);
  kind(Kind::embedded, info.embedded);
  const auto effect = [&](Effect number, auto& test) { dropUnmeant(info, effects, number, test); };
  effect(Effect::envelope, info.envelopeMode);
  effect(Effect::blend, info.blend);
  effect(Effect::extrusion, info.extrusion);
  effect(Effect::contour, info.contour);
  effect(Effect::lens, info.lens);
  effect(Effect::transparency, info.transparency);
  effect(Effect::distortion, info.distortion);
}

}  // namespace finding
