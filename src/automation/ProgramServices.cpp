/*
 * Gives components one object through which they ask about the selection of a drawing, read and
 * set properties of the main window, listen for events and reach other components. Questions about
 * the selection go through a table that pairs a name with a member of IDrawSelectionInfo, so a
 * component needs only the text of a question and not that interface. The services keep no state
 * of their own: each call fetches the main window, the component manager or the selection anew.
 * Listening is the exception that lasts, and it is tied to the life of the object handed back to
 * the component.
 */
#include "module/automation/ProgramServices.h"

#include <variant>

#include "application/IDrawSelectionInfo.h"
#include "application/Status.h"
#include "module/app/IDrawComponentManager.h"
#include "module/app/WVGApp.h"
#include "module/automation/Collections.h"
#include "module/automation/coVGDocument.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/WVGEventBroadcaster.h"
#include "module/macros/Guests.h"

namespace {

/// By their names in alphabetical order.
struct Question {
  // A literal, so the pointer that GetQuestion hands out stays good for as long as the program
  // runs.
  const char* name;
  // The order of the two kinds matters: AskSelection picks them by index, 0 for a yes or no and 1
  // for a node.
  std::variant<HRESULT (IDrawSelectionInfo::*)(bool*) const,
               HRESULT (IDrawSelectionInfo::*)(WNodeHandle*) const>
      ask;
};
// A new line here is enough for both AskSelection and GetQuestion. The search compares names one
// after another and does not rely on the order, but a line put in the middle shifts the places
// that GetQuestion counts by.
constexpr Question questions[] = {
    {"AllOleObjects", &IDrawSelectionInfo::AllOleObjectsItf},
    {"AllPassObjectTest", &IDrawSelectionInfo::AllPassObjectTestItf},
    {"AllTreeNodeType4", &IDrawSelectionInfo::AllTreeNodeType4Itf},
    {"AnyHasDistortion", &IDrawSelectionInfo::AnyHasDistortionItf},
    {"AnyHasTransform1", &IDrawSelectionInfo::AnyHasTransform1Itf},
    {"AnyHasTransform2", &IDrawSelectionInfo::AnyHasTransform2Itf},
    {"CanApplyEnvelope", &IDrawSelectionInfo::CanApplyEnvelopeItf},
    {"CanClearDistortion", &IDrawSelectionInfo::CanClearDistortionItf},
    {"CanClearTransform1", &IDrawSelectionInfo::CanClearTransform1Itf},
    {"CanClearTransform2", &IDrawSelectionInfo::CanClearTransform2Itf},
    {"CanDeleteKeyFrame", &IDrawSelectionInfo::CanDeleteKeyFrameItf},
    {"CanExtractContainerContents", &IDrawSelectionInfo::CanExtractContainerContentsItf},
    {"CanInsertKeyFrame", &IDrawSelectionInfo::CanInsertKeyFrameItf},
    {"CanLockSomeSelected", &IDrawSelectionInfo::CanLockSomeSelectedItf},
    {"CanUnlockSomeSelected", &IDrawSelectionInfo::CanUnlockSomeSelectedItf},
    {"CanUseSymbolCommand", &IDrawSelectionInfo::CanUseSymbolCommandItf},
    {"CanUseSymbolCommandOneDistortionType",
     &IDrawSelectionInfo::CanUseSymbolCommandOneDistortionTypeItf},
    {"CanUseSymbolCommandWithDistortion",
     &IDrawSelectionInfo::CanUseSymbolCommandWithDistortionItf},
    {"DocumentHasPrintableContent", &IDrawSelectionInfo::DocumentHasPrintableContentItf},
    {"GetBlendEnd", &IDrawSelectionInfo::GetBlendEndItf},
    {"GetBlendEntryValue", &IDrawSelectionInfo::GetBlendEntryValueItf},
    {"GetBlendGroup", &IDrawSelectionInfo::GetBlendGroupItf},
    {"GetBlendStart", &IDrawSelectionInfo::GetBlendStartItf},
    {"GetContourControl", &IDrawSelectionInfo::GetContourControlItf},
    {"GetContourControlIfValid", &IDrawSelectionInfo::GetContourControlIfValidItf},
    {"GetContourGroup", &IDrawSelectionInfo::GetContourGroupItf},
    {"GetDimensionPairFirst", &IDrawSelectionInfo::GetDimensionPairFirstItf},
    {"GetDimensionPairSecond", &IDrawSelectionInfo::GetDimensionPairSecondItf},
    {"GetExtrudeControl", &IDrawSelectionInfo::GetExtrudeControlItf},
    {"GetExtrudeControlOrGroup", &IDrawSelectionInfo::GetExtrudeControlOrGroupItf},
    {"GetExtrudeControlResult", &IDrawSelectionInfo::GetExtrudeControlResultItf},
    {"GetExtrudeGroup", &IDrawSelectionInfo::GetExtrudeGroupItf},
    {"GetExtrudeGroupResult", &IDrawSelectionInfo::GetExtrudeGroupResultItf},
    {"GetExtrudeSelectionResult", &IDrawSelectionInfo::GetExtrudeSelectionResultItf},
    {"GetFillInfoNode", &IDrawSelectionInfo::GetFillInfoNodeItf},
    {"GetFirstDistortedNode", &IDrawSelectionInfo::GetFirstDistortedNodeItf},
    {"GetFirstSelected", &IDrawSelectionInfo::GetFirstSelectedItf},
    {"GetFittedTextNode", &IDrawSelectionInfo::GetFittedTextNodeItf},
    {"GetFittedTextPath", &IDrawSelectionInfo::GetFittedTextPathItf},
    {"GetNMediaControl", &IDrawSelectionInfo::GetNMediaControlItf},
    {"GetNMediaGroup", &IDrawSelectionInfo::GetNMediaGroupItf},
    {"GetOutlineSourceNode", &IDrawSelectionInfo::GetOutlineSourceNodeItf},
    {"GetPasteInsideContainer", &IDrawSelectionInfo::GetPasteInsideContainerItf},
    {"GetSecondSelected", &IDrawSelectionInfo::GetSecondSelectedItf},
    {"GetShadowControl", &IDrawSelectionInfo::GetShadowControlItf},
    {"GetShadowGroup", &IDrawSelectionInfo::GetShadowGroupItf},
    {"GetSingleConnector", &IDrawSelectionInfo::GetSingleConnectorItf},
    {"Has3DObject", &IDrawSelectionInfo::Has3DObjectItf},
    {"Has3DObjectDeep", &IDrawSelectionInfo::Has3DObjectDeepItf},
    {"HasArtisticOrParagraphText", &IDrawSelectionInfo::HasArtisticOrParagraphTextItf},
    {"HasArtisticText", &IDrawSelectionInfo::HasArtisticTextItf},
    {"HasBitmap", &IDrawSelectionInfo::HasBitmapItf},
    {"HasBitmapInGroup", &IDrawSelectionInfo::HasBitmapInGroupItf},
    {"HasBlendStartAndEnd", &IDrawSelectionInfo::HasBlendStartAndEndItf},
    {"HasConnector", &IDrawSelectionInfo::HasConnectorItf},
    {"HasConnectorLinkGroup", &IDrawSelectionInfo::HasConnectorLinkGroupItf},
    {"HasContourControl", &IDrawSelectionInfo::HasContourControlItf},
    {"HasControlLink", &IDrawSelectionInfo::HasControlLinkItf},
    {"HasControlLinkArtisticText", &IDrawSelectionInfo::HasControlLinkArtisticTextItf},
    {"HasCroppableBitmap", &IDrawSelectionInfo::HasCroppableBitmapItf},
    {"HasDimensionConnectedObject", &IDrawSelectionInfo::HasDimensionConnectedObjectItf},
    {"HasDistortionTransform", &IDrawSelectionInfo::HasDistortionTransformItf},
    {"HasExternalBitmap", &IDrawSelectionInfo::HasExternalBitmapItf},
    {"HasFillInfo", &IDrawSelectionInfo::HasFillInfoItf},
    {"HasFittedText", &IDrawSelectionInfo::HasFittedTextItf},
    {"HasGroup", &IDrawSelectionInfo::HasGroupItf},
    {"HasInternalBitmap", &IDrawSelectionInfo::HasInternalBitmapItf},
    {"HasInternetObject", &IDrawSelectionInfo::HasInternetObjectItf},
    {"HasLensInSelection", &IDrawSelectionInfo::HasLensInSelectionItf},
    {"HasLensObject", &IDrawSelectionInfo::HasLensObjectItf},
    {"HasLinkGroup", &IDrawSelectionInfo::HasLinkGroupItf},
    {"HasMaskedBitmap", &IDrawSelectionInfo::HasMaskedBitmapItf},
    {"HasMultipleTweens", &IDrawSelectionInfo::HasMultipleTweensItf},
    {"HasNonLinearTransform1", &IDrawSelectionInfo::HasNonLinearTransform1Itf},
    {"HasNonLinearTransform1Or2", &IDrawSelectionInfo::HasNonLinearTransform1Or2Itf},
    {"HasNonLinearTransform2", &IDrawSelectionInfo::HasNonLinearTransform2Itf},
    {"HasNonTextInternetObject", &IDrawSelectionInfo::HasNonTextInternetObjectItf},
    {"HasOleObject", &IDrawSelectionInfo::HasOleObjectItf},
    {"HasOutlineInfo", &IDrawSelectionInfo::HasOutlineInfoItf},
    {"HasParagraphText", &IDrawSelectionInfo::HasParagraphTextItf},
    {"HasPathType22", &IDrawSelectionInfo::HasPathType22Itf},
    {"HasPathType31", &IDrawSelectionInfo::HasPathType31Itf},
    {"HasPathType32", &IDrawSelectionInfo::HasPathType32Itf},
    {"HasPathType32InGroup", &IDrawSelectionInfo::HasPathType32InGroupItf},
    {"HasPathType35", &IDrawSelectionInfo::HasPathType35Itf},
    {"HasSelection", &IDrawSelectionInfo::HasSelectionItf},
    {"HasTextObjectSelected", &IDrawSelectionInfo::HasTextObjectSelectedItf},
    {"HasUngroupableGroup", &IDrawSelectionInfo::HasUngroupableGroupItf},
    {"HasValidContainerContents", &IDrawSelectionInfo::HasValidContainerContentsItf},
    {"IsBevelControlSelected", &IDrawSelectionInfo::IsBevelControlSelectedItf},
    {"IsBlendControlSelected", &IDrawSelectionInfo::IsBlendControlSelectedItf},
    {"IsBlendEditable", &IDrawSelectionInfo::IsBlendEditableItf},
    {"IsBlendGroupSelected", &IDrawSelectionInfo::IsBlendGroupSelectedItf},
    {"IsBlendLinkFlagSet", &IDrawSelectionInfo::IsBlendLinkFlagSetItf},
    {"IsBlendNotCloneMaster", &IDrawSelectionInfo::IsBlendNotCloneMasterItf},
    {"IsBlendSelected", &IDrawSelectionInfo::IsBlendSelectedItf},
    {"IsBlendUnchanged", &IDrawSelectionInfo::IsBlendUnchangedItf},
    {"IsCloneMasterSelected", &IDrawSelectionInfo::IsCloneMasterSelectedItf},
    {"IsConnectorLinkGroupSelected", &IDrawSelectionInfo::IsConnectorLinkGroupSelectedItf},
    {"IsContourControlSelected", &IDrawSelectionInfo::IsContourControlSelectedItf},
    {"IsContourEditable", &IDrawSelectionInfo::IsContourEditableItf},
    {"IsContourGroupValid", &IDrawSelectionInfo::IsContourGroupValidItf},
    {"IsContourNotCloneMaster", &IDrawSelectionInfo::IsContourNotCloneMasterItf},
    {"IsDimensionPairSelected", &IDrawSelectionInfo::IsDimensionPairSelectedItf},
    {"IsDimensionTextSelected", &IDrawSelectionInfo::IsDimensionTextSelectedItf},
    {"IsDropShadowGroupSelected", &IDrawSelectionInfo::IsDropShadowGroupSelectedItf},
    {"IsEditingContainerContents", &IDrawSelectionInfo::IsEditingContainerContentsItf},
    {"IsEditingRollover", &IDrawSelectionInfo::IsEditingRolloverItf},
    {"IsEditingText", &IDrawSelectionInfo::IsEditingTextItf},
    {"IsEllipseSelected", &IDrawSelectionInfo::IsEllipseSelectedItf},
    {"IsExtrudeControlSelected", &IDrawSelectionInfo::IsExtrudeControlSelectedItf},
    {"IsExtrudeControlValid", &IDrawSelectionInfo::IsExtrudeControlValidItf},
    {"IsExtrudeEditable", &IDrawSelectionInfo::IsExtrudeEditableItf},
    {"IsExtrudeGroupOrLinkGroup21Selected",
     &IDrawSelectionInfo::IsExtrudeGroupOrLinkGroup21SelectedItf},
    {"IsExtrudeGroupSelected", &IDrawSelectionInfo::IsExtrudeGroupSelectedItf},
    {"IsExtrudeGroupValid", &IDrawSelectionInfo::IsExtrudeGroupValidItf},
    {"IsExtrudeNotCloneMaster", &IDrawSelectionInfo::IsExtrudeNotCloneMasterItf},
    {"IsExtrudeOrBevelControlSelected", &IDrawSelectionInfo::IsExtrudeOrBevelControlSelectedItf},
    {"IsExtrudeSelected", &IDrawSelectionInfo::IsExtrudeSelectedItf},
    {"IsFirstSelectedControlLink", &IDrawSelectionInfo::IsFirstSelectedControlLinkItf},
    {"IsFirstSelectedGroup", &IDrawSelectionInfo::IsFirstSelectedGroupItf},
    {"IsFirstSelectedNormalObject", &IDrawSelectionInfo::IsFirstSelectedNormalObjectItf},
    {"IsFittedTextPairSelected", &IDrawSelectionInfo::IsFittedTextPairSelectedItf},
    {"IsFittedTextSelected", &IDrawSelectionInfo::IsFittedTextSelectedItf},
    {"IsFormObjectSelected", &IDrawSelectionInfo::IsFormObjectSelectedItf},
    {"IsInsideRollover", &IDrawSelectionInfo::IsInsideRolloverItf},
    {"IsLinkGroup15Selected", &IDrawSelectionInfo::IsLinkGroup15SelectedItf},
    {"IsLinkGroup21Selected", &IDrawSelectionInfo::IsLinkGroup21SelectedItf},
    {"IsLinkGroup28Selected", &IDrawSelectionInfo::IsLinkGroup28SelectedItf},
    {"IsNMediaControlSelected", &IDrawSelectionInfo::IsNMediaControlSelectedItf},
    {"IsNMediaValid", &IDrawSelectionInfo::IsNMediaValidItf},
    {"IsPathType27Selected", &IDrawSelectionInfo::IsPathType27SelectedItf},
    {"IsPathType32Selected", &IDrawSelectionInfo::IsPathType32SelectedItf},
    {"IsPathType37Selected", &IDrawSelectionInfo::IsPathType37SelectedItf},
    {"IsPolygonSelected", &IDrawSelectionInfo::IsPolygonSelectedItf},
    {"IsRectangleSelected", &IDrawSelectionInfo::IsRectangleSelectedItf},
    {"IsRolloverSelected", &IDrawSelectionInfo::IsRolloverSelectedItf},
    {"IsRolloverWithoutActiveContent", &IDrawSelectionInfo::IsRolloverWithoutActiveContentItf},
    {"IsSecondBevelControl", &IDrawSelectionInfo::IsSecondBevelControlItf},
    {"IsSecondContourControl", &IDrawSelectionInfo::IsSecondContourControlItf},
    {"IsSecondExtrudeControl", &IDrawSelectionInfo::IsSecondExtrudeControlItf},
    {"IsSecondExtrudeOrBevelControl", &IDrawSelectionInfo::IsSecondExtrudeOrBevelControlItf},
    {"IsSecondNMediaControl", &IDrawSelectionInfo::IsSecondNMediaControlItf},
    {"IsSecondShadowControl", &IDrawSelectionInfo::IsSecondShadowControlItf},
    {"IsShadowControlSelected", &IDrawSelectionInfo::IsShadowControlSelectedItf},
    {"IsShadowEditable", &IDrawSelectionInfo::IsShadowEditableItf},
    {"IsShadowNotCloneMaster", &IDrawSelectionInfo::IsShadowNotCloneMasterItf},
    {"IsShadowValid", &IDrawSelectionInfo::IsShadowValidItf},
    {"IsSingleConnectorSelected", &IDrawSelectionInfo::IsSingleConnectorSelectedItf},
    {"IsSingleGroupedObjectDeleteable", &IDrawSelectionInfo::IsSingleGroupedObjectDeleteableItf},
    {"IsSingleObjectInGroup", &IDrawSelectionInfo::IsSingleObjectInGroupItf},
    {"IsSinglePlainObject", &IDrawSelectionInfo::IsSinglePlainObjectItf},
    {"IsSnapConnectLinkSelected", &IDrawSelectionInfo::IsSnapConnectLinkSelectedItf},
    {"IsSymbolSelection", &IDrawSelectionInfo::IsSymbolSelectionItf},
    {"IsTextObjectNotEditable", &IDrawSelectionInfo::IsTextObjectNotEditableItf},
    {"IsTextOnPathControlSelected", &IDrawSelectionInfo::IsTextOnPathControlSelectedItf},
    {"IsTextStreamBeingEdited", &IDrawSelectionInfo::IsTextStreamBeingEditedItf},
    {"IsValidForInternetProperties", &IDrawSelectionInfo::IsValidForInternetPropertiesItf},
    {"IsValidForTransparency", &IDrawSelectionInfo::IsValidForTransparencyItf},
};

// Call this only while the main window exists and is a CMainFrame, as the cast does not check it.
// The source is looked up on every call, so no reference to it has to be kept here.
WAppDataSource& properties() {
  return static_cast<CMainFrame*>(g_pVGApp->GetMainWnd())->GetAppFrameworkDataSource();
}

// What a component holds for as long as it wants to hear an event. It owns the only lasting strong
// pointer to the listener, while the callbacks have weak ones. Once this object is gone, a
// callback that still runs finds nothing and does nothing.
class Hearing final : public Implements<IUnknown> {
 public:
  // The callback takes its weak pointer from ear_, which therefore has to be set before heard_.
  // The event name is copied into the callback, since the string passed in may be gone by the time
  // something happens.
  Hearing(const std::string& event, IProgramListener& listener)
      : ear_(std::make_shared<ComPtr<IProgramListener>>(&listener)),
        heard_(GetEventBroadcaster().Register(event, [event, ear = std::weak_ptr(ear_)] {
          // The inner function carries its own copies of the name and the weak pointer, so it does
          // not depend on the outer one still existing when it runs. The pointer is locked only
          // inside, at the moment of telling, and the lock keeps the listener's pointer alive
          // until OnEvent returns.
          macros::tellGuests([event, ear] {
            if (const auto there = ear.lock()) (*there)->OnEvent(event);
          });
        })) {}

