// A sentence of the instructor, for the player and, in English, for the statistics. Without the latter nothing is counted.
//
// What tells of now says how long that lasts; else it tells of what has happened, and stays until it has been read:
//
//     judge::Warn(Notice::Of("Rules.BackUp.Wait").While(this, [this] { return isWayOutTaken; }));
//
// Who is heard when stands in play/hud/speech.cpp.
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
    std::function<void()> told;
    bool isImportant = false, isUrgent = false;
    bool tellsWayBack = false; // also how to back up
    size_t deed = 0;           // of judge::deeds, from 1: this tells what has cost a star; 0: none

    // Asked in each frame in which it shows, and before. Ends with its owner, too. Of several all have to hold.
    Notice While(Tracked* owner, std::function<bool()> condition) const
    {
        Notice notice = *this;
        notice.isSo = [owner = Ref(owner), before = isSo, condition = std::move(condition)] {
            return owner && (!before || before()) && condition();
        };
        return notice;
    }
    Notice Important() const { return With(&Notice::isImportant, true); } // it is heard out
    // In place of what is being explained: a moment later nobody knows which bump it is about.
    Notice AtOnce() const { return With(&Notice::isUrgent, true); }
    Notice About(size_t number) const { return With(&Notice::deed, number); }
    // Called as it is said, which what has to wait may never be.
    Notice Then(std::function<void()> call) const { return With(&Notice::told, std::move(call)); }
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

private:
    template <class T>
    Notice With(T Notice::*field, T value) const
    {
        Notice notice = *this;
        notice.*field = std::move(value);
        return notice;
    }
};
