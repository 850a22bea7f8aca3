// The program itself: what macros begin with. Its members are known everywhere by their names
// alone.
#pragma once

#include "module/automation/coVGDocument.h"

class coVGPeer : public com::Object {
 public:
  coVGPeer() : Object(type()) {}
  static const com::Class& type();
  static ComPtr<coVGPeer> instance();
  com::WEventSinkList* events() override { return &events_; }

  ComPtr<coVGPeer> application() { return ComPtr<coVGPeer>(this); }
  std::string name() const;
  std::string version() const;
  ComPtr<coVGDocuments> documents() const;
  ComPtr<coVGDocument> activeDocument() const;
  ComPtr<coVGPage> activePage() const;
  ComPtr<coVGLayer> activeLayer() const;
  ComPtr<coVGDocument> createDocument();
  ComPtr<coVGDocument> openDocument(const std::string& file);
  void quit();
  ComPtr<coVGColor> createRgbColor(int red, int green, int blue);
  bool areEventsEnabled() const;
  void enableEvents(bool on);
  bool isOptimized() const;
  void optimize(bool on);
  ComPtr<IDispatch> scriptTools() const;
  ComPtr<IDispatch> gmpManager() const;
  bool addPluginCommand(const std::string& name, const std::string& caption,
                        const std::string& tip);
  bool removePluginCommand(const std::string& name);

 private:
  com::WEventSinkList events_;
};
