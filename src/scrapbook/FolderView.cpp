/*
 * Joins a list, a tree and an address field into one browser of folders. Navigate() notes a folder
 * in visited_, at place_, and show() puts it up and starts a listing, whose parts OnListed() moves
 * into the model. Refresh() reads the same folder again without emptying the list, which
 * isReadAgain_ tells OnListed(). List and tree lead each other: revealInTree() selects the folder
 * that is shown, followTree() shows the one that is selected. As show() clears toSelect_ and
 * typed_, callers have to set them after it.
 */
#include "module/scrapbook/FolderView.h"

#include <numeric>
#include <typeinfo>

#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/scrapbook/FolderMenu.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "module/scrapbook/ThumbnailSizeDialog.h"
#include "names/dialogs/FolderView.h"
#include "names/texts/scrapbook.h"
#include "windows/HeldButtons.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CSplitterCtrl.h"
#include "windows/controls/EmptyList.h"
#include "windows/controls/OpenField.h"

namespace scrapbook {
namespace {

namespace ui = dialogs::FolderView;

// Messages of this window to itself: the first three say that a listing, the tree or the
// thumbnails have news to collect, the last that a name is waiting in newName_.
constexpr UINT listed = WM_USER + 0x20, treeRead = WM_USER + 0x21, thumbnailsMade = WM_USER + 0x22,
               nameTyped = WM_USER + 0x23;

constexpr std::pair<int, const char*> icons[] = {{ui::back, "go-previous"},
                                                 {ui::forward, "go-next"},
                                                 {ui::up, "go-up"},
                                                 {ui::thumbnails, "view-preview"},
                                                 {ui::smallIcons, "view-list-icons"},
                                                 {ui::names, "view-list-text"},
                                                 {ui::details, "view-list-details"},
                                                 {ui::flyOut, "view-fullscreen"},
                                                 {ui::more, "overflow-menu"}};

constexpr std::pair<int, Look> looks[] = {{ui::thumbnails, Look::thumbnails},
                                          {ui::smallIcons, Look::icons},
                                          {ui::names, Look::names},
                                          {ui::details, Look::details}};

/// What keys do in the lists; Delete and F2 are theirs.
FolderEntry entryOf(int key) {
  // F5 works without Ctrl; the keys below need it.
  if (key == VK_F1 + 4) return FolderEntry::refresh;
  // An empty FolderEntry is 0, which none of the entries has, as they start at 19601. It stands
  // for "no entry".
  if (!isKeyDown(VK_CONTROL)) return {};
  switch (key) {
    case 'C':
      return FolderEntry::copy;
    case 'X':
      return FolderEntry::cut;
    case 'V':
      return FolderEntry::paste;
    case 'A':
      return FolderEntry::selectAll;
    default:
      return {};
  }
}

std::string settingsKey(const std::string& view) {
  return "ScrapBook/" + view;
}

}  // namespace

FolderView::FolderView(FolderViewParts parts)
    : CDialog(dialogs::folderView),
      parts_(std::move(parts)),
      model_(std::make_shared<FolderModel>()) {}

FolderView::~FolderView() {
  // As long as it can keep what the user has chosen.
  DestroyWindow();
}

const MessageMap& FolderView::GetMessageMap() const {
  using View = FolderView;
  // Built once, by the first view, and then shared by all of them. Handlers must therefore use the
  // view they are given and not capture `this`.
  static const auto map = [this] {
    auto map = MessageMapOf<View>(CDialog::GetMessageMap());
    map.message(listed, &View::OnListed)
        .message(treeRead, &View::OnTreeNews)
        .message(nameTyped, &View::rename)
        .message(takeFocus,
                 [](View& view) {
                   // Without a folder there is nothing to do in the list, so the user starts at
                   // the address.
                   CWnd& place =
                       view.folder_ ? view.list_.control() : *view.GetDlgItem(ui::address);
                   place.SetFocus();
                 })
        .message(thumbnailsMade,
                 [](View& view) {
                   if (view.thumbnails_->collect()) view.list_.refreshCells();
                 })
        .message(WM_DESTROY,
                 [](View& view) {
                   // Comes first, as it asks the controls for the splitter's share and the order
                   // of the columns.
                   view.keepSettings();
                   view.watch_.reset();
                   view.discs_.reset();
                   return view.Default();
                 })
        .command(ui::back, [](View& view) { view.go(-1); })
        .command(ui::forward, [](View& view) { view.go(1); })
        .command(ui::up, &View::GoUp)
        .command(
            ui::more,
            [](View& view) {
              // The menu opens just below the button. Its entries act on the selected items or on
              // the folder itself, depending on the entry.
              const PixelRect button = view.GetDlgItem(ui::more)->GetWindowRect();
              const UINT entry = view.menuOfFolder().choose(view, {button.left, button.bottom + 1});
              view.run(entry,
                       isForSelected(entry) ? view.chosen() : FolderChoice{view.folder_, {}});
            })
        .message(WM_CONTEXTMENU,
                 [](View& view, WPARAM, LPARAM place) { view.OnContextMenu(place.point()); })
        .command(ui::flyOut, [](View& view) { view.flyOut_.open(view.list_.control()); })
        .control(CBN_DROPDOWN, ui::address, &View::offerAddresses)
        .control(CBN_SELENDOK, ui::address, &View::OnAddressChosen)
        .notify(RWN_PRESS, ui::tree,
                [](View& view, NMROWPRESS& press) {
                  // A press comes before the choice that it causes, so that OnTreeChosen() can
                  // tell mouse from keys, and a right press, which wants the menu, from one that
                  // opens the folder.
                  view.isTreeLedByKeys_ = false;
                  view.isTreePressedForMenu_ = press.isRight;
                })
        .notify(RWN_SELCHANGED, ui::tree, &View::OnTreeChosen)
        .notify(RWN_COLLAPSED, ui::tree, &View::OnTreeClosed)
        .message(WM_TIMER, &View::followTree)
        .notify(RWN_BEGINDRAG, ui::tree, &View::beginDrag)
        .notify(RWN_DELETE, ui::tree, [](View& view) { removeFiles(view.meant()); })
        .notify(RWN_COLUMNCLICK, ui::table, &View::OnColumnClick)
        .notify(RWN_COLUMNWIDTH, ui::table, [](View& view, NMROWS& column) {
          view.widths_[std::size_t(column.column)] = column.width;
        });
    // Both lists show the same model, so they share their handlers.
    for (const int list : {ui::icons, ui::table}) {
      map.notify(RWN_BEGINDRAG, list, &View::beginDrag).notify(RWN_DELETE, list, [](View& view) {
        removeFiles(view.chosen());
      });
      map.notify(RWN_ACTIVATED, list, &View::OnActivated)
          .notify(RWN_SELCHANGED, list, [](View& view) {
            view.showState();
            if (view.selectionChanged) view.selectionChanged();
          });
    }
    for (const auto& [button, look] : looks)
      map.command(button, [look = look](View& view) { view.SetLook(look); });
    return map;
  }();
  return map;
}

bool FolderView::OnInitDialog() {
  for (const auto& [button, icon] : icons) GetDlgItem<CButton>(button)->SetIcon(icon);
  auto& table = *GetDlgItem<CRowsCtrl>(ui::table);
  list_.attach(*GetDlgItem<CIconsCtrl>(ui::icons), table, model_);
  folders_ = GetDlgItem<CRowsCtrl>(ui::tree);
  for (const int part : {ui::back, ui::forward, ui::up, ui::address}) showItem(part, parts_.hasWay);

  thumbnails_ = std::make_unique<Thumbnails>(GetSafeHwnd(), thumbnailsMade);
  // Asks for the look at each call, so the same function serves after the look has changed.
  model_->picture = [this](const folders::Item& item) {
    return look() == Look::thumbnails ? thumbnails_->of(folder_, item)
                                      : thumbnails_->iconOf(folder_, item);
  };

  // The name is put aside and handled by a message of its own, after the list has finished with
  // its edit field. A row that has gone meanwhile leaves newName_ as it was.
  model_->renamed = [this](RowId row, const std::string& name) {
    if (const folders::Item* item = model_->item(row)) newName_ = {{folder_, {*item}}, name};
    PostMessage(nameTyped);
  };
  folders_->SetDraggable();
  takeDrops();
  // When the places change, a folder that was on a volume and is not any more has lost its disc,
  // and the view goes back to the places. isOnDisc_ is set in show(), so folder_ exists whenever
  // it is true.
  discs_ = folders::places()->watch([this] {
    if (isOnDisc_ && !folders::isOnVolume(folder_->address())) Navigate(folders::places());
  });

  const Settings settings(g_pVGApp->settingsFile());
  const std::string key = settingsKey(parts_.settings);
  looks_.read(settings, key + "/Folders");
  const auto number = [&](const char* name, std::int64_t usual) {
    return settings.number(key, name).value_or(usual);
  };
  constexpr int usualWidths[] = {150, 70, 90, 130}, usualWidth = 110;
  // The first four columns have widths of their own, and details get 110. Whatever is stored is
  // kept between 20 and 2000: a width of 5 becomes 20.
  for (std::size_t i = 0; i < std::size(widths_); ++i) {
    const int usual = i < std::size(usualWidths) ? usualWidths[i] : usualWidth;
    widths_[i] = int(
        std::clamp<std::int64_t>(number(("Width " + std::to_string(i)).c_str(), usual), 20, 2000));
  }
  showColumns();
  // Each column has its place stored, and sorting the columns by place gives the order. Places 2,
  // 0, 1, 3 for the columns 0 to 3 lead to 1, 2, 0, 3. With nothing stored, each stays at its own
  // number.
  std::vector<int> order(std::size(usualWidths));
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, {}, [&](int column) {
    return number(("Place " + std::to_string(column)).c_str(), column);
  });
  GetDlgItem<CRowsCtrl>(ui::table)->SetColumnOrder(order);
  // Setting the same look again makes the thumbnails and the list take over the new size.
  thumbnailSize_ = thumbnailSizeChanged().listen([this] { SetLook(look()); });
  // A stored number outside name to changed leaves order_ alone, as the columns of details differ
  // from folder to folder.
  if (const auto column = number("Sort", 0); column >= 0 && column <= int(Column::changed))
    order_ = {Column(column), number("Descending", 0) != 0};
  SetLook(Look(std::clamp<std::int64_t>(number("View", 0), 0, int(Look::details))));
  GetDlgItem<CSplitterCtrl>(ui::parts)->SetShare(
      int(std::clamp<std::int64_t>(number("SplitterPosition", 40), 5, 95)));
  ShowTree(parts_.canShowTree && number("Tree", 0) != 0);
  showState();
  return CDialog::OnInitDialog();
}

