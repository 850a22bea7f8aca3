// The page of the scrapbook on which the user looks through a catalogue of pictures on a web
// server.
#pragma once

#include "module/scrapbook/FolderView.h"

class CMedia_Web : public scrapbook::FolderView {
 public:
  CMedia_Web();

 protected:
  bool OnInitDialog() override;

 private:
  /// The first one that the user finds is there again the next time.
  void keepCatalogue();
};
