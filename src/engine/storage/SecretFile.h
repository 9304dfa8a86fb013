#pragma once
#include "engine/data/Value.h"
#include <map>

// Values by key in one encrypted file of the data folder. Only this installation reads it, and nobody changes
// it unnoticed: a damaged file is reported and its backup used. Each installation has a key of its own, because a
// password that is in every copy of the game protects nothing. One object for each file.
//     static Static<SecretFile> purse{[] { return SecretFile("effect"); }};
//     purse->Write("PlayerStats", stats);
class SecretFile {
public:
    explicit SecretFile(std::string name) : _name(std::move(name)) {}

    // False when there is none, or one that doesn't fit.
    template<class T> bool Read(std::string_view key, T& value) {
        Json json;
        ReadContext context(_name, false);
        return Find(key, json) && ValueTraits<T>::Read(value, json, context);
    }
    // Stored at once, without waiting for the disk.
    template<class T> void Write(std::string_view key, const T& value) {
        JsonWriter writer;
        ValueTraits<T>::Write(value, writer);
        Open();
        _values[std::string(key)] = writer.Take();
        Store();
    }
    bool Has(std::string_view key);
    void Delete(std::string_view key);

private:
    void Open();
    // Tries all keys and remembers the one that fits.
    bool OpenFile(const std::string& name, const std::vector<std::string>& keys);
    bool Find(std::string_view key, Json& json);
    void Store();

    std::string _name, _secret;                              // never logged
    std::map<std::string, std::string, std::less<>> _values; // as JSON
    bool _isOpen = false;
};
