#pragma once

#include <map>
#include <stop_token>

#include "dtm/DeviceModel/services/OnlinePrinting.h"
#include "dtm/documents/Documentation.h"
#include "dtm/foundation/Threading.h"

class CMenuBuilder;
class CParameters;
class CPrimitiveParameter;
class CUserInfo;
class ICommonServices;
class IDTMNotification;

/// Asks what is to be printed for a function of the DTM.
struct CDocumentationRequest {
  std::int32_t functionId;
  VersionInformation dtm;  ///< of the device type
  const CUserInfo& user;
  bool online = false;            ///< takes the values of the device from the device itself
  std::stop_token canceled = {};  ///< ends the request before its next read
};

/// Writes the FDT documentation documents that a frame prints: the values of the device as a user reads them.
class CDocumentationService {
 public:
  /// All of it must live longer.
  CDocumentationService(const CParameters& parameters, const CMenuBuilder& menus, CCommunicationService& communication,
                        const IDTMStatus& status, IDTMNotification& notification, ICommonServices& services)
      : parameters_(parameters),
        menus_(menus),
        communication_(communication),
        status_(status),
        notification_(notification),
        services_(services) {}

  // What there is to print for a function, to be named while no request runs. False when the function has something of
  // this kind, which stays. Documentations without a title are named by the device type.

  /// The section's own parameters stand in the outermost list. The values are those of the data set.
  bool AddDocumentation(std::int32_t functionId, const Text& title, const CDocumentSection& content);
  /// What a control shows to the user who asks, with the values of one of the stores.
  bool AddOnlineDocumentation(std::int32_t functionId, const Text& title, const Text& progId, int storeId);
  /// A document of its own, which goes before the others. These two may be called while requests run.
  bool RegisterFunctionDocumentation(std::int32_t functionId, const Text& xml);
  bool UnregisterFunctionDocumentation(std::int32_t functionId);

  /// Empty when there is nothing to print, when the request was canceled, and when it failed, which the user is told.
  Text GetDocumentation(const CDocumentationRequest& request);

 private:
  struct Documentation {
    Text title;
    CDocumentSection content;
    Text progId;  ///< of the control that tells the content
    int storeId;
  };

  Text WriteDocument(const CDocumentationRequest& request, const Documentation& documentation);
  /// Reads the values of the views first when the request wants that. The user is told when values of the device
  /// are printed without having been read, for whatever reason.
  CDocumentSection PrepareOnlinePrinting(const CDocumentationRequest& request, const Documentation& documentation);
  void InsertSection(CDocumentation& document, const CDocumentSection& section, const CVirtualMemory& store);
  void InsertDocumentVariable(CDocumentation& document, const CPrimitiveParameter& parameter);

  const CParameters& parameters_;
  const CMenuBuilder& menus_;
  CCommunicationService& communication_;
  const IDTMStatus& status_;
  IDTMNotification& notification_;
  ICommonServices& services_;
  std::map<std::int32_t, Documentation> documentations_;  ///< by function, as the next one
  Threading::CCriticalSection lock_;
  std::map<std::int32_t, Text> userDocumentations_;  ///< under the lock
};
