#include <cstdlib>
#include <filesystem>

namespace {

/// Tests run side by side, each in a process of its own: so that they may name their files as they like, each process
/// gets a temporary folder of its own, which goes with it.
class OwnTempFolder {
 public:
  OwnTempFolder() {
    std::string name = std::filesystem::temp_directory_path() / "test.XXXXXX";
    if (!mkdtemp(name.data())) return;
    folder_ = name;
    setenv("TEST_TMPDIR", (name + "/").c_str(), 1);
  }
  ~OwnTempFolder() {
    std::error_code ignored;
    if (!folder_.empty()) std::filesystem::remove_all(folder_, ignored);
  }

 private:
  std::filesystem::path folder_;
} ownTempFolder;

}  // namespace
