/*
 * Gets a title and keywords out of the XML at or within the start of a file. descriptionIn cuts
 * out the part that is XML, and wordsIn then reads it as a stream, noting at which depth a title
 * or subject was opened. XML that is broken or cut off ends the reading, and what was gathered
 * until then is kept.
 */
#include "medialibrary/FileWords.h"

#include <QXmlStreamReader>
#include <algorithm>

#include "base/Text.h"

namespace medialibrary {

namespace {

std::string_view descriptionIn(std::string_view bytes) {
  const std::string_view head = bytes.substr(0, 1'024);
  if (head.find("<svg") != std::string_view::npos || head.find("<?xml") != std::string_view::npos) {
    // Whatever stands before the first tag is left out.
    return bytes.substr(std::min(bytes.find('<'), bytes.size()));
  }
  const std::size_t start = bytes.find("<x:xmpmeta");
  if (start == std::string_view::npos) return {};
  constexpr std::string_view end = "</x:xmpmeta>";
  const std::string_view rest = bytes.substr(start);
  // Without the closing tag the smaller value is rest.size() - end.size(), so the sum is the whole
  // rest.
  return rest.substr(0, std::min(rest.find(end), rest.size() - end.size()) + end.size());
}

}  // namespace

FileWords wordsIn(std::string_view start) {
  constexpr auto description = u"http://purl.org/dc/elements/1.1/";
  constexpr std::size_t mostKeywords = 200;
  FileWords words;
  const std::string_view text = descriptionIn(start);
  if (text.empty()) return words;

  // The bytes are not copied, so they must stay in place while xml reads.
  QXmlStreamReader xml(QByteArray::fromRawData(text.data(), qsizetype(text.size())));
  int depth = 0, titleDepth = 0, subjectDepth = 0;
  QString collected;
  while (!xml.atEnd() && words.keywords.size() < mostKeywords) {
    switch (xml.readNext()) {
      case QXmlStreamReader::StartElement: {
        ++depth;
        const bool isDescription = xml.namespaceUri() == description;
        // That of the whole drawing stands directly in it.
        const bool isTitle = xml.name() == u"title" && (isDescription || depth == 2);
        // Only the outermost title is noted, so elements inside it still count as part of it.
        if (isTitle && titleDepth == 0) titleDepth = depth;
        if (isDescription && xml.name() == u"subject" && subjectDepth == 0) subjectDepth = depth;
        collected.clear();
        break;
      }
      case QXmlStreamReader::Characters:
        if (titleDepth > 0 || subjectDepth > 0) collected += xml.text();
        break;
      case QXmlStreamReader::EndElement: {
        const std::string value = collected.simplified().toStdString();
        collected.clear();
        if (titleDepth > 0 && words.title.empty()) words.title = value;
        // Runs at each closing tag, so every item within a subject becomes a keyword of its own.
        // The closing tag of the subject itself then finds no text and adds nothing.
        if (subjectDepth > 0 && !value.empty()) words.keywords.push_back(value);
        // Compared before depth is lowered, as the closing tag still belongs to the element at
        // this depth.
        if (depth == titleDepth) titleDepth = 0;
        if (depth == subjectDepth) subjectDepth = 0;
        --depth;
        break;
      }
      default:
        break;
    }
  }
  return words;
}

}  // namespace medialibrary
