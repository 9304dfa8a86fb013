#include "engine/storage/Http.h"
#include "engine/core/Format.h"
#include "engine/core/World.h"
#include "engine/scene/Frame.h"
#include <curl/curl.h>
#include <mutex>
#include <thread>

static constexpr long MaxRedirects = 5;

namespace {
struct Request {
    HttpRequest asked;
    Ref<Tracked> owner;
    Http::OnAnswer onAnswer;
    HttpLimits limits;
    HttpAnswer answer;
    char error[CURL_ERROR_SIZE] = "";
};
using RequestPointer = std::unique_ptr<Request>;

// Requests pass to a thread of their own and back.
class HttpClient {
public:
    ~HttpClient();
    void Add(RequestPointer request);
    RequestPointer TakeAnswered();

private:
    void Run();
    void Begin(RequestPointer request);
    void End(CURL* transfer, CURLcode result);

    std::mutex _mutex;
    std::vector<RequestPointer> _asked, _answered;
    bool _isEnding = false;
    std::map<CURL*, RequestPointer> _running; // the thread's own
    CURLM* _transfers = nullptr;
    curl_slist* _contentType = nullptr;
    std::thread _thread; // started by the first request
};
} // namespace

static Static<HttpClient> client;
static FramePart answers(FramePhase::Events, [] {
    while (RequestPointer request = client->TakeAnswered())
        if (request->owner) request->onAnswer(request->answer);
});

bool Http::IsSafe(std::string_view address) {
    static constexpr std::string_view ThisDevice = "http://127.0.0.1:";
    if (address.starts_with("https://")) return true;
    if (!address.starts_with(ThisDevice)) return false;
    // Only a port may follow: "http://127.0.0.1:x@example.com" is another server.
    size_t end = address.find_first_not_of("0123456789", ThisDevice.size());
    return end == address.npos || address[end] == '/';
}

void Http::Send(HttpRequest request, Ref<Tracked> owner, OnAnswer onAnswer, HttpLimits limits) {
    client->Add(std::make_unique<Request>(Request{std::move(request), owner, std::move(onAnswer), limits}));
}

void HttpClient::Add(RequestPointer request) {
    if (!_transfers) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        _transfers = curl_multi_init();
        _contentType = curl_slist_append(nullptr, "Content-Type: application/octet-stream");
        _thread = std::thread(&HttpClient::Run, this);
    }
    std::lock_guard lock(_mutex);
    _asked.push_back(std::move(request));
    curl_multi_wakeup(_transfers);
}

RequestPointer HttpClient::TakeAnswered() {
    std::lock_guard lock(_mutex);
    if (_answered.empty()) return nullptr;
    RequestPointer first = std::move(_answered.front());
    _answered.erase(_answered.begin());
    return first;
}

HttpClient::~HttpClient() {
    if (!_transfers) return;
    {
        std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    curl_multi_wakeup(_transfers);
    _thread.join();
    for (auto& [transfer, request] : _running) {
        curl_multi_remove_handle(_transfers, transfer);
        curl_easy_cleanup(transfer);
    }
    curl_multi_cleanup(_transfers);
    curl_slist_free_all(_contentType);
    curl_global_cleanup();
}

void HttpClient::Run() {
    while (true) {
        std::vector<RequestPointer> asked;
        {
            std::lock_guard lock(_mutex);
            if (_isEnding) return;
            asked.swap(_asked);
        }
        for (RequestPointer& request : asked) Begin(std::move(request));
        int count = 0;
        curl_multi_perform(_transfers, &count);
        while (CURLMsg* message = curl_multi_info_read(_transfers, &count))
            if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
        curl_multi_poll(_transfers, nullptr, 0, 60000, nullptr);
    }
}

static size_t Receive(const char* bytes, size_t, size_t size, void* target) {
    auto& request = *static_cast<Request*>(target);
    if (request.answer.content.size() + size > request.limits.bytes) return 0;
    request.answer.content.append(bytes, size);
    return size;
}

void HttpClient::Begin(RequestPointer request) {
    CURL* transfer = curl_easy_init();
    const char* allowed = "http,https";
    const HttpRequest& asked = request->asked;
    curl_easy_setopt(transfer, CURLOPT_URL, asked.address.c_str());
    curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, allowed);
    curl_easy_setopt(transfer, CURLOPT_REDIR_PROTOCOLS_STR,
                     asked.address.starts_with("https") ? "https" : allowed);
    if (asked.content) {
        curl_easy_setopt(transfer, CURLOPT_POSTFIELDS, asked.content->data());
        curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE_LARGE,
                         static_cast<curl_off_t>(asked.content->size()));
        curl_easy_setopt(transfer, CURLOPT_HTTPHEADER, _contentType);
    }
    if (!asked.key.empty()) { // other servers that this one points to don't get it
        curl_easy_setopt(transfer, CURLOPT_HTTPAUTH, CURLAUTH_BEARER);
        curl_easy_setopt(transfer, CURLOPT_XOAUTH2_BEARER, asked.key.c_str());
    }
    curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(transfer, CURLOPT_MAXREDIRS, MaxRedirects);
    curl_easy_setopt(transfer, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, static_cast<long>(request->limits.seconds * 1000));
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L); // the end of the game waits for no name server
    curl_easy_setopt(transfer, CURLOPT_ERRORBUFFER, request->error);
    curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, &Receive);
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, request.get());
    curl_multi_add_handle(_transfers, transfer);
    _running[transfer] = std::move(request);
}

void HttpClient::End(CURL* transfer, CURLcode result) {
    auto found = _running.find(transfer);
    RequestPointer request = std::move(found->second);
    _running.erase(found);
    HttpAnswer& answer = request->answer;
    if (result == CURLE_WRITE_ERROR)
        answer.problem = Format("the answer is larger than {} bytes", request->limits.bytes);
    else if (result != CURLE_OK)
        answer.problem = *request->error ? request->error : curl_easy_strerror(result);
    if (!answer.problem.empty()) answer.content.clear();
    curl_multi_remove_handle(_transfers, transfer);
    curl_easy_cleanup(transfer);
    std::lock_guard lock(_mutex);
    _answered.push_back(std::move(request));
}
