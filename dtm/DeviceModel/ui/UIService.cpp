/*
 * Turns requests from the user interfaces into XML texts, and their edits into changes of a store.
 * Layouts come either from a loaded file or from the menus, and once the file object exists it
 * shuts out the layouts of the menus. Building a menu also stores the user's mask in userBits_,
 * which the navigation, bound and pending answers read later, so the menu has to be asked for
 * before they fit a user. Layouts of single views work out the mask from the user they are given.
 */
#include "dtm/DeviceModel/ui/UIService.h"

#include <stdexcept>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/ui/LayoutWriter.h"
#include "dtm/DeviceModel/ui/NavigationStatus.h"
#include "dtm/DeviceModel/ui/ViewBuilder.h"
#include "dtm/documents/FdtElements.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/Translator.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"

namespace {

using enum IDeviceModelLogger::Severity;

// Serves as the template that CreateLayout fills in and as the answer when progId has no menu or a
// view cannot be written. Code below looks up NavigationArea and ApplicationArea in it, so both
// must stay.
constexpr char16_t kEmptyLayout[] =
    u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>\t"
    u"<GenericView viewId='0' layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";
constexpr char16_t kNoLayout[] = u"<UILayoutDescription />";

XmlDocument CreateLayout(const CNavigationTree& tree) {
  const XmlDocument document = GetXMLLoader().LoadFromString(kEmptyLayout);
  document.DocumentElement().SetAttribute(u"progId", tree.progId);
  document.SelectSingleNode(u"//NavigationArea").SetAttribute(u"hide", CConversions::ToString(tree.hideNavigation));
  return document;
}

}  // namespace

// Keeps references to the parameters and the services and the bare pointer to the methods, so what
// they refer to must outlive this object.
CUIService::CUIService(CParameters& parameters, ICommonServices& services, IOperations* methods)
    : parameters_(parameters), services_(services), methods_(methods), menus_(services.GetNameLookup()) {}

void CUIService::LoadLayoutFile(const Text& path, IDTMNotification& notification) {
  // The object is created before the file is read and stays when reading fails. Later requests
  // then still take the file's branch and do not fall back to the menus.
  layoutFile_.emplace();
  try {
    layoutFile_->LoadLayoutFile(path);
  } catch (...) {
    services_.GetLogger().Log(Error, CaughtException().GetErrorText(), {});
    notification.SignalError(u"Error Loading UI Description! DTM's User Interfaces won't work!");
  }
}

Text CUIService::GetLayoutDescription(const CUserInfo& user, const Text& progId, int storeId) {
  if (layoutFile_) return layoutFile_->GetLayoutDescription(progId);
  const CVirtualMemory& store = parameters_.GetVirtualMemory(storeId);
  // Assigning to the atomic yields the plain value, so this call goes on with its own user's mask
  // even if another thread stores a different one meanwhile.
  const std::uint32_t userBits = userBits_ = ComputeUserMask(user);
  const CNavigationTree* tree = menus_.FindNavigationTree(progId);
  if (!tree) return GetXMLLoader().LoadFromString(kEmptyLayout).Xml();
  const XmlDocument layout = CreateLayout(*tree);
  try {
    const XmlNode area = layout.SelectSingleNode(u"//NavigationArea");
    CNavigationStatus(store, descriptions_, userBits).AddEntries(area, tree->root);
  } catch (...) {
    LogCaughtException();  // the entries up to here are of use
  }
  return layout.Xml();
}

Text CUIService::GetLayoutDescriptionEx(const CUserInfo& user, const Text& progId, int storeId,
                                        std::uint32_t viewId) const {
  if (layoutFile_) return kNoLayout;
  const XmlDocument layout = WriteView(user, progId, storeId, viewId);
  return layout ? layout.Xml() : Text(kEmptyLayout);
}

