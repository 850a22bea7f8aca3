#include "application/CZozivorApp.h"

#include "application/TrueSize.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "colour/WClrPaletteMgr.h"
#include "framework/Look.h"

CZozivorApp* DRAWGetAppInterface() {
  return dynamic_cast<CZozivorApp*>(AfxGetApp());
}

CZozivorApp::CZozivorApp() = default;
CZozivorApp::~CZozivorApp() = default;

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
  return true;
}

template <class Preferences>
void CZozivorApp::Kept<Preferences>::read(const std::filesystem::path& file) {
  inFile.read(JnxPref::IniIoPolicy(file, section));
  now = inFile;
}

template <class Preferences>
Result CZozivorApp::Kept<Preferences>::write(const std::filesystem::path& file) {
  if (now == inFile) return {};
  JnxPref::IniIoPolicy policy(file, section);
  Preferences written;
  written.read(policy);
  written.takeChanges(inFile, now);
  const Result result = written.write(policy);
  if (result) inFile = now;
  return result;
}

void CZozivorApp::readPreferences(const std::filesystem::path& file) {
  program_.read(file);
  drawings_.read(file);
  views_.read(file);
  readMeasuredResolution(program_.now);
  // The user finds there what can be set. A file that can't be written has been told of already.
  if (std::error_code none; !std::filesystem::exists(file, none)) {
    JnxPref::IniIoPolicy program(file, program_.section);
    JnxPref::IniIoPolicy drawings(file, drawings_.section);
    JnxPref::IniIoPolicy views(file, views_.section);
    (void)program_.now.write(program);
    (void)drawings_.now.write(drawings);
    (void)views_.now.write(views);
  }
}

Result CZozivorApp::writePreferences(const std::filesystem::path& file) {
  if (Result written = program_.write(file); !written) return written;
  if (Result written = drawings_.write(file); !written) return written;
  return views_.write(file);
}
