#pragma once

// Language texts that several parts of the game show.
struct Texts {
    static constexpr int clearFirst = 190;  // what stands beside the locked cell
    static constexpr int boardIsFull = 200;
    static constexpr int workersAreBusy = 210;
    // What a tap does
    static constexpr int tapToCollect = 90273;
    static constexpr int sendWorker = 90274;
    static constexpr int workerIsBusy = 90275;
};
