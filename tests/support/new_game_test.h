// A player in the menu of a new game who has agreed to adverts.
#pragma once

#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "services/ad_helper.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

class NewGameTest : public EngineTest
{
protected:
    NewGameTest() { Begin(); }

    void Begin() // once more
    {
        engine::preferences::DeleteAll();
        Restart();
        KRVGameConstants::KRVGDPRPopupShown = true;
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        engine::scenes::Load("Main_Menu_Day");
        Seconds(0.2f);
        KRVAdHelper::Instance()->GDPRPopupFlow();
        Seconds(0.5f);
    }

    ScriptedServices services;
};
