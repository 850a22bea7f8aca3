#include "module/movies/WBehaviorsDlg.h"

#include <algorithm>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/web/LinkProperties.h"
#include "module/web/Rollovers.h"
#include "names/dialogs/Actions.h"
#include "names/texts/movies.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"

using movies::ActionFields;
using movies::Content;
using movies::Owner;
using Item = BEHAVIORITEM;
using enum dialogs::Actions::Control;

WBehaviorsDlg::WBehaviorsDlg(WVGDoc& document, const movies::ActionOwner& owner)
    : CDialog(dialogs::actions),
      document_(document),
      owner_(owner),
      list_(movies::actionsOf(document, owner)),
      link_(movies::linkLookOf(document, owner)) {}

const MessageMap& WBehaviorsDlg::GetMessageMap() const {
  using D = WBehaviorsDlg;
  static const auto map =
      MessageMapOf<D>(CDialog::GetMessageMap())
          .control(CBN_SELCHANGE, kind, &D::OnActionSelChange)
          .control(LBN_SELCHANGE, list, &D::OnListSelChange)
          .control(CBN_SELCHANGE, way, &D::OnWayChange)
          .control(CBN_SELCHANGE, words, &D::UpdateListButtons)
          .control(CBN_EDITCHANGE, words, &D::UpdateListButtons)
          .control(CBN_SELCHANGE, second, &D::UpdateListButtons)
          .control(CBN_EDITCHANGE, second, &D::UpdateListButtons)
          .control(NBN_CHANGE, number, &D::UpdateListButtons)
          .control(NBN_TYPE, number, &D::UpdateListButtons)
          .control(EN_CHANGE, frameLabel, &D::showTitle)
          .control(CBN_DROPDOWN, foreground,
                   [](D& dialog) { dialog.chooseColour(foreground, dialog.link_.foreground); })
          .control(CBN_DROPDOWN, background,
                   [](D& dialog) { dialog.chooseColour(background, dialog.link_.background); })
          .command(browse, &D::OnBrowse)
          .command(addAction, &D::OnAddOrUpdate)
          .command(removeAction, &D::OnDeleteEntry)
          .command(up, &D::OnMoveUp)
          .command(down, &D::OnMoveDown);
  return map;
}

bool WBehaviorsDlg::OnInitDialog() {
  const bool isFrame = owner_.owner == Owner::frame;
  for (const int control : {int(labelLabel), int(frameLabel), int(showsLabel)})
    showItem(control, isFrame);
  // Without frames nobody would hear it.
  showItem(soundNote, isFrame && g_pVGApp->IsInAnimationMode());
  GetDlgItem<CEdit>(frameLabel)->LimitText(int(BEHAVIOR_LIST_PROP::longestLabel));
  SetDlgItemText(frameLabel, list_.label);
  CheckDlgButton(showsLabel, list_.frameFlag);
  for (const auto& [button, icon] :
       {std::pair(int(up), "go-up"), {int(down), "go-down"}, {int(removeAction), "edit-delete"}})
    GetDlgItem<CButton>(button)->SetIcon(icon);

  CComboBox& kinds = *GetDlgItem<CComboBox>(kind);
  for (const Item::Kind each : movies::kindsFor(owner_.owner, owner_.hasSound())) {
    const int place = kinds.AddString(loadString(movies::fieldsOf(each)->name));
    kinds.SetItemData(place, int(each));
  }
  showLinkLook();
  showTitle();
  const bool isOne = owner_.owner == Owner::object && list_.records.size() == 1;
  showList(isOne ? 0 : -1);
  if (!isOne) showAction({.kind = std::uint32_t(kinds.GetItemData(0).number())});
  return CDialog::OnInitDialog();
}

void WBehaviorsDlg::showTitle() {
  SetWindowText(filled(loadString(texts::actionTitle),
                       {movies::nameOf(document_, owner_, GetDlgItemText(frameLabel))}));
}

