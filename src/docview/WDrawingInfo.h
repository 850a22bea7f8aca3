// How many things of each kind a drawing holds: a cheap way to ask whether there is any.
//
// Counting is put off until somebody asks, and then only what has changed is looked at.
#pragma once

#include <unordered_map>

#include "com/Unknown.h"
#include "document/Version.h"

/// Answers what was counted last.
class IDrawDrawingInfo : public IUnknown {
 public:
  static constexpr IID iid = "{8FE56A02-762E-11D5-B841-009027575A11}"_guid;

  virtual HRESULT GetNumObjects(unsigned* count) = 0;
  virtual HRESULT GetEditStackLevel(int* level) = 0;
  virtual HRESULT GetNumObjectsOnCurrentPage(unsigned* count) = 0;

 protected:
  ~IDrawDrawingInfo() = default;
};

class WDrawingInfo : public Implements<IDrawDrawingInfo> {
 public:
  /// Of the whole drawing. Groups are not counted, their members are; a symbol is one object.
  int objects = 0;
  int lockedObjects = 0;
  /// They are among the objects.
  int guidelines = 0;
  int texts = 0;
  int textsInSymbols = 0;
  int blends = 0;
  int extrusions = 0;
  int contours = 0;
  int shadows = 0;
  int pages = 0;
  /// How deep the user is in containers; -1 outside, once it has counted.
  int editLevel = 0;

  struct Page {
    int objects = 0;
    /// Of what lies right on its layers.
    int lenses = 0;
    int containers = 0;
    int envelopes = 0;
    int perspectives = 0;
    int distortions = 0;
  };
  /// With what the master page shows on it.
  Page currentPage;

  /// Brings the counts up to a version.
  void Gather(const document::Version& version);

  HRESULT GetNumObjects(unsigned* count) override;
  HRESULT GetEditStackLevel(int* level) override;
  HRESULT GetNumObjectsOnCurrentPage(unsigned* count) override;

 private:
  /// `times` is 1 for a node that has come, and -1 for one that has gone.
  void count(const document::Version& version, const document::Node& node, int times);

  document::Version counted_;
  std::unordered_map<document::NodeId, Page> onPage_;
};
