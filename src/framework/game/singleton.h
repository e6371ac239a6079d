// Components of which the game has one: the first stays, a later copy removes its whole object.
//
//     class DialogManager : public Singleton<DialogManager>
//     {
//         COMPONENT(DialogManager)
//         ...
//         void GameSetup() override;
//     };
//
//     if (GameManager* game = GameManager::Instance()) game->SetEffectAudioVolume(0.5f);
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace framework
{

template <class T>
class Singleton : public Component
{
public:
    // None before the first has been created and after it has been destroyed: using it then ends the hook, not the game.
    static Ref<T> Instance() { return instance; }
    static bool IsActive() { return instance != nullptr; }

protected:
    // Runs once, in place of a creation hook, and not for a copy that is about to go.
    virtual void GameSetup() {}
    // When the application is paused, resumed or quit, and before GameDestroy.
    virtual void SaveState() {}
    virtual void GameDestroy() {}

    void OnPause(bool) override
    {
        if (IsInstance()) SaveState();
    }
    void OnQuit() override
    {
        if (IsInstance()) SaveState();
    }

private:
    void OnCreate() final
    {
        if (IsActive())
        {
            Owner().SetActive(false); // a sound of its own would begin
            return Destroy(&Owner());
        }
        instance = static_cast<T*>(this);
        GameSetup();
    }
    void OnDestroy() final
    {
        if (!IsInstance()) return;
        SaveState();
        GameDestroy();
    }
    bool IsInstance() const { return instance == this; }

    static inline Ref<T> instance;
};

// One that lives through scene loads.
template <class T>
class SingletonPersistant : public Singleton<T>
{
protected:
    void GameSetup() override { KeepAcrossScenes(this->Owner()); }
};

}
