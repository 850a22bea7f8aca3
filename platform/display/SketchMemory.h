// Memory for the very many small pieces that make up the sketches of a drawing.
//
// They are made by several threads at once, and mostly go all together when the zoom changes. So
// each thread takes them one after the other from a large slab of its own, and a slab is given back
// when its last piece has gone.
#pragma once

#include <cstddef>

namespace display {

namespace sketchMemory {

void* allocate(std::size_t bytes);
void deallocate(void* piece, std::size_t bytes) noexcept;
/// What this thread has taken stays for long. All else it gives back soon, so the room is used
/// again.
void keep();
/// Of all slabs, whether or not much of them is in use.
std::size_t slabBytes();

}  // namespace sketchMemory

template <class T>
struct SketchAllocator {
  using value_type = T;

  SketchAllocator() = default;
  template <class Other>
  SketchAllocator(const SketchAllocator<Other>&) {}

  T* allocate(std::size_t count) {
    return static_cast<T*>(sketchMemory::allocate(count * sizeof(T)));
  }
  void deallocate(T* first, std::size_t count) noexcept {
    sketchMemory::deallocate(first, count * sizeof(T));
  }

  template <class Other>
  friend bool operator==(const SketchAllocator&, const SketchAllocator<Other>&) {
    return true;
  }
};

}  // namespace display
