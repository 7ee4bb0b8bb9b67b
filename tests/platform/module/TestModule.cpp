/*
 * Provides the speaker class and the listener's proxy that the apartment tests load as a module.
 * The speaker calls back into whatever listener it is given and remembers it for later.
 */
#include "tests/platform/module/TestModule.h"

#include <stdexcept>

#include "platform/com/Module.h"
#include "platform/com/Proxy.h"

namespace {

class Speaker final : public ComObject<ISpeaker> {
 public:
  HRESULT Speak(const Text& words, IListener* listener, Text* answer) override {
    // Held beyond the call, so GetListener can return it afterwards.
    listener_ = listener;
    return listener->OnSpeak(words, answer);
  }
  HRESULT GetLogicalThread(GUID* id) override {
    *id = CoGetCurrentLogicalThreadId();
    return S_OK;
  }
  HRESULT GetListener(IListener** listener) override {
    *listener = ComPtr<IListener>(listener_).Detach();
    return S_OK;
  }
  HRESULT Fail(std::int32_t withException) override {
    // Thrown on purpose, to show what callers get from an exception.
    if (withException) throw std::runtime_error("speechless");
    SetErrorInfo({{}, u"Speaker", u"speechless"});
    return E_ABORT;
  }

 private:
  ComPtr<IListener> listener_;
};

const ModuleClass<Speaker> speaker(u"{5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A11}"_guid);

struct ListenerProxy : Proxy<IListener> {
  HRESULT OnSpeak(const Text& words, Text* answer) override { return Call(&IListener::OnSpeak, words, answer); }
};
const ProxyClass<ListenerProxy> listenerProxy;

}  // namespace