// Counterpart of what OnInitDialog() reads; names of settings and their meaning have to agree in
// both. It needs the controls to be alive still.
void FolderView::keepSettings() {
  Settings settings(g_pVGApp->settingsFile());
  const std::string key = settingsKey(parts_.settings);
  keepLook();
  looks_.write(settings, key + "/Folders");
  settings.set(key, "View", int(look()));
  settings.set(key, "Sort", int(order_.column.value_or(Column::name)));
  settings.set(key, "Descending", order_.isDescending);
  settings.set(key, "Tree", showsTree_);
  settings.set(key, "SplitterPosition", GetDlgItem<CSplitterCtrl>(ui::parts)->GetShare());
  for (std::size_t i = 0; i < std::size(widths_); ++i)
    settings.set(key, "Width " + std::to_string(i), widths_[i]);
  // GetColumnOrder() lists columns by place, while the settings hold the place of each column, so
  // the two are turned round here.
  const std::vector<int> order = GetDlgItem<CRowsCtrl>(ui::table)->GetColumnOrder();
  for (std::size_t i = 0; i < order.size(); ++i)
    settings.set(key, "Place " + std::to_string(order[i]), int(i));
  (void)settings.save();
}

// Where the user is

void FolderView::Navigate(folders::FolderPtr folder, std::string select) {
  if (!folder) return;
  // Without buttons to go back there is no history to keep: visited_ holds just the folder that is
  // shown.
  if (!parts_.hasWay) visited_.clear();
  // A new way drops what lay ahead. After A, B, C and two steps back, going to D leaves A, D with
  // place_ at 1.
  if (place_ < visited_.size()) visited_.resize(place_ + 1);
  visited_.push_back(folder);
  place_ = visited_.size() - 1;
  show(std::move(folder));
  // Has to follow show(), which clears it. OnListed() uses it when the item arrives.
  toSelect_ = std::move(select);
}

