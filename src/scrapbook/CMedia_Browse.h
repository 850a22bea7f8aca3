// The page of the scrapbook on which the user walks through folders. It opens where he was last.
#pragma once

#include "module/scrapbook/FolderView.h"

class CMedia_Browse : public scrapbook::FolderView {
 protected:
  bool OnInitDialog() override;

 private:
  void keepPlace() const;
};