Item* WBehaviorsDlg::selected() {
  const int place = GetDlgItem<CListBox>(list)->GetCurSel();
  return place < 0 ? nullptr : &list_.records[std::size_t(place)];
}

void WBehaviorsDlg::showList(int selection) {
  CListBox& entries = *GetDlgItem<CListBox>(list);
  entries.ResetContent();
  for (const Item& each : list_.records) entries.AddString(movies::summaryOf(each));
  entries.SetCurSel(selection);
  OnListSelChange();
}

void WBehaviorsDlg::OnListSelChange() {
  if (const Item* const action = selected()) {
    showAction(*action);
  } else {
    UpdateListButtons();
  }
}

void WBehaviorsDlg::OnActionSelChange() {
  isChosen_ = true;
  CComboBox& kinds = *GetDlgItem<CComboBox>(kind);
  const auto chosen = std::uint32_t(kinds.GetItemData(kinds.GetCurSel()).number());
  if (chosen == shown_.kind) return;
  // A link or a sound that is there already is changed, and no second one made.
  const auto present = std::ranges::find(list_.records, chosen, &Item::kind);
  if (movies::fieldsOf(chosen)->isSingle && present != list_.records.end()) {
    GetDlgItem<CListBox>(list)->SetCurSel(int(present - list_.records.begin()));
    return OnListSelChange();
  }
  GetDlgItem<CListBox>(list)->SetCurSel(-1);
  Item action{.kind = chosen};
  // What most people want.
  if (chosen == Item::goTo || chosen == Item::waitForLoad) action.mode = goingTo::frame;
  action.number = chosen == Item::switchQuality ? 0 : 1;
  showAction(action);
}

void WBehaviorsDlg::OnWayChange() {
  Item action = actionInFields();
  action.text = action.text2 = "";
  if (action.number == 0) action.number = 1;
  showAction(action);
}

std::vector<std::string> WBehaviorsDlg::loadedMovies() const {
  // Those that are there when the selected action comes.
  const int last = GetDlgItem<CListBox>(list)->GetCurSel();
  std::vector<std::string> names;
  for (std::size_t i = 0; i < list_.records.size() && int(i) != last; ++i) {
    if (list_.records[i].kind == Item::loadMovie) names.push_back(list_.records[i].text);
  }
  return names;
}

int WBehaviorsDlg::shownFrame() const {
  return owner_.owner == Owner::frame ? owner_.frame : document_.GetActiveFrame();
}

std::vector<std::string> WBehaviorsDlg::choicesFor(Content field) {
  const document::Version& version = document_.version();
  if (field == Content::label)
    return movies::frameLabels(version, owner_.owner == Owner::frame ? owner_.frame : 0);
  if (field == Content::symbol) {
    const bool isSeenNow = shown_.kind == Item::showSymbol || shown_.kind == Item::hideSymbol;
    return movies::symbolNames(version, isSeenNow ? shownFrame() : 0);
  }
  if (field == Content::soundFile) return web::recentTexts(web::Recent::sounds);
  if (field == Content::browserFrame) {
    std::vector<std::string> frames = web::targetFrames();
    // It is the one without a name.
    frames.erase(frames.begin());
    return frames;
  }
  std::vector<std::string> choices;
  if (field != Content::address) return choices;
  for (const std::string& recent : web::recentTexts(web::Recent::addresses))
    choices.push_back(web::captionOf(recent));
  for (const web::LinkPlace& place : web::placesIn(document_)) choices.push_back(place.caption);
  return choices;
}

void WBehaviorsDlg::showAction(const Item& action) {
  shown_ = action;
  CComboBox& kinds = *GetDlgItem<CComboBox>(kind);
  int place = kinds.GetCount() - 1;
  while (place >= 0 && std::uint32_t(kinds.GetItemData(place).number()) != action.kind) --place;
  kinds.SetCurSel(place);
  showFields();
  UpdateListButtons();
}

