// The ways in which a drawing gets its window. Each answers null when it fails; the user has been
// told why then.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "filters/Drawing.h"
#include "filters/Filter.h"

class WVGDoc;
struct OpenedFile;

WVGDoc* NewDocument();
/// A drawing without a name that begins as the file is, or only with its styles.
WVGDoc* NewDocumentFromTemplate(const std::string& path, bool withContents);
struct OpenChoice {
  /// A template begins a new drawing, so that nobody saves over it unawares. One that is open
  /// already is shown all the same.
  bool asTemplate = false;
  /// Of texts and DXF drawings; 0 to find out.
  int codePage = 0;
  /// The number of the format; 0 to find out.
  int filter = 0;
  /// Of texts.
  filters::KeptLook look = {};
  /// Of the drawing that it comes into; 0 for a drawing of its own.
  double worldScale = 0;
  /// Those of the program, which the user's thread gives.
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
};
/// A file of any format. One that is open already comes to the front.
WVGDoc* OpenFileByType(const std::string& path, const OpenChoice& choice = {});
/// The same for a file that has been read already.
WVGDoc* ShowOpenedFile(OpenedFile file);
/// What the user has chosen in the dialog: for each template he says what is to be done with it.
void openChosenFiles(const std::vector<std::string>& paths, int codePage = 0);

/// What no filter reads becomes objects of a new drawing.
struct ForeignFiles {
  bool (*takes)(const std::string& path);
  Result (*place)(WVGDoc& document, const std::string& path);
};
/// From the install() of the feature that does so.
void openForeignFilesBy(const ForeignFiles& files);
bool isForeignFile(const std::string& path);

/// Whichever name or link leads to the file; null when it is not open.
WVGDoc* FindDocumentByPathName(const std::string& path);
/// After the user has given a file or a folder another name or place: open drawings go along.
void followMovedFile(const std::filesystem::path& from, const std::filesystem::path& to);
/// Before somebody moves or deletes files or folders: who is still saving there would write to the
/// old place after that.
void finishSavingOf(const std::vector<std::filesystem::path>& filesAndFolders);
/// For whoever takes drawings from their files: the user is asked about those among them, or in
/// these folders, that are open and changed. False when he thinks better of it.
bool saveOpenOnes(const std::vector<std::filesystem::path>& filesAndFolders);
WVGDoc* FindDocumentByTitle(const std::string& title);
void bringToFront(const WVGDoc& document);

/// With the lowest number that no open drawing has.
std::string MakeUniqueDocumentTitle();
/// The path with the ending of drawings, and with a number where a file or a drawing has that name.
std::string MakeUniqueDocumentPath(const std::string& path);
/// Where the user has saved last.
std::filesystem::path documentsFolder();

/// For any thread. Cancelled when the user has stopped it.
Outcome<filters::Drawing> ReadDocumentFile(const std::string& path, const OpenChoice& choice,
                                           Progress& progress);
/// In a thread of its own; the user sees how far it is, and can stop it.
Outcome<filters::Drawing> LoadDocumentFile(const std::string& path, int codePage = 0,
                                           int format = 0);
/// Tells the user why it fails, or what could not be taken over.
std::optional<filters::Drawing> readOrTell(const std::string& path, int codePage = 0,
                                           int format = 0);
std::optional<filters::Drawing> takeOrTell(const std::string& path, Outcome<filters::Drawing> read);
/// The same, but where the file is damaged the user may have its state before the last save.
bool takeOrRescue(OpenedFile& file, Outcome<filters::Drawing> read);
