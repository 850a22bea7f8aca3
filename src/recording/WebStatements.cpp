// Links: where an object leads to, and the name by which others lead to it.
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/recording/Statements.h"

namespace {

/// Each object has a link of its own.
std::vector<std::string> linksOf(const VBARecord& macro, const Done& done) {
  macro.Need(done.objects);
  std::vector<std::string> links;
  for (const document::NodeId id : done.objects) links.push_back(macro.GetShapePath(id) + ".URL.");
  return links;
}

}  // namespace

void writeAddress(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawUrlUpdateData>();
  if (data.what != IDrawUrlUpdateData::What::address) throw Unrecordable();
  const std::vector<std::string> links = linksOf(macro, done);
  for (std::size_t i = 0; i < links.size(); ++i) {
    const URLINFO url = document::webAddressOf(*done.after.find(done.objects[i]));
    macro.WriteLine(links[i], "Address = ", textLiteral(url.address));
    macro.WriteLine(links[i], "Region = ", macro.Constant("kvtURLRegion", int(url.region)));
  }
}

void writeBookmark(VBARecord& macro, const Done& done, const char*) {
  const std::string& name = done.as<IDrawAnchorNameUpdateData>().name;
  if (done.objects.empty()) throw Unrecordable();
  // No two objects share a name: the first one gets it.
  macro.Need({done.objects.front()});
  macro.WriteLine(macro.GetShapePath(done.objects.front()), ".URL.Bookmark = ", textLiteral(name));
}

void writeTargetFrame(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawTargetFrameUpdateData>();
  for (const std::string& link : linksOf(macro, done)) {
    if (data.frame) macro.WriteLine(link, "TargetFrame = ", textLiteral(*data.frame));
    if (data.comment) macro.WriteLine(link, "AltComment = ", textLiteral(*data.comment));
  }
}
