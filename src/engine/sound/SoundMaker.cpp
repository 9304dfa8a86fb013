/*
 * Turns the tracks of recipes into interleaved 16-bit samples on two worker threads and caches the
 * bytes on disk. Later returns a buffer at once and queues a job that shares it; the job fills
 * that buffer when its turn comes. Jobs wait in one of three queues behind one mutex: Hurry moves
 * a waiting job to the urgent queue, and WorkAhead lets the short ones run unasked. The threads
 * start with WorkAhead or with the first Hurry that finds its job.
 */
#include "engine/sound/SoundMaker.h"
#include "engine/core/Worker.h"
#include "engine/data/Cache.h"
#include "engine/sound/Synth.h"
#include <algorithm>

static constexpr uint64_t SynthVersion = 3; // add 1 when a change makes the same recipe sound different
static constexpr int LongestAhead = 10;     // seconds; all music would fill a hundred megabytes

static std::string ToBytes(const Track& track) {
    std::string bytes;
    bytes.reserve(track.Frames() * (track.right.empty() ? 1 : 2) * sizeof(int16_t));
    auto append = [&](float value) {
        int16_t sample = ToSample(value);
        bytes.append(reinterpret_cast<const char*>(&sample), sizeof sample);
    };
    for (size_t i = 0; i < track.Frames(); i++) {
        append(track.left[i]);
        if (!track.right.empty()) append(track.right[i]);
    }
    return bytes;
}

namespace {
struct Job {
    std::shared_ptr<SampleBuffer> samples;
    uint64_t hash;
    SoundMaker::Make make;

    void Run() const {
        std::string bytes;
        // Raising SynthVersion shifts the key of a recipe, so samples cached before are no longer
        // found and are made anew.
        uint64_t key = hash + SynthVersion;
        if (!ReadCache("sound", key, bytes)) WriteCache("sound", key, bytes = ToBytes(make()));
        samples->Fill(bytes);
    }
};

class Workshop {
public:
    // Jobs that still wait are dropped. One that is running gets finished first, because the
    // threads are joined when they are destroyed.
    ~Workshop() {
        {
            std::lock_guard lock(_mutex);
            _closes = true;
        }
        _wake.notify_all();
    }

    void Add(Job job) {
        std::lock_guard lock(_mutex);
        // A sound of 11 seconds goes to _onDemand and stays there until Hurry fetches it; one of
        // exactly 10 seconds still counts as short.
        bool isLong = job.samples->frames > LongestAhead * SampleRate;
        (isLong ? _onDemand : _ahead).push_back(std::move(job));
        if (_worksAhead) _wake.notify_one();
    }

    void Hurry(const SampleBuffer& samples) {
        std::lock_guard lock(_mutex);
        for (std::deque<Job>* jobs : {&_ahead, &_onDemand}) {
            auto job = std::find_if(jobs->begin(), jobs->end(),
                                    [&](const Job& waiting) { return waiting.samples.get() == &samples; });
            // A job that a worker has already taken is in neither queue, so hurrying it again
            // changes nothing.
            if (job == jobs->end()) continue;
            _urgent.push_back(std::move(*job));
            jobs->erase(job);
            return Open();
        }
    }

    void WorkAhead() {
        std::lock_guard lock(_mutex);
        _worksAhead = true;
        Open();
    }

private:
    // There are two workers, so that a click doesn't have to wait until a piece of music is ready.
    void Open() {
        for (std::jthread& worker : _workers)
            if (!worker.joinable()) worker = std::jthread([this] { Work(); });
        _wake.notify_all();
    }

    void Work() {
        std::unique_lock lock(_mutex);
        for (;;) {
            _wake.wait(lock,
                       [this] { return _closes || !_urgent.empty() || (_worksAhead && !_ahead.empty()); });
            if (_closes) return;
            // The condition above guarantees that the chosen queue isn't empty: without urgent
            // jobs, only a filled _ahead lets a worker get here.
            std::deque<Job>& jobs = _urgent.empty() ? _ahead : _urgent;
            Job job = std::move(jobs.front());
            jobs.pop_front();
            // Making a sound can take long. Without the lock, others can add and hurry jobs
            // meanwhile.
            lock.unlock();
            Worker::Do([&] { job.Run(); });
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<Job> _urgent, _ahead, _onDemand;
    bool _worksAhead = false, _closes = false;
    std::jthread _workers[2]; // must be the last member: the workers use all members above
};
} // namespace

static Workshop& TheWorkshop() {
    static Workshop workshop;
    return workshop;
}

std::shared_ptr<SampleBuffer> SoundMaker::Later(int channels, int frames, float gain, uint64_t hash,
                                                Make make) {
    auto samples = std::make_shared<SampleBuffer>(channels, frames, gain);
    TheWorkshop().Add({samples, hash, std::move(make)});
    return samples;
}

void SoundMaker::Hurry(const SampleBuffer& samples) {
    if (!samples.IsReady()) TheWorkshop().Hurry(samples);
}

void SoundMaker::WorkAhead() { TheWorkshop().WorkAhead(); }
