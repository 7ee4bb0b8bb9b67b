#pragma once

#include <cstdio>
#include <filesystem>
#include <memory>

#include "platform/com/Stream.h"

namespace StandIn {

/// A file with a DTM's data set. The file "full" takes no bytes.
class DataSetFile final : public ComObject<IStream> {
 public:
  /// Empty when there is no such file.
  static ComPtr<DataSetFile> Open(const Text& name);
  /// A new one, which takes the place of the old only when it is kept.
  static ComPtr<DataSetFile> Create(const Text& name);
  ~DataSetFile() override;

  bool Keep();

  HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) override;
  HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) override;
  HRESULT Seek(std::int64_t move, StreamOrigin origin, std::uint64_t* position) override;

 private:
  DataSetFile(std::filesystem::path path, std::filesystem::path kept, const char* mode);

  struct CloseFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  const std::filesystem::path path_;
  const std::filesystem::path kept_;  ///< the name that a new file gets when it is kept; else empty
  std::unique_ptr<std::FILE, CloseFile> file_;
};

}  // namespace StandIn
