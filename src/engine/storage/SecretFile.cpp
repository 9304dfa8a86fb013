/*
 * Keeps a map of JSON texts in memory and stores it as one encrypted JSON record. The first access
 * reads the stored keys, then the file, then its backup if the file is no use, and remembers the
 * key that fitted. Later reads come from the map, while each change encrypts the whole map again
 * and hands it to the data folder.
 */
#include "engine/storage/SecretFile.h"
#include "engine/core/Log.h"
#include "engine/storage/DataFolder.h"
#include <algorithm>
#include <sodium.h>
#include <utility>

// A file is lost without its key, so the key is stored twice. The copy that opens the file is the right one.
static constexpr std::string_view KeyNames[] = {"secret.key", "secret.key.backup"};

static const unsigned char* Bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
static unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// Length is all that can be checked here. Whether a key is the right one shows when it opens a
// file.
static bool IsSecret(const std::string& content) { return content.size() == crypto_secretbox_KEYBYTES; }

// An encrypted text begins with a number used once.
static std::string Encrypt(const std::string& text, const std::string& secret) {
    // The result is 24 bytes of number, 16 bytes of checksum and the text, so 100 characters take
    // 140 bytes. The number is drawn anew each time, because using one twice with the same key
    // would reveal something about both texts.
    std::string once(crypto_secretbox_NONCEBYTES, '\0'), box(crypto_secretbox_MACBYTES + text.size(), '\0');
    randombytes_buf(once.data(), once.size());
    crypto_secretbox_easy(Bytes(box), Bytes(text), text.size(), Bytes(once), Bytes(secret));
    return once + box;
}

static bool Decrypt(const std::string& encrypted, const std::string& secret, std::string& text) {
    constexpr size_t start = crypto_secretbox_NONCEBYTES, extra = start + crypto_secretbox_MACBYTES;
    // Without this check the subtraction below would wrap around, and a short key would be read
    // past its end.
    if (encrypted.size() < extra || !IsSecret(secret)) return false;
    text.resize(encrypted.size() - extra);
    return crypto_secretbox_open_easy(Bytes(text), Bytes(encrypted) + start, encrypted.size() - start,
                                      Bytes(encrypted), Bytes(secret)) == 0;
}

static bool ReadOrWarn(std::string_view name, std::string& content) {
    try {
        return DataFolder::Read(name, content);
    } catch (const std::exception& problem) {
        LogWarning("{}", problem.what());
        return false;
    }
}

static std::vector<std::string> ReadKeys() {
    std::vector<std::string> keys;
    std::string key;
    // A copy that is missing, unreadable or of the wrong length is passed over, so the other can
    // still serve. The main key comes first.
    for (std::string_view name : KeyNames)
        if (ReadOrWarn(name, key) && IsSecret(key)) keys.push_back(key);
    return keys;
}

// Makes a key if there is none. Returns "" if the new key can't be stored, because its files would be lost.
static std::string AnyKey() {
    std::vector<std::string> keys = ReadKeys();
    if (!keys.empty()) return keys.front();
    std::string key(crypto_secretbox_KEYBYTES, '\0');
    randombytes_buf(key.data(), key.size());
    DataFolder::Write(KeyNames[0], key);
    // Reads the key back from the folder, since it counts as stored only if the same bytes return.
    keys = ReadKeys();
    return !keys.empty() && keys.front() == key ? key : "";
}

// Two different keys of the right length both stay, because another file may need the other key.
static void CompleteKeys(const std::string& key) {
    std::string stored;
    for (std::string_view name : KeyNames)
        if (!key.empty() && !(ReadOrWarn(name, stored) && IsSecret(stored))) DataFolder::Write(name, key);
}

void SecretFile::Open() {
    if (std::exchange(_isOpen, true)) return;
    if (sodium_init() < 0) throw std::runtime_error("this machine gives no random numbers");
    std::vector<std::string> keys = ReadKeys();
    // The order matters: the backup is tried when the main file is no use, and a key is chosen or
    // made when neither could be used.
    if (!OpenFile(_name, keys) && !OpenFile(_name + ".backup", keys)) _secret = AnyKey();
    CompleteKeys(_secret);
}

bool SecretFile::OpenFile(const std::string& name, const std::vector<std::string>& keys) {
    std::string content, text;
    Json json;
    if (!ReadOrWarn(name, content)) return false;
    // Each try overwrites the text, and the search ends at the first success, so the text belongs
    // to the key that was found.
    auto fitting = std::ranges::find_if(keys, [&](auto& key) { return Decrypt(content, key, text); });
    if (fitting != keys.end()) _secret = *fitting;
    if (fitting == keys.end() || !Json::Parse(text, json).empty()) {
        LogError("{} is damaged or was changed by someone; it isn't used", name);
        return false;
    }
    // Reached after decrypting and parsing have both succeeded, so a refused file leaves no values
    // behind. Each value is itself JSON, which Find parses when asked.
    for (const Json& item : json.Items()) _values[item.Key()] = item.Text();
    return true;
}

void SecretFile::Store() {
    // Another chance to get a key if none could be stored before. Without one the values stay in
    // memory and nothing is written.
    if (_secret.empty()) _secret = AnyKey();
    if (_secret.empty()) return;
    JsonWriter writer;
    writer.BeginRecord();
    for (const auto& [key, value] : _values) {
        writer.Key(key);
        writer.Text(value);
    }
    writer.EndRecord();
    // The check carries its own copy of the key, so it needs nothing from this object when it
    // runs.
    DataFolder::WriteWithBackup(_name, Encrypt(writer.Take(), _secret),
                                [secret = _secret](const std::string& content) {
                                    std::string text;
                                    return Decrypt(content, secret, text);
                                });
}

bool SecretFile::Find(std::string_view key, Json& json) {
    Open();
    auto found = _values.find(key);
    return found != _values.end() && Json::Parse(found->second, json).empty();
}

bool SecretFile::Has(std::string_view key) {
    Open();
    return _values.contains(key);
}

void SecretFile::Delete(std::string_view key) {
    Open();
    if (_values.erase(std::string(key))) Store();
}