// Finds the view by the mask of the user passed in, not by userBits_, and writes it into a fresh
// layout. An unknown progId, a view that is not found for the user and a failure while writing
// give an empty document; the last is also logged.
XmlDocument CUIService::WriteView(const CUserInfo& user, const Text& progId, int storeId, std::uint32_t viewId) const {
  const CVirtualMemory& store = parameters_.GetVirtualMemory(storeId);
  const CNavigationTree* tree = menus_.FindNavigationTree(progId);
  const CMenuItem* item = tree ? tree->root.FindViewItem(ComputeUserMask(user), viewId) : nullptr;
  if (!item) return {};
  try {
    const XmlDocument layout = CreateLayout(*tree);
    CLayoutWriter(store, methods_, services_.GetNameLookup(), devicePicture_)
        .AddView(layout.SelectSingleNode(u"//ApplicationArea"), *item);
    CTranslator::TranslateAttributeValues(layout);
    return layout;
  } catch (...) {
    LogCaughtException();
    return {};
  }
}

// Frames the two status answers: addStates gets the status helper, the area to fill and the root
// of the menu. A progId without a menu leaves the NavigationArea empty.
template <class AddStates>
Text CUIService::WriteStates(int storeId, const Text& progId, AddStates addStates) const {
  const XmlDocument document =
      GetXMLLoader().LoadFromString(u"<UILayoutDescription><NavigationArea/></UILayoutDescription>");
  if (const CNavigationTree* tree = menus_.FindNavigationTree(progId)) {
    try {
      const CNavigationStatus status(parameters_.GetVirtualMemory(storeId), descriptions_, userBits_);
      addStates(status, document.SelectSingleNode(u"//NavigationArea"), tree->root);
    } catch (...) {
      LogCaughtException();  // the states up to here are of use
    }
  }
  return document.Xml();
}

Text CUIService::BuildNavigationStatus(int storeId, const Text& progId) const {
  return WriteStates(storeId, progId, [](const CNavigationStatus& status, const XmlNode& area, const CMenuItem& root) {
    status.AddViewStates(area, root);
  });
}

Text CUIService::BuildBoundStatus(int storeId, const Text& progId) const {
  return WriteStates(storeId, progId,
                     [this](const CNavigationStatus& status, const XmlNode& area, const CMenuItem& root) {
                       status.AddBoundStates(area, root, menus_);
                     });
}

Text CUIService::BuildPendingEdits(int storeId, const Text& progId) const {
  // Held to the end, so that SetEngineeringValue, which takes the same lock, cannot change a value
  // between reading the list of ids and checking them.
  const CAutoLock lock(parameters_.GetLock());
  const CVirtualMemory& store = parameters_.GetVirtualMemory(storeId);
  if (!store.HasEditChanges()) return {};
  const XmlDocument document = XmlDocument::Parse(u"<PendingEdits/>");
  const CNavigationTree* tree = menus_.FindNavigationTree(progId);
  for (const ParameterId id : store.GetModifiedParameterIds()) {
    Text refusal;
    const bool isValid = store.GetPrimitiveParameter(id).CheckValidity(refusal);
    const XmlNode edit =
        AppendElement(document.DocumentElement(), u"Edit",
                      {{u"parameterID", CConversions::ToString(id)}, {u"valid", CConversions::ToString(isValid)}});
    if (tree) CNavigationStatus(store, descriptions_, userBits_).AddEntriesThatShow(edit, tree->root, id);
  }
  return document.Xml();
}

Text CUIService::GetViewData(int storeId, const Text& controls) const {
  return CViewBuilder(parameters_.GetVirtualMemory(storeId), parameters_.GetVirtualMemory(kOfflineParameters),
                      descriptions_, methods_)
      .GetViewData(controls);
}

Text CUIService::GetViewDataForView(const CUserInfo& user, const Text& progId, int storeId,
                                    std::uint32_t viewId) const {
  // With a layout file there is no view to write, so the builder gets an empty document and
  // answers without controls. Otherwise the whole view is laid out just to learn its tags and
  // which controls are enabled.
  const XmlDocument layout = layoutFile_ ? XmlDocument() : WriteView(user, progId, storeId, viewId);
  return CViewBuilder(parameters_.GetVirtualMemory(storeId), parameters_.GetVirtualMemory(kOfflineParameters),
                      descriptions_, methods_)
      .GetViewDataForView(layout, viewId);
}

