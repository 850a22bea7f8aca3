#include "com/Automation.h"

#include <gmock/gmock.h>

#include "com/ClassObjects.h"

namespace {

enum class Side { left = 1, right = 2 };

class Box : public com::Object<Box> {
 public:
  static const com::Class& type() {
    static const com::Class type = com::Members<Box>("Box")
                                       .property("Width", &Box::width, &Box::setWidth)
                                       .id(DISPID_VALUE)
                                       .method("GetSize", &Box::getSize, {"Width", "Height"})
                                       .method("Move", &Box::move, {"By", "Side", "Times"})
                                       .method("Break", &Box::breakDown);
    return type;
  }

  double width() const { return width_; }
  void setWidth(double width) { width_ = width; }
  void getSize(double& width, double& height) {
    width = width_;
    height = 2 * width_;
  }
  std::string move(double by, Side side, std::optional<int> times) {
    return std::to_string(int(by)) + (side == Side::left ? " left " : " right ") +
           std::to_string(times.value_or(1));
  }
  void breakDown() { throw std::runtime_error("no more"); }

 private:
  double width_ = 3;
};

class Boxes : public com::Object<Boxes> {
 public:
  static const com::Class& type() {
    static const com::Class type = com::Members<Boxes>("Boxes")
                                       .property("Item", &Boxes::item, {"Index"})
                                       .id(DISPID_VALUE)
                                       .property("All", &Boxes::all)
                                       .method("Join", &Boxes::join, {"Boxes"});
    return type;
  }

  ComPtr<Box> item(int index) { return index == 1 ? box_ : throw com::Error(DISP_E_BADINDEX); }
  ComPtr<Boxes> all() { return ComPtr(this); }
  int join(std::vector<ComPtr<IDispatch>> boxes) { return static_cast<int>(boxes.size()); }

 private:
  ComPtr<Box> box_ = makeCom<Box>();
};

HRESULT codeOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const com::Error& error) {
    return error.code;
  }
  return S_OK;
}

}  // namespace

TEST(Automation, MembersAreReachedByName) {
  const auto box = makeCom<Box>();
  com::put(*box, "width", "4.5");
  EXPECT_EQ(com::get(*box, "WIDTH").toDouble(), 4.5);
  EXPECT_EQ(com::call(*box, "Move", {2.0, std::int32_t(2)}).toText(), "2 right 1");

  DISPPARAMS named{{VARIANT(1.0)}, {{"Times", std::int32_t(5)}, {"side", std::int32_t(1)}}};
  EXPECT_EQ(box->Invoke(Box::type().find("Move")->id, InvokeKind::call, named).toText(),
            "1 left 5");

  DISPPARAMS out{{VARIANT()}, {{"Height", VARIANT()}}};
  box->Invoke(Box::type().find("GetSize")->id, InvokeKind::call, out);
  EXPECT_EQ(out.arguments[0].toDouble(), 4.5);
  EXPECT_EQ(out.named[0].second.toDouble(), 9);
}

TEST(Automation, CollectionsAndDefaultMembersStandForThemselves) {
  const auto boxes = makeCom<Boxes>();
  const VARIANT box = com::get(*boxes, "All", {std::int32_t(1)});
  EXPECT_EQ(box.type(), VT_DISPATCH);
  EXPECT_EQ(box.toDouble(), 3);
  EXPECT_EQ(com::call(*boxes, "Join", {SAFEARRAY({box, box})}).toInteger(), 2);
}

TEST(Automation, WrongCallsSayWhatIsWrong) {
  const auto box = makeCom<Box>();
  const auto boxes = makeCom<Boxes>();
  EXPECT_EQ(codeOf([&] { com::call(*box, "Open"); }), DISP_E_UNKNOWNNAME);
  EXPECT_EQ(codeOf([&] { com::call(*box, "Move", {1.0}); }), DISP_E_PARAMNOTFOUND);
  EXPECT_EQ(codeOf([&] { com::call(*box, "Break", {1.0}); }), DISP_E_BADPARAMCOUNT);
  EXPECT_EQ(codeOf([&] { com::call(*box, "Move", {"x", std::int32_t(1)}); }), DISP_E_TYPEMISMATCH);
  EXPECT_EQ(codeOf([&] { com::put(*boxes, "All", 1.0); }), DISP_E_MEMBERNOTFOUND);
  EXPECT_EQ(codeOf([&] { com::get(*boxes, "Item", {2.0}); }), DISP_E_BADINDEX);
  EXPECT_EQ(codeOf([&] { com::call(*box, "Break"); }), E_FAIL);
}

TEST(ClassObjects, AClassIsKnownWhileItIsRegistered) {
  constexpr CLSID id = "{64C20008-58F1-48E8-A32D-C0DE54652882}"_guid;
  EXPECT_FALSE(com::createObject(id));
  {
    const auto registration =
        com::registerClass(id, "Test.Box", [] { return makeCom<Box>().as<IUnknown>(); });
    EXPECT_EQ(com::findClass("test.box"), id);
    EXPECT_EQ(com::get(*com::createObject<IDispatch>(id), "Width").toDouble(), 3);
    EXPECT_FALSE(com::createObject<IEnumVARIANT>(id));
  }
  EXPECT_FALSE(com::findClass("Test.Box"));
}
