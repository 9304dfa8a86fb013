#pragma once
#include "core/SaveRecords.h"
#include "engine/core/World.h"
#include "frontend/OptionRows.h"

// Something that each world has its own choice of: the one that is chosen or played, or the next new one.
class WorldRow : public ChoiceRow {
    COMPONENT(WorldRow, ChoiceRow)
public:
    static inline Static<ServerSaveObject> NewWorld{
        [] { return ServerSaveObject{.UseSteam = true}; }}; // what it will be like

protected:
    static constexpr int Count = 3;
    std::vector<std::string> Choices() const override;
    int Chosen() const override { return std::min(Read(World()), Count - 1); } // of a damaged save
    void Choose(int index) override;

    virtual int Read(const ServerSaveObject& world) const = 0;
    virtual void Write(ServerSaveObject& world, int choice) = 0;

private:
    ServerSaveObject& World() const;

    bool _isNew = false;
};

class DifficultyRow : public WorldRow {
    COMPONENT(DifficultyRow, WorldRow)
protected:
    int Read(const ServerSaveObject& world) const override { return static_cast<int>(world.Difficulty); }
    void Write(ServerSaveObject& world, int choice) override;
};

// Alone, with whom one invites, or with everybody.
class MultiplayerModeRow : public WorldRow {
    COMPONENT(MultiplayerModeRow, WorldRow)
protected:
    int Read(const ServerSaveObject& world) const override { return world.UseSteam + world.IsPublic; }
    void Write(ServerSaveObject& world, int choice) override;
};

// Whether players can hurt each other; until the session ends.
class FriendlyFireRow : public SwitchRow {
    COMPONENT(FriendlyFireRow, SwitchRow)
protected:
    bool IsOn() const override;
    void Switch(bool on) override;
};
