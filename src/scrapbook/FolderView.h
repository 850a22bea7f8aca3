// Shows what is in a folder, and lets the user go on from there: as thumbnails, icons, names or
// with details, with a tree of all folders beside it. Files are opened, renamed, deleted, copied
// and dragged into the drawing.
//
// It is a page within another one, whose drawing has a QStackedWidget for it:
//
//   files_ = std::make_unique<FolderView>(FolderViewParts{.hasWay = false, .settings = "Found"});
//   files_->Create(dialogs::folderView, GetDlgItem(ui::place));
//   files_->Navigate(std::make_shared<FoundFiles>(...));
#pragma once

#include <unordered_set>

#include "module/scrapbook/FileActions.h"
#include "module/scrapbook/FolderDropTarget.h"
#include "module/scrapbook/FolderLooks.h"
#include "module/scrapbook/FolderTree.h"
#include "module/scrapbook/OfferedAddresses.h"
#include "module/scrapbook/Thumbnails.h"
#include "windows/controls/FlyOut.h"
#include "windows/dialogs/CDialog.h"
#include "windows/menus/CMenu.h"

namespace scrapbook {

struct FolderViewParts {
  /// The buttons back, forward and up, and the field with the address.
  bool hasWay = true;
  bool canShowTree = true;
  /// The way up leads to the places where the user begins; else it ends at a folder without parent.
  bool hasPlaces = true;
  /// Under which name the user's choices are kept.
  std::string settings = "Browse";
  /// What the user is told before he has opened any folder.
  std::string wayToBegin = {};
};

class FolderView : public CDialog {
 public:
  explicit FolderView(FolderViewParts parts = {});
  ~FolderView() override;

  /// Goes to a folder, and lets the user come back. Then something in it is selected, if it is
  /// there.
  void Navigate(folders::FolderPtr folder, std::string select = {});
  /// The user is told when it can't be found. A file leads to its folder.
  void Navigate(const std::string& address);
  /// Reads the folder again.
  void Refresh();
  void GoUp();

  /// Null at first.
  const folders::FolderPtr& folder() const { return folder_; }
  /// With none selected, the folder alone.
  FolderChoice chosen() const;
  std::size_t count() const { return model_->count(); }
  bool isReading() const { return !listing_.isOver(); }

  void SetLook(Look look);
  Look look() const { return list_.look(); }
  void SetOrder(const Order& order);
  void ShowTree(bool on);

  /// For the page around it.
  std::function<void()> folderChanged;
  std::function<void()> selectionChanged;
  /// All that is in the folder has arrived.
  std::function<void()> folderRead;
  /// In place of what usually happens when the user opens files.
  std::function<void(const FolderChoice& files)> openFiles;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;

 private:
  void show(folders::FolderPtr folder);
  void go(int steps);
  bool canGoUp() const;
  void OnListed();
  bool leaveWhatIsGone();
  void OnTreeNews();
  void OnTreeChosen();
  void OnTreeClosed(const NMROWS& branch);
  void followTree();
  /// What was chosen there was not meant for the list.
  void leaveTreeBehind();
  void OnAddress();
  void showAddress();
  void offerAddresses();
  void OnAddressChosen();
  void OnActivated();
  void OnColumnClick(const NMROWS& column);
  /// As the user wants it who has not ordered by that column yet.
  Order orderBy(Column column) const;
  std::vector<std::string> columnTitles() const;
  void showColumns();
  void OnContextMenu(PixelPoint place);
  void run(UINT entry, const FolderChoice& chosen);
  /// What keys mean: a folder of the tree while that has the keyboard.
  FolderChoice meant() const;
  FolderChoice inTree(RowId row) const;
  void beginDrag();
  void rename();
  /// What `put` brings into the folder is selected when it is there.
  void bring(const std::function<void()>& put);
  void selectWhatCame();
  void takeDrops();
  CMenu menuOfFolder() const;

  static constexpr int treeTimer = 1;
  /// The folder has changed.
  void follow();
  void revealInTree();
  void showState();
  void tellWhyEmpty();
  void keepSettings();
  FolderLook present() const;
  /// Where the user has set up the folder that he leaves, or comes to, in a way of its own.
  void keepLook();
  void recallLook();

  FolderViewParts parts_;
  folders::FolderPtr folder_;
  std::shared_ptr<FolderModel> model_;
  std::shared_ptr<FolderTree> tree_;
  std::unique_ptr<Thumbnails> thumbnails_;
  Listing listing_;
  /// The folder is shown already, and only what has changed comes anew.
  bool isReadAgain_ = false;
  /// Something has changed since reading began. It goes on to its end all the same: while somebody
  /// keeps writing, a new beginning each time would never get there.
  bool isOutdated_ = false;
  Result listed_;
  bool takesFiles_ = false;
  /// What is not there yet, by its address.
  std::string toSelect_;
  std::string toEdit_;
  /// Addresses of what was there before something was brought.
  std::optional<std::unordered_set<std::string>> before_;
  /// What the user has typed, until the lists are at rest.
  struct NewName {
    FolderChoice of;
    std::string name;
  };
  std::optional<NewName> newName_;
  /// The address that led here, if the user has typed one: he is told when nothing is there.
  std::string typed_;
  Subscription watch_;
  /// A disc goes without a word from its folders.
  Subscription discs_;
  Subscription thumbnailSize_;
  bool isOnDisc_ = false;
  /// For the way back, and forth again.
  std::vector<folders::FolderPtr> visited_;
  std::size_t place_ = 0;

  FileList list_;
  CRowsCtrl* folders_ = nullptr;
  /// Keys lead through folders that the user does not mean.
  bool isTreeLedByKeys_ = false;
  /// The list does not show yet what is chosen in the tree.
  bool isTreeAhead_ = false;
  /// A right press chooses a folder for the menu alone.
  bool isTreePressedForMenu_ = false;
  FolderDropTarget drops_[3];
  FlyOut flyOut_;
  /// Those that the field with the address offers.
  std::vector<OfferedAddress> offered_;
  /// That of the user, for folders without one of their own.
  Order order_;
  std::array<int, 12> widths_ = {};
  FolderLooks looks_;
  /// As the user has found this folder.
  FolderLook found_;
  bool showsTree_ = false;
};

}  // namespace scrapbook
