// Fills with outlines, and settings of text, that users keep as presets: on the bars, and for the
// panel of presets.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/OneStep.h"
#include "module/app/Messages.h"
#include "module/frame/CPresetManager.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/selection/StyleUse.h"
#include "module/selection/text/TextAttributes.h"
#include "module/styles/Presets.h"
#include "module/styles/StylePreview.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/dialogs/PresetName.h"
#include "names/texts/styles.h"
#include "styles/StoredText.h"
#include "tools/base/Creation.h"
#include "windows/dialogs/CDialog.h"

using framework::Choice;
using styles::Kind;

namespace {

/// One of the two kinds of looks.
struct Look {
  // The number under which CPresetManager keeps this kind; saving, listing and deleting all go by
  // it.
  int type;
  const char* folder;
  TextId caption;
  // Stored in the file and compared on reading, so a preset of the other kind is refused.
  const char* className;
  // Also decides the route: graphic works with the fill and outline of the bars, anything else
  // with text attributes.
  Kind style;
};
// Needs static storage: kindOf and fieldOf keep references to it, and the command templates take
// it as an argument.
constexpr Look fillAndOutline{12, "FillOutline", texts::presetLook, "CFillOutlinePresetInfo",
                              Kind::graphic};
constexpr Look ofText{13, "Text", texts::presetText, "CTextPresetInfo", Kind::artisticText};

// The attributes go out as field 1, which readLook expects to come first.
std::string toContent(const TXT_Attributes& look) {
  wire::Writer out;
  styles::write(out, 1, look);
  return out.take();
}

// Passes on the failure of readPreset. A file that can be read still counts as damaged if it has
// the class name of another kind, faulty content, or no attribute that is set.
Outcome<TXT_Attributes> readLook(const std::filesystem::path& file, const Look& look) {
  const auto preset = readPreset(file);
  if (!preset) return preset.result();
  TXT_Attributes attributes;
  wire::Reader in(preset->content);
  if (in.next() && in.field() == 1) styles::read(in, attributes);
  if (preset->className != look.className || !in.ok() || attributes.set.isEmpty())
    return Result::failure(texts::presetDamaged);
  return attributes;
}

/// What is selected, or what is drawn next, has it.
TXT_Attributes presentLook(WVGDoc& document, const Look& look) {
  TXT_Attributes present;
  if (look.style != Kind::graphic) {
    // The set tells which attributes count; it is cut down to the fields of STYLEFLAGS.
    present = GetCurrentTextAttributes(document);
    // Words in another language stay in that.
    present.set = (present.set & STYLEFLAGS::all().fields()) - text::Fields{text::Field::language};
    return present;
  }
  present.character.fill = WTBItemsMgr().someFill();
  present.character.outline = WTBItemsMgr().someOutline();
  // Just these two are marked as set, so the preset says nothing about the other attributes.
  present.set = {text::Field::fill, text::Field::outline};
  return present;
}

// Text takes the look in one call. Fill and outline need two, so they are put together in one
// allOrNothing.
Result applyLook(WVGDoc& document, const std::filesystem::path& file, const Look& look) {
  const auto wanted = readLook(file, look);
  if (!wanted) return wanted.result();
  if (look.style != Kind::graphic) return ApplyTextAttributes(document, *wanted);
  return document::allOrNothing(document, [&] {
    const WTBItemsMgr items;
    items.apply(fills::alike(WFillHandle(wanted->character.fill).GetCGEFill()));
    items.apply(fills::alike(WOutlineHandle(wanted->character.outline).GetCGEOutline()));
    return Result();
  });
}

// Draws a sample through a nameless style made for the moment. A file that cannot be read gives an
// empty picture, so fieldOf can still list the preset by its name.
CBitmap pictureOfLook(const std::filesystem::path& file, PixelSize size, const Look& look) {
  const auto attributes = readLook(file, look);
  if (!attributes) return {};
  // Static, so the list of usual styles is built once, for the first picture, and not again for
  // each preset.
  static const WStyleList usual;
  return pictureOf(std::make_shared<WStyle>(WStyle::Parts{look.style, "", *attributes, 0, {}},
                                            usual.defaultOf(look.style)),
                   size);
}

/// With nothing selected it is for what is drawn next.
bool canApply(const Look& look) {
  // A text look is held to a stricter test only if the bars work on the selection: then there has
  // to be text in it.
  const WTBItemsMgr items;
  if (look.style == Kind::graphic || items.target() != ItemGroupTarget_Selection)
    return items.isAvailable();
  // The mask 3 is binary 011, so bits 0 and 1 count and bit 2 does not: 110 passes, 100 alone does
  // not.
  return (GetSelectionTextKinds(*GetActiveVGDoc()) & std::bitset<styles::kinds>(3)).any();
}

// The functions keep a reference to the look, which therefore has to outlive the result. Both
// callers pass one of the constants above.
PresetKind kindOf(const Look& look) {
  return {.type = look.type,
          .folder = look.folder,
          .caption = look.caption,
          .canApply = [&look] { return canApply(look); },
          .apply =
              [&look](WVGDoc& document, const std::filesystem::path& file) {
                return applyLook(document, file, look);
              },
          .picture = [&look](const std::filesystem::path& file,
                             PixelSize size) { return pictureOfLook(file, size, look); },
          .present =
              [&look](WVGDoc& document) {
                return PresetFile{.className = look.className,
                                  .type = std::uint32_t(look.type),
                                  .content = toContent(presentLook(document, look))};
              },
          .isForShapes = look.style == Kind::graphic};
}

// The functions run after this one has returned. Capturing by reference holds because both names
// refer to objects that live on: the manager of the program and one of the constants.
framework::ChoiceField fieldOf(const Look& look) {
  CPresetManager& manager = CPresetManager::ofProgram();
  return {{},
          150,
          [&] {
            std::vector<Choice> choices;
            for (const Preset& preset : manager.presets(look.type))
              choices.push_back({preset.name, "", pictureOfLook(preset.file, sampleSize, look)});
            return choices;
          },
          [&] {
            return Choice{manager.GetCurrentPreset(look.type), ""};
          },
          [&](std::size_t place) {
            WVGDoc* const document = GetActiveVGDocIfIdle();
            const std::vector<Preset>& presets = manager.presets(look.type);
            // The place comes from a list shown earlier, so it is checked against the present one:
            // with 4 presets, 4 is already out of range.
            if (!document || place >= presets.size() || !canApply(look)) return;
            // A copy is passed, so the call does not depend on an element of the manager's own
            // list.
            tools::report(manager.ApplyPreset(*document, look.type, Preset(presets[place])));
          }};
}

// With the look as a template argument, each kind gets a plain function whose address can be
// registered as a command.
template <const Look& look>
void save(WVGDoc& document) {
  savePresentPreset(document, look.type);
}

template <const Look& look>
void remove(WVGDoc&) {
  askAndDeletePreset(look.type, CPresetManager::ofProgram().GetCurrentPreset(look.type));
}

template <const Look& look>
void updateRemove(WVGDoc&, CCmdUI& ui) {
  CPresetManager& manager = CPresetManager::ofProgram();
  const std::vector<Preset>& presets = manager.presets(look.type);
  const auto chosen =
      std::ranges::find(presets, manager.GetCurrentPreset(look.type), &Preset::name);
  // The current preset is known by name alone. A name that is not in the list gives end(), which
  // has to be ruled out before isOwn is read.
  ui.Enable(chosen != presets.end() && chosen->isOwn);
}

class PresetNameDialog : public CDialog {
 public:
  PresetNameDialog() : CDialog(dialogs::presetName) {}
  std::string name;

