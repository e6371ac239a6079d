// Stands in for a social network that the game is not connected to: scenes that are made for one work, without
// an account. No message of these is ever sent.
#pragma once

#include "framework/buttons/on_button_click.h"
#include "framework/messaging/message.h"
#include "framework/utilities/enable_disable_game_object.h"

#include <string>
#include <vector>

namespace engine
{
class Texture;
}

namespace framework
{

struct FacebookFriend
{
    std::string Id, Name;
};

struct HighScore
{
    std::string UserId, UserName;
    int Score = 0;

    std::string Text() const { return fmt::format("HighScore: {}, {}: {}", UserId, UserName, Score); }
};

// ---- messages

enum class FacebookResult { ERROR, CANCELLED, OK };

struct FacebookConnectingMessage : BaseMessage
{
    std::string Text() const override { return "Connecting to Facebook"; }
};
struct FacebookLoginMessage : BaseMessage
{
    FacebookResult Result;
    std::string Text() const override { return Tell("Facebook Login: {0}", Result); }
};
struct FacebookFriendsUsingAppMessage : BaseMessage
{
    FacebookResult Result;
    std::string Text() const override { return Tell("Facebook Friends Using App Message: {0}", Result); }
};
struct FacebookAppRequestMessage : BaseMessage
{
    FacebookResult Result;
    std::vector<std::string> InvitedFriends; // their ids
    std::string ResultText;
    std::string Text() const override
    {
        return Tell("Facebook App Request Message: {0} {1} {2}", Result, InvitedFriends.size(), ResultText);
    }
};
struct FacebookShareLinkMessage : BaseMessage
{
    FacebookResult Result;
    std::string ResultText;
    std::string Text() const override { return Tell("Facebook Share Link Message: {0} {1}", Result, ResultText); }
};
struct FacebookProfilePictureMessage : BaseMessage
{
    std::string UserId;
    Ref<engine::Texture> Texture;
    std::string Text() const override { return Tell("Facebook Profile Picture Message: {0}", UserId); }
};
struct FacebookUserPictureMessage : BaseMessage
{
    FacebookResult Result;
    Ref<engine::Texture> Texture;
    std::string Text() const override { return Tell("Facebook User Picture Message: {0}", Result); }
};
// Whether the game's own view is seen, or dialogs of the network cover it.
struct FacebookViewMessage : BaseMessage
{
    bool IsGameShown = true;
};

// ---- components

class EnableIfFacebookSDK : public EnableDisableGameObject
{
    COMPONENT(EnableIfFacebookSDK)
    bool IsConditionMet() override { return false; }
};

class EnableIfUserDataLoaded : public EnableDisableGameObject
{
    COMPONENT(EnableIfUserDataLoaded)
    bool IsConditionMet() override { return false; }
};

class EnableIfPermissionsGranted : public EnableDisableGameObject
{
    COMPONENT(EnableIfPermissionsGranted)

public:
    bool PermissionUserFriends = false, PermissionPublishActions = false;

private:
    bool IsConditionMet() override { return false; }
};

class OnButtonClickAppRequest : public OnButtonClick
{
    COMPONENT(OnButtonClickAppRequest)
    void OnClick() override;
};

class OnButtonClickShareLink : public OnButtonClick
{
    COMPONENT(OnButtonClickShareLink)
    void OnClick() override;
};

}