void FolderView::Navigate(const std::string& address) {
  // The folder that is shown has a say in what the address means, as one may be typed relative to
  // it.
  const folders::FolderPtr folder = folders::open(folder_ ? folder_->addressFor(address) : address);
  if (!folder) return ShowWarningText(filled(loadString(texts::browseNotFound), {address}));
  // Asked before Navigate() adds to visited_. An address that the view starts with is not counted
  // as typed, so leaveWhatIsGone() gives no warning about it.
  const bool isFirst = visited_.empty();
  Navigate(folder);
  typed_ = isFirst ? std::string() : address;
}

void FolderView::go(int steps) {
  // One check covers both ends: from place 0, a step of -1 wraps round to the largest number,
  // which is beyond the size too.
  const std::size_t wanted = place_ + std::size_t(steps);
  if (wanted >= visited_.size()) return;
  place_ = wanted;
  show(visited_[place_]);
}

bool FolderView::canGoUp() const {
  // The empty address is that of the places, above which there is nothing. A folder with an empty
  // parent leads to them, so it needs a view that has places.
  return folder_ && !folder_->address().empty() && (parts_.hasPlaces || !folder_->parent().empty());
}

void FolderView::GoUp() {
  if (!canGoUp()) return;
  // The folder one comes from is selected in the one above.
  Navigate(folders::open(folder_->parent()), folder_->address());
}

