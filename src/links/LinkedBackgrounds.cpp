#include "module/links/LinkedBackgrounds.h"

#include <map>
#include <set>
#include <sstream>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "filters/ForeignPicture.h"
#include "filters/LinkedPictures.h"
#include "module/app/Messages.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/tasks/LastingTasks.h"
#include "names/texts/links.h"

namespace links {

namespace {

constexpr const char* stateStream = "LinkedBackgrounds";
constexpr std::uint64_t largest = 1 << 20;

/// When a file was written, and how large it was.
using State = std::pair<std::int64_t, std::int64_t>;
using States = std::map<std::string, State>;
using Images = std::map<std::string, raster::ImagePtr>;

States statesIn(const com::Storage& others) {
  const com::Stream* const stream = others.stream(stateStream);
  const auto stored = stream ? stream->readAll(largest) : Outcome<std::string>(std::string());
  std::istringstream text(stored ? *stored : std::string());
  States states;
  State state;
  for (std::string file;
       text >> state.first >> state.second && std::getline(text >> std::ws, file);)
    states.insert_or_assign(file, state);
  return states;
}

void keep(com::Storage& others, const States& states) {
  std::ostringstream text;
  for (const auto& [file, state] : states)
    text << state.first << ' ' << state.second << ' ' << file << '\n';
  if (states.empty()) {
    others.streams.erase(stateStream);
  } else {
    others.streams.insert_or_assign(stateStream, com::Stream(text.str()));
  }
}

std::optional<State> stateOf(const std::string& file) {
  const auto now = filters::presentLink({.file = file});
  return now ? std::optional(State(now->written, now->size)) : std::nullopt;
}

Images read(const States& files) {
  return answerStoppable<Images>(loadString(texts::linksReading), [&](Progress& progress) {
    Images images;
    for (const auto& [path, state] : files) {
      const auto file = InputFile::open(path);
      const auto image =
          file ? filters::readPicture(*file, progress) : Outcome<raster::ImagePtr>(file.result());
      if (image && !progress.isCancelled()) images.emplace(path, *image);
    }
    return images;
  });
}

void show(document::Draft& draft, const Images& images) {
  filters::changeBackgrounds(draft, [&](document::PageBackground& background) {
    const auto found = images.find(background.file);
    if (found == images.end() || background.image == found->second) return false;
    background.image = found->second;
    return true;
  });
}

void offer(WVGDoc& document, const States& changed) {
  std::string names;
  for (const auto& [file, state] : changed) names += (names.empty() ? "" : ", ") + file;
  const TextId question = changed.size() == 1 ? texts::linksOneChanged : texts::linksSeveralChanged;
  const bool wantsThem = AppMessageBox({.text = filled(loadString(question), {names}),
                                        .type = MB_YESNO | MB_ICONQUESTION}) == IDYES;
  // He is asked once about each state.
  States known = statesIn(document.others());
  for (const auto& [file, state] : changed) known.insert_or_assign(file, state);
  keep(document.others(), known);
  if (!wantsThem) return;
  const Images images = read(changed);
  (void)document.GetTransactionMgr()->correct(
      [images](document::Draft& draft) { show(draft, images); });
  document.SetModifiedFlag();
}

}  // namespace

void offerChangedBackgrounds(WVGDoc& document) {
  const std::set<std::string> files = filters::backgroundFilesOf(document.version());
  // A macro can't be asked.
  if (files.empty() || com::MacrosTurn::now()) return;
  const auto changed = std::make_shared<States>();
  const auto look = [files, known = statesIn(document.others()), changed](Progress&) {
    for (const std::string& file : files) {
      const auto now = stateOf(file);
      const auto before = known.find(file);
      if (now && (before == known.end() || before->second != *now)) changed->emplace(file, *now);
    }
    return Result();
  };
  LastingTask::start(document.GetTitle(),
                     {.name = loadString(texts::linksReading), .work = look, .canBeLeft = true},
                     [changed, &key = document.key()](const Result& looked) {
                       auto* const open = static_cast<WVGDoc*>(key.document());
                       if (looked && open && !changed->empty()) offer(*open, *changed);
                     });
}

void followMovedBackgrounds(WVGDoc& document, const filters::MovedFiles& moved) {
  States states = statesIn(document.others());
  for (const auto& [old, now] : moved) {
    auto known = states.extract(old);
    if (!known) continue;
    known.key() = now.file;
    // A copy is written anew, and yet the same.
    if (known.mapped().second == now.size) known.mapped().first = now.written;
    states.insert(std::move(known));
  }
  keep(document.others(), states);
}

void keepBackgroundFiles(WVGDoc& document) {
  const States known = statesIn(document.others());
  States now;
  for (const std::string& file : filters::backgroundFilesOf(document.version())) {
    const auto before = known.find(file);
    const auto state = before != known.end() ? std::optional(before->second)
                       : isAnswering(file)   ? stateOf(file)
                                             : std::nullopt;
    if (state) now.emplace(file, *state);
  }
  keep(document.others(), now);
}

}  // namespace links
