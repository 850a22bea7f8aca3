// For things of C libraries, which have a function that ends them:
//
//   using Blob = std::unique_ptr<hb_blob_t, Destroy<&hb_blob_destroy>>;
#pragma once

template <auto destroy>
struct Destroy {
  void operator()(auto* thing) const { destroy(thing); }
};
