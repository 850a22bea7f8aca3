#include "module/movies/MoviePage.h"

#include "module/web/Markup.h"

namespace movies {

namespace {

// Each player knows one of the two ways to name a movie.
constexpr const char* page =
    R"(<HTML>
<HEAD><META charset="utf-8"></HEAD>
<BODY bgcolor="#FFFFFF">
<OBJECT classid="clsid:D27CDB6E-AE6D-11cf-96B8-444553540000" WIDTH=$WI HEIGHT=$HE>
 <PARAM NAME=movie VALUE="$FF"><OBJECT TYPE="application/x-shockwave-flash" DATA="$FF" WIDTH=$WI HEIGHT=$HE>
$SVG</OBJECT>
</OBJECT></BODY>
</HTML>)";

void replace(std::string& text, std::string_view mark, const std::string& with) {
  for (std::size_t at = text.find(mark); at != std::string::npos;
       at = text.find(mark, at + with.size()))
    text.replace(at, mark.size(), with);
}

}  // namespace

std::string moviePage(const std::filesystem::path& movie, PixelSize size, std::string drawing,
                      const std::string& note) {
  drawing.erase(0, drawing.find("<svg"));
  // As large as the movie, whatever the drawing measures.
  drawing.insert(4, " style=\"width:$WIpx;height:$HEpx\"");
  std::string text = page;
  const std::size_t place = text.find("$SVG");
  std::string rest = text.substr(place + 4);
  text.erase(place);
  for (std::string* part : {&text, &rest}) {
    replace(*part, "$FF", "file://" + web::addressOf(movie.string()));
    replace(*part, "$WI", std::to_string(size.width));
    replace(*part, "$HE", std::to_string(size.height));
  }
  if (!note.empty()) rest.insert(rest.find("</BODY>"), "\n<P>" + escaped(note) + "</P>");
  // Only in its first tag: letters of the drawing may look like a mark.
  std::string tag = drawing.substr(0, drawing.find('>'));
  drawing.erase(0, tag.size());
  replace(tag, "$WI", std::to_string(size.width));
  replace(tag, "$HE", std::to_string(size.height));
  return text + tag + drawing + rest;
}

}  // namespace movies
