// Qt paints large areas and reads folders on threads of its own, and hands the work over with locks that the thread
// sanitizer cannot see. Only what Qt itself does is left out: our code stays checked, also where Qt calls it.
extern "C" [[gnu::weak, gnu::visibility("default")]] const char* __tsan_default_suppressions() {
  return "called_from_lib:libQt6Core.so\n"
         "called_from_lib:libQt6Gui.so\n"
         "called_from_lib:libQt6Widgets.so\n";
}