 private:
  /// What happens last may be told when nobody wants to hear it any more.
  const std::shared_ptr<ComPtr<IProgramListener>> ear_;
  // Declared after ear_ on purpose: members are made in this order and destroyed in reverse, so
  // the subscription goes before the pointer its callback looks at.
  const Subscription heard_;
};

// Reports failure through result codes, null or false, depending on the method. Pointers for
// results are checked before anything is written to them.
class ProgramServices final : public Implements<IProgramServices> {
 public:
  // The kind of the answer follows from the question: "HasGroup" gives a truth value,
  // "GetFirstSelected" an object of the drawing. Names must match exactly, so "hasgroup" gives
  // E_INVALIDARG. The result code of the selection itself is passed on unchanged.
  HRESULT AskSelection(IDispatch* drawing, std::string_view question, VARIANT* answer) override {
    // Only the program's own drawing objects will do. Null and other kinds of IDispatch both come
    // out of the cast as null.
    auto* const object = dynamic_cast<coVGDocument*>(drawing);
    // A drawing object with no document behind it is refused just like a null pointer. The order
    // of the tests matters, as the second one uses the object.
    if (!object || !object->drawing()->document || !answer) return E_POINTER;
    // The projection compares the view with the text of each name, not with its address.
    const auto* const found = std::ranges::find(questions, question, &Question::name);
    if (found == std::end(questions)) return E_INVALIDARG;
    // Held by a ComPtr because the member pointers below are called on it through the raw pointer.
    const ComPtr<IDrawSelectionInfo> selection = object->document().GetSelectionInfoItf();
    if (const auto* const isSo = std::get_if<0>(&found->ask)) {
      // The answer is written even when the question fails, so this is what the caller reads if
      // the member returned an error without setting anything. The result code has to be looked at
      // first.
      bool truth = false;
      const HRESULT done = (selection.get()->**isSo)(&truth);
      *answer = truth;
      return done;
    }
    // Starts out empty, and stays so if the member finds no node or fails before setting one.
    WNodeHandle node;
    // An empty node becomes a null object and not an empty VARIANT, so the caller has to test the
    // object for null even when the code reports success.
    const HRESULT done = (selection.get()->*std::get<1>(found->ask))(&node);
    *answer = node ? VARIANT(objectOf(object->drawing(), node)) : VARIANT(ComPtr<IDispatch>());
    return done;
  }
  // Places count from 0, and null marks the end. A component can list all questions by counting up
  // until it gets null: place 0 gives "AllOleObjects", place 1 "AllPassObjectTest".
  const char* GetQuestion(std::size_t place) override {
    return place < std::size(questions) ? questions[place].name : nullptr;
  }