void WBehaviorsDlg::showFields() {
  static const ActionFields none;
  const ActionFields* const known = movies::fieldsOf(shown_.kind);
  const ActionFields& fields = known ? *known : none;
  const ActionFields::Way form = movies::wayOf(shown_);
  const auto show = [this](std::initializer_list<int> controls, bool isThere) {
    for (const int control : controls) showItem(control, isThere);
  };
  const auto fill = [this](int control, std::vector<std::string> choices,
                           const std::string& value) {
    GetDlgItem<CComboBox>(control)->SetStrings(choices);
    SetDlgItemText(control, value);
  };

  show({targetLabel, target}, fields.hasTarget);
  if (fields.hasTarget) {
    std::vector<std::string> targets{loadString(texts::actionThisDrawing)};
    for (const std::string& name : movies::symbolNames(document_.version(), shownFrame()))
      targets.push_back(name);
    for (const std::string& name : loadedMovies()) targets.push_back(name);
    const std::string present = shown_.target.empty() ? targets.front() : shown_.target;
    fill(target, std::move(targets), present);
  }
  show({wayLabel, way}, !fields.ways.empty());
  CComboBox& ways = *GetDlgItem<CComboBox>(way);
  ways.ResetContent();
  for (const ActionFields::Way& each : fields.ways) ways.AddString(loadString(each.name));
  ways.SetCurSel(int(shown_.mode));

  show({textLabel, words}, form.text != Content::none);
  showItem(browse, form.text == Content::movie || form.text == Content::soundFile);
  if (form.text != Content::none) {
    SetDlgItemText(textLabel, loadString(movies::captionOf(form.text)));
    fill(words, choicesFor(form.text), shown_.text);
  }
  show({numberLabel, number}, form.number != Content::none);
  if (form.number != Content::none) {
    SetDlgItemText(numberLabel, loadString(movies::captionOf(form.number)));
    // Frames that come before may have pushed a jump further than one can type.
    const double most = std::max(999, std::abs(shown_.number));
    GetDlgItem<WNumbox>(number)->Initialize({.range = {form.number == Content::steps   ? -most
                                                       : form.number == Content::frame ? 1
                                                                                       : 0,
                                                       most},
                                             .unit = Unit::integer},
                                            shown_.number);
  }
  show({areaLabel, area, foregroundLabel, foreground, backgroundLabel, background, tipLabel, tip},
       shown_.kind == Item::link && owner_.owner != Owner::frame);
  show({secondLabel, second}, form.text2 != Content::none);
  if (form.text2 != Content::none) {
    SetDlgItemText(secondLabel, loadString(movies::captionOf(form.text2)));
    fill(second, choicesFor(form.text2), shown_.text2);
  }
}

panels::ColourComboBox WBehaviorsDlg::colourBox(int control) {
  return {*GetDlgItem<CComboBox>(control), true};
}

void WBehaviorsDlg::chooseColour(int control, colour::Colour& colour) {
  panels::ColourComboBox box = colourBox(control);
  box.show(colour);
  if (const auto chosen = box.choose()) box.show(colour = *chosen);
}

void WBehaviorsDlg::showLinkLook() {
  CComboBox& areas = *GetDlgItem<CComboBox>(area);
  areas.SetStrings(
      {loadString(texts::actionCoversRectangle), loadString(texts::actionFollowsShape)});
  areas.SetCurSel(link_.region == URLINFO::Region::shape ? 1 : 0);
  colourBox(foreground).show(link_.foreground);
  colourBox(background).show(link_.background);
  SetDlgItemText(tip, link_.tip);
}

movies::LinkLook WBehaviorsDlg::linkLookInFields() {
  movies::LinkLook look = link_;
  const bool followsShape = GetDlgItem<CComboBox>(area)->GetCurSel() == 1;
  if (followsShape != (look.region == URLINFO::Region::shape))
    look.region = followsShape ? URLINFO::Region::shape : URLINFO::Region::rectangle;
  look.tip = trimmed(GetDlgItemText(tip));
  return look;
}

