# make run   builds the system and shows it at work
# make test  builds it with the sanitizers and runs every test
# make bench measures the main paths beside the least that they could take
BUILD ?= build

.PHONY: run test bench packages
.DEFAULT_GOAL := run

packages:
	@tools/install-packages

run: packages
	@cmake -S . -B $(BUILD)/release -G Ninja -DCMAKE_BUILD_TYPE=Release >/dev/null
	@cmake --build $(BUILD)/release --target run -- --quiet

bench: packages
	@cmake -S . -B $(BUILD)/release -G Ninja -DCMAKE_BUILD_TYPE=Release >/dev/null
	@cmake --build $(BUILD)/release --target bench -- --quiet

test: packages
	@cmake -S . -B $(BUILD)/test -G Ninja -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=address,undefined >/dev/null
	@cmake --build $(BUILD)/test
	@cmake -S . -B $(BUILD)/threads -G Ninja -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=thread >/dev/null
	@cmake --build $(BUILD)/threads --target thread_tests
	ctest --test-dir $(BUILD)/threads --output-on-failure -j 8 -L threads
	ctest --test-dir $(BUILD)/test --output-on-failure -j 8
