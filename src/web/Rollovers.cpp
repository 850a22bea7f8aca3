/*
 * Carries out the rollover commands and ties them to menus, a property page and its fields. A
 * handler looks up the rollover it is meant for, hands the change to one of the Log functions and
 * passes the result to tools::report. Some handlers take the single selected rollover, others the
 * one rolloverAtHand() gives. Nothing is remembered between calls: the rollover and its shown
 * state are read from the document anew, by the handlers as by the tests that enable them. Page
 * and fields meet through the command ids, so both have to use the same ones.
 */
#include "module/web/Rollovers.h"

#include <filesystem>

#include "application/PropertyRecords.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/operations/Containers.h"
#include "framework/Fields.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/web/LinkProperties.h"
#include "names/commands.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "windows/dialogs/CFileDialog.h"

using document::MouseState;
using document::Node;

namespace web {

namespace {

// MouseState::none is the mark of a node that is no rollover. Null, too, when onlySelected() gives
// no node.
const Node* selectedRollover(const WVGDoc& document) {
  const Node* const node = tools::onlySelected(document);
  return node && document::shownStateOf(*node) != MouseState::none ? node : nullptr;
}

// Names this one rollover by its handle, so the operation doesn't depend on what is selected.
document::Subject subjectOf(WVGDoc& document, const Node& rollover) {
  return {document, {document.handle(rollover)}};
}

// Gives none, not normal, when there is no rollover at hand. Whoever compares the result with
// normal has to test for a rollover as well, as the commands below do.
MouseState shownState(const WVGDoc& document) {
  const Node* const rollover = rolloverAtHand(document);
  return rollover ? document::shownStateOf(*rollover) : MouseState::none;
}

// Keeps rollovers from being nested: refused inside one, while one is edited, and when a selected
// object is one already. With nothing selected none_of is true, so the answer then rests on the
// selection info.
bool canBecomeRollover(const WVGDoc& document) {
  const document::Version& version = document.version();
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.HasValidContainerContents() && !info.IsEditingRollover() &&
         !info.IsInsideRollover() &&
         std::ranges::none_of(document.selection().ids(), [&](document::NodeId id) {
           return document::shownStateOf(*version.find(id)) != MouseState::none;
         });
}

// Cancelling leaves the sound as it was. A chosen path takes the same way as a typed one and is
// tested again there, since the filter in the dialog is just an offer.
void chooseSound(WVGDoc& document) {
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = loadString(texts::rolloverSoundTitle);
  dialog.types = {{loadString(texts::rolloverSounds), "*.wav"}};
  if (dialog.DoModal() == IDOK) SetRolloverStateSound(document, dialog.GetPathName());
}

}  // namespace

// Makes no test of its own: canBecomeRollover() merely enables the command, and a refusal by
// LogROCreate() reaches the user through the report.
void CreateRollover(WVGDoc& document) {
  tools::report(LogROCreate(document));
}

void BreakApartRollover(WVGDoc& document) {
  tools::report(LogROBreakApart(document));
}

void EditRollover(WVGDoc& document) {
  if (const Node* const rollover = selectedRollover(document))
    tools::report(LogInsetraStartEdit(document, document.handle(*rollover)));
}

// Does nothing when no rollover is open, so it can be called without asking first.
void FinishRolloverEdit(WVGDoc& document) {
  if (document::openRollover(document.version())) tools::report(LogInsetraStopEdit(document));
}

void ClearRolloverState(WVGDoc& document) {
  // shownState() goes through rolloverAtHand() as well, so the state belongs to the rollover that
  // is cleared.
  if (const Node* const rollover = rolloverAtHand(document))
    tools::report(LogROClear(subjectOf(document, *rollover), shownState(document)));
}

void DuplicateRolloverState(WVGDoc& document) {
  if (const Node* const rollover = rolloverAtHand(document))
    tools::report(LogROCopy(subjectOf(document, *rollover), shownState(document)));
}

void SetRolloverStateSound(WVGDoc& document, const std::string& file) {
  const Node* const rollover = selectedRollover(document);
  const MouseState state = shownState(document);
  // The name it has already is no change. This comes before the file is tested, so entering the
  // current name again reports nothing, even if the file is gone by now.
  if (!rollover || document::soundOf(document.version(), *rollover, state) == file) return;
  // A step runs if those before it succeeded: a refused name reaches neither the document nor the
  // recent sounds, and a failed change isn't remembered. The first failure is the one reported.
  Result set = MakeSoundFileName(file);
  if (set) set = LogROStateWithName(subjectOf(document, *rollover), state, file);
  if (set) addRecentText(Recent::sounds, file);
  tools::report(set);
}

Result MakeSoundFileName(const std::string& file) {
  // Has to come before the test of the ending, which an empty name would fail; then a sound could
  // not be taken away.
  if (file.empty()) return {};
  if (!endsWithIgnoringCase(file, ".wav"))
    return Result::failure(filled(loadString(texts::rolloverNoSound), {file}));
  // With an error code the call doesn't throw: a path that can't be looked up counts as gone. So
  // does a folder, even one named "click.wav".
  std::error_code none;
  return std::filesystem::is_regular_file(file, none)
             ? Result()
             : Result::failure(filled(loadString(texts::rolloverSoundGone), {file}));
}

void addRolloverCommands() {
  addCommands<WVGDoc>([](DocumentCommands& map) {
    const auto withSelected = [](WVGDoc& document, CCmdUI& ui) {
      ui.Enable(selectedRollover(document) != nullptr);
    };
    // It is heard when the pointer comes or presses.
    const auto withSound = [](WVGDoc& document, CCmdUI& ui) {
      ui.Enable(selectedRollover(document) && shownState(document) != MouseState::normal);
    };
    const auto withOpen = [](WVGDoc& document, CCmdUI& ui) {
      ui.Enable(document::openRollover(document.version()) != nullptr);
    };
    map.command(cmd::createRollover, &CreateRollover)
        .update(cmd::createRollover,
                [](WVGDoc& document, CCmdUI& ui) { ui.Enable(canBecomeRollover(document)); })
        .command(cmd::breakRolloverApart, &BreakApartRollover)
        .update(cmd::breakRolloverApart, withSelected)
        .command(cmd::editRollover, &EditRollover)
        .update(cmd::editRollover, withSelected)
        .command(cmd::finishEditingRollover, &FinishRolloverEdit)
        .update(cmd::finishEditingRollover, withOpen)
        .command(cmd::duplicateRolloverState, &DuplicateRolloverState)
        .update(cmd::duplicateRolloverState, withOpen)
        .command(cmd::clearRolloverState, &ClearRolloverState)
        .update(cmd::clearRolloverState,
                [](WVGDoc& document, CCmdUI& ui) {
                  // The normal state can't be cleared by this command. The test for an open
                  // rollover comes first because shownState() differs from normal without any
                  // rollover, too.
                  ui.Enable(document::openRollover(document.version()) &&
                            shownState(document) != MouseState::normal);
                })
        .command(cmd::chooseRolloverSound, &chooseSound)
        .update(cmd::chooseRolloverSound, withSound)
        .update(cmd::rolloverSound, withSound)
        .update(cmd::rolloverState, [](WVGDoc& document, CCmdUI& ui) {
          ui.Enable(rolloverAtHand(document) != nullptr);
        });
  });
}

void registerRolloverSection() {
  constexpr int afterShapes = propertiesOf::shape + 18;
  registerPropertyPage(
      {.number = afterShapes,
       .caption = texts::barRollover,
       .suits =
           [](const WSelectionInfo&) {
             // The selection info passed in isn't used, as rolloverAtHand() needs the document
             // itself.
             const WVGDoc* const document = GetActiveVGDoc();
             return document && rolloverAtHand(*document);
           },
       .rows = {{cmd::rolloverState, texts::rolloverState},
                {cmd::rolloverSound, texts::rolloverSound, {cmd::chooseRolloverSound}},
                {.command = cmd::editRollover,
                 .label = texts::rolloverContents,
                 .more = {cmd::finishEditingRollover, cmd::duplicateRolloverState,
                          cmd::clearRolloverState}}}});
}

void registerRolloverFields(WCmnUI_FrameWrkMgr& frame) {
  // Listed in the order of document::mouseStates. The choice comes back as a place in this list
  // and is looked up in the same array, so leaving one out here would shift those after it.
  const auto choices = [] {
    std::vector<framework::Choice> all;
    for (const MouseState state : document::mouseStates)
      all.push_back({GetRolloverStateName(state), ""});
    return all;
  };
  const auto shown = [] {
    const WVGDoc* const document = GetActiveVGDoc();
    return framework::Choice{document ? GetRolloverStateName(shownState(*document)) : "", ""};
  };
  const auto choose = [](std::size_t place) {
    // Changes ask for the document if it is idle, and are dropped when there is none; showing a
    // value makes do with the active one.
    if (WVGDoc* const document = GetActiveVGDocIfIdle())
      RegroupRolloverState(*document, document::mouseStates[place]);
  };
  frame.registerFields(cmd::rolloverState,
                       {framework::ChoiceField{
                           {loadString(texts::rolloverState), ""}, 130, choices, shown, choose}});
  const auto sounds = [] {
    std::vector<framework::Choice> all;
    for (const std::string& file : recentTexts(Recent::sounds)) all.push_back({file, ""});
    return all;
  };
  // Serves typed names and those picked from the list. It answers with success whatever happens,
  // because SetRolloverStateSound() reports failures itself.
  const auto setSound = [](const std::string& file) {
    if (WVGDoc* const document = GetActiveVGDocIfIdle()) SetRolloverStateSound(*document, file);
    return Result();
  };
  frame.registerFields(
      cmd::rolloverSound,
      {framework::ChoiceField{
          .label = {loadString(texts::rolloverSound), ""},
          .width = 160,
          .choices = sounds,
          .shown =
              [] {
                const WVGDoc* const document = GetActiveVGDoc();
                return framework::Choice{
                    document ? document->GetSelectionInfo().GetPropRollover().sound : "", ""};
              },
          .choose =
              [setSound](std::size_t place) { (void)setSound(recentTexts(Recent::sounds)[place]); },
          .type = setSound}});
}

}  // namespace web
