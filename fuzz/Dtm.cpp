#include "fuzz/Dtm.h"

#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/core/DTMCore.h"
#include "dtm/core/DTMCoreImpl.h"
#include "fuzz/Target.h"

namespace {

/// The device of the DTM, whose stores come to light when they are filled.
struct Tables : CDeviceTables {
  explicit Tables(Dtm& dtm) : dtm(dtm) {}
  bool AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services) const override {
    dtm.online = &online;
    dtm.offline = &offline;
    return CDeviceTables::AddParameters(online, offline, services);
  }
  void AddCommands(CCommandAssembler& assembler, CCommandSelector& selector, const Text& vfdTag) const override {
    dtm.commands = &assembler;
    CDeviceTables::AddCommands(assembler, selector, vfdTag);
  }
  Dtm& dtm;
};

std::string ToBytes(const ComPtr<IStream>& stream) {
  std::uint64_t size = 0;
  stream->Seek(0, StreamOrigin::End, &size);
  stream->Seek(0, StreamOrigin::Start, nullptr);
  std::string bytes(size, '\0');
  stream->Read(bytes.data(), static_cast<std::uint32_t>(size), nullptr);
  return bytes;
}

}  // namespace

ComPtr<IStream> ToStream(std::string_view bytes) {
  const ComPtr<IStream> stream = CreateMemoryStream();
  stream->Write(bytes.data(), static_cast<std::uint32_t>(bytes.size()), nullptr);
  stream->Seek(0, StreamOrigin::Start, nullptr);
  return stream;
}

Dtm::Dtm(const Text& dataSetFile)
    : isConfigured([&] {
        frame.createDtm = [this] {
          return ComPtr<IDTMCore>(new CDTMCore([this](CDTMBase& generic) {
            base = &generic;
            return std::make_unique<CDTMCoreImpl>(generic, std::make_unique<Tables>(*this));
          }));
        };
        return frame.Start(u"maintenance", dataSetFile);
      }()) {}

Dtm::~Dtm() { frame.Stop(); }

Dtm& Dtm::Get() {
  thread_local Dtm dtm;  // it ends before what the platform keeps for this thread
  dtm.frame.journal->Clear();
  return dtm;
}

Dtm& Dtm::Renewed() {
  static const std::string first = Get().Save();
  Get().Load(first);
  return Get();
}

Text Dtm::Values() {
  Variant busInformation;
  frame.Dtm<IDTMBaseServices>()->GetItem(u"BusInfo", &busInformation);
  Text values = base->tag.GetValue() + u"|" + busInformation.ToText() + u"|" +
                StandIn::PrintedNumber(base->status.GetDataSetState());
  for (const CVirtualMemory* store : {online, offline}) {
    for (const bool edited : {false, true}) values += u"|" + store->GetBuffer(edited).ToHexString();
  }
  return values;
}

void Dtm::Load(std::string_view dataSet) {
  base->dataSet.Load(ToStream(dataSet), [](const Text& deviceType) {
    if (CDeviceType(deviceType).GetVerInfo_Name() != u"VXM") throw CBaseException(Here(), 575);
  });
}

std::string Dtm::Save() {
  Check(base->dataSet.Lock());
  base->dataSet.SetDirty();
  base->dataSet.Publish();
  base->dataSet.Unlock();
  const ComPtr<IStream> stream = CreateMemoryStream();
  Check(frame.Dtm<IPersistStreamInit>()->Save(stream.Get(), true) == S_OK);
  return ToBytes(stream);
}
