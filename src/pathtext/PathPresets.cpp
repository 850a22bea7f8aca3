// How text sits on its path, with its fill and its outline, kept under a name.

#include "application/PropertyRecords.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "display/Painting.h"
#include "document/OneStep.h"
#include "document/TUSR.h"
#include "document/operations/Properties.h"
#include "fills/FountainArrow.h"
#include "fills/Relaying.h"
#include "module/frame/CPresetManager.h"
#include "module/frame/PropertyFields.h"
#include "module/pathtext/PathText.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionRecords.h"
#include "module/selection/text/TextAttributes.h"
#include "module/styles/Presets.h"
#include "names/commands.h"
#include "names/texts/pathtext.h"
#include "names/texts/styles.h"
#include "styles/StoredText.h"
#include "surface/Palette.h"
#include "text/Layout.h"
#include "tools/base/Creation.h"

using framework::Choice;

namespace {

// The preset manager knows this kind of preset by this number; registering, listing, saving and
// deleting must all pass the same one.
constexpr int presetType = 8;
// Written with a saved preset and compared on loading, so a change here makes presets saved before
// count as damaged.
constexpr const char* className = "CTextOnPathPresetInfo";
constexpr PixelSize sampleSize{44, 24};

// One preset in memory. toContent and LoadTextOnPathPresetFile turn it into bytes and back, so a
// field added here has to be added to both, without moving the numbers that are there already.
struct CTextOnPathPresetInfo {
  FITTEXTDATA fit;
  // The opposite of WPropFittedText::isPathClosed, so it is turned round both when saving and when
  // applying. In the picture it decides between the hill and the circle.
  bool wasPathOpen = false;
  /// Fill and outline, where `set` says so.
  TXT_Attributes look;
};

std::string toContent(const CTextOnPathPresetInfo& preset) {
  const FITTEXTDATA& fit = preset.fit;
  std::string bytes;
  // This order is the format: the loader takes the numbers by place, with the open path at 2
  // between the two kept numbers, the orientation at 6, the vertical position at 7 and the
  // placement at 8.
  for (const std::int32_t number :
       {std::int32_t(fit.isOnOtherSide), fit.kept1, std::int32_t(preset.wasPathOpen), fit.kept2,
        fit.offset, fit.distance, std::int32_t(fit.orientation), std::int32_t(fit.vertical),
        fit.placement}) {
    // The cast keeps the bits, so an offset of -1 is written as FFFFFFFF and comes back as -1 when
    // it is read as a signed number.
    appendNumber<std::uint32_t>(bytes, std::uint32_t(number));
  }
  // The look follows the numbers as field 1 of a record of its own, and the loader looks for it
  // under that same number.
  wire::Writer out;
  styles::write(out, 1, preset.look);
  return bytes + out.take();
}

Outcome<CTextOnPathPresetInfo> LoadTextOnPathPresetFile(const std::filesystem::path& file) {
  const auto preset = readPreset(file);
  if (!preset) return preset.result();
  // Nine numbers of four bytes make 36. Shorter content is refused before a number is read from
  // it; what comes after them is the look.
  constexpr std::size_t numbers = 9, size = numbers * sizeof(std::int32_t);
  const std::string_view bytes = preset->content;
  const auto damaged = [] { return Result::failure(texts::presetDamaged); };
  if (preset->className != className || bytes.size() < size) return damaged();
  std::int32_t values[numbers];
  for (std::size_t i = 0; i < numbers; ++i)
    values[i] = numberAt<std::int32_t>(bytes, i * sizeof(std::int32_t));
  // The orientation and the vertical position become enum values below, so numbers outside their
  // ranges have to be refused first: an orientation of 4 makes the preset damaged. The offset and
  // the distance may be anything.
  const bool isSound = values[6] >= 0 && values[6] <= 3 && values[7] >= 0 && values[7] <= 4 &&
                       values[8] >= 1 && values[8] <= 4;
  if (!isSound) return damaged();
  CTextOnPathPresetInfo info{.fit = {.isOnOtherSide = values[0] != 0,
                                     .orientation = FITTEXTDATA::Orientation(values[6]),
                                     .kept1 = values[1],
                                     .kept2 = values[3],
                                     .offset = values[4],
                                     .vertical = FITTEXTDATA::Vertical(values[7]),
                                     .distance = values[5],
                                     .placement = values[8]},
                             .wasPathOpen = values[2] != 0,
                             .look = {}};
  // If the first field isn't 1, the look stays empty and the preset holds just the way the text
  // sits.
  wire::Reader in(bytes.substr(size));
  if (in.next() && in.field() == 1) styles::read(in, info.look);
  return in.ok() ? Outcome<CTextOnPathPresetInfo>(std::move(info)) : damaged();
}

// Points into the selection record of the active document, so the caller owns nothing and
// shouldn't keep it. Null without a document or a fitted text; the commands and the preset manager
// use that as their test.
const WPropFittedText* fittedText() {
  WVGDoc* const document = GetActiveVGDoc();
  return document && document->GetSelectionInfo().HasFittedText()
             ? &document->GetSelectionInfo().GetPropFittedText()
             : nullptr;
}

PresetFile SaveTextOnPathPreset(WVGDoc& document) {
  CTextOnPathPresetInfo preset;
  if (const WPropFittedText* const now = fittedText()) {
    preset.fit = now->fit;
    preset.wasPathOpen = !now->isPathClosed;
  }
  // Letters that were coloured one by one don't count.
  if (const WNodeHandle text = currentText(document).fitted) {
    const document::Node& node = *document.version().find(text.GetStaticID());
    preset.look.character.fill = fills::fillOnPage(node.fill, node.transformation);
    preset.look.character.outline = fills::penOnPage(node.outline, node.transformation);
    // A text without a fill or an outline doesn't mark that field as set, so the preset has
    // nothing to say about it.
    if (node.fill) preset.look.set.add(text::Field::fill);
    if (node.outline) preset.look.set.add(text::Field::outline);
  }
  return {.className = className, .type = presetType, .content = toContent(preset)};
}

Result ApplyTextOnPathPreset(WVGDoc& document, const std::filesystem::path& file) {
  const auto preset = LoadTextOnPathPresetFile(file);
  if (!preset) return preset.result();
  // With no text on a path selected this succeeds and changes nothing.
  if (!fittedText()) return {};
  using Change = WPropFittedText;
  // The mask names what the preset decides. The distance is left out at first and joins below only
  // if the preset places the text by distance; its number has no say in the other positions.
  WPropFittedText wanted{.changed = Change::orientation | Change::vertical | Change::offset |
                                    Change::side | Change::placement,
                         .fit = preset->fit,
                         .isPathClosed = !preset->wasPathOpen};
  if (preset->fit.vertical == FITTEXTDATA::Vertical::byDistance) wanted.changed |= Change::distance;
  // The way of sitting, the fill and the outline are one step. Each runs only if the one before
  // succeeded, so the first failure is what the caller gets.
  return document::allOrNothing(document, [&] {
    document::Nodes fitted = currentText(document).texts;
    // The selection may also hold texts that are on no path. They are taken out, so that the fill
    // and the outline of the preset don't reach them.
    std::erase_if(fitted, [&](const WNodeHandle& text) {
      return !selection::isFittedText(*document.version().find(text.GetStaticID()));
    });
    const document::Subject texts(document, std::move(fitted));
    Result done = ApplyPropFittedText(document, wanted);
    const text::CharacterFormat& look = preset->look.character;
    // A preset without a fill leaves that of the texts alone, and likewise with the outline.
    if (done && look.fill) done = LogLook(texts, fills::alike(*look.fill));
    if (done && look.outline) done = LogLook(texts, fills::alike(*look.outline));
    return done;
  });
}

/// Some letters on a hill, or on a circle.
CBitmap pictureOf(const std::filesystem::path& file, PixelSize size) {
  const auto preset = LoadTextOnPathPresetFile(file);
  // A file that can't be read gives an empty picture; its name still appears in the list.
  if (!preset) return {};
  text::CharacterFormat look;
  // The path is measured by the default letter size, so the proportion of letters to curve stays
  // the same whatever that size is.
  const int letter = look.types[0].size;
  const int radius = letter * 2;
  auto path = std::make_shared<geometry::Path>();
  // With control points at this share of the radius, a cubic curve comes close to a quarter of a
  // circle. A radius of 1000 gives a bow of 552.
  constexpr double round = 0.5523;
  const int bow = int(radius * round);
  path->moveTo({-radius, 0});
  path->curveTo({-radius, bow}, {-bow, radius}, {0, radius});
  path->curveTo({bow, radius}, {radius, bow}, {radius, 0});
  // The two curves so far are the upper half, from left to right: the hill. A closed path gets the
  // lower half as well.
  if (!preset->wasPathOpen) {
    path->curveTo({radius, -bow}, {bow, -radius}, {0, -radius});
    path->curveTo({-bow, -radius}, {-radius, -bow}, {-radius, 0});
    path->close();
  }
  text::Frame frame{.kind = text::Frame::Kind::curve, .path = path, .fit = preset->fit};
  // What counts on a long path would push letters off a small one.
  frame.fit.offset = 0;
  // Half a letter either way at most: with letters of 200, a distance of 900 is shown as 100.
  frame.fit.distance = std::clamp(frame.fit.distance, -letter / 2, letter / 2);
  const auto layout =
      text::Layout::of(text::Story::of(loadString(texts::pathTextSample), look), {frame});

  CBitmap picture(size, 1);
  const PixelSize all = picture.picture().size();
  // Letters are half a radius high. Around a circle that makes 3 radii, over a hill 1.5, and the
  // rest of 3.4 and 2.2 is room at the edges.
  const double height = preset->wasPathOpen ? radius * 2.2 : radius * 3.4;
  const double zoom = all.height / height;
  const double middle = preset->wasPathOpen ? all.height * 0.9 : all.height / 2.0;
  // The path counts upwards and pixels count downwards, hence the negative zoom. The foot of the
  // hill comes to nine tenths of the height, the centre of the circle to the middle.
  display::Painting painting(all, {zoom, 0, all.width / 2.0, 0, -zoom, middle});
  // The letters take the text colour of the palette and not the fill of the preset. A COLORREF has
  // red in its lowest byte: 0x332211 is red 0x11, green 0x22, blue 0x33.
  const COLORREF ink = surface::Palette::current().text;
  const auto fill = std::make_shared<const fills::Fill>(
      colour::Colour::rgb(ink & 0xFF, ink >> 8 & 0xFF, ink >> 16 & 0xFF));
  const text::Contents contents = layout->contents(0);
  painting.port().text({.glyphs = contents.glyphs, .layout = layout, .fill = fill});
  picture.picture().put({0, 0, all.width, all.height}, painting.finish().pixels);
  return picture;
}

framework::ChoiceField presetField() {
  // Being static, it can be used in the functions below, which capture nothing.
  static CPresetManager& manager = CPresetManager::ofProgram();
  return {{},
          130,
          [] {
            // The choices keep the order of the manager's presets, because the place of the chosen
            // one is used as an index into them below.
            std::vector<Choice> choices;
            for (const Preset& preset : manager.presets(presetType))
              choices.push_back({preset.name, "", pictureOf(preset.file, sampleSize)});
            return choices;
          },
          [] {
            const std::string chosen = manager.GetCurrentPreset(presetType);
            return Choice{chosen.empty() ? loadString(texts::pathTextNoPreset) : chosen, ""};
          },
          [](std::size_t place) {
            WVGDoc* const document = GetActiveVGDocIfIdle();
            const std::vector<Preset>& presets = manager.presets(presetType);
            // The presets may have become fewer since the list was shown, so the place is tested
            // before it is used.
            if (!document || place >= presets.size()) return;
            // A copy is passed, since `presets` refers to the manager's own list.
            tools::report(manager.ApplyPreset(*document, presetType, Preset(presets[place])));
          }};
}

void savePreset(WVGDoc& document) {
  savePresentPreset(document, presetType);
}

// Deletes the preset that is chosen in the manager; the drawing plays no part in it.
void DeleteTextOnPathPreset(WVGDoc&) {
  askAndDeletePreset(presetType, CPresetManager::ofProgram().GetCurrentPreset(presetType));
}

}  // namespace

