#include "platform/desktop/house_ad_screen.h"

#include "engine/audio/audio_system.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "platform/desktop/house_ads.h"

#include <cmath>

namespace platform
{

SCENE_FIELDS(HouseAdvert, picture, title, text)
SCENE_FIELDS(HouseAdScreen, adverts, videoLength, pageLength, picture, title, text, clock, remaining, closeButton,
             seenButton, promise)
SCENE_NEEDS(HouseAdScreen, adverts, picture, title, text, clock, remaining, closeButton, seenButton, promise)
SCENE_OPERATIONS(HouseAdScreen, Close)

namespace
{
void SetGameSilent(bool silent) { Runtime::Get().GetSystem<AudioSystem>().OnPause(silent); }
}

void HouseAdScreen::Show(HouseAd& shown)
{
    ad = &shown;
    static int turn = random::Int(0, 100); // another one each evening
    const HouseAdvert& advert = adverts[turn++ % adverts.size()];
    picture->SetSprite(advert.picture.Get());
    title->SetText(advert.title);
    text->SetText(advert.text);
}

void HouseAdScreen::OnStart()
{
    const bool isVideo = ad->format == AdFormat::RewardedVideo;
    length = isVideo ? videoLength : pageLength;
    closeButton->SetActive(isVideo);
    promise->SetActive(isVideo);
    time::Hold(*this, 0);
}

void HouseAdScreen::OnFrame()
{
    SetGameSilent(true); // again and again: a window that comes back from its icon lets it be heard
    seen += time::RealDelta();
    const float left = std::max(0.0f, length - seen);
    clock->SetFillAmount(1 - left / length);
    if (left > 0) return remaining->SetText(static_cast<int>(std::ceil(left)));
    remaining->SetText(ad->format == AdFormat::RewardedVideo ? "<sprite=UI/Icons/Check>" : "");
    closeButton->SetActive(true);
    seenButton->SetActive(true);
    promise->SetActive(false);
}

void HouseAdScreen::Close()
{
    if (!IsEnabled()) return;
    SetEnabled(false);
    time::Release(*this); // the game hears of its reward when it runs again
    SetGameSilent(false);
    Destroy(&Owner());
    if (seen >= length) ad->Watched();
    ad->Close();
}

void HouseAdScreen::OnQuit()
{
    if (seen >= length) Close();
}

}
