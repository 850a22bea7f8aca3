#include "filters/StoredDrawing.h"

#include <atomic>
#include <mutex>

#include "base/Strings.h"
#include "document/Assembly.h"
#include "document/Paper.h"
#include "document/Recipe.h"
#include "document/StoredNodes.h"
#include "document/preferences/CustomUnits.h"
#include "document/preferences/OwnPreferences.h"
#include "fills/Stored.h"
#include "filters/EarlierDrawings.h"
#include "names/texts/drawing.h"

namespace filters {

using document::DocumentData;
using document::Node;
using document::NodeId;
using document::Version;

Result damaged() {
  return Result::failure(texts::drawingDamaged);
}

namespace {

constexpr std::string_view documentChunk = "DOCU";
constexpr std::string_view imageChunk = "IMAG";
constexpr std::string_view textChunk = "TEXT";
constexpr std::string_view treeChunk = "TREE";
constexpr std::string_view objectsChunk = "OBJS";

enum DocumentField : std::uint32_t {
  lastId = 1,
  data,
  preferences,
  age,  // not in the earliest files
};

/// What files have told in another way since then: see EarlierDrawings.h.
enum Age : int { earliest, hasWholeMatrices, laysClonesOut, laysEffects };

/// No more nodes stand in one chunk, so that many threads have work and a page can be read alone.
constexpr std::size_t mostNodes = 2048;
/// But all pages and layers stood in one, once.
constexpr std::size_t mostNodesOfTree = 1 << 16;
constexpr std::size_t mostTexts = 64;

/// Nodes that go into one chunk.
struct Batch {
  std::string_view chunk;
  NodeId page = document::noNode;
  std::vector<const Node*> nodes;
};

/// Sorts all nodes of a version into batches, each in drawing order.
class Gathering {
 public:
  explicit Gathering(const Version& version) : version_(version) {
    for (NodeId id = document::pagesRoot; id <= document::selector; ++id) {
      add(*version.find(id), document::noNode, 0);
    }
    batches_.insert(batches_.begin(), std::make_move_iterator(tree_.begin()),
                    std::make_move_iterator(tree_.end()));
  }

  const std::vector<Batch>& batches() const { return batches_; }
  const document::TextNumbers& texts() const { return texts_; }
  bool isTooDeep() const { return isTooDeep_; }

 private:
  void add(const Node& node, NodeId page, int depth) {
    // Such a drawing could not be opened again.
    if (depth > document::deepestNesting) {
      isTooDeep_ = true;
      return;
    }
    if (node.treeNodeType == document::TreeNodeType::page) page = node.id;
    const bool isUpper = document::isStructural(node.treeNodeType) || node.id == document::selector;
    const NodeId inside = isUpper ? document::noNode : page;
    batchOf(isUpper ? tree_ : batches_, isUpper ? treeChunk : objectsChunk, inside)
        .nodes.push_back(&node);
    if (node.details) texts_.add(*node.details);
    version_.forEachChild(node, [&](const Node& child) { add(child, page, depth + 1); });
  }

  static Batch& batchOf(std::vector<Batch>& batches, std::string_view chunk, NodeId page) {
    if (batches.empty() || batches.back().page != page ||
        batches.back().nodes.size() == mostNodes) {
      batches.push_back({chunk, page, {}});
    }
    return batches.back();
  }