void FolderView::show(folders::FolderPtr folder) {
  // Results of a search come a page at a time.
  const folders::Folder& now = *folder;
  // Order and columns are compared before folder_ is replaced below. Without a former folder the
  // new one is compared with itself, and the test of folder_ decides.
  const folders::Folder& before = folder_ ? *folder_ : now;
  const Order former =
      folder_ && typeid(before) == typeid(now) ? model_->order() : Order{std::nullopt};
  const bool hasOtherColumns =
      folder->detailTitles() != (folder_ ? folder_->detailTitles() : std::vector<std::string>());
  // Has to come while folder_ is still the old one, and recallLook() once it is the new one.
  keepLook();
  folder_ = std::move(folder);
  recallLook();
  if (hasOtherColumns) showColumns();
  toSelect_.clear();
  before_.reset();
  typed_.clear();
  takesFiles_ = false;
  isOnDisc_ = folders::isOnVolume(folder_->address());
  listed_ = {};
  thumbnails_->forgetWanted();
  model_->clear();
  // A folder that brings an order of its own keeps it, unless the one before was of the same type:
  // then what the user chose there goes on, as from page to page of a search. Other folders get
  // order_.
  model_->setOrder(folder_->isOrdered() ? former : order_);
  list_.showOrder(model_->order());
  list_.refresh();
  // Makes OnListed() add to the list that was just emptied rather than replace what is in it.
  isReadAgain_ = isOutdated_ = false;
  listing_ = Listing(folder_, GetSafeHwnd(), listed, true);
  // The new folder gets its watch in OnListed(), after its last part.
  watch_.reset();
  showAddress();
  revealInTree();
  showState();
  // Comes last, so that whoever listens finds the new folder fully set up.
  if (folderChanged) folderChanged();
}

