/*
 * Reads and writes a data set as a stream over a C file. Create writes to a second file beside the
 * old one, and Keep renames it over the old; without Keep the destructor removes it, so an
 * abandoned save leaves the old data set as it was.
 */
#include "frame/DataSetFile.h"

#include <system_error>

#include "platform/text/Paths.h"

namespace StandIn {

namespace {
constexpr HRESULT kMediumFull = static_cast<HRESULT>(0x80030070);
}

ComPtr<DataSetFile> DataSetFile::Open(const Text& name) {
  const ComPtr<DataSetFile> file(new DataSetFile(NativePath(name), {}, "rb"));
  return file->file_ ? file : nullptr;
}

ComPtr<DataSetFile> DataSetFile::Create(const Text& name) {
  if (name == u"full") return new DataSetFile("/dev/full", {}, "wb");
  const std::filesystem::path path = NativePath(name);
  // For "a.dat" the bytes go to "a.dat.new", and what an earlier try left there is cut to nothing.
  return new DataSetFile(path.string() + ".new", path, "w+b");
}

DataSetFile::DataSetFile(std::filesystem::path path, std::filesystem::path kept, const char* mode)
    : path_(std::move(path)), kept_(std::move(kept)), file_(std::fopen(path_.c_str(), mode)) {
  // Unbuffered, or a full disk would show only after the DTM has counted its data as saved.
  if (file_) std::setbuf(file_.get(), nullptr);
}

DataSetFile::~DataSetFile() {
  std::error_code ignored;
  // Opened files and the file "full" have no kept name, so they are not removed.
  if (file_ && !kept_.empty()) std::filesystem::remove(path_, ignored);
}

bool DataSetFile::Keep() {
  if (!file_ || kept_.empty()) return false;
  std::error_code failed;
  std::filesystem::rename(path_, kept_, failed);
  if (failed) return false;
  // Closes the file and, being empty, tells the destructor that nothing is left to remove. After a
  // failed rename it stays set, so the new file still goes.
  file_ = nullptr;
  return true;
}

HRESULT DataSetFile::Read(void* bytes, std::uint32_t count, std::uint32_t* read) {
  const auto taken = file_ ? static_cast<std::uint32_t>(std::fread(bytes, 1, count, file_.get())) : 0;
  if (read) *read = taken;
  // With 60 bytes left, a read of 100 gives 60 and S_FALSE.
  return taken == count ? S_OK : S_FALSE;
}

HRESULT DataSetFile::Write(const void* bytes, std::uint32_t count, std::uint32_t* written) {
  const auto taken = file_ ? static_cast<std::uint32_t>(std::fwrite(bytes, 1, count, file_.get())) : 0;
  if (written) *written = taken;
  return taken == count ? S_OK : kMediumFull;
}

HRESULT DataSetFile::Seek(std::int64_t move, StreamOrigin origin, std::uint64_t* position) {
  // In the order of StreamOrigin's values, which serve as indexes.
  constexpr int kOrigins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
  if (!file_ || std::fseek(file_.get(), move, kOrigins[static_cast<int>(origin)]) != 0) return E_FAIL;
  if (position) *position = static_cast<std::uint64_t>(std::ftell(file_.get()));
  return S_OK;
}

}  // namespace StandIn
