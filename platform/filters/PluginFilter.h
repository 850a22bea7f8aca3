// A format of image files that a plug-in brings.
#pragma once

#include "filters/Filter.h"
#include "plugins/ImagePlugins.h"

namespace filters {

class PluginFilter : public Filter {
 public:
  PluginFilter(int id, const plugins::Description& plugin);

  const std::string& name() const { return plugin_.name; }

  bool recognises(const InputFile& file) const override;
  Outcome<Header> readHeader(const InputFile& file) const override;
  Outcome<Content> read(const InputFile& file, const ReadRequest& request,
                        Progress& progress) const override;
  Result write(const std::filesystem::path& path, const WriteRequest& request,
               Progress& progress) const override;
  std::vector<std::string> losses(const WriteRequest& request, Progress& progress) const override;
  ComPtr<IDispatch> options() const override;
  /// In which it can write drawings, the usual one first.
  std::vector<raster::Kind> kinds() const;

  /// Lets the plug-in ask the user, in the thread of the windows. Cancelled when he thinks better
  /// of it.
  Result askOptions(IDispatch& options, const colour::Conversion& colours) const;

  /// Its number is the same in every run of the program, whichever others are there.
  static int idOf(const plugins::Description& plugin);

 private:
  plugins::Description plugin_;
};

}  // namespace filters
