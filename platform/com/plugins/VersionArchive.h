// What a library exports that keeps earlier versions of drawings. The settings name it:
//
//   [Version archive]
//   InprocServer32=/home/me/.local/share/pelitrex/Plugins/folderarchive.so
//
// Paths are UTF-8. See samples/archive.
#pragma once

#define VERSION_ARCHIVE [[gnu::visibility("default")]]

extern "C" {

/// The first that this program works with is 8.
VERSION_ARCHIVE int HxVersion();
/// How many versions of a drawing there are.
VERSION_ARCHIVE int HxInfo(const char* drawing);
/// Keeps the file as it is now. 1 when that has happened.
VERSION_ARCHIVE int HxArchive(const char* drawing);
/// Writes a version, the one before the file or one that the library lets the user choose, into a
/// new file. 1 when that has happened.
VERSION_ARCHIVE int HxRetrieveEx(const char* drawing, const char* target);
}
