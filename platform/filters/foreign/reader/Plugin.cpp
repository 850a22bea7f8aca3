// Reads a picture with a plug-in for its format, which may be as damaged as the file:
//
//   pelitrex-plugin-reader LIBRARY NAME [recognise]
//
// The file comes as the standard input, the records go to the standard output. See
// filters/PluginFilter.cpp.
#include <unistd.h>

#include <cstdlib>

#include "base/Strings.h"
#include "filters/foreign/apart/Records.h"
#include "filters/foreign/reader/Lock.h"
#include "names/texts/bitmap-effects.h"
#include "plugins/FormatRun.h"

int main(int count, char** arguments) {
  if (count < 3) return EXIT_FAILURE;
  const auto& all = plugins::installed();
  const auto plugin = std::ranges::find_if(all, [&](const plugins::Description& each) {
    return each.library == arguments[1] && each.name == arguments[2];
  });
  if (plugin == all.end()) return EXIT_FAILURE;
  // All that has to be loaded comes before the lock.
  loadString(texts::pluginFailed);
  const auto colours = colour::Conversion::plain();
  auto loaded = plugins::Loaded::load(*plugin);
  if (!loaded || !foreign::apart::lockUp()) return EXIT_FAILURE;

  foreign::apart::RecordWriter port(&foreign::apart::sendToOutput);
  if (count > 3) {
    port.finish(plugins::recognises(*loaded, STDIN_FILENO) ? Result() : Result::cancelled());
  } else {
    Progress progress;
    const auto image = plugins::readWith(*loaded, STDIN_FILENO, progress, *colours);
    if (image) {
      port.beginPage({Rect{0, 1, 1, 0}});
      port.picture({.image = *image, .matrix = {}});
      port.endPage();
    }
    port.finish(image.result());
  }
  _exit(EXIT_SUCCESS);
}
