// What scripts can do with picture files and their folders, without a drawing.
#pragma once

#include "com/Automation.h"

namespace albums {

class CFiltManCom : public com::Object {
 public:
  static constexpr const char* name = "NSFiltManDll.FiltManCom";

  CFiltManCom() : Object(type()) {}
  static const com::Class& type();

  // `files` are paths of files and folders, each on a line of its own.
  /// The user says where to and in which format.
  void ExportFileList(const std::string& files) const;
  void PrintFileList(const std::string& folder) const;
  void GetFileInfo(const std::string& file, std::string& format, std::string& notes,
                   std::string& keywords) const;
  void SetFileInfo(const std::string& file, const std::string& notes,
                   const std::string& keywords) const;
};

}  // namespace albums
