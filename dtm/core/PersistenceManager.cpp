/*
 * Keeps the stored form of the data set as an image in memory, and the frame's lock on the data
 * set as a count. Publish rebuilds the image from the status, the named values and the registered
 * parts, then asks the frame to save; Save copies the image out, and Load goes the other way.
 * dataSetLock_ covers the parts and the count and is taken before imageLock_, which covers the
 * image, the named values and the dirty flags and is not held while parts or the frame are called.
 */
#include "dtm/core/PersistenceManager.h"

#include <algorithm>
#include <mutex>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"

namespace {

// A stored data set: format id, version and number of parts; the device type; since version 2 the data-set state, since
// 3 whether the device was modified, since 4 the named values; then the parts. The very first version has no header.
constexpr char16_t kFormatId[] = u"786733B6-1A38-4008-8279-35199C31106C";
constexpr std::uint32_t kVersion = 4;

struct Header {
  std::uint32_t version = 0;
  std::uint32_t partCount = 0;
};

/// Stands where the stream begins, and then behind the header if there is one.
Header ReadHeader(CStreamWrapper& stream) {
  if (stream.ReadString() == kFormatId) return {stream.ReadDWORD(), stream.ReadDWORD()};
  // Without a header, the text just read was the device type, so the position goes back for Load
  // to read it again.
  stream.RestoreSeekPointer();
  return {};
}

bool IsAtEnd(IStream& stream) {
  char next;
  std::uint32_t read = 0;
  stream.Read(&next, 1, &read);
  if (read == 0) return true;
  stream.Seek(-1, StreamOrigin::Current, nullptr);
  return false;
}

void Copy(IStream& source, IStream& target, std::uint32_t count) {
  if (CopyStream(source, target, count) != count) throw CBaseException(Here(), 522);
}

}  // namespace

CPersistenceManager::~CPersistenceManager() {
  if (lockCount_ > 0) GetLogger().Log(1, status_.GetDtmTag(), Here(), u"Missing UnlockDataSet!");
}

// The order of the parts is their order in the stream, for Load pairs text and part by index. The
// pointers are kept without ownership.
void CPersistenceManager::RegisterPersistence(std::vector<IPersistence*> parts) {
  const std::lock_guard lock(dataSetLock_);
  parts_ = std::move(parts);
}

bool CPersistenceManager::Lock() {
  const std::lock_guard lock(dataSetLock_);
  // The count is still 1 in this case, since Unlock did not lower it, and the frame's lock was not
  // given back, so neither is touched.
  if (unlockPending_) {
    unlockPending_ = false;  // takes over what the last holder was about to give back
    return true;
  }
  if (lockCount_ == 0 && !frame_.LockDataSet()) return false;
  ++lockCount_;
  return true;
}

void CPersistenceManager::Unlock() {
  const std::lock_guard lock(dataSetLock_);
  if (lockCount_ > 1) {
    --lockCount_;
  } else if (lockCount_ == 1 && IsDirty()) {
    // Set before the request, so that the Save that answers it finds the flag and gives the lock
    // back. The count stays at 1 until then.
    unlockPending_ = true;
    frame_.SignalSaveRequest();
  } else if (lockCount_ == 1) {
    ExecuteUnlock();
  }
}

void CPersistenceManager::EndLock() {
  const std::lock_guard lock(dataSetLock_);
  if (lockCount_ == 0) return;
  lockCount_ = 1;
  ExecuteUnlock();
}

void CPersistenceManager::ExecuteUnlock() {
  unlockPending_ = false;
  --lockCount_;
  if (!frame_.UnlockDataSet()) frame_.SignalError(CBaseException(Here(), 562).GetErrorText());
}

void CPersistenceManager::SetDirty() {
  const CAutoLock lock(imageLock_);
  isOutdated_ = true;
}

bool CPersistenceManager::IsDirty() const {
  const CAutoLock lock(imageLock_);
  // isOutdated_ means that data changed after the image was built, isUnsaved_ that the image
  // itself still has to be saved.
  return isUnsaved_ || isOutdated_;
}

Variant CPersistenceManager::GetItem(const Text& name) const {
  const CAutoLock lock(imageLock_);
  return repository_.GetItem(name);
}

void CPersistenceManager::SetItem(const Text& name, const Variant& value) {
  const CAutoLock lock(imageLock_);
  repository_.SetItem(name, value);
}

std::uint32_t CPersistenceManager::GetImageSize() const { return Locked(image_).size; }

void CPersistenceManager::Publish() {
  {
    const std::lock_guard lock(dataSetLock_);
    if (lockCount_ == 0 || lockedElsewhere_) {
      GetLogger().Log(1, status_.GetDtmTag(), Here(), u"Publish was called without having a lock!");
      return;
    }
    if (HasChanged()) BuildImage();
    if (!IsDirty()) return;
  }
  frame_.SignalSaveRequest();
}

void CPersistenceManager::PublishBacklog() try {
  if (Locked(isOutdated_)) Publish();
} catch (...) {
  LogCaughtException(status_.GetDtmTag());
}

void CPersistenceManager::SaveChanges() {
  if (!Lock()) return;
  try {
    Publish();
  } catch (...) {
    // The exception ends here so that Unlock still follows the successful Lock.
    LogCaughtException(status_.GetDtmTag());
  }
  Unlock();
}