void FolderView::Refresh() {
  if (!folder_) return;
  // The places are a picture of one moment.
  if (folder_->address().empty()) folder_ = folders::open("");
  // Reading again replaces all items at once, so it needs a list that was complete. If the first
  // reading is still under way, show() starts afresh; a second reading that is interrupted can
  // simply be repeated, since its items are still there.
  isReadAgain_ = listing_.isOver() || isReadAgain_;
  if (!isReadAgain_) return show(folder_);
  isOutdated_ = false;
  listing_ = Listing(folder_, GetSafeHwnd(), listed, false);
}

void FolderView::OnListed() {
  auto part = listing_.take();
  if (!part) return;
  listed_ = part->result;
  if (part->isLast) takesFiles_ = part->takesFiles;
  // Another folder is being shown by then, and this part must not get into its model.
  if (!listed_ && leaveWhatIsGone()) return;
  typed_.clear();
  // A disc that is dead would not answer.
  if (part->isLast && !watch_) watch_ = folder_->watch([this] { follow(); });
  if (isReadAgain_) {
    model_->replaceAll(std::move(part->items));
  } else {
    model_->add(std::move(part->items));
  }
  list_.refresh();
  // The wish is kept until the item turns up, as it may come with a later part.
  if (const RowId row = toSelect_.empty() ? topRow : model_->rowOf(toSelect_); row != topRow) {
    toSelect_.clear();
    list_.select({row});
  }
  // The same for an item whose name is to be edited at once. It is selected first.
  if (const RowId row = toEdit_.empty() ? topRow : model_->rowOf(toEdit_); row != topRow) {
    toEdit_.clear();
    list_.select({row});
    list_.editName(row);
  }
  if (part->isLast) selectWhatCame();
  showState();
  if (part->isLast && listed_ && folderRead) folderRead();
  // Something changed while the folder was being read, so what has come may be old already.
  if (listing_.isOver() && isOutdated_) Refresh();
}

// A change during a reading is only noted, and OnListed() catches up on it at the end. Many
// changes in a row thus cost one more reading, not one each.
void FolderView::follow() {
  isOutdated_ = !listing_.isOver();
  if (!isOutdated_) Refresh();
}

/// The folder is none, or not there any more. False for one that only can't be read.
bool FolderView::leaveWhatIsGone() {
  const std::string address = folder_->address();
  const int error = listed_.systemError();
  // Other errors, such as a lack of rights, stay in the folder and show their reason. Addresses
  // that don't begin with a slash are not paths of files and are left alone too.
  if ((error != ENOENT && error != ENOTDIR) || !address.starts_with('/')) return false;
  // Taken out now, since show() below would clear it before the decisions are made.
  const std::string typed = std::exchange(typed_, "");
  if (!typed.empty() && error == ENOENT)
    ShowWarningText(filled(loadString(texts::browseNotFound), {typed}));
  // It is nothing to come back to.
  visited_.resize(place_);
  // A mistyped address leads back to where the user was. With A and the missing B in visited_, B
  // has been dropped above, place_ goes from 1 to 0 and A is shown again.
  if (!typed.empty() && error == ENOENT && place_ > 0) {
    show(visited_[--place_]);
    return true;
  }
  const bool isDisc = error == ENOENT && folders::canBeTakenOut(address);
  // Three ways on: a disc that is gone leads to the places, a file to its folder with the file
  // selected, and anything else to the parent. If that is gone as well, its own listing fails and
  // leads one step further up.
  Navigate(folders::open(isDisc ? "" : folder_->parent()), error == ENOTDIR ? address : "");
  return true;
}

// The tree

void FolderView::ShowTree(bool on) {
  showsTree_ = on;
  // The tree is made when it is first shown, so a view that never shows it reads nothing for it.
  // Hiding keeps it, with all that has been read.
  if (on && !tree_) {
    tree_ = std::make_shared<FolderTree>(GetSafeHwnd(), treeRead);
    folders_->SetModel(tree_);
    tree_->renamed = [this](RowId row, const std::string& name) {
      newName_ = {inTree(row), name};
      PostMessage(nameTyped);
    };
  }
  folders_->ShowWindow(on ? SW_SHOW : SW_HIDE);
  if (on) revealInTree();
}

