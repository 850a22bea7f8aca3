// A small web browser beside the drawing: pages with text, pictures and links. No script runs. What
// it shows comes from strangers, so it is told nothing and reaches no file.
#pragma once

#include "base/Threads.h"
#include "framework/WDrawDockPPage.h"
#include "transfer/WebPage.h"

constexpr GUID webBrowserPanel = "0e8f2c8e-94d0-4f0c-a2a5-3a6de1c5d7b4"_guid;

class CWebBrowser : public WDrawDockPPage {
 public:
  CWebBrowser();
  ~CWebBrowser() override;

  /// "example.com" will do.
  void Navigate(const std::string& address);
  /// That of the page which is shown.
  const std::string& GetLocation() const { return location_; }
  /// The addresses that the field offers, the last one first.
  void SetHistory(const std::vector<std::string>& addresses);
  std::vector<std::string> GetHistory(std::size_t most) const;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;

 private:
  struct Picture {
    std::string address;
    std::string content;
  };

  /// Within the page that is shown nothing is fetched.
  void load(const std::string& address);
  void showHome();
  void go(int steps);
  void OnLoaded();
  void OnPictures();
  void OnLink();
  void OnAddress();
  void OnFavourites();
  void OnPrint();
  void tell(const std::string& text);
  void followState();

  std::string location_;
  /// What stands behind "#" in the address that was asked for.
  std::string placeInPage_;
  /// Of the field, which has gone before this when the program ends.
  std::vector<std::string> history_;
  /// For the way back, and forth again.
  std::vector<std::string> visited_;
  std::size_t place_ = 0;
  std::optional<Task<Outcome<transfer::WebPage>>> loading_;
  std::optional<Task<std::vector<Picture>>> pictures_;
};
