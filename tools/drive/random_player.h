#pragma once

#include <random>

#include "tools/drive/driver.h"

namespace drive {

/// Plays at random, leaning to what it has not tried yet and to what leads onward. The same seed plays the same game.
/// It borrows the driver, and throws `Failure` at a dead end.
class RandomPlayer {
public:
    RandomPlayer(Driver& driver, std::uint32_t seed) : driver_(driver), dice_(seed) {}
    ~RandomPlayer();

    /// From now on the line is often slow, some calls fail, in every way, and now and then the client is restarted.
    void MakeItRough();
    /// Stops early, and returns true, once `done` holds.
    bool Play(int frames, const std::function<bool()>& done = nullptr);
    /// Leans also toward the areas of the game that it has not seen, and then hurries on until none is left. Fails when
    /// ten times the frames do not suffice.
    void PlayEverywhere(int frames);
    /// The frames spent in each scene.
    std::string Itinerary() const;

private:
    /// For how many frames something has stayed as it is.
    struct Standstill {
        std::string state;
        int frames = 0;
        int Update(std::string now, int passed);
    };

    int Below(std::size_t count) { return static_cast<int>(dice_() % count); }
    bool Chance(int percent) { return Below(100) < percent; }
    Vec2 Anywhere();
    void Act();
    void Type();
    void Gesture();
    const Control& Choose(const std::vector<Control>& controls);
    void CheckForDeadEnd(int passed);
    bool LeadsSomewhereNew(const Control& control) const;

    Driver& driver_;
    std::mt19937 dice_;
    std::map<std::string, int> presses_;
    std::map<Kp::SceneID, int> framesIn_;
    std::set<std::string_view> unseen_;
    Standstill sight_, veil_, place_;
    bool rough_ = false, hurried_ = false;
};

}  // namespace drive