Item WBehaviorsDlg::actionInFields() {
  Item action{.kind = shown_.kind};
  const ActionFields* const fields = movies::fieldsOf(action.kind);
  if (!fields) return shown_;
  if (fields->hasTarget && GetDlgItemText(target) != loadString(texts::actionThisDrawing))
    action.target = trimmed(GetDlgItemText(target));
  if (!fields->ways.empty())
    action.mode = std::uint32_t(std::max(GetDlgItem<CComboBox>(way)->GetCurSel(), 0));
  const ActionFields::Way form = movies::wayOf(action);
  if (form.text != Content::none) action.text = trimmed(GetDlgItemText(words));
  if (form.number != Content::none) action.number = int(GetDlgItem<WNumbox>(number)->GetValue());
  if (form.text2 != Content::none) action.text2 = trimmed(GetDlgItemText(second));
  return action;
}

void WBehaviorsDlg::UpdateListButtons() {
  const int place = GetDlgItem<CListBox>(list)->GetCurSel();
  enableItem(removeAction, place >= 0);
  enableItem(up, place > 0);
  enableItem(down, place >= 0 && place + 1 < int(list_.records.size()));
  const Item* const present = selected();
  const bool changes = present && present->kind == shown_.kind;
  SetDlgItemText(addAction, loadString(changes ? texts::actionChange : texts::actionAdd));
  const Item action = actionInFields();
  enableItem(addAction, movies::isComplete(action) && !(changes && *present == action));
}

void WBehaviorsDlg::OnBrowse() {
  const bool isSound = shown_.kind == Item::sound;
  CFileDialog dialog(CFileDialog::For::opening, this);
  dialog.types = {isSound ? CFileDialog::Type{loadString(texts::actionSounds), "*.wav"}
                          : CFileDialog::Type{loadString(texts::actionMovies), "*.swf"}};
  if (dialog.DoModal() != IDOK) return;
  // A movie lies beside this one, wherever both go.
  SetDlgItemText(words, isSound ? dialog.GetPathName()
                                : std::filesystem::path(dialog.GetPathName()).filename().string());
  UpdateListButtons();
}

bool WBehaviorsDlg::takeAction() {
  const Item action = actionInFields();
  if (action.kind == Item::sound) {
    if (const Result fits = web::MakeSoundFileName(action.text); !fits) {
      ShowWarningText(fits.reason());
      return false;
    }
  }
  isChosen_ = false;
  Item* const present = selected();
  if (present && present->kind == action.kind) {
    *present = action;
    showList(int(present - list_.records.data()));
    return true;
  }
  list_.records.push_back(action);
  // Another one like it can follow, once something is changed.
  showList(-1);
  enableItem(addAction, false);
  return true;
}

void WBehaviorsDlg::OnDeleteEntry() {
  const int place = GetDlgItem<CListBox>(list)->GetCurSel();
  if (place < 0) return;
  list_.records.erase(list_.records.begin() + place);
  showList(std::min(place, int(list_.records.size()) - 1));
}

void WBehaviorsDlg::move(int places) {
  const int from = GetDlgItem<CListBox>(list)->GetCurSel();
  const int to = from + places;
  if (from < 0 || to < 0 || to >= int(list_.records.size())) return;
  std::swap(list_.records[std::size_t(from)], list_.records[std::size_t(to)]);
  showList(to);
}

void WBehaviorsDlg::OnOK() {
  // A change that stands ready in the fields is meant too, and so is a new action that the user has
  // chosen, or the only one that there is.
  const bool isMeant = isChosen_ || selected() || owner_.owner == Owner::object;
  if (isMeant && GetDlgItem(addAction)->IsWindowEnabled() && !takeAction()) return;
  if (owner_.owner == Owner::frame) {
    list_.label = trimmed(GetDlgItemText(frameLabel));
    list_.frameFlag = IsDlgButtonChecked(showsLabel);
  }
  const Result set = movies::setActions(document_, owner_, list_, linkLookInFields());
  if (!set) return ShowWarningText(set.reason());
  CDialog::OnOK();
}

void movies::EditActions(WVGDoc& document, const ActionOwner& owner) {
  WBehaviorsDlg(document, owner).DoModal();
}
