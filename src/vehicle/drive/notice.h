// A sentence of the instructor, for the player and, in English, for the statistics. Without the latter nothing is counted.
//
// What tells of now says how long that lasts; else it tells of what has happened, and stays until it has been read:
//
//     judge::Warn(Notice::Of("Rules.BackUp.Wait").While(this, [this] { return isWayOutTaken; }));
#pragma once

#include "core/state/modes.h"
#include "engine/core/text.h"
#include "framework/localisation/localisable.h"

#include <functional>
#include <string>

struct Notice
{
    std::string message, messageEnglish;
    LocalisableText text; // where it comes from, if from anywhere
    std::function<bool()> isSo;
    bool isUrgent = false;

    // Asked in each frame in which it shows, and before. Ends with its owner, too. Of several all have to hold.
    Notice While(Tracked* owner, std::function<bool()> condition) const
    {
        Notice notice = *this;
        notice.isSo = [owner = Ref(owner), before = isSo, condition = std::move(condition)] {
            return owner && (!before || before()) && condition();
        };
        return notice;
    }
    // In place of what is being explained: a moment later nobody knows which bump it is about.
    Notice AtOnce() const
    {
        Notice notice = *this;
        notice.isUrgent = true;
        return notice;
    }
    bool Holds() const { return !isSo || isSo(); }

    // In the language of now: the player may have chosen another since.
    std::string Words() const { return text.IsLocalised ? text.FormatValue() : message; }

    static Notice Of(const LocalisableText& text) { return {text.FormatValue(), text.GetValue("English"), text}; }
    static Notice Of(const char* key) { return Of(LocalisableText::CreateLocalised(key)); }
    static Notice Plain(const std::string& text) { return {text, text}; }
    static Notice InCapitals(const LocalisableText& text)
    {
        return {engine::text::ToUpper(text.FormatValue(), GlobalLocalisation::LanguageCode()),
                engine::text::ToUpper(text.GetValue("English")), text};
    }
};
