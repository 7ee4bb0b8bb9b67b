#pragma once

#include "platform/com/Object.h"

// What a frame application offers to its device type managers (FDT 1.2 and 1.2.1). All of it is reached from the
// frame's IFdtContainer; a frame may lack any of the others. Unless said otherwise a call succeeds with S_OK, and its
// last out-argument tells whether the frame did what it was asked. The system tag is the frame's name of the calling
// DTM.

/// The frame itself, given to a DTM by IDtm::Environment.
struct IFdtContainer : IDispatch {
  static constexpr GUID IID = u"{036D1487-387B-11D4-86E1-00E0987270B9}"_guid;

  /// Asks for IPersistStreamInit::Save, which may come inside this call or later.
  virtual HRESULT SaveRequest(const Text& systemTag, VARIANT_BOOL* accepted) = 0;
  /// Reserves the data set for the DTM, against other users of the same project.
  virtual HRESULT LockDataSet(const Text& systemTag, VARIANT_BOOL* locked) = 0;
  virtual HRESULT UnlockDataSet(const Text& systemTag, VARIANT_BOOL* unlocked) = 0;
  /// The folder with the XML schemas of the FDT documents; empty when the frame has none.
  virtual HRESULT GetXMLSchemaPath(Text* folder) = 0;
};

/// What the DTM tells its frame.
struct IDtmEvents : IDispatch {
  static constexpr GUID IID = u"{F15BA42E-BBF1-42ED-8009-7F664A002CFB}"_guid;

  virtual HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) = 0;
  virtual HRESULT OnErrorMessage(const Text& systemTag, const Text& message) = 0;
  /// "show" false takes the progress off the screen.
  virtual HRESULT OnProgress(const Text& systemTag, const Text& title, std::uint16_t percent, VARIANT_BOOL show) = 0;
  virtual HRESULT OnUploadFinished(const Text& invokeId, VARIANT_BOOL success) = 0;
  virtual HRESULT OnDownloadFinished(const Text& invokeId, VARIANT_BOOL success) = 0;
  virtual HRESULT OnApplicationClosed(const Text& invokeId) = 0;
  /// The functions document is out of date: the frame should ask for it again.
  virtual HRESULT OnFunctionChanged(const Text& systemTag) = 0;
  virtual HRESULT OnChannelFunctionChanged(const Text& channelPath) = 0;
  /// Asks the frame to print the documentation of a function of the DTM.
  virtual HRESULT OnPrint(const Text& systemTag, const Text& functionCall) = 0;
  virtual HRESULT OnNavigation(const Text& systemTag) = 0;
  virtual HRESULT OnOnlineStateChanged(const Text& systemTag, VARIANT_BOOL online) = 0;
  /// The frame may release the DTM now.
  virtual HRESULT OnPreparedToRelease(const Text& systemTag) = 0;
  virtual HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) = 0;
  virtual HRESULT OnInvokedFunctionFinished(const Text& invokeId, VARIANT_BOOL success) = 0;
  virtual HRESULT OnScanResponse(const Text& invokeId, const Text& scanResult) = 0;
};

/// Added by FDT 1.2.1.
struct IDtmEvents2 : IDispatch {
  static constexpr GUID IID = u"{494FFD2B-6E58-4E42-80DB-85EBDF6E2CF5}"_guid;

  /// Takes a state transition document; replaces IDtmEvents::OnOnlineStateChanged.
  virtual HRESULT OnStateChanged(const Text& systemTag, const Text& transition) = 0;
};

/// Opens and closes the windows of a DTM's user interfaces.
struct IFdtActiveX : IDispatch {
  static constexpr GUID IID = u"{5959F485-2C51-4A55-80A7-DD3C45D8BAF2}"_guid;

  /// Some frames leave the out-argument as it was: preset it to VARIANT_TRUE. The same holds for closing.
  virtual HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VARIANT_BOOL* opened) = 0;
  virtual HRESULT CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) = 0;
};

struct IFdtDialog : IDispatch {
  static constexpr GUID IID = u"{15C19931-6161-11D4-A0A9-005004011A04}"_guid;

  /// Shows a user message document and waits for the user, whose answer is a document too.
  virtual HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) = 0;
};

/// The other DTMs of the project.
struct IFdtTopology : IDispatch {
  static constexpr GUID IID = u"{036D147A-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* children) = 0;
  /// Answers the system tag of the new child; empty when there is none.
  virtual HRESULT CreateChild(const Text& child, const Text& channelPath, Text* childSystemTag) = 0;
  virtual HRESULT DeleteChild(const Text& child, const Text& channelPath, VARIANT_BOOL* deleted) = 0;
  /// A DTM that was got so is given back with ReleaseDtmForSystemTag, beside releasing the pointer.
  virtual HRESULT GetDtmForSystemTag(const Text& systemTag, IDispatch** dtm) = 0;
  virtual HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VARIANT_BOOL* released) = 0;
};

/// A log of who changed what, kept by the frame.
struct IDtmAuditTrailEvents : IDispatch {
  static constexpr GUID IID = u"{036D1479-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT OnStartTransaction(const Text& systemTag, VARIANT_BOOL* started) = 0;
  virtual HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) = 0;
  virtual HRESULT OnEndTransaction(const Text& systemTag, VARIANT_BOOL* ended) = 0;
};

/// Takes scan results that are no topology documents. Few frames offer it.
struct IScanResponseEvents : IDispatch {
  static constexpr GUID IID = u"{515590B9-5177-474A-9310-708A3E785B2B}"_guid;

  virtual HRESULT OnScanResponse(const Text& invokeId, const Text& scanResult) = 0;
};

/// The explorer view of some frames. It defines what the texts of its calls mean; a DTM passes them on.
struct IExplorerViewHost : IDispatch {
  static constexpr GUID IID = u"{2357691C-E69A-4E0A-A8AA-EB7F1D080CEF}"_guid;

  virtual HRESULT ExplorerViewCall7(const Text& a, const Text& b) = 0;
  virtual HRESULT ExplorerViewCall9(const Text& a, const Text& b) = 0;
  virtual HRESULT ExplorerViewCall10(const Text& a, const Text& b) = 0;
};
