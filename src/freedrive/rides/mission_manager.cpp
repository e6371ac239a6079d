#include "freedrive/rides/mission_manager.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/localisation/global_localisation.h"
#include "services/firebase_events_manager.h"

SCENE_FIELDS(MissionManager)

using MissionPointMapping::GetPointMappingName;

static bool IsUnderWay()
{
    const auto rides = MissionManager::Instance();
    return rides && rides->IsMissionActive();
}

static std::string NameOf(const std::string& key) { return GlobalLocalisation::GetTextOrKey(key); }

static std::optional<KRVFirebaseEventsManager::Mission> UnderWay()
{
    if (!IsUnderWay()) return std::nullopt;
    const RegularMission& ride = *MissionManager::Instance()->GetMission();
    return {{ride.CharacterName, std::string(EnumName(ride.MissionType)), NameOf(ride.StartPointName),
             NameOf(ride.EndPointName)}};
}

ANSWERS(IsMissionActive, IsUnderWay)
[[maybe_unused]] static const bool isCounted = (KRVFirebaseEventsManager::CurrentMission = &UnderWay, true);

void MissionManager::OnCreate()
{
    if (const auto before = Instance()) before->Owner().Destroy();
    Newest::OnCreate();
    KeepAcrossScenes(Owner());
    MissionEvent::InitMission.Add(this, &MissionManager::OnInitMission);
    MissionEvent::UpDateMission.Add(this, &MissionManager::OnUpdateMission);
    MissionEvent::MissionStateChanged.Add(this, &MissionManager::OnMissionStateChanged);
}

RegularMission* MissionManager::GetMission() { return MissionList.empty() ? nullptr : &MissionList.back(); }

bool MissionManager::IsMissionActive() const
{
    if (MissionList.empty()) return false;
    const MissionState state = MissionList.back().CurrentState();
    return state != MissionState::Reject && state != MissionState::Aborted && state != MissionState::Completed;
}

void MissionManager::OnInitMission(const ParkingSpotEnterData& data)
{
    const auto nameOf = [](const BasePoint& point) { return GetPointMappingName(point.PointName, point.PointIndex); };
    RegularMission ride;
    ride.PickUpPoint = data.ParkedPoint;
    ride.DropPoint = data.TargetPoint;
    ride.StartPointName = nameOf(data.ParkedPoint);
    ride.EndPointName = nameOf(data.TargetPoint);
    ride.Character = data.AttachedCharcter;
    ride.CharacterName = text::ToLower(EnumName(data.AttachedCharcter.CharacterName));
    MissionList.push_back(std::move(ride));
    OnChangeCallBack();
}

void MissionManager::OnUpdateMission(const BasePoint& point)
{
    if (!IsMissionActive()) return;
    GetMission()->DropPoint = point;
    GetMission()->EndPointName = GetPointMappingName(point.PointName, point.PointIndex);
    OnChangeCallBack();
}

void MissionManager::OnMissionStateChanged(MissionState state)
{
    RegularMission* ride = GetMission();
    if (!ride) return log::Error("No Active Added @OnMissionStateChanged");
    const MissionState before = ride->CurrentState();
    if (before == MissionState::Aborted) return;
    if (before == MissionState::Completed && state != MissionState::RePlay) return;
    ride->SetCurrentState(state);
    OnChangeCallBack();
}
