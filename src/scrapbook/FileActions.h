// What users do with files of a list. Those that lie elsewhere are fetched when they are needed
// here: the user can stop that, and nothing waits for a server that is silent.
#pragma once

#include "module/scrapbook/FolderCommands.h"

namespace scrapbook {

/// Puts them into the active drawing, as if they were dropped there.
void insertFiles(const FolderChoice& files);
/// Drawings of this program that lie on this machine are opened, others come into the active
/// drawing; without one, each gets a new drawing.
void openFiles(CWnd& owner, const FolderChoice& files);

/// Not what is found elsewhere, nor what lies on a server: of that only a copy would be moved.
bool canMoveFiles(const FolderChoice& files);
/// Asks first.
void removeFiles(const FolderChoice& files);
/// Answers the address of the item under its new name; empty when it keeps the old one.
std::string renameFile(const folders::FolderPtr& folder, const folders::Item& item,
                       const std::string& name);
/// Answers the address of the new folder, or nothing.
std::string makeFolder(const folders::FolderPtr& folder);

/// Tells what the first of them says of itself.
void showProperties(const FolderChoice& files);

/// Cuts nothing that can't be moved.
void copyFiles(const FolderChoice& files, bool cuts);
/// Whether the clipboard has any.
bool canPasteFiles();
void pasteFiles(const folders::FolderPtr& folder);
/// Copies them into it, or moves them there. The user is told why not.
bool putFiles(const folders::FolderPtr& folder, const std::vector<std::string>& files, bool moves);
/// The user takes them from a window to wherever he likes.
void dragFiles(CWnd& from, const FolderChoice& files, const CBitmap& picture);

/// Puts a link to a folder where the user has those at hand.
void addToFavourites(const folders::FolderPtr& folder);

}  // namespace scrapbook