 protected:
  void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, dialogs::PresetName::name, name); }
};

}  // namespace

// Returns the name under which the preset was saved, or nothing if the user cancels either
// question or saving fails. A cancel is silent, a failure is reported.
std::optional<std::string> savePresentPreset(WVGDoc& document, int type) {
  CPresetManager& manager = CPresetManager::ofProgram();
  PresetNameDialog dialog;
  if (dialog.DoModal() != IDOK) return std::nullopt;
  const std::string name(trimmed(dialog.name));
  // The trimmed name is both compared and saved, so " Red " asks about replacing "Red". Presets
  // that are not the user's own do not raise the question.
  const bool isTaken = std::ranges::any_of(
      manager.presets(type), [&](const Preset& each) { return each.isOwn && each.name == name; });
  if (isTaken && AfxMessageBox(filled(loadString(texts::presetReplace), {name}),
                               MB_OKCANCEL | MB_ICONQUESTION) != IDOK) {
    return std::nullopt;
  }
  // The type has to be one that was added to the manager, since what find gives is used unchecked.
  // The look is read after the dialogs have closed.
  const Result saved = manager.SavePreset(type, name, manager.find(type)->present(document));
  tools::report(saved);
  return saved ? std::optional(name) : std::nullopt;
}

// True only if the user agreed and the preset was deleted.
bool askAndDeletePreset(int type, const std::string& name) {
  if (AfxMessageBox(filled(loadString(texts::presetDelete), {name}),
                    MB_OKCANCEL | MB_ICONQUESTION) != IDOK) {
    return false;
  }
  const Result deleted = CPresetManager::ofProgram().DeletePreset(type, name);
  tools::report(deleted);
  return deleted.ok();
}

void installLookPresets() {
  CPresetManager& manager = CPresetManager::ofProgram();
  manager.add(kindOf(fillAndOutline));
  manager.add(kindOf(ofText));
}

void registerPresetFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::fillAndOutlinePresets, {fieldOf(fillAndOutline)});
  frame.registerFields(cmd::textPresets, {fieldOf(ofText)});
}

void addPresetCommands(DocumentCommands& map) {
  // Shared by both save commands; deleting depends on the chosen preset instead.
  const auto whenAvailable = [](WVGDoc&, CCmdUI& ui) { ui.Enable(WTBItemsMgr().isAvailable()); };
  map.command(cmd::saveFillAndOutlinePreset, &save<fillAndOutline>)
      .update(cmd::saveFillAndOutlinePreset, whenAvailable)
      .command(cmd::deleteFillAndOutlinePreset, &remove<fillAndOutline>)
      .update(cmd::deleteFillAndOutlinePreset, &updateRemove<fillAndOutline>)
      .command(cmd::saveTextPreset, &save<ofText>)
      .update(cmd::saveTextPreset, whenAvailable)
      .command(cmd::deleteTextPreset, &remove<ofText>)
      .update(cmd::deleteTextPreset, &updateRemove<ofText>);
}
