// Makes a drawing of what a reader of another program's format draws.
#pragma once

#include <set>

#include "document/Draft.h"
#include "filters/Filter.h"
#include "filters/exchange/Tables.h"
#include "filters/foreign/Port.h"

namespace filters {

class DrawingBuilder : public foreign::Port {
 public:
  explicit DrawingBuilder(KeptLook look = {});
  ~DrawingBuilder() override;

  void beginPage(const foreign::Page& page) override;
  void endPage() override;
  void beginLayer(const foreign::Layer& layer) override;
  void endLayer() override;
  void beginGroup(const foreign::Group& group) override;
  void endGroup() override;
  void shape(const foreign::Shape& shape) override;
  void picture(const foreign::Picture& picture) override;
  void text(const foreign::Text& text) override;
  void flow(const foreign::Flow& flow) override;
  void lost(foreign::Loss loss) override { losses_.insert(loss); }

  /// Once. Fails when an object lies outside of what a drawing can hold.
  Outcome<document::Drawing> finish();

  /// Those of its texts, once it is finished.
  const std::vector<Table>& tables() const { return tables_; }
  /// The last text that has some.
  const std::shared_ptr<const foreign::Flow>& flowWithTables() const { return flowWithTables_; }

  /// What the drawing lacks or has otherwise than the file, in sentences.
  std::vector<std::string> losses() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
  KeptLook look_;
  std::set<foreign::Loss> losses_;
  std::vector<Table> tables_;
  std::shared_ptr<const foreign::Flow> flowWithTables_;
};

}  // namespace filters
