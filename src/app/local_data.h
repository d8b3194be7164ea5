#pragma once

#include "engine/engine.h"
#include "engine/platform/key_value_store.h"
#include "kp/json.h"

/// A named record in the device's store, kept as a JSON object. Storage faults are logged, never thrown.
class LocalData {
public:
    virtual ~LocalData() = default;

    std::string dataName;
    bool bEncryption = false;

    /// False when the store could not be written.
    bool Write();
    /// Whether `Write` would succeed, though what is to be written is not known yet. The player hears of a
    /// failure each time.
    bool CanWrite();
    /// With nothing stored, or when what is stored cannot be read, the fields keep their values.
    void Read();
    void Delete();
    bool IsExist() const;
    /// The last `Read` failed. The next `Write` first copies the stored text to its key + ".damaged".
    bool IsDamaged() const { return damaged_; }

    /// The record's key in the store.
    std::string Key() const;

protected:
    /// Nothing removes the record from the store.
    virtual std::optional<Kp::Json::Object> Serialize() { return std::nullopt; }
    /// Throws `Kp::DataError` for a value of the wrong kind, and has then changed no field.
    virtual void Deserialize(const Kp::Json&) {}
    virtual void OnDeleted() {}
    /// For records whose loss the player must hear of. Each is called once for a run of failures, with what ails the
    /// store, or with nothing when the fault is in this record alone.
    virtual void OnReadFailed(std::optional<engine::StoreError::Kind>) {}
    virtual void OnWriteFailed(std::optional<engine::StoreError::Kind>) {}

    /// A missing member reads as "0", as it reads as 0 or false for the other types.
    static std::string GetString(const Kp::Json& dic, std::string_view name);

private:
    bool damaged_ = false;
    bool unwritable_ = false;
};

/// The records of the run, by name. The three standard ones are there from the first use.
class LocalDataManager {
public:
    static void Initialize();
    static bool IsInitialized();
    static bool IsLocalData(std::string_view name) { return static_cast<bool>(GetData(name)); }
    static void AddLocalData(Ref<LocalData> localData);
    /// The first of that name; absent when there is none.
    static Ref<LocalData> GetData(std::string_view name);

    /// `Get<LocalSaveData>()`: the record as it stands in memory.
    template <class T>
    static Ref<T> Get(std::string_view name = T::DATA_NAME) {
        return GetData(name).template As<T>();
    }
    /// The same, read from the store first.
    template <class T>
    static Ref<T> Load(std::string_view name = T::DATA_NAME) {
        Read(name);
        return Get<T>(name);
    }

    /// An unknown name does nothing.
    static void Write(std::string_view name);
    static void Read(std::string_view name);
    static void Delete(std::string_view name);
    static void ReadAll();
    /// Empties the whole store, preferences included.
    static void DeleteAll();
};
