// The rides of this free drive, from the offer to the end: whether one is under way, and whose.
//
//     MissionEvent::InitMission(whoAndWhere);
//     MissionEvent::MissionStateChanged(MissionState::Accept);
//     if (MissionManager::Instance()->IsMissionActive()) ...
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"
#include "freedrive/places/mission_point.h"

enum class MissionType { RegularMission };

enum class MissionState {
    None,
    Init, // offered
    Accept,
    Reject,
    Active, // goes on after a loss
    ReTry,
    RePlay,
    ReTryWtihNewCar,
    Aborted,
    PedestrianHit,
    Damage,
    FailedByTimeOut,
    Completed,
    CompletedWithInTime
};

struct MissionEvent
{
    static inline Event<ParkingSpotEnterData> InitMission;
    static inline Event<BasePoint> UpDateMission; // the passenger wants to go somewhere else
    static inline Event<MissionState> MissionStateChanged;
};

struct RegularMission
{
    ::MissionType MissionType = ::MissionType::RegularMission;
    BasePoint PickUpPoint, DropPoint;
    std::string StartPointName, EndPointName;               // the keys of their texts
    CharcterData Character;                                 // who rides
    std::string CharacterName;                              // for statistics: "touristguy"
    float TargetTime = 0, TimeTaken = 0, TotalDistance = 0; // of a ride against the clock: none is yet
    std::vector<MissionState> MissionProgression{MissionState::Init};

    MissionState CurrentState() const { return MissionProgression.back(); }
    bool WasLost() const { return std::ranges::count(MissionProgression, MissionState::Active) > 0; } // and went on
    void SetCurrentState(MissionState state) { MissionProgression.push_back(state); }
};

// Stays when the drive is over: the screens after it ask what the last ride was. The next drive brings another one.
class MissionManager : public Newest<MissionManager>
{
    COMPONENT(MissionManager)

public:
    static inline Event<> OnChangeCallBack; // after each change of the list, or of the ride under way

    std::vector<RegularMission> MissionList; // the last one is the current one

    int GetMissionCount() const { return static_cast<int>(MissionList.size()); }
    bool IsMissionActive() const; // from the offer until it is refused, lost or done
    RegularMission* GetMission(); // the current one; none before the first offer

private:
    void OnCreate() override;
    void OnInitMission(const ParkingSpotEnterData& data);
    void OnUpdateMission(const BasePoint& point);
    void OnMissionStateChanged(MissionState state);
};
