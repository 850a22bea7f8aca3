// Objects that come from another drawing bring the symbols that they show.
#pragma once

#include "document/DataFields.h"
#include "document/Symbols.h"

namespace document {

/// The definitions of all symbols that the nodes show, each once; those inside others too.
std::vector<NodeId> symbolsShownBy(const Version& version, const std::vector<NodeId>& nodes);

/// What each new place of a symbol says of itself as a part: what the symbol says, or another place
/// once none says that any more. Only the symbol tells how many there are.
ObjectData saidByNew(const Version& version, NodeId definition);

/// Lets a symbol say this of itself from now on. Places keep what they say otherwise.
void saySo(Draft& draft, NodeId definition, const ObjectData& data);

/// Enlarges members of a definition because of the scale.
void enlargeDrawn(Draft& draft, const std::vector<NodeId>& members, double factor);
/// Draws a definition so large: see symbolSizeOf(). Its places look as before.
void resizeSymbol(Draft& draft, NodeId definition, double size);

/// As Draft::copyFrom(). A symbol that is here already is shown as it is here, and as large as it
/// was there.
std::vector<NodeId> copyWithSymbols(Draft& draft, const Version& other,
                                    const std::vector<NodeId>& nodes,
                                    const std::function<Spot(const Node&)>& spotFor);

}  // namespace document