  // Copied into a string of its own, because a view need not end in a zero.
  void SetMessage(std::string_view text) override { StatusSetMessageText(std::string(text)); }

  // An unknown name gives E_INVALIDARG and leaves the value as it was. Whatever type the property
  // has is turned into the matching VARIANT by the visitor, so a new type in the data source needs
  // a VARIANT constructor that accepts it.
  HRESULT GetProperty(std::string_view name, VARIANT* value) override {
    if (!value) return E_POINTER;
    const auto found = properties().GetProperty(std::string(name));
    if (!found) return E_INVALIDARG;
    *value = std::visit([](const auto& all) { return VARIANT(all); }, *found);
    return S_OK;
  }
  // Changes properties that exist already and does not create new ones. The two error codes tell
  // the cases apart: E_INVALIDARG for a name that is not there, E_ACCESSDENIED when the data
  // source turns the value down.
  HRESULT SetProperty(std::string_view name, const VARIANT& value) override {
    const std::string key(name);
    // Asked first, since the plain true or false of the data source's SetProperty could not tell
    // an unknown name from a refused value.
    if (!properties().GetProperty(key)) return E_INVALIDARG;
    // Only a BSTR stays text. Everything else goes through toInteger, so a text such as "5" is set
    // as text while the number 5 is set as an int.
    const bool isText = value.type() == VT_BSTR;
    const WBaseDataSource::Value given =
        isText ? WBaseDataSource::Value(value.toText()) : int(value.toInteger());
    return properties().SetProperty(key, given) ? S_OK : E_ACCESSDENIED;
  }

