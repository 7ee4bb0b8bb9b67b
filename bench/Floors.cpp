/*
 * Does the bare work that paths are held against: parsing and writing XML with libxml2, waking
 * threads in turn, and turning bytes into hexadecimal digits and back. HandOvers starts its
 * threads once and lets them sleep between calls of Run, so that a run costs the hand-overs and
 * not the start of threads.
 */
#include "bench/Floors.h"

#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <semaphore.h>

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

namespace {

/// Puts its thread to sleep at once. That of the standard library first goes round in circles for a while, which would
/// count as work.
class Turn {
 public:
  Turn() { sem_init(&semaphore_, 0, 0); }
  ~Turn() { sem_destroy(&semaphore_); }
  void Give() { sem_post(&semaphore_); }
  void Await() {
    while (sem_wait(&semaphore_) != 0) {  // interrupted
    }
  }

 private:
  sem_t semaphore_;
};

}  // namespace

// The threads are declared last, so they start when the semaphores and the flag exist, and are
// joined before those are destroyed.
struct HandOvers::Threads {
  Turn frame, worker, events;
  bool isEnding = false;
  std::jthread workerThread{[this] {
    for (worker.Await(); !isEnding; worker.Await()) {
      frame.Give();  // the request
      worker.Await();
      frame.Give();  // it is done
    }
  }};
  std::jthread eventThread{[this] {
    for (events.Await(); !isEnding; events.Await()) frame.Give();  // the response was taken
  }};
};

HandOvers::HandOvers() : threads_(std::make_unique<Threads>()) {}

HandOvers::~HandOvers() {
  // Set before the posts, which make it visible to the threads they wake. Between runs both wait
  // at the head of their loops, so one turn each ends them.
  threads_->isEnding = true;
  threads_->worker.Give();
  threads_->events.Give();
}

void HandOvers::Run() {
  // The worker needs two turns for one round of its loop; after a single one it would not be back
  // at the head.
  for (Turn* next : {&threads_->worker, &threads_->events, &threads_->worker}) {
    next->Give();
    threads_->frame.Await();
  }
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
  // The byte 0x2B became the digits 2 and B; they give 2 << 4 | 11, which is 43 again.
  for (std::size_t i = 0; i < back.size(); ++i) {
    back[i] = static_cast<std::uint8_t>(value(text[2 * i]) << 4 | value(text[2 * i + 1]));
  }
  benchmark::DoNotOptimize(back.data());
}
