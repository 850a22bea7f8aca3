// What a person means who points at a drawing.
#pragma once

#include <vector>

#include "document/Reach.h"
#include "document/Version.h"

namespace document {

/// The group that the objects of the container lie in which is being edited; else noNode.
NodeId openContents(const Version& version);

/// The layer of an object, or a layer itself, as the active page has it: each page decides for
/// itself whether it shows and locks what lies on all pages.
const Node* layerInUse(const Version& version, const Node& node);

/// All within reach that lies right on the layers of the active page, or in the open container; the
/// hindmost first.
std::vector<const Node*> editableObjects(const Version& version);

/// Whether it lies on a layer for all pages, while the user works on what is on this one alone: who
/// takes all that is there doesn't mean it.
bool isLeftToAllPages(const Version& version, const Node& object);

/// The objects that are painted at a place, or no farther from it than the given distance, the
/// frontmost first. Those out of reach are left out.
std::vector<const Node*> objectsAt(const Version& version, const Node& page, Point place,
                                   double within);
/// The first of them, or null.
const Node* objectAt(const Version& version, const Node& page, Point place, double within);

/// Groups and other objects right on the page's layers that lie wholly inside an area, with the
/// bodies that were made from them, the hindmost first.
std::vector<const Node*> objectsInside(const Version& version, const Node& page, const Rect& area);
/// The same for those that have a part of it.
std::vector<const Node*> objectsTouching(const Version& version, const Node& page,
                                         const Rect& area);

/// Whether what lies behind an object is seen through it: it is clear, or a group that it lies in,
/// or a lens.
bool isSeenThrough(const Version& version, const Node& object);
/// Whether an object hides there what lies behind it.
bool covers(const Version& version, const Node& object, Point place);

/// Whether somebody who points between the letters of words that fill a shape means another object
/// there: a panel may have got its title after the devices in it.
bool isMeantBefore(const Version& version, const Node& other, const Node& words, Point place);

/// What is seen of an object at a place of it: between the letters of words the shape that they
/// fill. Who colours, shapes or shades what he points at means that.
const Node& seenAt(const Version& version, const Node& object, Point place);

/// Without a fill. Parts may be drawn of such lines, as those of 3D models are: none encloses them
/// alone.
bool isOpenLine(const Node& object);
/// Such lines right in a group or a symbol, if they lie around a place. Others answer none.
std::vector<const Node*> linesAround(const Version& version, const Node& part, Point place,
                                     Bars to = {});

/// The object that an effect is made of alone: who points at its body, its shadow or its contour to
/// do something with it means that. Any other node itself.
const Node& sourceOf(const Version& version, const Node& node);
/// The group, or whatever else lies right on the layer or in the open container, to which an
/// object belongs.
const Node& outermost(const Version& version, const Node& object);

}  // namespace document
