# make run | test | bench: each installs what is missing and builds first. With SANITIZE=1 they stop where memory or
# arithmetic is misused; that build has a folder of its own.
BUILD := build$(if $(SANITIZE),-sanitized)

.PHONY: run test bench build setup clean

run: build
	$(BUILD)/fablemere $(ARGS)

test: build
	cd $(BUILD) && ctest --output-on-failure -j$$(nproc)

bench: build
	$(BUILD)/engine_bench
	$(BUILD)/board_bench
	$(BUILD)/play_bench
	$(BUILD)/start_bench

build: setup
	@cmake -S . -B $(BUILD) -G Ninja -DSANITIZE=$(if $(SANITIZE),ON,OFF) >/dev/null
	@cmake --build $(BUILD)

setup:
	@tools/setup.sh

clean:
	rm -rf $(BUILD)