void FolderView::revealInTree() {
  if (!showsTree_ || !folder_) return;
  const FolderTree::Found found = tree_->find(folder_->address());
  // The folder lies below none of the places, so nothing may look chosen.
  if (found.row == topRow) return folders_->SelectRows({});
  folders_->SelectRows({found.row}, true);
  // Only a folder on the way is here yet. find() has begun to read what is in it, and OnTreeNews()
  // calls this again, so the tree opens level by level down to the folder.
  if (!found.isThere) folders_->Expand(found.row);
}

void FolderView::OnTreeNews() {
  for (const RowId row : tree_->takeNews()) folders_->RefreshRow(row);
  const auto* const chosen = tree_->item(folders_->currentRow());
  // News must not pull the selection away from a user who is ahead of the list, nor set it again
  // when it is right.
  if (!folder_ || isTreeAhead_ || (chosen && chosen->address == folder_->address())) return;
  revealInTree();
  // Nobody tells a folder that it was moved away itself, to the trash or elsewhere.
  if (tree_->find(folder_->address()).isMissing && listing_.isOver()) Refresh();
}

void FolderView::OnTreeChosen() {
  constexpr int pause = 400;
  // A plain click opens the folder at once.
  if (!isTreeLedByKeys_ && !isTreePressedForMenu_) return followTree();
  isTreeAhead_ = true;
  // Each further key starts the timer anew, so running through the tree opens the folder where the
  // user rests for 400 ms, not each one passed. After a right press there is no timer: the
  // selection waits for the menu and the list stays.
  if (isTreeLedByKeys_) SetTimer(treeTimer, pause);
}

/// What is shown would lie in it, out of sight.
void FolderView::OnTreeClosed(const NMROWS& branch) {
  // Climbs from the selected row to see whether the closed branch is above it. If so, that branch
  // is selected and shown in its place.
  RowId above = folders_->currentRow();
  while (above != topRow && above != branch.row) above = tree_->parentOf(above);
  if (above == topRow || folders_->currentRow() == branch.row) return;
  folders_->SelectRows({branch.row});
  followTree();
}

void FolderView::followTree() {
  // Whoever drags the folder away still wants to see where it could go.
  constexpr int untilRelease = 20;
  // Asks again every 20 ms until the button is released. Meanwhile isTreeAhead_ keeps OnTreeNews()
  // from moving the selection back.
  if (isButtonHeld()) {
    isTreeAhead_ = true;
    return SetTimer(treeTimer, untilRelease);
  }
  // Timers repeat until they are stopped.
  KillTimer(treeTimer);
  isTreeAhead_ = false;
  const folders::Item* const chosen = tree_->item(folders_->currentRow());
  // The selection is often set by revealInTree() for the folder that is shown already; going there
  // again would add it to visited_ twice.
  if (chosen && (!folder_ || chosen->address != folder_->address()))
    Navigate(folders::open(chosen->address));
}

// The list

void FolderView::SetLook(Look look) {
  // Also called with the look unchanged, when the size of thumbnails is another one. The size goes
  // to the thumbnails before the list asks them for pictures.
  flyOut_.close();
  const int side = thumbnailSize();
  thumbnails_->setSize(side, GetScale());
  list_.setLook(look, side);
  for (const auto& [button, each] : looks) CheckDlgButton(button, each == look);
  list_.showOrder(model_->order());
}

// Copies the items, so the choice stays whole when the list is read again. Rows that have gone are
// skipped.
FolderChoice FolderView::chosen() const {
  FolderChoice choice{folder_, {}};
  for (const RowId row : list_.selected()) {
    if (const folders::Item* item = model_->item(row)) choice.items.push_back(*item);
  }
  return choice;
}

