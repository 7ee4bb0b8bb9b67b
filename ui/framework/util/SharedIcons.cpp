/*
 * Keeps the icons in two maps, which all users in the module share and a count of users keeps
 * alive. Initialize looks for the files and notes their paths; GetIcon loads a picture when it is
 * first asked for and keeps it. Icons added at run time go into the shared map, with their image
 * already loaded. Each Initialize needs its Release, and the last Release empties both maps.
 */
#include "ui/framework/util/SharedIcons.h"

#include <cstdlib>
#include <map>
#include <utility>

#include "dtm/foundation/FilePaths.h"

namespace {

constexpr Gui::Size kIconSize{16, 16}, kLargeSize{32, 32};
/// Up to here the ids are taken from the start, whether or not they have a picture. Those above are the module's own.
constexpr int kLastSharedId = Icons::kLargeHelp;

/// Icons that are the picture of another.
constexpr std::pair<int, int> kSamePictures[] = {
    {Icons::kBlankEntry, Icons::kBlank},
    {Icons::kLargeHelp, Icons::kHelp},
    {Icons::kPaneFailure, Icons::kFailure},
    {Icons::kOfflineFailure, Icons::kFailure},
    {Icons::kPaneMaintenance, Icons::kMaintenance},
    {Icons::kOfflineMaintenance, Icons::kMaintenance},
    {Icons::kPaneOffSpecification, Icons::kOffSpecification},
    {Icons::kOfflineOffSpecification, Icons::kOffSpecification},
    {Icons::kPaneFunctionCheck, Icons::kFunctionCheck},
    {Icons::kOfflineFunctionCheck, Icons::kFunctionCheck},
};

struct Icon {
  Text unreadFile;  ///< read at the first use: a control shows few of them
  Gui::Image image;
};

int users = 0;
std::map<int, Icon> sharedIcons, ownIcons;

// A failed load comes back as the empty image, without an attempt to scale it.
Gui::Image LoadIcon(const Text& path, int id, Gui::Size size) {
  const auto image = Gui::Image::Load(path, id);
  return !image || image.GetSize() == size ? image : image.Scaled(size);
}

/// The files are named after number and meaning: "30-invalid.svg".
std::map<int, Text> FindIconFiles() {
  std::map<int, Text> files;
  // With an error code, a folder that cannot be opened gives an empty range instead of an
  // exception.
  std::error_code noFolder;
  for (const auto& file : std::filesystem::directory_iterator(NativePath(MakeAbsolutePath(u"Icons")), noFolder)) {
    // The conversion stops at the first character that is no digit, so "30-invalid.svg" gives 30.
    // A name without a leading number gives 0 and is skipped.
    const int id = std::atoi(file.path().filename().c_str());
    if (id > 0) files[id] = Text::FromUtf8(file.path().string());
  }
  // An icon that has a file of its own keeps it, because try_emplace does not overwrite.
  for (const auto& [id, original] : kSamePictures)
    if (files.contains(original)) files.try_emplace(id, files[original]);
  return files;
}

// One above the highest shared id, and at least 1 even if the ids are negative. Gaps below the
// highest are not filled.
int NextFreeId() { return sharedIcons.empty() ? 1 : std::max(sharedIcons.rbegin()->first, 0) + 1; }

}  // namespace

void CSharedIcons::Initialize() {
  if (++users > 1) return;
  const std::map<int, Text> files = FindIconFiles();
  if (files.empty()) return;
  // The empty entries reserve these ids: AddIcon refuses them, and NextFreeId starts above them.
  for (int id = 1; id <= kLastSharedId; ++id) sharedIcons[id] = {};
  for (const auto& [id, file] : files) (id <= kLastSharedId ? sharedIcons : ownIcons)[id].unreadFile = file;
}

void CSharedIcons::Release() {
  if (--users > 0) return;
  sharedIcons.clear();
  ownIcons.clear();
}

Gui::Image CSharedIcons::GetIcon(int id) {
  // The shared map comes first, so an icon in it hides one of the module's own with the same id.
  for (auto* icons : {&sharedIcons, &ownIcons}) {
    const auto found = icons->find(id);
    if (found == icons->end()) continue;
    Icon& icon = found->second;
    // The path is taken out before loading, so a file that gives no picture is tried once and not
    // at each call.
    if (!icon.unreadFile.empty())
      icon.image = LoadIcon(std::exchange(icon.unreadFile, {}), id, id == Icons::kLargeHelp ? kLargeSize : kIconSize);
    return icon.image;
  }
  return {};
}

int CSharedIcons::AddIcon(const Gui::Image& icon, int id) {
  if (id == 0) id = NextFreeId();
  return sharedIcons.try_emplace(id, Icon{{}, icon}).second ? id : 0;
}

int CSharedIcons::AddIconFromFile(const Text& path, int id) {
  // The id is settled before loading, because LoadIcon needs it too.
  if (id == 0) id = NextFreeId();
  const Gui::Image icon = LoadIcon(path, id, kIconSize);
  return icon ? AddIcon(icon, id) : -1;
}
