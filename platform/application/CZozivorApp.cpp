/*
 * Holds what the drawing programs share while they run: the application itself, its preferences
 * and its colours. Each group of preferences is kept twice, as it is now and as the file last had
 * it, and writing compares the two to find what this program changed. The constructor makes the
 * object reachable through DRAWGetAppInterface, and the destructor takes it back.
 */
#include "application/CZozivorApp.h"

#include "application/TrueSize.h"
#include "application/text/TextPreferences.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "colour/WClrPaletteMgr.h"
#include "document/FittingFrames.h"
#include "framework/Look.h"

namespace {

CZozivorApp* running = nullptr;

}  // namespace

CZozivorApp* DRAWGetAppInterface() {
  return running;
}

CZozivorApp::CZozivorApp() {
  running = this;
}
CZozivorApp::~CZozivorApp() {
  running = nullptr;
}

WAppColorInfo& CZozivorApp::GetAppColorInfo() {
  if (!colours_) {
    colours_ = std::make_unique<WAppColorInfo>(folders::settings() / "colours.ini",
                                               colour::ProfileCatalogue::ofThisMachine());
  }
  return *colours_;
}

bool CZozivorApp::InitInstance() {
  installStrings();
  framework::applyLook();
  WClrPaletteMgr::start();
  document::setAreBoxesGrowing([] { return textPreferences().GetExpandShrinkTxtFrame(); });
  return true;
}

template <class Preferences>
void CZozivorApp::Kept<Preferences>::read(const std::filesystem::path& file) {
  inFile.read(JnxPref::IniIoPolicy(file, section));
  // Both copies start out equal, so a later difference is a change made here.
  now = inFile;
  std::error_code none;
  isInFile = std::filesystem::exists(file, none);
}

template <class Preferences>
Result CZozivorApp::Kept<Preferences>::write(const std::filesystem::path& file) {
  if (isInFile && now == inFile) return {};
  JnxPref::IniIoPolicy policy(file, section);
  Preferences written;
  // The file is read afresh, as another program may have written to it meanwhile. Only the
  // differences between the two copies are then laid over what it has now.
  written.read(policy);
  written.takeChanges(inFile, now);
  const Result result = written.write(policy);
  if (!result) return result;
  // Reached only after a successful write: after a failure the changes still count as unwritten
  // and are tried again next time.
  inFile = now;
  isInFile = true;
  return {};
}

void CZozivorApp::readPreferences(const std::filesystem::path& file) {
  program_.read(file);
  drawings_.read(file);
  views_.read(file);
  readMeasuredResolution(program_.now);
}

Result CZozivorApp::writePreferences(const std::filesystem::path& file) {
  if (Result written = program_.write(file); !written) return written;
  if (Result written = drawings_.write(file); !written) return written;
  return views_.write(file);
}