void FolderView::OnActivated() {
  FolderChoice choice = chosen();
  const folders::Item* const item = model_->item(list_.current());
  // The current item decides. If it is a folder, the view goes there and the rest of the selection
  // is ignored; if it is a file, all selected files are opened and folders among them are left
  // out.
  if (item && item->isFolder) return Navigate(folders::open(item->address));
  std::erase_if(choice.items, [](const folders::Item& each) { return each.isFolder; });
  if (choice.items.empty()) return;
  openFiles ? openFiles(choice) : scrapbook::openFiles(*this, choice);
}

void FolderView::showState() {
  enableItem(ui::back, place_ > 0);
  // Written as a sum because visited_ may be empty, and its size less one would then wrap round.
  enableItem(ui::forward, place_ + 1 < visited_.size());
  enableItem(ui::up, canGoUp());
  std::string text;
  const std::size_t all = model_->count(), some = list_.selected().size();
  if (!listed_) {
    // With an empty list the reason appears in the list itself, by tellWhyEmpty(), and the status
    // stays blank.
    if (all > 0) text = listed_.reason();
  } else if (isReading() && all == 0) {
    text = loadString(texts::browseReading);
  } else if (some > 0) {
    text = filled(loadString(texts::browseChosen), {std::to_string(some), std::to_string(all)});
  } else if (all < 2) {
    // Reached with nothing selected and at most one item.
    text = loadString(all == 0 ? texts::browseEmpty : texts::browseOne);
  } else {
    text = filled(loadString(texts::browseCount), {std::to_string(all)});
  }
  SetDlgItemText(ui::status, text);
  GetDlgItem(ui::status)->SetToolTip(text);
  tellWhyEmpty();
}

void FolderView::tellWhyEmpty() {
  std::string text;
  if (!folder_) {
    // An empty list says nothing while it is being read, as items may still come. Both lists get
    // the text, whichever of them is seen.
    text = parts_.wayToBegin;
  } else if (model_->count() == 0 && !isReading()) {
    text = listed_ ? folder_->wayToFill() : listed_.reason();
  }
  for (const int list : {ui::icons, ui::table}) SetTextOfEmptyList(*GetDlgItem(list), text);
}

// Keys

bool FolderView::PreTranslateMessage(MSG& message) {
  if (message.message != WM_KEYDOWN) return CDialog::PreTranslateMessage(message);
  const auto key = message.wParam.number();
  // In the address field Return goes there and Escape puts back the address of the folder. After
  // either the list has the focus; other keys belong to the field.
  if (GetDlgItem(ui::address)->HasFocus()) {
    if (key != VK_RETURN && key != VK_ESCAPE) return CDialog::PreTranslateMessage(message);
    if (key == VK_RETURN) {
      OnAddress();
    } else if (folder_) {
      showAddress();
    }
    list_.control().SetFocus();
    return true;
  }
  // While a name is being edited, its field needs these keys for itself: Backspace must not go up,
  // nor Ctrl+C copy files.
  if (hasOpenField(list_.control()) || hasOpenField(*folders_))
    return CDialog::PreTranslateMessage(message);
  if (key == VK_ESCAPE && flyOut_.isOpen()) {
    flyOut_.close();
    return true;
  }
  // Noted before the tree gets the key, because the choice that the key causes asks for it in
  // OnTreeChosen().
  isTreeLedByKeys_ = folders_->HasFocus();
  isTreePressedForMenu_ = false;
  const bool isInList = list_.control().HasFocus() || folders_->HasFocus();
  const FolderEntry entry = isInList ? entryOf(int(key)) : FolderEntry();
  if (isInList && key == VK_BACK) {
    GoUp();
  } else if (entry != FolderEntry()) {
    // Going up selects the folder that one comes from: nothing is to land in there.
    const bool isForFolder = entry == FolderEntry::paste && !folders_->HasFocus();
    // In the list, paste is given the folder without any items. Other entries, and paste in the
    // tree, go by what meant() answers.
    run(UINT(entry), isForFolder ? FolderChoice{folder_, {}} : meant());
  } else {
    return CDialog::PreTranslateMessage(message);
  }
  return true;
}

}  // namespace scrapbook