void CPersistenceManager::InitNew(const Text& deviceType) {
  const std::lock_guard lock(dataSetLock_);
  deviceType_ = deviceType;
  // The image is built at once, so Save has something to copy and a later Load counts as a reload.
  BuildImage();
}

bool CPersistenceManager::HasChanged() const {
  {
    const CAutoLock lock(imageLock_);
    if (isOutdated_ || repository_.IsModified()) return true;
  }
  return status_.IsDirty() || std::ranges::any_of(parts_, &IPersistence::IsDirty);
}

void CPersistenceManager::BuildImage() {
  CAutoLock lock(imageLock_);
  // The flags are cleared together with the copy, before anything is written, so a change made
  // meanwhile sets them again and leads to another image.
  const CRepository repository = repository_;
  repository_.ClearModified();
  isOutdated_ = false;
  lock.Unlock();
  try {
    const ComPtr<IStream> bytes = CreateMemoryStream();
    CStreamWrapper stream(bytes);
    stream.WriteString(kFormatId);
    stream.WriteDWORD(kVersion);
    stream.WriteDWORD(static_cast<std::uint32_t>(parts_.size()));
    stream.WriteString(deviceType_);
    // Each is marked as stored before it is read, so that a change in between is stored again.
    status_.ResetDirty();
    stream.WriteDWORD(status_.GetDataSetState());
    stream.WriteDWORD(status_.GetIsModifiedInDevice());
    repository.SaveToStream(stream);
    for (IPersistence* part : parts_) {
      part->ResetDirty();
      stream.WriteString(part->WriteToXML());
    }
    const CAutoLock finished(imageLock_);
    image_ = {bytes, stream.GetDataSize()};
    isUnsaved_ = true;
  } catch (...) {
    // The flags were already reset, so a failure marks the image as outdated, and the next Publish
    // builds it again.
    SetDirty();
    RethrowCaughtException();
  }
}

void CPersistenceManager::Save(const ComPtr<IStream>& stream, bool clearDirty) try {
  const bool wasDirty = IsDirty();
  const Image image = Locked(image_);
  if (image.size == 0) throw CBaseException(Here(), 528);
  image.bytes->Seek(0, StreamOrigin::Start, nullptr);
  Copy(*image.bytes, *stream, image.size);
  {
    const CAutoLock lock(imageLock_);
    // If a newer image was put in place during the copy, that one is still unsaved, and the flag
    // stays. For the same reason a waiting unlock is carried out below only when the saved image
    // is still the current one.
    if (clearDirty && image_.bytes == image.bytes) isUnsaved_ = false;
  }
  if (clearDirty && wasDirty) frame_.SignalParameterChanged();

  const std::lock_guard lock(dataSetLock_);
  if (unlockPending_ && Locked(image_).bytes == image.bytes) ExecuteUnlock();
} catch (...) {
  RethrowCaughtException();
}

void CPersistenceManager::Load(const ComPtr<IStream>& source,
                               const std::function<void(const Text& deviceType)>& accept) try {
  CStreamWrapper stream(source);
  stream.FindInitialReadPosition();
  stream.StoreSeekPointer();
  const std::uint32_t start = stream.GetDataSize();
  const Header header = ReadHeader(stream);
  const Text deviceType = stream.ReadString();
  const bool isFirst = GetImageSize() == 0;
  if (isFirst && status_.GetState() == DtmState::Zombie) {
    throw CBaseException(Here(), 525, u"Reload in state Zombie not allowed!");
  }
  // Comes before the parts are counted and read, so that parts registered in this call are the
  // ones filled below. When it throws, nothing has been changed here.
  accept(deviceType);

  // Everything is read before anything is changed.
  const std::lock_guard lock(dataSetLock_);
  std::int32_t state = status_.GetDataSetState();
  bool isModifiedInDevice = status_.GetIsModifiedInDevice();
  CRepository repository = Locked(repository_);
  // A value that the stream's version lacks keeps its present one: version 2 brings the state, but
  // neither the modified flag nor the named values.
  if (header.version >= 2) state = static_cast<std::int32_t>(stream.ReadDWORD());
  if (header.version >= 3) isModifiedInDevice = stream.ReadDWORD() != 0;
  if (header.version >= 4) repository.LoadFromStream(stream);
  std::vector<Text> texts;
  // With 5 registered parts and a count of 3 in the header, three texts are read and the last two
  // parts stay as they are. Without a header, the stream's end sets the limit.
  while (texts.size() < parts_.size() && (header.version > 0 ? texts.size() < header.partCount : !IsAtEnd(*source))) {
    texts.push_back(stream.ReadString());
  }
  Image image{CreateMemoryStream(), stream.GetDataSize() - start};
  stream.RestoreSeekPointer();
  Copy(*source, *image.bytes, image.size);

  for (std::size_t i = 0; i < texts.size(); ++i) {
    parts_[i]->ReadFromXML(texts[i]);
    parts_[i]->ResetDirty();
  }
  status_.SetDataSetState(static_cast<EDataSetState>(state));
  status_.SetIsModifiedInDevice(isModifiedInDevice);
  status_.ResetDirty();
  deviceType_ = deviceType;
  const CAutoLock finished(imageLock_);
  repository_ = std::move(repository);
  repository_.ClearModified();
  image_ = std::move(image);
  // A first load equals what is stored already; a reload replaces an existing data set, so it has
  // to be saved.
  isUnsaved_ = !isFirst;
  isOutdated_ = false;
} catch (...) {
  RethrowCaughtException();
}
