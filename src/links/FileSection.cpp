// What the properties say about the file behind a linked picture or an object of another program.

#include "application/FileTypes.h"
#include "base/Text.h"
#include "document/EmbeddedFiles.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyPages.h"
#include "module/links/LinkCommands.h"
#include "names/texts/links.h"

namespace links {

namespace {

const document::Node* objectWithFile(const WSelectionInfo& info) {
  const document::Node* const node = info.single();
  return node && (document::isEmbeddedFile(*node) || document::isLinkedPicture(*node)) ? node
                                                                                       : nullptr;
}

std::string pathOf(const document::Node& object) {
  const auto link = document::fileLinkOf(object);
  return link ? link->file : document::embeddedName(object);
}

/// The end tells more than the beginning.
std::string shownPath(const document::Node& object) {
  constexpr std::size_t longest = 40;
  const std::u32string letters = toUtf32(pathOf(object));
  return letters.size() <= longest ? toUtf8(letters)
                                   : "…" + toUtf8(letters.substr(letters.size() - longest + 1));
}

std::string typeText(const document::Node& object) {
  return fileTypeOf(pathOf(object)).name;
}

template <std::string (*describe)(const document::Node&)>
std::vector<framework::Field> shown() {
  return {framework::Display{[] {
    const WVGDoc* const document = GetActiveVGDoc();
    const document::Node* const object =
        document ? objectWithFile(document->GetSelectionInfo()) : nullptr;
    return framework::Choice{object ? describe(*object) : std::string(), ""};
  }}};
}

}  // namespace

void registerFileSection() {
  registerPropertyPage(
      {.number = propertiesOf::bitmap + 1,
       .caption = texts::linksFileSection,
       .suits = [](const WSelectionInfo& info) { return objectWithFile(info) != nullptr; },
       .rows = {{.label = texts::linksFileType, .fields = &shown<&typeText>},
                {.label = texts::linksFile, .fields = &shown<&shownPath>}}});
}

}  // namespace links