  const Version& version_;
  std::vector<Batch> tree_;
  std::vector<Batch> batches_;
  document::TextNumbers texts_;
  bool isTooDeep_ = false;
};

std::string toBytes(const document::Drawing& drawing) {
  wire::Writer out;
  out.integer(lastId, static_cast<std::int64_t>(drawing.lastId));
  write(out, data, drawing.version.data());
  // Files tell the place of the zero point on the page in use.
  WPrefsDoc stored = drawing.version.preferences();
  stored.SetDrawingOrigin(zeroOf(drawing.version));
  document::setOwnPreference(stored, document::customUnitsPreference, document::customUnitsText());
  write(out, preferences, stored);
  out.integer(age, int(laysEffects));
  return out.take();
}

/// Units that the user has defined have other codes in each user's program.
void takeUnits(WPrefsDoc& preferences, const std::vector<document::Shared<Node>>& nodes) {
  document::StoredUnits units(
      document::ownPreference(preferences, document::customUnitsPreference));
  if (units.areKnown()) return;
  preferences.SetXRulerUnits(units.here(preferences.GetXRulerUnits()));
  preferences.SetYRulerUnits(units.here(preferences.GetYRulerUnits()));
  preferences.SetWorldPageUnits(units.here(preferences.GetWorldPageUnits()));
  preferences.SetOutlineThicknessUnits(units.here(preferences.GetOutlineThicknessUnits()));
  preferences.SetNudgeAndDuplicateUnits(units.here(preferences.GetNudgeAndDuplicateUnits()));
  for (const auto& node : nodes) {
    const auto* const recipe = node->details ? node->details->recipe.get() : nullptr;
    const auto* const dimension = recipe ? recipe->as<document::DimensionRecipe>() : nullptr;
    if (!dimension || dimension->units < int(Unit::firstCustom)) continue;
    document::DimensionRecipe own = *dimension;
    own.units = std::int32_t(units.here(Unit(own.units)));
    const auto details = std::make_shared<document::Details>(*node->details);
    details->recipe = std::make_shared<const document::Recipe>(std::move(own));
    node->details = details;
  }
}

/// Makes chunks side by side: `write(i, images)` answers the content of one, `make(i, content)` the
/// chunk. The images that they name are numbered in the order of the chunks and not in that of the
/// threads, so that one drawing always gives the same bytes: content with images is written again
/// when all of them are known.
template <class Write, class Make>
void makeChunks(std::vector<Chunk>& chunks, std::size_t count, wire::Attachments& images,
                Progress& progress, Write write, Make make) {
  std::vector<std::optional<Chunk>> made(count);
  std::vector<wire::Attachments::Values> named(count);
  const auto finish = [&](std::size_t i, const std::string& content) {
    made[i].emplace(make(i, content));
    progress.advance();
  };
  parallelFor(count, [&](std::size_t i) {
    if (progress.isCancelled()) return;
    wire::Attachments own;
    const std::string content = write(i, own);
    named[i] = own.take();
    if (named[i].empty()) finish(i, content);
  });
  for (const auto& values : named) {
    for (const auto& image : values) images.add(image);
  }
  parallelFor(count, [&](std::size_t i) {
    if (!named[i].empty() && !progress.isCancelled()) finish(i, write(i, images));
  });
  for (auto& chunk : made) {
    if (chunk) chunks.push_back(*std::move(chunk));
  }
}

}  // namespace

Outcome<std::vector<Chunk>> toChunks(const document::Drawing& drawing, Progress& progress) {
  const Gathering gathering(drawing.version);
  if (gathering.isTooDeep()) return Result::failure(texts::drawingTooDeep);
  const auto& batches = gathering.batches();
  const auto& texts = gathering.texts().texts();
  const std::size_t textChunks = (texts.size() + mostTexts - 1) / mostTexts;
  progress.setTotal(batches.size() + textChunks);

  const WPrefsDoc& wishes = drawing.version.preferences();
  const Packing ofObjects = wishes.GetUseGraphicObjCompression() ? Packing::quick : Packing::none;
  const Packing ofImages = wishes.GetUseBitmapCompression() ? Packing::tight : Packing::quick;

  std::vector<Chunk> chunks;
  chunks.emplace_back(documentChunk, toBytes(drawing));
  wire::Attachments images;
  makeChunks(
      chunks, batches.size(), images, progress,
      [&](std::size_t i, wire::Attachments& named) {
        document::NodeWriter out(named, gathering.texts());
        for (const Node* node : batches[i].nodes) out.add(*node);
        return out.take();
      },
      [&](std::size_t i, const std::string& content) {
        return Chunk(batches[i].chunk, content, batches[i].page, batches[i].nodes.size(),
                     ofObjects);
      });
  makeChunks(
      chunks, textChunks, images, progress,
      [&](std::size_t i, wire::Attachments& named) {
        wire::Writer out(&named);
        const std::size_t end = std::min(texts.size(), (i + 1) * mostTexts);
        for (std::size_t k = i * mostTexts; k < end; ++k) document::write(out, 1, texts[k]);
        return out.take();
      },
      [&](std::size_t, const std::string& content) {
        return Chunk(textChunk, content, 0, 0, ofObjects);
      });
  // Now all images are known.
  const auto known = images.take();
  makeChunks(
      chunks, known.size(), images, progress,
      [&](std::size_t i, wire::Attachments&) {
        wire::Writer out;
        fills::write(out, 1, *static_cast<const raster::Image*>(known[i].get()),
                     fills::Pixels::differences);
        return out.take();
      },
      [&](std::size_t, const std::string& content) {
        return Chunk(imageChunk, content, 0, 0, ofImages);
      });
  if (progress.isCancelled()) return Result::cancelled();
  return chunks;
}

namespace {

class Reading {
 public:
  Reading(const ChunkReader& chunks, Allowance& memory, Progress& progress)
      : chunks_(chunks), memory_(memory), progress_(progress) {}

  Outcome<document::Drawing> run(std::vector<Chunk>& unknown) {
    Entries documents, images, texts, nodes;
    for (const auto& entry : chunks_.entries()) {
      if (entry.name == documentChunk) {
        documents.push_back(&entry);
      } else if (entry.name == imageChunk) {
        images.push_back(&entry);
      } else if (entry.name == textChunk) {
        texts.push_back(&entry);
      } else if (entry.name == treeChunk || entry.name == objectsChunk) {
        nodes.push_back(&entry);
      } else if (auto chunk = chunks_.keep(entry)) {
        unknown.push_back(*std::move(chunk));
      } else {
        return chunk.result();
      }
    }
    if (documents.size() != 1) return damaged();
    progress_.setTotal(documents.size() + images.size() + texts.size() + nodes.size());

    inParallel(documents, [&](std::size_t, std::string_view bytes) { return readData(bytes); });
    readImages(images);
    readTexts(texts);
    const auto read = readNodes(nodes);
    if (progress_.isCancelled()) return Result::cancelled();
    if (!result_) return result_;
    if (age_ < hasWholeMatrices) joinTransformations(read);
    takeUnits(preferences_, read);
    auto drawing = document::assemble(read, std::move(data_), lastId_, preferences_);
    if (!drawing) return damaged();
    {
      document::Draft draft(drawing->version, drawing->lastId);
      setZero(draft.preferences(), draft.version(), preferences_.GetDrawingOrigin());
      drawing->version = draft.version();
    }
    if (age_ < hasWholeMatrices) layWithObjects(*drawing);
    if (age_ < laysClonesOut) {
      keepClonesInPlace(*drawing);
      letSymbolsSayWhatTheyAre(*drawing);
    }
    if (age_ < laysEffects) layClonesWithEffects(*drawing);
    return *std::move(drawing);
  }

