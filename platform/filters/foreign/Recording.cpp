/*
 * Plays the kept steps into a port in the order in which they were drawn. They stay as they are,
 * so a recording can be played any number of times.
 */
#include "filters/foreign/Recording.h"

namespace foreign {

void Recording::play(Port& to) const {
  struct Player {
    Port& to;
    void operator()(const Shape& shape) const { to.shape(shape); }
    void operator()(const Text& text) const { to.text(text); }
    void operator()(const Picture& picture) const { to.picture(picture); }
    void operator()(const Group& group) const { to.beginGroup(group); }
    // An end is a step too, which keeps nested groups closing where they did.
    void operator()(const End&) const { to.endGroup(); }
    void operator()(const Link& link) const { to.link(link.room, link.address); }
    void operator()(const Target& target) const { to.place(target.room, target.bookmark); }
  };
  for (const auto& step : steps_) std::visit(Player{to}, step);
}

}  // namespace foreign
