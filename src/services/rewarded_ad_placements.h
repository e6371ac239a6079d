// The places in the game that ask for a rewarded video, by the names under which the advertisers know them.
#pragma once

namespace RewardedAdPlacements
{

// ---- Gifts, scratch cards and crates

inline constexpr const char* Freegift_Resettimer_Video = "freegift_resettimer_video";
inline constexpr const char* Freegift_Rewards_Video = "freegift_rewards_video";
inline constexpr const char* MiniGame_Double_reward = "rv_double_minigame";
inline constexpr const char* MiniGame_Double_interim = "rv_double_minigame_interim";
inline constexpr const char* VIP_crate_unlock = "rv_rewardscrn_crate_vip_unlock";
inline constexpr const char* VIP_Rewards_RV_double_reward = "rv_double_it_vipcrate_rewards";
inline constexpr const char* VIP_interim_RV_double_reward = "rv_double_it_vipcrate_interim";
inline constexpr const char* Free_crate_unlock = "rv_rewardscr_crate_free_unlock";
inline constexpr const char* Free_crate_unlock_interim = "rv_interim_crate_free_unlock";
inline constexpr const char* Free_interim_RV_double_reward = "rv_double_it_freecrate_interim";

// ---- The store

inline constexpr const char* Reward_Video_Keys = "get_free_keys_video_store";
inline constexpr const char* Reward_Video_Blueprints = "get_free_bp_video_store";

// ---- The end of a level

inline constexpr const char* Reward_Video = "rewards_video";
inline constexpr const char* Revive_Video = "revive_video";

// ---- Chapters and races

inline constexpr const char* Chapter_Video_NightDrive_Home = "chapter_video_nd_home";
inline constexpr const char* Chapter_Video_Extreme_Home = "chapter_video_em_home";
inline constexpr const char* Chapter_Video_Multiplayer_Home = "chapter_video_mp_home";
inline constexpr const char* Chapter_Video_FreeDrive_Home = "chapter_video_fd_home";
inline constexpr const char* Multiplayer_Video_Seasoned = "multiplayer_video_seasoned";
inline constexpr const char* Multiplayer_Video_Skilled = "multiplayer_video_skilled";

// ---- Cars and what is fitted to them, in the garage and at the end of a level

inline constexpr const char* Car_Video_Catalogue = "car_video_catalogue";
inline constexpr const char* Car_Video_Levelend = "car_video_levelend";
inline constexpr const char* Test_Drive_Video_Catalogue = "test_drive_video_catalogue";
inline constexpr const char* Test_Drive_Video_Levelend = "test_drive_video_levelend";
inline constexpr const char* Test_Drive_Video_RevivePopup = "test_drive_video_revive_popup";
inline constexpr const char* Color_Video = "color_video";
inline constexpr const char* Color_Video_Levelend = "rv_color_levelend";
inline constexpr const char* Decals_Video = "decals_video";
inline constexpr const char* Decals_Video_LevelEnd = "rv_decals_levelend";
inline constexpr const char* Neonlight_Video = "neonlight_video";
inline constexpr const char* Neonlight_Video_LevelEnd = "rv_neonlight_levelend";
inline constexpr const char* Rims_Video = "rims_video";
inline constexpr const char* Rims_Video_LevelEnd = "rv_rims_levelend";
inline constexpr const char* Spoiler_Video = "spoiler_video";
inline constexpr const char* Spoiler_Video_LevelEnd = "rv_spoiler_levelend";

// ---- Free drive and its passengers

inline constexpr const char* OpenWorld_Entrypass_reward = "rv_entry_pass_home";
inline constexpr const char* Passenger_Double_reward = "rv_passenger_missions";
inline constexpr const char* Passenger_Mission_Revive = "rv_missions_revive";
inline constexpr const char* Passenger_Mission_Revive_Testdrive = "rv_test_drive_mission";

}
