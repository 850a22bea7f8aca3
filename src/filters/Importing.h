// Reads files of any format for a drawing that is open, and puts them there.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Files.h"
#include "base/Resolution.h"
#include "base/Threads.h"
#include "document/CDrawingProfile.h"
#include "document/NewTexts.h"
#include "document/Transaction.h"
#include "filters/Drawing.h"
#include "filters/Filter.h"
#include "filters/exchange/Incoming.h"
#include "module/filters/ImportedProfiles.h"
#include "windows/dialogs/CFileDialog.h"

class WVGDoc;

struct ImportOptions {
  /// The number of the format; 0 to find out.
  int filter = 0;
  bool keepsLayers = true;
  /// Of texts and DXF drawings; 0 to find out.
  int codePage = 0;
  /// Of texts.
  filters::KeptLook look = {};
  /// Of their tables; without it the user is asked, as for pages.
  std::optional<filters::TableOutline> tableOutline = {};
  /// The user says of each picture which part of it he wants, and in how many pixels.
  bool cropsAndResamples = false;
  /// The drawing gets small pictures, and follows the files.
  bool linksPictures = false;

  // For those who import without the user.
  /// Where a file has several pages or pictures, the user says which he wants.
  bool asksForPages = true;
  /// Otherwise these are wanted, counted from 1; none for all of them.
  std::vector<int> pages = {};
  /// Of each picture; none for all of it, in as many pixels as it has.
  std::optional<PixelRect> crop = {};
  std::optional<PixelSize> resample = {};
  /// It becomes as large on the page as this says.
  std::optional<Resolution> horizontal = {};
  std::optional<Resolution> vertical = {};
  /// Where the colour profile goes that a picture brings; empty for nowhere. It keeps it anyway.
  std::string profileFile = {};

  /// What is drawn in projection already is not laid onto the drawing plane.
  bool isProjected = false;
  /// The lines of a 3D model.
  bool isModel = false;
  /// Lines grow and shrink with their objects from then on.
  bool scalesOutlines = false;
  /// So many times as large as the file says, with lines as wide as there.
  double scale = 1;
  /// That of the drawing that it comes into: things with a true size keep it there.
  double worldScale = 1;
  /// Like the page on which they begin, for texts that flow.
  std::optional<document::TextPage> textPage = {};
  /// Models are drawn in its projection; flat without one.
  std::optional<DrawingProfileParams> profile{};
  /// The user has brought it to a page: it lies on the plane in use, and a picture that would cover
  /// the page becomes smaller.
  bool fitsPage = false;
  /// In place of the file's name, for the user.
  std::string title{};
};

/// For this drawing.
ImportOptions optionsFor(const WVGDoc& document, ImportOptions options);
/// With the choice about layers that the user made last.
ImportOptions usualImportOptions();
void rememberImportOptions(const ImportOptions& options);

struct ImportedFile {
  filters::Incoming content;
  /// Sentences about what stays behind.
  std::vector<std::string> losses;
  /// One text that fills as many pages as it needs: it has its place already.
  bool isText = false;
  bool isProjected = false;
  /// They bring the same again without asking the user; nothing where none do.
  std::optional<ImportOptions> choices = {};
  /// Made of pixels.
  bool isPicture = false;
};

/// Files that another program turns into ones that can be read here.
struct FileConverter {
  bool (*takes)(const std::string& path);
  /// Waits for it; the user can stop it.
  Outcome<std::optional<TemporaryFile>> (*convert)(const std::string& path,
                                                   const ImportOptions& options);
};
/// One of a feature, from its install().
void addFileConverter(FileConverter converter);

/// Files that become something else than objects on the page, such as sounds.
struct OtherFiles {
  /// As file dialogs offer them; nothing while the drawing has no use for them.
  std::optional<CFileDialog::Type> (*type)();
  bool (*takes)(const std::string& path);
  Outcome<WNodeHandle> (*bring)(WVGDoc& document, const std::string& path);
};
/// Those of a feature, from its install().
void addOtherFiles(OtherFiles files);
const std::vector<OtherFiles>& otherFiles();
/// Null for files that become objects on the page.
const OtherFiles* otherFilesWith(const std::string& path);

/// Whether a converter knows the file. For any thread.
bool canBeConverted(const std::string& path);
/// Whether a filter, a converter or a feature knows the file.
bool canBeImported(const std::string& path);

/// What readForImport does, in the parts of which only the middle one takes its time.
class ImportReading {
 public:
  /// Asks what has to be known first.
  static Outcome<ImportReading> begin(const std::string& path, const ImportOptions& options);
  /// "Reading part.dxf"
  std::string caption() const;
  /// For any thread.
  const Result& read(Progress& progress) { return read_ = readContent(progress); }
  /// Asks what is left to ask. What could not be read fails here too.
  Outcome<ImportedFile> finish();

 private:
  ImportReading(std::string path, ImportOptions options)
      : chosen_(path), path_(std::move(path)), options_(std::move(options)) {}
  bool isPicture() const;
  /// The drawing follows the file from then on.
  bool follows() const;
  std::optional<ImportOptions> choices() const;
  Result readContent(Progress& progress);

  /// The user's own file, by which he knows what comes.
  std::string chosen_;
  std::string path_;
  ImportOptions options_;
  const filters::Filter* filter_ = nullptr;
  /// The file that is read in place of the user's own.
  std::optional<TemporaryFile> converted_;
  /// Of a file with pictures: those that are wanted.
  std::vector<int> numbers_;
  std::vector<raster::ImagePtr> images_;
  filters::Drawing drawing_;
  ImportedProfiles profiles_ = ImportedProfiles::chosen();
  Result read_;
};

/// The user can stop it, and says which pages he wants of a file that has several; the failure is
/// Cancelled when he wants none. A file that shows nothing is a failure too.
Outcome<ImportedFile> readForImport(const std::string& path, const ImportOptions& options = {});

/// The same while only this drawing waits: `then` may hear of it later.
void ReadBesideWork(WVGDoc& document, const std::string& path, const ImportOptions& options,
                    std::function<void(const Outcome<ImportedFile>&)> then);

/// As one step. What comes onto the active page is selected, and is answered.
Outcome<document::Nodes> placeImport(WVGDoc& document, const filters::Incoming& content,
                                     const Matrix& toPlace);

/// Whoever wants to do it again hears of it after the step.
struct PlacedFile {
  std::string path;
  std::optional<ImportOptions> choices;
  /// From where things lie in the file.
  Matrix toPlace;
};
Event<const PlacedFile&>& filePlaced();
/// The same for a file, and tells of it.
Outcome<document::Nodes> placeFile(WVGDoc& document, const std::string& path,
                                   const ImportedFile& file, const Matrix& toPlace);

struct Imported {
  WVGDoc* document = nullptr;
  /// On the active page.
  document::Nodes objects = {};
  /// Sentences about what stayed behind.
  std::vector<std::string> losses = {};
};
/// Without placing by hand: the middle of the objects comes to `drop`, or to the usual place. Of a
/// template only the styles come. For no drawing a new one is made. The file may have been read
/// already.
Outcome<Imported> ImportFileIntoDocument(WVGDoc* document, const std::string& path,
                                         const ImportOptions& options = {.asksForPages = false},
                                         std::optional<Point> drop = {},
                                         Outcome<ImportReading>* read = nullptr);

/// Such a file is imported without a word, and brings nothing. One that is broken is not.
bool isEmptyFile(const std::string& path);