Text CUIService::GetParameterDescription(int storeId, ParameterId id, ParameterDescriptionKind& kind) const {
  const CVirtualMemory& store = parameters_.GetVirtualMemory(storeId);
  const CParameterBase* parameter = store.FindParameter(id);
  kind = parameter ? descriptions_.GetDescriptionKind(*parameter) : kNoDescription;
  return descriptions_.GetParameterDescription(store, id);
}

Text CUIService::SetEngineeringValue(int storeId, ParameterId id, const Text& value) const {
  Text answer;
  try {
    // Guards both the lookup and the edit. It ends with the try block, so the handlers and the
    // final log entry run without the lock.
    const CAutoLock lock(parameters_.GetLock());
    CPrimitiveParameter* parameter = parameters_.GetVirtualMemory(storeId).FindPrimitiveParameter(id);
    if (!parameter) {
      answer = GetText(u"UISERVICE_NONEXISTENT_PARAM");
      services_.GetLogger().Log(Error, answer, Format(u"ParameterID: %d", id));
      return answer;
    }
    if (parameter->SetFromEngineeringValue(value, answer)) {
      parameter->GetVirtualMemory().ForgetEditAside(id);
      return {};
    }
    // An empty answer means success to the caller, so a refusal without a reason must get a
    // general text.
    return answer.empty() ? GetText(u"UISERVICE_UNKNOWN_FAIL") : answer;
  } catch (const std::invalid_argument&) {
    answer = GetText(u"UISERVICE_NONEXISTENT_VIEW");
  } catch (...) {
    LogCaughtException();
    answer = GetText(u"UISERVICE_UNKNOWN_ERROR");
  }
  services_.GetLogger().Log(Error, u"Error in SetEngineeringValue()", answer);
  return answer;
}

void CUIService::ExecutePreEditActions(int storeId, const Text& layout, std::uint32_t viewId) const {
  // For view 7 the path ends in GenericView[@viewId='7']//@tag, which selects the tags at any
  // depth, including one on the view itself.
  ExecutePreEditActionsOf(storeId, layout,
                          Format(u"/UILayoutDescription/ApplicationArea/GenericView[@viewId='%u']//@tag", viewId));
}

void CUIService::ExecutePreEditActionsForControls(int storeId, const Text& controls) const {
  ExecutePreEditActionsOf(storeId, controls, u"/ListOfControls/Control/@tag");
}

void CUIService::ExecutePreEditActionsOf(int storeId, const Text& xml, const Text& tags) const {
  try {
    for (const XmlNode& tag : GetXMLLoader().LoadFromString(xml).SelectNodes(tags)) {
      // Each tag has its own try, so a method's name, which is no number, does not keep the tags
      // after it from being handled. The outer one is for a document that cannot be read.
      try {
        const ParameterId id = CConversions::ToUInt32(tag.Value());
        const CPrimitiveParameter* parameter = parameters_.GetVirtualMemory(storeId).FindPrimitiveParameter(id);
        if (parameter) parameter->ExecutePreEditAction();
      } catch (const std::exception&) {
        // The tag of a control that shows no parameter.
      }
    }
  } catch (...) {
    LogCaughtException(u"Error in ExecutePreEditActions()");
  }
}

// Nothing is caught here, unlike before an edit: an unknown store or a failing action reaches the
// caller. An id without a primitive parameter is ignored.
void CUIService::ExecutePostEditAction(int storeId, ParameterId id) const {
  const CPrimitiveParameter* parameter = parameters_.GetVirtualMemory(storeId).FindPrimitiveParameter(id);
  if (parameter) parameter->ExecutePostEditAction();
}