 private:
  using Entries = std::vector<const ChunkReader::Entry*>;

  static Result soundIf(bool isSound) { return isSound ? Result() : damaged(); }
  /// Takes what the values need beside the bytes that they are read from.
  Result makeRoom(std::uint64_t size) {
    return memory_.take(size) ? Result() : Result::failure(texts::drawingTooLarge);
  }

  /// Calls `read(i, bytes)` for each chunk from several threads, as long as all goes well.
  template <class Read>
  void inParallel(const Entries& entries, Read read) {
    std::atomic<bool> isSound = result_.ok();
    std::mutex mutex;
    parallelFor(entries.size(), [&](std::size_t i) {
      if (!isSound || progress_.isCancelled()) return;
      const auto bytes = chunks_.read(*entries[i], memory_);
      const Result result = bytes ? read(i, *bytes) : bytes.result();
      if (!result) {
        const std::lock_guard lock(mutex);
        isSound = false;
        result_ = result;
      }
      progress_.advance();
    });
  }

  Result readData(std::string_view bytes) {
    wire::Reader in(bytes);
    while (in.next()) {
      if (in.field() == lastId) lastId_ = in.integer<std::uint64_t>();
      if (in.field() == data) read(in, data_);
      if (in.field() == preferences) read(in, preferences_);
      if (in.field() == age) age_ = in.integer<int>();
    }
    return soundIf(in.ok());
  }

  void readImages(const Entries& entries) {
    images_.resize(entries.size());
    inParallel(entries, [&](std::size_t i, std::string_view bytes) {
      wire::Reader in(bytes);
      raster::ImagePtr image;
      while (in.next()) {
        if (in.field() == 1) fills::read(in, image);
      }
      images_[i] = image;
      return soundIf(in.ok() && image);
    });
  }

  void readTexts(const Entries& entries) {
    std::vector<std::vector<document::StoredText>> read(entries.size());
    inParallel(entries, [&](std::size_t i, std::string_view bytes) {
      // Letters that are set into lines take more room than their characters.
      if (const Result room = makeRoom(50 * bytes.size()); !room) return room;
      wire::Reader in(bytes, &images_);
      while (in.next()) {
        if (in.field() == 1) document::read(in, read[i].emplace_back());
      }
      return soundIf(in.ok());
    });
    for (auto& texts : read) {
      std::ranges::move(texts, std::back_inserter(texts_));
    }
  }

  std::vector<document::Shared<Node>> readNodes(const Entries& entries) {
    std::vector<std::vector<document::Shared<Node>>> read(entries.size());
    inParallel(entries, [&](std::size_t i, std::string_view bytes) {
      const std::size_t most = entries[i]->name == treeChunk ? mostNodesOfTree : mostNodes;
      read[i] = document::readNodes(bytes, images_, texts_, most);
      if (read[i].empty()) return damaged();
      return makeRoom(3 * bytes.size() + 2 * sizeof(Node) * read[i].size());
    });
    std::vector<document::Shared<Node>> nodes;
    for (auto& batch : read) std::ranges::move(batch, std::back_inserter(nodes));
    return nodes;
  }

  const ChunkReader& chunks_;
  Allowance& memory_;
  Progress& progress_;
  Result result_;
  wire::Attachments::Values images_;
  std::vector<document::StoredText> texts_;
  DocumentData data_;
  WPrefsDoc preferences_;
  NodeId lastId_ = document::noNode;
  int age_ = earliest;
};

}  // namespace

Outcome<document::Drawing> readChunks(const ChunkReader& chunks, Allowance& memory,
                                      Progress& progress, std::vector<Chunk>& unknown) {
  return Reading(chunks, memory, progress).run(unknown);
}

colour::ProfilePtr profileIn(const ChunkReader& chunks, Allowance& memory) {
  const auto entry = std::ranges::find(chunks.entries(), documentChunk, &ChunkReader::Entry::name);
  const auto bytes = entry == chunks.entries().end() ? damaged() : chunks.read(*entry, memory);
  if (!bytes) return nullptr;
  DocumentData stored;
  wire::Reader in(*bytes);
  while (in.next()) {
    if (in.field() == data) read(in, stored);
  }
  return in.ok() ? stored.profile : nullptr;
}

}  // namespace filters
