// Symbols: drawings that are made once and shown as often as wanted. A definition is a group below
// the root of symbols, with its middle at the origin. An instance keeps a copy of it in a group of
// its own, so that whoever draws, saves, picks or snaps need not know it.
//
// While an instance is open, its contents are edited in their place like those of a container: the
// definition follows them, and all other instances follow the definition.
#pragma once

#include "document/Draft.h"

namespace document {

/// noNode for what is no instance, or has lost its definition.
NodeId definitionOf(const Node& instance);
/// Those that users see: on pages, and not inside others.
std::vector<NodeId> instancesOf(const Version& version, NodeId definition);
/// The group that an instance or a container holds its objects in; null for other nodes.
const Node* groupInside(const Version& version, const Node& node);
/// Whether it is such a group, or the one for a state of a rollover: nobody has made it, and nobody
/// can select it.
bool isHolder(const Version& version, const Node& node);

/// Whether it is an instance whose contents are being edited.
bool isOpenSymbol(const Version& version, const Node& node);
/// The outermost closed instance that a node lies in; null when it lies in none.
const Node* symbolAround(const Version& version, const Node& node);
/// Whether it lies in one, or in a definition.
bool isShownBySymbol(const Version& version, const Node& node);

/// Whether a group holds in two versions the very same, however often a symbol was placed between
/// them.
bool hasSameMembers(const Version& before, const Node& old, const Version& after, const Node& now);

/// Whether a definition shows another one, or is that one itself.
bool isMadeOf(const Version& version, NodeId definition, NodeId other);
/// Whether a node lies in a definition that is shown beside the other one, in the same drawing of
/// another symbol: what follows that one would change it without end.
bool isShownBeside(const Version& version, const Node& node, const Node& other);

/// How many times as large a definition is drawn here as where it was made, or an instance as its
/// definition, because of the scale of the drawing. Letters of dimensions have no part in that.
double symbolSizeOf(const Node& symbol);
void setSymbolSize(Draft& draft, NodeId symbol, double size);
/// Of dimensions among nodes that are about to grow so many times because of the scale.
void keepLetters(Draft& draft, const std::vector<NodeId>& nodes, double factor);

/// `place` leads from the definition, once that is so large, to the page. Nothing is made where the
/// symbol would lie in itself.
NodeId addInstance(Draft& draft, NodeId definition, const Matrix& place, const Spot& spot,
                   double size = 1);
/// Brings an instance up to date with its definition; or the definition, if the instance is open.
void rebuildSymbol(Draft& draft, NodeId instance);
/// Lets an instance show another definition, where it lies.
void showSymbol(Draft& draft, NodeId instance, NodeId definition);
/// Makes an ordinary group of an instance.
void dissolveSymbol(Draft& draft, NodeId instance);

}  // namespace document
