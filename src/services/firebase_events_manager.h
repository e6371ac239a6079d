// The game's statistics by name: what each event tells, and in which order.
#pragma once

namespace KRVFirebaseEventsManager
{

// Counts the videos that were watched to their end; every fifth or tenth has an event of its own.
void GetVideoWatchedEvent();
// The game was started on so many different days; some of these numbers have an event.
void DaysRetention(int days);

}
