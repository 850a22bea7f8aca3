// The application of the drawing programs: what every one of them has.
#pragma once

#include <filesystem>

#include "document/preferences/WPrefsApp.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/preferences/WPrefsView.h"
#include "windows/CWinApp.h"

class IVGToolbarCommands;
class WAppColorInfo;

/// How much of its formats a text keeps that comes from elsewhere.
enum class TXTFormatAmt { all = 0, none = 1, withoutFonts = 2 };

class IDrawPenTablet;

class CZozivorApp : public CWinApp {
 public:
  CZozivorApp();
  ~CZozivorApp() override;

  bool InitInstance() override;

  WPrefsApp& GetAppPrefs() { return program_.now; }
  /// What new drawings and their views begin with.
  WPrefsDoc& GetDefaultDocPrefs() { return drawings_.now; }
  WPrefsView& GetDefaultViewPrefs() { return views_.now; }
  /// Profiles, and what the screen shows. Read when first asked for.
  WAppColorInfo& GetAppColorInfo();

  /// Null in a program without bars.
  virtual const IVGToolbarCommands* GetToolbarCommands() { return nullptr; }
  /// Whether the user works with frames: the timeline is open, or the active drawing has more than
  /// one.
  virtual bool IsInAnimationMode() const { return false; }
  /// Null in a program that does not listen to pens.
  virtual IDrawPenTablet* GetPenTabletInterface() { return nullptr; }
  /// Asks how much of its formats a pasted text shall keep. False when the user gives it up.
  virtual bool ShowTextPasteWarning(bool& /*notAgain*/, TXTFormatAmt&) { return true; }

 protected:
  void readPreferences(const std::filesystem::path& file);
  /// Only what was changed is written, so that programs that run at once keep each other's changes.
  Result writePreferences(const std::filesystem::path& file);

 private:
  template <class Preferences>
  struct Kept {
    const char* section;
    Preferences now;
    /// What the file had from this program last.
    Preferences inFile;
    /// The first time all of them are written: the user finds there what can be set.
    bool isInFile = false;

    void read(const std::filesystem::path& file);
    Result write(const std::filesystem::path& file);
  };

  Kept<WPrefsApp> program_{"Preferences", {}, {}};
  Kept<WPrefsDoc> drawings_{"New Drawings", {}, {}};
  Kept<WPrefsView> views_{"New Views", {}, {}};
  std::unique_ptr<WAppColorInfo> colours_;
};

/// The running application; null in programs that have none, such as tests of single rooms.
CZozivorApp* DRAWGetAppInterface();
