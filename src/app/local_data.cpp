/*
 * Keeps named records as Base64 text in the device's store, encrypted on request, and holds the
 * run's list of them. Every access goes through `TryStore`, which turns faults into a logged
 * outcome, while subclasses only convert their fields to and from JSON. Two flags on each record
 * remember the last outcome: they limit the failure hooks to the first of a run and make a write
 * after a failed read keep the old text.
 */
#include "app/local_data.h"

#include "app/battle_setting_data.h"
#include "app/diorama_setting_data.h"
#include "app/local_save_data.h"
#include "kp/settings.h"

using engine::KeyValueStore;

namespace {

std::vector<Ref<LocalData>> records;
// An empty list means not initialized, so after a reset the next use creates the standard records
// afresh.
const engine::OnReset reset{[] { records.clear(); }};

// Needed only for encrypted records. It can throw, and so can `Key`, which is why the methods here
// call `Key` inside a `TryStore` operation.
Crypt::Rijndael RecordCipher() {
    const auto& pass = Kp::Settings::Current().recordPass;
    if (pass.empty()) throw Kp::DataError("the setting \"record_pass\" is missing");
    return Crypt::getRijndael(Kp::ToBase64(pass));
}

// `storeFault` stays empty when the data, not the store, was at fault.
struct Outcome {
    bool succeeded = false;
    std::optional<engine::StoreError::Kind> storeFault = {};
};

/// Logs a fault of the store or of what it holds; neither kind of message quotes a value.
template <class F>
Outcome TryStore(std::string_view verb, std::string_view name, F operation) {
    const auto report = [&](const std::exception& error) {
        Log::Error("The local record \"{0}\" cannot be {1}: {2}", name, verb, error.what());
    };
    try {
        operation(KeyValueStore::Default());
        return {true};
    } catch (const engine::StoreError& error) {
        report(error);
        return {false, error.kind};
    } catch (const Kp::DataError& error) {
        report(error);
        return {false};
    }
}

/// An earlier backup is never replaced: it may be the only trace of an account.
void BackUp(KeyValueStore& store, const std::string& key) {
    const auto text = store.Get(key);
    if (!text) return;
    auto backup = key + ".damaged";
    // Takes the first free name: ".damaged", then ".damaged2", ".damaged3" and so on.
    for (int number = 2; store.Has(backup); ++number) backup = Format("{0}.damaged{1}", key, number);
    store.Set(backup, *text);
}

}  // namespace

std::string LocalData::Key() const {
    // The same name must give the same key each time, or a stored record would no longer be found.
    const auto plain = Kp::ToBase64(dataName);
    return bEncryption ? Kp::ToBase64(Crypt::encrypt(plain, RecordCipher())) : plain;
}

bool LocalData::Write() {
    const auto [written, storeFault] = TryStore("written", dataName, [this](KeyValueStore& store) {
        // Comes before anything that replaces the stored text. If the copy fails, the operation
        // ends here and the old text stays.
        if (damaged_) BackUp(store, Key());
        auto members = Serialize();
        if (!members) return store.Erase(Key());
        const auto json = Kp::Json(std::move(*members)).Dump();
        store.Set(Key(), Kp::ToBase64(bEncryption ? Crypt::encrypt(json, RecordCipher()) : json));
    });
    // Stays set after a failure, so the next attempt still makes a copy first.
    if (written) damaged_ = false;
    // For the results fail, fail, success, fail, the hook runs at the first and the fourth.
    const bool failedBefore = std::exchange(unwritable_, !written);
    if (!written && !failedBefore) OnWriteFailed(storeFault);
    return written;
}

bool LocalData::CanWrite() {
    const auto [written, storeFault] = TryStore("written", dataName, [this](KeyValueStore& store) {
        constexpr std::size_t kRoom = 16 << 10;
        // Tries 16384 bytes under a key of its own, so the record itself is not touched.
        store.Set(Key() + ".room", Bytes(kRoom, '-'));
        store.Erase(Key() + ".room");
    });
    // After a failure here, a `Write` that fails as well does not call the hook a second time.
    unwritable_ = !written;
    // Told each time, for the caller goes no further.
    if (!written) OnWriteFailed(storeFault);
    return written;
}

void LocalData::Read() {
    const auto [read, storeFault] = TryStore("read", dataName, [this](KeyValueStore& store) {
        const auto stored = store.Get(Key());
        // Nothing stored counts as a successful read and clears the damaged flag.
        if (!stored) return;
        const auto bytes = Kp::FromBase64(*stored);
        Deserialize(Kp::Json::Parse(bEncryption ? Crypt::decrypt(bytes, RecordCipher()) : bytes).AsObject());
    });
    const bool failedBefore = std::exchange(damaged_, !read);
    if (!read && !failedBefore) OnReadFailed(storeFault);
}

void LocalData::Delete() {
    // Runs the hook only once the store has let go of the record, so a failed deletion leaves the
    // fields as they are.
    if (TryStore("deleted", dataName, [this](KeyValueStore& store) { store.Erase(Key()); }).succeeded) OnDeleted();
}

// A store that cannot be read also gives false.
bool LocalData::IsExist() const {
    bool held = false;
    TryStore("read", dataName, [&](KeyValueStore& store) { held = store.Has(Key()); });
    return held;
}

std::string LocalData::GetString(const Kp::Json& dic, std::string_view name) {
    return dic.Has(name) ? dic[name].AsString() : "0";
}

void LocalDataManager::Initialize() {
    // Building the list again would drop the added records and all values held in memory.
    if (IsInitialized()) return;
    records = {MakeRef<LocalSaveData>(), MakeRef<BattleSettingData>(),
               MakeRef<Diorama::DioramaSettingData>(Diorama::DioramaSettingData::AUTO_SAVE_NAME)};
}

bool LocalDataManager::IsInitialized() { return !records.empty(); }

void LocalDataManager::AddLocalData(Ref<LocalData> localData) {
    // Must come before the push: a list with only the added record would pass for initialized, and
    // the standard ones would never be created.
    Initialize();
    records.push_back(std::move(localData));
}

Ref<LocalData> LocalDataManager::GetData(std::string_view name) {
    Initialize();
    const auto found = std::ranges::find_if(records, [&](const auto& record) { return record->dataName == name; });
    return found == records.end() ? nullptr : *found;
}

void LocalDataManager::Write(std::string_view name) {
    if (const auto record = GetData(name)) record->Write();
}

void LocalDataManager::Read(std::string_view name) {
    if (const auto record = GetData(name)) record->Read();
}

void LocalDataManager::Delete(std::string_view name) {
    if (const auto record = GetData(name)) record->Delete();
}

void LocalDataManager::ReadAll() {
    Initialize();
    // The read hooks run inside this loop, so they must not add records: growing the list would
    // invalidate the iteration.
    for (const auto& record : records) record->Read();
}

void LocalDataManager::DeleteAll() {
    // Only the store is emptied. The records in memory keep their values, and `OnDeleted` is not
    // called.
    TryStore("deleted", "*", [](KeyValueStore& store) { store.Clear(); });
}
