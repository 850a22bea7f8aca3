#include "document/TransactionTable.h"

#include <algorithm>

#include "document/operations/Operations.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/text/TextOperations.h"

namespace document {

namespace {

using namespace operations;

enum : bool { once = false, repeatable = true };
enum : bool { anywhere = false, onNodes = true };

/// What a row needs to know of its function: whether it has data, and which.
template <auto function>
struct Operation;

template <Result (*function)(Work&)>
struct Operation<function> {
  static void describe(TransactionType& type) {
    type.apply = [](Work& work, void*) { return function(work); };
  }
};

template <class Data, Result (*function)(Work&, Data&)>
struct Operation<function> {
  static void describe(TransactionType& type) {
    type.dataInterface = Data::iid;
    type.copyData = [](const void* data) -> std::shared_ptr<void> {
      return data ? std::make_shared<Data>(*static_cast<const Data*>(data))
                  : std::make_shared<Data>();
    };
    type.apply = [](Work& work, void* data) { return function(work, *static_cast<Data*>(data)); };
  }
};

template <auto function>
TransactionType row(int number, const char* name, Refresh refresh, bool needsNodes,
                    bool isRepeatable) {
  TransactionType type{number, name, refresh, needsNodes, isRepeatable, {}, nullptr, nullptr};
  Operation<function>::describe(type);
  return type;
}

/// Sorted by number.
const std::vector<TransactionType>& table() {
  static const std::vector<TransactionType> table = {
      row<setOutline>(16, "Outline", Refresh::outline, onNodes, repeatable),
      row<setFill>(17, "Fill", Refresh::fill, onNodes, repeatable),
      row<nothingMore>(20, "ObjectCreate", Refresh::dockers, onNodes, once),
      row<editCurve>(22, "CurveEdit", Refresh::dockers, onNodes, once),
      row<closeCurves>(29, "CurveClose", Refresh::dockers, onNodes, repeatable),
      row<openCurves>(30, "CurveOpenClose", Refresh::dockers, onNodes, repeatable),
      row<deleteObjects>(34, "ObjectDelete", Refresh::dockers, onNodes, repeatable),
      row<duplicate>(35, "ObjectDuplicate", Refresh::dockers, onNodes, repeatable),
      row<move>(48, "DistortMove", Refresh::dockers, onNodes, repeatable),
      row<textEdit>(56, "TextEdit", Refresh::dockers, anywhere, once),
      row<fitTextToShape>(57, "TextFitToPath", Refresh::dockers, anywhere, once),
      row<linkTextFrames>(58, "TextLinkFrames", Refresh::dockers, anywhere, once),
      row<separateTextFrames>(60, "TextSeparateFrames", Refresh::dockers, onNodes, repeatable),
      row<editColumns>(61, "TextEditColumns", Refresh::dockers, onNodes, repeatable),
      row<alignOrDistribute>(96, "AlignDistribute", Refresh::dockers, onNodes, repeatable),
      row<breakApart>(105, "BreakApart", Refresh::dockers, onNodes, repeatable),
      row<shape>(106, "Weld", Refresh::dockers, onNodes, repeatable),
      row<convertToCurves>(110, "ConvertToCurves", Refresh::dockers, onNodes, repeatable),
      row<changeCase>(192, "TextChangeCase", Refresh::dockers, onNodes, repeatable),
      row<breakTextApart>(193, "TextBreakApart", Refresh::dockers, onNodes, repeatable),
      row<combineTexts>(194, "TextCombine", Refresh::dockers, onNodes, once),
      row<convertTexts>(195, "TextConvertArtisticParagraph", Refresh::dockers, onNodes, repeatable),
      row<repelText>(197, "TextRepel", Refresh::dockers, onNodes, repeatable),
      row<fitTextToFrame>(199, "TextFitToFrame", Refresh::dockers, onNodes, repeatable),
      row<makeWebText>(201, "TextMakeHtml", Refresh::dockers, onNodes, repeatable),
      row<fitTextToShape>(209, "TextPlaceInsidePath", Refresh::dockers, anywhere, once),
      row<replaceAttributes>(269, "TextReplace", Refresh::dockers, onNodes, once),
      row<outlineToObject>(277, "OutlineToObject", Refresh::dockers, onNodes, repeatable),
      row<linkTextFrames>(326, "TextGroupLinkFrames", Refresh::dockers, anywhere, once),
      row<textUndoRedo>(328, "TextUndoRedo", Refresh::dockers, anywhere, once),
      row<cutCorners>(356, "FilletScallopChamfer", Refresh::dockers, onNodes, repeatable),
  };
  return table;
}

}  // namespace

const TransactionType* transactionType(int number) {
  const auto found = std::ranges::lower_bound(table(), number, {}, &TransactionType::type);
  return found != table().end() && found->type == number ? &*found : nullptr;
}

}  // namespace document
