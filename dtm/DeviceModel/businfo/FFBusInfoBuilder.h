#pragma once

#include "dtm/DeviceModel/businfo/BusInfoDocument.h"
#include "dtm/documents/BusInformation.h"

class CCffExtractor;
class CFFMIBCache;
class IDTMNotification;
class IUIManager;

/// The bus information of the device: its system and network management, as a document that starts as a template, is
/// filled by builds, and is saved with the data set. Callable from any thread.
class CFFBusInfoBuilder final : public CBusInformation {
 public:
  /// Takes a relative path as one inside the module's folder. Without a path, or when the template cannot be read,
  /// which is logged, there is no document until one is parsed: builds fail, addresses are 0, and setting values does
  /// nothing.
  explicit CFFBusInfoBuilder(const Text& templatePath = u".\\XML\\FdtFFH1ManagementTemplate.xml");

  /// What builds need, and who hears of their progress. All of it must live longer. To be called before any build.
  void Connect(const CCffExtractor& capabilities, CFFMIBCache& device, IDTMNotification& notification,
               IUIManager& controls);

  /// Writes what the capabilities file says and, when that is wanted, what the device says. Values that the device does
  /// not give stay as they were read last. False when it gave none or was lost on the way, and during another build,
  /// which goes on.
  bool Build(bool readDevice);

  /// An address that was stored as no number counts as 0, so that the frame can still give the device another one.
  void ReadFromXML(const Text& text) override;
  /// Takes the "BusInformation" anywhere in a document. An empty text changes nothing, nor does a document without the
  /// management of a device, which throws.
  void Parse(const Text& xml) override;
  Text BuildXml() const override { return document_.Xml(); }
  bool IsSameBusAddress(const CBusInformation& other) const override;
  /// The copy is not connected.
  std::unique_ptr<CBusInformation> Clone() const override;

  // The device's address stands twice: as its data link layer has it, and as the number of its management VFD. One that
  // is no number from 0 to 255 throws when it is asked for.

  std::uint8_t GetThisNode() const;
  void SetThisNode(std::uint32_t address);
  std::uint8_t GetNodeId() const;
  void SetNodeId(std::uint32_t address);

  /// The tag of the device on its segment. It changes with the connection, so this alone is no reason to save.
  void SetPdTag(const Text& tag);

 private:
  void ReportProgress(std::uint16_t percent);

  BusInfoDocument document_;
  const CCffExtractor* capabilities_ = nullptr;
  CFFMIBCache* device_ = nullptr;
  IDTMNotification* notification_ = nullptr;
  IUIManager* controls_ = nullptr;
  std::atomic<bool> building_ = false;
};