  // The component must keep what it gets in hearing, for letting go of it ends the listening. Each
  // call makes a separate Hearing, even for the same listener and event, and each has to be
  // released by itself. The name of the event is not checked here.
  HRESULT Listen(std::string_view event, IProgramListener* listener,
                 ComPtr<IUnknown>* hearing) override {
    // Both are tested before the Hearing is made, which takes the listener by reference and so
    // could not cope with null.
    if (!listener || !hearing) return E_POINTER;
    *hearing = makeCom<Hearing>(std::string(event), *listener);
    return S_OK;
  }

  // The four numbers go to the component manager untouched. Without a manager the answer is false.
  bool OfferMessage(const std::array<std::int32_t, 4>& message) override {
    IDrawComponentManager* const all = GetAppComponentManager();
    return all && all->OfferMessage(message);
  }
  // The caller has to cast the result to exactly the interface that id names, as the type is lost
  // on the way. Null means that there is no manager or that it had nothing to give. No reference
  // is added here.
  void* GetComponentInterface(const GUID& component, const GUID& id) override {
    const IDrawComponentManager* const all = GetAppComponentManager();
    return all ? all->GetComponentInterface(component, id) : nullptr;
  }
  // Works in two steps: it gets the component's IComponentObjects, then asks that for the key. A
  // component without this interface and a key that yields nothing both end in E_NOINTERFACE with
  // a null object, so the caller cannot tell them apart.
  HRESULT GetComponentObject(std::string_view key, const GUID& component,
                             ComPtr<IUnknown>* object) override {
    if (!object) return E_POINTER;
    // The cast from void* is right only because the id asked for is that of the very type cast to.
    // Change both together.
    auto* const owner =
        static_cast<IComponentObjects*>(GetComponentInterface(component, IComponentObjects::iid));
    *object = owner ? owner->GetObjectByKey(key) : nullptr;
    return *object ? S_OK : E_NOINTERFACE;
  }
};

}  // namespace

// Made on the first call and shared by all later ones. The language makes sure that only one is
// made, even if two threads come here at once.
const ComPtr<IProgramServices>& programServices() {
  static const ComPtr<IProgramServices> services = makeCom<ProgramServices>();
  return services;
}
