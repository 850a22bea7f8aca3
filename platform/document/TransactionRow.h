// How a function becomes a row of the table of transactions.
#pragma once

#include "document/TransactionTable.h"

namespace document {

enum : bool { once = false, repeatable = true };
enum Leads : bool { stays, leadsAway };

template <class Function>
struct DataOf;
template <class Data>
struct DataOf<Result (*)(Work&, Data&)> {
  using Type = Data;
};

/// `Data` is named where several types share a function whose data they derive from.
template <auto function, class Data>
void describe(TransactionType& type) {
  type.dataInterface = Data::iid;
  type.copyData = [](const void* data) -> std::shared_ptr<void> {
    return data ? std::make_shared<Data>(*static_cast<const Data*>(data))
                : std::make_shared<Data>();
  };
  type.apply = [](Work& work, void* data) { return function(work, *static_cast<Data*>(data)); };
}

inline void tell(TransactionType& type, Partners partners) {
  type.partners = partners;
}
inline void tell(TransactionType& type, Leads leads) {
  type.leadsElsewhere = leads;
}
inline void tell(TransactionType& type, About about) {
  type.about = about;
}

/// `About`, `Leads` and `Partners` follow where they aren't the usual ones.
template <auto function, class... Data>
TransactionType row(Operation operation, const char* name, Scope scope, bool isRepeatable,
                    auto... more) {
  TransactionType type{
      .operation = operation, .name = name, .scope = scope, .isRepeatable = isRepeatable};
  (tell(type, more), ...);
  if constexpr (sizeof...(Data) > 0) {
    describe<function, Data...>(type);
  } else if constexpr (std::is_invocable_v<decltype(function), Work&>) {
    type.apply = [](Work& work, void*) { return function(work); };
  } else {
    describe<function, typename DataOf<decltype(function)>::Type>(type);
  }
  return type;
}

/// The row of an operation that has a name, but no function in this room.
TransactionType& rowToFill(Operation operation);

/// Gives such an operation its function, from the higher room that has it. Called once at the start
/// of the program. `partners` says what it works on when effects are selected.
template <auto function>
void provide(Operation operation, Scope scope, bool isRepeatable,
             Partners partners = Partners::none) {
  TransactionType& type = rowToFill(operation);
  type = row<function>(operation, type.name, scope, isRepeatable, partners);
}

}  // namespace document
