/*
 * Wraps a DTM and its frame so that fuzz targets can load, save and compare its state. Get keeps
 * one instance for each thread, and Renewed puts that one back to a saved data set before an input
 * changes it. Load and Save go through memory streams, which ToStream and ToBytes turn from and to
 * plain bytes.
 */
#include "fuzz/Dtm.h"

#include "fuzz/Target.h"

namespace {

std::string ToBytes(const ComPtr<IStream>& stream) {
  std::uint64_t size = 0;
  // Seeking to the end gives the size; the second seek is needed because reading starts at the
  // present position.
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

Dtm::Dtm(const Text& dataSetFile) : isConfigured(frame.Start(u"maintenance", dataSetFile)) {}

Dtm::~Dtm() { frame.Stop(); }

Dtm& Dtm::Get() {
  thread_local Dtm dtm;  // it ends before what the platform keeps for this thread
  dtm.frame.journal->Clear();
  return dtm;
}

Dtm& Dtm::Renewed() {
  // Saved once, at the first call, so later calls return to the state of that moment.
  static const std::string first = Get().Save();
  Get().Load(first);
  return Get();
}

Text Dtm::Values() {
  Variant busInformation;
  frame.Dtm<IDTMBaseServices>()->GetItem(u"BusInfo", &busInformation);
  Text values = inside.Base().tag.GetValue() + u"|" + busInformation.ToText() + u"|" +
                StandIn::PrintedNumber(inside.Base().status.GetDataSetState());
  for (const CVirtualMemory* store : {&inside.Store(kOnlineParameters), &inside.Store(kOfflineParameters)}) {
    // Two stores with two buffers each give four hexadecimal texts, so an edit that is not yet
    // applied shows as well.
    for (const bool edited : {false, true}) values += u"|" + store->GetBuffer(edited).ToHexString();
  }
  return values;
}

void Dtm::Load(std::string_view dataSet) {
  inside.Base().dataSet.Load(ToStream(dataSet), [](const Text& deviceType) {
    if (CDeviceType(deviceType).GetVerInfo_Name() != u"VXM") throw CBaseException(Here(), 575);
  });
}

std::string Dtm::Save() {
  // The data set must be locked while it is marked and published. A failed lock ends the process
  // through Check.
  Check(inside.Base().dataSet.Lock());
  inside.Base().dataSet.SetDirty();
  inside.Base().dataSet.Publish();
  inside.Base().dataSet.Unlock();
  const ComPtr<IStream> stream = CreateMemoryStream();
  Check(frame.Dtm<IPersistStreamInit>()->Save(stream.Get(), true) == S_OK);
  return ToBytes(stream);
}
