# make run      builds the system and shows it at work
# make test     builds it with the sanitizers and runs every test; with FAULT_STRIDE=1, every fault at every step
# make bench    measures the main paths beside the least that they could take
# make fuzz     looks for inputs that break it, FUZZ_SECONDS long for each way in
# make pictures makes those of the README anew
BUILD ?= build
FUZZ_SECONDS ?= 600
FAULT_STRIDE ?= 25
export FAULT_STRIDE

.PHONY: run test bench fuzz pictures packages
.DEFAULT_GOAL := run

packages:
	@tools/install-packages

run bench pictures: packages
	@test -d $(BUILD)/release || echo "Building for the first time; this takes a minute or a few."
	@cmake -S . -B $(BUILD)/release -G Ninja -DCMAKE_BUILD_TYPE=Release >/dev/null
	@cmake --build $(BUILD)/release --target $@ -- --quiet

test: packages
	@cmake -S . -B $(BUILD)/test -G Ninja -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=address,undefined \
	  -DFUZZ_SECONDS=5 >/dev/null
	@cmake --build $(BUILD)/test
	@cmake -S . -B $(BUILD)/threads -G Ninja -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=thread >/dev/null
	@cmake --build $(BUILD)/threads --target thread_tests
	ctest --test-dir $(BUILD)/threads --output-on-failure -j 8 -L threads
	ctest --test-dir $(BUILD)/test --output-on-failure -j 8

fuzz:
	@tools/install-packages clang-19 libclang-rt-19-dev
	@cmake -S . -B $(BUILD)/fuzz -G Ninja -DCMAKE_BUILD_TYPE=RelWithDebInfo -DCMAKE_CXX_COMPILER=clang++-19 \
	  -DCMAKE_CXX_FLAGS=-w -DSANITIZE=address,undefined,fuzzer-no-link -DFUZZ_SECONDS=$(FUZZ_SECONDS) >/dev/null
	@cmake --build $(BUILD)/fuzz --target fuzz
	ctest --test-dir $(BUILD)/fuzz --output-on-failure -j $$(nproc) -R '^Fuzz'
