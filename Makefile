# make run | test | bench: each installs what is missing and builds first. With SANITIZE=1 they stop where memory or
# arithmetic is misused; that build has a folder of its own.
BUILD := build$(if $(SANITIZE),-sanitized)

.PHONY: run test bench build configure setup clean

run: configure
	@echo "Building the game; the first time takes some minutes."
	@cmake --build $(BUILD) --target fablemere fablemere-server
	$(BUILD)/fablemere $(ARGS)

test: build
	cd $(BUILD) && ctest --output-on-failure -j$$(nproc)

bench: build
	$(BUILD)/engine_bench
	$(BUILD)/board_bench
	$(BUILD)/play_bench
	$(BUILD)/start_bench

build: configure
	@cmake --build $(BUILD)

# Settings of another folder are dropped: this one was moved, renamed or copied.
configure: setup
	@test "$$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' $(BUILD)/CMakeCache.txt 2>/dev/null)" -ef $(BUILD) || rm -f $(BUILD)/CMakeCache.txt
	@cmake -S . -B $(BUILD) -G Ninja -DSANITIZE=$(if $(SANITIZE),ON,OFF) >/dev/null

setup:
	@tools/setup.sh

clean:
	rm -rf $(BUILD)
