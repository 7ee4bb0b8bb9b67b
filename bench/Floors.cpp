#include "bench/Floors.h"

#include <benchmark/benchmark.h>
#include <libxml/parser.h>

#include <semaphore>
#include <stdexcept>
#include <thread>

ParsedDocument::ParsedDocument(const std::string& utf8)
    : document_(xmlReadMemory(utf8.data(), static_cast<int>(utf8.size()), nullptr, nullptr, XML_PARSE_NONET),
                xmlFreeDoc) {
  if (!document_) throw std::runtime_error("not well-formed: " + utf8);
}

void ParsedDocument::Write() const {
  xmlChar* text = nullptr;
  int size = 0;
  xmlDocDumpMemory(document_.get(), &text, &size);
  xmlFree(text);
}

struct HandOvers::Threads {
  // Each is released to hand on to the thread of that name.
  std::binary_semaphore frame{0}, worker{0}, events{0};
  bool isEnding = false;
  std::jthread workerThread{[this] {
    while (Wait(worker)) {
      frame.release();  // the request
      worker.acquire();
      frame.release();  // it is done
    }
  }};
  std::jthread eventThread{[this] {
    while (Wait(events)) frame.release();  // the response was taken
  }};

  bool Wait(std::binary_semaphore& own) {
    own.acquire();
    return !isEnding;
  }
};

HandOvers::HandOvers() : threads_(std::make_unique<Threads>()) {}

HandOvers::~HandOvers() {
  threads_->isEnding = true;
  threads_->worker.release();
  threads_->events.release();
}

void HandOvers::Run() {
  Threads& threads = *threads_;
  threads.worker.release();
  threads.frame.acquire();
  threads.events.release();
  threads.frame.acquire();
  threads.worker.release();
  threads.frame.acquire();
}

void ConvertToHexAndBack(const std::vector<std::uint8_t>& bytes) {
  constexpr char16_t kDigits[] = u"0123456789ABCDEF";
  std::u16string text(bytes.size() * 2, u'0');
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    text[2 * i] = kDigits[bytes[i] >> 4];
    text[2 * i + 1] = kDigits[bytes[i] & 15];
  }
  benchmark::DoNotOptimize(text.data());
  const auto value = [](char16_t digit) { return digit <= u'9' ? digit - u'0' : digit - u'A' + 10; };
  std::vector<std::uint8_t> back(bytes.size());
  for (std::size_t i = 0; i < back.size(); ++i) {
    back[i] = static_cast<std::uint8_t>(value(text[2 * i]) << 4 | value(text[2 * i + 1]));
  }
  benchmark::DoNotOptimize(back.data());
}