// Tells the manager how to test, apply, draw and save this kind. The field and the commands of
// this feature go through the manager, so they depend on this.
void installPathPresets() {
  CPresetManager::ofProgram().add({.type = presetType,
                                   .folder = "TextOnPath",
                                   .caption = texts::pathTextPresets,
                                   .canApply = [] { return fittedText() != nullptr; },
                                   .apply = &ApplyTextOnPathPreset,
                                   .picture = &pictureOf,
                                   .present = &SaveTextOnPathPreset});
}

void registerPathPresetField(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::textOnPathPresets, {presetField()});
}

void addPathPresetCommands(DocumentCommands& map) {
  map.command(cmd::saveTextOnPathPreset, &savePreset)
      .command(cmd::deleteTextOnPathPreset, &DeleteTextOnPathPreset)
      .update(cmd::saveTextOnPathPreset,
              [](WVGDoc&, CCmdUI& ui) { ui.Enable(fittedText() != nullptr); })
      .update(cmd::deleteTextOnPathPreset, [](WVGDoc&, CCmdUI& ui) {
        CPresetManager& manager = CPresetManager::ofProgram();
        const std::vector<Preset>& presets = manager.presets(presetType);
        const auto chosen =
            std::ranges::find(presets, manager.GetCurrentPreset(presetType), &Preset::name);
        // No chosen preset, a name that is no longer in the list, and a preset that isn't the
        // user's own all leave the command disabled.
        ui.Enable(chosen != presets.end() && chosen->isOwn);
      });
}
